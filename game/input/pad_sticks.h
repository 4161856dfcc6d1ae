#pragma once

#include <array>
#include <vector>

#include "game/input/input_event.h"

namespace tavrel {

/// What the sticks of one pad mean to whoever takes them for directions.
///
/// Of a stick pushed askew only the stronger axis presses, and one that trembles about half way
/// presses once.
class PadSticks {
public:
    struct Move {
        PadAxis axis{};
        double value = 0, before = 0;
    };

    /// An axis is at `value` now, from -1 to 1. Answers what follows from that, releases first.
    std::vector<Move> move(PadAxis axis, double value);

private:
    double told_of(PadAxis axis) const;
    double strength(PadAxis axis) const;

    std::array<double, PAD_AXIS_COUNT> pushed_{}, told_{};
};

} // namespace tavrel
