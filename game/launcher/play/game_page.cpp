#include "game/launcher/play/game_page.h"

#include "game/launcher/kit/touch_shapes.h"
#include "game/launcher/look/display.h"
#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

GamePage::GamePage(App& app, Gen2InputRuntime& input, const Gen2Options& options,
                   Platform& platform, LauncherDisplay& display)
    : platform_(platform),
      display_(display),
      frame_(app, input, platform.input(), options),
      redraw_(frame_.pad().redraw.connect([this] { Q_EMIT changed(); })),
      page_(platform, "tavrel/launcher/play/GamePage.qml",
            {{"game", QVariant::fromValue<QObject*>(this)}}) {}

ScreenFrame GamePage::frame(Size pixels) {
    const QSizeF window = platform_.window().contentItem()->size();
    const double point = display_.factor();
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
