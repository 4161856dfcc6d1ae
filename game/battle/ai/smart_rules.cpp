/*
 * Runs the rules over a trainer's moves: apply_smart_layer takes each usable slot, finds a rule by
 * the move's effect and lets it adjust that slot's standing. rule_for tries the table here first
 * and then long_smart_rule; if both have nothing, the slot stays as it was. Rules return no
 * verdict but work through a SlotThought tied to the shared MoveThoughts. Conditions are evaluated
 * left to right and a draw is usually the last of them, so a failed condition uses up none.
 */
#include "game/battle/ai/move_thoughts.h"
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/moves/move_effect.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"

// What a trainer thinks of a move by its effect: the rules that fit into a few lines. The numbers
// and the order of draws are the cartridges'.

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;
using Thoughts = MoveThoughts;
using T = SlotThought;

constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;

void sleep(T& t) {
    if (t.roll() >= 128) {
        t.encourage(2);
    }
}

// Both effects wear the foe down turn by turn, which pays less once half its HP is gone.
void unless_foe_above_half(T& t) { // TOXIC, LEECH_SEED
    t.discourage(Thoughts::above_half(t.foe) ? 0 : 1);
}

// A user low on HP only escapes the penalty; the rule itself never encourages.
void last_resort(T& t) { // SKULL_BASH, REVERSAL, DESTINY_BOND
    t.discourage(Thoughts::above_quarter(t.own) ? 1 : 0);
}

// A score exactly at the base already counts as good enough to stay in.
void if_badly_matched(T& t) { // FORCE_SWITCH, BATON_PASS
    t.discourage(t.all.matchup_score >= Gen2AISwitch::BASE_SCORE ? 1 : 0);
}

// Three times the 10 that other rules use at their harshest, with no draw to soften it.
void thief(T& t) {
    t.discourage(30);
}

void dream_eater(T& t) {
    if (t.roll() >= 25) {
        t.encourage(3);
    }
}

// An unhurt user is left neutral without a draw.
void bide(T& t) {
    if (!Thoughts::is_unhurt(t.own) && t.roll() >= 25) {
        t.discourage(1);
    }
}

void screens(T& t) {
    if (!Thoughts::is_unhurt(t.own) && t.roll() >= 20) {
        t.discourage(1);
    }
}

// Super Fang takes half of the HP that is left, so it does little to a foe already low.
void super_fang(T& t) {
    t.discourage(Thoughts::above_quarter(t.foe) ? 0 : 1);
}

void substitute(T& t) {
    t.discourage(Thoughts::above_half(t.own) ? 0 : 10);
}

bool is_frozen(const BattleMon& mon) {
    return Gen2Status::has(mon.status, Gen2Status::FREEZE);
}

// Goes by the user's own freeze, not the foe's.
void defrost_opponent(T& t) {
    t.encourage(is_frozen(t.own) ? 3 : 0);
}

void nightmare(T& t) {
    if (t.roll() >= 128) {
        t.encourage(1);
    }
}

void flame_wheel(T& t) {
    t.encourage(is_frozen(t.own) ? 5 : 0);
}

void safeguard(T& t) {
    if (!Thoughts::above_half(t.foe) && t.roll() >= 50) {
        t.discourage(1);
    }
}

void future_sight(T& t) {
    t.encourage(t.all.is_faster() && t.foe.is_hidden() ? 2 : 0);
}

void stomp(T& t) {
    if (t.foe.minimized && t.roll() >= 50) {
        t.encourage(1);
    }
}

// A faster user is out of reach before the hidden foe comes back to strike.
void fly_or_dig(T& t) {
    t.encourage(t.foe.is_hidden() && t.all.is_faster() ? 3 : 0);
}

// The negative amount makes this a penalty of 3. Snore shares the rule because it too works only
// while its user sleeps.
void sleep_talk(T& t) { // useless on the turn in which it wakes
    t.encourage(Gen2Status::sleep_turns(t.own.status) == 1 ? -3 : 3);
}

void conversion_2(T& t) {
    if (t.foe.last_move_used != 0 && t.roll() >= 25) {
        t.discourage(1);
    }
}

// Other weather, or none, changes nothing and takes no draw.
void helioray(T& t) {
    if (t.all.battle.weather == Weather::SUN) {
        t.encourage(t.roll() >= 50 ? 2 : 0);
    } else if (t.all.battle.weather == Weather::RAIN) {
        t.discourage(t.roll() >= 25 ? 2 : 0);
    }
}

void thunder(T& t) {
    if (t.all.battle.weather == Weather::SUN && t.roll() >= 25) {
        t.discourage(1);
    }
}

// Between a quarter and half HP the move is neither encouraged nor discouraged.
void heal(T& t) {
    if (!Thoughts::above_quarter(t.own)) {
        t.encourage(t.roll() >= 25 ? 2 : 0);
    } else if (Thoughts::above_half(t.own)) {
        t.discourage(1);
    }
}

// Pain Split evens out the HP of both, so it pays when the foe has much more. Against 100 HP, an
// own 60 is discouraged (120 > 100), while 50 is not.
void pain_split(T& t) {
    t.discourage(t.own.hp * 2 > t.foe.hp ? 1 : 0);
}

void pursuit(T& t) {
    if (!Thoughts::above_quarter(t.foe)) {
        t.encourage(t.roll() >= 128 ? 2 : 0);
    } else {
        t.discourage(t.roll() >= 50 ? 1 : 0);
    }
}

void always_hit(T& t) {
    const bool hard_to_hit = t.own.stages[Stat::ACCURACY] < -2 || t.foe.stages[Stat::EVASION] >= 3;
    if (hard_to_hit && t.roll() >= 50) {
        t.encourage(2);
    }
}

// Such moves fail against a higher level. At equal level or above, only the foe's HP counts.
void ohko(T& t) {
    if (t.own.level < t.foe.level) {
        t.discourage(10);
    } else {
        t.discourage(Thoughts::above_half(t.foe) ? 0 : 1);
    }
}

void speed_down_hit(T& t) {
    // The move number is checked because the rule is found by effect, which more than one move can
    // have. The draw comes last and is taken only if all else holds.
    if (t.move().number == ICY_WIND_MOVE && Thoughts::above_quarter(t.own) &&
        t.foe.turns_taken == 0 && !t.all.is_faster() && t.roll() >= 30) {
        t.encourage(2);
    }
}

void attract(T& t) { // SWAGGER too
    if (t.foe.turns_taken != 0) {
        t.discourage(t.roll() >= 50 ? 1 : 0);
    } else {
        t.encourage(t.roll() < 200 ? 1 : 0);
    }
}

void rapid_spin(T& t) {
    // ENEMY is the trainer's side, so these are the Spikes lying under its own creatures.
    const bool caught =
        t.own.trapped_turns > 0 || t.own.has(Gen2Substatus::LEECH_SEED) ||
        Gen2Screens::has(t.all.battle.side(Side::ENEMY).screens, Gen2Screens::SPIKES);
    if (caught && t.roll() >= 50) {
        t.encourage(2);
    }
}

// Type and power come from the DVs, not from the move's entry. Power 49 is discouraged even with a
// strong matchup; a neutral one is left alone at 69 and encouraged at 70.
void hidden_power(T& t) {
    const auto [type, power] = Gen2Damage::hidden_power(t.own.dvs);
    const int matchup = t.all.matchup(type, t.foe);
    if (matchup < NEUTRAL || power < 50) {
        t.discourage(1);
    } else {
        t.encourage(matchup > NEUTRAL || power >= 70 ? 1 : 0);
    }
}

/// Moves that reach whoever hides, after the foe has used the move that hides it.
void reach_hidden(T& t, int hiding_move, std::uint32_t hidden) {
    if (t.foe.last_counter_move != hiding_move) {
        return;
    }
    // Only a faster user strikes while the foe is still hidden; a slower one finds it back
    // already.
    if (t.foe.has(hidden)) {
        // The foe is in the open but may hide again, and being faster it would do so before this
        // move lands, hence the chance of a gain.
        t.encourage(t.all.is_faster() ? 2 : 0);
    } else if (!t.all.is_faster() && t.roll() >= 128) {
        t.encourage(1);
    }
}

void reach_ground(T& t) {
    reach_hidden(t, DIG_MOVE, Gen2Substatus::UNDERGROUND);
}

void reach_air(T& t) {
    reach_hidden(t, FLY_MOVE, Gen2Substatus::FLYING);
}

// A faster user needs no priority, so nothing is judged.
void priority_hit(T& t) {
    if (t.all.is_faster()) {
        return;
    }
    if (t.foe.is_hidden()) {
        // The estimate must exceed the foe's HP: against 30 HP, an estimate of 30 gains nothing
        // and 31 gains 3.
        t.discourage(10);
    } else if (t.all.estimated_damage(t.move(), false) > t.foe.hp) {
        t.encourage(3);
    }
}

// The penalties add up: a foe at a quarter or less costs 1 for certain and another 1 on the draw.
void confuse(T& t) {
    if (!Thoughts::above_half(t.foe)) {
        t.discourage(t.roll() >= 25 ? 1 : 0);
        t.discourage(Thoughts::above_quarter(t.foe) ? 0 : 1);
    }
}

// Paralysis cuts Speed, so the gain is kept for a slower user with enough HP left to profit from
// it.
void paralyze(T& t) {
    if (!Thoughts::above_quarter(t.foe)) {
        t.discourage(t.roll() >= 128 ? 1 : 0);
    } else if (!t.all.is_faster() && Thoughts::above_quarter(t.own)) {
        t.encourage(t.roll() >= 50 ? 2 : 0);
    }
}

// One stage is enough: an own stage of -3 or a foe's of +3 makes the reset wanted, while -2 and +2
// do not.
void reset_stats(T& t) {
    const auto& own = t.own.stages.values;
    const auto& foe = t.foe.stages.values;
    const bool wanted = std::ranges::any_of(own, [](int stage) { return stage < -2; }) ||
                        std::ranges::any_of(foe, [](int stage) { return stage > 2; });
    if (!wanted) {
        t.discourage(1);
    } else if (t.roll() >= 40) {
        t.encourage(1);
    }
}

// Belly Drum pays with half the maximum HP, so it costs 6 at half or less, where it would fail or
// leave next to nothing.
void belly_drum(T& t) {
    if (t.own.stages[Stat::ATTACK] >= 3) {
        t.discourage(5);
    } else if (!Thoughts::is_unhurt(t.own)) {
        t.discourage(Thoughts::above_half(t.own) ? 1 : 6);
    }
}

// A strong matchup gains only when the user is hurt, as the drained HP would otherwise be wasted.
void leech_hit(T& t) {
    const int matchup = t.all.matchup(t.move().type, t.foe);
    if (matchup < NEUTRAL) {
        t.discourage(t.roll() >= 100 ? 1 : 0);
    } else if (matchup > NEUTRAL && !Thoughts::is_unhurt(t.own)) {
        t.encourage(t.roll() >= 50 ? 1 : 0);
    }
}

// Stages 2 and 3 are neutral for a user above half HP. Below that a gain also needs a foe with at
// least one special type.
void sp_defense_up_2(T& t) {
    const int stage = t.own.stages[Stat::SP_DEFENSE];
    if (!Thoughts::above_half(t.own) || stage >= 4) {
        t.discourage(1);
        return;
    }
    const bool special = std::ranges::any_of(
        t.foe.types(), [&](int type) { return !t.all.battle.data.types().type_is_physical(type); });
    if (stage < 2 && special && t.roll() >= 50) {
        t.encourage(2);
    }
}

// Rollout builds up over turns and a miss or a lost turn breaks it, so whatever could interrupt it
// counts as a risk.
void rollout(T& t) {
    const bool risky = t.own.has(Gen2Substatus::ATTRACTED | Gen2Substatus::CONFUSED) ||
                       Gen2Status::has(t.own.status, Gen2Status::PARALYSIS) ||
                       !Thoughts::above_quarter(t.own) || t.own.stages[Stat::ACCURACY] < 0 ||
                       t.foe.stages[Stat::EVASION] >= 1;
    if (risky) {
        t.discourage(t.roll() >= 50 ? 1 : 0);
    } else {
        t.encourage(t.roll() < 200 ? 2 : 0);
    }
}

// The streak bonus comes first and the rollout verdict is added to it: a count of 2 gives 3, then
// ends at 5, 3 or 2. The clamp keeps longer streaks on the last entry.
void fury_cutter(T& t) {
    constexpr int REWARDS[] = {0, 1, 3, 6};
    t.encourage(REWARDS[std::clamp(t.own.fury_cutter_count, 0, 3)]);
    rollout(t);
}

struct RuleRow {
    int effect;
    SmartRule rule;
};
// Searched before the long table, so a row added here hides a row for the same effect there.
constexpr RuleRow RULES[] = {
    {SLEEP, sleep},
    {TOXIC, unless_foe_above_half},
    {LEECH_SEED, unless_foe_above_half},
    {SKULL_BASH, last_resort},
    {REVERSAL, last_resort},
    {DESTINY_BOND, last_resort},
    {FORCE_SWITCH, if_badly_matched},
    {BATON_PASS, if_badly_matched},
    {THIEF, thief},
    {DREAM_EATER, dream_eater},
    {BIDE, bide},
    {LIGHT_SCREEN, screens},
    {REFLECT, screens},
    {SUPER_FANG, super_fang},
    {SUBSTITUTE, substitute},
    {DEFROST_OPPONENT, defrost_opponent},
    {NIGHTMARE, nightmare},
    {FLAME_WHEEL, flame_wheel},
    {SAFEGUARD, safeguard},
    {FUTURE_SIGHT, future_sight},
    {STOMP, stomp},
    {FLY_OR_DIG, fly_or_dig},
    {SLEEP_TALK, sleep_talk},
    {SNORE, sleep_talk},
    {CONVERSION_2, conversion_2},
    {HELIORAY, helioray},
    {THUNDER, thunder},
    {HEAL, heal},
    {MORNING_SUN, heal},
    {SYNTHESIS, heal},
    {MOONLIGHT, heal},
    {PAIN_SPLIT, pain_split},
    {PURSUIT, pursuit},
    {ALWAYS_HIT, always_hit},
    {OHKO, ohko},
    {SPEED_DOWN_HIT, speed_down_hit},
    {SWAGGER, attract},
    {ATTRACT, attract},
    {RAPID_SPIN, rapid_spin},
    {HIDDEN_POWER, hidden_power},
    {MAGNITUDE, reach_ground},
    {EARTHQUAKE, reach_ground},
    {TWISTER, reach_air},
    {GUST, reach_air},
    {PRIORITY_HIT, priority_hit},
    {CONFUSE, confuse},
    {PARALYZE, paralyze},
    {HAZE, reset_stats},
    {BELLY_DRUM, belly_drum},
    {LEECH_HIT, leech_hit},
    {SP_DEF_UP_2, sp_defense_up_2},
    {ROLLOUT, rollout},
    {FURY_CUTTER, fury_cutter},
};

SmartRule rule_for(int effect) {
    const auto* row = std::ranges::find(RULES, effect, &RuleRow::effect);
    return row != std::end(RULES) ? row->rule : long_smart_rule(effect);
}

} // namespace

// Takes a move number, not an effect. The long rules for Mirror Move, Mimic and Disable use it
// too, so a change to the list alters all three.
bool is_useful_move(int number) {
    constexpr int USEFUL[] = {38, 47, 53, 56, 57, 58,  59,  63,  79, 85,
                              87, 89, 92, 94, 95, 105, 126, 135, 162};
    return std::ranges::find(USEFUL, number) != std::end(USEFUL);
}

void apply_smart_layer(MoveThoughts& thoughts) {
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        if (!thoughts.can_use(slot)) {
            continue;
        }
        // The rule works directly on the shared thoughts. lock_on may also alter slots already
        // passed or still to come, so the slots are not independent of each other.
        if (const SmartRule rule = rule_for(thoughts.move_in(slot).effect)) {
            SlotThought thought(thoughts, slot);
            rule(thought);
        }
    }
}

} // namespace tavrel
