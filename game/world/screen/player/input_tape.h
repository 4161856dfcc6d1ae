#pragma once

#include <span>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/world/screen/screen_state.h"

namespace tavrel {

struct WorldStage;

/// Records what the player does and plays it again, frame by frame. Played from the same save with
/// the same chance, a run ends as it did.

void record_input(WorldStage& stage); ///< from now on, on an empty tape

/// From now on held directions come from the tape; presses of the player still count.
void replay_input(WorldStage& stage, std::span<const InputEntry> entries);

/// A tape as files hold it.
List to_list(std::span<const InputEntry> entries);
std::vector<InputEntry> tape_of(const List& list);

/// A script presses for the player: pairs of buttons and frames, until a byte of 255.
void play_scripted_input(WorldStage& stage, ByteView presses);

// For the frame and the buttons

void record_press(WorldStage& stage, Button button, bool within_frame);
void record_held(WorldStage& stage, Button direction, bool run);

/// Takes out what the tape holds for the frame that has begun; its presses are to be pressed.
std::vector<Button> next_taped_presses(WorldStage& stage);

} // namespace tavrel
