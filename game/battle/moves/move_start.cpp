/*
 * Decides whether a battler gets to act, and does the bookkeeping of a move that is beginning.
 * check_status goes through a list of checks whose order depends on the generation; each may
 * change counters, tell something or end the turn, and the first that ends it stops the list. Many
 * of them go through cancel_long_move, which drops whatever the battler had spread over several
 * turns. used_move_text and do_turn are steps of the move itself: they record and announce it,
 * count the turn and take the PP. The turn's locked and called flags tell them what has been paid
 * for already.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/residuals.h"
#include "game/core/numbers.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/moves.h"

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

bool goes_on_over_turns(int effect) {
    return charges(effect) || effect == ROLLOUT || effect == BIDE || effect == RAMPAGE;
}

// The lock is decided before the move's steps run and is lost on waking, so the trap has to have
// stood when the turn began.
bool continues_trapping(const Gen2Turn& turn) {
    return turn.move_number != 0 && turn.battle.gen1_trapping_move(turn.side) == turn.move_number &&
           turn.locked;
}

/// Some moves reckon with the damage of the one before.
bool keeps_last_damage(const Gen2Turn& turn) {
    const int effect = turn.gen1_effect();
    // A locked charging move is the second half, the one that strikes, and does not keep the old
    // damage on this ground.
    const bool starts_charging =
        !turn.locked && (effect == Gen1Layout::CHARGE_EFFECT || effect == Gen1Layout::FLY_EFFECT);
    return is_one_of(effect, Gen1Layout::RESIDUAL_EFFECTS_1) || starts_charging ||
           turn.effect() == COUNTER || continues_trapping(turn);
}

// Why a battler cannot move. Each check ends the turn if it does.

constexpr int THAWING_MOVES[] = {172, 221};

void play_status_anim(Gen2Turn& turn, const PerSide<int>& animations) {
    const bool unseen = turn.habits().hidden_suffer_unseen && turn.attacker().is_hidden();
    if (animations[turn.side] != 0 && !unseen) {
        play_fx_anim(turn, {.index = animations[turn.side]});
    }
}

// Tells the reason, drops long moves and ends the turn. The number of the move goes along for a
// disabled one alone.
void hold_back(Gen2Turn& turn, BattleReason reason) {
    turn.emit({.type = BattleEventType::CANNOT_MOVE,
               .move = reason == BattleReason::DISABLED ? turn.move_number : 0,
               .reason = reason});
    cancel_long_move(turn, turn.side);
    // Whoever is stopped in hiding would stay out of sight, whatever he does next.
    const bool seen_again = reason == BattleReason::PARALYSIS || turn.attacker().is_hidden();
    // Where this habit is off, cancel_long_move has already brought a hidden user back. Where it
    // is on, the flags of hiding are still set here, so is_hidden can be asked after the
    // cancelling.
    if (turn.habits().stopped_flyers_stay_away && seen_again) {
        appear_user(turn, turn.side);
    }
    turn.end();
}

void check_recharge(Gen2Turn& turn) {
    if (turn.attacker().has(Gen2Substatus::RECHARGING)) {
        // Cleared as it is paid, so recharging costs a single turn.
        turn.attacker().clear(Gen2Substatus::RECHARGING);
        hold_back(turn, BattleReason::RECHARGE);
    }
}

void check_sleep(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (!Gen2Status::is_asleep(user.status)) {
        return;
    }
    // The counter goes down before it is looked at, so a battler whose sleep runs out wakes in
    // this very turn.
    user.status = Gen2Status::tick_sleep(user.status);
    if (!Gen2Status::is_asleep(user.status)) {
        turn.emit(BattleEventType::WOKE_UP);
        cancel_long_move(turn, turn.side);
        // use_move set the lock before the checks. Left standing, it would make do_turn take the
        // move for a continuation that costs no PP.
        turn.locked = false;
        user.clear(Gen2Substatus::NIGHTMARE);
        if (turn.habits().waking_costs_the_turn) {
            turn.end();
        }
        return;
    }
    const bool text_first = turn.habits().enemy_sleep_is_told_first && turn.side == Side::ENEMY;
    const auto sleeps = [&] {
        turn.emit({.type = BattleEventType::CANNOT_MOVE, .reason = BattleReason::SLEEP});
    };
    if (text_first) {
        sleeps();
    }
    play_status_anim(turn, turn.habits().sleeping_anim);
    if (!text_first) {
        sleeps();
    }
    // A move that works asleep leaves the turn open, and the remaining checks still apply to it.
    // Others end it without hold_back, since the reason has been told above.
    if (!works_asleep(turn.move_number)) {
        cancel_long_move(turn, turn.side);
        turn.end();
    }
}

void check_freeze(Gen2Turn& turn) {
    // These moves get past the check, but the freeze itself is not lifted here.
    if (Gen2Status::has(turn.attacker().status, Gen2Status::FREEZE) &&
        std::ranges::find(THAWING_MOVES, turn.move_number) == std::end(THAWING_MOVES)) {
        hold_back(turn, BattleReason::FREEZE);
    }
}

void check_holds(Gen2Turn& turn) {
    if (turn.battle.gen1_trapping_move(turn.target) != 0) {
        hold_back(turn, BattleReason::HELD_IN_PLACE);
    } else if (turn.attacker().has(Gen2Substatus::GEN1_LOST_TURN)) {
        // A lost turn passes without a message, unlike being held.
        cancel_long_move(turn, turn.side);
        turn.attacker().clear(Gen2Substatus::GEN1_LOST_TURN);
        turn.end();
    }
}

void check_flinch(Gen2Turn& turn) {
    if (turn.attacker().has(Gen2Substatus::FLINCHED)) {
        turn.attacker().clear(Gen2Substatus::FLINCHED);
        hold_back(turn, BattleReason::FLINCH);
    }
}

void count_down_disable(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    // The slot is tested first, so nothing is counted while it is -1. From 2 turns it goes to 1
    // and the move stays disabled; from 1 it goes to 0 and the move is free at once, because
    // check_disabled_move comes later in both lists.
    if (user.disabled_slot >= 0 && --user.disable_turns <= 0) {
        turn.emit({.type = BattleEventType::DISABLE_ENDED, .slot = user.disabled_slot});
        user.disabled_slot = -1;
        user.disable_turns = 0;
    }
}

void check_confusion(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (!user.has(Gen2Substatus::CONFUSED)) {
        return;
    }
    // The last turn brings no roll: a counter of 1 drops to 0 and the battler acts freely, while 2
    // drops to 1 and may still end in a hit on itself.
    if (--user.confusion_turns <= 0) {
        user.clear(Gen2Substatus::CONFUSED);
        turn.emit(BattleEventType::SNAPPED_OUT);
        return;
    }
    turn.emit(BattleEventType::CONFUSED);
    play_status_anim(turn, turn.habits().confused_anim);
    if (Gen2Substatus::rolls_confusion_hit(turn.random())) {
        user.clear(Gen2Substatus::IN_LOOP);
        hurt_itself(turn);
        // Not through hold_back, as the hit on itself is told in place of a reason for not moving.
        cancel_long_move(turn, turn.side);
        if (turn.habits().stopped_flyers_stay_away) {
            appear_user(turn, turn.side);
        }
        turn.end();
    }
}

void check_attraction(Gen2Turn& turn) {
    if (!turn.attacker().has(Gen2Substatus::ATTRACTED)) {
        return;
    }
    turn.emit({.type = BattleEventType::IN_LOVE_WITH, .target = turn.target});
    play_status_anim(turn, turn.habits().in_love_anim);
    if (Gen2Substatus::rolls_attract_immobile(turn.random())) {
        hold_back(turn, BattleReason::ATTRACT);
    }
}

void check_disabled_move(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    // Compares move numbers rather than slots, so it also works for a turn that carries no slot.
    if (user.disabled_slot >= 0 && user.move_at(user.disabled_slot) == turn.move_number) {
        hold_back(turn, BattleReason::DISABLED);
    }
}

void check_paralysis(Gen2Turn& turn) {
    // The roll comes second, so a battler without paralysis draws no random number; swapping the
    // two would shift every later roll.
    if (Gen2Status::has(turn.attacker().status, Gen2Status::PARALYSIS) &&
        Gen2Status::rolls_full_paralysis(turn.random())) {
        hold_back(turn, BattleReason::PARALYSIS);
    }
}

using Check = void (*)(Gen2Turn&);
// The order decides more than which reason is told. A flinch ends the turn before the counters of
// disabling and confusion are reached, so they stand still for that turn.
constexpr Check RECHARGING_FIRST[] = {check_recharge,   check_sleep,         check_freeze,
                                      check_flinch,     count_down_disable,  check_confusion,
                                      check_attraction, check_disabled_move, check_paralysis};
constexpr Check RECHARGING_LATER[] = {
    check_sleep,        check_freeze,    check_holds,      check_flinch,        check_recharge,
    count_down_disable, check_confusion, check_attraction, check_disabled_move, check_paralysis};

} // namespace

void check_status(Gen2Turn& turn) {
    // The lists differ in length, nine checks and ten, so they need spans to share one type.
    const std::span<const Check> first = RECHARGING_FIRST, later = RECHARGING_LATER;
    for (const Check check : turn.habits().recharging_comes_first ? first : later) {
        check(turn);
        if (turn.ended) {
            return;
        }
    }
}

void cancel_long_move(Gen2Turn& turn, Side side) {
    using namespace Gen2Substatus;
    BattleMon& mon = turn.battle.mon(side);
    // The turn's move belongs to the side that acts; for the other one the charged move has to do.
    // It is read here because charged_move is set to 0 further down.
    const int move = side == turn.side ? turn.move_number : mon.charged_move;
    mon.clear(CHARGING);
    if (!turn.habits().stopped_flyers_stay_away) {
        // The flags go first, so the user is no longer hidden when it is shown again.
        mon.clear(FLYING | UNDERGROUND);
        if (hideout_of(turn.data().moves().move(move)) != 0) {
            appear_user(turn, side);
        }
    }
    mon.fury_cutter_count = mon.charged_move = 0;
    mon.rampage_move = mon.rampage_turns = 0;
    mon.bide_turns = mon.bide_damage = mon.bide_move = 0;
    mon.clear(Gen2Substatus::ROLLOUT | RAMPAGING | Gen2Substatus::BIDE);
    turn.battle.let_go(side);
}

// Without animations the picture of either side can come back, with a note whether a substitute
// stands there. With them, something plays just for the acting side and a charging move.
void appear_user(Gen2Turn& turn, Side side) {
    if (!turn.habits().hiding_has_animations) {
        turn.emit({.type = BattleEventType::APPEAR_USER,
                   .side = side,
                   .raised = turn.battle.mon(side).has(Gen2Substatus::SUBSTITUTE)});
    } else if (side == turn.side && charges(turn.effect())) {
        play_fx_anim(turn, {.index = Gen1Layout::ANIM_ID_STATUS_AFFECTED});
    }
}

void used_move_text(Gen2Turn& turn) {
    if (turn.bide_release) {
        return;
    }
    BattleMon& user = turn.attacker();
    // A called move does not replace the one that its user chose, though the battle records it
    // below.
    if (!turn.called) {
        user.last_move_used = user.last_counter_move = turn.move_number;
    }
    turn.battle.record_used_move(turn.side, turn.move_number);
    // Stands after the recording: a trap that goes on is remembered but not announced again.
    if (continues_trapping(turn)) {
        return;
    }
    if (turn.habits().rampages_have_a_line && turn.rampage_continued) {
        turn.emit(BattleEventType::THRASHING_ABOUT);
        return;
    }
    turn.emit(
        {.type = BattleEventType::USED_MOVE, .move = turn.move_number, .instead = turn.disobeyed});
}

void do_turn(Gen2Turn& turn) {
    // Comes before the return for locked and called moves, so the shared damage is cleared for
    // them too unless keeps_last_damage objects.
    if (turn.battle.habits.one_damage_for_both && !keeps_last_damage(turn)) {
        turn.battle.last_damage_dealt = 0;
    }
    // The PP went when the move was first chosen, and a called move is covered by its caller.
    if (turn.locked || turn.called) {
        return;
    }
    BattleMon& user = turn.attacker();
    // Wraps like a byte: after 255 comes 0.
    user.turns_taken = (user.turns_taken + 1) & 0xFF;
    // A negative slot has no PP to take from; called moves have one, and so may others.
    const bool free = (turn.side == Side::ENEMY && !turn.habits().enemies_spend_pp) ||
                      turn.slot < 0 || turn.move_number == STRUGGLE_MOVE;
    if (free) {
        return;
    }
    // Where empty moves are tried, the count is not looked at and the move goes on to spend_pp
    // regardless.
    if (!turn.habits().empty_moves_are_tried && user.pp_left(turn.slot) <= 0) {
        turn.emit({.type = BattleEventType::NO_PP_LEFT,
                   .move = turn.move_number,
                   .continuous = goes_on_over_turns(turn.effect())});
        turn.end();
        return;
    }
    user.spend_pp(turn.slot);
}

} // namespace tavrel::EffectCommands
