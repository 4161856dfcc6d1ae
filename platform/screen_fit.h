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

protected:
    bool eventFilter(QObject* window, QEvent* event) override;

private:
    QWindow& window_;
};

} // namespace tavrel
