/*
 * Plays the user's hands on the program's window by making Qt events for it. Keys, mouse and
 * closing are sent directly, so the window has handled them when the call returns, while touches
 * are queued and need pictures to run afterwards. A step in text form is split into its parts and
 * handed to one of these.
 */
#include "workbench/window_hands.h"

#include <QCoreApplication>
#include <QKeyEvent>

#include "game/core/text.h"
#include "platform/main_window.h"
#include "platform/platform.h"
#include "workbench/command.h"

namespace tavrel::workbench {

namespace {

constexpr int HELD = 20; // pictures in which a finger stays: a step or two

int number(const std::string& text) {
    return static_cast<int>(number_of_text(text, 0));
}

// The button is the one that changed, while held lists those down after the event: a release has
// the left button and then none, a move has no button of its own.
void send_mouse(Platform& platform, QEvent::Type type, Point at, Qt::MouseButton button,
                Qt::MouseButtons held) {
    const QPointF place(at.x, at.y);
    QMouseEvent event(type, place, place, button, held, Qt::NoModifier);
    QCoreApplication::sendEvent(&platform.window(), &event);
}

} // namespace

void resize_window(Platform& platform, const std::string& size) {
    if (const Size asked = size_of(size, {}); asked != Size()) {
        // Qt keeps a window at or above its minimum size, so the minimum is lowered first or a
        // small size would not be reached.
        platform.window().setMinimumSize({1, 1});
        platform.window().resize(asked.width, asked.height);
    }
}

bool close_window(Platform& platform) {
    // A close event starts out accepted, so the answer is false only if a handler ignores it.
    QCloseEvent event;
    QCoreApplication::sendEvent(&platform.window(), &event);
    return event.isAccepted();
}

void use_key(Platform& platform, const std::string& name, bool pressed) {
    const QKeySequence keys(QString::fromStdString(name));
    // Only the key itself is taken from the name; modifiers are not passed on.
    if (keys.isEmpty() || keys[0].key() == Qt::Key_unknown) {
        throw Refusal("There is no key \"" + name + "\": write it like Return, Esc, PgDown or Z.");
    }
    QKeyEvent event(pressed ? QEvent::KeyPress : QEvent::KeyRelease, keys[0].key(), Qt::NoModifier);
    QCoreApplication::sendEvent(&platform.window(), &event);
}

void type_text(Platform& platform, const std::string& text) {
    for (const QChar letter : QString::fromStdString(text)) {
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            // Qt's codes for letters are those of the capitals, so "a" goes out with the code of A
            // but keeps "a" as its text.
            QKeyEvent event(type, letter.toUpper().unicode(), Qt::NoModifier, letter);
            QCoreApplication::sendEvent(&platform.window(), &event);
        }
    }
}

void Mouse::point(Point at) {
    send_mouse(platform_, QEvent::MouseMove, at, Qt::NoButton,
               down_ ? Qt::LeftButton : Qt::NoButton);
}

void Mouse::press(Point at) {
    // Moves there while down_ is still false, so the window sees a hover before the press. In
    // let() the move comes while it is true and ends a drag: press at 10,10 and let at 50,10 drags
    // 40 across.
    point(at);
    down_ = true;
    send_mouse(platform_, QEvent::MouseButtonPress, at, Qt::LeftButton, Qt::LeftButton);
}

void Mouse::let(Point at) {
    point(at);
    down_ = false;
    send_mouse(platform_, QEvent::MouseButtonRelease, at, Qt::LeftButton, Qt::NoButton);
}

Fingers::Fingers(Platform& platform)
    : QTouchEventSequence(
          &platform.window(),
          [] {
              // One touch device is made on first use and shared by all later sequences.
              static QPointingDevice* const glass = QTest::createTouchDevice();
              return glass;
          }(),
          false) {}

void Fingers::put(int finger, Point at) {
    const QPoint place(at.x, at.y);
    // The set decides: the first put of a finger is a press, the next a move, until lift takes it
    // out.
    if (down_.insert(finger).second) {
        press(finger, place);
    } else {
        move(finger, place);
    }
    tell(finger);
}

void Fingers::lift(int finger) {
    if (down_.erase(finger) > 0) {
        release(finger, previousPoints[finger].globalPosition().toPoint());
        tell(finger);
    }
}

void Fingers::tell(int changed) {
    // A touch event lists every finger on the glass, so the unchanged ones are added as
    // stationary. With 0 and 1 down, lifting 0 sends its release and 1 as stationary.
    for (const int finger : down_) {
        if (finger != changed) {
            stationary(finger);
        }
    }
    commit(false); // events are processed with the pictures, whose time is the window's
}

void take_step(Platform& platform, const std::string& step) {
    const std::vector<std::string> parts = split_text(step, ':');
    // Anything without exactly two colons is taken as a key's name, pressed and let go at once.
    if (parts.size() != 3) {
        use_key(platform, step, true);
        use_key(platform, step, false);
        return;
    }
    const Point at{number(parts[1]), number(parts[2])};
    if (parts[0] == "touch") {
        Fingers fingers(platform);
        fingers.put(0, at);
        // Lets the window handle the press before the lift, then the lift before the sequence
        // ends; a touch thus takes 40 pictures itself.
        platform.run_pictures(HELD);
        fingers.lift(0);
        platform.run_pictures(HELD);
        return;
    }
    // The mouse lasts for one step, so no button stays down into the next.
    Mouse mouse(platform);
    if (parts[0] == "click") {
        mouse.press(at);
        mouse.let(at);
    } else {
        mouse.point(at);
    }
}

} // namespace tavrel::workbench
