#include "platform/frame_pacer.h"

#include <algorithm>

namespace tavrel {

namespace {
constexpr int HURRIED_PICTURES = 8; // so many prove that the display does not wait: a few may queue
constexpr double HURRY = 0.9;       // of a refresh interval
} // namespace

void FramePacer::set_refresh_rate(double hertz) {
    if (hertz > 1 && hertz != refresh_rate_) {
        refresh_rate_ = hertz;
        display_waits_ = true;
        hurried_ = 0;
    }
}

double FramePacer::next_tick(double now) {
    hurried_ = now - last_ < HURRY / refresh_rate_ ? hurried_ + 1 : 0;
    last_ = now;
    if (hurried_ >= HURRIED_PICTURES) {
        display_waits_ = false;
    }
    double limit = display_waits_ ? 0 : refresh_rate_;
    if (cap_ > 0 && cap_ < refresh_rate_ - 1) {
        limit = cap_;
    }
    if (limit == 0) {
        return now;
    }
    due_ = std::max(due_ + 1 / limit, now);
    return due_;
}

} // namespace tavrel
