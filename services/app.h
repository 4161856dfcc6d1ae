#pragma once

#include <functional>
#include <memory>

#include "game/core/deferred_calls.h"
#include "game/core/signal.h"
#include "game/render/frame_clock.h"
#include "game/render/screen.h"

namespace tavrel {

/// Runs one screen at a time: the window program, the workbench and the tests each own one.
class App {
public:
    using MakeScreen = std::function<std::unique_ptr<Screen>()>;

    explicit App(DeferredCalls& deferred) : deferred_(deferred) {}

    /// Replaces the running screen, with all that lies over it, when the current frame has ended;
    /// at once if none runs yet. The old screen is gone before the new one is made. Of several
    /// requests in one frame the last counts.
    void change_screen(MakeScreen make);

    /// Puts a call off until the current frame, or else the next one, has ended.
    void after_frame(std::function<void()> call) { deferred_.later(std::move(call)); }

    /// Ends what was put off and the running screen; no other opens. At the program's end, while
    /// all that a screen uses is still there.
    void close();

    /// Null before the first screen and while one replaces another.
    Screen* screen() const { return screen_.get(); }

    /// Steps the frames that a display tick owes; `speed` is the game's pace against the handheld.
    void tick(double seconds, double speed = 1.0);

    /// Steps whole handheld frames without a display. Each ends with the calls put off in it.
    void run_frames(int count);

    /// What the screen shows in an area of that many window pixels: nothing without a screen.
    ScreenFrame frame(Size area) const;

    bool handle_button(Button button) { return screen_ && screen_->handle_button(button); }
    void release_button(Button button) {
        if (screen_) {
            screen_->release_button(button);
        }
    }

    bool handle_input(const InputEvent& event) { return screen_ && screen_->handle_input(event); }

    const FrameClock& clock() const { return clock_; }

    Signal<> screen_changed;

private:
    void open_next();

    DeferredCalls& deferred_;
    FrameClock clock_;
    std::unique_ptr<Screen> screen_;
    MakeScreen next_;
    int screens_opened_ = 0;
    bool busy_ = false; // the screen is at work: nobody may take it away
};

} // namespace tavrel
