/*
 * Checks how indexed shades become coloured pictures and how those are placed, mirrored and
 * shifted. Small hand-made buffers go through Gen2PicImage and single pixels are compared; then
 * come the padding in a box of seven by seven tiles, the tile strip made from a built test game,
 * and lines shifted on a 256-pixel map. The tests share constants and one helper but no mutable
 * state.
 */
#include <gtest/gtest.h>

#include "game/data/graphics/picture_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/raster.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr Pixel CLEAR{}, WHITE_PIXEL{255, 255, 255, 255}, BLACK_PIXEL{0, 0, 0, 255},
    MAGENTA_PIXEL{255, 0, 255, 255};
// 0.999 and 0.5 tell cutting from rounding: times 255 they are 254.7 and 127.5, cut to 254 and 127
// where rounding would give 255 and 128.
const Palette PALETTE{WHITE, {0.999F, 0.5F, 0, 1}, {0, 0, 1, 1}, BLACK};

// The height follows from the byte count, which has to be a multiple of width: four bytes at width
// 2 make 2 by 2.
PixelBuffer shades(int width, Bytes pixels) {
    PixelBuffer buffer(width, static_cast<int>(pixels.size()) / width);
    buffer.pixels = std::move(pixels);
    return buffer;
}

TEST(PicImage, TurnsShadesIntoColours) {
    const Picture picture = Gen2PicImage::from_indices(shades(2, {0, 3, 1, 200}), PALETTE, true);
    EXPECT_EQ(picture.at(0, 0), (Pixel{255, 255, 255, 0}));
    EXPECT_EQ(picture.at(1, 0), BLACK_PIXEL);
    EXPECT_EQ(picture.at(0, 1), (Pixel{254, 127, 0, 255})) << "channels are cut, not rounded";
    EXPECT_EQ(picture.at(1, 1), BLACK_PIXEL) << "a shade beyond the palette takes its last colour";

    // Colours missing from a short palette show as magenta: with two colours, shades 2 and 9 both
    // do.
    const Picture poor = Gen2PicImage::from_indices(shades(4, {0, 1, 2, 9}), {WHITE, BLACK});
    EXPECT_EQ(poor.pixels, (std::vector{WHITE_PIXEL, BLACK_PIXEL, MAGENTA_PIXEL, MAGENTA_PIXEL}));

    // Sixteen pixels are promised and three held, so a blank picture of the stated size comes
    // back.
    PixelBuffer broken(4, 4);
    broken.pixels.resize(3);
    EXPECT_EQ(Gen2PicImage::from_indices(broken, PALETTE), Picture(4, 4));
    EXPECT_EQ(Gen2PicImage::from_indices({}, PALETTE), Picture(1, 1));
}

TEST(PicImage, QuantizedColoursAreThoseOfPictures) {
    // Dividing by 255 and multiplying again may land just below i and be cut, so the check is that
    // both ways agree, not that they give i.
    Palette palette;
    for (int i = 0; i < 256; ++i) {
        palette.push_back({static_cast<float>(i) / 255, 0.999F, 0, 1});
    }
    const Gen2PicImage::ColorTable table = Gen2PicImage::lookup(palette);
    const Palette quantized = Gen2PicImage::quantized(palette);
    for (std::size_t i = 0; i < 256; ++i) {
        ASSERT_EQ(pixel_of(quantized[i]), table[i]) << i;
    }
}

TEST(PicImage, GivesEachCellItsPalette) {
    const Palette palettes[] = {{WHITE, BLACK}, {BLACK, WHITE}, {MAGENTA}};
    // The boxes overlap in column 1, where the later one wins; what reaches past the 3 by 1 grid
    // is dropped.
    const Gen2PicImage::AttributeBox boxes[] = {{{0, 0, 2, 1}, 1}, {{1, 0, 5, 9}, 9}};
    const PixelBuffer slots = Gen2PicImage::attribute_boxes(boxes, {3, 1});
    EXPECT_EQ(slots.pixels, (Bytes{1, 9, 9}));
    // Shade 0 fills the buffer, so a pixel shows the first colour of its cell's palette. 32 by 9
    // pixels need four columns and two rows of cells, more than the slots cover.
    const Picture picture = Gen2PicImage::from_attributes(PixelBuffer(32, 9), slots, palettes);
    EXPECT_EQ(picture.at(7, 0), BLACK_PIXEL);
    EXPECT_EQ(picture.at(8, 0), MAGENTA_PIXEL) << "a number beyond the palettes takes the last";
    EXPECT_EQ(picture.at(31, 0), WHITE_PIXEL) << "beyond the slots the first palette counts";
    EXPECT_EQ(picture.at(0, 8), WHITE_PIXEL);
    EXPECT_EQ(Gen2PicImage::from_attributes(PixelBuffer(2, 2), slots, {}), Picture(2, 2));
}

TEST(PicImage, StampsTilesTurnedAndClipped) {
    PixelBuffer strip(16, 8);
    strip.set(8, 0, 1);  // tile 1: one pixel in its upper left corner
    strip.set(15, 7, 3); // and another in the lower right one
    const TileStrip tiles(strip.pixels);
    const Gen2PicImage::ColorTable table = Gen2PicImage::lookup({WHITE, MAGENTA, BLACK, BLACK});

    Picture turned(10, 10);
    // Both flips send tile pixel (0, 0) to (7, 7), which from corner (1, 1) lands on (8, 8). With
    // skip = 0, shade 0 leaves the picture untouched.
    Gen2PicImage::blit_tile(turned, tiles, 1, {1, 1}, table,
                            {.flip_x = true, .flip_y = true, .skip = 0});
    EXPECT_EQ(turned.at(8, 8), MAGENTA_PIXEL);
    EXPECT_EQ(turned.at(1, 1), BLACK_PIXEL);
    EXPECT_EQ(turned.at(2, 2), CLEAR);

    Picture clipped(4, 4);
    // At -6 just the tile's last two rows and columns remain, so its pixel (7, 7) falls on (1, 1).
    Gen2PicImage::blit_tile(clipped, tiles, 1, {-6, -6}, table);
    EXPECT_EQ(clipped.at(1, 1), BLACK_PIXEL);
    EXPECT_EQ(clipped.at(0, 0), WHITE_PIXEL);
    EXPECT_EQ(clipped.at(2, 2), CLEAR);
    Gen2PicImage::blit_tile(clipped, tiles, 2, {0, 0}, table);
    EXPECT_EQ(clipped.at(3, 3), CLEAR);
}

TEST(PicImage, MirrorsPicturesAndTiles) {
    const PixelBuffer row = shades(10, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
    EXPECT_EQ(Gen2PicImage::x_flipped_indices(row).pixels, (Bytes{9, 8, 7, 6, 5, 4, 3, 2, 1, 0}));
    // Column 8 mirrors within its own tile to column 15, which the ten-pixel row lacks, and so
    // becomes 0.
    EXPECT_EQ(Gen2PicImage::tile_flipped_indices(row).pixels,
              (Bytes{7, 6, 5, 4, 3, 2, 1, 0, 0, 0}));
}

TEST(PicImage, FindsTheFieldColour) {
    Picture picture(160, 144, WHITE_PIXEL);
    std::fill_n(picture.pixels.begin(), 160 * 96, BLACK_PIXEL);
    EXPECT_EQ(Gen2PicImage::field_color(picture), BLACK_PIXEL);
    picture.pixels[1] = CLEAR; // no sample
    EXPECT_EQ(Gen2PicImage::field_color(picture), BLACK_PIXEL);
    picture.pixels[4] = CLEAR;
    EXPECT_EQ(Gen2PicImage::field_color(picture), std::nullopt);
}

TEST(FrontPicture, StandsOnTheFloorOfItsBox) {
    struct Case {
        int tiles, second, second_mirrored, first, first_mirrored, above;
    };
    // Mirroring swaps the free columns left and right, so plain and mirrored padding add up to 7 -
    // tiles: for three tiles 1 + 3 and 2 + 2.
    for (const Case& c : {Case{3, 1, 3, 2, 2, 4}, Case{4, 1, 2, 2, 1, 3}, Case{5, 1, 1, 1, 1, 2},
                          Case{6, 1, 0, 1, 0, 1}, Case{7, 0, 0, 0, 0, 0}}) {
        SCOPED_TRACE(c.tiles);
        using namespace Gen2PicImage;
        EXPECT_EQ(frontpic_pad_columns(c.tiles, Stance::SECOND_COLUMN), c.second);
        EXPECT_EQ(frontpic_pad_columns(c.tiles, Stance::SECOND_COLUMN, true), c.second_mirrored);
        EXPECT_EQ(frontpic_pad_columns(c.tiles, Stance::MIDDLE), c.first);
        EXPECT_EQ(frontpic_pad_columns(c.tiles, Stance::MIDDLE, true), c.first_mirrored);
        EXPECT_EQ(frontpic_pad_rows(c.tiles), c.above);
    }
    EXPECT_EQ(Gen2PicImage::frontpic_origin(PixelBuffer(48, 48),
                                            Gen2PicImage::Stance::SECOND_COLUMN, true),
              (Point{0, 8}));
}

TEST(FrontPicture, BecomesAStripOfTiles) {
    PixelBuffer atlas(56, 56);
    for (std::size_t i = 0; i < atlas.pixels.size(); ++i) {
        atlas.pixels[i] = static_cast<std::uint8_t>(i % 251); // no two tiles are alike
    }
    const Record front{{"width", 56}, {"height", 56}, {"cell", 56}, {"columns", 1}, {"decoded", 1}};
    const TestGame game = TestGameBuilder("tarsel")
                              .species(1, {{"front_tiles", List{5, 5}}})
                              .manifest("atlases", Record{{"front", front}})
                              .file(RomCache::pic("front"), atlas.pixels)
                              .build();
    const PixelBuffer still =
        game->pictures().picture_pixels(game->pictures().species_pic(1)); // 5 x 5 tiles
    const PixelBuffer strip = Gen2PicImage::gen1_front_strip(*game, 1);
    // The 49 tiles of the box lie side by side, column after column, so column 3, row 5 is tile 3
    // * 7 + 5 = 26.
    ASSERT_EQ(strip.width, 49 * 8);
    // Tile (2, 3) of the picture stands in column 3 and row 5 of the box.
    for (int y = 0; y < 8; ++y) {
        for (int x = 0; x < 8; ++x) {
            ASSERT_EQ(strip.at((3 * 7 + 5) * 8 + x, y), still.at(16 + x, 24 + y));
        }
    }
    EXPECT_EQ(Gen2PicImage::gen1_front_strip(*game, 2), PixelBuffer(49 * 8, 8));
}

TEST(Raster, ShiftsLinesOnAMapThatWraps) {
    Picture picture(160, 2);
    for (int x = 0; x < 160; ++x) {
        const auto value = static_cast<std::uint8_t>(x);
        picture.pixels[static_cast<std::size_t>(x)] = {value, 0, 0, 255};
        picture.pixels[static_cast<std::size_t>(160 + x)] = {value, 1, 0, 255};
    }
    const std::vector<int> across{200, -8};
    const Picture moved = VellRaster::scroll(picture, across, 256);
    EXPECT_EQ(moved.at(55, 0), CLEAR);
    EXPECT_EQ(moved.at(56, 0), picture.at(0, 0));
    EXPECT_EQ(moved.at(159, 0), picture.at(103, 0));
    EXPECT_EQ(moved.at(7, 1), CLEAR);
    EXPECT_EQ(moved.at(8, 1), picture.at(0, 1));

    const std::vector<int> down{1, 1};
    const Picture rolled = VellRaster::scroll_rows(picture, down, 256);
    EXPECT_EQ(rolled.at(5, 0), picture.at(5, 1));
    EXPECT_EQ(rolled.at(5, 1), CLEAR) << "the map goes on below the picture";
    EXPECT_EQ(VellRaster::scroll_rows(picture, std::vector{1}, 256), picture) << "too few offsets";

    const Picture spread =
        VellRaster::spread(picture, std::vector{252, 3}, std::vector{0, 255}, 256, 8);
    EXPECT_EQ(spread.at(8 + 4, 8), picture.at(0, 0));
    EXPECT_EQ(spread.at(8 + 4 + 159, 8), picture.at(159, 0)) << "beyond the edge";
    EXPECT_EQ(spread.at(8 - 3, 8 + 2), picture.at(0, 1)) << "and below it";
    EXPECT_EQ(spread.at(8 + 3, 8), CLEAR);
}

} // namespace
} // namespace tavrel
