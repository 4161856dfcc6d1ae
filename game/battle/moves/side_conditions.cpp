/*
 * Sets up and removes the lasting conditions of a battle: screens and spikes as bits of a side,
 * weather on the battle, and protective marks on the battlers. Each command first checks whether
 * its condition can be set, and if not tells the failure without an animation; otherwise it
 * changes the state, animates and then tells. raise_screen, mark_user and guard carry that
 * sequence for several commands. protect and endure also share one success counter through
 * protects.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/core/random.h"

// What lies over a side or the field, and how a battler protects itself.

namespace tavrel::EffectCommands {

namespace {

void fail_softly(Gen2Turn& turn) {
    turn.emit(BattleEventType::MOVE_FAILED);
}

/// Raises a screen on the user's side for five turns, unless it stands.
void raise_screen(Gen2Turn& turn, int screen, int& turns) {
    // The caller passes the counter that belongs to the screen's bit, and the two must match.
    // Adding the bit leaves the other conditions on that side alone.
    int& screens = turn.battle.side(turn.side).screens;
    if (Gen2Screens::has(screens, screen)) {
        fail_softly(turn);
        return;
    }
    screens |= screen;
    turns = Gen2Screens::TURNS;
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::SCREEN_SET, .screen = screen});
}

// Sets the mark without asking whether it is there already; callers that must refuse a repeat go
// through mark_user.
void guard(Gen2Turn& turn, std::uint32_t mark, BattleEventType line) {
    turn.attacker().set(mark);
    animate_current_move(turn);
    turn.emit(line);
}

/// Gives the user a mark that it cannot have twice.
void mark_user(Gen2Turn& turn, std::uint32_t mark, BattleEventType line) {
    if (turn.attacker().has(mark)) {
        fail_softly(turn);
    } else {
        guard(turn, mark, line);
    }
}

/// Certain at first, then half as likely with each success in a row.
bool protects(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    const bool too_late = turn.battle.opponent_went_first(turn.side);
    // The ceiling is 255 at first, then 127, 63 and so on, down to 0 after eight successes.
    // Capping the shift at 8 keeps a long streak within the width of an int.
    const int ceiling = 255 >> std::min(user.protect_count, 8);
    // The draw minus one lies in 0 to 254, so a ceiling of 255 always succeeds and 127 succeeds
    // for 127 of 255 values. It stands last, so a hopeless attempt draws nothing.
    if (!too_late && !user.has(Gen2Substatus::SUBSTITUTE) && ceiling > 0 &&
        turn.random().between(1, 255) - 1 < ceiling) {
        ++user.protect_count;
        return true;
    }
    // Any failure ends the streak, and the next attempt starts from certainty again.
    user.protect_count = 0;
    fail_softly(turn);
    return false;
}

} // namespace

void screen(Gen2Turn& turn) {
    BattleSide& side = turn.battle.side(turn.side);
    if (turn.effect() == Gen2MoveEffect::LIGHT_SCREEN) {
        raise_screen(turn, Gen2Screens::LIGHT_SCREEN, side.light_screen_turns);
    } else {
        raise_screen(turn, Gen2Screens::REFLECT, side.reflect_turns);
    }
}

void safeguard(Gen2Turn& turn) {
    raise_screen(turn, Gen2Screens::SAFEGUARD, turn.battle.side(turn.side).safeguard_turns);
}

void mist(Gen2Turn& turn) {
    mark_user(turn, Gen2Substatus::MIST, BattleEventType::MIST_SET);
}

void focus_energy(Gen2Turn& turn) {
    mark_user(turn, Gen2Substatus::FOCUS_ENERGY, BattleEventType::FOCUS_ENERGY_SET);
}

void start_weather(Gen2Turn& turn, int kind) {
    const auto weather = static_cast<Weather>(kind);
    // Only a sandstorm refuses to be started twice. Other weather is set again and its counter
    // goes back to the full count.
    if (weather == Weather::SANDSTORM && turn.battle.weather == weather) {
        fail_softly(turn);
        return;
    }
    turn.battle.weather = weather;
    turn.battle.weather_turns = Gen2Weather::TURNS;
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::WEATHER_STARTED, .weather = weather});
}

void spikes(Gen2Turn& turn) {
    // These lie on the target's side, unlike the screens, and there is no second layer.
    int& screens = turn.battle.side(turn.target).screens;
    if (Gen2Screens::has(screens, Gen2Screens::SPIKES)) {
        fail_softly(turn);
        return;
    }
    screens |= Gen2Screens::SPIKES;
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::SPIKES_SET, .target = turn.target});
}

// The three checks are independent, so one use can free the user of everything at once, with a
// line for each. It clears the user's own side, where the foe's spikes lie.
void clear_hazards(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    int& screens = turn.battle.side(turn.side).screens;
    if (user.has(Gen2Substatus::LEECH_SEED)) {
        user.clear(Gen2Substatus::LEECH_SEED);
        turn.emit(BattleEventType::SHED_LEECH_SEED);
    }
    if (Gen2Screens::has(screens, Gen2Screens::SPIKES)) {
        screens &= ~Gen2Screens::SPIKES;
        turn.emit(BattleEventType::BLEW_SPIKES);
    }
    if (user.trapped_turns > 0) {
        user.trapped_turns = 0;
        turn.emit({.type = BattleEventType::RELEASED_BY, .target = turn.target});
    }
}

void protect(Gen2Turn& turn) {
    if (protects(turn)) {
        guard(turn, Gen2Substatus::PROTECT, BattleEventType::PROTECTED_ITSELF);
    }
}

void endure(Gen2Turn& turn) {
    // The counter is the one that protect uses, so alternating the two moves still halves the
    // chance.
    if (protects(turn)) {
        guard(turn, Gen2Substatus::ENDURE, BattleEventType::BRACED_ITSELF);
    }
}

void destiny_bond(Gen2Turn& turn) {
    guard(turn, Gen2Substatus::DESTINY_BOND, BattleEventType::DESTINY_BOND_SET);
}

void substitute(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    std::optional<BattleEventType> refused;
    const int cost = Gen2Substatus::substitute_hp_for(user.max_hp());
    if (user.has(Gen2Substatus::SUBSTITUTE)) {
        refused = BattleEventType::SUBSTITUTE_ALREADY;
    } else {
        // Written before the price is checked, so this value alone does not prove that a
        // substitute stands; the SUBSTITUTE mark does.
        user.substitute_hp = cost;
        // At a cost of 25, a user with 26 HP keeps 1. With exactly 25 it is refused, unless the
        // rules let a substitute take the last HP.
        if (user.hp < cost || (user.hp == cost && !turn.habits().substitutes_take_the_last_hp)) {
            refused = BattleEventType::SUBSTITUTE_TOO_WEAK;
        }
    }
    if (refused) {
        if (turn.locked || turn.called) {
            raise_sub(turn);
        }
        turn.emit(*refused);
        return;
    }
    user.hp -= cost;
    user.set(Gen2Substatus::SUBSTITUTE);
    // Behind a new substitute the user is no longer held by a trapping move.
    user.trapped_turns = user.trapping_move = 0;
    turn.battle.battle_anim_param = 0;
    play_fx_anim(turn, {.index = Gen2MoveEffect::SUBSTITUTE_MOVE});
    turn.emit({.type = BattleEventType::SUBSTITUTE_MADE,
               .amount = cost,
               .substitute_hp = user.substitute_hp});
    turn.hp_bar(turn.side, true);
}

void perish_song(Gen2Turn& turn) {
    bool heard = false;
    for (const Side side : SIDES) {
        BattleMon& mon = turn.battle.mon(side);
        // Whoever is counting down already keeps that count. The move fails only if this holds for
        // both battlers.
        if (!mon.has(Gen2Substatus::PERISH)) {
            mon.set(Gen2Substatus::PERISH);
            mon.perish_count = Gen2Substatus::PERISH_TURNS;
            heard = true;
        }
    }
    if (!heard) {
        fail_softly(turn);
        return;
    }
    animate_current_move(turn);
    turn.emit(BattleEventType::PERISH_SONG_STARTED);
}

} // namespace tavrel::EffectCommands
