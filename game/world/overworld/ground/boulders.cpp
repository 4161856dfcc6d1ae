/*
 * Moves a strength boulder on by one cell when the player walks against it. try_push_boulder()
 * gets all refusals out of the way before it touches the boulder, then moves it, starts its step
 * and notes the push in world.first.
 */
#include "game/world/overworld/ground/boulders.h"

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/walk_habits.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {

std::optional<MoveResult::Boulder> try_push_boulder(Overworld& world, Cell direction, Cell cell) {
    if (!strength_active(world)) {
        return std::nullopt;
    }
    Gen2WorldObject* boulder = object_at(world, cell);
    if (!boulder || !boulder->is_strength_boulder() || boulder->is_stepping()) {
        // An earlier try is forgotten as soon as there is no resting boulder ahead.
        world.first.walk.boulder_tried = false;
        return std::nullopt;
    }
    // This looks at the cell the boulder lies on, not at the one it would move to.
    if (Gen2WorldCollision::is_pit_tile(gen2_code_at(world, boulder->cell))) {
        return std::nullopt;
    }
    if (!world.walking.boulder_yields(world, *boulder, direction)) {
        return std::nullopt;
    }
    // Built before the boulder moves, because its old cell is overwritten next.
    const MoveResult::Boulder pushed{boulder->index, boulder->cell, boulder->cell + direction};
    boulder->cell = pushed.to;
    boulder->start_step(direction, STEP_PASSES_BOULDER_PUSH);
    remember_object_position(world, *boulder);
    world.first.walk.last_boulder = boulder->index;
    world.first.pushed_boulder = true;
    return pushed;
}

bool boulder_on_its_way(const Overworld& world) {
    return world.first.walk.dust_facing >= 0;
}

} // namespace tavrel
