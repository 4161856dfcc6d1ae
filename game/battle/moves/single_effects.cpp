/*
 * Holds the commands of moves whose rules fit no common pattern, from stored and delayed damage to
 * coins and healing. Several act on the command script itself: they end the turn, or skip ahead so
 * that later commands work with a damage figure set here. Bide runs over several turns:
 * unleash_energy starts it, and store_energy collects and at last releases the damage.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/random.h"

// Moves that have a rule of their own.

namespace tavrel::EffectCommands {

namespace {

constexpr int MAX_DAMAGE = Gen2Damage::MAX_DAMAGE;
constexpr int MAX_COINS = 0xFFFFFF;

} // namespace

void store_energy(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (!user.has(Gen2Substatus::BIDE)) {
        return;
    }
    if (turn.battle.habits.one_damage_for_both) { // otherwise every hit is added when it lands
        // MAX_DAMAGE serves as a bit mask here, so a total above it loses its high bits instead of
        // stopping at the limit.
        user.bide_damage = (user.bide_damage + turn.battle.last_damage_dealt) & MAX_DAMAGE;
    }
    if (--user.bide_turns > 0) {
        if (turn.habits().storing_energy_is_told) {
            turn.emit(BattleEventType::BIDE_STORING);
        }
        turn.end();
        return;
    }
    user.clear(Gen2Substatus::BIDE);
    // unleash_energy returns at once when it sees this flag; otherwise the release would start a
    // new round of storing.
    turn.bide_release = true;
    turn.skip_through("unleashenergy"_command);
    const int stored = user.bide_damage * 2;
    turn.damage =
        turn.habits().stored_energy_overflows ? stored & MAX_DAMAGE : std::min(stored, MAX_DAMAGE);
    user.bide_damage = 0;
    turn.emit(BattleEventType::BIDE_UNLEASHED);
    // Nothing was stored, so there is nothing to strike with. The rules decide whether that is a
    // failure or a miss.
    if (turn.damage == 0) {
        if (turn.habits().empty_bide_fails) {
            turn.fail();
        } else {
            turn.missed = true;
        }
    }
}

void unleash_energy(Gen2Turn& turn) {
    if (turn.bide_release) {
        return;
    }
    BattleMon& user = turn.attacker();
    user.set(Gen2Substatus::BIDE);
    user.bide_damage = 0;
    // Gives 2 or 3. store_energy counts down before it tests, so 2 means one more turn of storing
    // and the release on the next.
    user.bide_turns = 2 + turn.random().between(0, 1);
    user.bide_move = turn.move_number;
    turn.end();
}

void rage(Gen2Turn& turn) {
    turn.attacker().set(Gen2Substatus::RAGE);
    turn.attacker().rage_move = turn.move_number;
}

void check_future_sight(Gen2Turn& turn) {
    // A due attack takes its stored damage and jumps past the command that would schedule a new
    // one.
    if (turn.battle.side(turn.side).future_sight.count == 1) { // it is due now
        turn.damage = turn.battle.take_future_sight_damage(turn.side);
        turn.skip_through("futuresight"_command);
    }
}

void future_sight(Gen2Turn& turn) {
    if (turn.battle.schedule_future_sight(turn.side, turn.damage, turn.move_number)) {
        turn.emit({.type = BattleEventType::FUTURE_SIGHT_SET, .target = turn.target});
        turn.end();
    } else {
        // A refused booking must leave no damage behind for the commands that follow.
        turn.damage = 0;
        turn.fail();
    }
}

void pay_day(Gen2Turn& turn) {
    const int coins = turn.attacker().level * 2;
    // Level 30 scatters 60 coins. Only the running total is capped; the event reports the full
    // scatter.
    turn.battle.pay_day_money = std::min(turn.battle.pay_day_money + coins, MAX_COINS);
    turn.emit({.type = BattleEventType::COINS_SCATTERED, .amount = coins});
}

void heal_bell(Gen2Turn& turn) {
    // Reaches the whole party, while the stats and the nightmare below concern only the battler on
    // the field.
    for (BattleMon& mon : turn.battle.party(turn.side).mons()) {
        mon.status = Gen2Status::NONE;
    }
    turn.attacker().release_stats();
    turn.attacker().clear(Gen2Substatus::NIGHTMARE);
    animate_current_move(turn);
    turn.emit(BattleEventType::BELL_CHIMED);
}

void snore(Gen2Turn& turn) {
    if (!Gen2Status::is_asleep(turn.attacker().status)) {
        turn.damage = 0;
        turn.missed = true;
        turn.fail();
    }
}

void defrost(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (Gen2Status::has(user.status, Gen2Status::FREEZE)) {
        user.status &= ~Gen2Status::FREEZE;
        turn.emit(BattleEventType::THAWED);
    }
}

void splash(Gen2Turn& turn) {
    animate_current_move(turn);
    turn.emit(BattleEventType::NOTHING_HAPPENED);
}

void switch_turn(Gen2Turn& turn) {
    // Attacker and defender change places for all later commands of this turn, until a second call
    // puts them back.
    std::swap(turn.side, turn.target);
}

} // namespace tavrel::EffectCommands
