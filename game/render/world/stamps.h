#pragma once

#include <array>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

/// Four finished colours, the lightest shade first.
using ShadeColors = std::array<Pixel, 4>;

/// A small rectangle of shades on its way to a picture.
struct Stamp {
    const std::uint8_t* shades = nullptr; ///< null: nothing is drawn
    int stride = 0;                       ///< from one row to the next
    Size size;
    Point at;
    ShadeColors colors{};
    bool flip_x = false, flip_y = false;
    bool opaque = false; ///< else the lightest shade is clear
    Rect clip{};         ///< an empty one clips nothing

    static Stamp of(const TileStrip& strip, int tile);
    static Stamp of(const PixelBuffer& shades);
    Rect area() const { return {at.x, at.y, size.width, size.height}; }
};

Rect overlap(const Rect& a, const Rect& b);

/// Puts a stamp onto a picture whose corner lies at a point. Each pixel of the picture may stand
/// for `side` x `side` of the map's.
void put(Picture& picture, Point corner, const Stamp& stamp, int side = 1);

/// Stacks what is drawn over the ground in as few pictures as possible.
///
/// While the map scrolls by fractions of a pixel, what belongs to it moves with the ground, and
/// what belongs to the view stands still: each change from the one to the other begins a new layer.
/// At rest everything is one picture.
class LayerStack {
public:
    /// The ground is moved up and left by the fraction, each part of it from 0 to below 1. A ground
    /// whose pixels stand for several of the map's has none.
    LayerStack(Picture ground, PointF fraction, Size view, int side = 1);

    /// `still` says that the stamp belongs to the view. The clip belongs to the view too.
    void add(Stamp stamp, bool still, const Rect& clip = {});
    std::vector<Layer> take();

private:
    void flush();

    Picture ground_;
    PointF fraction_;
    Size view_;
    int side_;
    std::vector<Layer> layers_; ///< above the ground

    // The layer that is growing
    std::vector<Stamp> stamps_;
    bool still_ = false;
    Rect clip_{};
};

} // namespace tavrel
