#pragma once

#include <map>

#include "game/gen3/importer/world/field_graphics_reader.h"
#include "game/gen3/importer/world/map_reader.h"
#include "game/gen3/importer/world/script_reader.h"
#include "game/gen3/importer/world/tileset_reader.h"
#include "game/import/job/import_run.h"

namespace tavrel::Gen3Import {

/// All that a dump says of its world. Its bytes belong to the dump, which has to live on.
struct WorldRead : Result {
    Record maps, encounters;
    std::map<int, MapLayoutRead> layouts; ///< by offset, like the tilesets
    std::map<int, TilesetRead> tilesets;
    FieldGraphicsRead graphics;
    ScriptsRead scripts;
};

/// Reads it, with pauses. Anything that does not decode refuses all of it; the detail says what.
/// All arguments must live until the reading has ended.
LongStep read_world(const RomFile& rom, const Gen3Layout::LayoutProfile& layout, WorldRead& world);

} // namespace tavrel::Gen3Import
