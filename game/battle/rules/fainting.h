#pragma once

#include "game/battle/rules/battle_event.h"

namespace tavrel {

struct Battle;

/// Tells that a side's battler has fainted, and charges the player's with what that costs. Whoever
/// can knock a battler out calls it, once for each faint.
void note_faint(Battle& battle, Side side, BattleEvents& events);

} // namespace tavrel
