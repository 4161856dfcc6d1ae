#pragma once

#include <string>

namespace tavrel {

/// A number as pages print it: at least so many cells, filled from the left. Below 0 counts as 0.
std::string padded_number(int number, int cells, char fill = ' ');

/// "¥" and the amount in seven cells, or as few as it needs.
std::string money_string(int amount, bool left_align = false);
inline std::string coin_string(int coins) {
    return padded_number(coins, 4);
}

} // namespace tavrel
