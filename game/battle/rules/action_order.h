#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

struct Move;

/// 3 to 0; most moves have 1.
int move_priority(const Move& move);

/// Who acts first in a turn: whoever does not attack, then priority, what battlers hold, speed and
/// chance. It draws only where the one before has not decided.
std::array<Side, 2> action_order(Battle& battle, const PerSide<int>& chosen_moves,
                                 const PerSide<BattleAction>& actions);

} // namespace tavrel
