/*
 * Turns what a move does into animation events and puts a substitute out of the way while its user
 * acts. Everything that moves goes through play_fx_anim, which copies the battle's shared
 * animation parameter into the event, so the parameter has to be set before the call. That
 * parameter also outlasts a hit, which is how alternating pictures know whose turn it is.
 */
#include "game/battle/moves/effect_commands.h"

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int SUBSTITUTE_DROPS = 1, SUBSTITUTE_RISES = 2; // parameters of its animation

// Overwrites the shared parameter; whoever still needs the old value has to save it first.
void play_substitute(Gen2Turn& turn, int param) {
    turn.battle.battle_anim_param = param;
    play_fx_anim(turn, {.index = SUBSTITUTE_MOVE});
}

// A move that goes on or was called does not lower the substitute again. The first two cases come
// before that rule and hold even for a locked or called move.
bool lowering_shows(const Gen2Turn& turn) {
    const int effect = turn.effect();
    if (charges(effect) && !turn.attacker().has(Gen2Substatus::CHARGING)) {
        return true;
    }
    if ((effect == ROLLOUT || effect == RAMPAGE) && !turn.someone_is_rampaging) {
        return true;
    }
    return !turn.locked && !turn.called;
}

/// Hits whose pictures alternate.
bool alternates(int effect) {
    return effect == MULTI_HIT || effect == CONVERSION || effect == DOUBLE_HIT ||
           effect == DUOSPIKE;
}

void play_stat_change(Gen2Turn& turn, int after) {
    if (!turn.missed) {
        turn.battle.battle_anim_param = 0;
        play_fx_anim(turn, {.index = turn.move_number, .after = after});
    }
}

} // namespace

// The inequality flips the side for animations on the opponent: on the player's turn, false !=
// true gives true, so it plays as the enemy's.
void play_fx_anim(Gen2Turn& turn, FxAnim anim) {
    turn.emit({.type = BattleEventType::ANIMATION,
               .index = anim.index,
               .effectiveness = turn.effectiveness,
               .param = turn.battle.battle_anim_param,
               .after_anim = anim.after,
               .enemy_turn = (turn.side == Side::ENEMY) != anim.on_opponent,
               .restore_user_pic = anim.restore_user_pic,
               .off_field = turn.battle.off_field()});
}

void animate_current_move(Gen2Turn& turn) {
    // lower_sub may set the parameter to 1, so it is put back for the move itself.
    const int param = turn.battle.battle_anim_param;
    lower_sub(turn);
    turn.battle.battle_anim_param = param;
    play_fx_anim(turn, {.index = turn.move_number});
    raise_sub(turn);
}

void move_anim(Gen2Turn& turn) {
    lower_sub(turn);
    move_anim_no_sub(turn);
    // Also reached after a miss, since move_anim_no_sub returns just from itself; a lowered
    // substitute comes back either way.
    raise_sub(turn);
}

void move_anim_no_sub(Gen2Turn& turn) {
    if (turn.missed) {
        return;
    }
    const int damage_shown =
        turn.side == Side::PLAYER ? AfterAnim::ENEMY_DAMAGE : AfterAnim::PLAYER_DAMAGE;
    FxAnim anim{.index = turn.move_number,
                .after = damage_shown,
                .restore_user_pic = hideout_of(*turn.move) != 0};
    // A reference, so that the next hit finds what this one leaves.
    int& param = turn.battle.battle_anim_param;
    if (alternates(turn.effect())) {
        // Without a substitute, starting from the 0 of use_move, the hits show 1, 0, 1, 0.
        param = (param & 1) ^ 1;
        // The counter stands at 1 on the last hit, and the damage is shown with that one alone.
        const bool last_hit = turn.attacker().rollout_count == 1;
        anim.after = last_hit ? damage_shown : AfterAnim::NONE;
    } else if (turn.effect() != TRIPLE_KICK) { // which counts its kicks there
        param = 0;
    }
    play_fx_anim(turn, anim);
}

void lower_sub(Gen2Turn& turn) {
    if (turn.attacker().has(Gen2Substatus::SUBSTITUTE) && lowering_shows(turn)) {
        play_substitute(turn, SUBSTITUTE_DROPS);
    }
}

void raise_sub(Gen2Turn& turn) {
    if (turn.attacker().has(Gen2Substatus::SUBSTITUTE)) {
        play_substitute(turn, SUBSTITUTE_RISES);
    }
}

void lower_sub_no_anim(Gen2Turn& turn) {
    turn.emit(BattleEventType::SUBSTITUTE_PIC);
}

void stat_up_anim(Gen2Turn& turn) {
    play_stat_change(turn, AfterAnim::NONE);
    if (turn.stage.moved && turn.move_number == MINIMIZE_MOVE) {
        turn.emit(BattleEventType::MINIMIZED); // at the latest: the animation may do so earlier
    }
}

void stat_down_anim(Gen2Turn& turn) {
    play_stat_change(turn,
                     turn.side == Side::PLAYER ? AfterAnim::ENEMY_STAT_DOWN : AfterAnim::WOBBLE);
}

} // namespace tavrel::EffectCommands
