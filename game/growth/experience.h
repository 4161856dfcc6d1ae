#pragma once

#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/stats.h"

namespace tavrel {

class Gen2Rules;

/// How experience becomes levels, and what a defeated creature is worth.
namespace Gen2Experience {

inline constexpr int GROWTH_MEDIUM_FAST = 0; ///< also for numbers that name no curve
inline constexpr int GROWTH_SLIGHTLY_FAST = 1;
inline constexpr int GROWTH_SLIGHTLY_SLOW = 2;
inline constexpr int GROWTH_MEDIUM_SLOW = 3;
inline constexpr int GROWTH_FAST = 4;
inline constexpr int GROWTH_SLOW = 5;

inline constexpr int MAX_LEVEL = Gen2Layout::MAX_LEVEL;
inline constexpr int MAX_EXP = 0xFFFFFF;

/// Experience at the start of a level from 1 to 100. A bar that fills towards the level after 100
/// asks with `past_maximum`.
int total_exp_at(int growth_rate, int level, const Gen2Rules& rules, bool past_maximum = false);

int level_for_exp(int growth_rate, int exp);

/// Whether somebody of that level can have so much, under whichever rules he came to it.
bool fits_level(int growth_rate, int level, int exp);

/// What comes next to `exp` of all that fits the level.
int moved_to_level(int growth_rate, int level, int exp);

/// What adds half again.
struct AwardBonuses {
    bool traded = false, trainer_battle = false, lucky_egg = false;
};

/// What one creature earns for a defeated one.
int award_for(int level, int base_exp, AwardBonuses bonuses = {});

/// What the defeated creature yields.
struct Yield {
    StatExp stats;
    int base_exp = 0;
    bool operator==(const Yield&) const = default;
};

/// One recipient's part; `halved` when another half goes to holders of the sharing item.
Yield shared_block(const Yield& defeated, bool halved, int recipients);

} // namespace Gen2Experience

} // namespace tavrel
