/*
 * Turns presses into cursor moves or an answer, which starts a countdown that advance_frame() runs
 * down before it gives the answer out.
 */
#include "game/render/menu/yes_no.h"

#include <utility>

namespace tavrel {

YesNo::Press YesNo::press(Button button) {
    if (holding()) {
        return NOTHING;
    }
    if (button == Button::A || button == Button::B) {
        answer(button == Button::A && cursor_ == ON_YES);
        return ANSWERED;
    }
    const bool up = button == Button::UP;
    if (!up && button != Button::DOWN) {
        return NOTHING;
    }
    const int next = goes_round_ ? 1 - cursor_ : up ? ON_YES : ON_NO;
    return std::exchange(cursor_, next) == next ? NOTHING : MOVED;
}

void YesNo::answer(bool yes) {
    yes_ = yes;
    hold_ = HOLD_FRAMES;
}

std::optional<bool> YesNo::advance_frame() {
    // Counting down from 15, the fifteenth call returns the answer; further calls find 0 and
    // return nothing.
    return hold_ > 0 && --hold_ == 0 ? std::optional(yes_) : std::nullopt;
}

} // namespace tavrel
