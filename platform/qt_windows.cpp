#include "platform/qt_windows.h"

#include <QGuiApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QScreen>

#include "platform/main_window.h"
#include "platform/screen_fit.h"
#include "platform/window_system.h"

namespace tavrel {

namespace {

/// The window as Qt knows it. It may be given up inside its own press: Qt must come out of it
/// first.
///
/// Nobody types here: a click leaves the keyboard to the program's own window. Where the system
/// gives it to this one all the same, the keys go on to the other.
class FrameWindow : public QQuickWindow {
public:
    FrameWindow(PictureWindow& owner, const std::string& title, Size size, MainWindow& main)
        : owner_(&owner), main_(&main), frame_(contentItem()) {
        setFlag(Qt::WindowDoesNotAcceptFocus);
        setTitle(QString::fromStdString(title));
        setColor(Qt::black);
        const auto fit = [this] { frame_.setSize(contentItem()->size()); };
        connect(contentItem(), &QQuickItem::widthChanged, &frame_, fit);
        connect(contentItem(), &QQuickItem::heightChanged, &frame_, fit);

        const QList<QScreen*> screens = QGuiApplication::screens();
        QScreen* const place = screens.size() > 1 ? screens[1] : screens.value(0);
        if (place) {
            setScreen(place);
            const QRect free = place->availableGeometry();
            const QSize wanted = QSize(size.width, size.height) / place->devicePixelRatio();
            QRect area(QPoint(), wanted.boundedTo(free.size()));
            area.moveCenter(free.center());
            setGeometry(area);
            new ScreenFit(*this); // it is the window's
        }
        if (screens.size() > 1 && main.windowStates().testFlag(Qt::WindowFullScreen) &&
            is_on_wayland()) {
            // Only such a window may choose its screen there: another would open below the game.
            showFullScreen();
        } else {
            show();
        }
    }

    void give_up() {
        owner_ = nullptr;
        hide();
        deleteLater();
    }

    FrameItem& frame() { return frame_; }

protected:
    /// The system turns touches into mouse events here: nothing below takes them.
    void mousePressEvent(QMouseEvent* event) override {
        if (owner_) {
            owner_->pressed(frame_.frame_point(event->position()));
        }
    }

    /// It closes with its owner only: what it shows goes on.
    bool event(QEvent* event) override {
        if (event->type() == QEvent::Close) {
            event->ignore();
            return true;
        }
        if (main_ && (event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease)) {
            return QCoreApplication::sendEvent(main_, event);
        }
        return QQuickWindow::event(event);
    }

private:
    PictureWindow* owner_;
    const QPointer<MainWindow> main_;
    FrameItem frame_;
};

class QtPictureWindow : public PictureWindow {
public:
    QtPictureWindow(const std::string& title, Size size, MainWindow& main)
        : window_(new FrameWindow(*this, title, size, main)) {}
    ~QtPictureWindow() override { window_->give_up(); }

    void show(ScreenFrame frame) override { window_->frame().show(std::move(frame)); }

private:
    FrameWindow* const window_;
};

} // namespace

void QtWindows::set_mode(WindowMode mode) {
    window_.set_mode(mode);
}

void QtWindows::set_title(const std::string& title) {
    window_.setTitle(QString::fromStdString(title));
}

void QtWindows::set_frame_cap(int frames_per_second) {
    window_.set_frame_cap(frames_per_second);
}

std::unique_ptr<PictureWindow> QtWindows::open_picture_window(const std::string& title, Size size) {
    return std::make_unique<QtPictureWindow>(title, size, window_);
}

} // namespace tavrel
