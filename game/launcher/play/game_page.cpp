/*
 * Runs a game as a page of the launcher's window and hides the pointer over it. advance() moves
 * the game on and adds up the seconds the pointer has rested; the event filter on the window sets
 * that sum back to zero. frame() hands the game frame the window's present size and edges before
 * it asks for a picture. The touch buttons reach the QML page through the shapes property, which
 * is announced anew whenever the pad wants a redraw.
 */
#include "game/launcher/play/game_page.h"

#include <QMouseEvent>

#include "game/launcher/kit/touch_shapes.h"
#include "game/launcher/look/display.h"
#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

namespace {
constexpr double POINTER_SECONDS = 2; // that it is seen at rest
}

GamePage::GamePage(App& app, Gen2InputRuntime& input, const Gen2Options& options,
                   Platform& platform, LauncherDisplay& display)
    : platform_(platform),
      display_(display),
      frame_(app, input, platform.input(), options),
      redraw_(frame_.pad().redraw.connect([this] { Q_EMIT changed(); })),
      page_(platform, "tavrel/launcher/play/GamePage.qml",
            {{"game", QVariant::fromValue<QObject*>(this)}}) {
    // Qt drops the filter by itself when either object goes, so the destructor need not remove it.
    platform.window().installEventFilter(this);
}

GamePage::~GamePage() {
    // The cursor belongs to the window, which stays: without this a hidden pointer would remain
    // hidden after the game.
    platform_.window().unsetCursor();
}

void GamePage::advance(double seconds) {
    frame_.advance(seconds);
    rest_ += seconds;
    MainWindow& window = platform_.window();
    // The last condition keeps the cursor from being set again in every tick once it is blank.
    if (rest_ >= POINTER_SECONDS && window.isActive() && window.has_pointer() &&
        window.cursor().shape() != Qt::BlankCursor) {
        window.setCursor(Qt::BlankCursor); // an item's would wait until the pointer has moved once
    }
}

bool GamePage::eventFilter(QObject* window, QEvent* event) {
    const QEvent::Type type = event->type();
    const bool moved = type == QEvent::MouseMove && static_cast<QMouseEvent*>(event)->source() ==
                                                        Qt::MouseEventNotSynthesized; // no finger
    if (moved || type == QEvent::Enter || type == QEvent::Leave || type == QEvent::FocusOut) {
        rest_ = 0;
        platform_.window().unsetCursor();
    }
    // The base class answers false, so the window still gets every event that was looked at here.
    return QObject::eventFilter(window, event);
}

ScreenFrame GamePage::frame(Size pixels) {
    const QSizeF window = platform_.window().contentItem()->size();
    const double point = display_.factor();
    // The display's edges are multiplied by its factor to match the window's size: a left edge of
    // 20 at a factor of 1.5 goes in as 30.
    const Gen2TouchPad::Place now{.window = {window.width(), window.height()},
                                  .left = display_.left() * point,
                                  .top = display_.top() * point,
                                  .right = display_.right() * point,
                                  .bottom = display_.bottom() * point,
                                  .point_scale = point};
    frame_.set_window(now); // notches and the window may have moved
    return frame_.frame(pixels);
}

QVariantList GamePage::shapes() const {
    return frame_.pad().visible() ? touch_shapes(frame_.pad()) : QVariantList();
}

} // namespace tavrel
