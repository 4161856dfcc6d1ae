#pragma once

#include "game/input/button.h"
#include "game/world/script/requests.h"

namespace tavrel {

struct WorldStage;

/// START opens its menu, SELECT uses the registered item. Whatever the player chooses there happens
/// once the menu has closed.
void open_player_menu(WorldStage& stage, Button button);

/// Asks before the first soft reset; false if it was asked before.
bool ask_before_reset(WorldStage& stage);

// What scripts ask for. False if there is nothing to open; else the script goes on afterwards.

bool open_shop(WorldStage& stage, const requests::Mart& request);
void open_pc(WorldStage& stage, const requests::Pc& request);
bool choose_member(WorldStage& stage); ///< of the party

} // namespace tavrel
