/*
 * Finds out what a step in some direction meets and starts what follows from it. enter() looks for
 * stairs first and leaves the rest to ride_into(), which may hand the player over to a task or
 * turn a gate before it answers. run_into() then acts on the answer, while is_blocked() and
 * faces_fishable_water() merely look.
 */
#include "game/gen3/field/player/player_collisions.h"

#include "game/core/numbers.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

constexpr int LAND = 3; ///< the elevation of every shore
constexpr int FIRST_RAIL = 211, LAST_RAIL = 214;
constexpr int LEDGES_JUMPED = 43; ///< a statistic
constexpr int TOLQUAY_BOULDER = 87, HAWE_BOULDER = 97;
constexpr int TOLQUAY_FISHABLE[] = {16, 17, 18, 20, 21, 80, 81, 82, 83};
constexpr int HAWE_WATER = 2; ///< a terrain

} // namespace

Gen3Collision Gen3PlayerCollisions::base(Gen3Direction direction) const {
    return body_.objects.collision_at(body_.object(), body_.ahead(direction), direction);
}

Gen3Collision Gen3PlayerCollisions::enter(Gen3Direction direction, Gen3Requests& requests) {
    return is_straight(direction) &&
                   Gen3Behavior::stair_warp(body_.behavior_here(), body_.group) == direction
               ? Gen3Collision::DIRECTIONAL_STAIR_WARP
               : ride_into(direction, requests);
}

Gen3Collision Gen3PlayerCollisions::ride_into(Gen3Direction direction, Gen3Requests& requests) {
    if (!is_straight(direction)) {
        return Gen3Collision::IMPASSABLE;
    }
    const Cell cell = body_.ahead(direction);
    const Gen3Collision collision = base(direction);
    // To a surfer the shore is an elevation mismatch, so this must come before collisions are
    // returned, or nobody would get off the water.
    if (collision == Gen3Collision::ELEVATION_MISMATCH && gets_ashore(cell)) {
        tasks_.dismount(direction, requests);
        return Gen3Collision::STOP_SURFING;
    }
    // Tested before other collisions are returned, so a ledge can be jumped even where base()
    // reports one. It works in the ledge's own direction alone.
    if (Gen3Behavior::ledge(body_.behavior_ahead(direction)) == direction) {
        // The jump covers two cells, so the cell behind the ledge is the one that must exist. The
        // statistic is not counted when it doesn't.
        if (body_.grid().side_at(next_cell(cell, direction)) == Gen3Side::INVALID) {
            return Gen3Collision::IMPASSABLE; // it leads out of the world
        }
        body_.events().increment_stat(LEDGES_JUMPED);
        return Gen3Collision::LEDGE_JUMP;
    }
    if (collision == Gen3Collision::OBJECT_EVENT) {
        if (const int boulder = boulder_at(cell, direction); boulder >= 0) {
            tasks_.push(boulder, direction);
            return Gen3Collision::PUSHED_BOULDER;
        }
    }
    if (collision != Gen3Collision::NONE) {
        return collision;
    }
    // Gates are asked once nothing else bars the way, so that none turns for a step that fails
    // anyway. Turning and blocking are separate answers.
    const Gen3RotatingGates::Answer gate = gates_.ask(cell, direction);
    if (gate.push) {
        gates_.turn(*gate.push, requests);
    }
    return gate.blocked ? Gen3Collision::ROTATING_GATE : track_ahead(direction);
}

// Collisions that are neither a ledge nor a bump do nothing here: for STOP_SURFING or
// PUSHED_BOULDER, ride_into() has already started the task.
void Gen3PlayerCollisions::run_into(Gen3Collision collision, Gen3Direction direction,
                                    Gen3Action step, Gen3Requests& requests) {
    if (collision == Gen3Collision::LEDGE_JUMP) {
        body_.jump_ledge(direction, requests);
    } else if (is_bump(collision)) {
        // The creature that is just leaving the cell makes no sound of a wall, but the step on the
        // spot is done all the same.
        if (collision != Gen3Collision::OBJECT_EVENT ||
            !body_.bumps_into_isle_creature(direction)) {
            body_.sound_bump(direction, requests);
        }
        body_.act(step, direction, Gen3Copied::WALK);
    }
}

bool Gen3PlayerCollisions::is_blocked(Gen3Direction direction) const {
    return base(direction) != Gen3Collision::NONE ||
           track_ahead(direction) != Gen3Collision::NONE ||
           gates_.ask(body_.ahead(direction), direction, true).blocked;
}

Gen3Collision Gen3PlayerCollisions::track_ahead(Gen3Direction direction) const {
    return is_tolquay(body_.group) ? track_on(body_.behavior_ahead(direction))
                                   : Gen3Collision::NONE;
}

Gen3Collision Gen3PlayerCollisions::track_on(int behavior) {
    // Indexed by the distance from the first rail: 211 gives ISOLATED_VERTICAL_RAIL, 213 gives
    // VERTICAL_RAIL. The order must match the behaviors.
    constexpr Gen3Collision RAILS[] = {
        Gen3Collision::ISOLATED_VERTICAL_RAIL, Gen3Collision::ISOLATED_HORIZONTAL_RAIL,
        Gen3Collision::VERTICAL_RAIL, Gen3Collision::HORIZONTAL_RAIL};
    return behavior == Gen3Behavior::TOLQUAY_BUMPY_SLOPE     ? Gen3Collision::WHEELIE_HOP
           : behavior >= FIRST_RAIL && behavior <= LAST_RAIL ? RAILS[behavior - FIRST_RAIL]
                                                             : Gen3Collision::NONE;
}

bool Gen3PlayerCollisions::gets_ashore(Cell cell) const {
    // An object standing on the shore at elevation 3 keeps the surfer on the water.
    return body_.travel.by == Gen3PlayerState::SURFING && body_.grid().elevation_at(cell) == LAND &&
           body_.objects.at_position(cell, LAND) < 0;
}

/// The slot of a boulder that can be pushed on, or -1.
int Gen3PlayerCollisions::boulder_at(Cell cell, Gen3Direction direction) const {
    const bool hawe = body_.group == Gen3Group::HAWE;
    const int slot = body_.objects.at_position(cell);
    if (slot < 0 || !body_.events().flag_get(body_.events().strength_flag())) {
        return -1;
    }
    const Gen3Object& boulder = body_.objects.object(slot);
    const Cell target = next_cell(cell, direction);
    const int ground = body_.grid().behavior_at(target);
    // A hole is accepted without a collision test, so that the boulder can drop into it. Stairs
    // are refused even when they are free.
    const bool rolls =
        boulder.graphics_id == (hawe ? HAWE_BOULDER : TOLQUAY_BOULDER) &&
        ((hawe && ground == Gen3Behavior::HAWE_HOLE) ||
         (ground != Gen3Behavior::WARP_STAIRS &&
          body_.objects.collision_at(boulder, target, direction) == Gen3Collision::NONE));
    return rolls ? slot : -1;
}

bool Gen3PlayerCollisions::faces_fishable_water() const {
    const Gen3Direction facing = body_.object().facing;
    // Fishing needs a player on land and a mismatch ahead; any other collision, such as somebody
    // standing there, rules it out before the water itself is looked at.
    if (!is_straight(facing) || body_.object().previous_elevation != LAND ||
        base(facing) != Gen3Collision::ELEVATION_MISMATCH) {
        return false;
    }
    return body_.group == Gen3Group::HAWE
               ? body_.grid().terrain_at(body_.ahead(facing)) == HAWE_WATER
               : is_one_of(body_.behavior_ahead(facing), TOLQUAY_FISHABLE);
}

} // namespace tavrel
