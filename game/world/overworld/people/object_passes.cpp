/*
 * Moves the objects of the map by one pass, either by their own will or by a script's. In
 * advance_object_steps_pass a running step goes on first; only an object without one may count
 * down its pause and then turn, step or look back. Changes made by such a decision are written to
 * object_overrides, so that a reload finds them. Scripted objects are skipped there and go through
 * advance_scripted_steps_pass instead, which takes no notice of frozen. The freeze functions set
 * the flag that the first pass obeys.
 */
#include "game/world/overworld/people/object_passes.h"

#include "game/core/random.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/people_habits.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/overworld/player/player_steps.h"

namespace tavrel {
namespace {

using Object = Gen2WorldObject;

/// Masks of the draw that says how long somebody stands; 0 stands longest.
constexpr std::uint32_t IDLE_SLOW = 127, IDLE_FAST = 31;
constexpr int IDLE_LONGEST = 256;

int drawn_idle_passes(Random& random, std::uint32_t mask) {
    const auto passes = static_cast<int>(random.draw() & mask);
    // With mask 31 a draw of 1 to 31 is taken as it is and 0 becomes 256, so the result is never
    // 0.
    return passes == 0 ? IDLE_LONGEST : passes;
}

bool may_decide(const Overworld& world) {
    if (!world.people.decide_with_steps) {
        return true;
    }
    // While the player walks there is one chance in each step, when a single pass of it is gone:
    // with a total of 16, at 15 remaining. While he stands every frame will do except the one he
    // landed in.
    return world.step.in_progress() ? world.step.remaining == world.step.total - 1
                                    : world.step.landed_frame != world.frame_number;
}

/// Turns the object if that is all it does by itself.
bool spin(Object& object, Random& random) {
    switch (object.event.movement) {
        case Object::MOVEMENT_SPINCOUNTERCLOCKWISE:
        case Object::MOVEMENT_SPINCLOCKWISE:
            object.facing = next_spin_facing(object.event.movement, object.facing);
            object.start_idle(Object::SPIN_HOLD_PASSES);
            return true;
        case Object::MOVEMENT_SPINRANDOM_SLOW:
            object.facing = static_cast<int>(random.draw() & 3);
            object.start_idle(drawn_idle_passes(random, IDLE_SLOW));
            return true;
        case Object::MOVEMENT_SPINRANDOM_FAST: {
            const auto drawn = static_cast<int>(random.draw() & 3);
            // Drawing the present facing would show no turn, so it is flipped: 0 and 3 change
            // places, as do 1 and 2. This kind therefore turns each time.
            object.facing = drawn == object.facing ? drawn ^ 3 : drawn;
            object.start_idle(drawn_idle_passes(random, IDLE_FAST));
            return true;
        }
        default:
            return false;
    }
}

/// The next turn or step; whether it steps.
bool decide(const Overworld& world, Object& object, Random& random) {
    if (spin(object, random)) {
        return false;
    }
    const Cell direction = object.next_direction(random);
    if (direction == NO_DIRECTION) {
        return false;
    }
    if (!object.fixed_facing) {
        // The turn comes before the checks below, so somebody whose way is blocked still looks
        // that way.
        object.apply_direction(direction);
    }
    const Cell there = object.cell + direction;
    if (!world.people.may_stray(world, object, direction) || !is_on_screen(world, there) ||
        !can_object_walk_to(world, there, object, direction)) {
        // A blocked object pauses as well, and does not try again in the very next pass.
        object.start_idle(drawn_idle_passes(random, IDLE_SLOW));
        return false;
    }
    // The cell changes when the step begins, not when it ends; the passes that follow only play
    // the step out.
    object.cell = there;
    object.start_step(direction, STEP_PASSES_NPC_WALK);
    return true;
}

/// Whoever was spoken to may look back to where he looked before.
bool look_back(const Overworld& world, Object& object, Random& random) {
    const int movement = object.event.movement;
    // The order counts: objects of other movements leave before tick_idle, and may_decide comes
    // last, so the pause runs down even while the player's step forbids a decision.
    if (!world.people.look_back || movement < Object::MOVEMENT_FIXED_DOWN ||
        movement > Object::MOVEMENT_FIXED_RIGHT || object.tick_idle() || !may_decide(world)) {
        return false;
    }
    const int before = std::exchange(object.facing, object.initial_facing());
    object.start_idle(drawn_idle_passes(random, IDLE_SLOW));
    return object.facing != before;
}

bool advance(Overworld& world, Object& object, Random& random) {
    if (object.tick_step()) {
        // The pause is drawn once, in the pass that ends the step, and only for those who move by
        // themselves.
        if (!object.is_stepping() && object.movement_advances()) {
            object.start_idle(drawn_idle_passes(random, IDLE_SLOW));
        }
        return true;
    }
    if (object.event.movement == Object::MOVEMENT_MIRELK) {
        return object.tick_bounce();
    }
    bool changed = false;
    if (!object.movement_advances()) {
        changed = look_back(world, object, random);
    } else if (!object.tick_idle() && may_decide(world)) {
        const int before = object.facing;
        // decide answers only for steps, so a mere turn is found by comparing the facing.
        changed = decide(world, object, random) || object.facing != before;
    }
    if (changed) {
        remember_object_position(world, object);
    }
    return changed;
}

} // namespace

bool advance_object_steps_pass(Overworld& world, Random* random) {
    if (!random || gen1_turned_this_pass(world)) {
        return false;
    }
    bool changed = false;
    for (Object& object : world.objects) {
        if (object.active && !object.deleted && !object.scripted_steps && !object.frozen &&
            (!world.people.sleep_off_screen || is_on_screen(world, object.cell))) {
            // advance stands on the left of the "or" so that it runs for each object, even after
            // an earlier one has changed.
            changed = advance(world, object, *random) || changed;
        }
    }
    return changed;
}

bool advance_scripted_steps_pass(Overworld& world) {
    bool advanced = false;
    for (Object& object : world.objects) {
        if (object.scripted_steps && !object.deleted) {
            advanced = object.tick_step() || advanced;
            // Comes after the tick, to pick up at once a change that the step left in the object.
            remember_step_change(world, object);
        }
    }
    return advanced;
}

void freeze_all_other_objects(Overworld& world, int index) {
    for (Object& object : world.objects) {
        // Sets the flag anew for each object, so an earlier freeze with another index is replaced,
        // not added to.
        object.frozen = object.active && !object.deleted && object.index != index;
    }
    const std::optional<Follow>& follow = world.follow;
    if (follow && follow->leader == index) {
        // A follower of -1 becomes the largest number here and fails the size test, so the player
        // is never looked up among the objects.
        const auto follower = static_cast<std::size_t>(follow->follower); // -1: the player
        if (follower < world.objects.size()) {
            world.objects[follower].frozen = false;
        }
    }
}

void unfreeze_all_objects(Overworld& world) {
    for (Object& object : world.objects) {
        object.frozen = false;
    }
}

void remember_object_position(Overworld& world, const Object& object) {
    const ObjectKey key{world.map->id(), object.index};
    world.object_overrides.cells[key] = object.cell;
    world.object_overrides.facings[key] = object.facing;
}

bool is_on_screen(const Overworld& world, Cell cell) {
    const Cell way = cell - world.player.cell;
    return way.x >= SCREEN_FIRST.x && way.x <= SCREEN_LAST.x && way.y >= SCREEN_FIRST.y &&
           way.y <= SCREEN_LAST.y;
}

} // namespace tavrel
