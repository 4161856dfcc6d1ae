#pragma once

#include <string>

#include "game/core/screen_frame.h"
#include "game/input/keys.h"

namespace tavrel {

/// Buttons of a game pad with the numbers that stored bindings know. A, B, X and Y are places: the
/// bottom, right, left and top of the four, whatever letters a pad carries there.
// clang-format off
enum class PadButton {
    A, B, X, Y,
    BACK, GUIDE, START,
    LEFT_STICK, RIGHT_STICK,
    LEFT_SHOULDER, RIGHT_SHOULDER,
    UP, DOWN, LEFT, RIGHT,
    SHARE, PADDLE_1, PADDLE_2, PADDLE_3, PADDLE_4, TOUCHPAD,
};
// clang-format on
inline constexpr int PAD_BUTTON_COUNT = 21;

/// Axes of a game pad. Left and up are negative; a trigger goes from 0 to 1.
enum class PadAxis { LEFT_X, LEFT_Y, RIGHT_X, RIGHT_Y, LEFT_TRIGGER, RIGHT_TRIGGER };
inline constexpr int PAD_AXIS_COUNT = 6;

/// From here on an axis counts as pressed.
inline constexpr double AXIS_PRESS = 0.5;

enum class InputKind {
    NONE,
    KEY,          // code: a number of game/input/keys.h
    PAD_BUTTON,   // code: a PadButton
    PAD_AXIS,     // code: a PadAxis; value and before
    TOUCH,        // code: the finger; position
    TOUCH_MOVE,   // code: the finger; position
    MOUSE_BUTTON, // code: 1 left, 2 right, 3 middle; position
    MOUSE_MOVE,   // position
    MOUSE_WHEEL,  // position; value: steps up (away from the user) or down
    ACTION,       // a synthetic press or release of the action named in `action`
    BACK,         // the user asks to go back, as with a phone's back button
};

/// One thing that a device did, or that the program does in its place. It is led through an
/// InputChain.
///
/// Where focus is lost or a pad goes, the platform sends the missing releases itself, so whoever
/// counts presses and releases never hangs.
struct InputEvent {
    static constexpr int ALL_DEVICES = -1;

    InputKind kind = InputKind::NONE;
    int code = 0;
    bool pressed = false;    ///< down, not up: keys, buttons, touches, actions, back
    bool repeat = false;     ///< a key held down that the keyboard presses again
    bool lost = false;       ///< nobody let it go: its window lost the focus, or its pad went away
    int device = 0;          ///< which pad; a binding's own event says ALL_DEVICES
    double value = 0;        ///< where the axis is now, from -1 to 1
    double before = 0;       ///< where it was at its last event, so that a crossing shows
    double x = 0, y = 0;     ///< in the window's own units, from its upper left corner
    bool from_touch = false; ///< a mouse event that the system made out of a touch
    char32_t sign = 0; ///< what the keyboard's layout writes with the key; 0: nothing, or unknown
    std::string action;

    static InputEvent key(int code, bool pressed, bool repeat = false) {
        return {.kind = InputKind::KEY, .code = code, .pressed = pressed, .repeat = repeat};
    }
    static InputEvent pad_button(PadButton button, bool pressed, int device = 0) {
        return {.kind = InputKind::PAD_BUTTON,
                .code = static_cast<int>(button),
                .pressed = pressed,
                .device = device};
    }
    static InputEvent pad_axis(PadAxis axis, double value, double before = 0, int device = 0) {
        return {.kind = InputKind::PAD_AXIS,
                .code = static_cast<int>(axis),
                .device = device,
                .value = value,
                .before = before};
    }
    static InputEvent touch(int finger, bool pressed, double x, double y) {
        return {.kind = InputKind::TOUCH, .code = finger, .pressed = pressed, .x = x, .y = y};
    }
    static InputEvent of_action(std::string name, bool pressed) {
        return {.kind = InputKind::ACTION, .pressed = pressed, .action = std::move(name)};
    }

    bool operator==(const InputEvent&) const = default;
};

} // namespace tavrel
