/*
 * Tells what a cell is and whether one can stand on it, step off it or hop from it, alike for both
 * generations. A Ground ties a map to its changed blocks, tileset and movement mode.
 * collision_code_at() fetches a cell's code from these, and ground.habits says what the code
 * means; most other questions are put together from the two. The last functions apply this to the
 * cell that the player faces.
 */
#include "game/world/overworld/ground/ground.h"

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"

namespace tavrel {

// Ground keeps its changes by reference, so the default needs an empty list that lives as long as
// the program.
const ChangedBlocks Ground::NO_CHANGES;

// Not explicit, so a world can be passed wherever a Ground is wanted. The references point into
// the world, which must outlive the Ground, while the mode is a copy and does not follow later
// changes.
Ground::Ground(const Overworld& world)
    : data(world.data),
      map(*world.map),
      tileset(world.tileset),
      changed(world.changes.blocks),
      mode(world.player.mode),
      quenloe(world.quenloe),
      habits(world.ground) {}

// The caller keeps data, map and changes alive for as long as the Ground is used.
Ground::Ground(const GameData& data, const Gen2WorldMap& map, const ChangedBlocks& changed,
               MovementMode mode)
    : data(data),
      map(map),
      tileset(data.tilesets().world_tileset(map.tileset)),
      changed(changed),
      mode(mode),
      quenloe(data.is_quenloe_profile()),
      habits(GroundHabits::of(data)) {}

bool cell_in_bounds(const Ground& ground, Cell cell) {
    return cell.x >= 0 && cell.y >= 0 && cell.x < ground.map.collision_width &&
           cell.y < ground.map.collision_height;
}

int collision_code_at(const Ground& ground, Cell cell) {
    if (!ground.tileset) {
        return -1;
    }
    if (!ground.changed.empty()) {
        // A changed block makes the map's stored code stale, so the code is read from the new
        // block. Cell (5, 2) lies in block (2, 1), at place (1, 0) within it.
        const auto change = ground.changed.find(block_of(cell));
        if (change != ground.changed.end()) {
            return ground.habits.code_in_block(*ground.tileset, change->second,
                                               place_in_block(cell));
        }
    }
    return ground.map.collision_at(cell.x, cell.y);
}

int gen2_code_at(const Ground& ground, Cell cell) {
    return ground.habits.cells_have_codes ? collision_code_at(ground, cell) : -1;
}

int collision_permission_at(const Ground& ground, Cell cell) {
    return ground.habits.permission(collision_code_at(ground, cell), ground.tileset);
}

bool edge_step_blocked(const Ground& ground, Cell from, int code_ahead, Cell direction) {
    // A direction that is not one of the four facings is never blocked.
    return facing_of(direction) >= 0 &&
           ground.habits.edge_blocked(ground, from, code_ahead, direction);
}

bool step_blocked_from(const Ground& ground, Cell from, Cell direction) {
    return edge_step_blocked(ground, from, collision_code_at(ground, from + direction), direction);
}

bool allows_hop_at(const Ground& ground, Cell cell, Cell direction) {
    return ground.habits.allows_hop(ground, collision_code_at(ground, cell),
                                    collision_code_at(ground, cell + direction), direction);
}

bool standable_at(const Ground& ground, Cell cell) {
    if (!cell_in_bounds(ground, cell)) {
        return false;
    }
    const int code = collision_code_at(ground, cell);
    // A tree that can be cut may well be a wall by its permission, so it is asked for separately.
    return ground.habits.permission(code, ground.tileset) != Gen2WorldCollision::WALL_TILE ||
           ground.habits.is_tree(ground, code);
}

bool reach_step_blocked(const Ground& ground, Cell from, Cell direction) {
    // A copy, so that the caller's mode stays as it is. The mode follows the cell one leaves,
    // which picks the land or water pairs in the first generation.
    Ground walked = ground;
    walked.mode = collision_permission_at(ground, from) == Gen2WorldCollision::WATER_TILE
                      ? MovementMode::SURF
                      : MovementMode::WALK;
    return step_blocked_from(walked, from, direction);
}

Cell facing_direction(const Overworld& world) {
    return direction_of(world.player.facing);
}

Cell facing_cell(const Overworld& world) {
    return world.player.cell + facing_direction(world);
}

Cell object_facing_cell(const Overworld& world) {
    const Ground ground = world;
    const Cell faced = facing_cell(world);
    const int code = ground.habits.border_can_be_faced ? gen1_tile_drawn_at(ground, faced)
                                                       : collision_code_at(ground, faced);
    // With the player at (3, 4) facing up to a counter at (3, 3), this gives (3, 2).
    return ground.habits.is_counter(ground, code) ? faced + facing_direction(world) : faced;
}

} // namespace tavrel
