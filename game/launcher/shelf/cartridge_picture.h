#pragma once

#include <QColor>
#include <QImage>
#include <QRectF>
#include <string_view>

class QPainter;

namespace tavrel {

/// The picture that we have made for an edition's cartridge, in its box; a null image for an
/// unknown edition. Drawn anew for every width, so that it is sharp on any display: keep what you
/// get.
QImage cartridge_picture(std::string_view game_id, int width);

/// How an empty place for a cartridge is drawn.
struct BayColors {
    QColor fill, outline;
    QColor parts; ///< grip and label
};

/// The outline of a missing cartridge in its box; `point` is the length of an interface point in
/// the picture's pixels.
void paint_cartridge_bay(QPainter& painter, std::string_view game_id, const QRectF& box,
                         const BayColors& colors, double point);

} // namespace tavrel
