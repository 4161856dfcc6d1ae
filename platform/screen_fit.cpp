#include "platform/screen_fit.h"

#include <QGuiApplication>
#include <QScreen>

namespace tavrel {

ScreenFit::ScreenFit(QWindow& window) : QObject(&window), window_(window) {
    window.installEventFilter(this);
}

bool ScreenFit::eventFilter(QObject* /*window*/, QEvent* event) {
    if (event->type() == QEvent::Expose && window_.isExposed() &&
        window_.visibility() == QWindow::Windowed) {
        window_.removeEventFilter(this);
        QSize free = window_.screen()->availableSize();
        if (QGuiApplication::platformName().startsWith("wayland")) {
            // It names neither panels nor the title bar.
            free.setHeight(free.height() * 7 / 8);
        }
        free = free.shrunkBy(window_.frameMargins());
        window_.resize(window_.size().boundedTo(free));
    }
    return false;
}

} // namespace tavrel
