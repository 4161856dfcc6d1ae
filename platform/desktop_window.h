#pragma once

#include <QDeadlineTimer>
#include <QQuickWindow>

#include "game/core/ports/windows.h"

namespace tavrel {

/// A window on the user's desktop, which may fill its screen. Back from there it is as large as
/// before, and maximised if it was.
class DesktopWindow : public QQuickWindow {
public:
    DesktopWindow();

    void set_mode(WindowMode mode);

protected:
    bool event(QEvent* event) override;
    void exposeEvent(QExposeEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void choose_frame();

    enum class Frame { UNKNOWN, DESKTOPS, QTS }; // who draws it under Wayland

    Frame frame_ = Frame::UNKNOWN;
    WindowMode mode_ = WindowMode::WINDOW;
    QSize window_size_;         // while it is neither maximised nor fills the screen
    QRect window_place_;        // the same, where no window manager keeps it
    QSize seen_;                // its size where it can be seen
    QDeadlineTimer asks_again_; // until then, should the answer be another mode
    QMetaObject::Connection scale_changes_;
};

} // namespace tavrel
