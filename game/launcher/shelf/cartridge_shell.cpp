/*
 * Describes the two shells, upright and wide, and turns their fractions into pixels. A caller
 * picks one with of(), places it in a box with area_in(), and passes that area to outline() and
 * part(). Corners and steps follow the area's size, so the form is the same at any scale.
 */
#include "game/launcher/shelf/cartridge_shell.h"

#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr double CORNER = 0.07; ///< of the width
constexpr QSizeF NOTCH{0.1, 0.06};
constexpr double STEP = 0.025, STEP_BEGINS = 0.19;

const CartridgeShell UPRIGHT{
    1058.0 / 1201, {0.17, 0.05, 0.6, 0.17}, {0.13, 0.28, 0.74, 0.6}, false};
const CartridgeShell WIDE{1058.0 / 607, {0.3, 0.07, 0.4, 0.13}, {0.13, 0.22, 0.74, 0.66}, true};

} // namespace

// An id that is not of GEN3, even an unknown one, gets the upright shell. Both live as long as the
// program, so the reference may be kept.
const CartridgeShell& CartridgeShell::of(std::string_view game_id) {
    return RomRegistry::is_generation(game_id, RomRegistry::GEN3) ? WIDE : UPRIGHT;
}

QRectF CartridgeShell::area_in(const QRectF& box) const {
    // The box's height does not limit the result. In a box of 1058 by 1201 the wide shell is 607
    // high and begins 297 below the top.
    const double height = box.width() / aspect;
    return {box.x(), box.y() + (box.height() - height) / 2, box.width(), height};
}

QRectF CartridgeShell::part(const QRectF& area, const QRectF& fractions) {
    return {area.x() + fractions.x() * area.width(), area.y() + fractions.y() * area.height(),
            fractions.width() * area.width(), fractions.height() * area.height()};
}

QPainterPath CartridgeShell::outline(const QRectF& area) const {
    const double left = area.left(), right = area.right(), top = area.top(), bottom = area.bottom();
    const double round = CORNER * area.width(), across = 2 * round;
    QPainterPath path;
    if (wide) {
        const double step = STEP * area.width(), below = top + STEP_BEGINS * area.height();
        path.moveTo(left, top + round);
        // Angles count anticlockwise from the right, so -90 turns clockwise. arcTo() first draws a
        // line to where its arc begins, which is why most straight edges have no call of their
        // own.
        path.arcTo(left, top, across, across, 180, -90);
        path.arcTo(right - across, top, across, across, 90, -90);
        path.lineTo(right, below);
        path.lineTo(right - step, below);
        path.arcTo(right - step - across, bottom - across, across, across, 0, -90);
        path.arcTo(left + step, bottom - across, across, across, -90, -90);
        path.lineTo(left + step, below);
        path.lineTo(left, below);
    } else {
        const double notch = NOTCH.width() * area.width();
        const double deep = top + NOTCH.height() * area.height();
        path.moveTo(left, top + round);
        path.arcTo(left, top, across, across, 180, -90);
        path.lineTo(right - notch, top);
        path.lineTo(right - notch, deep);
        path.lineTo(right, deep);
        path.arcTo(right - across, bottom - across, across, across, 0, -90);
        path.arcTo(left, bottom - across, across, across, -90, -90);
    }
    // Draws the last piece of the left edge, up to the start below the first corner.
    path.closeSubpath();
    return path;
}

} // namespace tavrel
