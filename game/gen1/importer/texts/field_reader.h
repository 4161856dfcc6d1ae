#pragma once

#include <array>
#include <vector>

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Lists of maps and cells with rules of their own, for their import and its checks. A list that
/// does not end is empty.
namespace tavrel::Gen1Import {

/// The cells that put the player on the bicycle or the water.
struct MapCell {
    int map = 0, y = 0, x = 0;
};
std::vector<MapCell> read_forced_bike_surf(const RomFile& rom,
                                           const Gen1Layout::LayoutProfile& layout);

/// From where the flute reaches each of the two sleepers.
std::array<List, 2> read_lummoth_flute(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

} // namespace tavrel::Gen1Import
