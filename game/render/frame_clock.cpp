/*
 * Turns the lengths of display ticks into a number of handheld frames to step. A tick first goes
 * through the display measurement, which smooths the interval and may set a divider. Frames then
 * come from counting intervals against that divider, or from collected seconds while there is
 * none. Both ways write the owed time, so the remainder carries over when the clock changes
 * between them.
 */
#include "game/render/frame_clock.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {

constexpr double RATE_WINDOW_SECONDS = 1.0;
constexpr double LOCK_TOLERANCE = 0.01; // between display and handheld, as a share of the divider
constexpr int LOCK_STEADY_TICKS = 12;
constexpr double LOCK_SPREAD = 0.08; // how much one tick may stray and still count as steady
constexpr int LOCK_MAX_DIVIDER = 8;
constexpr int LOCK_MISS_RUN = 3;
constexpr int MAX_HOST_STEPS = 4; // display intervals that one tick may stand for
constexpr double SLOWEST_SPEED = 0.01;
constexpr double SHORTEST_INTERVAL = 0.0001;

} // namespace

int FrameClock::tick(double seconds, double speed) {
    seconds = std::max(0.0, seconds); // a clock that was set back owes nothing
    // The floor on speed keeps a speed of 0 from dividing by zero.
    const int steps = watch(seconds, FRAME_SECONDS / std::max(speed, SLOWEST_SPEED));
    int frames = 0;
    if (divider_ > 0) {
        // With a divider of 2 and a phase of 1, a tick of 2 steps makes 3: one frame, with half a
        // frame still owed.
        phase_ += steps;
        frames = std::min(phase_ / divider_, MAX_CATCHUP_FRAMES);
        phase_ -= frames * divider_;
        owed_ = FRAME_SECONDS * phase_ / divider_;
    } else {
        owed_ = std::min(owed_ + seconds * speed, MAX_CATCHUP_FRAMES * FRAME_SECONDS);
        frames = static_cast<int>(owed_ / FRAME_SECONDS);
        owed_ = std::max(0.0, owed_ - frames * FRAME_SECONDS);
    }
    measure(seconds, frames);
    return frames;
}

/// Measures the display; answers how many of its intervals this tick stands for.
int FrameClock::watch(double seconds, double frame_seconds) {
    // A late tick still counts as steady: 50 ms at an interval of 16.7 ms are 3 steps of one
    // interval.
    const double passed = interval_ > 0 ? std::round(seconds / interval_) : 1;
    const int steps = static_cast<int>(std::clamp(passed, 1.0, double{MAX_HOST_STEPS}));
    const double host = seconds / steps;
    if (interval_ == 0 || std::abs(host - interval_) > LOCK_SPREAD * interval_) {
        ++misses_;
        // One or two odd ticks leave interval and lock alone; the third in a row starts the
        // measurement over.
        if (interval_ > 0 && misses_ < LOCK_MISS_RUN) {
            return steps;
        }
        misses_ = steady_ = divider_ = 0;
        interval_ = std::max(seconds, SHORTEST_INTERVAL);
        return 1;
    }
    misses_ = 0;
    interval_ += 0.25 * (host - interval_);
    steady_ = std::min(steady_ + 1, LOCK_STEADY_TICKS);
    if (steady_ == LOCK_STEADY_TICKS) {
        judge_lock(frame_seconds);
    }
    return steps;
}

void FrameClock::judge_lock(double frame_seconds) {
    // For a divider of 2 the ratio must lie between 1.98 and 2.02.
    const double per_frame = frame_seconds / interval_;
    const double divider = std::round(per_frame);
    if (divider < 1 || divider > LOCK_MAX_DIVIDER ||
        std::abs(per_frame - divider) > LOCK_TOLERANCE * divider) {
        divider_ = 0;
        return;
    }
    // An unchanged divider keeps its phase; under a new one the old count would mean another share
    // of a frame.
    if (static_cast<int>(divider) != divider_) {
        divider_ = static_cast<int>(divider);
        phase_ = 0;
    }
}

void FrameClock::measure(double seconds, int frames) {
    window_.seconds += seconds;
    window_.worst = std::max(window_.worst, seconds);
    window_.ticks += 1;
    window_.frames += frames;
    if (window_.seconds >= RATE_WINDOW_SECONDS) {
        rate_ = Rate{window_.ticks / window_.seconds, window_.frames / window_.seconds,
                     window_.worst * 1000, divider_};
        window_ = {};
    }
}

} // namespace tavrel
