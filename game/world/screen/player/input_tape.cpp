/*
 * Keeps a tape of buttons in stage.tape, keyed by the world's frame number. Recording appends
 * entries as they happen; replaying sorts entries into frames, and next_taped_presses fetches one
 * of them for each frame. Stored lists and scripted bytes are turned into the same entries, so
 * they replay alike. Frame numbers are absolute, so a tape fits only a world whose count starts
 * where it did at recording.
 */
#include "game/world/screen/player/input_tape.h"

#include <algorithm>
#include <utility>

#include "game/input/vell_button.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

void record_input(WorldStage& stage) {
    stage.tape.recorded.clear();
    stage.tape.recording = true;
}

void replay_input(WorldStage& stage, std::span<const InputEntry> entries) {
    InputTape& tape = stage.tape;
    tape.frames.clear();
    // -1 means no set end: replaying then stays on even after the last entry.
    tape.last_frame = -1;
    for (const InputEntry& entry : entries) {
        // Presses of one frame add up in their order, but a frame has room for one held direction,
        // so a later hold replaces an earlier one.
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

List to_list(std::span<const InputEntry> entries) {
    List list;
    for (const InputEntry& entry : entries) {
        list.push_back(Record{{"frame", entry.frame},
                              {"kind", entry.hold ? "hold" : "press"},
                              {"button", static_cast<int>(entry.button)},
                              {"run", entry.run}});
    }
    return list;
}

std::vector<InputEntry> tape_of(const List& list) {
    std::vector<InputEntry> entries;
    for (const Value& value : list) {
        const Record& row = as_record(value);
        const int button = small_int_of(row, "button");
        // Rows with a number that is no known button are dropped, so the cast never lets a foreign
        // value onto the tape.
        if (std::ranges::find(ALL_BUTTONS, static_cast<Button>(button)) != std::end(ALL_BUTTONS)) {
            entries.push_back({int_of(row, "frame"), text_of(row, "kind") == "hold",
                               static_cast<Button>(button), flag_of(row, "run")});
        }
    }
    return entries;
}

void play_scripted_input(WorldStage& stage, ByteView presses) {
    constexpr std::uint8_t END = 255;
    constexpr std::pair<int, Button> BITS[] = {
        {0x01, Button::A},     {0x02, Button::B},    {0x04, Button::SELECT}, {0x08, Button::START},
        {0x10, Button::RIGHT}, {0x20, Button::LEFT}, {0x40, Button::UP},     {0x80, Button::DOWN}};
    std::vector<InputEntry> entries;
    std::int64_t frame = stage.world.frame_number;
    // A last byte without a partner is ignored, so the end mark may also be missing.
    for (std::size_t at = 0; at + 1 < presses.size() && presses[at] != END; at += 2) {
        // The second byte counts frames beyond the first. At frame 100, the bytes 0x10 and 3 last
        // 4 frames: RIGHT is pressed at 101 and held from 101 to 104, and the next pair starts at
        // 105.
        const int frames = presses[at + 1] + 1;
        for (const auto& [bit, button] : BITS) {
            if ((presses[at] & bit) == 0) {
                continue;
            }
            entries.push_back({frame + 1, false, button, false});
            for (int held = 1; VellButton::is_direction(button) && held <= frames; ++held) {
                entries.push_back({frame + held, true, button, false});
            }
        }
        frame += frames;
    }
    replay_input(stage, entries);
    // This must follow replay_input, which sets the end back to -1.
    stage.tape.last_frame = frame;
}

void record_press(WorldStage& stage, Button button, bool within_frame) {
    if (stage.tape.recording) {
        // What is pressed between two frames belongs to the next one.
        stage.tape.recorded.push_back(
            {stage.world.frame_number + (within_frame ? 0 : 1), false, button, false});
    }
}

void record_held(WorldStage& stage, Button direction, bool run) {
    // A frame without a direction leaves no entry, and replays as an empty frame.
    if (stage.tape.recording && direction != Button::NONE) {
        stage.tape.recorded.push_back({stage.world.frame_number, true, direction, run});
    }
}

std::vector<Button> next_taped_presses(WorldStage& stage) {
    InputTape& tape = stage.tape;
    if (!tape.replaying) {
        return {};
    }
    // Emptied first, so that a direction held in the last frame does not carry over into one
    // without an entry.
    tape.now = {};
    // The last frame itself is still played; the tape ends on the one after it.
    if (tape.last_frame >= 0 && stage.world.frame_number > tape.last_frame) {
        tape.replaying = false;
        return {};
    }
    if (const auto found = tape.frames.find(stage.world.frame_number); found != tape.frames.end()) {
        tape.now = found->second;
    }
    // Only the presses are taken out; the held direction and the run flag stay in tape.now for the
    // rest of the frame.
    return std::exchange(tape.now.presses, {});
}

} // namespace tavrel
