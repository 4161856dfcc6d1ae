/*
 * Answers who may stand on or step to a cell of the current map. A step of the player is judged in
 * two layers: step_permission_allows() looks at bounds, walls and ground, and can_walk_to() adds
 * whoever is in the way. Objects go through can_object_walk_to(), which has stricter rules about
 * cells that are just being left. Cells held by actors of mods lie in `world.actor_cells` and
 * block both.
 */
#include "game/world/overworld/ground/occupancy.h"

#include <algorithm>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/people_habits.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {
namespace {

using Gen2WorldCollision::LAND_TILE, Gen2WorldCollision::WATER_TILE;

bool is_there(const Gen2WorldObject& object) {
    return object.active && !object.deleted;
}

bool held_by_actor(const Overworld& world, Cell cell) {
    return !world.actor_cells.empty() && world.actor_cells.contains(cell);
}

/// Behind the player in a dead end he would shut him in: they change places.
bool follows_player(const Overworld& world, const Gen2WorldObject& object) {
    return world.follow && world.follow->leader == Gen2WorldObject::PLAYER_INDEX &&
           world.follow->follower == object.index;
}

/// Nobody stands on the cell, is just leaving it or holds it.
bool unoccupied(const Overworld& world, Cell cell, const Gen2WorldObject& mover) {
    // During a step the player's cell is already the one he goes to: at (5, 4) with direction (1,
    // 0) he is leaving (4, 4), which stays closed too.
    const Cell left =
        world.step.in_progress() ? world.player.cell - world.step.direction : world.player.cell;
    return cell != world.player.cell && cell != left && !held_by_actor(world, cell) &&
           std::ranges::none_of(world.objects, [&](const Gen2WorldObject& other) {
               // The mover is told apart by its address, so an object of the map must be passed
               // itself; a copy would find the original in its way.
               return &other != &mover && is_there(other) &&
                      (other.occupies(cell) || other.vacating_cell() == cell);
           });
}

} // namespace

// Off the water only land will do. While surfing, water will do, and land only from a cell of
// water, which is how he gets ashore.
bool player_may_enter(const Overworld& world, int permission) {
    if (world.player.mode != MovementMode::SURF) {
        return permission == LAND_TILE;
    }
    return permission == WATER_TILE ||
           (permission == LAND_TILE &&
            collision_permission_at(world, world.player.cell) == WATER_TILE);
}

bool step_permission_allows(const Overworld& world, Cell cell, Cell direction) {
    const Ground ground = world;
    // Bounds come first, so that codes and permissions are looked up only for cells of the map.
    return cell_in_bounds(ground, cell) &&
           !edge_step_blocked(ground, world.player.cell, collision_code_at(ground, cell),
                              direction) &&
           player_may_enter(world, collision_permission_at(ground, cell));
}

bool can_walk_to(const Overworld& world, Cell cell, Cell direction) {
    return step_permission_allows(world, cell, direction) && !held_by_actor(world, cell) &&
           std::ranges::none_of(world.objects, [&](const Gen2WorldObject& object) {
               return is_there(object) && !follows_player(world, object) &&
                      (object.occupies(cell) ||
                       (world.people.hold_cells_they_leave && object.vacating_cell() == cell));
           });
}

bool can_object_walk_to(const Overworld& world, Cell cell, const Gen2WorldObject& object,
                        Cell direction) {
    const Ground ground = world;
    // Side walls are asked about once, between the object's own cell and the wanted one, even if
    // it is big.
    if (Gen2WorldCollision::side_wall_step_blocked(gen2_code_at(ground, object.cell),
                                                   gen2_code_at(ground, cell), direction)) {
        return false;
    }
    const int size = object.is_big_object() ? 2 : 1;
    const int wanted = object.is_swimming() ? WATER_TILE : LAND_TILE;
    for (int part = 0; part < size * size; ++part) {
        // For a big object the parts 0 to 3 give the offsets (0, 0), (1, 0), (0, 1) and (1, 1).
        const Cell covered = cell + Cell{part % size, part / size};
        // A big object going from (4, 4) to (5, 4) already has (5, 4) and (5, 5); only (6, 4) and
        // (6, 5) are tested.
        if (size > 1 && direction != NO_DIRECTION && object.occupies(covered)) {
            continue; // its own already
        }
        if (collision_permission_at(ground, covered) != wanted ||
            !unoccupied(world, covered, object)) {
            return false;
        }
    }
    return true;
}

std::set<Cell> taken_cells(const Overworld& world) {
    std::set<Cell> cells;
    for (const Gen2WorldObject& object : world.objects) {
        if (!is_there(object)) {
            continue;
        }
        const int size = object.is_big_object() ? 2 : 1;
        for (int part = 0; part < size * size; ++part) {
            cells.insert(object.cell + Cell{part % size, part / size});
        }
        cells.insert(object.vacating_cell());
    }
    for (const auto& standing : {player_walk_cells(world), companion_cells(world)}) {
        cells.insert(standing.begin(), standing.end());
    }
    return cells;
}

// Replaces the whole set, so an empty one frees every cell that was held.
void set_actor_cells(Overworld& world, std::set<Cell> cells) {
    world.actor_cells = std::move(cells);
}

} // namespace tavrel
