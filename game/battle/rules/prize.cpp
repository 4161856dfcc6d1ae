/*
 * Splits a prize into quarters between the wallet and the mother, with each doubling capped at
 * 0xFFFFFF.
 */
#include "game/battle/rules/prize.h"

#include <algorithm>

namespace tavrel {

int double_reward(int amount) {
    return std::min(amount * 2, 0xFFFFFF);
}

PrizeMoney prize_money_split(int reward, bool amulet_coin, int mom_flags, int moms_money,
                             int max_money) {
    constexpr int SAVING_MASK = 7, ALL = 3;
    const int quarter = amulet_coin ? double_reward(reward) : reward;
    const int saving = moms_money < max_money ? std::min(mom_flags & SAVING_MASK, ALL) : 0;
    // Saving 3 means all four quarters. For a reward of 100, saving 2 gives 200 to each and 3
    // sends her 400; 400 is shown both times.
    const int quarters = saving == ALL ? 4 : saving;
    return {quarter * (4 - quarters), quarter * quarters, double_reward(double_reward(quarter)),
            static_cast<PrizeMoney::Line>(saving)};
}

} // namespace tavrel
