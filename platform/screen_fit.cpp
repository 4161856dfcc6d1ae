#include "platform/screen_fit.h"

#include <QScreen>
#include <QTimer>

#include "platform/window_system.h"

namespace tavrel {

namespace {
constexpr int PLACING_MS = 1000; // whoever moves the window later keeps its size
} // namespace

ScreenFit::ScreenFit(QWindow& window) : QObject(&window), window_(window) {
    window.installEventFilter(this);
}

QSize ScreenFit::room(QSize screen, QMargins frame, bool panels_are_known) {
    constexpr int PANEL_AND_TITLE_BAR = 72;
    const QSize room = screen.shrunkBy(frame);
    return panels_are_known ? room
                            : QSize(room.width(),
                                    std::min(room.height(), screen.height() - PANEL_AND_TITLE_BAR));
}

bool ScreenFit::eventFilter(QObject* /*window*/, QEvent* event) {
    if (event->type() == QEvent::Expose && window_.isExposed() &&
        window_.visibility() == QWindow::Windowed &&
        !window_.flags().testFlag(Qt::FramelessWindowHint)) { // or it is to fill the screen soon
        window_.removeEventFilter(this);
        const auto fit = [this] {
            if (window_.visibility() != QWindow::Windowed) {
                return;
            }
            const QRect free = window_.screen()->availableGeometry();
            window_.resize(window_.size().boundedTo(
                room(free.size(), window_.frameMargins(), !is_on_wayland())));
            if (const QPoint place = window_.framePosition(); place.y() < free.top()) {
                window_.setFramePosition({place.x(), free.top()}); // its frame came later than it
            }
        };
        fit();
        if (is_on_wayland()) { // it tells where the window stands only after the first picture
            const auto told =
                connect(&window_, &QWindow::screenChanged, this, fit, Qt::SingleShotConnection);
            QTimer::singleShot(PLACING_MS, this, [told] { disconnect(told); });
        }
    }
    return false;
}

} // namespace tavrel
