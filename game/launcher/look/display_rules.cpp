/*
 * Pure arithmetic from display facts and window sizes to scales, covered edges and bar heights. It
 * keeps no state, and its limits hold odd input within usable factors.
 */
#include "game/launcher/look/display_rules.h"

#include <algorithm>
#include <cmath>

namespace tavrel::Gen2LauncherUI {

namespace {
constexpr double PHONE_LANDSCAPE_HEIGHT = 600;
constexpr double LEAST_PIXELS = 0.01; // for one unit: nothing is divided by less
constexpr SizeF ROOMY{1280, 720};     // larger windows enlarge the pages
constexpr double STEPS = 4;           // to twice the size: small changes of a window change nothing
} // namespace

double display_density(const DisplayFacts& display, bool handheld) {
    if (!handheld) {
        return 1;
    }
    // A scale of 1 or less tells nothing, so the dots decide: 320 per inch give 2.
    return display.scale > 1 ? display.scale : std::clamp(display.dots_per_inch / 160, 1.0, 4.0);
}

double interface_factor(double density, double pixels_per_unit) {
    if (std::abs(density - 1) < 1e-6) {
        return 1;
    }
    // A density of 3 at 2 pixels for a unit enlarges by 1.5.
    return std::clamp(density / std::max(pixels_per_unit, LEAST_PIXELS), 0.25, 8.0);
}

double window_factor(SizeF window) {
    const double larger = std::min(window.width / ROOMY.width, window.height / ROOMY.height);
    // The tighter side decides, rounded down to quarters: 1700 by 1000 is 1.328 times as wide and
    // gives 1.25. Smaller windows stay at 1.
    return std::clamp(std::floor(larger * STEPS) / STEPS, 1.0, 4.0);
}

double point_scale(double density, double pixels_per_unit, bool handheld) {
    return handheld ? density / std::max(pixels_per_unit, LEAST_PIXELS) : 1;
}

SafeArea safe_area_insets(const DisplayFacts& display, double pixels_per_unit, bool handheld) {
    const RectF& safe = display.safe_area;
    if (!handheld || safe.width <= 0 || safe.height <= 0 || display.size.width <= 0 ||
        display.size.height <= 0) {
        // Without a usable safe area nothing counts as covered, rather than the whole display.
        return {};
    }
    const auto units = [&](double pixels) {
        return std::max(pixels, 0.0) / std::max(pixels_per_unit, LEAST_PIXELS);
    };
    // On a height of 2400 with a safe area from 100 to 2300, 2 pixels for a unit make 50 units
    // above and below.
    return {units(safe.x), units(safe.y), units(display.size.width - safe.x - safe.width),
            units(display.size.height - safe.y - safe.height)};
}

bool phone_landscape(SizeF view) {
    return view.width > view.height && view.height < PHONE_LANDSCAPE_HEIGHT;
}

double bar_padding(SizeF view) {
    return phone_landscape(view) ? BAR_VERTICAL_PADDING / 2 : BAR_VERTICAL_PADDING;
}

double bottom_band(SizeF view) {
    // 72 as a rule, and 60 for a view of 800 by 400.
    return TOUCH_TARGET + bar_padding(view);
}

} // namespace tavrel::Gen2LauncherUI
