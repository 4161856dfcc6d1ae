/*
 * Keeps one launcher window for the whole test program and turns calls into Qt events that are
 * sent straight to it. The first open() builds the window; later calls just put its state back, so
 * a test calls it before anything else. Keys, clicks, taps and the wheel let pictures run after
 * their events, while mouse(), touch() and cancel_touch() merely send, so the caller can look at
 * the state in between or must call run() itself. The outcome is read back through find() and
 * focused(), which know items by their words.
 */
#include "launcher_window.h"

#include <gtest/gtest.h>

#include <QtTest/qtesttouch.h>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QQmlComponent>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/pressable.h"
#include "platform/main_window.h"

namespace tavrel {

namespace {

// Null until the first open() and again once the tests are over.
std::unique_ptr<LauncherWindow> window;

/// Qt wants to be taken down before static objects.
class Surroundings : public testing::Environment {
public:
    // Runs before the first test, and so before a test's open() builds the platform.
    void SetUp() override { Platform::hide(); }
    void TearDown() override { window.reset(); }
};

// GoogleTest takes ownership of the environment. Doing this while a static object is initialised
// registers it before main() runs the tests.
const testing::Environment* const SURROUNDINGS =
    testing::AddGlobalTestEnvironment(new Surroundings);

QPointingDevice* touch_screen() {
    // Made on the first touch and not at the program's start, then used for all later ones.
    static QPointingDevice* const screen = QTest::createTouchDevice();
    return screen;
}

QString words_of(const QObject& item) {
    // The first property that is not empty wins, and one the item lacks reads as empty. An item
    // with the label "Play" and the objectName "play" is therefore known as "Play" alone.
    for (const char* const name : {"text", "label", "title", "heading", "objectName"}) {
        const QString words = item.property(name).toString();
        if (!words.isEmpty()) {
            return words;
        }
    }
    return {};
}

// Searches depth first and takes an item before those below it. A hidden item is passed over with
// all it holds, and the words must match as a whole: "Up" does not find "Up, W".
QQuickItem* find_below(QQuickItem& item, const QString& text) {
    for (QQuickItem* const child : item.childItems()) {
        if (child->isVisible()) {
            if (words_of(*child) == text) {
                return child;
            }
            if (QQuickItem* const found = find_below(*child, text)) {
                return found;
            }
        }
    }
    return nullptr;
}

/// Whatever stands there may come from a stranger: no text reads markup.
void expect_plain_texts(QQuickItem& item) {
    // Asked by name, because Qt declares this class in its private headers only.
    if (item.inherits("QQuickText")) {
        constexpr int PLAIN = 0; // Text.PlainText
        EXPECT_EQ(item.property("textFormat").toInt(), PLAIN) << words_of(item).toStdString();
    }
    for (QQuickItem* const child : item.childItems()) {
        expect_plain_texts(*child);
    }
}

} // namespace

LauncherWindow& LauncherWindow::open(int width, int height) {
    if (!window) {
        window = std::make_unique<LauncherWindow>();
        // Added after the window is built, so lines logged during the building are not collected.
        window->log.add_sink([](LogLevel level, const std::string& line) {
            // reset() empties the pointer before it destroys the window, so a line logged during
            // the destruction finds null here and is dropped.
            if (window && level != LogLevel::INFO) {
                window->complaints.push_back(line);
            }
        });
        window->ticking_ =
            window->platform.ticked.connect([](double seconds) { window->input.advance(seconds); });
    }
    // The page of an earlier test goes first, so it does not live through the changes below.
    window->page_.reset();
    window->settings.current() = Gen2Options();
    // Saved as well, so that a store reading the same folder finds the defaults too; the input
    // then has to be told of them.
    window->settings.save();
    window->input.apply_options();
    window->complaints.clear();
    window->kit.input().tick(1); // the next click is no double click
    window->kit.browsed.clear();
    // Without this a minimum size could keep the window from becoming as small as a test asks.
    window->platform.window().setMinimumSize({1, 1});
    window->platform.window().resize(width, height);
    window->press(Qt::Key_F5); // the keyboard is in use, whatever an earlier test has touched
    return *window;
}

QQuickItem* LauncherWindow::show(const char* qml, const QVariantMap& properties) {
    QQmlComponent component(&platform.pages());
    component.setData(QByteArray("import QtQuick\nimport QtQuick.Layouts\n"
                                 "import tavrel.launcher\n") +
                          qml,
                      QUrl());
    EXPECT_TRUE(component.isReady()) << component.errorString().toStdString();
    if (component.isReady()) {
        // Held by the window: setParentItem() places the item in the scene but does not take
        // ownership of it.
        page_.reset(qobject_cast<QQuickItem*>(component.createWithInitialProperties(properties)));
        page_->setParentItem(platform.window().contentItem());
        // Set once; the page does not follow a later change of the window's size by itself.
        page_->setSize(platform.window().contentItem()->size());
        kit.input().place_focus(); // as the program's screens do
        run();
    }
    return page_.get();
}

void LauncherWindow::run(int pictures) {
    platform.run_pictures(pictures);
}

// Twenty pictures give movements time to end. The check of the texts is done here so that it
// covers whatever the tests bring to the screen.
void LauncherWindow::settle() {
    run(20);
    expect_plain_texts(*platform.window().contentItem());
}

void LauncherWindow::press(int key) {
    hold(key, 0);
}

void LauncherWindow::hold(int key, int repeats) {
    // Sends one press more than the repeats, and those after the first are marked as auto-repeat.
    // With repeats = 3 that makes four presses and one release; press() passes 0 and gets one of
    // each.
    for (int i = 0; i <= repeats; ++i) {
        QKeyEvent down(QEvent::KeyPress, key, Qt::NoModifier, {}, i > 0);
        QCoreApplication::sendEvent(&platform.window(), &down);
    }
    QKeyEvent up(QEvent::KeyRelease, key, Qt::NoModifier);
    QCoreApplication::sendEvent(&platform.window(), &up);
    run();
}

void LauncherWindow::type(const std::string& letters) {
    for (const char letter : letters) {
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            // Qt's code for a letter key is that of its capital, while the text keeps the letter
            // as typed: 'a' is sent as key 65 with the text "a".
            QKeyEvent event(type, QChar(letter).toUpper().unicode(), Qt::NoModifier,
                            QString(QChar(letter)));
            QCoreApplication::sendEvent(&platform.window(), &event);
        }
    }
    run();
}

QPointF LauncherWindow::middle_of(const QQuickItem& item) {
    return item.mapToScene({item.width() / 2, item.height() / 2});
}

void LauncherWindow::mouse(QEvent::Type type, QPointF point, Qt::MouseButton button) {
    const bool moving = type == QEvent::MouseMove;
    // The buttons still down after the event: none after a release. A move is caused by no button
    // but reports the one held, so mouse() with its default button drags, while move() passes
    // NoButton and hovers.
    const Qt::MouseButtons held =
        type == QEvent::MouseButtonRelease ? Qt::MouseButtons() : Qt::MouseButtons(button);
    QMouseEvent event(type, point, point, moving ? Qt::NoButton : button, held, Qt::NoModifier);
    QCoreApplication::sendEvent(&platform.window(), &event);
}

void LauncherWindow::move(QPointF point) {
    mouse(QEvent::MouseMove, point, Qt::NoButton);
    run();
}

void LauncherWindow::click(const QQuickItem& item, Qt::MouseButton button) {
    mouse(QEvent::MouseButtonPress, middle_of(item), button);
    mouse(QEvent::MouseButtonRelease, middle_of(item), button);
    run();
}

void LauncherWindow::wheel(QPointF point, int notches) {
    // Qt counts 120 units for one notch of a wheel, so -1 becomes -120, which turns towards the
    // user.
    QWheelEvent event(point, point, {}, {0, notches * 120}, Qt::NoButton, Qt::NoModifier,
                      Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(&platform.window(), &event);
    run();
}

void LauncherWindow::touch(QEventPoint::State state, QPointF point, int finger) {
    // With false the sequence does not send itself on destruction; commit() below sends it once.
    QTest::QTouchEventSequence sequence =
        QTest::touchEvent(&platform.window(), touch_screen(), false);
    // Touch points are whole numbers here: 100.6 becomes 101.
    const QPoint place = point.toPoint();
    if (state == QEventPoint::Pressed) {
        sequence.press(finger, place);
    } else if (state == QEventPoint::Released) {
        sequence.release(finger, place);
    } else {
        sequence.move(finger, place);
    }
    sequence.commit();
}

void LauncherWindow::cancel_touch() {
    QTouchEvent event(QEvent::TouchCancel, touch_screen());
    QCoreApplication::sendEvent(&platform.window(), &event);
}

void LauncherWindow::tap(const QQuickItem& item) {
    touch(QEventPoint::Pressed, middle_of(item));
    touch(QEventPoint::Released, middle_of(item));
    run();
}

QQuickItem* LauncherWindow::find(const QString& text) const {
    // The const_cast is needed because window() is called on a const platform; the search itself
    // changes nothing.
    return find_below(*const_cast<Platform&>(platform).window().contentItem(), text);
}

std::string LauncherWindow::focused() const {
    const Pressable* const control = const_cast<LauncherKit&>(kit).input().focused_control();
    if (!control) {
        return "";
    }
    const QString words = words_of(*control);
    // A control without words of its own is known by its tip. If it has neither, the answer is "",
    // the same as when nothing has the focus.
    return (words.isEmpty() ? control->property("tip").toString() : words).toStdString();
}

} // namespace tavrel
