/*
 * Draws a frame of shades from the tiles, maps, sprites and registers as they stand when render()
 * is called. A line starts as colour indexes of the background, with the window written over them;
 * bgp then turns these into shades, and sprites go on top through their own palettes. The indexes
 * stay in the line beside the shades because sprites need them to tell where the background hides
 * them. The methods that write tiles, maps and sprites leave out what falls outside their arrays.
 */
#include "game/render/gen1/gen1_lcd.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr int shade_of(int palette, int index) {
    // Two bits an index, the lowest for index 0: a palette of 0x1B gives shade 3 for index 0 and
    // shade 2 for index 1.
    return palette >> 2 * (index & 3) & 3;
}

int scroll_of(const std::vector<int>& lines, int line, int usual) {
    // Lines before the list, past its end or with a negative entry take the register's value.
    const bool given = line >= 0 && static_cast<std::size_t>(line) < lines.size();
    return given && lines[static_cast<std::size_t>(line)] >= 0
               ? lines[static_cast<std::size_t>(line)]
               : usual;
}

} // namespace

/// What a line is drawn into: colour indexes of the background first, then shades and slots.
struct Gen1Lcd::Line {
    int y = 0;
    std::array<std::uint8_t, WIDTH> background{}, shades{}, slots{};
};

void Gen1Lcd::clear_vram() {
    // Sprites and registers stay as they are; clear_oam() empties the sprites.
    tiles.fill(0);
    for (Map* map : {&maps[0], &maps[1], &attribute_maps[0], &attribute_maps[1]}) {
        map->fill(0);
    }
}

void Gen1Lcd::load_tiles(int at, const TileStrip& strip, int first, int count) {
    // Skipping at the front keeps source and target paired: with `at` at -2 and `first` at 0, the
    // strip's tile 2 lands on tile 0. If nothing is left, `end` does not exceed `begin` and the
    // loop does not run.
    const int begin = std::max({0, -at, -first});
    const int end = std::min({count, TILE_COUNT - at, strip.tiles - first});
    for (int i = begin; i < end; ++i) {
        auto to = tiles.begin() + std::ptrdiff_t{at + i} * TILE_PIXELS;
        for (int y = 0; y < TILE; ++y) {
            // The end of one copied row is where the next begins, since a tile's rows lie one
            // after another.
            to = std::ranges::copy(strip.row(first + i, y), to).out;
        }
    }
}

void Gen1Lcd::fill_tile(int at, int index) {
    if (at >= 0 && at < TILE_COUNT) {
        std::fill_n(tiles.begin() + std::ptrdiff_t{at} * TILE_PIXELS, TILE_PIXELS,
                    static_cast<std::uint8_t>(index & 3));
    }
}

void Gen1Lcd::write_map(int which, Point at, int columns, int rows, ByteView ids) {
    Map& map = maps[static_cast<std::size_t>(which & 1)];
    const Rect whole{0, 0, MAP_SIDE, MAP_SIDE};
    std::size_t next = 0;
    for (int row = 0; row < rows; ++row) {
        // A cell outside the map still uses up its id, so the block keeps its shape. Four columns
        // at x 30 lose two ids in a row, and the next row starts with the fifth id. Too few ids
        // end the writing early.
        for (int column = 0; column < columns && next < ids.size(); ++column, ++next) {
            const Point cell{at.x + column, at.y + row};
            if (whole.contains(cell)) {
                map[static_cast<std::size_t>(cell.y * MAP_SIDE + cell.x)] = ids[next];
            }
        }
    }
}

void Gen1Lcd::fill_map(int which, int id) {
    maps[static_cast<std::size_t>(which & 1)].fill(static_cast<std::uint8_t>(id));
}

void Gen1Lcd::load_attributes(ByteView rows) {
    // Short data leaves the remaining cells of both maps unchanged, and an odd last byte is
    // ignored.
    const std::size_t half = std::min<std::size_t>(rows.size() / 2, MAP_BYTES);
    std::ranges::copy(rows.first(half), attribute_maps[0].begin());
    std::ranges::copy(rows.subspan(half, half), attribute_maps[1].begin());
}

void Gen1Lcd::fill_attributes(int which, Point at, int columns, int rows, int attribute) {
    Map& map = attribute_maps[static_cast<std::size_t>(which & 1)];
    // A block wholly beside the map leaves `left` at or beyond `right`, and nothing is written.
    const int left = std::max(at.x, 0), right = std::min(at.x + columns, MAP_SIDE);
    for (int y = std::max(at.y, 0); y < std::min(at.y + rows, MAP_SIDE) && left < right; ++y) {
        std::fill_n(map.begin() + std::ptrdiff_t{y} * MAP_SIDE + left, right - left,
                    static_cast<std::uint8_t>(attribute));
    }
}

void Gen1Lcd::set_sprite(int slot, int y, int x, int tile, int attributes) {
    if (slot >= 0 && slot < OAM_SLOTS) {
        const auto to = oam.begin() + std::ptrdiff_t{slot} * OAM_BYTES;
        // Values wrap to a byte, so a y of -4 is kept as 252.
        std::ranges::transform(std::array{y, x, tile, attributes}, to,
                               [](int value) { return static_cast<std::uint8_t>(value); });
    }
}

Gen1Lcd::Sprite Gen1Lcd::sprite(int slot) const {
    // A sprite of zeros lies 16 lines above the picture and so is not seen.
    if (slot < 0 || slot >= OAM_SLOTS) {
        return {};
    }
    const std::uint8_t* const entry = oam.data() + std::ptrdiff_t{slot} * OAM_BYTES;
    return {entry[0], entry[1], entry[2], entry[3]};
}

std::array<Gen1Lcd::Sprite, Gen1Lcd::OAM_SLOTS> Gen1Lcd::shadow_oam() const {
    std::array<Sprite, OAM_SLOTS> sprites;
    for (int slot = 0; slot < OAM_SLOTS; ++slot) {
        sprites[static_cast<std::size_t>(slot)] = sprite(slot);
    }
    return sprites;
}

int Gen1Lcd::tile_of(int id) const {
    // Without LCDC_BLOCKS id 5 means tile 261 while id 200 stays 200. The highest result is 383,
    // the last tile.
    return (lcdc & LCDC_BLOCKS) != 0 || id >= BLOCK_TILES ? id : id + SIGNED_BASE;
}

/// Draws a row of a map from a place of the line to its end; (u, v) is the map's pixel there.
void Gen1Lcd::draw_cells(Line& line, int which, int from_x, int u, int v) const {
    // Both directions wrap after 32 cells, so a scrolled map goes on with its other side.
    const auto map_row = static_cast<std::size_t>((v / TILE & (MAP_SIDE - 1)) * MAP_SIDE);
    const Map& map = maps[static_cast<std::size_t>(which)];
    const Map& attributes = attribute_maps[static_cast<std::size_t>(which)];
    for (int x = from_x; x < WIDTH;) {
        const std::size_t cell = map_row + static_cast<std::size_t>(u / TILE & (MAP_SIDE - 1));
        // Tile 3 at v 13 starts at 3 * 64 + 5 * 8 = 232.
        const auto row =
            static_cast<std::size_t>(tile_of(map[cell]) * TILE_PIXELS + v % TILE * TILE);
        const auto slot = static_cast<std::uint8_t>(attributes[cell] & ATTRIBUTE_PALETTE_MASK);
        // Runs to the next edge of a tile, so map and attributes are looked up once a cell. A
        // scroll that begins inside a tile makes the first run shorter: from u 5 it is 3 pixels.
        do {
            line.background[static_cast<std::size_t>(x)] =
                tiles[row + static_cast<std::size_t>(u % TILE)];
            line.slots[static_cast<std::size_t>(x)] = slot;
            ++x;
            ++u;
        } while (u % TILE != 0 && x < WIDTH);
    }
}

void Gen1Lcd::draw_sprites(Line& line) const {
    std::array<Sprite, SPRITES_PER_LINE> found;
    std::size_t count = 0;
    // Slots are taken in order before x is looked at, so a sprite beside the picture still uses up
    // one of the line's ten places.
    for (int slot = 0; slot < OAM_SLOTS && count < found.size(); ++slot) {
        const Sprite candidate = sprite(slot);
        const int top = candidate.y - OAM_Y_OFFSET;
        if (line.y >= top && line.y < top + TILE) {
            found[count++] = candidate;
        }
    }
    // The leftmost lies on top, and of those at one place the one in the lowest slot.
    std::stable_sort(found.begin(), found.begin() + static_cast<std::ptrdiff_t>(count),
                     [](const Sprite& a, const Sprite& b) { return a.x < b.x; });
    // Pixels that a sprite nearer the front has claimed; those after it in the order must not draw
    // there.
    std::array<bool, WIDTH> taken{};
    for (std::size_t i = 0; i < count; ++i) {
        const Sprite& shown = found[i];
        // Stored places are 16 lines and 8 columns larger than those on screen, which lets sprites
        // hang over the top and left borders.
        const int down = line.y - (shown.y - OAM_Y_OFFSET);
        const int row = (shown.attributes & OAM_YFLIP) != 0 ? TILE - 1 - down : down;
        const int palette =
            (shown.attributes & (cvk ? OAM_HIGH_PALS : OAM_PAL1)) != 0 ? obp1 : obp0;
        for (int column = 0; column < TILE; ++column) {
            const int at = shown.x - OAM_X_OFFSET + column;
            const int from = (shown.attributes & OAM_XFLIP) != 0 ? TILE - 1 - column : column;
            if (at < 0 || at >= WIDTH || taken[static_cast<std::size_t>(at)]) {
                continue;
            }
            const auto x = static_cast<std::size_t>(at);
            const int index =
                tiles[static_cast<std::size_t>(shown.tile * TILE_PIXELS + row * TILE + from)];
            // Index 0 is transparent and claims nothing, so a sprite further back can still show
            // here.
            if (index == 0) {
                continue;
            }
            taken[x] = true; // even from where the background hides it
            if ((shown.attributes & OAM_PRIO) == 0 || line.background[x] == 0) {
                line.shades[x] = static_cast<std::uint8_t>(shade_of(palette, index));
                // The sprite's palette replaces the background's slot together with the shade, or
                // the pixel would be coloured by the wrong one.
                line.slots[x] = shown.attributes & PALETTE_SLOT_MASK;
            }
        }
    }
}

PixelBuffer Gen1Lcd::render() {
    PixelBuffer frame(WIDTH, HEIGHT);
    // Set before the early return, so a screen that is off also has slots of the frame's size, and
    // slots of an earlier frame go once `cvk` is off.
    slots = cvk ? frame : PixelBuffer();
    if ((lcdc & LCDC_ON) == 0) {
        return frame;
    }
    const int window_left = wx - WINDOW_X_OFFSET;
    int window_line = 0; // counts only lines that show the window
    for (int y = 0; y < HEIGHT; ++y) {
        Line line;
        line.y = y;
        if ((lcdc & LCDC_BG) != 0) {
            const int u = scroll_of(line_scx, y - line_lag, scx) & 0xFF;
            const int v = (scroll_of(line_scy, y - line_lag, scy) + y) & 0xFF;
            draw_cells(line, (lcdc & LCDC_BG_MAP) != 0 ? 1 : 0, 0, u, v);
        }
        if ((lcdc & LCDC_WINDOW) != 0 && y >= wy && window_left < WIDTH) {
            // A window that begins left of the picture loses its first columns: a wx of 3 starts
            // at x 0 with the window's column 4. Scrolling does not move it.
            const int from = std::max(window_left, 0);
            draw_cells(line, (lcdc & LCDC_WIN_MAP) != 0 ? 1 : 0, from, from - window_left,
                       window_line++);
        }
        // Without background or window the indexes are still 0 and take the first shade of bgp.
        for (std::size_t x = 0; x < WIDTH; ++x) {
            line.shades[x] = static_cast<std::uint8_t>(shade_of(bgp, line.background[x]));
        }
        if ((lcdc & LCDC_OBJS) != 0) {
            draw_sprites(line);
        }
        const auto row = std::ptrdiff_t{y} * WIDTH;
        std::ranges::copy(line.shades, frame.pixels.begin() + row);
        if (cvk) {
            std::ranges::copy(line.slots, slots.pixels.begin() + row);
        }
    }
    return frame;
}

} // namespace tavrel
