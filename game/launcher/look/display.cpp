/*
 * Keeps the size of a point and the covered edges up to date for the pages. measure() runs at the
 * start and whenever a side of the window changes; it takes the factor from the window's size, or
 * on a handheld from the facts of the display, and set() tells the pages only if a result differs.
 */
#include "game/launcher/look/display.h"

#include "game/launcher/kit/launcher_kit.h"
#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

LauncherDisplay::LauncherDisplay(Platform& platform) : platform_(platform) {
    measure();
    // At once: the next picture is laid out already.
    connect(&platform.window(), &QWindow::widthChanged, this, &LauncherDisplay::measure);
    connect(&platform.window(), &QWindow::heightChanged, this, &LauncherDisplay::measure);
}

LauncherDisplay* LauncherDisplay::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).display());
}

void LauncherDisplay::measure() {
    if (!platform_.input_hardware().is_handheld()) {
        const QSizeF window = platform_.window().size();
        set(Gen2LauncherUI::window_factor({window.width(), window.height()}), {});
        return;
    }
    const DisplayFacts facts = platform_.desktop().display();
    const double ratio = platform_.window().effectiveDevicePixelRatio();
    set(Gen2LauncherUI::interface_factor(Gen2LauncherUI::display_density(facts, true), ratio),
        Gen2LauncherUI::safe_area_insets(facts, ratio, true));
}

void LauncherDisplay::set(double factor, const SafeArea& covered) {
    // A factor of 1.5 at a ratio of 2 makes 3 pixels. The ratio can change alone, so pixels_ is
    // compared too.
    const double pixels = factor * platform_.window().effectiveDevicePixelRatio();
    if (factor_ != factor || pixels_ != pixels || covered_ != covered) {
        factor_ = factor;
        pixels_ = pixels;
        covered_ = covered;
        Q_EMIT changed();
    }
}

} // namespace tavrel
