#pragma once

#include <cmath>

#include "game/core/screen_frame.h"

namespace tavrel {

/// Counts quick taps on one spot. The third completes the gesture and starts anew.
class VellTapGesture {
public:
    static constexpr int TAPS = 3;
    static constexpr double WINDOW = 0.5; ///< seconds from one tap to the next
    static constexpr double RADIUS = 96;  ///< in the units of the given points

    bool tap(PointF point, double now) {
        const bool goes_on = count_ > 0 && now - last_time_ <= WINDOW &&
                             std::hypot(point.x - last_.x, point.y - last_.y) <= RADIUS;
        count_ = goes_on ? count_ + 1 : 1;
        last_time_ = now;
        last_ = point;
        if (count_ < TAPS) {
            return false;
        }
        reset();
        return true;
    }

    void reset() { *this = VellTapGesture(); }
    int count() const { return count_; }

private:
    int count_ = 0;
    double last_time_ = 0;
    PointF last_;
};

} // namespace tavrel
