#pragma once

#include "game/battle/rules/side.h"

namespace tavrel {

struct Battle;
class Random;

/// Whether a second-generation trainer calls its battler back, and whom a trainer sends next.
namespace Gen2AISwitch {

inline constexpr int BASE_SCORE = 10; ///< an even match

/// How well the enemy's battler stands against the player's: 6 to 13, lower is worse.
int matchup_score(const Battle& battle);

/// Somebody else could fight.
bool has_bench(const Battle& battle, Side side);

struct Choice {
    int tier = 0; ///< 0: stays; up to 3, the most urgent
    int index = -1;
};
Choice evaluate(const Battle& battle); ///< without chance

/// The member to switch to, or -1. `flags` tell how readily the trainer switches.
int decide(const Battle& battle, int flags, Random& random);

/// Who replaces the enemy's battler; -1: nobody is left.
int pick_target(Battle& battle);

} // namespace Gen2AISwitch

} // namespace tavrel
