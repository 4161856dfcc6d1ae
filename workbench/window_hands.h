#pragma once

#include <QtGui/qtestsupport_gui.h>
#include <set>
#include <string>

#include "game/core/picture.h"

namespace tavrel {
class Platform;
}

namespace tavrel::workbench {

/// Pictures in which fonts, textures and movements have arrived.
inline constexpr int SETTLED = 45;

/// Gives the window a size like "390x844"; anything else changes nothing.
void resize_window(Platform& platform, const std::string& size);

/// Closes the window as its own button does; whether it went.
bool close_window(Platform& platform);

/// Presses or lets go a key as the window system would, by Qt's name of it: "Down", "PgDown".
void use_key(Platform& platform, const std::string& name, bool pressed);

/// Writes into the field that has the focus.
void type_text(Platform& platform, const std::string& text);

/// The mouse, with its left button.
class Mouse {
public:
    explicit Mouse(Platform& platform) : platform_(platform) {}

    void point(Point at); ///< drags while the button is down
    void press(Point at);
    void let(Point at);

private:
    Platform& platform_;
    bool down_ = false;
};

/// Fingers on the window's glass, told of as a touchscreen does: each one by its number, and those
/// that stay where they are beside it.
class Fingers : private QTest::QTouchEventSequence {
public:
    explicit Fingers(Platform& platform);

    /// Puts a finger down, or slides it there.
    void put(int finger, Point at);

    /// Nothing for one that is not down.
    void lift(int finger);

private:
    void tell(int changed);

    std::set<int> down_;
};

/// "Down", "point:120:80", "click:120:80" or "touch:120:80".
void take_step(Platform& platform, const std::string& step);

} // namespace tavrel::workbench
