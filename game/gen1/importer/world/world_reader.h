#pragma once

#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/world/encounter_reader.h"
#include "game/gen1/importer/world/sprite_reader.h"
#include "game/gen1/importer/world/tileset_reader.h"
#include "game/gen1/translator/walk_log.h"

namespace tavrel::Gen1Import {

/// All that a dump says of its world, or the first fault.
struct WorldRead : Result {
    PalettesRead palettes;
    SpritesRead sprites;
    EncountersRead encounters;
    EffectsRead effects;
    IconsRead icons;
    std::vector<Tileset> tilesets;
    List maps, trades;
    Gen1Translator::WalkLog log;    ///< which scripts could not be read
    std::vector<std::string> unmet; ///< routines and bytes that no script of a map names
};

/// Reads it map by map, with a pause after each. All arguments must live until the reading has
/// ended.
LongStep read_world(const RomFile& rom, const LayoutProfile& layout, WorldRead& world);

} // namespace tavrel::Gen1Import
