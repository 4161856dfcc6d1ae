/*
 * Decides whether a battler with a foreign owner follows the player's order, and carries out what
 * it does instead. check_obedience filters by owner and level, draws once for obedience and, on
 * refusal, draws again to choose between another move and misbehaving; either way the ordered move
 * is over. The other move runs as a Gen2Turn of its own, marked so that it is not put to the same
 * test. hurt_itself and hurt_user are the path for damage to oneself: the first works out the
 * amount, the second tells it, shows it and takes it from the HP or the substitute.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/moves/move_execution.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/residuals.h"
#include "game/core/random.h"

// Battlers that do as they like, and damage that they do to themselves.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int ENCORED_ROWS = 2; ///< as many moves as the battle's menu has rows
constexpr int GEN1_POUND = 1;

constexpr int WITHOUT_BADGES = 10;

/// The highest level that obeys.
int obedience_level(const Battle& battle) {
    // The first badge held in table order decides, so the table has to list the badges with the
    // highest levels first.
    for (const auto& [badge, level] : battle.move_habits.obedience) {
        if ((battle.helpful_badges() >> badge & 1) != 0) {
            return level;
        }
    }
    return WITHOUT_BADGES;
}

// Only the player's own, freely chosen orders can be refused. A negative id on either side means
// that the owners cannot be compared, and the battler obeys.
bool has_another_master(const Gen2Turn& turn) {
    const Battle& battle = turn.battle;
    const int owner = battle.mon(turn.side).ot_id;
    return turn.side == Side::PLAYER && !turn.locked && !turn.called && !turn.disobeyed &&
           !battle.is_link_battle && !battle.in_battle_tower && battle.player_id >= 0 &&
           owner >= 0 && owner != battle.player_id;
}

/// A byte below the bound, from as many draws as that takes.
int roll_below(Random& random, int bound, bool swapped) {
    const auto draw = [&] {
        const int byte = random.byte();
        // Swapping the two halves turns 0x3A into 0xA3, so a swapped and a plain roll read the
        // same byte differently.
        return swapped ? (byte << 4 | byte >> 4) & 0xFF : byte;
    };
    // Drawing again, rather than taking a remainder, keeps every value below the bound equally
    // likely. An empty result from draw_until counts as 0.
    return draw_until(draw, [bound](int value) { return value < bound; }).value_or(0);
}

void idle(Gen2Turn& turn) {
    constexpr BattleReason REASONS[] = {BattleReason::LOAFING, BattleReason::WONT_OBEY,
                                        BattleReason::TURNED_AWAY, BattleReason::IGNORED_ORDERS};
    turn.emit({.type = BattleEventType::CANNOT_MOVE, .reason = REASONS[turn.random().byte() & 3]});
}

void nap(Gen2Turn& turn) {
    // Zero is drawn again because a sleep count of zero would leave the battler awake.
    const auto turns =
        draw_until([&] { return turn.random().byte() >> 3 & Gen2Status::SLEEP_MASK; },
                   [](int drawn) { return drawn != 0; });
    // Assigned, not added, so the nap replaces any other status.
    turn.attacker().status = turns.value_or(1);
    turn.emit({.type = BattleEventType::CANNOT_MOVE, .reason = BattleReason::BEGAN_TO_NAP});
}

void misbehave(Gen2Turn& turn, int levels_above) {
    // With a bound of 256 every byte is accepted, so this takes a single draw. Twenty levels above
    // the limit, 0 to 19 brings a nap, 20 to 39 self-inflicted damage, and 40 to 255 mere idling.
    const int roll = roll_below(turn.random(), 256, true);
    if (roll < levels_above) {
        nap(turn);
    } else if (roll < 2 * levels_above) {
        turn.emit({.type = BattleEventType::CANNOT_MOVE, .reason = BattleReason::WONT_OBEY});
        hurt_itself(turn);
    } else {
        idle(turn);
    }
}

/// The slots that it may use instead.
std::array<bool, 4> other_slots(const Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    std::array<bool, 4> slots{};
    // With a single move there is nothing to switch to, and a disabled slot rules out the choice
    // altogether.
    if (user.moves.size() < 2 || user.disabled_slot >= 0) {
        return slots;
    }
    if (turn.habits().disobedience_skips_a_slot) {
        int count = 0, pp = 0;
        for (int slot = 0; user.has_slot(slot); ++slot) {
            if (user.move_at(slot) != 0) {
                count = slot + 1;
                pp += user.pp_left(slot);
            }
        }
        // If the PP of all moves together equal those of the ordered one, no other move has any
        // left.
        if (count < 2 || turn.move_number == STRUGGLE_MOVE || pp == user.pp_left(turn.slot)) {
            return slots;
        }
        for (int slot = 0; slot < count; ++slot) { // the slot after the ordered one is left out
            slots[slot] = slot != turn.slot + 1 && user.pp_left(slot) > 0;
        }
        return slots;
    }
    const int rows = user.encored_slot >= 0 ? ENCORED_ROWS : static_cast<int>(user.moves.size());
    for (int slot = 0; slot < rows; ++slot) {
        slots[slot] = slot != turn.slot && user.can_use(slot);
    }
    return slots;
}

void use_another_move(Gen2Turn& turn) {
    const auto slots = other_slots(turn);
    // Without an open slot the draw could never succeed, so that case is settled before any byte
    // is drawn. A draw of 0 to 3 is a valid index into the four slots.
    const auto slot = std::ranges::find(slots, true) == slots.end()
                          ? std::nullopt
                          : draw_until([&] { return turn.random().byte() & 3; },
                                       [&](int drawn) { return slots[drawn]; });
    if (!slot) {
        idle(turn);
        return;
    }
    Gen2Turn other(turn.battle, turn.side, *slot, turn.attacker().move_at(*slot), turn.events);
    // has_another_master answers no for a disobeyed turn; without this the replacement could be
    // refused in its turn.
    other.disobeyed = true;
    if (other.move->number != 0) {
        run_move_effect(other);
    }
}

} // namespace

void check_obedience(Gen2Turn& turn) {
    if (!has_another_master(turn)) {
        return;
    }
    BattleMon& user = turn.attacker();
    const int limit = obedience_level(turn.battle);
    if (user.level <= limit) {
        return;
    }
    // The cap keeps the bound within what one byte can reach. With a limit of 30 and a level of 50
    // the total is 80, so the battler obeys on 30 of 80 values.
    const int total = std::min(limit + user.level, 0xFF);
    if (roll_below(turn.random(), total, true) < limit) {
        return;
    }
    // Moves that work asleep are not swapped for another one: a sleeping battler just ignores the
    // order and loses the turn.
    if (works_asleep(turn.move_number) && Gen2Status::is_asleep(user.status)) {
        turn.emit({.type = BattleEventType::CANNOT_MOVE, .reason = BattleReason::IGNORED_SLEEPING});
        turn.end();
        return;
    }
    // A fresh, unswapped roll over the same total: in the example above, 30 values of 80 lead to
    // another move and 50 to misbehaving.
    if (roll_below(turn.random(), total, false) >= limit) {
        misbehave(turn, user.level - limit);
    } else {
        use_another_move(turn);
    }
    // Reached after either kind of disobedience, even if the other move ran: what it used last is
    // forgotten and an encore is over.
    user.last_move_used = user.last_counter_move = 0;
    user.encored_slot = -1;
    user.encore_turns = 0;
    user.clear(Gen2Substatus::ENCORED);
    turn.end();
}

void hurt_itself(Gen2Turn& turn) {
    const Side screened = turn.habits().confusion_reads_foes_screens ? turn.target : turn.side;
    // The leftover critical hit counts only for the enemy, but it is cleared for both sides, so it
    // serves once at most.
    const bool critical = turn.side == Side::ENEMY && turn.battle.stale_critical;
    turn.battle.stale_critical = false;
    const DamageField field{turn.battle.rules, turn.battle.side(screened).screens,
                            turn.battle.is_link_battle};
    const int amount = Gen2Damage::confusion_damage(
        turn.attacker(),
        turn.habits().confusion_hits_with_the_move ? turn.as_attack() : AttackMove(), critical,
        field);
    // The strike is handed over as a plain function pointer, so this lambda can capture nothing
    // and reads all it needs from the turn.
    hurt_user(turn, BattleEventType::HURT_ITSELF, amount, [](Gen2Turn& hurt) {
        if (hurt.habits().confusion_is_a_pound) {
            play_fx_anim(hurt, {.index = GEN1_POUND, .on_opponent = true});
            return;
        }
        lower_sub(hurt);
        if (!hurt.defender().is_hidden()) {
            play_fx_anim(hurt, {.index = BattleAnim::HIT_CONFUSION});
        }
    });
    if (!turn.habits().confusion_is_a_pound) {
        raise_sub(turn);
    }
}

void hurt_user(Gen2Turn& turn, BattleEventType line, int amount, void (*strike)(Gen2Turn&)) {
    BattleMon& user = turn.attacker();
    const bool hits_substitute =
        turn.habits().own_hits_meet_foes_substitute && user.has(Gen2Substatus::SUBSTITUTE);
    // Only what the user still has is reported: 40 damage against 25 HP is told as 25, and as 0 if
    // the substitute takes it.
    const int dealt = hits_substitute ? 0 : std::min(amount, user.hp);
    turn.emit({.type = line, .amount = dealt});
    if (turn.battle.habits.one_damage_for_both) {
        turn.battle.last_damage_dealt = hits_substitute ? amount : dealt;
    }
    strike(turn);
    if (hits_substitute) {
        // hit_substitute receives nothing but the turn, so the amount has to travel in
        // turn.damage.
        turn.damage = amount;
        hit_substitute(turn);
        return;
    }
    user.take_damage(amount);
    turn.hp_bar(turn.side);
}

} // namespace tavrel::EffectCommands
