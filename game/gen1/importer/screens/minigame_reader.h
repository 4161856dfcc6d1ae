#pragma once

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen1Import {

/// What the routines do that shape the sea of the surfing game, recognised by their machine code.
/// None if one of them is not.
List read_wave_functions(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

} // namespace tavrel::Gen1Import
