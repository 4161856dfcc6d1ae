#include "platform/desktop_window.h"

#include <QCoreApplication>
#include <QScreen>
#include <algorithm>

#include "platform/window_system.h"

namespace tavrel {

namespace {
// Whoever changes the window later is the user.
constexpr int ANSWER_MS = 1000;
constexpr int FURTHER_ANSWER_MS = 100; // to wishes that followed at once
} // namespace

/// Under X11 a window keeps its pixels when the desktop's scale changes. Qt measures it anew, but
/// tells nobody until the window moves.
DesktopWindow::DesktopWindow() {
    const auto tell_size = [this] {
        QResizeEvent measured(size(), size());
        QCoreApplication::sendEvent(this, &measured);
    };
    const auto watch = [this, tell_size](QScreen* screen) {
        disconnect(scale_changes_);
        if (screen) {
            scale_changes_ = connect(screen, &QScreen::logicalDotsPerInchChanged, this, tell_size);
        }
    };
    connect(this, &QWindow::screenChanged, this, watch);
    watch(screen());
}

void DesktopWindow::set_mode(WindowMode mode) {
    if (mode == mode_) {
        return; // the user may have maximised it since
    }
    if (window_size_.isEmpty()) {
        window_size_ = size(); // it has never been seen
    }
    const bool filled = std::exchange(mode_, mode) != WindowMode::WINDOW;
    const bool fills = mode != WindowMode::WINDOW;
    asks_again_.setRemainingTime(ANSWER_MS);
    setWindowStates(windowStates().setFlag(Qt::WindowFullScreen, fills));
    if (fills != filled && !has_window_manager()) {
        const QRect place = fills ? screen()->geometry() : window_place_;
        window_place_ = geometry();
        setGeometry(place);
    }
    if (fills || !is_on_wayland()) {
        choose_frame();
    }
}

/// Under Wayland the title bar may be Qt's own. Were it to come or go while a picture is on its
/// way, Qt would end the program: so it goes before the window fills the screen, and comes back
/// once the window no longer does.
void DesktopWindow::choose_frame() {
    const bool fills = windowStates().testFlag(Qt::WindowFullScreen);
    const bool frameless =
        is_on_wayland() ? fills && frame_ != Frame::DESKTOPS : mode_ == WindowMode::BORDERLESS;
    if (frameless == flags().testFlag(Qt::FramelessWindowHint)) {
        return;
    }
    releaseResources(); // waits for that picture
    const QSize whole = size();
    setFlag(Qt::FramelessWindowHint, frameless);
    if (!fills && is_on_wayland()) { // a maximised window that is too large would be thrown out
        resize(windowStates() == Qt::WindowNoState ? window_size_ : whole.shrunkBy(frameMargins()));
        if (frame_ == Frame::UNKNOWN) {
            // Only a new window asks the desktop for a frame, and Qt still speaks to this one.
            const auto renew = [this] {
                frame_ = Frame::UNKNOWN; // it may fill the screen again by now, and tell nothing
                setVisible(false);
                setVisible(true);
            };
            QMetaObject::invokeMethod(this, renew, Qt::QueuedConnection);
        }
    }
}

/// Wayland tells anew that the window is seen whenever it gains or loses the focus, also when it
/// has just been covered. Qt would draw at once and hold up the program until somebody looks again.
void DesktopWindow::exposeEvent(QExposeEvent* event) {
    if (isExposed() && !flags().testFlag(Qt::FramelessWindowHint) &&
        !windowStates().testFlag(Qt::WindowFullScreen)) {
        frame_ = frameMargins().isNull() ? Frame::DESKTOPS : Frame::QTS;
    }
    const QSize seen = isExposed() ? size() : QSize();
    if (std::exchange(seen_, seen) == seen && isExposed() && is_on_wayland()) {
        update();
    } else {
        QQuickWindow::exposeEvent(event);
    }
}

bool DesktopWindow::event(QEvent* event) {
    // By now the window system has changed it. What it says before anybody sees the window is not
    // its last word.
    if (event->type() == QEvent::WindowStateChange && !seen_.isEmpty()) {
        const auto is_answered = [this] {
            return windowStates().testFlag(Qt::WindowFullScreen) == (mode_ != WindowMode::WINDOW);
        };
        if (is_answered() || asks_again_.hasExpired()) {
            asks_again_ = std::min(asks_again_, QDeadlineTimer(FURTHER_ANSWER_MS));
            choose_frame();
        } else {
            // This answers the wish before the last. Qt kept back the last one, because it seemed
            // to be fulfilled still, as it does until this event has ended.
            asks_again_ = QDeadlineTimer();
            const auto ask = [this, is_answered] {
                if (is_answered()) { // there is another wish by now
                    choose_frame();
                } else {
                    setWindowStates(windowStates() ^ Qt::WindowFullScreen);
                }
            };
            QMetaObject::invokeMethod(this, ask, Qt::QueuedConnection);
        }
    }
    return QQuickWindow::event(event);
}

void DesktopWindow::resizeEvent(QResizeEvent* event) {
    QQuickWindow::resizeEvent(event);
    if (windowStates() == Qt::WindowNoState && !flags().testFlag(Qt::FramelessWindowHint)) {
        window_size_ = event->size();
    }
}

} // namespace tavrel
