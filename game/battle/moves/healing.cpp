/*
 * Carries out the steps that restore HP, share it out, set damage without the usual formula or
 * take a held item. Each reads and changes the shared Gen2Turn and tells its outcome as events.
 * The healing moves pass through one helper that animates, heals and reports, while the damage
 * steps leave a number, a power or an accuracy for later steps to use. Battle habits choose
 * between the rules of the generations.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/accuracy.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/random.h"
#include "game/growth/held_item.h"

// Healing, draining, and damage that no formula makes.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int MORNING = 0, DAY = 1, NIGHT = 2;

/// Compares two numbers of two bytes as wrongly as the cartridges.
bool misread_as_healthy(const BattleMon& mon) {
    const int borrow = mon.hp >> 8 < mon.max_hp() >> 8 ? 1 : 0;
    // Borrowing from the high byte and then testing the low byte alone also finds HP that is 255
    // or 511 short. With 45 of 300 HP the low bytes are 45 and 44 and the borrow is 1, so 45 - 44
    // - 1 gives 0 and the user counts as healthy.
    return ((mon.hp & 0xFF) - (mon.max_hp() & 0xFF) - borrow) % 256 == 0;
}

void restore(Gen2Turn& turn, int amount) {
    animate_current_move(turn);
    turn.attacker().heal(amount);
    turn.hp_bar(turn.side);
    turn.emit(BattleEventType::HP_RESTORED);
}

void fall_asleep(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    // Must be read before the next line overwrites the status, as it picks the message.
    const bool afflicted = Gen2Status::is_afflicted(user.status);
    user.status = turn.habits().rest_turns;
    if (turn.habits().rest_ends_bad_poison) {
        user.toxic_counter = 0;
    }
    user.release_stats();
    turn.defender().release_stats();
    turn.emit(afflicted ? BattleEventType::RESTED : BattleEventType::WENT_TO_SLEEP);
}

/// Eighth, quarter, half, all.
int heal_fraction(int max_hp, int step) {
    switch (step) {
        case 0:
            // Halves the quarter instead of dividing by eight; the outer bound keeps tiny maxima
            // from healing nothing.
            return std::max(Gen2Substatus::quarter_damage(max_hp) / 2, 1);
        case 1:
            return Gen2Substatus::quarter_damage(max_hp);
        case 2:
            return Gen2Substatus::half_damage(max_hp);
        default:
            return max_hp;
    }
}

int own_time(int effect) {
    if (effect == MORNING_SUN) {
        return MORNING;
    }
    // Whatever is neither of the two named effects counts as a daytime move.
    return effect == MOONLIGHT ? NIGHT : DAY;
}

} // namespace

void heal(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    if (user.hp >= user.max_hp() ||
        (turn.habits().heal_misreads_wounds && misread_as_healthy(user))) {
        turn.emit(BattleEventType::HP_ALREADY_FULL);
        return;
    }
    // Sleep is set and told before the HP bar moves. At full HP this is not reached, so resting
    // cannot cure an ailment then.
    if (turn.move_number == REST_MOVE) {
        fall_asleep(turn);
        restore(turn, user.max_hp());
    } else {
        restore(turn, Gen2Substatus::half_damage(user.max_hp()));
    }
}

void timed_heal(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    if (user.hp >= user.max_hp()) {
        turn.emit(BattleEventType::HP_ALREADY_FULL);
        return;
    }
    // Starts at half and stays within 0 to 3: the right time in sunshine gives 3, all HP, while
    // the wrong time in rain gives 0, an eighth. Link battles ignore the clock.
    int step = 2;
    if (!turn.battle.is_link_battle && turn.battle.time_of_day != own_time(turn.effect())) {
        --step;
    }
    if (turn.battle.weather != Weather::NONE) {
        step += turn.battle.weather == Weather::SUN ? 1 : -1;
    }
    restore(turn, heal_fraction(user.max_hp(), step));
}

void drain_target(Gen2Turn& turn) {
    const int amount = std::max(turn.damage / 2, 1);
    if (turn.battle.habits.one_damage_for_both) {
        turn.battle.last_damage_dealt = amount;
    }
    // The event carries what heal() returns, not the amount asked for.
    const int healed = turn.attacker().heal(amount);
    turn.hp_bar(turn.side);
    turn.emit({.type = BattleEventType::DRAINED,
               .amount = healed,
               .from = turn.target,
               .dream = turn.effect() == DREAM_EATER});
}

void pain_split(Gen2Turn& turn) {
    if (turn.defender().has(Gen2Substatus::SUBSTITUTE)) {
        turn.emit({.type = BattleEventType::NO_EFFECT, .target = turn.target});
        return;
    }
    // Taken before either side changes. With 30 and 101 HP both go to 65, but a battler whose
    // maximum is 50 stops at 50.
    const int shared = (turn.attacker().hp + turn.defender().hp) / 2;
    animate_current_move(turn);
    for (const Side side : SIDES) {
        BattleMon& mon = turn.battle.mon(side);
        mon.hp = std::min(shared, mon.max_hp());
    }
    for (const Side side : SIDES) {
        turn.hp_bar(side);
    }
    turn.emit({.type = BattleEventType::SHARED_PAIN, .target = turn.target});
}

void fixed_damage(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    if (turn.effect() == REVERSAL) {
        // The power depends on the user's remaining HP and must be in place before the damage
        // formula runs.
        turn.power_override = Gen2Damage::flail_reversal_power(user.hp, user.max_hp());
        damage_stats(turn);
        damage_calc(turn);
        return;
    }
    turn.damage =
        Gen2Damage::constant_damage(user, turn.defender(), turn.as_attack(), &turn.random());
}

void ohko(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    BattleMon& target = turn.defender();
    if (turn.habits().one_hit_kos_go_by_speed) {
        if (user.stat(Stat::SPEED) < target.stat(Stat::SPEED)) {
            miss(turn);
            // miss() does not end every move, so the end is made certain here.
            turn.end();
            return;
        }
    } else {
        if (turn.immune || user.level < target.level) {
            // Set before the event, because failure_line() reads the level flag to choose its
            // words.
            turn.ohko_level_failed = turn.missed = true;
            turn.emit({.type = failure_line(turn), .target = turn.target, .missed = true});
            turn.end();
            return;
        }
        // Each level of advantage adds 2: an accuracy of 76 at level 50 against level 40 becomes
        // 96. check_hit() reads this, so it must be set first.
        turn.accuracy = std::clamp(turn.move->accuracy + (user.level - target.level) * 2, 0,
                                   Gen2Accuracy::ALWAYS_HITS);
    }
    check_hit(turn);
    if (!turn.missed) {
        turn.damage = Gen2Damage::MAX_DAMAGE;
        turn.one_hit_ko = true;
    }
}

void thunder_accuracy(Gen2Turn& turn) {
    // Other weather leaves the accuracy at -1, which means the move's own. It has to run before
    // check_hit().
    if (turn.battle.weather == Weather::SUN) {
        turn.accuracy = 128;
    } else if (turn.battle.weather == Weather::RAIN) {
        turn.accuracy = Gen2Accuracy::ALWAYS_HITS;
    }
}

void thief(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    const int item = target.item;
    // The theft is refused in silence, and an item the user already holds is not replaced.
    if (turn.attacker().item != 0 || item == 0 || Gen2HeldItem::is_mail(item) ||
        turn.failed_chance) {
        return;
    }
    turn.attacker().item = item;
    target.item = 0;
    turn.emit({.type = BattleEventType::STOLE_ITEM, .target = turn.target, .item = item});
}

} // namespace tavrel::EffectCommands
