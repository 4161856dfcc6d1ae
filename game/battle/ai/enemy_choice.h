#pragma once

#include "game/battle/rules/battle_action.h"

namespace tavrel {

struct Battle;

/// What the player's foe does with its turn: a trainer thinks, a wild creature takes any move.
int choose_enemy_slot(Battle& battle);
BattleAction enemy_action(Battle& battle, int slot);

} // namespace tavrel
