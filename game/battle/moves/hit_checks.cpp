/*
 * Decides whether a move connects, and what follows when it does not. check_hit() asks connects(),
 * which goes through its conditions in a fixed order and draws a random number last; a failure
 * goes to miss(), which marks the turn, lets go of a locked move, picks the line and usually ends
 * the sequence through end_failed_move(). check_immune() and failure_text() are separate steps
 * that reach the same ending. They all share the flags missed and immune in Gen2Turn, so their
 * order in the sequence matters.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/accuracy.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"

// Whether a move connects, and what is said if it does not.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int PROTECT_DELAY_FRAMES = 40, RETURN_DELAY_FRAMES = 30;

/// A miss does not end them.
constexpr int GO_ON_AFTER_MISS[] = {SELFDESTRUCT, ROLLOUT, FURY_CUTTER};
/// A later step tells what came of them.
constexpr int SAY_THEIR_OWN_MISS[] = {SLEEP, POISON, TOXIC, PARALYZE, LEECH_SEED, CONFUSE};
// Bide against an immune target is answered earlier, in miss_line().
constexpr int FAIL_ON_MISS[] = {FORCE_SWITCH, MIMIC,   DISABLE, CONVERSION_2,
                                FORESIGHT,    ATTRACT, BIDE};
constexpr int DONT_AFFECT_ON_MISS[] = {ENCORE, PAIN_SPLIT, SPITE, LOCK_ON};
/// Where immunity does not end a move at once, the type matchup has the last word.
constexpr int WAIT_FOR_MATCHUP[] = {SUPER_FANG, STATIC_DAMAGE, LEVEL_DAMAGE, CEREBRANT};

/// After a miss the doll that made way for them comes back.
constexpr int RAISE_THE_DOLL[] = {MULTI_HIT, DOUBLE_HIT, DUOSPIKE};

// Move numbers, not effects: another move with the same effect does not reach a hidden target.
constexpr int REACH_THE_AIR[] = {GUST_MOVE, WHIRLWIND_MOVE, THUNDER_MOVE, TWISTER_MOVE};
constexpr int REACH_UNDERGROUND[] = {EARTHQUAKE_MOVE, FISSURE_MOVE, MAGNITUDE_MOVE};

bool says_its_own_miss(const Gen2Turn& turn) {
    return is_one_of(turn.effect(), SAY_THEIR_OWN_MISS);
}

bool mist_blocks(const Gen2Turn& turn) {
    // While Bide releases its damage this is 0, which falls outside both ranges, so mist does not
    // stop it.
    const int effect = turn.gen1_effect();
    return turn.defender().has(Gen2Substatus::MIST) &&
           ((effect >= 18 && effect <= 25) || (effect >= 58 && effect <= 65));
}

bool is_out_of_reach(const Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    return (target.has(Gen2Substatus::FLYING) && !is_one_of(turn.move_number, REACH_THE_AIR)) ||
           (target.has(Gen2Substatus::UNDERGROUND) &&
            !is_one_of(turn.move_number, REACH_UNDERGROUND));
}

bool is_accurate_enough(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    int chance =
        Gen2Accuracy::chance({.accuracy = turn.accuracy >= 0 ? turn.accuracy : turn.move->accuracy,
                              .accuracy_stage = turn.attacker().stages[Stat::ACCURACY],
                              .evasion_stage = target.stages[Stat::EVASION],
                              .foresight = target.has(Gen2Substatus::IDENTIFIED),
                              .staged_like_stats = turn.habits().accuracy_is_staged_like_stats});
    if (Gen2HeldItem::effect_of(turn.data(), target.item) == Gen2HeldItem::GLISP) {
        // The item lowers the finished chance, after the stages, and not below 0.
        chance = std::max(chance - Gen2HeldItem::parameter_of(turn.data(), target.item), 0);
    }
    return Gen2Accuracy::rolls_hit(turn.random(), chance, turn.habits().full_accuracy_can_miss);
}

/// Asks in the order in which the cartridges do; the first that decides wins.
bool connects(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    const int effect = turn.effect();
    if (effect == DREAM_EATER && !Gen2Status::is_asleep(target.status)) {
        return false;
    }
    // These return before protection is asked about and before a lock-on is spent.
    if ((turn.habits().sure_moves_reach_everybody && effect == ALWAYS_HIT) ||
        (turn.habits().recharging_foes_fall_asleep && effect == SLEEP &&
         target.has(Gen2Substatus::RECHARGING))) {
        return true;
    }
    // A protected target keeps its lock-on, since this returns before it is cleared.
    if (target.has(Gen2Substatus::PROTECT)) {
        turn.delay(PROTECT_DELAY_FRAMES);
        turn.emit({.type = BattleEventType::PROTECTING_ITSELF, .target = turn.target});
        turn.delay(PROTECT_DELAY_FRAMES);
        return false;
    }
    if (!turn.habits().substitutes_can_be_drained &&
        (effect == LEECH_HIT || effect == DREAM_EATER) && target.has(Gen2Substatus::SUBSTITUTE)) {
        return false;
    }
    const bool locked_on = target.has(Gen2Substatus::LOCK_ON);
    target.clear(Gen2Substatus::LOCK_ON); // it is spent here, whatever comes of it
    // A lock-on does not let an earthquake hit a flying target; it falls through to the reach
    // check, which refuses it.
    const bool passes_below =
        target.has(Gen2Substatus::FLYING) && is_one_of(turn.move_number, REACH_UNDERGROUND);
    if (locked_on && !passes_below) {
        return true;
    }
    // Asked before the sure hits, so X Accuracy does not reach a hidden target either.
    if (is_out_of_reach(turn) || (turn.habits().mist_makes_moves_miss && mist_blocks(turn))) {
        return false;
    }
    const bool sure = (effect == THUNDER && turn.battle.weather == Weather::RAIN) ||
                      turn.attacker().has(Gen2Substatus::X_ACCURACY) || effect == ALWAYS_HIT;
    // A sure hit draws no random number, which keeps the later draws in step.
    return sure || is_accurate_enough(turn);
}

BattleEventType miss_line(const Gen2Turn& turn) {
    const int effect = turn.effect();
    if (is_one_of(effect, DONT_AFFECT_ON_MISS)) {
        return BattleEventType::STATUS_DIDNT_AFFECT;
    }
    // Must come before the list below, which also holds Bide and would answer with a plain
    // failure.
    if (effect == BIDE && turn.immune) {
        return BattleEventType::NO_EFFECT;
    }
    if (is_one_of(effect, FAIL_ON_MISS)) {
        return BattleEventType::MOVE_FAILED;
    }
    return turn.habits().misses_have_reasons ? failure_line(turn) : BattleEventType::MISSED;
}

/// A jump that meets nobody hurts.
void crash(Gen2Turn& turn) {
    // Under this habit even an immune target costs the user 1 HP. Otherwise immunity spares the
    // user, and the cost is an eighth of the reckoned damage: 100 gives 12, and less than 8 still
    // gives 1.
    if (turn.habits().crashing_costs_one_hp) {
        hurt_user(turn, BattleEventType::CRASHED, 1, [](Gen2Turn& crashed) {
            crashed.emit({.type = BattleEventType::SCREEN_SHAKE, .amplitude = 4});
        });
    } else if (!turn.immune) {
        hurt_user(turn, BattleEventType::CRASHED, std::max(turn.damage / 8, 1),
                  [](Gen2Turn& crashed) {
                      crashed.battle.battle_anim_param = 1;
                      play_fx_anim(crashed, {.index = crashed.move_number});
                  });
    }
}

/// Whoever came from the air or the ground for nothing is seen again before that is told.
void return_from_charge(Gen2Turn& turn) {
    if (turn.habits().hiding_has_animations && charges(turn.effect())) {
        turn.delay(RETURN_DELAY_FRAMES);
        appear_user(turn, turn.side);
    }
}

} // namespace

BattleEventType failure_line(const Gen2Turn& turn) {
    const bool is_protected = turn.defender().has(Gen2Substatus::PROTECT);
    // Immunity outranks the other reasons, and protection outranks a level that was too low.
    if (turn.immune) {
        return BattleEventType::NO_EFFECT;
    }
    if (turn.effect() == FUTURE_SIGHT) {
        return is_protected ? BattleEventType::IT_FAILED : BattleEventType::MOVE_FAILED;
    }
    return turn.ohko_level_failed && !is_protected ? BattleEventType::UNAFFECTED
                                                   : BattleEventType::MISSED;
}

void end_failed_move(Gen2Turn& turn) {
    turn.battle.stale_critical = false;
    if (turn.effect() == JUMP_KICK) {
        crash(turn);
    }
    // Without its own animations the hiding is undone here, or the user would stay out of reach
    // after the failed move. This looks at the move's own effect, not at one put in its place.
    if (!turn.habits().hiding_has_animations && hideout_of(*turn.move) != 0) {
        turn.attacker().clear(Gen2Substatus::FLYING | Gen2Substatus::UNDERGROUND);
        appear_user(turn, turn.side);
    } else if (is_one_of(turn.effect(), RAISE_THE_DOLL)) {
        raise_sub(turn);
    }
    turn.end();
}

void miss(Gen2Turn& turn, BattleEventType line) {
    turn.missed = true;
    // The turn stays marked as missed, but nothing is told or ended yet; check_immune() decides
    // once the matchup is known.
    if (!turn.habits().immunity_ends_the_move && is_one_of(turn.effect(), WAIT_FOR_MATCHUP)) {
        return;
    }
    if (turn.battle.habits.one_damage_for_both) {
        turn.battle.last_damage_dealt = 0;
    }
    turn.battle.let_go(turn.side);
    // The miss is left for a later step to tell, so the sequence goes on with the flag set.
    if (says_its_own_miss(turn) || is_stat_down(turn.effect())) {
        return;
    }
    return_from_charge(turn);
    // MISSED asks miss_line() for fitting words; another line given by the caller is told as it
    // is.
    turn.emit({.type = line == BattleEventType::MISSED ? miss_line(turn) : line,
               .target = turn.target,
               .missed = true});
    if (!is_one_of(turn.effect(), GO_ON_AFTER_MISS)) {
        end_failed_move(turn);
    }
}

void check_immune(Gen2Turn& turn) {
    const bool ends = turn.habits().immunity_ends_the_move;
    // As the steps say that really run, also a mod's.
    const auto steps =
        turn.battle.hooks.effects.sequence_for(turn.effect(), turn.habits().old_steps);
    const auto here = std::ranges::find(steps, "checkimmune"_command);
    // Searches from this step onwards. If the sequence lacks this step, the search starts at the
    // end and finds nothing.
    const bool hit_is_checked_later =
        std::find(here, steps.end(), "checkhit"_command) != steps.end();
    if (!turn.immune) {
        // A small damage of which the type leaves nothing is a miss there.
        if (ends && turn.missed && !hit_is_checked_later) {
            miss(turn);
        }
        return;
    }
    // Where immunity does not end the move at once, check_hit() still sees the flag and turns it
    // into a miss.
    if (!ends && hit_is_checked_later) {
        return; // that tells it
    }
    return_from_charge(turn);
    turn.emit({.type = BattleEventType::NO_EFFECT, .target = turn.target});
    end_failed_move(turn);
}

void check_hit(Gen2Turn& turn) {
    // Asked before accuracy, so a blocked drop draws no number for the hit and is not marked as a
    // miss here.
    if (turn.habits().drops_are_decided_first && is_stat_down(turn.effect()) &&
        drop_is_blocked(turn)) {
        return; // the stat says why
    }
    // Ends before connects() runs, so no accuracy roll is made and a lock-on is not spent.
    if (turn.habits().immunity_ends_the_move && turn.immune && !says_its_own_miss(turn)) {
        miss(turn, BattleEventType::NO_EFFECT);
        return;
    }
    // connects() comes first even for a move that has already missed, because it spends the
    // lock-on and may draw a random number. Moves that tell their own miss go on despite immunity
    // if they connect.
    if (!connects(turn) || ((turn.immune || turn.missed) && !says_its_own_miss(turn))) {
        miss(turn);
    }
}

void failure_text(Gen2Turn& turn) {
    // Takes its words straight from failure_line(), so the lists in miss_line() have no say here.
    if (turn.missed) {
        turn.emit({.type = failure_line(turn), .target = turn.target, .missed = true});
        end_failed_move(turn);
    }
}

} // namespace tavrel::EffectCommands
