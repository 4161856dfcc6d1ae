/*
 * Plays lists of movement bytes on objects and remembers them by slot. start() records a list,
 * step() hands out its next byte once the object's held movement is no longer running, and
 * release() or halt() end the orders. All but finished() and halt() first drop the entries whose
 * object is gone, so that a slot's next owner does not inherit them.
 */
#include "game/gen3/field/scripts/script_movements.h"

#include <algorithm>
#include <utility>

namespace tavrel {

void Gen3ScriptMovements::start(Gen3ObjectEvents& objects, Gen3Object& object, ByteView movements) {
    // This has to come before has_orders is set: an old entry for this slot would otherwise look
    // valid again and its list would go on.
    forget_gone(objects);
    object.has_orders = true;
    const int slot = objects.stage().slot_of(object);
    const auto found = std::ranges::find(moved_, slot, &Moved::slot);
    if (found == moved_.end()) {
        moved_.push_back({slot, movements});
    } else if (found->finished) {
        *found = {slot, movements};
    }
}

void Gen3ScriptMovements::step(Gen3ObjectEvents& objects) {
    forget_gone(objects);
    forget_released(objects);
    for (Moved& moved : moved_) {
        Gen3Object& object = objects.object(moved.slot);
        if (Gen3ObjectEvents::clear_held_if_finished(object) == Gen3Held::RUNNING) {
            continue;
        }
        // A list that lacks its end mark ends behind its last byte, and so does one that halt()
        // has emptied.
        const int action = moved.next < moved.movements.size() ? moved.movements[moved.next]
                                                               : Gen3EventFormat::MOVEMENT_END;
        if (action == Gen3EventFormat::MOVEMENT_END) {
            moved.finished = true;
            Gen3ObjectEvents::freeze(object);
        } else if (objects.hold(object, action)) {
            // Counted only if hold() returns true; otherwise the same byte is tried again in the
            // next frame.
            ++moved.next;
        }
    }
}

bool Gen3ScriptMovements::finished(Gen3ObjectEvents& objects, const Gen3Object& object) const {
    const auto found = std::ranges::find(moved_, objects.stage().slot_of(object), &Moved::slot);
    return found == moved_.end() || found->finished || !object.has_orders;
}

void Gen3ScriptMovements::release(Gen3ObjectEvents& objects) {
    forget_gone(objects);
    for (Moved& moved : moved_) {
        Gen3ObjectEvents::unfreeze(objects.object(moved.slot));
        // Being finished lets start() replace the entry while the last step is still running.
        moved.finished = moved.released = true;
    }
    forget_released(objects);
}

void Gen3ScriptMovements::halt() {
    for (Moved& moved : moved_) {
        if (std::exchange(moved.released, false)) {
            // No longer released, the entry stays in step(), which finds the empty list at its end
            // and freezes the object there.
            moved.movements = {};
        }
    }
}

/// Another object may have the slot by now, which was told nothing.
void Gen3ScriptMovements::forget_gone(Gen3ObjectEvents& objects) {
    std::erase_if(moved_, [&](const Moved& moved) {
        const Gen3Object& object = objects.object(moved.slot);
        return !object.active || !object.has_orders;
    });
}

/// A finished movement would hold its object for ever. The player gets rid of its own.
void Gen3ScriptMovements::forget_released(Gen3ObjectEvents& objects) {
    std::erase_if(moved_, [&](const Moved& moved) {
        if (!moved.released) {
            return false;
        }
        Gen3Object& object = objects.object(moved.slot);
        return object.is_player ||
               Gen3ObjectEvents::clear_held_if_finished(object) != Gen3Held::RUNNING;
    });
}

} // namespace tavrel
