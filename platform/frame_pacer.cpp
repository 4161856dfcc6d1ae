#include "platform/frame_pacer.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {
// To know the display. A few pictures may queue before it holds anyone back.
constexpr int HURRIED_PICTURES = 8, HELD_PICTURES = 12, MOST_PICTURES = 120;
constexpr double HURRY = 0.9; // of a refresh interval
constexpr double STRAY = 0.5; // of the same, for all held pictures together: a machine may be busy

// Were the program slower than the display, a refresh without a new picture would come now and
// then. A hair faster, it is held back soon.
constexpr double HAIR = 0.999;
constexpr double ANOTHER_PACE = 0.3; // as a share of the usual one
constexpr int MOST_STRAYS = 3, EVENED_TICKS = 64;
constexpr double LONGEST_GAP = 0.04; // between two ticks: the sound has enough for 0.05

// Seconds of rest that a change makes up for. What blinks now and then never gets beyond one, and a
// walk, which may change only every second frame of the handheld, keeps two.
constexpr double WORTH_OF_CHANGE = 0.05;
} // namespace

void FramePacer::set_refresh_rate(double hertz) {
    if (hertz > 1 && hertz != refresh_rate_) {
        refresh_rate_ = hertz;
        waits_ = Waits::UNKNOWN;
        tried_ = held_back_ = hurried_ = 0;
    }
}

double FramePacer::interval() const {
    return is_capped() ? 1.0 / cap_ : HAIR / refresh_rate_;
}

double FramePacer::begin_tick() {
    const double seconds = std::max(due_ - last_due_, 0.0); // a new pace may have come between
    last_due_ = due_;
    return evened(seconds);
}

/// A display that is slower than it says sets the pace by when it tells of its pictures, now a
/// little early, now a little late, and one that is fast has to wait for some. A FrameClock would
/// take that for another display each time: it hears of whole ticks only.
double FramePacer::evened(double seconds) {
    untold_ += seconds;
    if (std::abs(seconds - usual_) < ANOTHER_PACE * usual_) {
        strays_ = 0;
        usual_ += (seconds - usual_) / EVENED_TICKS;
    } else if (seconds > 0 && ++strays_ == MOST_STRAYS) {
        strays_ = 0;
        usual_ = seconds;
    }
    const double whole = std::max(std::round(untold_ / usual_), 1.0) * usual_;
    const double told = whole - untold_ > usual_ / 2 ? std::max(untold_, 0.0) : whole;
    untold_ -= told;
    return told;
}

bool FramePacer::wants_picture(bool changed) {
    moving_ =
        std::clamp(moving_ + (changed ? WORTH_OF_CHANGE : -interval()), 0.0, 2 * WORTH_OF_CHANGE);
    return !is_capped() &&
           (!knows_display() || (waits_ == Waits::YES && moving_ > WORTH_OF_CHANGE));
}

double FramePacer::next_tick(double now) {
    due_ = std::clamp(last_due_ + interval(), now, now + 2 * interval());
    return due_;
}

double FramePacer::after_picture(double now) {
    if (!knows_display() && !is_capped()) {
        watch_display(now);
    }
    next_tick(now);
    if (is_capped() || waits_ == Waits::NO) {
        return due_;
    }
    const double early = std::clamp(LONGEST_GAP - interval(), 0.0, interval());
    return knows_display() ? std::max(due_ - early, now) : now;
}

void FramePacer::watch_display(double now) {
    hurried_ = (now - last_picture_) * refresh_rate_ < HURRY ? hurried_ + 1 : 0;
    last_picture_ = now;
    const double refreshes = (now - held_since_) * refresh_rate_;
    if (std::abs(refreshes - ++held_back_) > STRAY) {
        held_since_ = now;
        held_back_ = 0;
    }
    if (held_back_ >= HELD_PICTURES) {
        waits_ = Waits::YES;
    } else if (hurried_ >= HURRIED_PICTURES || ++tried_ >= MOST_PICTURES) {
        waits_ = Waits::NO;
    }
}

} // namespace tavrel
