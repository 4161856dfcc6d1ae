/*
 * Draws small scenes with Gen1Lcd and reads single pixels, so that one wrong rule of tile
 * addressing, scrolling, window or sprites shows up as a wrong shade. The fixture gives tiles a
 * shade that follows from their number, which lets a pixel tell the tile it came from. A test
 * changes registers, maps or sprites and then calls at(), which renders the picture anew.
 */
#include "game/render/gen1/gen1_lcd.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

// In pairs of bits from the lowest, 228 is 0, 1, 2, 3, so each shade stays itself.
constexpr int IDENTITY = 228;

/// Tile n is filled with shade n % 4; background and window show tile 0 everywhere.
struct Lcd : Gen1Lcd {
    Lcd() {
        for (int tile = 0; tile < TILE_COUNT; ++tile) {
            fill_tile(tile, tile % 4);
        }
        bgp = obp0 = IDENTITY;
        obp1 = 0b00011011; // the other way round
        wy = HEIGHT;       // no window
    }
    int at(int x, int y) { return render().at(x, y); }
};

TEST(Gen1Lcd, FindsTilesByTheirAddressing) {
    Lcd lcd;
    PixelBuffer strip(16, 8, 3);
    strip.set(8, 0, 2);
    // Takes the strip's second tile, and though nine are asked for, there is just this one left to
    // copy.
    lcd.load_tiles(Gen1Lcd::SIGNED_BASE + 5, TileStrip(strip.pixels), 1, 9);
    lcd.fill_map(0, 5);
    EXPECT_EQ(lcd.at(0, 0), 2) << "low ids lie in the last block";
    EXPECT_EQ(lcd.at(1, 0), 3);
    lcd.lcdc |= Gen1Lcd::LCDC_BLOCKS;
    EXPECT_EQ(lcd.at(1, 0), 1);
    lcd.bgp = 0;
    EXPECT_EQ(lcd.at(1, 0), 0);
    lcd.bgp = IDENTITY;
    lcd.lcdc = 0;
    EXPECT_EQ(lcd.render(), PixelBuffer(160, 144));
}

TEST(Gen1Lcd, ScrollsWholeAndByLines) {
    Lcd lcd;
    const Bytes ids{1, 2, 3};
    lcd.write_map(0, {0, 0}, 3, 1, ids);
    lcd.write_map(0, {31, 0}, 3, 1, ids); // cut, not wrapped
    lcd.scx = 250;
    // 250 + 5 is 255, the last pixel of the map; one further it wraps round to column 0.
    EXPECT_EQ(lcd.at(5, 0), 1) << "the last column";
    EXPECT_EQ(lcd.at(6, 0), 1);
    EXPECT_EQ(lcd.at(14, 0), 2);
    lcd.scx = 0;
    lcd.line_scx = {8, -1, 16};
    lcd.line_scy = {0, 255};
    lcd.line_lag = 1;
    EXPECT_EQ(lcd.at(0, 0), 1) << "the list arrives a line late";
    EXPECT_EQ(lcd.at(0, 1), 2);
    EXPECT_EQ(lcd.at(0, 2), 1) << "below 0 the register counts";
    EXPECT_EQ(lcd.at(0, 3), 3);
}

TEST(Gen1Lcd, CountsTheWindowsOwnLines) {
    Lcd lcd;
    for (int row = 0; row < 32; ++row) {
        lcd.write_map(1, {0, row}, 1, 1, Bytes{static_cast<std::uint8_t>(row % 4)});
    }
    lcd.wy = 100;
    EXPECT_EQ(lcd.at(0, 99), 0);
    EXPECT_EQ(lcd.at(0, 108), 1);
    lcd.wx = 15;
    EXPECT_EQ(lcd.at(7, 108), 0);
    EXPECT_EQ(lcd.at(8, 108), 1);
    lcd.wx = 167;
    EXPECT_EQ(lcd.at(159, 108), 0);
    // The window begins at wx - 7, here -7, so pixel 0 shows its column 7, the end of the marked
    // tile.
    lcd.wx = 0;
    EXPECT_EQ(lcd.at(0, 108), 1) << "seven columns are cut off";
    EXPECT_EQ(lcd.at(1, 108), 0);
}

TEST(Gen1Lcd, RanksAndHidesSprites) {
    Lcd lcd;
    // All on one line: tile 1 in slots 0 to 9, tile 2 in slot 10.
    for (int slot = 0; slot < 11; ++slot) {
        // Sprite positions are offset by 16 down and 8 across, so slot 9 covers pixels 72 to 79.
        lcd.set_sprite(slot, 16, 8 + slot * 8, slot < 10 ? 1 : 2, 0);
    }
    EXPECT_EQ(lcd.at(79, 7), 1);
    EXPECT_EQ(lcd.at(80, 7), 0) << "the eleventh on a line is not drawn";
    EXPECT_EQ(lcd.at(79, 8), 0);

    lcd.clear_oam();
    lcd.set_sprite(0, 16, 20, 1, 0);
    lcd.set_sprite(1, 16, 16, 2, 0);
    lcd.set_sprite(2, 16, 20, 3, 0);
    EXPECT_EQ(lcd.at(12, 0), 2) << "the leftmost lies on top";
    EXPECT_EQ(lcd.at(16, 0), 1) << "then the one in the lowest slot";

    lcd.fill_map(0, 2);
    lcd.set_sprite(1, 16, 16, 1, Gen1Lcd::OAM_PRIO);
    lcd.set_sprite(0, 16, 16, 3, 0);
    EXPECT_EQ(lcd.at(8, 0), 3);
    // Slot 1 is now leftmost at pixel 9 and beats slot 2, though its own shade then gives way to
    // the background.
    lcd.set_sprite(0, 16, 24, 3, 0);
    lcd.set_sprite(2, 16, 17, 3, 0);
    EXPECT_EQ(lcd.at(9, 0), 2) << "even behind the background it takes its pixels";
    lcd.lcdc &= ~Gen1Lcd::LCDC_BG;
    EXPECT_EQ(lcd.at(9, 0), 1) << "no background, nothing to hide behind";
}

TEST(Gen1Lcd, TurnsSpritesAndChoosesPalettes) {
    Lcd lcd;
    PixelBuffer strip(8, 8);
    strip.set(1, 2, 1);
    lcd.load_tiles(1, TileStrip(strip.pixels), 0, 1);
    // Both flips move the marked pixel from (1, 2) to (7 - 1, 7 - 2).
    lcd.set_sprite(0, 16, 8, 1, Gen1Lcd::OAM_XFLIP | Gen1Lcd::OAM_YFLIP | 6);
    EXPECT_EQ(lcd.at(6, 5), 1);
    EXPECT_TRUE(lcd.slots.pixels.empty());
    lcd.set_sprite(1, 16, 16, 3, Gen1Lcd::OAM_PAL1);
    EXPECT_EQ(lcd.at(8, 0), 0) << "shade 3 through the second palette";

    lcd.cvk = true;
    Bytes attributes(2048, 5);
    attributes[0] = 0xFA;
    lcd.load_attributes(attributes);
    // 6 is binary 110: bit 2 picks obp1, which turns shade 1 into 2, and the lower bits give slot
    // 2.
    EXPECT_EQ(lcd.at(6, 5), 2) << "in colour bit 2 chooses the second palette";
    EXPECT_EQ(lcd.slots.at(6, 5), 2) << "and the lower two the slot";
    EXPECT_EQ(lcd.slots.at(0, 0), 2) << "three bits of a cell's attributes";
    EXPECT_EQ(lcd.slots.at(20, 0), 5);
    EXPECT_EQ(lcd.shadow_oam()[0].attributes, 0x66);
}

} // namespace
} // namespace tavrel
