#pragma once

#include <QEvent>
#include <QWindow>

namespace tavrel {

/// Opens a window no larger than the free part of its screen, frame and all. How much the frame
/// takes is known once the window stands: then it is fitted, and never again. One that fills the
/// screen is fitted when it first does not.
class ScreenFit : public QObject {
public:
    explicit ScreenFit(QWindow& window);

    /// What the free part of a screen leaves for a window inside its frame. Where the system does
    /// not tell of its panels, nor of a title bar that it draws itself, both get their usual
    /// height.
    static QSize room(QSize screen, QMargins frame, bool panels_are_known);

protected:
    bool eventFilter(QObject* window, QEvent* event) override;

private:
    QWindow& window_;
};

} // namespace tavrel
