#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/core/screen_frame.h"
#include "game/input/button.h"

namespace tavrel {

struct InputEvent;

/// What runs in the window, or lies over what runs there. Whoever owns it steps it once in every
/// handheld frame; it never steps itself.
class Screen {
public:
    virtual ~Screen() = default;

    virtual void advance_frame() = 0;

    /// So much of the next frame has passed, on a display that is faster than the handheld:
    /// whatever moves may be shown on its way.
    virtual void show_between(double /*share*/) {}

    /// Whether the press was used; one that was not goes to what lies below.
    virtual bool handle_button(Button) { return false; }
    virtual void release_button(Button) {}

    /// What is no button of the handheld: other keys, the mouse wheel. Whether it was used.
    virtual bool handle_input(const InputEvent&) { return false; }

    /// Asked when the user holds the buttons that reset the game: true if the screen sees to it
    /// itself, or allows no reset.
    virtual bool claim_soft_reset() { return false; }

    /// Asked when the user closes the window: true if something would be lost. The screen asks the
    /// player then, and calls `close` if that is wanted all the same.
    virtual bool claim_closing(const std::function<void()>& /*close*/) { return false; }

    /// What the log calls it.
    virtual std::string_view name() const { return {}; }

    /// What developers read in the window's title.
    virtual std::string readout() const { return {}; }

    /// What to show in an area of that many window pixels.
    virtual ScreenFrame frame(Size area) = 0;
};

} // namespace tavrel
