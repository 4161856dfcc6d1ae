#pragma once

#include <string>

#include "game/world/state/world_values.h"

namespace tavrel {

/// The dial on which an amount of money is set, digit by digit.
class Gen2WorldMoneyDial {
public:
    static constexpr int DIGITS = 6, MAXIMUM = WorldValues::MAX_BALANCE;

    int value() const { return value_; }
    int cursor() const { return cursor_; } ///< 0 is the highest digit
    std::string amount_string() const;     ///< "¥000500"

    void turn(int steps); ///< up or down; the higher digits follow
    void move(int steps); ///< left or right

private:
    int value_ = 0;
    int cursor_ = DIGITS - 1;
};

} // namespace tavrel
