/*
 * Translates Qt's key, mouse, wheel and touch events into the game's own inputs. inputs_of() picks
 * a helper by the event's type, which also makes the cast to the matching event class valid, and
 * returns a list: a touch event can hold several fingers, and an event without a counterpart gives
 * an empty list. Nothing is remembered between calls.
 */
#include "platform/input_events.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QTouchEvent>
#include <QWheelEvent>

#include "platform/key_codes.h"

namespace tavrel {

namespace {

constexpr int LINUX_CODE_OFFSET = 8; // what the window system adds to the kernel's numbers
constexpr double WHEEL_STEP = 120;

char32_t sign_of(const QKeyEvent& event) {
    const int key = event.key();
    // Every dead key counts as an acute accent. Below Key_Escape Qt's key codes are Unicode
    // values, with letters as capitals: the A key gives U+0041 with or without Shift. Other keys,
    // such as arrows, have no sign.
    const bool accent = key >= Qt::Key_Dead_Grave && key <= Qt::Key_Dead_Longsolidusoverlay;
    return accent ? U'\u00B4' : key < Qt::Key_Escape ? static_cast<char32_t>(key) : U'\0';
}

InputEvent key_input(const QKeyEvent& event) {
    const bool pressed = event.type() == QEvent::KeyPress;
    if (event.key() == Qt::Key_Back) {
        return {.kind = InputKind::BACK, .pressed = pressed, .repeat = event.isAutoRepeat()};
    }
    // The place on the keyboard comes first, whatever the layout: scan code 38 is looked up as 30.
    // Only if that finds nothing does Qt's key, which depends on the layout, decide.
    int key = key_of_linux_code(static_cast<int>(event.nativeScanCode()) - LINUX_CODE_OFFSET);
    if (key == keys::NONE) {
        key = key_of_qt_key(event.key());
    }
    if (key == keys::NONE) {
        return {};
    }
    InputEvent input = InputEvent::key(key, pressed, event.isAutoRepeat());
    input.sign = sign_of(event);
    return input;
}

int button_number(Qt::MouseButton button) {
    switch (button) {
        case Qt::LeftButton:
            return 1;
        case Qt::RightButton:
            return 2;
        case Qt::MiddleButton:
            return 3;
        default:
            // All further buttons share this number, so they cannot be told apart later.
            return 4;
    }
}

InputEvent mouse_input(const QMouseEvent& event) {
    InputEvent input{.kind = InputKind::MOUSE_BUTTON,
                     .x = event.position().x(),
                     .y = event.position().y(),
                     .from_touch = event.source() != Qt::MouseEventNotSynthesized};
    if (event.type() == QEvent::MouseMove) {
        input.kind = InputKind::MOUSE_MOVE;
    } else {
        input.code = button_number(event.button());
        input.pressed = event.type() == QEvent::MouseButtonPress;
    }
    return input;
}

std::vector<InputEvent> touch_inputs(const QTouchEvent& event) {
    std::vector<InputEvent> inputs;
    for (const QEventPoint& point : event.points()) {
        // Qt lists all fingers in each event: if one of two moves, only that one gives an input.
        if (point.state() == QEventPoint::Stationary) {
            continue;
        }
        InputEvent input = InputEvent::touch(point.id(), point.state() == QEventPoint::Pressed,
                                             point.position().x(), point.position().y());
        // touch() knows only down and up, so a finger that moved is made as up and then gets its
        // real kind.
        if (point.state() == QEventPoint::Updated) {
            input.kind = InputKind::TOUCH_MOVE;
        }
        inputs.push_back(std::move(input));
    }
    return inputs;
}

} // namespace

std::vector<InputEvent> inputs_of(const QEvent& event) {
    switch (event.type()) {
        case QEvent::KeyPress:
        case QEvent::KeyRelease: {
            const InputEvent input = key_input(static_cast<const QKeyEvent&>(event));
            return input.kind == InputKind::NONE ? std::vector<InputEvent>{} : std::vector{input};
        }
        case QEvent::MouseButtonPress: // a double click comes beside its second press
        case QEvent::MouseButtonRelease:
        case QEvent::MouseMove:
            return {mouse_input(static_cast<const QMouseEvent&>(event))};
        case QEvent::Wheel: {
            const auto& wheel = static_cast<const QWheelEvent&>(event);
            return {{.kind = InputKind::MOUSE_WHEEL,
                     .value = wheel.angleDelta().y() / WHEEL_STEP,
                     .x = wheel.position().x(),
                     .y = wheel.position().y()}};
        }
        case QEvent::TouchBegin:
        case QEvent::TouchUpdate:
        case QEvent::TouchEnd:
            return touch_inputs(static_cast<const QTouchEvent&>(event));
        default:
            return {};
    }
}

// Some window systems send a release and a press for each repeat of a held key. inputs_of()
// translates such a release like a real one, so a caller that wants the key to stay down must ask
// here first.
bool is_repeated_release(const QEvent& event) {
    return event.type() == QEvent::KeyRelease &&
           static_cast<const QKeyEvent&>(event).isAutoRepeat();
}

} // namespace tavrel
