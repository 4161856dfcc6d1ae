#pragma once

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// Puts the country's music, effects and cries into a cartridge, with their tables, the species'
/// voices and the instruments. The world's services call it.
void write_sounds(Gen2Kit& kit);

} // namespace tavrel
