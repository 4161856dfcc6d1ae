#pragma once

#include "game/battle/rules/field_conditions.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/battle_mon.h"

namespace tavrel {

struct Move;

/// A move as it stands while it is used: some effects change its power or type on the way.
struct AttackMove {
    int number = 0, effect = -1, power = 0, type = 0;

    static AttackMove of(const Move& move);
};

/// What counts besides the two battlers.
struct DamageField {
    const Gen2Rules& rules;
    int defender_screens = Gen2Screens::NONE;
    bool link_battle = false;
    Weather weather = Weather::NONE;
    bool foresight = false; ///< the defender has been identified
};

/// The arithmetic of damage in both generations, step by step: every division rounds down, and
/// stats shrink to bytes.
namespace Gen2Damage {

inline constexpr int MAX_DAMAGE = 65535;

struct Stats {
    int attack = 0, defense = 0;
    bool operator==(const Stats&) const = default;
};
Stats damage_stats(BattleMon& attacker, BattleMon& defender, int move_type, bool critical,
                   const DamageField& field);

/// Before same-type bonus, weather and matchups: 0 without power, else 2 to 999.
struct Calc {
    int power = 0;
    Stats stats;
    int move_type = 0;
    bool critical = false;
    bool defense_halved = false;
    int level = -1; ///< in place of the attacker's
};
int damage_calc(const BattleMon& attacker, const Calc& calc);

struct Result {
    int damage = 0;
    int effectiveness = Gen2Layout::MATCHUP_EFFECTIVE; ///< as told, in tenths
    bool immune = false;
    bool missed = false; ///< first generation: too little is left
};
Result stab_damage(const BattleMon& attacker, const BattleMon& defender, const AttackMove& move,
                   int damage, const DamageField& field);

int roll_variation(Random& random); ///< 217 to 255
int apply_variation(int damage, int variation);

bool roll_critical(const BattleMon& attacker, const AttackMove& move, Random& random);

/// Out of 256.
int critical_chance(const BattleMon& attacker, int move_number);

/// What a confused battler does to itself.
int confusion_damage(BattleMon& mon, const AttackMove& move, bool critical,
                     const DamageField& field);

// Powers and damage by rules of their own.

struct Magnitude {
    int power, magnitude;
};
Magnitude magnitude_for(int roll);
int present_power(int roll); ///< -1: it heals
int happiness_power(int happiness, bool inverted);
int flail_reversal_power(int hp, int max_hp);
struct HiddenPower {
    int type, power;
    bool operator==(const HiddenPower&) const = default;
};
HiddenPower hidden_power(int dvs);

/// Damage that no stat changes. Without `random`, what a trainer expects.
int constant_damage(const BattleMon& attacker, const BattleMon& defender, const AttackMove& move,
                    Random* random);

/// All steps at once, for trainers who think ahead.
Result estimate(BattleMon& attacker, BattleMon& defender, const AttackMove& move, bool critical,
                int variation, const DamageField& field);

} // namespace Gen2Damage

} // namespace tavrel
