#pragma once

#include <span>
#include <string>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// The short text that lists show for a move or an item: two lines of 18 letters, which stand below
/// it in its file. One that is too long fails the cartridge.
std::string read_description(KitCartridge& kit, const std::string& file,
                             const Statement& statement);

/// A table of pointers to such texts with the texts behind it. Equal ones are stored once.
KitBlock description_table(Gen2Kit& kit, const std::string& topic,
                           std::span<const std::string> texts);

} // namespace tavrel
