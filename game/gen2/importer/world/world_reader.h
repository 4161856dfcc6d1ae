#pragma once

#include <vector>

#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/world/map_reader.h"
#include "game/gen2/importer/world/sprite_reader.h"
#include "game/gen2/importer/world/tileset_reader.h"

namespace tavrel::Gen2Import {

/// All that a dump says of its overworld, or the first fault.
struct WorldRead : Result {
    SpritesRead sprites;
    IconsRead icons;
    EffectsRead effects;
    WorldTableRead palettes, animation_assets, roofs;
    std::vector<TilesetRead> tilesets;
    List maps;
    Record command_queues;
};

/// Reads it tileset by tileset and map by map, with a pause after each. What the maps reach goes to
/// the payloads; a check does without them. All arguments must live until the reading has ended.
LongStep read_world(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                    WorldPayloads* payloads, WorldRead& world);

} // namespace tavrel::Gen2Import
