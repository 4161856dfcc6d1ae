#pragma once

#include <array>
#include <vector>

#include "game/core/handheld.h"
#include "game/core/picture.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

/// A number as the handheld keeps it: its last eight bits.
constexpr std::uint8_t byte(int value) {
    return static_cast<std::uint8_t>(value);
}

/// The 8-bit handheld's picture hardware, for the first generation's own scenes: they write tiles,
/// maps, sprites and registers as the cartridge does, and render() makes one frame of it.
///
/// A frame holds shades. With `cvk` on, `slots` says for each of its pixels which palette colours
/// it.
struct Gen1Lcd {
    static constexpr int WIDTH = 160, HEIGHT = 144;
    static constexpr int MAP_SIDE = 32, MAP_BYTES = 1024; ///< cells
    static constexpr int TILE_PIXELS = 64;
    static constexpr int TILE_COUNT = 384, BLOCK_TILES = 128;
    static constexpr int SIGNED_BASE = 256; ///< where ids below 128 begin without LCDC_BLOCKS
    static constexpr int OAM_SLOTS = 40, OAM_BYTES = 4;
    static constexpr int OAM_X_OFFSET = 8, OAM_Y_OFFSET = 16, WINDOW_X_OFFSET = 7;
    static constexpr int SPRITES_PER_LINE = 10;

    // Bits of `lcdc`.
    static constexpr int LCDC_BG = 0x01;
    static constexpr int LCDC_OBJS = 0x02;
    static constexpr int LCDC_BG_MAP = 0x08; ///< the background shows map 1
    static constexpr int LCDC_BLOCKS = 0x10; ///< background and window ids count from tile 0
    static constexpr int LCDC_WINDOW = 0x20;
    static constexpr int LCDC_WIN_MAP = 0x40; ///< the window shows map 1
    static constexpr int LCDC_ON = 0x80;
    static constexpr int LCDC_DEFAULT = 0xE3;

    // Bits of a sprite's attributes.
    static constexpr int PALETTE_SLOT_MASK = 0x03;
    static constexpr int OAM_HIGH_PALS = 0x04; ///< the second sprite palette, with `cvk`
    static constexpr int OAM_PAL1 = 0x10;      ///< the same without it
    static constexpr int OAM_XFLIP = 0x20, OAM_YFLIP = 0x40;
    static constexpr int OAM_PRIO = 0x80; ///< behind all of the background but its first colour

    static constexpr int ATTRIBUTE_PALETTE_MASK = 0x07; ///< of a background cell

    using Map = std::array<std::uint8_t, MAP_BYTES>;

    std::array<std::uint8_t, TILE_COUNT * TILE_PIXELS> tiles{}; ///< tile by tile, row by row
    std::array<Map, 2> maps{};                                  ///< tile ids
    std::array<Map, 2> attribute_maps{};
    std::array<std::uint8_t, OAM_SLOTS * OAM_BYTES> oam{}; ///< y, x, tile, attributes
    bool cvk = false;
    PixelBuffer slots; ///< empty without `cvk`

    int lcdc = LCDC_DEFAULT;
    int scx = 0, scy = 0;
    int wy = 0, wx = WINDOW_X_OFFSET;
    int bgp = 0, obp0 = 0, obp1 = 0;
    std::vector<int> line_scx, line_scy; ///< for each line; below 0 the register counts
    int line_lag = 0;                    ///< lines by which those arrive late

    void clear_vram();
    void clear_oam() { oam.fill(0); }

    /// Copies tiles; those that either side lacks are left out.
    void load_tiles(int at, const TileStrip& strip, int first, int count);
    void fill_tile(int at, int index);

    /// Writes a block of ids into a map; what lies outside it is left out.
    void write_map(int which, Point at, int columns, int rows, ByteView ids);
    void fill_map(int which, int id);

    /// The first half of the attributes for map 0, the second for map 1.
    void load_attributes(ByteView rows);
    void fill_attributes(int which, Point at, int columns, int rows, int attribute);

    struct Sprite {
        std::uint8_t y = 0, x = 0, tile = 0, attributes = 0;
        bool operator==(const Sprite&) const = default;
    };
    void set_sprite(int slot, int y, int x, int tile, int attributes);
    Sprite sprite(int slot) const;
    std::array<Sprite, OAM_SLOTS> shadow_oam() const;

    PixelBuffer render();

private:
    struct Line;
    int tile_of(int id) const;
    void draw_cells(Line& line, int which, int from_x, int u, int v) const;
    void draw_sprites(Line& line) const;
};

} // namespace tavrel
