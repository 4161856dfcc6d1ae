/*
 * Queues the fades, slides and waits of a new game as steps of colour order, picture column and
 * length, and plays them back one frame at a time. The push methods only append; advance_frame()
 * applies the current step through sync() on that step's first frame and then counts it down.
 * order_ and column_ outlast the queue, so a step that holds KEEP shows whatever came before it.
 */
#include "game/render/page/intro_presentation.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr int FADE_FRAMES = 8, PICTURE_FADE_FRAMES = 10, WIPE_FRAMES = 16;
constexpr int WIPE_START = 119, WIPE_STEP = 8;

} // namespace

void Gen2IntroPresentation::push_delay(int frames) {
    if (frames > 0) {
        steps_.push_back({KEEP, KEEP, frames});
    }
}

void Gen2IntroPresentation::push_orders(std::initializer_list<int> orders, int frames) {
    for (const int order : orders) {
        steps_.push_back({order, KEEP, frames});
    }
}

// Both ends are included: from 6 to 13 makes eight steps, and from 13 to 6 as many the other way.
void Gen2IntroPresentation::push_columns(int from, int to, int frames) {
    const int step = to < from ? -1 : 1;
    for (int column = from; column != to + step; column += step) {
        steps_.push_back({KEEP, column, frames});
    }
}

void Gen2IntroPresentation::push_fade_out_black() {
    push_orders({0xE4, 0xF9, 0xFE, 0xFF}, FADE_FRAMES);
}

void Gen2IntroPresentation::push_fade_in_black() {
    push_orders({0xFF, 0xFE, 0xF9, 0xE4}, FADE_FRAMES);
}

void Gen2IntroPresentation::push_fade_out_white() {
    push_orders({0x90, 0x40, 0x00}, FADE_FRAMES);
}

void Gen2IntroPresentation::push_fade_in_white() {
    push_orders({0x40, 0x90, 0xE4}, FADE_FRAMES);
}

void Gen2IntroPresentation::push_fade_in_picture() {
    push_orders({0x54, 0xA8, 0xFC, 0xF8, 0xF4, 0xE4}, PICTURE_FADE_FRAMES);
}

// One frame passes before the plain order is set, and 15 more follow, so the queue lasts the 16
// frames in which wipe_edge() goes from 119 down to 0.
void Gen2IntroPresentation::push_wipe_in_picture() {
    push_delay(1);
    push_orders({PLAIN_ORDER}, WIPE_FRAMES - 1);
}

void Gen2IntroPresentation::push_move_picture(bool aside) {
    constexpr int FRAMES = 5;
    push_columns(aside ? HOME_COLUMN : ASIDE_COLUMN, aside ? ASIDE_COLUMN : HOME_COLUMN, FRAMES);
}

void Gen2IntroPresentation::push_gen1_move_picture(bool aside) {
    constexpr int FRAMES = 3;
    // Starts one column past the present one, unlike push_move_picture(): six steps from 7 to 12,
    // or from 11 to 6, 18 frames in all.
    push_columns(aside ? HOME_COLUMN + 1 : GEN1_ASIDE_COLUMN - 1,
                 aside ? GEN1_ASIDE_COLUMN : HOME_COLUMN, FRAMES);
}

void Gen2IntroPresentation::push_gen1_enter_picture() {
    constexpr int EDGE = 20;
    steps_.push_back({KEEP, EDGE, 1});
    steps_.push_back({PLAIN_ORDER, EDGE, 1});
    push_columns(EDGE - 1, HOME_COLUMN, 1);
}

void Gen2IntroPresentation::clear() {
    steps_.clear();
    step_ = 0;
    frame_ = 0;
}

void Gen2IntroPresentation::sync() {
    if (finished() || frame_ != 0) {
        return;
    }
    const Step& step = steps_[step_];
    order_ = step.order == KEEP ? order_ : step.order;
    column_ = step.column == KEEP ? column_ : step.column;
}

void Gen2IntroPresentation::advance_frame() {
    if (finished()) {
        return;
    }
    sync();
    if (++frame_ >= steps_[step_].frames) {
        ++step_;
        frame_ = 0;
    }
}

int Gen2IntroPresentation::frames_left() const {
    // The frames of the current step that have passed come off its full length.
    int frames = -frame_;
    for (std::size_t step = step_; step < steps_.size(); ++step) {
        frames += steps_[step].frames;
    }
    return frames;
}

int Gen2IntroPresentation::wipe_edge(int frame) {
    return std::max(WIPE_START - std::max(frame, 0) * WIPE_STEP, 0);
}

} // namespace tavrel
