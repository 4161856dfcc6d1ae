#pragma once

#include <string_view>

#include "cartridge_kit/kit_cartridge.h"

namespace tavrel {

/// Gives a cartridge the header that all cartridges of the 8-bit handhelds have, with a title of at
/// most 15 capital letters. compose() fills in its check values.
void write_header(KitCartridge& kit, std::string_view title);

} // namespace tavrel
