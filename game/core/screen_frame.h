#pragma once

#include <vector>

#include "game/core/picture.h"

namespace tavrel {

struct PointF {
    double x = 0, y = 0;
    bool operator==(const PointF&) const = default;
};

struct SizeF {
    double width = 0, height = 0;
    bool operator==(const SizeF&) const = default;
};

/// A rectangle in fractions of a pixel.
struct RectF {
    double x = 0, y = 0, width = 0, height = 0;
    bool operator==(const RectF&) const = default;
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(PointF p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
    PointF centre() const { return {x + width / 2, y + height / 2}; }
};

/// What two rectangles share; an empty one if they lie apart.
RectF overlap(const RectF& a, const RectF& b);

/// One picture on its place.
struct Layer {
    SharedPicture picture;
    double x = 0, y = 0; ///< of its corner, in the frame's pixels
    double scale = 1;    ///< the frame's pixels per pixel of the picture
    RectF clip{};        ///< in the frame's pixels; an empty one clips nothing
    double opacity = 1;
    bool smooth = false; ///< linear instead of nearest sampling

    /// A rectangle of one colour. Shown in frame after frame it is best made of the same picture of
    /// a single pixel.
    static Layer solid(const Color& color, const RectF& area);
    static Layer solid(SharedPicture pixel, const RectF& area);

    /// The part of the frame that a layer with a picture covers.
    RectF seen() const;

    bool operator==(const Layer&) const = default;
};

/// What a screen shows: layers from the bottom up. The window composes them on the graphics card,
/// flatten() composes the same for tests and pictures.
struct ScreenFrame {
    int width = 0, height = 0;
    Pixel background{0, 0, 0, 255};
    std::vector<Layer> layers;

    bool operator==(const ScreenFrame&) const = default;
};

Picture flatten(const ScreenFrame& frame);

} // namespace tavrel
