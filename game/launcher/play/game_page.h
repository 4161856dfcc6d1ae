#pragma once

#include <QObject>
#include <QVariantList>

#include "platform/page.h"
#include "services/game_frame.h"

namespace tavrel {

class LauncherDisplay;

/// A running game in the window: its picture and, where there are fingers, the buttons for them.
/// It lives as long as a game is played.
///
/// Over it the pointer hides once it has rested, and is back as soon as it moves or the user turns
/// to something else. A second display keeps its pointer: one chooses its pages with that.
class GamePage : public QObject {
    Q_OBJECT
    Q_PROPERTY(QVariantList shapes READ shapes NOTIFY changed)

public:
    GamePage(App& app, Gen2InputRuntime& input, const Gen2Options& options, Platform& platform,
             LauncherDisplay& display);
    ~GamePage() override;

    /// What the window shows, at that many pixels.
    ScreenFrame frame(Size pixels);

    /// Once in every tick of the display.
    void advance(double seconds);

    QVariantList shapes() const;

Q_SIGNALS:
    void changed();

protected:
    bool eventFilter(QObject* window, QEvent* event) override;

private:
    Platform& platform_;
    LauncherDisplay& display_;
    Gen2GameFrame frame_;
    Connection redraw_;
    Page page_;
    double rest_ = 0; ///< seconds since the pointer has moved over it
};

} // namespace tavrel
