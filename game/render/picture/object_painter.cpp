/*
 * Draws a tile pixel by pixel and, through a map of claimed places that lasts from one call to the
 * next, settles which of several overlapping objects is seen.
 */
#include "game/render/picture/object_painter.h"

#include "game/core/handheld.h"

namespace tavrel {

void ObjectPainter::draw(const TileStrip& sheet, int tile, Point at, const Palette& palette,
                         TileFlips flips, bool behind) {
    constexpr int LAST = TILE - 1;
    const PixelBuffer* cover = behind ? &background_ : front_;
    if (!sheet.holds(tile)) {
        return;
    }
    for (int row = 0; row <= LAST; ++row) {
        const int y = at.y + row;
        const ByteView shades = sheet.row(tile, flips.y ? LAST - row : row);
        for (int column = 0; column <= LAST; ++column) {
            const int x = at.x + column;
            const std::size_t shade =
                shades[static_cast<std::size_t>(flips.x ? LAST - column : column)];
            // Clear pixels drop out before they can claim a place, and so do shades for which the
            // palette has no colour.
            if (shade == 0 || shade >= palette.size() || x < 0 || y < 0 || x >= picture_.width ||
                y >= picture_.height) {
                continue;
            }
            const auto place = static_cast<std::size_t>(y) * picture_.width + x;
            // The place is claimed before the cover is looked at, so an object that the background
            // hides still shuts out those drawn after it.
            if (claimed_.empty() || !claimed_[place]) {
                if (!claimed_.empty()) {
                    claimed_[place] = true;
                }
                if (!cover || cover->at(x, y) == 0) {
                    picture_.pixels[place] = pixel_of(palette[shade]);
                }
            }
        }
    }
}

} // namespace tavrel
