/*
 * Works out what a hit takes, in integer steps whose order decides the rounding. damage_stats
 * chooses and shrinks the two stats, damage_calc makes a base amount of them, stab_damage applies
 * weather, badges, the attacker's own type and the matchups, and apply_variation scales the
 * outcome; estimate runs all four in a row. Where the generations differ, a step asks the
 * DamageHabits that belong to the battler's game data.
 */
#include "game/battle/rules/damage.h"

#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/damage_habits.h"
#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/growth/held_item.h"
#include "game/options/rules.h"

namespace tavrel {

// The values follow the order of the fields. As the result is a copy, its power or type can change
// without touching the Move.
AttackMove AttackMove::of(const Move& move) {
    return {move.number, move.effect, move.power, move.type};
}

namespace Gen2Damage {

namespace {

constexpr int DAMAGE_CAP = 997, MIN_DAMAGE = 2;
constexpr int STAT_BYTE_MAX = 255;
constexpr int CONFUSION_POWER = 40;

/// By critical level, out of 256.
constexpr int CRITICAL_CHANCES[] = {17, 32, 64, 85, 128, 128, 128};
constexpr int HIGH_CRITICAL_MOVES[] = {2, 13, 75, 152, 163, 177, 238};
constexpr int HIGH_CRITICAL_MOVES_BY_SPEED[] = {2, 75, 152, 163};

/// Two species find weak points with an item of their own, and with nothing else.
struct OwnItem {
    int species, item;
};
constexpr OwnItem CRITICAL_ITEMS[] = {{113, 30}, {83, 105}};
constexpr int CRITICAL_ITEM_LEVEL = 2;

int quarter(int stat, int least) {
    return std::max(stat >> 2, least);
}

/// The formula takes bytes. Larger pairs are divided until both fit, or only once where the
/// cartridge did not look again.
Stats cut_to_bytes(Stats stats, const BattleMon& mon, bool link_battle) {
    const auto too_large = [&] {
        return stats.attack > STAT_BYTE_MAX || stats.defense > STAT_BYTE_MAX;
    };
    const DamageHabits& habits = DamageHabits::of(*mon.data);
    const bool repeats =
        !habits.large_stats_are_cut_once && mon.data->is_quenloe_profile() && !link_battle;
    // Both stats shrink even if only one is too large, which keeps their ratio: 300 against 100
    // becomes 75 against 25. An attack of 1100 takes two rounds, to 275 and then 68; after a
    // single round the mask below leaves 275 & 0xFF = 19.
    while (too_large()) {
        stats = {quarter(stats.attack, 1), quarter(stats.defense, habits.least_cut_defense)};
        if (!repeats) {
            break;
        }
    }
    return {stats.attack & 0xFF, stats.defense & 0xFF};
}

/// Half again as much defence, which may not fit into its byte.
Stats with_metal_powder(Stats stats, const BattleMon& defender, const Gen2Rules& rules) {
    if (!Gen2HeldItem::boosts_defence(defender.persistent_species(), defender.item)) {
        return stats;
    }
    const int boosted = Gen2HeldItem::metal_powder_defence(stats.defense);
    if (boosted <= STAT_BYTE_MAX) {
        return {stats.attack, boosted};
    }
    if (!rules.reproduces(Quirk::METAL_POWDER_OVERFLOW)) {
        return {stats.attack, STAT_BYTE_MAX};
    }
    // Both stats are halved here. For a boosted defence of 300, 300 & 0xFF is 44, half of that is
    // 22, and the top bit puts the lost carry back: 150, half of 300.
    return {std::max(stats.attack >> 1, 1), (boosted & 0xFF) >> 1 | 0x80};
}

int critical_chance_by_speed(const BattleMon& attacker, int move_number) {
    int chance = attacker.data->creatures().species(attacker.species).stats[Stat::SPEED] >> 1;
    const auto doubled = [](int value) { return std::min(value << 1, 0xFF); };
    // Focus energy divides where it should have multiplied.
    chance = attacker.has(Gen2Substatus::FOCUS_ENERGY) ? chance >> 1 : doubled(chance);
    // A base speed of 100 without focus energy arrives here as 100: an ordinary move ends at 50, a
    // listed one at 255, because doubling 200 hits the cap. With focus energy it arrives as 25 and
    // ends at 12 or 100.
    return is_one_of(move_number, HIGH_CRITICAL_MOVES_BY_SPEED) ? doubled(doubled(chance))
                                                                : chance >> 1;
}

int critical_level(const BattleMon& attacker, int move_number) {
    // A species with its own item gets this level at once; neither the move nor focus energy adds
    // to it.
    for (const auto& [species, item] : CRITICAL_ITEMS) {
        if (attacker.species == species && attacker.item == item) {
            return CRITICAL_ITEM_LEVEL;
        }
    }
    int level = is_one_of(move_number, HIGH_CRITICAL_MOVES) ? 2 : 0;
    level += attacker.has(Gen2Substatus::FOCUS_ENERGY) ? 1 : 0;
    if (Gen2HeldItem::effect_of(*attacker.data, attacker.item) == Gen2HeldItem::CRITICAL_UP) {
        level += Gen2HeldItem::CRITICAL_LEVELS;
    }
    return level;
}

/// The highest number that a random damage by level reaches.
int cerebrant_range(int level) {
    // Level 50 gives 25 + 50 - 1 = 74. At level 1 the sum is 0 and is raised to 1, so a range that
    // starts at 1 is not empty.
    return std::max(level / 2 + level - 1, 1);
}

} // namespace

Stats damage_stats(BattleMon& attacker, BattleMon& defender, int move_type, bool critical,
                   const DamageField& field) {
    const bool physical = attacker.data->types().type_is_physical(move_type);
    const Stat attack = physical ? Stat::ATTACK : Stat::SP_ATTACK;
    const Stat defense = physical ? Stat::DEFENSE : Stat::SP_DEFENSE;
    const DamageHabits& habits = DamageHabits::of(*attacker.data);
    // A critical that ignores stages also ignores the screen further down. In the second
    // generation equal stages are enough for that, while an attack two stages up against a defence
    // one stage up keeps both the stages and the screen.
    const bool plain = critical && (habits.criticals_ignore_stages ||
                                    defender.stages[defense] >= attacker.stages[attack]);

    Stats stats = plain ? Stats{attacker.stats[attack], defender.stats[defense]}
                        : Stats{attacker.stat(attack), defender.stat(defense)};
    if (Gen2HeldItem::doubles_attack(attacker.persistent_species(), attacker.item, physical)) {
        stats.attack *= 2;
    }
    if (!plain && Gen2Screens::has(field.defender_screens, Gen2Screens::guarding_flag(physical))) {
        stats.defense *= 2;
    }
    // Items and screens double before the cut, so their result is what has to fit. Metal powder
    // comes after it and must deal with its own overflow.
    stats = cut_to_bytes(stats, attacker, field.link_battle);
    return habits.metal_powder_works ? with_metal_powder(stats, defender, field.rules) : stats;
}

int damage_calc(const BattleMon& attacker, const Calc& calc) {
    if (calc.power <= 0) {
        return 0;
    }
    const int halved = std::max(calc.stats.defense / 2, 1);
    const int defense = std::max(calc.defense_halved ? halved : calc.stats.defense, 1);
    const bool doubles_level = DamageHabits::of(*attacker.data).criticals_double_the_level;
    int level = calc.level >= 0 ? calc.level : attacker.level;
    if (doubles_level && calc.critical) {
        level *= 2;
    }
    // Level 50, power 80, attack 120 and defence 100 give 22 * 80 * 120 / 100 / 50 = 42, and so 44
    // in the end. Without an item, a critical makes that 86 where it doubles the damage and 82
    // where it doubles the level.
    int damage = (level * 2 / 5 + 2) * calc.power * calc.stats.attack / defense / 50;
    const GameData& data = *attacker.data;
    if (Gen2HeldItem::boosts_type(Gen2HeldItem::effect_of(data, attacker.item), calc.move_type)) {
        damage =
            Gen2HeldItem::apply_type_boost(damage, Gen2HeldItem::parameter_of(data, attacker.item));
    }
    if (!doubles_level && calc.critical) {
        damage *= 2;
    }
    return std::min(damage, DAMAGE_CAP) + MIN_DAMAGE;
}

Result stab_damage(const BattleMon& attacker, const BattleMon& defender, const AttackMove& move,
                   int damage, const DamageField& field) {
    Result result{.damage = damage};
    const DamageHabits& habits = DamageHabits::of(*attacker.data);
    if (!habits.struggle_has_a_type && move.number == Gen2MoveEffect::STRUGGLE_MOVE) {
        return result;
    }
    const TypeData& chart = attacker.data->types();
    const auto types = defender.types();
    // This is only what the hit is said to be. The loop below multiplies by each matchup on its
    // own, so the two can differ.
    result.effectiveness = habits.last_matchup_is_told
                               ? chart.last_matched_multiplier(move.type, types)
                               : chart.type_effectiveness(move.type, types, field.foresight);

    damage = Gen2Weather::apply_damage_modifier(
        damage, Gen2Weather::damage_modifier(field.weather, move.type, move.effect));
    // The bound keeps the shift within 32 bits. The bonus is an eighth but at least 1, so 5
    // becomes 6.
    if (habits.badges_boost_types && move.type < 32 &&
        (attacker.badge_type_boost_mask >> move.type & 1) != 0) {
        damage = std::min(damage + std::max(damage / 8, 1), MAX_DAMAGE);
    }
    if (attacker.has_type(move.type)) {
        damage = damage * 3 / 2;
    }
    for (const int type : chart.ordered_defending_types(move.type, types)) {
        const int multiplier = chart.type_matchup(move.type, type, field.foresight);
        if (multiplier == 0) {
            result.damage = 0;
            result.immune = true;
            return result;
        }
        // Damage of 0 is passed over: the floor of 1 would bring it back, and a hit that arrived
        // with 0 would be marked as missed.
        if (damage > 0) {
            damage = std::max(damage * multiplier / Gen2Layout::MATCHUP_EFFECTIVE,
                              habits.resisted_hits_can_vanish ? 0 : 1);
            result.missed = damage == 0;
        }
    }
    result.damage = damage;
    return result;
}

int roll_variation(Random& random) {
    return random.between(217, 255);
}

int apply_variation(int damage, int variation) {
    // Amounts below 2 stay as they are, since 1 * 217 / 255 would be 0. An amount of 100 ends
    // between 85 and 100.
    return damage < MIN_DAMAGE ? damage : damage * std::clamp(variation, 217, 255) / 255;
}

int critical_chance(const BattleMon& attacker, int move_number) {
    // The level is used as an index without a check, so whatever adds to it must stay within the
    // table's seven entries.
    return DamageHabits::of(*attacker.data).criticals_go_by_speed
               ? critical_chance_by_speed(attacker, move_number)
               : CRITICAL_CHANCES[critical_level(attacker, move_number)];
}

bool roll_critical(const BattleMon& attacker, const AttackMove& move, Random& random) {
    // Without power no random byte is drawn, so swapping the two tests would shift later rolls.
    return move.power > 0 && random.byte() < critical_chance(attacker, move.number);
}

int confusion_damage(BattleMon& mon, const AttackMove& move, bool critical,
                     const DamageField& field) {
    // Both stats are the confused battler's own, and a critical does not set their stages aside.
    // Matchups and same-type bonus play no part, but the chosen move's type can still bring an
    // item boost, and its effect a halved defence.
    Stats stats{mon.stat(Stat::ATTACK), mon.stat(Stat::DEFENSE)};
    if (Gen2Screens::has(field.defender_screens, Gen2Screens::REFLECT)) {
        stats.defense *= 2;
    }
    return damage_calc(mon, {.power = CONFUSION_POWER,
                             .stats = cut_to_bytes(stats, mon, field.link_battle),
                             .move_type = move.type,
                             .critical = critical,
                             .defense_halved = move.effect == Gen2MoveEffect::SELFDESTRUCT});
}

Magnitude magnitude_for(int roll) {
    struct Row {
        int bound;
        Magnitude magnitude;
    };
    // Bounds are inclusive and rise, so the first match counts: a roll of 14 gives magnitude 5.
    // The last bound has to cover the highest roll, because the search result is used unchecked.
    constexpr Row ROWS[] = {{13, {10, 4}},  {38, {30, 5}},   {89, {50, 6}},   {166, {70, 7}},
                            {217, {90, 8}}, {242, {110, 9}}, {255, {150, 10}}};
    return std::ranges::find_if(ROWS, [roll](const Row& row) { return roll <= row.bound; })
        ->magnitude;
}

int present_power(int roll) {
    if (roll <= 102) {
        return 40;
    }
    if (roll <= 179) {
        return 80;
    }
    return roll <= 204 ? 120 : -1;
}

int happiness_power(int happiness, bool inverted) {
    return (inverted ? 255 - happiness : happiness) * 10 / 25;
}

int flail_reversal_power(int hp, int max_hp) {
    struct Row {
        int bound, power;
    };
    constexpr Row ROWS[] = {{1, 200}, {4, 150}, {9, 100}, {16, 80}, {32, 40}, {48, 20}};
    if (max_hp <= 0) {
        return ROWS[0].power;
    }
    // Above 255 both sides of the division are quartered: a maximum of 300 divides as 75, and the
    // ratio stays about the same.
    const int shift = max_hp > 0xFF ? 2 : 0;
    const int pixels = (hp * Gen2Layout::HP_BAR_PIXELS >> shift) / std::max(max_hp >> shift, 1);
    for (const auto& [bound, power] : ROWS) {
        if (pixels <= bound) {
            return power;
        }
    }
    return 20;
}

HiddenPower hidden_power(int dvs) {
    using namespace Gen2Stats;
    const int top = (attack_dv(dvs) & 8) | (defense_dv(dvs) & 8) >> 1 | (speed_dv(dvs) & 8) >> 2 |
                    (special_dv(dvs) & 8) >> 3;
    // With all four values at 15, top is 15 and the type 16, which moves to 17 and then 27; the
    // power is (75 + 3) / 2 + 31 = 70, the highest there is. The order of the two skips matters: 9
    // becomes 10 first, and only then 20.
    int type = (defense_dv(dvs) & 3) + 4 * (attack_dv(dvs) & 3) + 1;
    if (type >= 6) {
        ++type; // nothing has that one
    }
    if (type >= 10) {
        type += 10; // nor these
    }
    return {type, (top * 5 + (special_dv(dvs) & 3)) / 2 + 31};
}

int constant_damage(const BattleMon& attacker, const BattleMon& defender, const AttackMove& move,
                    Random* random) {
    switch (move.effect) {
        case Gen2MoveEffect::LEVEL_DAMAGE:
            return attacker.level;
        case Gen2MoveEffect::CEREBRANT: {
            const int most = cerebrant_range(attacker.level);
            return random != nullptr ? random->between(1, most) : most;
        }
        case Gen2MoveEffect::SUPER_FANG:
            return std::max(defender.hp / 2, 1);
        default:
            return move.power;
    }
}

Result estimate(BattleMon& attacker, BattleMon& defender, const AttackMove& move, bool critical,
                int variation, const DamageField& field) {
    const int damage = damage_calc(
        attacker, {.power = move.power,
                   .stats = damage_stats(attacker, defender, move.type, critical, field),
                   .move_type = move.type,
                   .critical = critical,
                   .defense_halved = move.effect == Gen2MoveEffect::SELFDESTRUCT});
    Result result = stab_damage(attacker, defender, move, damage, field);
    // Only the amount is scaled; immune, missed and effectiveness stay as stab_damage set them.
    result.damage = apply_variation(result.damage, variation);
    return result;
}

} // namespace Gen2Damage

} // namespace tavrel
