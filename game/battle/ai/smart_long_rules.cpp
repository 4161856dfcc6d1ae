/*
 * Judges moves whose worth hangs on several conditions: a rule reads both battlers through a
 * SlotThought and answers by encouraging or discouraging the slot it was given, and a rule that
 * calls neither leaves that slot as it stood. RULES pairs effect numbers with rules, and
 * long_smart_rule hands out the matching one or null to the lookup in smart_rules.cpp, which asks
 * here only after its own table has no match. Draws are taken inside the conditions, so the branch
 * taken also decides how many are used up. Reordering a condition therefore shifts the draws that
 * follow it.
 */
#include "game/battle/ai/move_thoughts.h"
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/moves/move_effect.h"
#include "game/core/numbers.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"

// What a trainer thinks of a move by its effect, where that takes several steps. The numbers and
// the order of draws are the cartridges'.

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;
using Thoughts = MoveThoughts;
using T = SlotThought;

// A matchup below this counts as weak for the attacking move and one above it as strong. encore
// also treats zero, no effect at all, as a case of its own.
constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;

bool is_physical(const T& t, int type) {
    return t.all.battle.data.types().type_is_physical(type);
}

// One special type is enough, so a battler with one physical and one special type counts as
// special.
bool has_special_type(const T& t, const BattleMon& mon) {
    return std::ranges::any_of(mon.types(), [&](int type) { return !is_physical(t, type); });
}

// Rises and drops cancel out: +2 and -2 add up to 0, the same as an untouched battler.
int sum_of_stages(const BattleMon& mon) {
    int sum = 0;
    for (const int stage : mon.stages.values) {
        sum += stage;
    }
    return sum;
}

// With nothing to copy, only a faster user is put off, since it would act before the foe has shown
// a move. A slower one is left neutral.
void mirror_move(T& t) {
    const int copied = t.foe.last_counter_move;
    if (copied == 0) {
        t.discourage(t.all.is_faster() ? 10 : 0);
        return;
    }
    if (!is_useful_move(copied)) {
        return;
    }
    // Two separate draws, so a useful move can gain 2 in all. The second is taken only by a faster
    // user, as the speed test stands before it.
    t.encourage(t.roll() >= 128 ? 1 : 0);
    if (t.all.is_faster() && t.roll() >= 25) {
        t.encourage(1);
    }
}

// The tests run from cheap refusals to gains: nothing to copy, too little HP, a weak matchup. Only
// a copied move that passes them all can earn anything.
void mimic(T& t) {
    const int copied = t.foe.last_counter_move;
    if (copied == 0) {
        t.discourage(t.all.is_faster() ? 10 : 1);
        return;
    }
    if (!Thoughts::above_half(t.own)) {
        t.discourage(1);
        return;
    }
    const Move& move = t.all.move(copied);
    if (move.number == 0) {
        return;
    }
    const int matchup = t.all.matchup(move.type, t.foe);
    if (matchup < NEUTRAL) {
        t.discourage(1);
        return;
    }
    // A strong matchup and a useful move earn 1 each on draws of their own. A neutral move that is
    // not useful ends here unchanged and without a draw.
    if (matchup > NEUTRAL && t.roll() >= 128) {
        t.encourage(1);
    }
    if (is_useful_move(copied) && t.roll() >= 128) {
        t.encourage(1);
    }
}

// Above half HP the lost turn weighs against the move, at a quarter or less it may be worth it,
// and in between nothing changes and nothing is drawn.
void recharge_hit(T& t) {
    if (Thoughts::above_half(t.own)) {
        // The lower limit makes quenloe battles more reluctant: a draw of 60 discourages there but
        // not elsewhere. The second draw happens only if this one passes, for a total of 1 or 2.
        if (t.roll() >= (t.all.battle.quenloe ? 40 : 90)) {
            t.discourage(1);
            t.discourage(t.roll() >= 128 ? 1 : 0);
        }
    } else if (!Thoughts::above_quarter(t.own)) {
        t.encourage(t.roll() >= 128 ? 1 : 0);
    }
}

// Protecting again soon after is judged first and costs 1 for certain, then 2 more on a draw of 20
// or above, so 3 in most cases.
void protect(T& t) {
    const auto advise_against = [&] { t.discourage(t.roll() >= 20 ? 2 : 0); };
    if (t.own.protect_count != 0) {
        t.discourage(1);
        advise_against();
        return;
    }
    // Reasons to let a turn go by: the foe loses HP meanwhile, or a blocked turn spoils what it is
    // building up. Fury Cutter and Rollout count only from 3 onwards.
    const bool pays =
        t.foe.fury_cutter_count >= 3 || Thoughts::is_badly_poisoned(t.foe) ||
        t.foe.has(Gen2Substatus::CHARGING | Gen2Substatus::LEECH_SEED | Gen2Substatus::CURSE) ||
        (t.foe.has(Gen2Substatus::ROLLOUT) && t.foe.rollout_count >= 3);
    // LOCK_ON on the foe outranks every reason above, so the slot is advised against even when
    // protecting would pay.
    if (t.foe.has(Gen2Substatus::LOCK_ON) || !pays) {
        advise_against();
    } else {
        t.encourage(t.roll() >= 50 ? 1 : 0);
    }
}

// The first matching case decides. The gains are reserved for a user at a quarter of its HP or
// less, where Reversal is near its strongest; above that the move is discouraged outright.
void endure(T& t) {
    if (t.own.protect_count != 0 || Thoughts::is_unhurt(t.own)) {
        t.discourage(2);
    } else if (Thoughts::above_quarter(t.own)) {
        t.discourage(1);
    } else if (t.all.knows_effect(REVERSAL)) {
        t.encourage(t.roll() >= 50 ? 3 : 0);
    } else if (t.own.has(Gen2Substatus::LOCK_ON)) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    }
}

// Equal sums already count against copying, as nothing would be won. With own +1 against the foe's
// +2 the rule goes on, but only quenloe battles can then encourage; elsewhere neutral is the best
// outcome.
void psych_up(T& t) {
    const bool quenloe = t.all.battle.quenloe;
    if (sum_of_stages(t.own) >= sum_of_stages(t.foe)) {
        t.discourage(quenloe ? 2 : 1);
        return;
    }
    if (quenloe && t.foe.stages[Stat::ACCURACY] >= -1 && t.own.stages[Stat::EVASION] <= 0) {
        t.encourage(t.roll() >= 50 ? 1 : 0);
    }
}

// Rock, Ground and Steel take no harm from a sandstorm. A foe at half HP or less is discouraged
// too, since damage spread over turns has little left to work on.
void sandstorm(T& t) {
    const bool immune = t.foe.has_type(Gen2Layout::TYPE_ROCK) ||
                        t.foe.has_type(Gen2Layout::TYPE_GROUND) ||
                        t.foe.has_type(Gen2Layout::TYPE_STEEL);
    if (immune) {
        t.discourage(2);
    } else if (!Thoughts::above_half(t.foe)) {
        t.discourage(1);
    } else {
        t.encourage(t.roll() >= 128 ? 1 : 0);
    }
}

/// Weather for one type and against another.
void weather_move(T& t, int favoured, int hindered, std::span<const int> profiting_moves) {
    // Types are checked in their stored order and the first match settles it. For rain, a
    // Water/Fire foe costs 3, while a Fire/Water foe goes to the hindered case.
    for (const int type : t.foe.types()) {
        if (type == favoured) {
            t.discourage(3);
            return;
        }
        if (type == hindered) {
            // One battler being fresh is enough. When the foe is worn down or neither is fresh,
            // the rule still ends here with no change, and the user's own moves are not consulted.
            const bool early = t.own.turns_taken == 0 || t.foe.turns_taken == 0;
            t.encourage(Thoughts::above_half(t.foe) && early ? 2 : 0);
            return;
        }
    }
    // Reached only if neither foe type matters. Then both a listed move among the user's own and a
    // foe above half HP are needed; missing either costs 3.
    const bool profits = std::ranges::any_of(t.own.moves, [&](const MoveSlot& slot) {
        return std::ranges::find(profiting_moves, slot.move) != profiting_moves.end();
    });
    if (!profits || !Thoughts::above_half(t.foe)) {
        t.discourage(3);
    } else {
        t.encourage(t.roll() >= 128 ? 1 : 0);
    }
}

void rain_dance(T& t) {
    // These are move numbers, not effects, as they are compared with the numbers in the user's
    // slots.
    constexpr int PROFITING[] = {55, 56, 57, 61, 87, 127, 128, 145, 152, 190, 250};
    weather_move(t, Gen2Layout::TYPE_WATER, Gen2Layout::TYPE_FIRE, PROFITING);
}

void sunny_day(T& t) {
    constexpr int PROFITING[] = {7, 52, 53, 83, 126, 221, 234, 235};
    weather_move(t, Gen2Layout::TYPE_FIRE, Gen2Layout::TYPE_WATER, PROFITING);
}

// States that make it worth keeping the foe in battle. trap_target and mean_look both test the foe
// for them, so a change here affects both rules.
constexpr std::uint32_t HARD_TO_LEAVE = Gen2Substatus::ATTRACTED | Gen2Substatus::ROLLOUT |
                                        Gen2Substatus::IDENTIFIED | Gen2Substatus::NIGHTMARE;

// A foe that is already trapped is handled like one not worth trapping. When it does pay but the
// user is at a quarter or less, nothing changes and no draw is taken.
void trap_target(T& t) {
    const bool pays =
        t.foe.trapped_turns <= 0 &&
        (Thoughts::is_badly_poisoned(t.foe) || t.foe.has(HARD_TO_LEAVE) || t.foe.turns_taken == 0);
    if (!pays) {
        t.discourage(t.roll() >= 128 ? 1 : 0);
    } else if (Thoughts::above_quarter(t.own)) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    }
}

// The song counts down for its user too, so without a bench it is strongly discouraged. If the foe
// cannot run, the user can leave in time while the foe stays, which outranks the matchup score.
void perish_song(T& t) {
    if (!t.all.has_bench) {
        t.discourage(5);
    } else if (t.foe.has(Gen2Substatus::CANT_RUN)) {
        t.encourage(t.roll() >= 128 ? 1 : 0);
    } else if (t.all.matchup_score >= Gen2AISwitch::BASE_SCORE) {
        t.discourage(t.roll() >= 128 ? 1 : 0);
    }
}

/// Moves that often miss.
bool is_unsure(const Move& move) {
    // Number 0 is kept out so that a missing move does not pass for an inaccurate one.
    return move.number != 0 && move.accuracy < 180;
}

void lock_on(T& t) {
    if (t.foe.has(Gen2Substatus::LOCK_ON)) {
        // Once the lock is in place the gain goes to the inaccurate moves, and lock_on itself
        // drops by 10. This changes other slots than the one being judged. The loop relies on
        // move_at giving 0 after the last filled slot.
        for (int slot = 0; t.own.move_at(slot) != 0; ++slot) {
            t.all.encourage(slot, is_unsure(t.all.move_in(slot)) ? 2 : 0);
        }
        t.discourage(10);
        return;
    }
    if (!Thoughts::above_quarter(t.own) || (!Thoughts::above_half(t.own) && !t.all.is_faster())) {
        t.discourage(1);
        return;
    }
    const int evasion = t.foe.stages[Stat::EVASION], accuracy = t.own.stages[Stat::ACCURACY];
    // Evasion 3 qualifies alone. Accuracy -3 qualifies with evasion 0, but with evasion 1 it falls
    // through to the next test and stays neutral.
    if (evasion >= 3 || (evasion < 1 && accuracy < -2)) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
        return;
    }
    if (evasion >= 1 || accuracy < 0) {
        return;
    }
    // Here neither evasion nor accuracy gives a reason, so one inaccurate move with at least a
    // neutral matchup must justify the lock. Finding it keeps the slot neutral; finding none costs
    // 1.
    for (int slot = 0; t.own.move_at(slot) != 0; ++slot) {
        const Move& move = t.all.move_in(slot);
        if (is_unsure(move) && t.all.matchup(move.type, t.foe) >= NEUTRAL) {
            return;
        }
    }
    t.discourage(1);
}

// Without a last move to drain, a faster user is strongly put off, while a slower one may still
// see the foe move first and is discouraged only on a draw.
void spite(T& t) {
    constexpr int LITTLE_PP = 6, PLENTY_OF_PP = 15;
    const int last = t.foe.last_counter_move;
    if (last == 0) {
        if (t.all.is_faster()) {
            t.discourage(10);
        } else {
            t.discourage(t.roll() >= 128 ? 1 : 0);
        }
        return;
    }
    // A last move that is not among the foe's slots has no PP to look at, so the slot stays
    // unchanged.
    const auto slot = std::ranges::find(t.foe.moves, last, &MoveSlot::move);
    if (slot == t.foe.moves.end()) {
        return;
    }
    // Below 6 PP can gain 2, and 15 or more costs 1 without a draw. In between a draw decides: at
    // 10 PP, 50 costs 1 and 100 changes nothing.
    if (slot->pp < LITTLE_PP) {
        t.encourage(t.roll() >= 100 ? 2 : 0);
    } else if (slot->pp >= PLENTY_OF_PP || t.roll() < 100) {
        t.discourage(1);
    }
}

// Foresight sets evasion aside and lets Normal and Fighting moves hit Ghosts, hence the three
// reasons.
void foresight(T& t) {
    const bool pays = t.own.stages[Stat::ACCURACY] < -2 || t.foe.stages[Stat::EVASION] >= 3 ||
                      t.foe.has_type(Gen2Layout::TYPE_GHOST);
    if (pays) {
        t.encourage(t.roll() >= 100 ? 2 : 0);
    } else {
        t.discourage(t.roll() >= 20 ? 1 : 0);
    }
}

// The order matters: a user at half HP or less is discouraged by 1 even against a foe without a
// bench, where a healthier one would be discouraged by 10.
void mean_look(T& t) {
    if (!Thoughts::above_half(t.own)) {
        t.discourage(1);
    } else if (!t.all.foe_has_bench) {
        t.discourage(10);
    } else if (Thoughts::is_badly_poisoned(t.own) || t.foe.has(HARD_TO_LEAVE)) {
        t.encourage(t.roll() >= 50 ? 3 : 0); // its own poison, as the cartridge has it
    } else if (t.all.matchup_score <= Gen2AISwitch::BASE_SCORE) {
        t.discourage(1);
    }
}

void self_destruct(T& t) {
    // Fainting with the last creature while the foe has more gives the battle away. Only quenloe
    // battles look at this; in others HP alone decides, and a quarter or less leaves the move
    // neutral.
    const bool last_one = t.all.battle.quenloe && !t.all.has_bench && t.all.foe_has_bench;
    if (last_one || Thoughts::above_half(t.own)) {
        t.discourage(3);
    } else if (Thoughts::above_quarter(t.own) && t.roll() >= 20) {
        t.discourage(3);
    }
}

// The closing judgement for dodge, where the first match decides. The stage comparison comes
// before the foe's streaks, so with own evasion +1 against accuracy 0 even a running Rollout does
// not encourage it.
void weigh_dodging(T& t) {
    if (Thoughts::is_badly_poisoned(t.foe)) {
        t.encourage(t.roll() >= 80 ? 2 : 0);
    } else if (t.foe.has(Gen2Substatus::LEECH_SEED)) {
        t.encourage(t.roll() >= 128 ? 1 : 0);
    } else if (t.foe.stages[Stat::ACCURACY] < t.own.stages[Stat::EVASION]) {
        t.discourage(1);
    } else if (t.foe.fury_cutter_count > 0 || t.foe.has(Gen2Substatus::ROLLOUT)) {
        t.encourage(2);
    } else {
        t.discourage(1);
    }
}

/// Dodging by evasion or by the foe's accuracy: the HP of one battler decide how much it is worth.
void dodge(T& t, const BattleMon& judged, bool at_best) {
    // A badly poisoned foe earns the 2 without a draw, as the poison test stands first. Otherwise
    // draws from 178 up pass on to weigh_dodging.
    if (at_best) {
        if (Thoughts::is_badly_poisoned(t.foe) || t.roll() < 178) {
            t.encourage(2);
        } else {
            weigh_dodging(t);
        }
        return;
    }
    // The penalty and the closing judgement add up: 2 down here and 2 up for a badly poisoned foe
    // cancel out.
    if (!Thoughts::above_quarter(judged)) {
        t.discourage(2);
        weigh_dodging(t);
        return;
    }
    if (t.roll() < 10) {
        t.encourage(2);
        return;
    }
    // At half or less a draw may cost 2 before weighing. Above half a draw below 50 gains 2 and
    // ends the rule, so only the other draws are weighed.
    if (!Thoughts::above_half(judged)) {
        t.discourage(t.roll() < 128 ? 0 : 2);
    } else if (t.roll() < 50) {
        t.encourage(2);
        return;
    }
    weigh_dodging(t);
}

void evasion_up(T& t) {
    if (t.own.stages[Stat::EVASION] == Gen2Stats::MAX_STAGE) {
        t.discourage(10);
    } else {
        dodge(t, t.own, Thoughts::is_unhurt(t.own));
    }
}

// The foe's HP is judged, since lowered accuracy is lost when it faints. The best case also asks
// that the user be above half.
void accuracy_down(T& t) {
    dodge(t, t.foe, Thoughts::is_unhurt(t.foe) && Thoughts::above_half(t.own));
}

void razor_wind(T& t) {
    // Goes by effect rather than move number, over the moves the player has used so far.
    const bool foe_protects = std::ranges::any_of(t.all.battle.player_used_moves, [&](int move) {
        return t.all.move(move).effect == PROTECT;
    });
    // A move that needs two turns may not come off before the perish count runs out. This case
    // comes first, so it costs 1 even if the foe is known to protect itself.
    if (t.own.has(Gen2Substatus::PERISH) && t.own.perish_count < 3) {
        t.discourage(1);
    } else if (foe_protects) {
        t.discourage(6);
    } else if (t.own.has(Gen2Substatus::CONFUSED) || !Thoughts::above_half(t.own)) {
        t.discourage(t.roll() >= 200 ? 1 : 0);
    }
}

void rage(T& t) {
    if (!t.own.has(Gen2Substatus::RAGE)) {
        if (Thoughts::above_half(t.own)) {
            t.encourage(t.roll() < 50 ? 1 : 0);
        } else {
            t.discourage(1);
        }
        return;
    }
    t.encourage(t.roll() >= 128 ? 1 : 0);
    // Comes on top of the draw above: a rage_count of 1 adds 0, 2 adds 1, and 3 or more adds 2.
    // The clamp also keeps a count of 0 from turning into a penalty.
    t.encourage(std::clamp(t.own.rage_count - 1, 0, 2));
}

// For a faster user a useful last move ends the rule whatever is drawn. A slower user skips both
// tests and goes straight to the discouraging draw.
void disable(T& t) {
    if (t.all.is_faster()) {
        if (is_useful_move(t.foe.last_counter_move)) {
            t.encourage(t.roll() >= 100 ? 1 : 0);
            return;
        }
        if (t.move().power > 0) {
            return;
        }
    }
    t.discourage(t.roll() >= 20 ? 1 : 0);
}

// Serves counter and mirror_coat, which differ only in the class of damage they return. Moves
// without power do not count. With one or two fitting moves seen and another kind used last, the
// slot stays neutral; from three on the last move no longer matters.
void give_back(T& t, bool physical) {
    const auto counts = [&](int number) {
        const Move& move = t.all.move(number);
        return move.power > 0 && is_physical(t, move.type) == physical;
    };
    const auto fitting = std::ranges::count_if(t.all.battle.player_used_moves, counts);
    if (fitting == 0) {
        t.discourage(1);
    } else if (fitting > 2 || counts(t.foe.last_counter_move)) {
        t.encourage(t.roll() >= 100 ? 1 : 0);
    }
}

void counter(T& t) {
    give_back(t, true);
}

void mirror_coat(T& t) {
    give_back(t, false);
}

void encore(T& t) {
    constexpr int HARMLESS[] = {14,  18,  43,  46,  50,  54,  73,  74,  77,  81,
                                96,  97,  100, 103, 114, 116, 138, 139, 150, 159,
                                160, 162, 164, 167, 169, 170, 172, 177, 178, 181};
    if (!t.all.is_faster()) {
        t.discourage(3);
        return;
    }
    if (t.foe.last_move_used == 0) {
        t.discourage(10);
        return;
    }
    const Move& last = t.all.move(t.foe.last_move_used);
    // A move without power is set to neutral so that the HARMLESS list decides about it instead of
    // its type.
    const int matchup = last.power <= 0 ? NEUTRAL : t.all.matchup(last.type, t.own);
    // A resisted move leaves the slot unchanged. No effect at all, 0, passes both tests and
    // reaches the encouraging draw, as does a listed move with a neutral or strong matchup.
    if (matchup > 0 && matchup < NEUTRAL) {
        return;
    }
    if (matchup >= NEUTRAL && !is_one_of(t.foe.last_counter_move, HARMLESS)) {
        t.discourage(3);
        return;
    }
    t.encourage(t.roll() >= 70 ? 2 : 0);
}

// With party_status at 0 only the user's own ailment saves the move from the 10. Otherwise the
// gains add up: a sleeping user gets 1 and, on a draw, 2 more.
void heal_bell(T& t) {
    const bool afflicted = Gen2Status::is_afflicted(t.own.status);
    if (t.all.party_status == 0) {
        t.discourage(afflicted ? 0 : 10);
        return;
    }
    t.encourage(afflicted ? 1 : 0);
    if (Gen2Status::has(t.own.status, Gen2Status::FREEZE | Gen2Status::SLEEP_MASK)) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    }
}

// The Ghost form costs its user half its HP, hence the weight of HP and bench. An existing curse
// is tested first, so a repeat costs 10 at any HP.
void ghost_curse(T& t) {
    if (t.foe.has(Gen2Substatus::CURSE)) {
        t.discourage(10);
    } else if (!t.all.has_bench && t.all.foe_has_bench) {
        t.discourage(4);
    } else if (t.all.has_bench && !t.all.foe_has_bench) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    } else if (!Thoughts::above_quarter(t.own)) {
        t.discourage(4);
    } else if (!Thoughts::above_half(t.own)) {
        t.discourage(2);
    } else if (Thoughts::is_unhurt(t.own) && t.foe.turns_taken == 0) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    }
}

// HP is tested before an existing curse: a user between a quarter and half against a cursed foe
// loses 1 here but 10 in ghost_curse.
void early_ghost_curse(T& t) {
    if (!Thoughts::above_quarter(t.own)) {
        t.discourage(10);
    } else if (!Thoughts::above_half(t.own)) {
        t.discourage(1);
    } else if (t.foe.has(Gen2Substatus::CURSE)) {
        t.discourage(10);
    } else if (t.foe.turns_taken == 0) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    }
}

// Only a Ghost uses the HP-costing form; for others the move raises Attack and Defense. Stages 2
// and 3 are neutral, and the Defense gained is worth most against a foe without special types.
void curse(T& t) {
    const int stage = t.own.stages[Stat::ATTACK];
    if (t.own.has_type(Gen2Layout::TYPE_GHOST)) {
        t.all.battle.quenloe ? ghost_curse(t) : early_ghost_curse(t);
    } else if (!Thoughts::above_half(t.own) || stage >= 4) {
        t.discourage(1);
    } else if (stage < 2) {
        if (t.foe.types()[0] == Gen2Layout::TYPE_GHOST) {
            t.discourage(2);
        } else if (!has_special_type(t, t.foe)) {
            t.encourage(t.roll() >= 50 ? 2 : 0);
        }
    }
}

struct RuleRow {
    int effect;
    SmartRule rule;
};
// The lookup takes the first row that fits, so a second row for the same effect would never be
// reached.
constexpr RuleRow RULES[] = {
    {MIRROR_MOVE, mirror_move},
    {MIMIC, mimic},
    {RECHARGE_HIT, recharge_hit},
    {PROTECT, protect},
    {ENDURE, endure},
    {PSYCH_UP, psych_up},
    {SANDSTORM, sandstorm},
    {RAIN_DANCE, rain_dance},
    {SUNNY_DAY, sunny_day},
    {TRAP_TARGET, trap_target},
    {PERISH_SONG, perish_song},
    {LOCK_ON, lock_on},
    {SPITE, spite},
    {FORESIGHT, foresight},
    {MEAN_LOOK, mean_look},
    {SELFDESTRUCT, self_destruct},
    {EVASION_UP, evasion_up},
    {ACCURACY_DOWN, accuracy_down},
    {RAZOR_WIND, razor_wind},
    {UNUSED_2B, razor_wind},
    {RAGE, rage},
    {DISABLE, disable},
    {COUNTER, counter},
    {MIRROR_COAT, mirror_coat},
    {ENCORE, encore},
    {HEAL_BELL, heal_bell},
    {CURSE, curse},
};

} // namespace

// Null means that this table has no rule for the effect, and the caller must check for it before
// calling.
SmartRule long_smart_rule(int effect) {
    const auto* row = std::ranges::find(RULES, effect, &RuleRow::effect);
    return row == std::end(RULES) ? nullptr : row->rule;
}

} // namespace tavrel
