/*
 * Turns the object numbers of script commands into indices and movements into events for the
 * overworld. Moving an object emits its event and then waits, with the next step as the
 * continuation; shaking takes the same path as a movement of the player.
 */
#include "game/world/script/deeds/movements.h"

#include "game/gen2/script/movement.h"

namespace tavrel {

int object_of(const ScriptRun& run, int object_id) {
    constexpr int PLAYER = 0, NOBODY = 1, FIRST_OBJECT = 2;
    // Objects are numbered from 2 in commands but from 0 in the map, so 5 becomes 3. Both 254 and
    // 255 mean the last one talked to.
    return object_id >= LAST_TALKED ? run.last_talked
           : object_id == PLAYER    ? PLAYER_OBJECT
           : object_id == NOBODY    ? NO_OBJECT
                                    : object_id - FIRST_OBJECT;
}

void move_object(ScriptRun& run, int object_index, Bytes movement, ScriptRun::Step then) {
    const int bank = run.request->bank;
    if (object_index == PLAYER_OBJECT) {
        run.emit(events::PlayerMovement{.bank = bank, .movement = std::move(movement)});
    } else {
        run.emit(events::ObjectMovement{
            .object_index = object_index, .bank = bank, .movement = std::move(movement)});
    }
    run.wait_movement(object_index, std::move(then));
}

void shake(ScriptRun& run, int value, ScriptRun::Step then) {
    move_object(run, PLAYER_OBJECT, Gen2WorldMovement::earthquake_stream(value), std::move(then));
}

void stage_object_flag(ScriptRun& run, int object_index, bool hidden) {
    const std::vector<int>& flags = run.request->object_event_flags;
    // An index out of range or a flag of 0 or less is passed over silently, so callers need not
    // check first.
    if (object_index >= 0 && object_index < std::ssize(flags) && flags[object_index] > 0) {
        run.staged.event_flags.set(flags[object_index], hidden);
    }
}

} // namespace tavrel
