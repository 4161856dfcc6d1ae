#pragma once

#include "game/core/ports/desktop.h"
#include "game/core/screen_frame.h"

namespace tavrel {

/// What notches and system bars cover of a window, in its units.
struct SafeArea {
    double left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const SafeArea&) const = default;
};

/// How large a point, the launcher's unit, is on a display, and what of a window is kept clear.
///
/// A "unit" below is the window's own: the system draws it with `pixels_per_unit` pixels.
namespace Gen2LauncherUI {

inline constexpr double TOUCH_TARGET = 48;
inline constexpr double BAR_VERTICAL_PADDING = 24;

/// Pixels for one point. Phones and tablets tell it by their scale or else their dots per inch;
/// elsewhere it is 1, and the desktop's own scaling and the window's size do the rest.
double display_density(const DisplayFacts& display, bool handheld);

/// By what the pages are enlarged so that a point covers `density` pixels.
double interface_factor(double density, double pixels_per_unit);

/// By what they are enlarged in a desktop's window. One that is larger than they need may fill a
/// television, which is read from a couch.
double window_factor(SizeF window);

/// Units for one point, for what is drawn outside the pages, such as the on-screen pad.
double point_scale(double density, double pixels_per_unit, bool handheld);

SafeArea safe_area_insets(const DisplayFacts& display, double pixels_per_unit, bool handheld);

/// Whether the view is that of a phone held sideways.
bool phone_landscape(SizeF view);

/// Above and below the bar at the foot of a page.
double bar_padding(SizeF view);

/// The height of that bar's band.
double bottom_band(SizeF view);

} // namespace Gen2LauncherUI

} // namespace tavrel
