#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

enum class RunOutcome : std::uint8_t {
    FLED,
    BLOCKED, ///< the turn does not take place
    FAILED,  ///< it was the player's action
};

/// Lets the player try to run, and tells how that went. Each try since the last fight is likelier
/// to succeed. `runner_speed` replaces that of the battler.
RunOutcome attempt_run(Battle& battle, BattleEvents& events, int runner_speed = -1);

/// Some wild creatures leave when it is their turn.
bool wild_enemy_flees(Battle& battle, const BattleAction& action, BattleEvents& events);

/// Whether the roaming creatures move after the battle. Draws: ask once.
bool roamers_move_on(Battle& battle, bool caught);

// The safari zone, where bait and rocks decide.

void throw_bait_or_rock(Battle& battle, bool bait);

enum class SafariMood : std::uint8_t { CALM, EATING, ANGRY };
SafariMood next_safari_mood(Battle& battle,
                            int base_catch_rate); ///< once a turn, before it may run
bool safari_enemy_runs(Battle& battle);

} // namespace tavrel
