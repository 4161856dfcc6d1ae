/*
 * Derives a creature's stats from base values, DVs, training and level, and scales them by battle
 * stages. all_stats splits the packed DV word and runs calculate for each stat, which takes its
 * training bonus from square_root. All of it is whole-number arithmetic without state, so the
 * order of multiplying and dividing is part of the result.
 */
#include "game/growth/stats.h"

#include <algorithm>

namespace tavrel {

namespace {

// Indexed by stage + 6, so entry 6, 1/1, is the unchanged stat. Stage -1 is 66/100 and not two
// thirds: 300 becomes 198.
constexpr Gen2Stats::StageMultiplier STAGE_MULTIPLIERS[] = {
    {25, 100}, {28, 100}, {33, 100}, {40, 100}, {50, 100}, {66, 100}, {1, 1},
    {15, 10},  {2, 1},    {25, 10},  {3, 1},    {35, 10},  {4, 1},
};

constexpr int MAX_SQUARE_ROOT = 255;
constexpr int STAT_MIN_NORMAL = 5, STAT_MIN_HP = 10;
constexpr int GLYVANE_LETTER_DIVISOR = 10;
constexpr int SHINY_DV = 10, SHINY_ATTACK_BIT = 2;

} // namespace

namespace Gen2Stats {

int hp_dv(int dvs) {
    // Each lowest bit gets its own place, attack the highest: DVs of 15, 10, 10 and 10 give 8,
    // while 0xEAAA, all even, gives 0.
    return (attack_dv(dvs) & 1) << 3 | (defense_dv(dvs) & 1) << 2 | (speed_dv(dvs) & 1) << 1 |
           (special_dv(dvs) & 1);
}

int pack_dvs(int attack, int defense, int speed, int special) {
    int dvs = 0;
    for (const int dv : {attack, defense, speed, special}) {
        // Clamping keeps a value within its four bits, so it cannot spill into its neighbour's.
        dvs = dvs << 4 | std::clamp(dv, 0, MAX_DV);
    }
    return dvs;
}

bool is_shiny(int dvs) {
    return (attack_dv(dvs) & SHINY_ATTACK_BIT) != 0 && defense_dv(dvs) == SHINY_DV &&
           speed_dv(dvs) == SHINY_DV && special_dv(dvs) == SHINY_DV;
}

int glyvane_letter(int dvs) {
    int middle_bits = 0;
    for (const int dv : {attack_dv(dvs), defense_dv(dvs), speed_dv(dvs), special_dv(dvs)}) {
        // Takes the two middle bits of each DV, eight in all. 0xEAAA gives 3, 1, 1, 1, which is
        // 213, and 213 / 10 + 1 = 22; the highest value, 255, gives 26.
        middle_bits = middle_bits << 2 | (dv >> 1 & 3);
    }
    return middle_bits / GLYVANE_LETTER_DIVISOR + 1;
}

int square_root(int value) {
    int root = 1;
    while (root < MAX_SQUARE_ROOT && root * root < value) {
        ++root;
    }
    return root;
}

int calculate(int base, int dv, int stat_exp, int level, bool is_hp) {
    // At most 63: the root stops at 255, and 255 / 4 rounds down.
    const int trained = square_root(std::clamp(stat_exp, 0, MAX_STAT_EXP)) / 4;
    const int value = (base + std::clamp(dv, 0, MAX_DV)) * 2 + trained;
    const int least = is_hp ? level + STAT_MIN_HP : STAT_MIN_NORMAL;
    // Base 100, DV 15 and full training make 293; at level 100 that is 293 + 110 = 403 for HP and
    // 298 for others.
    return std::min(value * level / 100 + least, MAX_STAT_VALUE);
}

StatValues all_stats(const StatValues& base, int dvs, const StatExp& stat_exp, int level) {
    const int special = special_dv(dvs);
    StatValues stats;
    const auto reckon = [&](Stat stat, int dv, int trained) {
        stats[stat] = calculate(base[stat], dv, trained, level, stat == Stat::HP);
    };
    reckon(Stat::HP, hp_dv(dvs), stat_exp.hp);
    reckon(Stat::ATTACK, attack_dv(dvs), stat_exp.attack);
    reckon(Stat::DEFENSE, defense_dv(dvs), stat_exp.defense);
    reckon(Stat::SPEED, speed_dv(dvs), stat_exp.speed);
    reckon(Stat::SP_ATTACK, special, stat_exp.special);
    reckon(Stat::SP_DEFENSE, special, stat_exp.special);
    return stats;
}

StageMultiplier stage_multiplier(int stage) {
    return STAGE_MULTIPLIERS[std::clamp(stage, MIN_STAGE, MAX_STAGE) - MIN_STAGE];
}

int apply_stage(int value, int stage) {
    const auto [numerator, denominator] = stage_multiplier(stage);
    // The lower bound keeps small stats from vanishing: 3 at stage -6 would be 75 / 100 = 0 and
    // becomes 1.
    return std::clamp(value * numerator / denominator, 1, MAX_STAT_VALUE);
}

} // namespace Gen2Stats

} // namespace tavrel
