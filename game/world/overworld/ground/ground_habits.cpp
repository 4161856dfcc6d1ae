/*
 * Describes how each generation reads its maps, as constant tables of flags and functions, so that
 * shared code need not ask which generation is running. The first set of functions takes tile
 * numbers and goes by the tileset and the first generation's tables; the second takes collision
 * codes. Both have the same parameters, which is why some go unused. GroundHabits::of() picks the
 * table for the game data.
 */
#include "game/world/overworld/ground/ground_habits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/tilesets.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

using namespace Gen2WorldCollision;

// The first generation looks at the tile in a cell's lower left corner.

int tile_in_block(const Gen2WorldTileset& tileset, int block, Cell place) {
    // The cell's place in its block is first turned into the place of one of the block's tiles,
    // and that tile's number stands for the whole cell.
    return tileset.tile_index(block, Gen1Layout::cell_tile_index(place.x, place.y));
}

int tile_permission(int tile, const Gen2WorldTileset* tileset) {
    return gen1_permission(tileset, tile);
}

// The habit has no parameter for this difference, so it gets a function of its own.
int ostrin_tile_permission(int tile, const Gen2WorldTileset* tileset) {
    return gen1_permission(tileset, tile, true);
}

// The pairs hold both ways, so the direction does not matter. The mode does, as it chooses between
// the land and the water pairs.
bool tiles_part(const Ground& ground, Cell from, int tile_ahead, Cell /*direction*/) {
    return gen1_pair_blocked(ground.map.tileset, collision_code_at(ground, from), tile_ahead,
                             ground.mode == MovementMode::SURF);
}

bool tiles_allow_hop(const Ground& ground, int here, int ahead, Cell direction) {
    return gen1_allows_hop(ground.map.tileset, here, ahead, direction);
}

bool is_tree_tile(const Ground& ground, int tile) {
    // Any tile that cut_tile() has a result for counts as a tree; a negative one means there is
    // none.
    return Gen1Layout::cut_tile(ground.map.tileset, tile) >= 0;
}

bool is_counter_tile(const Ground& ground, int tile) {
    return std::ranges::find(ground.tileset->counter_tiles, tile) !=
           ground.tileset->counter_tiles.end();
}

bool is_door_tile(const Ground& ground, int tile) {
    return gen1_is_door_tile(ground.map.tileset, tile);
}

bool shows_grass_tile(const Ground& ground, Cell cell) {
    // Tilesets without grass are ruled out before the comparison, so NO_TILE is never matched
    // against a cell's tile. It goes by the drawn tile, so grass in the border block counts beyond
    // the edge.
    return ground.tileset && ground.tileset->grass_tile != Gen2WorldTileset::NO_TILE &&
           gen1_tile_drawn_at(ground, cell) == ground.tileset->grass_tile;
}

bool door_lets_go(const Ground& ground, Cell cell, Cell direction) {
    // A door tile is left downwards only, any other tile in every direction.
    return direction == DOWN || !is_door_tile(ground, collision_code_at(ground, cell));
}

// The second generation gives each cell a code.

int collision_in_block(const Gen2WorldTileset& tileset, int block, Cell place) {
    return tileset.collision_index(block, place.x, place.y);
}

int collision_permission(int code, const Gen2WorldTileset* /*tileset*/) {
    return permission_for(code);
}

// Reads the cell and its four neighbours from the ground itself and does not use the code ahead
// that it is given.
bool walls_part(const Ground& ground, Cell from, int /*code_ahead*/, Cell direction) {
    const Surroundings codes{.here = collision_code_at(ground, from),
                             .above = collision_code_at(ground, from + UP),
                             .below = collision_code_at(ground, from + DOWN),
                             .left = collision_code_at(ground, from + LEFT),
                             .right = collision_code_at(ground, from + RIGHT)};
    // The permissions are a set of bits, one of which stands for the direction of the step; if it
    // is set, the way is barred.
    return (tile_permissions(codes, ground.quenloe) & face_mask_for_direction(direction)) != 0;
}

// The code one stands on decides alone, whereas the first generation also looks at the tile ahead.
bool code_allows_hop(const Ground& /*ground*/, int here, int /*ahead*/, Cell direction) {
    return allows_hop(here, direction);
}

bool is_tree_code(const Ground& /*ground*/, int code) {
    return Gen2WorldFieldMove::cut_tree_tile(code);
}

bool is_counter_code(const Ground& /*ground*/, int code) {
    return is_counter(code);
}

bool is_door_code(const Ground& /*ground*/, int code) {
    return code == COLL_DOOR || code == COLL_DOOR_79 || code == COLL_CAVE;
}

bool has_grass_code(const Ground& ground, Cell cell) {
    return is_grass(collision_code_at(ground, cell));
}

bool current_lets_go(const Ground& ground, Cell cell, Cell direction) {
    const int code = collision_code_at(ground, cell);
    const ForcedAction forced = forced_action(code);
    // Only a forced walk holds anyone back: such a cell is left in its own direction, or upwards
    // too if it is a waterfall.
    return forced.kind != ForcedAction::WALK || direction == forced.direction ||
           (direction == UP && Gen2WorldFieldMove::waterfall_tile(code));
}

constexpr GroundHabits FIRST_GENERATION = {
    .cells_have_codes = false,
    .block_0_is_border = false,
    .border_can_be_faced = true,
    .code_in_block = tile_in_block,
    .permission = tile_permission,
    .edge_blocked = tiles_part,
    .allows_hop = tiles_allow_hop,
    .is_tree = is_tree_tile,
    .is_counter = is_counter_tile,
    .is_door = is_door_tile,
    .grows_grass = shows_grass_tile,
    .lets_go = door_lets_go,
};

/// Its third edition has fewer shores.
constexpr GroundHabits OSTRIN = [] {
    // Starts from a copy, so all habits but the permission stay those of the first generation.
    GroundHabits habits = FIRST_GENERATION;
    habits.permission = ostrin_tile_permission;
    return habits;
}();

constexpr GroundHabits SECOND_GENERATION = {
    .cells_have_codes = true,
    .block_0_is_border = true,
    .border_can_be_faced = false,
    .code_in_block = collision_in_block,
    .permission = collision_permission,
    .edge_blocked = walls_part,
    .allows_hop = code_allows_hop,
    .is_tree = is_tree_code,
    .is_counter = is_counter_code,
    .is_door = is_door_code,
    .grows_grass = has_grass_code,
    .lets_go = current_lets_go,
};

} // namespace

const GroundHabits& GroundHabits::of(const GameData& data) {
    // The generation is asked first, so the id matters only within the first. The tables last as
    // long as the program, so a Ground can keep the reference.
    return data.generation() != RomRegistry::GEN1 ? SECOND_GENERATION
           : data.id() == RomRegistry::OSTRIN     ? OSTRIN
                                                  : FIRST_GENERATION;
}

} // namespace tavrel
