/*
 * Raises, lowers, copies and clears stat stages, and runs the moves built on them. change_stat
 * records its outcome in turn.stage, which stat_message and stat_fail_text read afterwards, so
 * they have to follow the change they report. A drop on the foe passes through one of two refusal
 * orders, chosen by the rules, because the order decides both the line told and whether a random
 * byte is used. Where changed stats are stored rather than derived from stages, the stored values
 * are adjusted as well.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/battle_items.h"
#include "game/battle/rules/fainting.h"
#include "game/core/numbers.h"
#include "game/gen1/layout/moves.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/growth_habits.h"

// Stages: one stat at a time, or all at once.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;
using Failure = Gen2Turn::StageChange::Failure;

// belly_drum has already raised attack by 2 when these start, so 2 + 5 * 2 = 12 covers the whole
// span from -6 to +6.
constexpr int BELLY_DRUM_RAISES = 5;

bool has_no_room(const Gen2Turn& turn, const StageStep& step) {
    return !turn.defender().stage_has_room(step.stat, step.by);
}

/// Why a stat does not fall. The order is that of the cartridges; one question draws.
Failure refusal_decided_first(Gen2Turn& turn, const StageStep& step) {
    // The possible draw comes first here, even for a stat that is already at its lowest. In
    // refusal below, mist and the floor are settled before it.
    if (drop_is_blocked(turn) || turn.missed || turn.defender().is_hidden()) {
        return Failure::FAILED;
    }
    return has_no_room(turn, step) ? Failure::FLOOR : Failure::NONE;
}

Failure refusal(Gen2Turn& turn, const StageStep& step) {
    const BattleMon& target = turn.defender();
    if (target.has(Gen2Substatus::MIST)) {
        return Failure::MIST;
    }
    if (has_no_room(turn, step)) {
        return Failure::FLOOR;
    }
    // computer_misses stands ahead of the substitute and the miss, so its draw happens even when
    // those would refuse anyway. Moving it would shift every later random number.
    const bool fails = (turn.effect() != ACCURACY_DOWN_HIT && computer_misses(turn)) ||
                       target.has(Gen2Substatus::SUBSTITUTE) || turn.missed || target.is_hidden();
    return fails ? Failure::FAILED : Failure::NONE;
}

void raise_and_tell(Gen2Turn& turn, Stat stat, int by) {
    // Fills the same record as change_stat, so a stat that could not move stays silent in
    // stat_message.
    turn.stage = {stat, by, turn.side, turn.attacker().change_stage(stat, by), Failure::NONE};
    stat_message(turn);
}

void reset_stages_in_gen1(Battle& battle, Side side) {
    using namespace Gen2Substatus;
    BattleMon& mon = battle.mon(side);
    mon.reset_stages();
    // Resetting the stages alone is not enough under these rules, as the changed stats are stored
    // values.
    mon.gen1_reset_stats();
    mon.clear(CONFUSED | X_ACCURACY | Gen2Substatus::MIST | Gen2Substatus::FOCUS_ENERGY |
              Gen2Substatus::LEECH_SEED);
    mon.confusion_turns = mon.toxic_counter = 0;
    mon.disabled_slot = -1;
    mon.disable_turns = 0;
    // Clears every bit of the side, not just the two screens whose counters are zeroed below.
    battle.side(side).screens = Gen2Screens::NONE;
    battle.side(side).light_screen_turns = battle.side(side).reflect_turns = 0;
}

void lay_curse(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    if (target.is_hidden() || target.has(Gen2Substatus::SUBSTITUTE | Gen2Substatus::CURSE)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    target.set(Gen2Substatus::CURSE);
    animate_current_move(turn);
    BattleMon& user = turn.attacker();
    // The payment is half damage taken from the user's own HP, and what was really lost is
    // reported. It can cost the user its last HP, hence the faint check below.
    const int paid = user.take_damage(Gen2Substatus::half_damage(user.max_hp()));
    turn.hp_bar(turn.side);
    turn.emit({.type = BattleEventType::CURSE_SET, .target = turn.target, .amount = paid});
    if (user.is_fainted()) {
        note_faint(turn.battle, turn.side, turn.events);
    }
}

} // namespace

void change_stat(Gen2Turn& turn, const StageStep& step) {
    const Side side = step.on_user ? turn.side : turn.target;
    BattleMon& mon = turn.battle.mon(side);
    // Starts a fresh record, so that no outcome of an earlier step is told for this one.
    turn.stage = {step.stat, step.by, side, false, Failure::NONE};
    if (step.on_user) {
        if (!mon.stage_has_room(step.stat, step.by)) {
            turn.stage.failure = Failure::FLOOR;
            turn.missed = turn.missed || turn.habits().full_stats_are_misses;
            return;
        }
    } else {
        // Drops are checked for refusal before the chance is looked at, so a refusal is recorded
        // even if the side effect would not have happened.
        turn.stage.failure = turn.habits().drops_are_decided_first
                                 ? refusal_decided_first(turn, step)
                                 : refusal(turn, step);
        if (turn.stage.failure != Failure::NONE) {
            return;
        }
    }
    if (turn.failed_chance) {
        return;
    }
    turn.stage.moved = mon.change_stage(step.stat, step.by);
    if (!turn.stage.moved) {
        turn.missed = turn.missed || (step.on_user && turn.habits().full_stats_are_misses);
        return;
    }
    if (turn.battle.growth.changed_stats_are_kept) {
        // Gets both the side whose stat moved and the side that moved it.
        gen1_stat_moved(turn.battle, side, step.stat, turn.side);
    }
    // Only a raise that took effect marks the user as minimized.
    if (step.on_user && turn.move_number == MINIMIZE_MOVE) {
        mon.minimized = true;
    }
}

bool drop_is_blocked(Gen2Turn& turn) {
    if (!turn.drop_gate_blocked) {
        // The answer may depend on a draw, so it is kept for the turn. effect_chance and the stat
        // drop after it then agree, and only one byte is used.
        turn.drop_gate_blocked =
            computer_misses(turn) || turn.defender().has(Gen2Substatus::SUBSTITUTE);
    }
    return *turn.drop_gate_blocked;
}

void stat_message(Gen2Turn& turn) {
    if (turn.stage.moved) {
        turn.emit({.type = BattleEventType::STAT_CHANGED,
                   .target = turn.stage.target,
                   .stat = turn.stage.stat,
                   .by = turn.stage.by});
    }
}

void stat_fail_text(Gen2Turn& turn) {
    // The counterpart of stat_message: after a change exactly one of the two has something to
    // tell.
    if (turn.stage.moved) {
        return;
    }
    switch (turn.stage.failure) {
        case Failure::MIST:
            turn.emit({.type = BattleEventType::MIST_PROTECTED, .target = turn.target});
            break;
        case Failure::FAILED:
            turn.emit({.type = BattleEventType::MOVE_FAILED,
                       .target = turn.target,
                       .missed = turn.missed});
            break;
        default:
            turn.emit({.type = BattleEventType::STAT_CHANGE_FAILED,
                       .target = turn.stage.target,
                       .stat = turn.stage.stat,
                       .by = turn.stage.by});
    }
}

void all_stats_up(Gen2Turn& turn) {
    if (!turn.failed_chance) {
        // Each stat is raised and told separately, and those already full are passed over in
        // silence.
        for (const Stat stat : STAGED_STATS) {
            raise_and_tell(turn, stat, 1);
        }
    }
}

void psych_up(Gen2Turn& turn) {
    // Fails only if every stage of the target is at its default. Otherwise all are copied, lowered
    // ones included, over the user's own.
    if (turn.defender().stages == StageValues()) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    turn.attacker().stages = turn.defender().stages;
    turn.attacker().release_stats();
    animate_current_move(turn);
    turn.emit(BattleEventType::STAGES_COPIED);
}

void belly_drum(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    const int before = user.stages[Stat::ATTACK];
    // The first raise doubles as the test for a full attack, so the old stage is remembered in
    // case the HP do not suffice.
    if (!user.change_stage(Stat::ATTACK, 2)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    // Exactly half is too little: with a maximum of 100, 50 HP fail, while 51 pay 50 and leave 1.
    if (user.hp * 2 <= user.max_hp()) {
        // With the quirk reproduced, the move fails but the first raise of 2 stays.
        if (!turn.battle.rules.reproduces(Quirk::BELLY_DRUM_BOOSTS_BELOW_HALF_HP)) {
            user.stages[Stat::ATTACK] = before;
        }
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    animate_current_move(turn);
    user.take_damage(user.max_hp() / 2);
    turn.hp_bar(turn.side);
    for (int i = 0; i < BELLY_DRUM_RAISES; ++i) {
        user.change_stage(Stat::ATTACK, 2);
    }
    turn.emit(BattleEventType::ATTACK_MAXIMIZED);
}

void haze(Gen2Turn& turn) {
    for (const Side side : SIDES) {
        turn.battle.mon(side).reset_stages();
    }
    animate_current_move(turn);
    turn.emit(BattleEventType::STAGES_CLEARED);
}

void gen1_haze(Gen2Turn& turn) {
    for (const Side side : SIDES) {
        reset_stages_in_gen1(turn.battle, side);
    }
    BattleMon& target = turn.defender();
    // Has to be read before the status is wiped below.
    const bool was_still =
        Gen2Status::has(target.status, Gen2Status::SLEEP_MASK | Gen2Status::FREEZE);
    // A target that was asleep or frozen and has yet to act is cured, but still loses this turn.
    if (was_still && !turn.battle.opponent_went_first(turn.side)) {
        target.set(Gen2Substatus::GEN1_LOST_TURN);
    }
    // Only the target is cured; the user keeps its own status.
    target.status = Gen2Status::NONE;
    animate_current_move(turn);
    turn.emit(BattleEventType::STAGES_CLEARED);
}

void curse(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (user.has_type(Gen2Layout::TYPE_GHOST)) {
        lay_curse(turn);
        return;
    }
    // One of the two raises is enough to go ahead. Speed is not asked about, so the move works
    // even if speed can fall no further.
    if (!user.stage_has_room(Stat::ATTACK, 1) && !user.stage_has_room(Stat::DEFENSE, 1)) {
        turn.emit({.type = BattleEventType::STAT_CHANGE_FAILED, .target = turn.side, .by = 1});
        return;
    }
    // Has to be set before the animation that follows, which is the one it applies to.
    turn.battle.battle_anim_param = 1;
    animate_current_move(turn);
    raise_and_tell(turn, Stat::SPEED, -1);
    raise_and_tell(turn, Stat::ATTACK, 1);
    raise_and_tell(turn, Stat::DEFENSE, 1);
}

void build_opponent_rage(Gen2Turn& turn) {
    BattleMon& raging = turn.defender();
    if (!raging.has(Gen2Substatus::RAGE)) {
        return;
    }
    if (!turn.habits().rage_raises_attack) {
        // Here rage is a counter that stops at 255 and grows only when the move did not miss;
        // attack stays as it is.
        if (!turn.missed && raging.rage_count < 0xFF) {
            ++raging.rage_count;
            turn.emit({.type = BattleEventType::RAGE_BUILDING, .target = turn.target});
        }
        return;
    }
    const int effect = turn.gen1_effect();
    // change_stage comes last because it acts as well as answers: attack must not rise for a
    // fainted battler or a residual move.
    if (raging.is_fainted() || is_one_of(effect, Gen1Layout::RESIDUAL_EFFECTS_1) ||
        is_one_of(effect, Gen1Layout::RESIDUAL_EFFECTS_2) ||
        !raging.change_stage(Stat::ATTACK, 1)) {
        return;
    }
    turn.emit({.type = BattleEventType::RAGE_BUILDING, .target = turn.target});
    turn.emit({.type = BattleEventType::STAT_CHANGED,
               .target = turn.target,
               .stat = Stat::ATTACK,
               .by = 1});
    gen1_stat_moved(turn.battle, turn.target, Stat::ATTACK, turn.target);
}

} // namespace tavrel::EffectCommands
