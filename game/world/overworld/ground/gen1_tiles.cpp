/*
 * Finds the tiles that a cell shows in the first generation, and from them whether and how often
 * something wild appears. One tile of a cell decides about walking, doors and warps, another about
 * what lives there; beyond the edge both come from the border block. gen1_encounter_rate_at()
 * first asks whether the step is open, then reads the second tile and picks a wild table by it.
 */
#include "game/world/overworld/ground/gen1_tiles.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/data/world/encounter_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/ground/placements.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {

int gen1_tile_drawn_at(const Ground& ground, Cell cell) {
    const int tile = collision_code_at(ground, cell);
    // A border block that the tileset does not have cannot be looked up, so the -1 stands.
    if (tile >= 0 || !ground.tileset || ground.map.border_block >= ground.tileset->block_count) {
        return tile;
    }
    return ground.habits.code_in_block(*ground.tileset, ground.map.border_block,
                                       place_in_block(cell));
}

int gen1_encounter_tile_at(const Ground& ground, Cell cell) {
    if (!ground.tileset) {
        return -1;
    }
    // A negative code is taken to mean that the cell lies outside the map.
    const int block = collision_code_at(ground, cell) < 0 ? ground.map.border_block
                                                          : block_at(ground, block_of(cell));
    const Cell place = place_in_block(cell);
    return block >= ground.tileset->block_count
               ? -1
               : ground.tileset->tile_index(
                     block, Gen1Layout::cell_encounter_tile_index(place.x, place.y));
}

int gen1_screen_tile(Overworld& world, int column, int row) {
    constexpr int FIRST_PLAYER_ROW = Gen1Layout::SCREEN_PLAYER_ROW - 1;
    constexpr int SIDE = Gen1Layout::MAP_BLOCK_TILE_WIDTH;
    // Doubling the player's cell gives its upper left tile, from which the rest of the screen is
    // counted. With the player at (5, 3) that is tile (10, 6), and one column further right (11,
    // 6).
    const Cell tile = world.player.cell * 2 +
                      Cell{column - Gen1Layout::SCREEN_PLAYER_COLUMN, row - FIRST_PLAYER_ROW};
    return world.tileset->tile_index(expanded_block_at(world, block_of(block_of(tile))).number,
                                     (tile.y & (SIDE - 1)) * SIDE + (tile.x & (SIDE - 1)));
}

bool gen1_encounter_step_open(const Ground& ground, Cell cell) {
    const Gen2WorldMap& map = ground.map;
    const int drawn = gen1_tile_drawn_at(ground, cell);
    // False without a tileset, which gen1_encounter_rate_at() relies on when it reads the grass
    // tile. On a map 20 cells wide, column 19 is closed.
    return ground.tileset && cell.x != map.collision_width - 1 &&
           cell.y != map.collision_height - 1 &&
           !Gen2WorldCollision::gen1_is_warp_tile(map.tileset, drawn) &&
           !Gen2WorldCollision::gen1_is_door_tile(map.tileset, drawn);
}

int gen1_encounter_rate_at(const Ground& ground, Cell cell) {
    if (!gen1_encounter_step_open(ground, cell)) {
        return 0;
    }
    const auto rate = [&ground](WildMethod method) {
        return ground.data.encounters().wild_table(method, ground.map.id()).rate_at(0);
    };
    const int tile = gen1_encounter_tile_at(ground, cell);
    if (tile == ground.tileset->grass_tile) {
        return rate(WildMethod::GRASS);
    }
    if (tile == Gen1Layout::WATER_TILE) {
        return rate(WildMethod::SURF);
    }
    // Indoors something lives on every floor.
    const bool outside = ground.map.number < Gen1Layout::FIRST_INDOOR_MAP;
    const bool forest = ground.map.tileset == Gen1Layout::TILESET_FOREST;
    // Outdoors and in the forest tileset, ground that is neither grass nor water has nothing.
    // Other indoor floors use the grass table.
    return outside || forest ? 0 : rate(WildMethod::GRASS);
}

bool in_grass(const Ground& ground, Cell cell) {
    return ground.habits.grows_grass(ground, cell);
}

} // namespace tavrel
