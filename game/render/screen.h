#pragma once

#include "game/core/screen_frame.h"
#include "game/input/button.h"

namespace tavrel {

/// What runs in the window, or lies over what runs there. Whoever owns it steps it once in every
/// handheld frame; it never steps itself.
class Screen {
public:
    virtual ~Screen() = default;

    virtual void advance_frame() = 0;

    /// Whether the press was used; one that was not goes to what lies below.
    virtual bool handle_button(Button) { return false; }
    virtual void release_button(Button) {}

    /// What to show in an area of that many window pixels.
    virtual ScreenFrame frame(Size area) = 0;
};

} // namespace tavrel
