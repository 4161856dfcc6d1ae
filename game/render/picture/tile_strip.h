#pragma once

#include <algorithm>

#include "game/core/bytes.h"
#include "game/core/handheld.h"
#include "game/core/picture.h"

namespace tavrel {

/// Tiles of 8 x 8 shades side by side in one row, as the cache keeps glyphs, tilesets and other
/// sheets. Only a look at bytes that somebody else keeps.
struct TileStrip {
    static constexpr int TILE_PIXELS = 64;

    ByteView pixels;
    int tiles = 0;

    TileStrip() = default;

    /// All the tiles that the bytes hold.
    explicit TileStrip(ByteView all)
        : TileStrip(all,
                    static_cast<int>(std::min<std::size_t>(all.size() / TILE_PIXELS, 1 << 20))) {}

    /// A strip that is shorter than it says has no tiles.
    TileStrip(ByteView bytes, int count) {
        if (count > 0 && static_cast<std::size_t>(count) <= bytes.size() / TILE_PIXELS) {
            pixels = bytes;
            tiles = count;
        }
    }

    bool holds(int tile) const { return tile >= 0 && tile < tiles; }

    /// The eight shades of a row of a tile that it holds.
    ByteView row(int tile, int y) const {
        return pixels.subspan((static_cast<std::size_t>(y) * tiles + tile) * TILE, TILE);
    }

    /// Copies a tile, lightest shade and all, with its corner at a point. What does not fit is left
    /// out; a tile that the strip lacks leaves everything as it was.
    void draw(int tile, PixelBuffer& into, Point at) const;
};

} // namespace tavrel
