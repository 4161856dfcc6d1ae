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

/// "  5/123": what is left of something.
std::string share_string(int part, int whole, int cells = 3);

/// "10:05 AM", for an hour from 0 to 23.
std::string clock_string(int hour, int minute);

} // namespace tavrel
