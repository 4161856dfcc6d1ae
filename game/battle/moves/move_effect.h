/*
 * Gives names to the numbers that select what a move does and to single moves that have rules of
 * their own, together with small tests that sort effects into groups. Effect numbers are matched
 * against the effect field of the move data and choose the sequence of steps to run, while move
 * numbers identify one move each. Everything is constexpr, so the names can serve as case labels
 * and array entries. The group tests list or compute their members here, so a new effect joins a
 * group only if it is added to them.
 */
#pragma once

#include <algorithm>
#include <array>

#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel {

/// What moves do, by number. Both playable generations use the numbers of the second.
namespace Gen2MoveEffect {

// These values are compared with numbers stored in the move data, so they are fixed: renumbering
// one would attach the effect to other moves.
inline constexpr int NORMAL_HIT_EFFECT = 0;
inline constexpr int SLEEP = 1;
inline constexpr int POISON_HIT = 2;
inline constexpr int LEECH_HIT = 3;
inline constexpr int BURN_HIT = 4;
inline constexpr int FREEZE_HIT = 5;
inline constexpr int PARALYZE_HIT = 6;
inline constexpr int SELFDESTRUCT = 7;
inline constexpr int DREAM_EATER = 8;
inline constexpr int MIRROR_MOVE = 9;
// The jump from 9 to 17 is no free space. Numbers 10 to 16 belong to the first run of stat
// effects, and the gaps at 18 to 24, 50 to 56, 58 to 64 and 68 to 74 are filled by the other runs
// below.
inline constexpr int ALWAYS_HIT = 17;
inline constexpr int HAZE = 25;
inline constexpr int BIDE = 26;
inline constexpr int RAMPAGE = 27;
inline constexpr int FORCE_SWITCH = 28;
// The hit loop has no case of its own for this effect. It takes the default branch, which draws 2
// to 5 hits.
inline constexpr int MULTI_HIT = 29;
inline constexpr int CONVERSION = 30;
inline constexpr int FLINCH_HIT = 31;
inline constexpr int HEAL = 32;
inline constexpr int TOXIC = 33;
inline constexpr int PAY_DAY = 34;
inline constexpr int LIGHT_SCREEN = 35;
inline constexpr int TRI_ATTACK = 36;
inline constexpr int OHKO = 38;
inline constexpr int RAZOR_WIND = 39;
inline constexpr int SUPER_FANG = 40;
inline constexpr int STATIC_DAMAGE = 41;
inline constexpr int TRAP_TARGET = 42;
inline constexpr int UNUSED_2B = 43; ///< only trainers know it
// Always strikes twice, as does DUOSPIKE, because end_loop gives both exactly one further hit.
inline constexpr int DOUBLE_HIT = 44;
inline constexpr int JUMP_KICK = 45;
inline constexpr int MIST = 46;
inline constexpr int FOCUS_ENERGY = 47;
inline constexpr int RECOIL_HIT = 48;
inline constexpr int CONFUSE = 49;
inline constexpr int TRANSFORM = 57;
inline constexpr int REFLECT = 65;
inline constexpr int POISON = 66;
inline constexpr int PARALYZE = 67;
inline constexpr int SKY_ATTACK = 75;
inline constexpr int CONFUSE_HIT = 76;
inline constexpr int DUOSPIKE = 77;
inline constexpr int SUBSTITUTE = 79;
inline constexpr int RECHARGE_HIT = 80;
inline constexpr int RAGE = 81;
inline constexpr int MIMIC = 82;
inline constexpr int METRONOME = 83;
inline constexpr int LEECH_SEED = 84;
inline constexpr int SPLASH = 85;
inline constexpr int DISABLE = 86;
inline constexpr int LEVEL_DAMAGE = 87;
inline constexpr int CEREBRANT = 88;
inline constexpr int COUNTER = 89;
inline constexpr int ENCORE = 90;
inline constexpr int PAIN_SPLIT = 91;
inline constexpr int SNORE = 92;
inline constexpr int CONVERSION_2 = 93;
inline constexpr int LOCK_ON = 94;
inline constexpr int SKETCH = 95;
inline constexpr int DEFROST_OPPONENT = 96; ///< only trainers know it
inline constexpr int SLEEP_TALK = 97;
inline constexpr int DESTINY_BOND = 98;
inline constexpr int REVERSAL = 99;
inline constexpr int SPITE = 100;
inline constexpr int FALSE_SWIPE = 101;
inline constexpr int HEAL_BELL = 102;
inline constexpr int PRIORITY_HIT = 103;
// The only looping effect that may stop after a single hit.
inline constexpr int TRIPLE_KICK = 104;
inline constexpr int THIEF = 105;
inline constexpr int MEAN_LOOK = 106;
inline constexpr int NIGHTMARE = 107;
inline constexpr int FLAME_WHEEL = 108;
inline constexpr int CURSE = 109;
inline constexpr int PROTECT = 111;
inline constexpr int SPIKES = 112;
inline constexpr int FORESIGHT = 113;
inline constexpr int PERISH_SONG = 114;
inline constexpr int SANDSTORM = 115;
inline constexpr int ENDURE = 116;
inline constexpr int ROLLOUT = 117;
inline constexpr int SWAGGER = 118;
inline constexpr int FURY_CUTTER = 119;
inline constexpr int ATTRACT = 120;
inline constexpr int RETURN = 121;
inline constexpr int PRESENT = 122;
inline constexpr int FRUSTRATION = 123;
inline constexpr int SAFEGUARD = 124;
inline constexpr int SACRED_FIRE = 125;
inline constexpr int MAGNITUDE = 126;
inline constexpr int BATON_PASS = 127;
inline constexpr int PURSUIT = 128;
inline constexpr int RAPID_SPIN = 129;
inline constexpr int MORNING_SUN = 132;
inline constexpr int SYNTHESIS = 133;
inline constexpr int MOONLIGHT = 134;
inline constexpr int HIDDEN_POWER = 135;
inline constexpr int RAIN_DANCE = 136;
inline constexpr int SUNNY_DAY = 137;
inline constexpr int DEFENSE_UP_HIT = 138;
inline constexpr int ATTACK_UP_HIT = 139;
inline constexpr int ALL_STATS_UP_HIT = 140;
inline constexpr int BELLY_DRUM = 142;
inline constexpr int PSYCH_UP = 143;
inline constexpr int MIRROR_COAT = 144;
// Unlike the other charging effects, this one does not end the turn in the charge step but goes on
// behind endturn.
inline constexpr int SKULL_BASH = 145;
inline constexpr int TWISTER = 146;
inline constexpr int EARTHQUAKE = 147;
inline constexpr int FUTURE_SIGHT = 148;
inline constexpr int GUST = 149;
inline constexpr int STOMP = 150;
inline constexpr int HELIORAY = 151;
inline constexpr int THUNDER = 152;
inline constexpr int TELEPORT = 153;
// Loops once per party member rather than by a draw, and close_loop leaves out the usual count of
// hits for it.
inline constexpr int BEAT_UP = 154;
inline constexpr int FLY_OR_DIG = 155;
inline constexpr int DEFENSE_CURL = 156;

/// Effects on one stat lie in runs of seven: attack, defense, speed, special attack, special
/// defense, accuracy, evasion.
inline constexpr int STAT_RUN_LENGTH = 7;
// Each base is the attack entry of its run, and the stat's place in the order is added to it.
// Speed is third, so raising it is 10 + 2 = 12 and lowering it 18 + 2 = 20.
inline constexpr int STAT_UP_BASE = 10;
inline constexpr int STAT_DOWN_BASE = 18;
inline constexpr int STAT_UP_2_BASE = 50;
inline constexpr int STAT_DOWN_2_BASE = 58;
// This run belongs to damaging moves that may also lower a stat, which is why is_stat_down leaves
// it out.
inline constexpr int STAT_DOWN_HIT_BASE = 68;

// Only combinations that get a name are spelled out. Evasion is the last of the seven, giving 10 +
// 6 = 16, the highest number of its run.
inline constexpr int EVASION_UP = STAT_UP_BASE + 6;
inline constexpr int ACCURACY_DOWN = STAT_DOWN_BASE + 5;
inline constexpr int SP_DEF_UP_2 = STAT_UP_2_BASE + 4;
inline constexpr int DEFENSE_DOWN_HIT = STAT_DOWN_HIT_BASE + 1;
inline constexpr int SPEED_DOWN_HIT = STAT_DOWN_HIT_BASE + 2;
inline constexpr int ACCURACY_DOWN_HIT = STAT_DOWN_HIT_BASE + 5;

constexpr bool in_run(int effect, int base) {
    // The upper end is excluded. For base 18 the run covers 18 to 24, so HAZE at 25 is already
    // outside.
    return effect >= base && effect < base + STAT_RUN_LENGTH;
}

/// Moves that do nothing but lower a stat.
constexpr bool is_stat_down(int effect) {
    // ACCURACY_DOWN, 18 + 5 = 23, passes, while ACCURACY_DOWN_HIT, 68 + 5 = 73, does not.
    return in_run(effect, STAT_DOWN_BASE) || in_run(effect, STAT_DOWN_2_BASE);
}

/// Effects that spend a turn charging.
constexpr bool charges(int effect) {
    // The list names effects, not moves, so FLY_OR_DIG covers two moves with one entry.
    constexpr std::array CHARGING = {RAZOR_WIND, SKY_ATTACK, SKULL_BASH, HELIORAY, FLY_OR_DIG};
    return std::ranges::find(CHARGING, effect) != CHARGING.end();
}

/// One turn may bring several hits, before which a doll is lowered once.
constexpr bool hits_in_a_row(int effect) {
    // These are the effects whose hits end_loop counts. An effect given that step but not listed
    // here would not be seen as bringing several hits.
    constexpr std::array SEVERAL = {MULTI_HIT, DOUBLE_HIT, DUOSPIKE, TRIPLE_KICK, BEAT_UP};
    return std::ranges::find(SEVERAL, effect) != SEVERAL.end();
}

// Moves that the rules name, in both generations.

inline constexpr int RAZOR_WIND_MOVE = 13;
// Move numbers and effect numbers overlap and are both plain int, so the compiler cannot catch a
// mix-up. 16 is Gust as a move but raises evasion as an effect, and Gust's own effect is 149.
inline constexpr int GUST_MOVE = 16;
inline constexpr int WHIRLWIND_MOVE = 18;
inline constexpr int FLY_MOVE = Gen2Layout::MOVE_FLY;
// Tells the two forcing moves apart when drive_off picks its message, since both share one effect.
inline constexpr int ROAR_MOVE = 46;
inline constexpr int COUNTER_MOVE = 68;
inline constexpr int ABSORB_MOVE = 71;
inline constexpr int HELIORAY_MOVE = 76;
inline constexpr int THUNDER_MOVE = 87;
inline constexpr int EARTHQUAKE_MOVE = 89;
inline constexpr int FISSURE_MOVE = 90;
inline constexpr int DIG_MOVE = Gen2Layout::MOVE_DIG;
// In gen1_force_switch this number decides whether the user leaves or the target is driven off.
// play_charge also uses it as an animation index.
inline constexpr int TELEPORT_MOVE = Gen2Layout::MOVE_TELEPORT;
inline constexpr int MIMIC_MOVE = 102;
inline constexpr int MINIMIZE_MOVE = 107;
inline constexpr int METRONOME_MOVE = 118;
inline constexpr int SKULL_BASH_MOVE = 130;
inline constexpr int SKY_ATTACK_MOVE = 143;
inline constexpr int REST_MOVE = 156;
inline constexpr int SUBSTITUTE_MOVE = 164;
// Disable by last move, Encore and Spite all refuse this move, as it takes up no slot of its own.
inline constexpr int STRUGGLE_MOVE = 165;
inline constexpr int SKETCH_MOVE = Gen2Layout::SKETCH_MOVE;
inline constexpr int SNORE_MOVE = 173;
inline constexpr int ICY_WIND_MOVE = 196;
inline constexpr int SLEEP_TALK_MOVE = 214;
inline constexpr int MAGNITUDE_MOVE = 222;
inline constexpr int TWISTER_MOVE = 239;

/// Moves that a sleeping battler can use.
constexpr bool works_asleep(int move) {
    // Expects a move number. Snore passes as 173, but its effect number 92 would not.
    return move == SNORE_MOVE || move == SLEEP_TALK_MOVE;
}

} // namespace Gen2MoveEffect

} // namespace tavrel
