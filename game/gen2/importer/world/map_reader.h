#pragma once

#include <span>

#include "game/gen2/importer/world/reference_collector.h"
#include "game/gen2/importer/world/tileset_reader.h"

namespace tavrel::Gen2Import {

struct MapRead : Result {
    Record row; ///< as the cache keeps it
};

/// Reads one map with its events. The maps of a group begin at the address of the group's pointer.
/// What the map leads to goes to the collector, if there is one.
MapRead read_map(const RomFile& rom, const Gen2Layout::LayoutProfile& layout, int group,
                 int group_pointer, int number, std::span<const TilesetRead> tilesets,
                 ReferenceCollector* collector);

} // namespace tavrel::Gen2Import
