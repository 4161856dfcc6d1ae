#pragma once

#include "game/battle/rules/battle.h"

namespace tavrel {

/// Why a battler enters.
enum class Entrance : std::uint8_t {
    SWITCH, ///< chosen, or in place of a fainted one
    BATON_PASS,
    DRAGGED, ///< by the opponent's move
};

inline constexpr int ANIM_SEND_OUT = 257; ///< how the ball opens

/// Puts another party member on the field, the only way in which that happens: calls the battler
/// back that stands there, lets the new one in with all that shows it, and has it step into what
/// lies on the ground. False, and nothing told, when that member cannot enter.
bool send_out(Battle& battle, Side side, int index, BattleEvents& events,
              Entrance entrance = Entrance::SWITCH, bool spikes = true);

/// The ball, the sparkle and the cry of the battler on the field; without the ball for a wild
/// battler that has been standing there.
void show_entrance(Battle& battle, Side side, BattleEvents& events, bool ball = true);

void hurt_by_spikes(Battle& battle, Side side, BattleEvents& events);

/// The walking companion has clips of its own; `clip` asks for one of them.
BattleEvent cry_event(Side side, const BattleMon& mon, int clip = -1);

/// What the player says to the battler, by what is left of the foe and by what it has done to it.
SendOutLine send_out_line(Battle& battle, Side side);
WithdrawLine withdraw_line(const Battle& battle);

/// The player's battler is held and cannot be called back.
bool switch_blocked(const Battle& battle);

} // namespace tavrel
