/*
 * Tests the sprite decoder from two sides: bit streams written out by hand fix the format itself,
 * and random pictures sent through the encoder and back show that the two agree. One codec object
 * serves many calls in a row, so each call has to start from clean state. Besides the tiles, the
 * tests watch the failure flag, the bytes consumed and the size read from the header.
 */
#include "game/import/codecs/gen1_sprite_codec.h"

#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {
namespace {

/// One tile whose top row is given; the others are 0.
Bytes top_row(std::uint8_t low, std::uint8_t high) {
    // A tile is eight rows of two bytes, low plane first, so bytes 0 and 1 form the top row.
    Bytes tile(16, 0);
    tile[0] = low;
    tile[1] = high;
    return tile;
}

TEST(Gen1SpriteCodec, ReadsPicturesWrittenByHand) {
    struct Case {
        const char* what;
        Bytes picture, tiles;
    };
    // The byte 0x11 means one tile by one. The rest is bits: 0x3C starts with the plane order,
    // then a run, whose length 11110 00001 means 30 + 1 + 1 = 32 zero pairs, a whole plane. In the
    // second case the single pair 10 sets one bit, and undoing the differences carries it along
    // the row to 0xFF.
    const Case cases[] = {
        {"two runs of zeros", {0x11, 0x3C, 0x13, 0xC1}, top_row(0, 0)},
        {"a difference fills its row", {0x11, 0x63, 0xC0, 0x3C, 0x10}, top_row(0xFF, 0)},
        {"one plane changes the other", {0x11, 0x63, 0xC0, 0x9E, 0x08}, top_row(0xFF, 0xFF)},
        {"both ways at once", {0x11, 0x63, 0xC0, 0xF1, 0xE0, 0x00}, top_row(0xFF, 0)},
    };
    Gen1SpriteCodec codec;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Bytes data = c.picture;
        // The stray byte shows that reading stops at the end of the picture, since it must not be
        // counted as consumed.
        data.push_back(0xEE);
        EXPECT_EQ(codec.decompress(data, 0), c.tiles);
        EXPECT_FALSE(codec.failed());
        EXPECT_EQ(codec.consumed(), static_cast<int>(c.picture.size()));
    }
}

TEST(Gen1SpriteCodec, BrokenPicturesGiveNothing) {
    Gen1SpriteCodec codec;
    // These include a size of 0, a side of 8 where 7 is the most, and streams that end before both
    // planes are full.
    const Bytes cases[] = {{},
                           {0x00},
                           {0x18},
                           {0x81},
                           {0x11},
                           {0x11, 0x63, 0xC0, 0x3C},
                           {0x11, 0x7F, 0xFF, 0x80, 0, 0, 0, 0, 0, 0, 0}};
    for (const Bytes& data : cases) {
        EXPECT_TRUE(codec.decompress(data, 0).empty());
        EXPECT_TRUE(codec.failed());
    }
    // This picture is sound, but the start offset lies behind its four bytes.
    codec.decompress(Bytes{0x11, 0x3C, 0x13, 0xC1}, 9);
    EXPECT_TRUE(codec.failed());
}

TEST(Gen1SpriteCodec, EncodedPicturesComeBackAsTheyWere) {
    Random random(3);
    Gen1SpriteCodec codec;
    for (int round = 0; round < 60; ++round) {
        // Planes that are alike, opposite or unrelated make each way of packing the shortest.
        const int columns = random.between(1, 7), rows = random.between(1, 7);
        PixelBuffer pic(columns * 8, rows * 8);
        for (int blob = 0; blob < 6; ++blob) {
            // Shades 0 and 3 alone make both planes identical in every third round.
            const std::uint8_t shade = static_cast<std::uint8_t>(
                round % 3 == 0 ? random.between(0, 1) * 3 : random.between(0, 3));
            pic.fill({random.between(0, pic.width), random.between(0, pic.height),
                      random.between(1, 20), random.between(1, 20)},
                     shade);
        }
        // Noise is added in another third of the rounds. The range 0..55 covers the largest
        // picture, so smaller ones rely on set ignoring points outside.
        for (int i = 0; round % 3 == 2 && i < 200; ++i) {
            pic.set(random.between(0, 55), random.between(0, 55),
                    static_cast<std::uint8_t>(random.between(0, 3)));
        }
        const Bytes tiles = VellTiles::encode_tiles(pic, VellTiles::TileOrder::COLUMNS);
        const Bytes picture = encode_pic(tiles, columns, rows);
        ASSERT_EQ(codec.decompress(picture, 0), tiles) << "round " << round;
        EXPECT_EQ(codec.consumed(), static_cast<int>(picture.size()));
        EXPECT_EQ(codec.columns(), columns);
        EXPECT_EQ(codec.rows(), rows);

        // Flipped tiles stay where they are.
        const PixelBuffer mirrored =
            VellTiles::decode_pic(codec.decompress(picture, 0, true), columns, rows);
        // Bits are mirrored within a tile, so column 0 moves to 7 and not to the far edge of the
        // picture.
        EXPECT_EQ(mirrored.at(7, 3), pic.at(0, 3));
        EXPECT_EQ(mirrored.at(pic.width - 8, 5), pic.at(pic.width - 1, 5));
    }
    EXPECT_TRUE(encode_pic({}, 8, 1).empty());
}

} // namespace
} // namespace tavrel
