#pragma once

#include <string_view>

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen1Import {

/// Songs that some map scripts begin in their own way, by the routine that does so: each as the
/// game reads it.
Record read_alternate_music(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

} // namespace tavrel::Gen1Import
