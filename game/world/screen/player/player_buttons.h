#pragma once

#include "game/input/button.h"

namespace tavrel {

class Gen2BattleScreen;
struct WorldStage;

/// Who gets a press: the battle, the screens over the map in their order, texts, the script, or the
/// player on the map. False if nobody wanted it.
bool press_button(WorldStage& stage, Button button, bool within_frame = false);
void release_button(WorldStage& stage, Button button);

/// The battle, if the user's input is for it: no page lies over it.
Gen2BattleScreen* battle_with_input(const WorldStage& stage);

/// A, START and SELECT wait until the player stands, in the first generation at least until the
/// next pass. What his step led to comes first, and the press is forgotten.
void act_on_pressed_button(WorldStage& stage);

} // namespace tavrel
