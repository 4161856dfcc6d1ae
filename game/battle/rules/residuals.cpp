/*
 * Wears battlers down outside of moves and lowers the counts that end effects. hurt_after_action
 * wounds the one side that has just acted, while the tick functions each go through both sides,
 * the player first. All of them change the battle at once and append events in the order in which
 * they are to be shown, so moving a push moves what the player sees. A faint is noted only after
 * the events of the wound that caused it.
 */
#include "game/battle/rules/residuals.h"

#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/fainting.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/moves.h"
#include "game/growth/status.h"

namespace tavrel {

namespace {

using Gen2Substatus::half_damage;
using Gen2Substatus::quarter_damage;

constexpr int FAINT_DELAY_FRAMES = 20;

bool is_hurting(const BattleMon& mon) {
    return Gen2Status::has(mon.status, Gen2Status::BURN | Gen2Status::POISON);
}

// Does not ask whether the battler lay there before. Callers have to pass over the fainted ahead
// of the wound, or note_faint runs a second time for the same fall.
void report_faint(Battle& battle, Side side, BattleEvents& events) {
    if (battle.mon(side).is_fainted()) {
        note_faint(battle, side, events);
    }
}

BattleEvent hurt_by_status(Side side, const BattleMon& mon, int taken) {
    return {.type = BattleEventType::HURT_BY_STATUS,
            .side = side,
            .name = std::string(Gen2Status::name_of(mon.status)),
            .amount = taken,
            .status = mon.status};
}

/// Bad poison grows each time it is reckoned.
int toxic_damage(BattleMon& mon) {
    // The old count goes into the formula and the raised one waits for the next call: with 1
    // stored, 1 is used and 2 remains.
    return Gen2Status::toxic_damage(mon.max_hp(), mon.toxic_counter++);
}

// Without bad poison the share is a shift of the maximum HP, at least 1, so that a tiny maximum
// still loses something. With it, each call raises the count, whatever wound asks: poison reckoned
// with 1 makes the seed of the same turn reckon with 2, and the next turn starts at 3.
int growing_damage(BattleMon& mon) {
    return mon.toxic_counter > 0 ? toxic_damage(mon)
                                 : std::max(mon.max_hp() >> Gen1Layout::RESIDUAL_SHIFT, 1);
}

/// The seed has moved so much from one bar to the other.
void tell_sapped(const Battle& battle, Side side, int taken, int healed, BattleEvents& events) {
    const Side foe = opponent_of(side);
    events.push_back(battle.hp_bar(side));
    events.push_back(battle.hp_bar(foe));
    events.push_back({.type = BattleEventType::LEECH_SEED_SAPPED,
                      .side = side,
                      .amount = taken,
                      .to = foe,
                      .to_amount = healed});
}

// Status and seed draw on one counter here, so their order decides the amounts. The faint is
// reported once, after both: a seed still saps when poison has just taken the last HP.
void hurt_by_growing_wounds(Battle& battle, Side side, BattleEvents& events) {
    const Side foe = opponent_of(side);
    BattleMon& mon = battle.mon(side);
    if (is_hurting(mon)) {
        const int taken = mon.take_damage(growing_damage(mon));
        events.push_back(hurt_by_status(side, mon, taken));
        events.push_back(status_animation(battle, side, Gen1Layout::ANIM_ID_BURN_PSN));
        events.push_back(battle.hp_bar(side));
    }
    if (mon.has(Gen2Substatus::LEECH_SEED)) {
        events.push_back(status_animation(battle, foe, Gen2MoveEffect::ABSORB_MOVE));
        const int amount = growing_damage(mon);
        const int taken = mon.take_damage(amount);
        // Asks for the amount that was reckoned, even when take_damage could take less.
        // hurt_by_leech_seed heals by what was taken instead.
        const int healed = battle.mon(foe).heal(amount);
        tell_sapped(battle, side, taken, healed, events);
    }
    report_faint(battle, side, events);
}

// Where each wound has a measure of its own, there are four, in their order.

void hurt_by_burn_or_poison(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    if (!is_hurting(mon)) {
        return;
    }
    // A running toxic counter takes the place of the fixed share; the two are not added.
    const int taken = mon.take_damage(
        mon.toxic_counter > 0 ? toxic_damage(mon) : Gen2Status::residual_damage(mon.max_hp()));
    events.push_back(hurt_by_status(side, mon, taken));
    // A hidden battler loses HP and gets its events all the same; only the animation is left out.
    if (!mon.is_hidden()) {
        // is_hurting has let through nothing but burn and poison, so whatever is not a burn is
        // poison.
        const bool burned = Gen2Status::has(mon.status, Gen2Status::BURN);
        events.push_back(
            status_animation(battle, side, burned ? BattleAnim::BURN : BattleAnim::POISON));
    }
    events.push_back(battle.hp_bar(side));
    report_faint(battle, side, events);
}

void hurt_by_leech_seed(Battle& battle, Side side, BattleEvents& events) {
    const Side foe = opponent_of(side);
    BattleMon& mon = battle.mon(side);
    if (!mon.has(Gen2Substatus::LEECH_SEED)) {
        return;
    }
    // The animation involves both battlers, so either one being hidden drops it.
    if (!mon.is_hidden() && !battle.mon(foe).is_hidden()) {
        events.push_back(status_animation(battle, foe, BattleAnim::SAP));
    }
    const int taken = mon.take_damage(Gen2Substatus::leech_seed_damage(mon.max_hp()));
    const int healed = battle.mon(foe).is_fainted() ? 0 : battle.mon(foe).heal(taken);
    tell_sapped(battle, side, taken, healed, events);
    report_faint(battle, side, events);
}

// Nightmare and curse differ only in the substatus that is asked for and the event that tells of
// it. The HP bar goes ahead of the message here, whereas burn and poison give the message first.
void hurt_by_quarter(Battle& battle, Side side, BattleEvents& events, std::uint32_t cause,
                     BattleEventType type) {
    BattleMon& mon = battle.mon(side);
    if (!mon.has(cause)) {
        return;
    }
    if (!mon.is_hidden()) {
        events.push_back(status_animation(battle, side, BattleAnim::IN_NIGHTMARE));
    }
    const int taken = mon.take_damage(quarter_damage(mon.max_hp()));
    events.push_back(battle.hp_bar(side));
    events.push_back({.type = type, .side = side, .amount = taken});
    report_faint(battle, side, events);
}

// Exists to have the same signature as the other wounds: the list in hurt_after_action can hold
// only functions of one type.
void hurt_by_nightmare(Battle& battle, Side side, BattleEvents& events) {
    hurt_by_quarter(battle, side, events, Gen2Substatus::NIGHTMARE,
                    BattleEventType::HURT_BY_NIGHTMARE);
}

void hurt_by_curse(Battle& battle, Side side, BattleEvents& events) {
    hurt_by_quarter(battle, side, events, Gen2Substatus::CURSE, BattleEventType::HURT_BY_CURSE);
}

// Searches from the end, so that the latest faint of this side is found. base() of a reverse
// iterator points one past its element, hence the step back: wound, FAINTED becomes wound, DELAY,
// FAINTED. Without such an event nothing is inserted.
void pause_before_faint(Side side, BattleEvents& events) {
    const auto fainted = std::find_if(events.rbegin(), events.rend(), [side](const auto& event) {
        return event.type == BattleEventType::FAINTED && event.side == side;
    });
    if (fainted != events.rend()) {
        events.insert(std::prev(fainted.base()),
                      {.type = BattleEventType::DELAY, .frames = FAINT_DELAY_FRAMES});
    }
}

} // namespace

// The side is the one whose turn the animation plays as, not always the one who is hurt. Seeds,
// sandstorm and traps pass the opponent of the hurt battler; burn, poison and nightmare pass the
// hurt battler itself.
BattleEvent status_animation(const Battle& battle, Side side, int index) {
    return {.type = BattleEventType::ANIMATION,
            .index = index,
            .param = battle.battle_anim_param,
            .enemy_turn = side == Side::ENEMY,
            .off_field = battle.off_field()};
}

// Does nothing once either battler is down, so a knockout spares the one who dealt it his own
// wounds for this action.
void hurt_after_action(Battle& battle, Side side, BattleEvents& events) {
    if (battle.player().is_fainted() || battle.enemy().is_fainted()) {
        return;
    }
    if (battle.habits.wounds_grow_with_poison) {
        hurt_by_growing_wounds(battle, side, events);
        return;
    }
    // The order counts, because the first wound that fells the battler ends the list: one that
    // falls to its burn is no longer sapped, and its foe gains nothing.
    for (const auto hurt :
         {hurt_by_burn_or_poison, hurt_by_leech_seed, hurt_by_nightmare, hurt_by_curse}) {
        hurt(battle, side, events);
        if (battle.mon(side).is_fainted()) {
            pause_before_faint(side, events);
            return;
        }
    }
}

void tick_weather(Battle& battle, BattleEvents& events) {
    const Weather weather = battle.weather;
    if (weather == Weather::NONE) {
        return;
    }
    // Counts down before anything else, so the last turn brings no damage: 2 becomes 1 and a
    // sandstorm strikes, 1 becomes 0 and it only ends.
    if (--battle.weather_turns <= 0) {
        battle.weather = Weather::NONE;
        battle.weather_turns = 0;
        // Uses the copy taken at the start, since battle.weather is NONE by now and the event has
        // to name what ended.
        events.push_back(
            battle.stamped({.type = BattleEventType::WEATHER_ENDED, .weather = weather}));
        return;
    }
    events.push_back(
        battle.stamped({.type = BattleEventType::WEATHER_CONTINUES, .weather = weather}));
    if (weather != Weather::SANDSTORM) {
        return;
    }
    for (const Side side : SIDES) {
        BattleMon& mon = battle.mon(side);
        if (mon.is_fainted() || !Gen2Weather::hits_in_sandstorm(mon.types(), mon.substatus)) {
            continue;
        }
        events.push_back(status_animation(battle, opponent_of(side), BattleAnim::IN_SANDSTORM));
        const int taken = mon.take_damage(Gen2Weather::sandstorm_damage(mon.max_hp()));
        events.push_back(battle.hp_bar(side));
        events.push_back(
            {.type = BattleEventType::HURT_BY_SANDSTORM, .side = side, .amount = taken});
        report_faint(battle, side, events);
    }
}

void tick_traps(Battle& battle, BattleEvents& events) {
    for (const Side side : SIDES) {
        BattleMon& mon = battle.mon(side);
        // Under this habit no turn is counted and no HP is lost here. The move is merely forgotten
        // once the count has run out.
        if (battle.habits.binding_holds_the_foe) {
            if (mon.trapped_turns <= 0) {
                mon.trapping_move = 0;
            }
            continue;
        }
        // Asked anew for each side: if the player falls to a trap in this pass, the enemy's trap
        // rests. A rest, also behind a substitute, leaves the count as it is, so the trap lasts
        // longer.
        const bool somebody_fell = mon.is_fainted() || battle.mon(opponent_of(side)).is_fainted();
        if (somebody_fell || mon.trapped_turns <= 0 || mon.has(Gen2Substatus::SUBSTITUTE)) {
            continue;
        }
        const int move = mon.trapping_move;
        // The turn of release does not hurt. A count of 4 hurts three times and lets go on the
        // fourth tick.
        if (--mon.trapped_turns <= 0) {
            mon.trapping_move = 0;
            events.push_back(
                {.type = BattleEventType::RELEASED_FROM_TRAP, .side = side, .move = move});
            continue;
        }
        if (!mon.is_hidden()) {
            events.push_back(status_animation(battle, opponent_of(side), move));
        }
        const int taken = mon.take_damage(Gen2Substatus::trap_damage(mon.max_hp()));
        events.push_back(battle.hp_bar(side));
        events.push_back(
            {.type = BattleEventType::HURT_BY_TRAP, .side = side, .move = move, .amount = taken});
        report_faint(battle, side, events);
    }
}

void tick_perish_song(Battle& battle, BattleEvents& events) {
    for (const Side side : SIDES) {
        BattleMon& mon = battle.mon(side);
        if (mon.is_fainted() || !mon.has(Gen2Substatus::PERISH)) {
            continue;
        }
        // The event carries the lowered count, so 1 is told as 0 and the battler falls in the same
        // pass. Only its own faint is asked about, so both sides may fall together.
        --mon.perish_count;
        events.push_back(
            {.type = BattleEventType::PERISH_COUNT, .side = side, .count = mon.perish_count});
        if (mon.perish_count <= 0) {
            mon.clear(Gen2Substatus::PERISH);
            // Sets the HP directly instead of going through take_damage, so note_faint has to be
            // called by hand.
            mon.hp = 0;
            note_faint(battle, side, events);
        }
    }
}

void tick_encores(Battle& battle, BattleEvents& events) {
    for (const Side side : SIDES) {
        BattleMon& mon = battle.mon(side);
        if (mon.is_fainted() || mon.encored_slot < 0) {
            continue;
        }
        --mon.encore_turns;
        // An encore also ends early when its move has no PP left. Slot, count and substatus have
        // to go together, because effective_slot looks only at the slot, where -1 means free
        // choice.
        if (mon.encore_turns <= 0 || mon.pp_left(mon.encored_slot) <= 0) {
            mon.encored_slot = -1;
            mon.encore_turns = 0;
            mon.clear(Gen2Substatus::ENCORED);
            events.push_back({.type = BattleEventType::ENCORE_ENDED, .side = side});
        }
    }
}

} // namespace tavrel
