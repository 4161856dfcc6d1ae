#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

namespace tavrel {

class Random;

/// The status that a creature keeps between battles, one byte: turns of sleep left in the lowest
/// three bits, and a bit for each of the others.
namespace Gen2Status {

inline constexpr int NONE = 0;
inline constexpr int SLEEP_MASK = 7;
inline constexpr int POISON = 8; ///< badly, if the battler's toxic counter runs
inline constexpr int BURN = 16;
inline constexpr int FREEZE = 32;
inline constexpr int PARALYSIS = 64;
inline constexpr int ANY = 127;

inline constexpr int REST_SLEEP_TURNS = 2;

constexpr bool has(int status, int flags) {
    return (status & flags) != 0;
}
constexpr bool is_asleep(int status) {
    return has(status, SLEEP_MASK);
}
constexpr int sleep_turns(int status) {
    return status & SLEEP_MASK;
}
constexpr bool is_afflicted(int status) {
    return has(status, ANY);
}

/// One turn of sleep less.
constexpr int tick_sleep(int status) {
    return is_asleep(status) ? status - 1 : status;
}

/// Where a battle takes place; each has its own length of sleep. The cup's rule goes before all,
/// then whether one turn may be all.
struct SleepRules {
    bool battle_tower = false, corvallo_cup = false, can_be_short = false;
};
int roll_sleep(Random& random, SleepRules rules = {});

bool rolls_full_paralysis(Random& random);
bool rolls_thaw(Random& random);

constexpr int apply_burn(int attack) {
    return std::max(attack >> 1, 1);
}
constexpr int apply_paralysis(int speed) {
    return std::max(speed >> 2, 1);
}

/// What poison and burn take each turn.
constexpr int residual_damage(int max_hp) {
    return std::max(max_hp / 8, 1);
}
constexpr int toxic_damage(int max_hp, int counter) {
    return std::max(max_hp / 16, 1) * counter;
}

/// "PSN", "BRN", "FRZ", "PAR" or "SLP", the first that applies; empty in good health.
std::string_view abbreviation(int status);

/// "sleep", "freeze", "paralysis", "burn" or "poison", the first that applies; else empty.
std::string_view name_of(int status);

} // namespace Gen2Status

/// What can befall a creature only while it is on the field: a word of flags.
namespace Gen2Substatus {

inline constexpr std::uint32_t CONFUSED = 1U << 0;
inline constexpr std::uint32_t FLINCHED = 1U << 1;
inline constexpr std::uint32_t RECHARGING = 1U << 2;
inline constexpr std::uint32_t CHARGING = 1U << 3;
inline constexpr std::uint32_t ATTRACTED = 1U << 5;
inline constexpr std::uint32_t ENCORED = 1U << 6;
inline constexpr std::uint32_t MIST = 1U << 7;
inline constexpr std::uint32_t FOCUS_ENERGY = 1U << 8;
inline constexpr std::uint32_t FLYING = 1U << 9;
inline constexpr std::uint32_t UNDERGROUND = 1U << 10;
inline constexpr std::uint32_t CURLED = 1U << 11;
inline constexpr std::uint32_t ROLLOUT = 1U << 12;
inline constexpr std::uint32_t RAMPAGING = 1U << 13;
inline constexpr std::uint32_t CANT_RUN = 1U << 14; ///< neither flees nor is withdrawn
inline constexpr std::uint32_t X_ACCURACY = 1U << 15;
inline constexpr std::uint32_t PERISH = 1U << 16;
inline constexpr std::uint32_t SUBSTITUTE = 1U << 17;
inline constexpr std::uint32_t LEECH_SEED = 1U << 18;
inline constexpr std::uint32_t NIGHTMARE = 1U << 19;
inline constexpr std::uint32_t CURSE = 1U << 20;
inline constexpr std::uint32_t PROTECT = 1U << 21;
inline constexpr std::uint32_t ENDURE = 1U << 22;
inline constexpr std::uint32_t DESTINY_BOND = 1U << 23;
inline constexpr std::uint32_t IDENTIFIED = 1U << 24;
inline constexpr std::uint32_t LOCK_ON = 1U << 25; ///< the opponent has locked on to it
inline constexpr std::uint32_t BIDE = 1U << 26;
inline constexpr std::uint32_t RAGE = 1U << 27;
inline constexpr std::uint32_t TRANSFORMED = 1U << 28;
inline constexpr std::uint32_t IN_LOOP = 1U << 29; ///< effectiveness is told once, not each hit
inline constexpr std::uint32_t GEN1_LOST_TURN = 1U << 30;

inline constexpr int PERISH_TURNS = 4;

constexpr bool has(std::uint32_t word, std::uint32_t flags) {
    return (word & flags) != 0;
}

int roll_confusion(Random& random);
int roll_rampage_turns(Random& random, bool long_rampage);
int roll_rampage_confusion(Random& random, bool long_rampage); ///< at its end
bool rolls_confusion_hit(Random& random);                      ///< the battler hurts itself
int roll_disable(Random& random, bool can_be_short);           ///< one turn
int roll_encore(Random& random);
bool rolls_attract_immobile(Random& random);
int roll_trap_turns(Random& random);
int roll_gen1_trap_turns(Random& random);

constexpr int trap_damage(int max_hp) {
    return std::max(max_hp / 16, 1);
}
constexpr int leech_seed_damage(int max_hp) {
    return std::max(max_hp / 8, 1);
}
constexpr int quarter_damage(int max_hp) {
    return std::max(max_hp / 4, 1);
}
constexpr int half_damage(int max_hp) {
    return std::max(max_hp / 2, 1);
}

/// A quarter, as far as one byte holds it.
constexpr int substitute_hp_for(int max_hp) {
    return max_hp >> 2 & 0xFF;
}

} // namespace Gen2Substatus

} // namespace tavrel
