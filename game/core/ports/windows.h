#pragma once

#include <memory>
#include <string>

#include "game/core/screen_frame.h"
#include "game/core/signal.h"

namespace tavrel {

enum class WindowMode { WINDOW, FULL_SCREEN, BORDERLESS };

/// A further window that shows frames and reports where it is pressed. It closes with its object.
class PictureWindow {
public:
    virtual ~PictureWindow() = default;
    virtual void show(ScreenFrame frame) = 0;

    /// A click or a finger came down, in the shown frame's pixels.
    Signal<PointF> pressed;
};

/// The program's windows.
class Windows {
public:
    virtual ~Windows() = default;

    virtual void set_mode(WindowMode mode) = 0;

    /// Of the program's own window.
    virtual void set_title(const std::string& title) = 0;

    /// Pictures drawn in a second at most; 0: as the display refreshes.
    virtual void set_frame_cap(int frames_per_second) = 0;

    /// Opens a window of that many pixels, on the second screen if there is one. Nothing where no
    /// further window can be had.
    virtual std::unique_ptr<PictureWindow> open_picture_window(const std::string& title,
                                                               Size size) = 0;
};

} // namespace tavrel
