#pragma once

#include <vector>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

/// Lays the handheld's objects over a picture, by its rules: of two objects the first one drawn is
/// seen, even where it hides behind the background itself.
class ObjectPainter {
public:
    static constexpr int MOST_OBJECTS = 40;

    /// `background` holds the shades under the picture, for objects behind it; `front` those that
    /// cover all other objects too.
    ObjectPainter(Picture& picture, const PixelBuffer& background,
                  const PixelBuffer* front = nullptr)
        : picture_(picture),
          background_(background),
          front_(front),
          claimed_(picture.pixels.size()) {}

    /// Some pages lay their objects the other way round.
    void let_later_ones_cover() { claimed_.clear(); }

    /// A tile with its corner at a point of the picture. Shade 0 is clear.
    void draw(const TileStrip& sheet, int tile, Point at, const Palette& palette,
              TileFlips flips = {}, bool behind = false);

private:
    Picture& picture_;
    const PixelBuffer& background_;
    const PixelBuffer* front_;
    std::vector<bool> claimed_;
};

} // namespace tavrel
