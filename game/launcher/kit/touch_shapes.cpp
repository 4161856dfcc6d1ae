/*
 * Flattens the shapes of an on-screen pad into a list of maps that QML can read, in the pad's own
 * order. The list is a copy and must be made again when the pad changes.
 */
#include "game/launcher/kit/touch_shapes.h"

#include <QColor>

namespace tavrel {

namespace {

QColor qt(const Color& color) {
    // Channels pass unscaled; fromRgbF() counts them from 0 to 1.
    return QColor::fromRgbF(color.r, color.g, color.b, color.a);
}

} // namespace

QVariantList touch_shapes(const Gen2TouchPad& pad) {
    const RectF& place = pad.place().pad;
    QVariantList shapes;
    for (const Gen2TouchPad::Shape& shape : pad.shapes()) {
        // Areas count from the pad's corner: with the pad at 20, 500, a shape at 10, 30 is painted
        // at 30, 530.
        shapes.push_back(QVariantMap{{"x", place.x + shape.area.x},
                                     {"y", place.y + shape.area.y},
                                     {"width", shape.area.width},
                                     {"height", shape.area.height},
                                     {"corner", shape.corner},
                                     {"fill", qt(shape.fill)},
                                     {"border", qt(shape.border)},
                                     {"borderWidth", shape.border_width},
                                     {"label", QString::fromStdString(shape.label)},
                                     {"labelSize", shape.label_size},
                                     {"labelColor", qt(shape.label_color)}});
    }
    return shapes;
}

} // namespace tavrel
