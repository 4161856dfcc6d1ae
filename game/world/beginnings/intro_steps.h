#pragma once

#include <functional>
#include <span>
#include <vector>

#include "game/data/graphics/fades.h"

namespace tavrel {

/// How the looks of a new game follow each other: fades, pictures that slide in, and waits. Each
/// step has a palette order and a column for the picture.
///
///     steps.fade_to_black();
///     steps.start([this] { open_clock(); });
///
/// The owner steps it once a frame, shows order() and column(), and takes no buttons meanwhile.
class IntroSteps {
public:
    static constexpr int KEEP = -1; ///< as it is
    static constexpr int PICTURE_COLUMN = 6;

    // What is to follow. Nothing runs before start().

    void push(int order, int column, int frames);
    void wait(int frames) { push(KEEP, KEEP, frames); }
    void fade_to_black() { fade(Gen2WorldPalette::FADE_TO_BLACK_ORDERS); }
    void fade_from_black() { fade(Gen2WorldPalette::FADE_FROM_BLACK_ORDERS); }
    void fade_to_white() { fade(std::span(Gen2WorldPalette::FADE_OUT_ORDERS).subspan(1)); }
    void fade_from_white() { fade(std::span(Gen2WorldPalette::FADE_IN_ORDERS).subspan(1)); }
    void fade_in_picture();
    void wipe_in_picture();
    void bring_in_picture(); ///< from the right edge

    /// How a picture makes room for a menu on its left.
    struct Slide {
        int aside, frames;   ///< its column then, and the frames on each
        bool leaves_at_once; ///< without resting where it stands
    };
    void slide_aside(const Slide& way);
    void slide_back(const Slide& way);

    /// Runs the steps and then calls `end`, in their last frame. With nothing to run at once. The
    /// first step shows from now on.
    void start(std::function<void()> end);
    void advance_frame();

    bool running() const { return running_; }
    int order() const { return order_; }
    int column() const { return column_; } ///< in cells
    int frames_left() const;

private:
    struct Step {
        int order, column, frames;
    };

    void fade(std::span<const int> orders, int frames = 8);
    void slide(int from, int to, int frames);
    void show_step();
    void finish();

    std::vector<Step> steps_;
    std::size_t step_ = 0;
    int frame_ = 0; ///< of the step
    bool running_ = false;
    std::function<void()> end_;
    int order_ = Gen2WorldPalette::FADE_IDENTITY, column_ = PICTURE_COLUMN;
};

} // namespace tavrel
