/*
 * Keeps an amount of money between 0 and the maximum and changes it by one decimal digit at a
 * time.
 */
#include "game/world/menus/talks/money_dial.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

std::string Gen2WorldMoneyDial::amount_string() const {
    return format_text("¥%06d", value_);
}

// With the cursor at 3 the loop runs for digits 5 and 4, so one step is worth 100.
void Gen2WorldMoneyDial::turn(int steps) {
    int step = 1;
    for (int digit = DIGITS - 1; digit > cursor_; --digit) {
        step *= 10;
    }
    value_ = std::clamp(value_ + steps * step, 0, MAXIMUM);
}

void Gen2WorldMoneyDial::move(int steps) {
    cursor_ = std::clamp(cursor_ + steps, 0, DIGITS - 1);
}

} // namespace tavrel
