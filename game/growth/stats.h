#pragma once

#include <array>
#include <cstdint>

#include "game/data/records/gen2_save_mon.h"
#include "game/data/records/stat_values.h"

namespace tavrel {

inline constexpr std::array STAGED_STATS = {Stat::ATTACK, Stat::DEFENSE, Stat::SPEED,
                                            Stat::SP_ATTACK, Stat::SP_DEFENSE};

/// What training has added, 0 to 65535 each. "special" serves both special stats.
using StatExp = Gen2SaveMon::StatExp;

/// How stats come about, the same in the first two generations.
///
/// The inborn part of a creature is one word of four DVs, each from 0 to 15: from the highest
/// digit down attack, defense, speed and special. That of HP is made of their lowest bits.
namespace Gen2Stats {

inline constexpr int MAX_STAT_VALUE = 999;
inline constexpr int MAX_DV = 15;
inline constexpr int PERFECT_DVS = Gen2SaveMon::PERFECT_DVS;
inline constexpr int SHINY_DVS = 0xEAAA; ///< what creatures get that must be shiny
inline constexpr int MAX_STAT_EXP = 65535;
inline constexpr int MIN_STAGE = -6, MAX_STAGE = 6;

constexpr int attack_dv(int dvs) {
    return dvs >> 12 & MAX_DV;
}
constexpr int defense_dv(int dvs) {
    return dvs >> 8 & MAX_DV;
}
constexpr int speed_dv(int dvs) {
    return dvs >> 4 & MAX_DV;
}
constexpr int special_dv(int dvs) {
    return dvs & MAX_DV;
}
int hp_dv(int dvs);

/// Each is held within 0 to 15.
int pack_dvs(int attack, int defense, int speed, int special);

bool is_shiny(int dvs);

/// Which letter the letter species has: 1 to 26.
int glyvane_letter(int dvs);

/// The smallest whole number from 1 to 255 whose square reaches the value; 255 if none does.
int square_root(int value);

int calculate(int base, int dv, int stat_exp, int level, bool is_hp = false);
StatValues all_stats(const StatValues& base, int dvs, const StatExp& stat_exp, int level);

/// A stat at a stage from -6 to 6: 1 to 999.
int apply_stage(int value, int stage);

/// What a stage multiplies by. Accuracy goes by it too.
struct StageMultiplier {
    int numerator, denominator;
};
StageMultiplier stage_multiplier(int stage);

} // namespace Gen2Stats

} // namespace tavrel
