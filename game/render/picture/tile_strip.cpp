/*
 * Copies one tile into a buffer of shades, cut to the part that lies inside it.
 */
#include "game/render/picture/tile_strip.h"

namespace tavrel {

void TileStrip::draw(int tile, PixelBuffer& into, Point at) const {
    if (!holds(tile)) {
        return;
    }
    // With at.x = -3, left is 3: columns 3 to 7 land on x 0 to 4.
    const int left = std::max(0, -at.x), right = std::min(TILE, into.width - at.x);
    const int top = std::max(0, -at.y), bottom = std::min(TILE, into.height - at.y);
    for (int y = top; y < bottom && left < right; ++y) {
        const ByteView from = row(tile, y);
        std::copy(
            from.begin() + left, from.begin() + right,
            into.pixels.begin() + static_cast<std::ptrdiff_t>(at.y + y) * into.width + at.x + left);
    }
}

} // namespace tavrel
