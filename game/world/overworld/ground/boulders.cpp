#include "game/world/overworld/ground/boulders.h"

#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field_rules.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {
namespace {

bool gen1_lets_boulder_on(const Overworld& world, Cell landing) {
    const int tile = gen1_tile_drawn_at(world, landing);
    return collision_permission_at(world, landing) == Gen2WorldCollision::LAND_TILE &&
           !Gen2WorldCollision::gen1_pair_blocked(
               world.map->tileset, gen1_tile_drawn_at(world, world.player.cell), tile, false) &&
           tile != Gen1Layout::BOULDER_STAIRS_TILE && !object_at(world, landing);
}

} // namespace

std::optional<MoveResult::Boulder> try_push_boulder(Overworld& world, Cell direction, Cell cell) {
    if (!strength_active(world) ||
        (!world.gen1 && !step_permission_allows(world, cell, direction))) {
        return std::nullopt;
    }
    Gen1Walk& walk = world.first.walk;
    Gen2WorldObject* boulder = object_at(world, cell);
    if (!boulder || !boulder->is_strength_boulder() || boulder->is_stepping()) {
        walk.boulder_tried = false;
        return std::nullopt;
    }
    if (Gen2WorldCollision::is_pit_tile(gen2_code_at(world, boulder->cell))) {
        return std::nullopt;
    }
    const Cell landing = boulder->cell + direction;
    if (world.gen1) {
        if (!std::exchange(walk.boulder_tried, true)) {
            return std::nullopt;
        }
        if (!gen1_lets_boulder_on(world, landing)) {
            walk.boulder_tried = false;
            return std::nullopt;
        }
        walk.dust_facing = world.player.facing;
    } else if (!can_object_walk_to(world, landing, *boulder, direction)) {
        return std::nullopt;
    }
    const MoveResult::Boulder pushed{boulder->index, boulder->cell, landing};
    boulder->cell = landing;
    boulder->start_step(direction, STEP_PASSES_BOULDER_PUSH);
    remember_object_position(world, *boulder);
    walk.last_boulder = boulder->index;
    world.first.pushed_boulder = true;
    return pushed;
}

} // namespace tavrel
