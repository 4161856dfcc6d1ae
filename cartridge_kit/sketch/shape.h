#pragma once

#include <vector>

#include "cartridge_kit/sketch/mask.h"

namespace tavrel {

struct Spot {
    double x = 0, y = 0;
};

/// How a drawing is looked at: moved, turned, enlarged, from the other side.
class View {
public:
    View() = default;

    /// Applied after what the view does already.
    View moved(double x, double y) const { return then({1, 0, 0, 1, x, y}); }
    View zoomed(double factor) const { return then({factor, 0, 0, factor, 0, 0}); }
    View mirrored(double axis) const { return then({-1, 0, 0, 1, 2 * axis, 0}); }
    View turned(double degrees, Spot centre) const;
    View then(const View& next) const;

    Spot operator()(Spot p) const {
        return {xx_ * p.x + xy_ * p.y + x_, yx_ * p.x + yy_ * p.y + y_};
    }
    double scale() const;                                ///< of lengths
    bool flips() const { return xx_ * yy_ < xy_ * yx_; } ///< left and right change places

private:
    View(double xx, double xy, double yx, double yy, double x, double y)
        : xx_(xx), xy_(xy), yx_(yx), yy_(yy), x_(x), y_(y) {}

    double xx_ = 1, xy_ = 0, yx_ = 0, yy_ = 1, x_ = 0, y_ = 0;
};

/// Something drawn with a few numbers. Places are pixels, and pixel (0, 0) reaches from 0 to 1.
struct Shape {
    enum class Kind {
        OVAL,    ///< centre, radii, and how far it is turned
        CURVE,   ///< a round outline through these points
        CORNERS, ///< a straight one
        LIMB,    ///< a round band through these points, each with a radius
        LINE,    ///< one pixel wide
    };

    Kind kind = Kind::OVAL;
    std::vector<double> numbers;

    /// The point that the numbers begin with.
    Spot start() const { return {numbers[0], numbers[1]}; }

    bool is_sound() const;
    Mask mask(const View& view) const;
};

} // namespace tavrel
