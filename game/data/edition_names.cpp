/*
 * Picks the name table by generation: the first generation's is asked by edition id and number, so
 * a map's group plays no part there, and for every other generation the second's is asked by
 * profile.
 */
#include "game/data/edition_names.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

std::string edition_map_name(const GameData& data, int group, int number) {
    return data.generation() == RomRegistry::GEN1
               ? Gen1Layout::map_name(data.id(), number)
               : Gen2Layout::map_name(data.is_quenloe_profile(), group, number);
}

std::string edition_tileset_name(const GameData& data, int number) {
    return data.generation() == RomRegistry::GEN1
               ? Gen1Layout::tileset_name(data.id(), number)
               : std::string(Gen2Layout::tileset_name(data.is_quenloe_profile(), number));
}

} // namespace tavrel
