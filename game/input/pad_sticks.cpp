/*
 * Filters raw axis positions into the moves that others are told of. `pushed_` keeps where each
 * axis is and `told_` what was last reported; move() stores the new position, judges both axes of
 * the stick by these two and reports just what changed.
 */
#include "game/input/pad_sticks.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tavrel {

namespace {

constexpr double SLACK = 0.1; ///< by which a pressed axis may weaken before it counts as let go
constexpr double UNPRESSED = AXIS_PRESS - 0.01;

std::size_t index(PadAxis axis) {
    return static_cast<std::size_t>(axis);
}

bool is_trigger(PadAxis axis) {
    return axis >= PadAxis::LEFT_TRIGGER;
}

/// The other axis of the same stick.
PadAxis across(PadAxis axis) {
    // Flipping the lowest bit pairs 0 with 1 and 2 with 3, so the order of PadAxis matters.
    // Triggers must not come here.
    return static_cast<PadAxis>(static_cast<int>(axis) ^ 1);
}

bool presses(double value) {
    return std::abs(value) >= AXIS_PRESS;
}

} // namespace

double PadSticks::strength(PadAxis axis) const {
    // The bonus keeps the lead from flickering: against a pressed axis at 0.7 the other needs more
    // than 0.8.
    return std::abs(pushed_[index(axis)]) + (presses(told_[index(axis)]) ? SLACK : 0);
}

double PadSticks::told_of(PadAxis axis) const {
    const double value = pushed_[index(axis)], told = told_[index(axis)];
    if (!is_trigger(axis) && strength(axis) < strength(across(axis))) {
        return std::clamp(value, -UNPRESSED, UNPRESSED);
    }
    // After 0.6 was told, 0.45 is reported as 0.5 and still presses; 0.38 is a release.
    const bool trembles = presses(told) && !presses(value) && value * told > 0 &&
                          std::abs(value) > AXIS_PRESS - SLACK;
    return trembles ? std::copysign(AXIS_PRESS, value) : value;
}

std::vector<PadSticks::Move> PadSticks::move(PadAxis axis, double value) {
    pushed_[index(axis)] = value;
    std::vector<Move> moves;
    const auto look_at = [&](PadAxis which, double now) {
        const double before = std::exchange(told_[index(which)], now);
        if (now != before) {
            moves.push_back({which, now, before});
        }
    };
    const double now = told_of(axis);
    if (is_trigger(axis)) {
        look_at(axis, now);
        return moves;
    }
    const double other = told_of(across(axis)); // by what was told before, as `now`
    look_at(axis, now);
    look_at(across(axis), other);
    // If x was told at 0.7 and y goes from 0.3 to 0.9, x drops to 0.49, and its release must
    // precede y's press.
    std::stable_partition(moves.begin(), moves.end(),
                          [](const Move& move) { return !presses(move.value); });
    return moves;
}

} // namespace tavrel
