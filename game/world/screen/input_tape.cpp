/*
 * Records buttons under the number of their frame and plays such a list back. Replaying sorts the
 * entries by frame first; then each frame fetches its own from the tape.
 */
#include "game/world/screen/input_tape.h"

#include <utility>

#include "game/world/screen/world_stage.h"

namespace tavrel {

void record_input(WorldStage& stage) {
    stage.tape.recorded.clear();
    stage.tape.recording = true;
}

void replay_input(WorldStage& stage, std::span<const InputEntry> entries) {
    InputTape& tape = stage.tape;
    tape.frames.clear();
    for (const InputEntry& entry : entries) {
        // The first entry of a frame creates it. Presses of one frame pile up in their order,
        // while a later hold replaces an earlier one.
        InputTape::Frame& frame = tape.frames[entry.frame];
        if (entry.hold) {
            frame.held = entry.button;
            frame.run = entry.run;
        } else {
            frame.presses.push_back(entry.button);
        }
    }
    tape.replaying = true;
}

// At frame 100 a press is filed under 100 if it falls within the frame, otherwise under 101.
void record_press(WorldStage& stage, Button button, bool within_frame) {
    if (stage.tape.recording) {
        // What is pressed between two frames belongs to the next one.
        stage.tape.recorded.push_back(
            {stage.world.frame_number + (within_frame ? 0 : 1), false, button, false});
    }
}

void record_held(WorldStage& stage, Button direction, bool run) {
    if (stage.tape.recording && direction != Button::NONE) {
        stage.tape.recorded.push_back({stage.world.frame_number, true, direction, run});
    }
}

std::vector<Button> next_taped_presses(WorldStage& stage) {
    InputTape& tape = stage.tape;
    if (!tape.replaying) {
        return {};
    }
    // Emptied first, so that a held button lasts only for frames that name it.
    tape.now = {};
    if (const auto found = tape.frames.find(stage.world.frame_number); found != tape.frames.end()) {
        tape.now = found->second;
    }
    return std::exchange(tape.now.presses, {});
}

} // namespace tavrel
