/*
 * Formats numbers, money, shares and times for pages of fixed width, with padded_number as the
 * common base.
 */
#include "game/data/text/number_text.h"

#include <algorithm>

namespace tavrel {

std::string padded_number(int number, int cells, char fill) {
    std::string digits = std::to_string(std::max(number, 0));
    const auto missing = static_cast<std::size_t>(std::max(cells, 0));
    // A number with more digits than cells is kept whole, not cut.
    return digits.size() < missing ? std::string(missing - digits.size(), fill) + digits : digits;
}

std::string money_string(int amount, bool left_align) {
    constexpr std::size_t DIGITS = 6;
    const std::string digits = padded_number(amount, 0);
    // 1234 gets two blanks; beyond six digits the min keeps the unsigned subtraction from wrapping
    // around.
    const std::size_t blanks = left_align ? 0 : DIGITS - std::min(digits.size(), DIGITS);
    return std::string(blanks, ' ') + "¥" + digits;
}

std::string share_string(int part, int whole, int cells) {
    return padded_number(part, cells) + "/" + padded_number(whole, cells);
}

std::string clock_string(int hour, int minute) {
    constexpr int NOON = 12;
    // Hours 0 and 12 both print as 12, and 13 as " 1" with PM.
    return padded_number(hour % NOON == 0 ? NOON : hour % NOON, 2) + ":" +
           padded_number(minute, 2, '0') + (hour < NOON ? " AM" : " PM");
}

} // namespace tavrel
