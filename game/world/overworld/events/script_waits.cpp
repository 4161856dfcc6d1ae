/*
 * Tests once a frame whether the wait of the running script is over, and lets the script go on
 * when it is. A wait is for a movement, a sound, a number of frames or the end of a scene, and
 * what must be remembered between frames lies in world.wait. The movement queries look at the step
 * queues of the player and the objects, and at the companion. finish_script_waits runs the same
 * frame step in a loop and moves everybody itself.
 */
#include "game/world/overworld/events/script_waits.h"

#include <algorithm>
#include <utility>

#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

constexpr int UNTIL_FINISHED = -1, NOT_COUNTING = -1;

// Without a sound port nothing is held, so a wait for sound ends in its first frame. A channel of
// 0 or more asks about that channel, a negative one about sound or music as a whole.
bool sound_held(ScriptWait& wait, const pending::Wait& pending) {
    if (!wait.sound) {
        return false;
    }
    return pending.channel >= 0
               ? wait.sound->still_waiting_on_channel(wait.watch, pending.channel, pending.sound)
               : wait.sound->still_waiting(wait.watch, pending.music);
}

/// Whether the wait has ended with this frame.
bool is_over(Overworld& world, const pending::Wait& pending) {
    using For = pending::Wait::For;
    ScriptWait& wait = world.wait;
    if (pending.what == For::MOVEMENT) {
        return !scripted_movement_in_progress(world);
    }
    if (pending.what == For::SOUND) {
        if (sound_held(wait, pending)) {
            return false;
        }
        // Cleared so that the next wait for a sound does not start from what this one had seen.
        wait.watch = {};
        return true;
    }
    if (pending.frames == UNTIL_FINISHED) {
        // Reading the mark also clears it, so one finished scene ends one wait.
        return std::exchange(wait.presentation_finished, false);
    }
    if (wait.frames == NOT_COUNTING) {
        // The frame that starts the count is counted too: 3 goes to 2, 1, 0 and ends in the third
        // frame. A length of 0 or 1 ends in the first.
        wait.frames = std::max(pending.frames, 0);
    }
    wait.frames = std::max(wait.frames - 1, 0);
    return wait.frames == 0;
}

const Gen2WorldObject* moved_object(const Overworld& world) {
    const auto object = std::ranges::find_if(world.objects, [](const Gen2WorldObject& object) {
        return object.scripted_steps && !object.deleted;
    });
    return object == world.objects.end() ? nullptr : &*object;
}

} // namespace

ScriptResults advance_script_wait_frame(Overworld& world) {
    const pending::Wait* pending = pending_script_wait(world);
    if (!pending) {
        world.wait.frames = NOT_COUNTING;
        return {};
    }
    if (!is_over(world, *pending)) {
        return {};
    }
    // Must come before the script goes on: a count left at 0 would end the next counted wait in
    // its first frame.
    world.wait.frames = NOT_COUNTING;
    unfreeze_all_objects(world);
    return complete_script_wait(world);
}

void finish_presentation(Overworld& world) {
    world.wait.presentation_finished = true;
}

int script_wait_remaining(const Overworld& world) {
    return world.wait.frames;
}

bool scripted_movement_in_progress(const Overworld& world) {
    return player_movement_running(world) || object_movement_running(world) ||
           (world.companion && world.companion->movement_running());
}

bool player_movement_running(const Overworld& world) {
    return world.step.scripted && world.step.in_progress();
}

int player_steps_remaining(const Overworld& world) {
    // The step under way is no longer in the queue, hence the one added: 2 queued steps make 3.
    return player_movement_running(world) ? static_cast<int>(world.step.queue.size()) + 1 : 0;
}

bool object_movement_running(const Overworld& world) {
    return moved_object(world) != nullptr;
}

// Counts the steps of the first moving object in the list, not the sum over all of them.
int object_steps_remaining(const Overworld& world) {
    const Gen2WorldObject* object = moved_object(world);
    return object ? static_cast<int>(object->queued_steps.size()) + 1 : 0;
}

// Movement advances before the wait is tested, so a step that ends in this frame can end the wait
// in it. Results that came earlier are replaced by later ones, and after most_frames the wait may
// still stand.
ScriptResults finish_script_waits(Overworld& world, int most_frames) {
    ScriptResults last;
    for (int frame = 0; frame < most_frames && pending_script_wait(world); ++frame) {
        advance_player_step_pass(world);
        advance_scripted_steps_pass(world);
        if (world.companion && world.companion->movement_running()) {
            world.companion->advance_movement(companion_view(world));
        }
        if (ScriptResults results = advance_script_wait_frame(world); !results.empty()) {
            last = std::move(results);
        }
    }
    return last;
}

} // namespace tavrel
