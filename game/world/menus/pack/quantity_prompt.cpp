/*
 * Keeps a number between 1 and a maximum while buttons change it, and tells the caller when it is
 * confirmed or cancelled.
 */
#include "game/world/menus/pack/quantity_prompt.h"

#include <algorithm>

namespace tavrel {

// With none available the maximum is still 1, so the starting value of 1 is in range.
Gen2WorldQuantityPrompt::Gen2WorldQuantityPrompt(int available, bool goes_in_tens)
    : maximum_(std::max(available, 1)), goes_in_tens_(goes_in_tens) {}

Gen2WorldQuantityPrompt::Answer Gen2WorldQuantityPrompt::press(Button button) {
    switch (button) {
        case Button::A:
            return Answer::CONFIRMED;
        case Button::B:
            return Answer::CANCELLED;
        case Button::UP:
            value_ = value_ < maximum_ ? value_ + 1 : 1;
            break;
        case Button::DOWN:
            value_ = value_ > 1 ? value_ - 1 : maximum_;
            break;
        case Button::RIGHT:
            // Stops at the maximum instead of wrapping: with 25 it goes 1, 11, 21, 25.
            value_ = goes_in_tens_ ? std::min(value_ + PAGE_STEP, maximum_) : value_;
            break;
        case Button::LEFT:
            value_ = goes_in_tens_ ? std::max(value_ - PAGE_STEP, 1) : value_;
            break;
        default:
            break;
    }
    return Answer::PENDING;
}

} // namespace tavrel
