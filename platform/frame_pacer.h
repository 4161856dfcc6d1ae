#pragma once

namespace tavrel {

/// Spaces the display's ticks evenly.
///
/// A display that holds the program back until its next refresh sets the pace by itself. Where it
/// does not (drawing in software, refresh waits switched off) or where the user wants fewer
/// pictures, the next tick gets a due time. Due times lie exactly one interval apart, however late
/// a timer fires, so that a FrameClock can follow them.
class FramePacer {
public:
    /// Pictures in a second at most; 0: as the display refreshes.
    void set_cap(int frames_per_second) { cap_ = frames_per_second; }
    void set_refresh_rate(double hertz);

    /// Told when a picture has reached the display; when the next tick is due, now or later. All
    /// times are seconds of one steady clock.
    double next_tick(double now);

private:
    double refresh_rate_ = 60;
    int cap_ = 0;
    bool display_waits_ = true;
    int hurried_ = 0; // pictures in a row that no refresh can have held back
    double last_ = 0, due_ = 0;
};

} // namespace tavrel
