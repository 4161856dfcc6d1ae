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
class FrameWindow : public DesktopWindow {
public:
    FrameWindow(PictureWindow& owner, const std::string& title, Size size, MainWindow& main)
        : owner_(&owner), main_(&main), frame_(contentItem()) {
        setFlag(Qt::WindowDoesNotAcceptFocus);
        setTitle(QString::fromStdString(title));
        setColor(Qt::black);
        const auto fit = [this] { frame_.setSize(contentItem()->size()); };
        connect(contentItem(), &QQuickItem::widthChanged, &frame_, fit);
        connect(contentItem(), &QQuickItem::heightChanged, &frame_, fit);

        if (QScreen* const place = free_screen()) {
            setScreen(place);
            const QRect free = place->availableGeometry();
            const QSize wanted = QSize(size.width, size.height) / place->devicePixelRatio();
            QRect area(QPoint(), wanted.boundedTo(free.size()));
            area.moveCenter(free.center());
            setGeometry(area);
            new ScreenFit(*this); // it is the window's
        }
        if (is_on_wayland()) {
            stand_beside_game();
            if (windowStates() == Qt::WindowNoState) { // or it would have no place to go back to
                connect(&main, &QWindow::windowStateChanged, this, [this] { stand_beside_game(); });
            }
            for (const auto change :
                 {&QGuiApplication::screenAdded, &QGuiApplication::screenRemoved}) {
                connect(
                    qApp, change, this, [this] { stand_beside_game(); }, Qt::QueuedConnection);
            }
        }
        setVisible(true);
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
        return DesktopWindow::event(event);
    }

private:
    /// The first without the program's own window; that one's if there is no other.
    QScreen* free_screen() const {
        const QList<QScreen*> screens = QGuiApplication::screens();
        const auto free = std::ranges::find_if(
            screens, [&](const QScreen* screen) { return screen != main_->screen(); });
        return free == screens.end() ? main_->screen() : *free;
    }

    /// Under Wayland only a window that fills its screen may choose which: another might open below
    /// a game that does so.
    void stand_beside_game() {
        const bool covered = main_ && main_->windowStates().testFlag(Qt::WindowFullScreen);
        const bool beside = covered && free_screen() != main_->screen();
        if (beside) {
            setScreen(free_screen());
        }
        set_mode(beside ? WindowMode::FULL_SCREEN : WindowMode::WINDOW);
    }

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
