/*
 * Checks that tile data becomes pictures of shades 0 to 3 and comes back unchanged, and that
 * 15-bit colour words become colours and palettes. Strips and pictures differ when bytes are
 * missing: a strip keeps the whole tiles it got, a picture is blank as a whole. Sizes and slots
 * that make no sense have to give empty results or change nothing.
 */
#include "game/import/codecs/vell_tiles.h"

#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {
namespace {

/// A tile whose rows are all the same pair of bytes.
Bytes rows_of(std::uint8_t low, std::uint8_t high) {
    Bytes tile;
    for (int row = 0; row < 8; ++row) {
        tile.insert(tile.end(), {low, high});
    }
    return tile;
}

PixelBuffer noise(int width, int height, std::uint64_t seed) {
    // The seed makes the picture the same in every run, and 0 to 3 covers all that two bits can
    // hold.
    Random random(seed);
    PixelBuffer picture(width, height);
    for (std::uint8_t& pixel : picture.pixels) {
        pixel = static_cast<std::uint8_t>(random.between(0, 3));
    }
    return picture;
}

TEST(VellTiles, ShadesComeFromBothPlanes) {
    // A bit in the first byte of a row is worth 1, one in the second byte 2. Starting at 1 leaves
    // 15 of the 16 bytes, which gives a blank tile and not part of one.
    EXPECT_EQ(VellTiles::decode_tile(rows_of(0xFF, 0x00), 0), PixelBuffer(8, 8, 1));
    EXPECT_EQ(VellTiles::decode_tile(rows_of(0x00, 0xFF), 0), PixelBuffer(8, 8, 2));
    EXPECT_EQ(VellTiles::decode_tile(rows_of(0xFF, 0x00), 1), PixelBuffer(8, 8)) << "a byte short";
    // The highest bit is the leftmost pixel, so 0x80 in the low plane sets the first pixel to 1
    // and 0x01 in the high plane the last to 2.
    const PixelBuffer edges = VellTiles::decode_tile(rows_of(0x80, 0x01), 0);
    EXPECT_EQ(Bytes(edges.pixels.begin(), edges.pixels.begin() + 8),
              (Bytes{1, 0, 0, 0, 0, 0, 0, 2}));
    // With one bit a pixel a tile takes eight bytes, and a set bit becomes shade 3.
    const PixelBuffer ink = VellTiles::decode_strip(Bytes(8, 0x81), 0, 1, 1);
    EXPECT_EQ(Bytes(ink.pixels.begin(), ink.pixels.begin() + 8), (Bytes{3, 0, 0, 0, 0, 0, 0, 3}));
}

TEST(VellTiles, AStripKeepsItsSizeWhenDataEnds) {
    // 40 bytes are two tiles and a half. The half tile stays blank like the missing fourth, and
    // the strip is still 32 pixels wide.
    const PixelBuffer strip = VellTiles::decode_2bpp_strip(Bytes(40, 0xFF), 0, 4);
    PixelBuffer expected(32, 8);
    expected.fill({0, 0, 16, 8}, 3);
    EXPECT_EQ(strip, expected);
    EXPECT_EQ(VellTiles::strip_tile(strip, 1), PixelBuffer(8, 8, 3));
    EXPECT_EQ(VellTiles::strip_tile(strip, 4), PixelBuffer());
}

TEST(VellTiles, SizesThatNoCartridgeHasGiveNothing) {
    // Multiplied by the 8 pixels of a tile this overflows an int, so it stands for sizes that must
    // not reach the allocation.
    constexpr int HUGE_SIZE = std::numeric_limits<int>::max();
    for (const int count : {0, -1, HUGE_SIZE}) {
        EXPECT_EQ(VellTiles::decode_2bpp_strip(Bytes(16), 0, count), PixelBuffer());
        EXPECT_EQ(VellTiles::decode_pic(Bytes(16), count, 2), PixelBuffer());
        EXPECT_EQ(VellTiles::new_atlas(count, 5).pixels, PixelBuffer());
    }
}

TEST(VellTiles, PicturesRunColumnByColumn) {
    Bytes data;
    // The first three tiles fill the left column from top to bottom, the next three the right one.
    // So pixel (0, 8) is in the second tile, shade 1, and (8, 0) in the fourth, shade 3.
    for (const int shade : {0, 1, 2, 3, 0, 1}) {
        const Bytes tile = rows_of(shade & 1 ? 0xFF : 0, shade & 2 ? 0xFF : 0);
        data.insert(data.end(), tile.begin(), tile.end());
    }
    const PixelBuffer pic = VellTiles::decode_pic(data, 2, 3);
    EXPECT_EQ(pic.at(0, 8), 1);
    EXPECT_EQ(pic.at(8, 0), 3);
    EXPECT_EQ(pic.at(15, 23), 1);
    // One byte short, and the picture is blank at its full size.
    data.pop_back();
    EXPECT_EQ(VellTiles::decode_pic(data, 2, 3), PixelBuffer(16, 24));
}

TEST(VellTiles, EncodedPicturesComeBack) {
    // Noise makes tiles unlike each other, so a swapped tile or a wrong order would show. 40 by 24
    // pixels are 5 by 3 tiles.
    const PixelBuffer pic = noise(40, 24, 1), strip = noise(48, 8, 2);
    const Bytes tiles = VellTiles::encode_tiles(pic, VellTiles::TileOrder::COLUMNS);
    EXPECT_EQ(VellTiles::decode_pic(tiles, 5, 3), pic);
    EXPECT_EQ(VellTiles::decode_2bpp_strip(VellTiles::encode_tiles(strip), 0, 6), strip);
    const PixelBuffer ink = VellTiles::decode_1bpp_strip(Bytes{1, 2, 3, 4, 5, 6, 7, 8}, 0, 1);
    EXPECT_EQ(VellTiles::encode_tiles(ink, VellTiles::TileOrder::ROWS, 1),
              (Bytes{1, 2, 3, 4, 5, 6, 7, 8}));
}

TEST(VellTiles, AnAtlasHoldsAPictureASlot) {
    // A cell is 7 tiles, 56 pixels. 251 slots in 16 columns need 16 rows, hence 896 both ways.
    Atlas atlas = VellTiles::new_atlas(7, 251);
    EXPECT_EQ(atlas.pixels.width, 896);
    EXPECT_EQ(atlas.pixels.height, 896);
    // Slot 17 is column 1 of row 1, so the picture starts at (56, 56) and its 40 pixels end at 95.
    VellTiles::blit_pic(PixelBuffer(40, 40, 2), atlas, 17);
    EXPECT_EQ(atlas.pixels.at(56, 56), 2);
    EXPECT_EQ(atlas.pixels.at(95, 95), 2);
    EXPECT_EQ(atlas.pixels.at(96, 96), 0);
    VellTiles::blit_pic(PixelBuffer(80, 80, 3), atlas, 0);
    EXPECT_EQ(atlas.pixels.at(56, 0), 0) << "a picture never reaches its neighbour";
    // Slots outside the atlas are ignored and not counted, so "decoded" stays at 2.
    VellTiles::blit_pic(PixelBuffer(8, 8, 3), atlas, 100000);
    VellTiles::blit_pic(PixelBuffer(8, 8, 3), atlas, -1);
    EXPECT_EQ(
        VellTiles::atlas_record(atlas),
        (Record{{"width", 896}, {"height", 896}, {"cell", 56}, {"columns", 16}, {"decoded", 2}}));
}

TEST(VellPalette, WordsBecomeColours) {
    struct Case {
        int word;
        Color color;
    };
    // Five bits a channel, red lowest, each divided by 31. The top bit is ignored, so 0xFFFF is
    // white and packs back to 0x7FFF.
    const Case cases[] = {
        {0x7FFF, WHITE},
        {0xFFFF, WHITE},
        {0x0000, BLACK},
        {0x001F, {1, 0, 0}},
        {0x03E0, {0, 1, 0}},
        {0x7C00, {0, 0, 1}},
        {0x0010, {16.0F / 31, 0, 0}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(VellPalette::from_packed(c.word), c.color) << std::hex << c.word;
        EXPECT_EQ(VellPalette::to_packed(c.color), c.word & 0x7FFF);
    }
    // Four words, low byte first: two normal colours, then two shiny ones. The seventh byte is
    // only half of the last word, which therefore becomes MAGENTA.
    const Bytes entry = {0x1F, 0, 0xE0, 3, 0, 0x7C, 0xFF};
    const VellPalette::Entry colors = VellPalette::decode_entry(entry, 0);
    EXPECT_EQ(colors.normal, (Palette{{1, 0, 0}, {0, 1, 0}}));
    EXPECT_EQ(colors.shiny, (Palette{{0, 0, 1}, MAGENTA})) << "the last word is cut off";
}

TEST(VellPalette, PicturePalettes) {
    const Color red{1, 0, 0}, green{0, 1, 0}, grey{0.5F, 0.5F, 0.5F};
    // The two colours go between white and black. The shiny pair is derived from those two middle
    // entries, and a palette too short to have them gives white.
    const Palette palette = VellPalette::pic_palette(Palette{red, grey});
    EXPECT_EQ(palette, (Palette{WHITE, red, grey, BLACK}));
    EXPECT_EQ(VellPalette::derived_shiny_pair(palette), (Palette{green, grey}));
    EXPECT_EQ(VellPalette::derived_shiny_pair({BLACK}), (Palette{WHITE, WHITE}));
    // Shades outside the palette's 0 to 3 come out as MAGENTA.
    EXPECT_EQ(VellPalette::through_shades(palette, std::vector<int>{1, 4, -1, 0}),
              (Palette{red, MAGENTA, MAGENTA, WHITE}));
}

} // namespace
} // namespace tavrel
