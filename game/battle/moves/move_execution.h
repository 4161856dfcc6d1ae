#pragma once

#include "game/battle/rules/battle_event.h"

namespace tavrel {

struct Battle;
struct Gen2Turn;

/// Lets a side use a move that it chose: asks whether the battler can move at all, then walks
/// through the move's effect. A move that the cartridge does not have does nothing.
void use_move(Battle& battle, Side side, int slot, int move_number, BattleEvents& events);

/// Walks through the steps of a move's effect. Moves that call others nest up to sixteen deep.
void run_move_effect(Gen2Turn& turn, int depth = 0);

} // namespace tavrel
