/*
 * Keeps at most one pair of leader and follower in world.follow and moves the follower into the
 * cells that the leader leaves. Starting replaces the pair and may put the follower beside the
 * leader; stopping clears it. Whoever moves a leader calls advance_followers() once that step is
 * counted in the leader's remaining passes, since the follower's wait is worked out from them. A
 * follower's cell changes at once, while the walk towards it is queued.
 */
#include "game/world/overworld/people/followers.h"

#include <cstdlib>
#include <numeric>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/player_steps.h"

namespace tavrel {
namespace {

constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;

constexpr int sign(int number) {
    return (number > 0) - (number < 0);
}

/// Null for the player and for whoever doesn't exist.
Gen2WorldObject* object_of(Overworld& world, int index) {
    return index >= 0 && index < std::ssize(world.objects) ? &world.objects[index] : nullptr;
}

bool is_visible(Overworld& world, int index) {
    if (index == PLAYER) {
        return !world.player_object->deleted;
    }
    const Gen2WorldObject* object = object_of(world, index);
    return object && object->active && !object->deleted;
}

// The index must belong to the player or to an existing object; callers make sure with
// is_visible() first.
Cell cell_of(Overworld& world, int index) {
    return index == PLAYER ? world.player.cell : object_of(world, index)->cell;
}

/// The step that brings somebody nearer along a way.
Cell step_along(Cell way, bool exact) {
    // Exact following shortens the longer distance first, sideways on a tie; otherwise the column
    // is matched first. For a way of (1, -3) the exact step is (0, -1), the other (1, 0). No
    // distance gives no direction.
    const bool sideways = exact ? std::abs(way.x) >= std::abs(way.y) : way.x != 0;
    return sideways ? Cell{sign(way.x), 0} : Cell{0, sign(way.y)};
}

/// How long somebody still walks and waits.
int passes_left(Overworld& world, int index) {
    // With no object the player's own step and queue are added up instead.
    const Gen2WorldObject* object = object_of(world, index);
    const StepQueue& queue = object ? object->queued_steps : world.step.queue;
    return std::accumulate(queue.begin(), queue.end(),
                           object ? object->step_remaining : world.step.remaining,
                           [](int sum, const QueuedStep& step) { return sum + step.passes; });
}

/// `wait` passes go by before the step.
void step_follower(Overworld& world, int index, Cell target, bool exact, int wait, int passes) {
    if (index != PLAYER && !is_visible(world, index)) {
        return;
    }
    const Cell way = target - cell_of(world, index), direction = step_along(way, exact);
    const Cell next = cell_of(world, index) + direction;
    // Already at the target, or at the edge of the map: the follower stays where he is and the
    // pair remains.
    if (direction == NO_DIRECTION || !cell_in_bounds(world, next)) {
        return;
    }
    if (index == PLAYER) {
        world.player.cell = next;
        if (wait > 0) {
            queue_player_step(world, NO_DIRECTION, wait);
        }
        queue_player_step(world, direction, passes, false, direction);
        return;
    }
    // Relies on world.follow being set, which advance_followers() has checked.
    if (world.follow->leader == PLAYER && next == world.player.cell) {
        return; // behind a ledge he falls back, and lets the player come
    }
    Gen2WorldObject& object = *object_of(world, index);
    object.cell = next;
    // A wait of 0 must not be queued, because queue_wait() would make it 256 passes.
    if (wait > 0) {
        object.queue_wait(wait);
    }
    object.queue_step({.direction = direction,
                       .passes = passes,
                       .facing = object.fixed_facing ? NO_DIRECTION : direction});
    const ObjectKey key{world.map->id(), index};
    // Recorded by map and index as well, apart from the object itself, so the overrides agree with
    // the cell where the step ends.
    world.object_overrides.cells[key] = next;
    if (!object.fixed_facing) {
        world.object_overrides.facings[key] = facing_of(direction);
    }
}

} // namespace

void start_object_follow(Overworld& world, int follower, int leader, bool exact) {
    if (!is_visible(world, leader)) {
        return;
    }
    // The order matters: a hidden leader has returned above with the old pair intact, while a
    // hidden follower returns below with it already cleared.
    world.follow.reset();
    if (!is_visible(world, follower)) {
        return;
    }
    world.follow = Follow{follower, leader, exact};
    if (exact) {
        return;
    }
    const Cell ahead = cell_of(world, leader), way = cell_of(world, follower) - ahead;
    if (way == NO_DIRECTION) {
        return;
    }
    // With the leader at (5, 5) and the follower at (8, 2) the way is (3, -3), so the follower is
    // put at (6, 5) without walking.
    const Cell beside = ahead + step_along(way, false);
    if (follower == PLAYER) {
        world.player.cell = beside;
    } else {
        Gen2WorldObject& object = *object_of(world, follower);
        object.cell = beside;
        remember_object_position(world, object);
    }
}

void stop_object_follow(Overworld& world) {
    world.follow.reset();
}

void stop_following(Overworld& world, int index) {
    // Either role ends the pair, as one index may be follower or leader.
    if (world.follow && (world.follow->follower == index || world.follow->leader == index)) {
        world.follow.reset();
    }
}

void advance_followers(Overworld& world, int leader, Cell left, int passes) {
    const std::optional<Follow>& follow = world.follow;
    if (follow && follow->leader == leader) {
        // The leader's passes include the new step, so it is taken off to find when he sets out.
        // With 24 passes left and a step of 8 he starts in 16; a follower busy for 8 more waits
        // another 8. Zero or less means no wait.
        const int leader_sets_out = passes_left(world, leader) - passes;
        step_follower(world, follow->follower, left, follow->exact,
                      leader_sets_out - passes_left(world, follow->follower), passes);
    }
}

} // namespace tavrel
