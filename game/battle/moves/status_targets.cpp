/*
 * Applies ailments, confusion and flinching to the target of a move. status_target splits the
 * work: a move made for the ailment asks the refusal table and tells why it fails, while a side
 * effect relies on the chance that effect_chance rolled earlier and fails without a line. Both end
 * in inflict, which writes the status, tells it, gives a held berry its chance and then breaks off
 * whatever the target was doing. computer_misses, has_safeguard and effect_chance also serve other
 * commands.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/residuals.h"
#include "game/core/random.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/growth_habits.h"
#include "game/growth/held_item.h"

// Status, confusion and flinching: as a move's purpose, which the target may refuse with a line, or
// as a side effect, which fails in silence.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int CONFUSION = StatusRefusal::CONFUSION;

using Question = StatusRefusal::Question;

/// Some types do not take some ailments.
bool type_refuses(const Gen2Turn& turn, int status, bool side_effect) {
    const BattleMon& target = turn.defender();
    if (status == Gen2Status::POISON && target.has_type(Gen2Layout::TYPE_POISON)) {
        return true;
    }
    if (turn.habits().own_type_wards_off_all) {
        // Under these rules any ailment is warded off by a target that shares the move's type, but
        // only as a side effect.
        return side_effect && target.has_type(turn.type());
    }
    // Otherwise a shared type helps only against burns and freezing, and never when the move is of
    // the normal type.
    return Gen2Status::has(status, Gen2Status::BURN | Gen2Status::FREEZE) &&
           turn.type() != Gen2Layout::TYPE_NORMAL && target.has_type(turn.type());
}

bool is_immune(const Gen2Turn& turn) {
    // One set of rules looks only at electric moves against ground types; the other takes the
    // immunity already noted on the turn.
    return turn.habits().only_ground_stops_shocks
               ? turn.type() == Gen2Layout::TYPE_ELECTRIC &&
                     turn.defender().has_type(Gen2Layout::TYPE_GROUND)
               : turn.immune;
}

bool holds(Gen2Turn& turn, Question question, int status) {
    const BattleMon& target = turn.defender();
    switch (question) {
        case Question::ALREADY:
            return status == CONFUSION ? target.has(Gen2Substatus::CONFUSED)
                                       : Gen2Status::has(target.status, status);
        case Question::AFFLICTED:
            return Gen2Status::is_afflicted(target.status);
        case Question::MISSED:
            return turn.missed;
        case Question::COMPUTER:
            // May draw a byte, which is why questions are answered one at a time and not gathered
            // beforehand.
            return computer_misses(turn);
        case Question::SUBSTITUTE:
            return target.has(Gen2Substatus::SUBSTITUTE);
        case Question::TYPE:
            return type_refuses(turn, status, false);
        case Question::IMMUNE:
            return is_immune(turn);
    }
    return false;
}

/// Tells why the target does not take it. False if it does.
bool refuses(Gen2Turn& turn, int status) {
    for (const StatusRefusal& refusal : turn.habits().status_refusals) {
        // The status is compared first, so a row for another ailment never puts its question and
        // never draws.
        if (refusal.status == status && holds(turn, refusal.question, status)) {
            turn.emit({.type = refusal.line,
                       .target = turn.target,
                       .missed = turn.missed,
                       .status = status});
            return true;
        }
    }
    return false;
}

void tell_infliction(Gen2Turn& turn, std::string_view name) {
    turn.emit({.type = BattleEventType::STATUS_INFLICTED,
               .target = turn.target,
               .name = std::string(name),
               .status = turn.defender().status});
}

/// Sleep and ice end whatever the target was about.
void interrupt(Gen2Turn& turn, int status) {
    BattleMon& target = turn.defender();
    if (!Gen2Status::has(target.status, status)) {
        return; // a berry was quicker
    }
    if (status == Gen2Status::FREEZE) {
        cancel_long_move(turn, turn.target);
        // Ice also cancels a pending recharge; sleep below leaves it in place.
        target.clear(Gen2Substatus::RECHARGING);
        turn.battle.side(turn.target).just_got_frozen = true;
    } else if (status == Gen2Status::SLEEP_MASK) {
        cancel_long_move(turn, turn.target);
    }
}

int side_effect_anim(int status) {
    switch (status) {
        case Gen2Status::POISON:
            return BattleAnim::POISON;
        case Gen2Status::BURN:
            return BattleAnim::BURN;
        case Gen2Status::FREEZE:
            return BattleAnim::FREEZE;
        default:
            return BattleAnim::PARALYSIS;
    }
}

/// Whether the move is there for this status.
bool is_purpose(const Gen2Turn& turn, int status) {
    // Sleep counts as a purpose whatever the move's effect is; poison and paralysis depend on it.
    return status == Gen2Status::SLEEP_MASK ||
           (status == Gen2Status::POISON && turn.effect() == POISON) ||
           (status == Gen2Status::PARALYSIS && turn.effect() == PARALYZE);
}

int roll_sleep(Gen2Turn& turn) {
    return Gen2Status::roll_sleep(turn.random(),
                                  {turn.battle.in_battle_tower, turn.battle.gen1_corvallo_cup,
                                   turn.habits().sleep_can_be_short});
}

void inflict(Gen2Turn& turn, int status) {
    BattleMon& target = turn.defender();
    if (status == Gen2Status::SLEEP_MASK) {
        // Sleep is a count and replaces the whole status, while the other ailments are added as
        // bits.
        target.status = roll_sleep(turn);
    } else {
        target.status |= status;
        // Either the penalty is worked into the stored stats or the held stats are adjusted for
        // this one ailment.
        if (turn.battle.growth.changed_stats_are_kept) {
            target.gen1_apply_penalties();
        } else {
            target.penalize_held(status);
        }
    }
    // A move made for the ailment has shown its own animation before this call.
    if (!is_purpose(turn, status)) {
        play_fx_anim(turn, {.index = side_effect_anim(status), .on_opponent = true});
    }
    tell_infliction(turn, Gen2Status::name_of(target.status));
    // Comes after the message, which reads the status a berry may cure, and before interrupt,
    // which does nothing if the ailment is gone.
    use_status_berry(turn.battle, turn.target, turn.events);
    interrupt(turn, status);
}

/// Whoever must recharge may fall asleep without a question.
bool sleeps_through_recharge(Gen2Turn& turn, int status) {
    BattleMon& target = turn.defender();
    if (!turn.habits().recharging_foes_fall_asleep || status != Gen2Status::SLEEP_MASK ||
        !target.has(Gen2Substatus::RECHARGING)) {
        return false;
    }
    target.clear(Gen2Substatus::RECHARGING);
    // Overwrites any ailment the target had, since the refusal table is not asked on this path,
    // and no berry gets a turn.
    target.status = roll_sleep(turn);
    animate_current_move(turn);
    tell_infliction(turn, Gen2Status::name_of(target.status));
    interrupt(turn, status);
    return true;
}

void inflict_as_purpose(Gen2Turn& turn, int status) {
    // The recharge case must come first: once it has put the target to sleep, the refusal table
    // would answer that it sleeps already.
    if (sleeps_through_recharge(turn, status) || refuses(turn, status)) {
        return;
    }
    if (const int frames = turn.habits().paralysis_frames;
        frames > 0 && status == Gen2Status::PARALYSIS) {
        turn.delay(frames);
    }
    animate_current_move(turn);
    inflict(turn, status);
}

void inflict_as_side_effect(Gen2Turn& turn, int status) {
    BattleMon& target = turn.defender();
    if (target.has(Gen2Substatus::SUBSTITUTE)) {
        return;
    }
    if (Gen2Status::is_afflicted(target.status)) {
        // Stands before the chance is looked at, so a burning move thaws a frozen target even if
        // the burn itself would have failed. The target ends up with no status, not with a burn.
        if (status == Gen2Status::BURN && Gen2Status::has(target.status, Gen2Status::FREEZE)) {
            target.status = Gen2Status::NONE; // fire thaws, whatever the roll was
            turn.emit({.type = BattleEventType::THAWED, .side = turn.target});
        }
        return;
    }
    // Strong sun rules out freezing altogether.
    const bool too_warm = status == Gen2Status::FREEZE && turn.battle.weather == Weather::SUN;
    if (!too_warm && !type_refuses(turn, status, true) && !turn.failed_chance &&
        !has_safeguard(turn, turn.target)) {
        inflict(turn, status);
    }
}

void flinch(BattleMon& mon) {
    // A flinching battler owes no recharge afterwards.
    mon.clear(Gen2Substatus::RECHARGING);
    mon.set(Gen2Substatus::FLINCHED);
}

} // namespace

bool computer_misses(Gen2Turn& turn) {
    // Byte values 0 to 63 of 256 make a quarter of the enemy's attempts fail. The draw comes last,
    // so the player's turns, link battles, the tower and locked-on targets use no random number.
    return turn.side == Side::ENEMY && !turn.battle.is_link_battle &&
           !turn.battle.in_battle_tower && !turn.defender().has(Gen2Substatus::LOCK_ON) &&
           turn.random().byte() < 64;
}

bool has_safeguard(const Gen2Turn& turn, Side side) {
    return Gen2Screens::has(turn.battle.side(side).screens, Gen2Screens::SAFEGUARD);
}

void effect_chance(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    const bool substitute = target.has(Gen2Substatus::SUBSTITUTE);
    turn.failed_chance = false;
    // Under these rules a hit that takes all remaining HP brings no side effect, unless a
    // substitute is in the way.
    const bool falls =
        turn.habits().fallen_take_no_effects && !substitute && turn.damage >= target.hp;
    const bool decided_first =
        turn.habits().drops_are_decided_first && in_run(turn.effect(), STAT_DOWN_HIT_BASE);
    // For a stat drop this may make the draw early; the answer is kept on the turn for
    // change_stat.
    if (falls || (decided_first && drop_is_blocked(turn))) {
        turn.failed_chance = true;
        return;
    }
    // A chance of 77 succeeds for bytes 0 to 76, so 77 times in 256. A substitute fails it without
    // a draw.
    turn.failed_chance = substitute || turn.random().byte() >= turn.move->effect_chance;
}

void status_target(Gen2Turn& turn, int status) {
    if (turn.defender().is_fainted()) {
        return;
    }
    if (is_purpose(turn, status)) {
        inflict_as_purpose(turn, status);
    } else {
        inflict_as_side_effect(turn, status);
    }
}

void tri_status_chance(Gen2Turn& turn) {
    effect_chance(turn);
    constexpr int STATUSES[] = {Gen2Status::PARALYSIS, Gen2Status::FREEZE, Gen2Status::BURN};
    // Two bits give 0 to 3, and 0 is drawn again to leave three equal choices: 0x20 gives 2, which
    // picks FREEZE. The draw happens even if the chance has failed; status_target then drops the
    // result.
    const auto pick = draw_until([&] { return turn.random().byte() >> 4 & 3; },
                                 [](int drawn) { return drawn != 0; });
    status_target(turn, STATUSES[pick.value_or(1) - 1]);
}

void toxic_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    // Uses the rows for ordinary poison, so the same refusals and lines apply.
    if (target.is_fainted() || refuses(turn, Gen2Status::POISON)) {
        return;
    }
    animate_current_move(turn);
    target.status |= Gen2Status::POISON;
    // The mark is the plain poison bit; a counter that is not zero sets this kind apart.
    target.toxic_counter = 1;
    tell_infliction(turn, "toxic");
    use_status_berry(turn.battle, turn.target, turn.events);
}

void confuse_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    if (turn.failed_chance || target.is_fainted()) {
        return;
    }
    // Only a move made for confusion explains a refusal. As a side effect it stops silently, and
    // there the safeguard is checked here.
    if (turn.effect() == CONFUSE) {
        if (refuses(turn, CONFUSION)) {
            return;
        }
    } else if (has_safeguard(turn, turn.target) ||
               target.has(Gen2Substatus::SUBSTITUTE | Gen2Substatus::CONFUSED)) {
        return;
    }
    target.set(Gen2Substatus::CONFUSED);
    target.confusion_turns = Gen2Substatus::roll_confusion(turn.random());
    // These two effects skip the move's animation here and show only that of the confusion.
    if (turn.effect() != CONFUSE_HIT && turn.effect() != SWAGGER) {
        animate_current_move(turn);
    }
    play_fx_anim(turn, {.index = BattleAnim::CONFUSED, .on_opponent = true});
    turn.emit({.type = BattleEventType::CONFUSE_INFLICTED, .target = turn.target});
    use_confusion_berry(turn.battle, turn.target, turn.events);
}

void flinch_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    // Sleeping and frozen targets are left out, as they could not have acted anyway.
    const bool cannot = target.has(Gen2Substatus::SUBSTITUTE) || target.is_fainted() ||
                        Gen2Status::has(target.status, Gen2Status::SLEEP_MASK | Gen2Status::FREEZE);
    // A target that has already moved this turn has nothing left to lose, so no mark is set that
    // would reach into the next one.
    if (!turn.failed_chance && !cannot && !turn.battle.opponent_went_first(turn.side)) {
        flinch(target);
    }
}

void regalith(Gen2Turn& turn) {
    // The item is asked last because its check takes the random generator; a miss or a substitute
    // uses no number.
    if (!turn.missed && !turn.defender().has(Gen2Substatus::SUBSTITUTE) &&
        Gen2HeldItem::fires(turn.data(), turn.attacker().item, Gen2HeldItem::FLINCH,
                            turn.random())) {
        flinch(turn.defender());
    }
}

void check_safeguard(Gen2Turn& turn) {
    if (has_safeguard(turn, turn.target)) {
        // Sets the miss as well as ending the turn, so whatever still looks at the turn sees that
        // the move did not land.
        turn.missed = true;
        turn.emit({.type = BattleEventType::SAFEGUARD_PROTECTED, .target = turn.target});
        turn.end();
    }
}

} // namespace tavrel::EffectCommands
