/*
 * Answers questions about maps, tiles and colours by comparing their numbers with fixed lists and
 * ranges, and keeps no state between calls. The order of the tests carries meaning, since
 * exceptions come before the general rule. Map palettes go from tileset to outdoor map to single
 * rooms, and end with the town of the last map.
 */
#include "game/gen1/layout/field/map_rules.h"

#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/tilesets.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {
namespace {

// Movement kinds of the shared world for bytes without a row
constexpr int MOVEMENT_WANDER = 2, MOVEMENT_SPINRANDOM_SLOW = 3;

int town_palette(int map) {
    // Town palettes must follow PAL_BRISBY in map order: map 3 gives PAL_BRISBY + 3, while 11 and
    // -1 give PAL_ROUTE.
    return map >= 0 && map < NUM_CITY_MAPS ? PAL_BRISBY + map : PAL_ROUTE;
}

} // namespace

bool is_real_map(int map) {
    return !lists(UNUSED_MAPS, map);
}

bool is_safari_battle_map(int map) {
    return map >= SAFARI_FIRST_MAP && map < SAFARI_BATTLE_END_MAP;
}

bool is_safari_map(int map) {
    return map >= SAFARI_FIRST_MAP && map < SAFARI_WINDOW_END_MAP;
}

bool is_dungeon_map(int map) {
    return lists(DUNGEON_MAPS, map) ||
           std::ranges::any_of(DUNGEON_MAP_RANGES, [map](const MapRange& range) {
               // Both ends belong to the range, unlike the safari bounds above: 61 is a dungeon,
               // 62 is not.
               return map >= range.first && map <= range.last;
           });
}

bool is_outside_tileset(int tileset) {
    return tileset == TILESET_OVERWORLD || tileset == TILESET_PLATEAU;
}

bool warp_wants_carpet(int map, int tileset) {
    // Must come first, or a match on the tileset below could still ask for a carpet here.
    if (map == MAP_SS_CALEDRA_3F) {
        return false;
    }
    return lists(WARP_CARPET_MAPS, map) || is_outside_tileset(tileset) || tileset == TILESET_SHIP ||
           tileset == TILESET_SHIP_PORT;
}

int cut_tile(int tileset, int tile) {
    const bool falls =
        tileset == TILESET_GYM
            ? tile == CUT_GYM_TREE_TILE
            : tileset == TILESET_OVERWORLD && (tile == CUT_TREE_TILE || tile == CUT_GRASS_TILE);
    return falls ? tile : -1;
}

int cut_block_swap(int block) {
    return value_for(CUT_BLOCK_SWAPS, block, -1);
}

bool is_shore_or_water(int tileset, bool water, int tile, bool ostrin) {
    if (!water) {
        return false;
    }
    if (tile == WATER_TILE) {
        return true;
    }
    // Plain water has already been accepted, so these tilesets lose only their shore tiles.
    const bool no_shore =
        tileset == TILESET_SHIP_PORT || (ostrin && lists(OSTRIN_NO_SHORE_TILESETS, tileset));
    return !no_shore && lists(SHORE_TILES, tile);
}

int object_movement(int byte_1, int byte_2) {
    // The first byte only picks the table; the second is the key in it.
    return byte_1 == OBJECT_MOVEMENT_STAY
               ? value_for(OBJECT_STANDING_MOVEMENTS, byte_2, MOVEMENT_SPINRANDOM_SLOW)
               : value_for(OBJECT_WALKING_MOVEMENTS, byte_2, MOVEMENT_WANDER);
}

int overworld_palette(std::string_view id, int map, int tileset, int last_map) {
    // Tilesets outrank map numbers, so a cavern keeps its cave colours whatever map it is on.
    if (tileset == TILESET_CEMETERY) {
        return PAL_GRAYMON;
    }
    if (tileset == TILESET_CAVERN) {
        return PAL_CAVE;
    }
    if (map < FIRST_INDOOR_MAP) {
        return town_palette(map);
    }
    if ((map >= AQUILLON_CAVE_2F && map <= AQUILLON_CAVE_1F) || map == HARGANS_ROOM) {
        return PAL_CAVE;
    }
    if (map == FROSTINES_ROOM) {
        return PAL_BRISBY;
    }
    if (id == RomRegistry::OSTRIN && (map == TRADE_CENTER || map == COLOSSEUM)) {
        return PAL_GRAYMON;
    }
    // Without a last map the default of -1 ends in PAL_ROUTE.
    return town_palette(last_map);
}

int vk_palette(int offset, int palette_register) {
    // A larger offset reads earlier entries. Widening to 64 bits before subtracting keeps extreme
    // offsets from overflowing, and an entry outside the table falls back to FADE_PAL_BASE, the
    // one for offset 0 and register 0.
    const std::int64_t entry = std::int64_t{FADE_PAL_BASE} - offset + palette_register;
    return FADE_PALS[fits(entry, 1, FADE_PALS.size()) ? static_cast<std::size_t>(entry)
                                                      : std::size_t{FADE_PAL_BASE}];
}

} // namespace tavrel::Gen1Layout
