#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/record.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen3Import {

/// A map's blocks and what they are drawn from. Several maps may share one.
struct MapLayoutRead {
    int offset = 0; ///< 0 for none
    int width = 0, height = 0, border_width = 0, border_height = 0;
    int primary_tileset = 0, secondary_tileset = 0;
    int blocks_offset = 0, border_offset = 0;
    ByteView blocks, border; ///< words, row by row
};

MapLayoutRead read_map_layout(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                              int offset);

struct MapRead {
    Record row; ///< as the cache keeps it
    MapLayoutRead layout;
};

/// The map whose header lies at an offset; nothing if anything that it leads to is broken. The
/// places of all scripts that it names are added to `scripts`.
std::optional<MapRead> read_map(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                int group, int number, int header, std::vector<int>& scripts);

/// Where the headers of a group's maps lie; nothing if any of them lies outside of the dump.
std::vector<int> read_map_group(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                int group);

/// "0:9": how the cache names a map.
std::string map_key(int group, int number);

} // namespace tavrel::Gen3Import
