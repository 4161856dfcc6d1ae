#pragma once

#include "game/input/input_chain.h"
#include "game/input/tap_gesture.h"
#include "game/input/touch_pad.h"
#include "services/app.h"

namespace tavrel {

class Gen2InputRuntime;
class Gen2Options;

/// Shares the window between the running screen and the on-screen pad, and brings a pad that the
/// user has turned off back after three quick taps. The touch that brings the pad presses nothing.
///
/// The window shows frame() and paints the pad's shapes above it.
class Gen2GameFrame {
public:
    static constexpr double PORTRAIT_CONTROL_SHARE = 0.44; ///< of the height, at least

    struct Areas {
        RectF screen, controls;
    };

    /// An upright window gives the pad its lower part. In any other, or without a pad, both have
    /// all of it: there the pad lies over the picture. What has a frame begins below the display's
    /// notch, which covers so many lines.
    static Areas split(Size area, bool controls_shown, bool expanded = false, int notch = 0);

    Gen2GameFrame(App& app, Gen2InputRuntime& input, InputChain& chain, const Gen2Options& options);

    /// The window's own measures: its size in units, what covers it, and how large a point is. The
    /// pad's place in it is found here.
    void set_window(const Gen2TouchPad::Place& window);

    /// What the whole window shows, at that many pixels.
    ScreenFrame frame(Size window);

    Gen2TouchPad& pad() { return pad_; }
    const Gen2TouchPad& pad() const { return pad_; }

    /// Once in every tick of the display.
    void advance(double seconds) { now_ += seconds; }

private:
    struct Layout {
        Size window;
        bool controls_shown = false, expanded = false;
        bool operator==(const Layout&) const = default;
    };
    void lay_out(const Layout& layout);

    App& app_;
    Gen2InputRuntime& input_;
    const Gen2Options& options_;
    Gen2TouchPad pad_;
    Gen2TouchPad::Place window_;
    Layout layout_;
    Areas areas_;
    VellTapGesture taps_;
    double now_ = 0;
    bool finger_saw_pad_ = false; ///< the buttons were there when the last finger came down
    Connection taps_heard_, pad_pressed_, pad_shown_;
};

} // namespace tavrel
