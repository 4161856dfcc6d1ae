#pragma once

namespace tavrel {

/// Spaces the ticks evenly, whether something is drawn or not.
///
/// Each tick has a due time, one interval after the last, however late a timer fires, so that a
/// FrameClock can follow them. A display that holds the program back until its next refresh sets
/// the pace by itself as long as something is drawn. Pictures queue on the way to it: to keep one
/// in hand, whoever draws may begin the next tick up to an interval early.
///
/// All times are seconds of one steady clock.
class FramePacer {
public:
    /// Pictures in a second at most; 0: as the display refreshes.
    void set_cap(int frames_per_second) { cap_ = frames_per_second; }
    void set_refresh_rate(double hertz);

    /// A tick begins; the seconds that it stands for.
    double begin_tick();

    /// Asked after a tick, which may have changed what is shown: whether to draw in any case.
    /// Whether the display waits shows only in pictures that follow each other, and then it sets
    /// the pace of what moves, also where that stands still for a moment.
    bool wants_picture(bool changed);

    /// Asked after a tick: when the next one begins, if no picture is on its way.
    double next_tick(double now);

    /// Asked when a picture has reached the display: when the next tick begins, now or later.
    double after_picture(double now);

private:
    enum class Waits { UNKNOWN, YES, NO };

    bool knows_display() const { return waits_ != Waits::UNKNOWN; }
    bool is_capped() const { return cap_ > 0 && cap_ < refresh_rate_ - 1; }
    double interval() const;
    double evened(double seconds);
    void watch_display(double now);

    double refresh_rate_ = 60;
    int cap_ = 0;
    Waits waits_ = Waits::UNKNOWN;
    int tried_ = 0;     // pictures, to know the display
    int held_back_ = 0; // of them, in a row, one for each refresh
    int hurried_ = 0;   // in a row that no refresh can have held back
    double held_since_ = 0, last_picture_ = 0;
    double moving_ = 0;    // seconds in hand, of those that a change is worth
    double usual_ = 0.001; // length of a tick, once a few have shown it
    double untold_ = 0; // seconds that have passed and are still to be told; below 0: told before
    int strays_ = 0;    // ticks in a row of another length
    double due_ = 0, last_due_ = 0; // of the next tick and of the one before
};

} // namespace tavrel
