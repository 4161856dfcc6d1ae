#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

// A battle never calls out for an answer. It stops, and a screen asks these in their order once it
// has shown all events: a move to learn, a baton pass, a mimicked move, a switch, a replacement.
//
// An answer gives the events that follow. One that cannot be gives none and leaves the question.

/// take_actions() does nothing meanwhile.
bool has_open_question(const Battle& battle);

// A new move for a member that knows four already.

const MoveOffer* pending_learn(const Battle& battle); ///< null: nothing to ask
BattleEvents learn_move(Battle& battle, int forget_slot);
BattleEvents decline_move(Battle& battle);

// The player's baton pass. `pending_baton_pass` tells that it waits.

void request_baton_pass(Battle& battle, Side side);
BattleEvents pass_to(Battle& battle, int index);

/// The one who enters takes over what the other leaves.
void baton_pass_send_out(Battle& battle, Side side, int index, BattleEvents& events);

// A first-generation Mimic: the player picks one of the foe's moves. `pending_mimic` tells.

void request_mimic(Battle& battle, Side side, int slot);
MoveSlots mimic_choices(const Battle& battle);
BattleEvents answer_mimic(Battle& battle, int choice);

// A trainer is about to send someone: does the player switch too? `pending_switch_offer` tells.

BattleEvents answer_switch_offer(Battle& battle, int index = -1); ///< -1: no

// Replacing a fainted battler. In wild battles the player may run instead.

bool must_replace(const Battle& battle, Side side);
bool awaiting_replacement(const Battle& battle);
bool asking_use_next(const Battle& battle);
BattleEvents answer_use_next(Battle& battle, bool use_next);
BattleEvents replace_fallen(Battle& battle, int index = -1); ///< the player's next, if any is due

/// Whom a trainer sends next, or the player's first who can fight; -1: nobody.
int replacement_target(Battle& battle, Side side);

} // namespace tavrel
