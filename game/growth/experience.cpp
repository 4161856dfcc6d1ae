/*
 * Turns experience into levels and back, and reckons what a defeated creature gives. The questions
 * about levels rest on on_curve, an integer formula for each growth rate whose result stays within
 * 0 and MAX_EXP.
 */
#include "game/growth/experience.h"

#include <algorithm>

#include "game/options/rules.h"

namespace tavrel::Gen2Experience {

static_assert(Gen2Rules::MAX_LEVEL == MAX_LEVEL);

namespace {

/// Total at level n: cubic * n^3 / divisor + square * n^2 + linear * n - constant.
struct Curve {
    int cubic, divisor, square, linear, constant;
};

// Indexed by the GROWTH numbers, so the order must match them.
constexpr Curve CURVES[] = {
    {1, 1, 0, 0, 0},       // GROWTH_MEDIUM_FAST
    {3, 4, 10, 0, 30},     // GROWTH_SLIGHTLY_FAST
    {3, 4, 20, 0, 70},     // GROWTH_SLIGHTLY_SLOW
    {6, 5, -15, 100, 140}, // GROWTH_MEDIUM_SLOW
    {4, 5, 0, 0, 0},       // GROWTH_FAST
    {5, 4, 0, 0, 0},       // GROWTH_SLOW
};

int on_curve(int growth_rate, int level) {
    const bool known = growth_rate >= 0 && growth_rate < static_cast<int>(std::size(CURVES));
    const Curve& curve = CURVES[known ? growth_rate : GROWTH_MEDIUM_FAST];
    const int total = curve.cubic * level * level * level / curve.divisor +
                      curve.square * level * level + curve.linear * level - curve.constant;
    // A negative total wraps round to 24 bits: medium slow at level 1 gives 1 - 15 + 100 - 140 =
    // -54, which becomes 16777162.
    return total < 0 ? total & MAX_EXP : std::min(total, MAX_EXP);
}

} // namespace

int total_exp_at(int growth_rate, int level, const Gen2Rules& rules, bool past_maximum) {
    level = std::clamp(level, 1, past_maximum ? MAX_LEVEL + 1 : MAX_LEVEL);
    if (level == 1 && !rules.reproduces(Quirk::MEDIUM_SLOW_LEVEL_ONE_UNDERFLOW)) {
        return 0;
    }
    return on_curve(growth_rate, level);
}

int level_for_exp(int growth_rate, int exp) {
    int level = 1;
    // The first total asked for is that of level 2, so a wrapped one for level 1 cannot mislead
    // the search. On the medium fast curve 30 lies between 27 and 64, which is level 3.
    while (level < MAX_LEVEL && on_curve(growth_rate, level + 1) <= exp) {
        ++level;
    }
    return level;
}

bool fits_level(int growth_rate, int level, int exp) {
    const bool wrapped = level == 1 && exp == on_curve(growth_rate, 1);
    return wrapped || level_for_exp(growth_rate, exp) == level;
}

int moved_to_level(int growth_rate, int level, int exp) {
    if (fits_level(growth_rate, level, exp)) {
        return exp;
    }
    // Medium fast at level 5 spans 125 to 215, so 300 becomes 215 and 100 becomes 125.
    const int first = level > 1 ? on_curve(growth_rate, level) : 0;
    const int next = level < MAX_LEVEL ? on_curve(growth_rate, level + 1) : MAX_EXP + 1;
    return std::clamp(exp, first, next - 1);
}

int award_for(int level, int base_exp, AwardBonuses bonuses) {
    int award = base_exp * level / 7;
    for (const bool bonus : {bonuses.traded, bonuses.trainer_battle, bonuses.lucky_egg}) {
        // Bonuses compound: 64 * 20 / 7 is 182, one bonus makes it 273, two make it 409.
        award += bonus ? award / 2 : 0;
    }
    return std::clamp(award, 0, MAX_EXP);
}

Yield shared_block(const Yield& defeated, bool halved, int recipients) {
    const auto share = [&](int value) {
        // No recipients count as one, which avoids a division by zero.
        return (halved ? value / 2 : value) / std::max(recipients, 1);
    };
    const StatExp& stats = defeated.stats;
    return {{share(stats.hp), share(stats.attack), share(stats.defense), share(stats.speed),
             share(stats.special)},
            share(defeated.base_exp)};
}

} // namespace tavrel::Gen2Experience
