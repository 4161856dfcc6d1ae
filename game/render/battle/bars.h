#pragma once

#include <vector>

#include "game/gen2/layout/graphics/battle_screen.h"

namespace tavrel {

class Gen2Rules;

inline constexpr int HP_BAR_PIXELS = Gen2Layout::HP_BAR_PIXELS, EXP_BAR_PIXELS = 64;

/// How many pixels of a bar are lit. Who lives has at least one.
int bar_pixels(int current, int maximum, int length = HP_BAR_PIXELS);

/// How much of the EXP bar is lit, by the handheld's own arithmetic.
int exp_bar_pixels(int growth_rate, int level, int exp, const Gen2Rules& rules);

/// The HP bar on its way from one value to another: a pixel in every second frame.
class Gen2HpBarAnimation {
public:
    /// `off_by_one`: the handheld shows one HP too many on some short bars, which is a quirk that
    /// players may want (Quirk::SHORT_HP_BAR_NUMBER_OFF_BY_ONE).
    Gen2HpBarAnimation(int from, int to, int maximum, bool off_by_one);

    /// True in the frames in which it moves.
    bool advance_frame();

    bool finished() const { return pixels_ == target_; }
    int pixels() const { return pixels_; }
    int hp() const; ///< as the number beside it says meanwhile

private:
    int from_, to_, maximum_;
    bool off_by_one_;
    int pixels_, target_;
    int walked_; ///< HP that long bars have come to
    bool second_frame_ = false;
};

/// The EXP bar: it fills, stops at each new level until somebody lets it go on, and begins again.
class Gen2ExpBarAnimation {
public:
    /// One target for each bar that is filled on the way.
    Gen2ExpBarAnimation(int from, std::vector<int> targets);

    bool advance_frame(); ///< true in the frames in which it changes
    void resume();

    bool finished() const { return segment_ >= targets_.size(); }
    bool paused() const { return paused_; }
    bool segment_finished() const { return segment_finished_; } ///< in this frame
    int pixels() const { return pixels_; }

private:
    void start_segment();

    std::vector<int> targets_;
    std::size_t segment_ = 0;
    int pixels_;
    int lead_ = 0, delay_ = 0, steps_ = 0, frames_ = 0;
    bool segment_finished_ = false, empties_ = false, paused_ = false;
};

} // namespace tavrel
