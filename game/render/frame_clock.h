#pragma once

#include <optional>

#include "game/core/handheld.h"

namespace tavrel {

/// Turns display ticks into whole handheld frames.
///
/// The root owns one, calls tick() once per display tick and steps that many frames. On a steady
/// display whose rate is near a multiple of the handheld's, frames follow the display exactly;
/// otherwise owed time is collected and cut into frames.
class FrameClock {
public:
    static constexpr double FRAME_SECONDS = 1.0 / FRAMES_PER_SECOND;
    static constexpr int MAX_CATCHUP_FRAMES = 4;

    /// What the last whole second of ticks amounted to.
    struct Rate {
        double fps = 0;      ///< display ticks in a second
        double hardware = 0; ///< handheld frames in a second
        double worst_ms = 0; ///< the longest tick
        int lock = 0;        ///< display intervals per frame; 0 while time is collected
    };

    /// Frames to step now, with the game running `speed` times as fast as the handheld. A long tick
    /// gives at most MAX_CATCHUP_FRAMES; the rest is dropped.
    int tick(double seconds, double speed = 1.0);

    /// Share of the next frame that has already passed; smooth scrolling draws from it.
    double remainder() const { return owed_ / FRAME_SECONDS; }

    /// Forgets owed time and measurements, as after a pause.
    void reset() { *this = FrameClock(); }

    /// Nothing during the first second.
    const std::optional<Rate>& rate() const { return rate_; }

private:
    int watch(double seconds, double frame_seconds);
    void judge_lock(double frame_seconds);
    void measure(double seconds, int frames);

    struct Window {
        double seconds = 0, worst = 0;
        int ticks = 0, frames = 0;
    };

    double owed_ = 0;     // seconds towards the next frame
    double interval_ = 0; // smoothed length of a display interval; 0: not yet measured
    int steady_ = 0;      // ticks in a row that matched it
    int misses_ = 0;      // ticks in a row that did not
    int divider_ = 0;     // display intervals per frame while locked, else 0
    int phase_ = 0;       // display intervals counted towards the next frame
    Window window_;
    std::optional<Rate> rate_;
};

} // namespace tavrel
