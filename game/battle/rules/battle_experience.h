#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

/// Hands out experience for every enemy that fell among the events from `since` on; the new end of
/// what has been looked at. Battles over the link and in the tower teach nothing.
std::size_t award_experience(Battle& battle, BattleEvents& events, std::size_t since);

/// As if the enemy's battler had been beaten: for a catch, if a mod wants it.
BattleEvents award_capture_experience(Battle& battle);

/// As if all that are left of the enemy had been.
BattleEvents award_win_experience(Battle& battle);

/// After a member has learned a move: shows it to the battler on the field, if that is the one.
void adopt_learned_moves(Battle& battle, int index);

} // namespace tavrel
