#pragma once

#include <QPainterPath>
#include <string_view>

namespace tavrel {

/// The plastic of a cartridge: all of a generation share it, and it fits the same box on the shelf.
/// Parts are given in fractions of the shell.
struct CartridgeShell {
    double aspect; ///< width by height
    QRectF grip, label;
    bool wide; ///< the flat one of the 32-bit handheld

    static const CartridgeShell& of(std::string_view game_id);

    /// Where it stands in a cartridge's box: full width, in the middle.
    QRectF area_in(const QRectF& box) const;

    /// Its outline in pixels.
    QPainterPath outline(const QRectF& area) const;

    /// A part of it in pixels.
    static QRectF part(const QRectF& area, const QRectF& fractions);
};

} // namespace tavrel
