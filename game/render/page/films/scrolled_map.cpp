/*
 * Draws a background pixel by pixel as the callbacks describe it: the scroll is asked for once a
 * line, the cell once for each stretch of a tile. Colours, shades and the shades that cover
 * objects are written together, so that an ObjectPainter can go on from them.
 */
#include "game/render/page/films/scrolled_map.h"

#include <array>
#include <vector>

#include "game/import/codecs/vell_palette.h"

namespace tavrel {

Palette palette_of(std::span<const std::uint16_t> words) {
    Palette palette;
    for (const std::uint16_t word : words) {
        palette.push_back(VellPalette::from_packed(word));
    }
    return palette;
}

void ScrolledMap::draw(const CellAt& cell_at, const ScrollAt& scroll_at,
                       std::span<const Palette> palettes) {
    constexpr int SIDE_PIXELS = SIDE * TILE, LAST = TILE - 1;
    constexpr std::array<std::uint8_t, TILE> BLANK{};
    std::vector<std::array<Pixel, 4>> colours(palettes.size());
    for (std::size_t i = 0; i < palettes.size(); ++i) {
        std::transform(palettes[i].begin(),
                       palettes[i].begin() + std::min<std::ptrdiff_t>(std::ssize(palettes[i]), 4),
                       colours[i].begin(), pixel_of);
    }
    for (int y = 0; y < HEIGHT; ++y) {
        const Point scroll = scroll_at(y);
        // The side is 256, a power of two, so the mask also wraps negative places: -8 becomes 248.
        const int map_y = (y + scroll.y) & (SIDE_PIXELS - 1);
        for (int x = 0, run = 0; x < WIDTH; x += run) {
            const int map_x = (x + scroll.x) & (SIDE_PIXELS - 1), left = map_x % TILE;
            // Stops at the tile's end or the picture's. With a scroll of 3 the runs are 5, then 19
            // times 8, then 3.
            run = std::min(TILE - left, WIDTH - x);
            const MapCell cell = cell_at({map_x / TILE, map_y / TILE});
            const int row = cell.flips.y ? LAST - map_y % TILE : map_y % TILE;
            const ByteView tile =
                cell.sheet.holds(cell.tile) ? cell.sheet.row(cell.tile, row) : ByteView(BLANK);
            const std::array<Pixel, 4>& palette =
                colours.at(static_cast<std::size_t>(cell.palette));
            for (int i = 0; i < run; ++i) {
                const int column = cell.flips.x ? LAST - left - i : left + i;
                const std::uint8_t shade = tile[static_cast<std::size_t>(column)] & 3;
                const auto place = static_cast<std::size_t>(y * WIDTH + x + i);
                shades.pixels[place] = shade;
                // Other cells write 0 over what an earlier draw left.
                front.pixels[place] = cell.in_front ? shade : 0;
                picture.pixels[place] = palette[shade];
            }
        }
    }
}

} // namespace tavrel
