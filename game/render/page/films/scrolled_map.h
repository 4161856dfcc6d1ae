#pragma once

#include <algorithm>
#include <functional>
#include <span>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

/// A cell of the handheld's background.
struct MapCell {
    TileStrip sheet{};
    int tile = 0; ///< one that the sheet lacks is blank
    int palette = 0;
    TileFlips flips{};
    bool in_front = false; ///< of objects
};

/// A background as movies show it: 32 x 32 cells that go round in both directions, and each line of
/// the picture moved by itself. Objects are laid over it by an ObjectPainter.
struct ScrolledMap {
    static constexpr int WIDTH = 160, HEIGHT = 144, SIDE = 32, CELLS = SIDE * SIDE;

    Picture picture{WIDTH, HEIGHT, pixel_of(BLACK)};
    PixelBuffer shades{WIDTH, HEIGHT}; ///< hide objects that are behind the background
    PixelBuffer front{WIDTH, HEIGHT};  ///< hide all objects

    using CellAt = std::function<MapCell(Point cell)>;
    using ScrollAt = std::function<Point(int line)>; ///< the map's point in the line's corner
    void draw(const CellAt& cell_at, const ScrollAt& scroll_at, std::span<const Palette> palettes);
};

/// What a scroll register held on a line of the picture. What is written during a line counts from
/// the next one on. Without values of their own all lines have the same.
inline int on_line(ByteView lines, int line, int otherwise) {
    const auto place = static_cast<std::size_t>(std::max(line - 1, 0));
    return place < lines.size() ? lines[place] : otherwise;
}

/// Colours as the handheld's palette memory holds them: fifteen bits each.
Palette palette_of(std::span<const std::uint16_t> words);

} // namespace tavrel
