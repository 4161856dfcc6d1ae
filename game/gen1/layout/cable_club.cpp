/*
 * Finds the text with which a cup turns down a party's levels, as a view into CUP_REFUSALS. An
 * empty answer also covers an unknown cup or no levels.
 */
#include "game/gen1/layout/cable_club.h"

#include <numeric>

namespace tavrel::Gen1Layout {

std::string_view cup_level_refusal(int cup, std::span<const int> levels) {
    if (cup < 0 || cup >= CUP_COUNT || levels.empty()) {
        return {};
    }
    const CupLevels& limits = CUP_LEVELS[static_cast<std::size_t>(cup)];
    const CupRefusals& refusals = CUP_REFUSALS[static_cast<std::size_t>(cup)];
    for (const int level : levels) {
        if (level > limits.maximum) {
            return refusals.maximum;
        }
        if (level < limits.minimum) {
            return refusals.minimum;
        }
    }
    // Cup 0 accepts 50, 50 and 55, exactly 155; one level more exceeds it.
    return std::accumulate(levels.begin(), levels.end(), 0) > limits.total ? refusals.total
                                                                           : std::string_view();
}

} // namespace tavrel::Gen1Layout
