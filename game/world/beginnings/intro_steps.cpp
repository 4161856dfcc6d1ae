/*
 * Plays a queue of steps, each holding a palette order and a column for some frames. The fill
 * methods only append; start() shows the first step, advance_frame() counts through them, and
 * finish() empties the queue and calls the end function.
 */
#include "game/world/beginnings/intro_steps.h"

#include <utility>

namespace tavrel {

namespace {

constexpr int NORMAL = Gen2WorldPalette::FADE_IDENTITY;

} // namespace

void IntroSteps::push(int order, int column, int frames) {
    // A step of 0 frames would never end, since advance_frame() counts up before it compares for
    // equality.
    if (frames > 0) {
        steps_.push_back({order, column, frames});
    }
}

void IntroSteps::fade(std::span<const int> orders, int frames) {
    for (const int order : orders) {
        push(order, KEEP, frames);
    }
}

void IntroSteps::fade_in_picture() {
    constexpr int ORDERS[] = {84, 168, 252, 248, 244, NORMAL};
    fade(ORDERS, 10);
}

void IntroSteps::wipe_in_picture() {
    push(KEEP, KEEP, 1);
    push(NORMAL, KEEP, 15);
}

void IntroSteps::slide(int from, int to, int frames) {
    const int step = from < to ? 1 : -1;
    // Both ends are included: from 19 to 6 makes 14 steps.
    for (int column = from; column != to + step; column += step) {
        push(KEEP, column, frames);
    }
}

void IntroSteps::slide_aside(const Slide& way) {
    slide(PICTURE_COLUMN + (way.leaves_at_once ? 1 : 0), way.aside, way.frames);
}

void IntroSteps::slide_back(const Slide& way) {
    slide(way.aside - (way.leaves_at_once ? 1 : 0), PICTURE_COLUMN, way.frames);
}

void IntroSteps::bring_in_picture() {
    constexpr int EDGE = 20;
    push(KEEP, EDGE, 1);
    push(NORMAL, EDGE, 1);
    slide(EDGE - 1, PICTURE_COLUMN, 1);
}

void IntroSteps::start(std::function<void()> end) {
    end_ = std::move(end);
    running_ = true;
    if (steps_.empty()) {
        finish();
    } else {
        show_step();
    }
}

void IntroSteps::show_step() {
    const Step& step = steps_[step_];
    order_ = step.order == KEEP ? order_ : step.order;
    column_ = step.column == KEEP ? column_ : step.column;
}

void IntroSteps::advance_frame() {
    if (!running_) {
        return;
    }
    if (frame_ == 0) {
        show_step();
    }
    if (++frame_ == steps_[step_].frames) {
        frame_ = 0;
        if (++step_ == steps_.size()) {
            finish();
        }
    }
}

void IntroSteps::finish() {
    // All is reset before `end` runs, so steps pushed there start a fresh queue.
    steps_.clear();
    step_ = 0;
    running_ = false;
    if (const auto end = std::exchange(end_, nullptr)) {
        end(); // and may start the next steps
    }
}

int IntroSteps::frames_left() const {
    // Takes off what the current step has used: 3 frames into steps of 10 and 8 leaves 15.
    int frames = -frame_;
    for (std::size_t i = step_; i < steps_.size(); ++i) {
        frames += steps_[i].frames;
    }
    return frames;
}

} // namespace tavrel
