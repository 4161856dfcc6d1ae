#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

/// The opening of a turn, for a screen that shows it before its menu opens. take_actions() runs it
/// when nobody has.
BattleEvents begin_turn(Battle& battle);

/// Plays a turn. Nothing happens while the battle is over or a question is open: show the events,
/// answer what questions.h asks, then call again.
BattleEvents take_actions(Battle& battle, const BattleAction& player, const BattleAction& enemy);

/// Goes on with a turn that a question has stopped.
void resume_turn(Battle& battle, BattleEvents& events);

/// The player chose to fight: escaping is as hard as at first again.
void fight_chosen(Battle& battle);

/// What a battler will really use when it is to use the move in this slot: what it has begun, what
/// an encore forces on it, or Struggle.
int move_for(const Battle& battle, Side side, int slot);
int effective_slot(const Battle& battle, Side side, int slot);

/// The player has no choice: the screen acts without opening its menu, or the list of moves.
bool player_menu_skipped(const Battle& battle);
bool player_move_menu_skipped(const Battle& battle);

/// What a battler had built up ends when it does something else.
void reset_action_counters(BattleMon& mon, int effect);

/// Lets the foe use Pursuit on a battler that is being called back.
void strike_before_switch(Battle& battle, Side leaving, BattleEvents& events);

} // namespace tavrel
