/*
 * Works out which layers an overlay's two windows let through at a place, and draws the overlay's
 * tile map into a layer. The two halves do not use each other's results: whoever draws has to
 * clear what shown_at() leaves out, and do so after draw_overlay().
 */
#include "game/gen3/field/video/overlay.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/gen3/field/video/tile_row.h"
#include "game/gen3/field/video/tile_word.h"
#include "game/gen3/world/wrapping.h"

namespace tavrel {

namespace {

constexpr int SCREEN_WIDTH = 240, SCREEN_HEIGHT = 160;
constexpr int ALL_LAYERS = 31;

} // namespace

Gen3Windows::Span Gen3Windows::Span::of(int edges, int limit) {
    // The start is in the high byte, the end in the low one. With a limit of 240, 250 to 100
    // becomes 0 to 100, 200 to 250 becomes 200 to 240, and 200 to 100 stays and goes round the
    // edge.
    Span span{edges >> 8 & 255, edges & 255};
    if (span.start > limit && span.start > span.end) {
        span.start = 0;
    }
    if (span.end > limit) {
        span = {std::min(span.start, limit), limit};
    }
    return span;
}

Gen3Windows::Gen3Windows(const Gen3Overlay& overlay)
    : windows_{{{Span::of(overlay.win0h, SCREEN_WIDTH), Span::of(overlay.win0v, SCREEN_HEIGHT),
                 overlay.winin & ALL_LAYERS},
                {Span::of(overlay.win1h, SCREEN_WIDTH), Span::of(overlay.win1v, SCREEN_HEIGHT),
                 overlay.winin >> 8 & ALL_LAYERS}}},
      outside_(overlay.winout & ALL_LAYERS) {}

int Gen3Windows::shown_at(int x, int y) const {
    // Where the windows overlap, the first one decides alone.
    for (const Window& window : windows_) {
        if (window.x.contains(x) && window.y.contains(y)) {
            return window.shown;
        }
    }
    return outside_;
}

void draw_overlay(const Gen3Overlay& overlay, Rect picture, PixelBuffer& layer) {
    constexpr int MAP_TILES = 32, MAP_PIXELS = MAP_TILES * TILE;
    if (overlay.map.size() < static_cast<std::size_t>(MAP_TILES) * MAP_TILES) {
        return;
    }
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // With tiles of 8 pixels the map repeats every 256: 250 scrolled by 10 reads column 4.
            const int from_x = modulo(x + overlay.scroll.x, MAP_PIXELS);
            const int from_y = modulo(y + overlay.scroll.y, MAP_PIXELS);
            const Gen3TileWord word{
                overlay.map[static_cast<std::size_t>(from_y / TILE * MAP_TILES + from_x / TILE)]};
            const int column = word.h_flip() ? TILE - 1 - from_x % TILE : from_x % TILE;
            const int row = word.v_flip() ? TILE - 1 - from_y % TILE : from_y % TILE;
            const int index = Gen3TileRow::index_at(overlay.tiles, word.tile(), column, row);
            // Index 0 is transparent whatever the palette, so the layer keeps what it had.
            if (index != 0) {
                layer.set(picture.x + x, picture.y + y,
                          static_cast<std::uint8_t>(word.palette() << 4 | index));
            }
        }
    }
}

} // namespace tavrel
