#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

/// What hurts a battler right after its side has acted: burn, poison, seeds, nightmares, curses.
void hurt_after_action(Battle& battle, Side side, BattleEvents& events);

// The end of a turn, in the order in which it happens.

void tick_weather(Battle& battle, BattleEvents& events);
void tick_traps(Battle& battle, BattleEvents& events);
void tick_perish_song(Battle& battle, BattleEvents& events);
void tick_held_items(Battle& battle, BattleEvents& events); ///< thawing and screens among them
void tick_encores(Battle& battle, BattleEvents& events);

/// The opening of a turn: confusion for strength.
void use_berserk_genes(Battle& battle, BattleEvents& events);

// A battler eats what it holds if that helps. True when it did.

bool use_hp_berry(Battle& battle, Side side, BattleEvents& events);
bool use_status_berry(Battle& battle, Side side, BattleEvents& events);
bool use_confusion_berry(Battle& battle, Side side, BattleEvents& events);

/// Animations that belong to no move.
namespace BattleAnim {
inline constexpr int CONFUSED = 259;
inline constexpr int SLEEPING = 260;
inline constexpr int BURN = 261;
inline constexpr int POISON = 262;
inline constexpr int SAP = 263;
inline constexpr int FREEZE = 264;
inline constexpr int PARALYSIS = 265;
inline constexpr int IN_LOVE = 266;
inline constexpr int IN_SANDSTORM = 267;
inline constexpr int IN_NIGHTMARE = 268;
inline constexpr int HIT_CONFUSION = 277;
} // namespace BattleAnim

/// An animation on a side that no move plays.
BattleEvent status_animation(const Battle& battle, Side side, int index);

} // namespace tavrel
