#include "game/launcher/look/display.h"

#include "game/launcher/kit/launcher_kit.h"
#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

LauncherDisplay::LauncherDisplay(Platform& platform) : platform_(platform) {
    measure();
}

LauncherDisplay* LauncherDisplay::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).display());
}

void LauncherDisplay::measure() {
    if (pretending_ || !platform_.input_hardware().is_handheld()) {
        return; // a desktop scales the window's units itself
    }
    const DisplayFacts facts = platform_.desktop().display();
    const double ratio = platform_.window().effectiveDevicePixelRatio();
    set(Gen2LauncherUI::interface_factor(Gen2LauncherUI::display_density(facts, true), ratio),
        Gen2LauncherUI::safe_area_insets(facts, ratio, true));
}

void LauncherDisplay::pretend(double density, const SafeArea& covered) {
    pretending_ = true;
    set(density, covered);
}

void LauncherDisplay::set(double factor, const SafeArea& covered) {
    if (factor_ != factor || covered_ != covered) {
        factor_ = factor;
        covered_ = covered;
        Q_EMIT changed();
    }
}

} // namespace tavrel
