#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "game/data/graphics/picture_data.h"

namespace tavrel {

/// Brings a creature's front picture to life, one handheld frame at a time.
///
/// What it shows is box(): for each of the 7 x 7 tiles of the picture's box the tile of the picture
/// strip to draw there (Gen2PicImage::animation_box_indices() draws it). The data that the
/// animation came from must outlive it.
class Gen2PicAnimation {
public:
    /// The occasion decides what is played, how fast, and when the creature cries.
    enum class Kind {
        MON_SLOW,
        MON_NORMAL,
        MON_MENU,
        MON_TRADE,
        MON_EVOLVE,
        MON_HATCH,
        MON_HOF,
        EGG1,
        EGG2
    };

    /// How the cry sounds that is due; most screens play it alike.
    enum class Cue { NONE, STEREO, WAIT, NO_WAIT };

    static constexpr int WAIT_FRAMES = 18;

    Gen2PicAnimation() = default; ///< finished from the start, as is one without a script
    explicit Gen2PicAnimation(PictureAnimation animation, Kind kind = Kind::MON_NORMAL,
                              bool mirrored = false);

    /// One frame. The cue is given in the frame in which the cry is due.
    Cue advance();

    bool finished() const { return finished_; }
    bool mirrored() const { return mirrored_; }

    /// Column by column; empty for one that has never run.
    std::span<const std::uint8_t> box() const { return {box_.data(), started_ ? box_.size() : 0}; }

private:
    enum class Step : std::uint8_t;
    static std::span<const Step> steps_of(Kind kind);

    void load(ByteView script, int speed);
    void run_script();
    void show_still();
    void show_frame(int frame);
    void next() { ++step_; }

    PictureAnimation animation_;
    std::span<const Step> steps_;
    std::size_t step_ = 0;
    int extra_frames_ = 0; ///< that the last step still takes
    int set_wait_ = 0;
    bool mirrored_ = false, started_ = false, finished_ = true;

    // The script that runs.
    ByteView script_;
    int speed_ = 0;
    std::size_t pair_ = 0; ///< of command and parameter
    int repeat_ = 0, wait_ = 0;
    bool ended_ = true;

    std::array<std::uint8_t, 49> box_{};
};

} // namespace tavrel
