#pragma once

#include "game/input/button.h"

namespace tavrel {

struct WorldStage;

/// Who gets a press: the battle, the screens over the map in their order, texts, the script, or the
/// player on the map. False if nobody wanted it.
bool press_button(WorldStage& stage, Button button, bool within_frame = false);
void release_button(WorldStage& stage, Button button);

/// First generation: A, START and SELECT wait for the next pass.
void act_on_pressed_button(WorldStage& stage);

} // namespace tavrel
