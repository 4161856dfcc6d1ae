/*
 * Checks which tiles make up a sprite frame or a big doll, and which of them are mirrored. Strip
 * gives each tile a shade of its own, SpriteImage builds a picture from it, and tiles_of reads the
 * picture back as signed tile numbers to compare.
 */
#include "game/render/world/sprite_image.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

/// A strip whose tile n has the shade n + 1 in its left half and 0 in its right one.
struct Strip {
    explicit Strip(int count) : pixels(static_cast<std::size_t>(count) * 64) {
        // One row of tiles makes a pixel row count * 8 wide. With 24 tiles that is 192: pixel 192
        // has x 0 and gets 1, pixel 196 has x 4 and gets 0.
        for (std::size_t at = 0; at < pixels.size(); ++at) {
            const std::size_t x = at % (static_cast<std::size_t>(count) * 8);
            pixels[at] = static_cast<std::uint8_t>(x % 8 < 4 ? x / 8 + 1 : 0);
        }
    }
    Bytes pixels;
    // Made before the constructor's body writes the shades, so the expectations count on it seeing
    // later writes to pixels.
    TileStrip tiles{pixels};
};

/// The tiles of a picture row by row, those that are mirrored negative; 0 for none.
std::vector<int> tiles_of(const PixelBuffer& shades) {
    std::vector<int> tiles;
    for (int y = 0; y < shades.height; y += 8) {
        for (int x = 0; x < shades.width; x += 8) {
            const int left = shades.at(x, y), right = shades.at(x + 7, y);
            // The fifth tile gives 5 - 0 = 5, or mirrored 0 - 5 = -5.
            tiles.push_back(left - right);
        }
    }
    return tiles;
}

Gen2WorldSprite sprite_of(int type, int tiles) {
    Gen2WorldSprite sprite;
    sprite.sprite_type = type;
    sprite.tiles = tiles;
    return sprite;
}

TEST(SpriteImage, ShowsTheFrame) {
    const auto walking = sprite_of(Gen2WorldSprite::TYPE_WALKING, 24);
    const auto standing = sprite_of(Gen2WorldSprite::TYPE_STANDING, 12);
    const auto still = sprite_of(Gen2WorldSprite::TYPE_STILL, 4);
    auto icon = Gen2WorldSprite::from_mon_icon(5);
    icon.animate_icon_frames = true;
    struct Case {
        const char* what;
        Gen2WorldSprite sprite;
        int facing, frame;
        std::vector<int> tiles;
    };
    const Case cases[] = {
        {"stands", walking, FACING_UP, 2, {5, 6, 7, 8}},
        {"steps", walking, FACING_LEFT, 1, {21, 22, 23, 24}},
        {"the other way", walking, FACING_RIGHT, 1, {-22, -21, -24, -23}},
        {"with the other foot", walking, FACING_DOWN, 3, {-14, -13, -16, -15}},
        {"never steps", standing, FACING_LEFT, 1, {9, 10, 11, 12}},
        {"a thing that is turned", still, FACING_RIGHT, 0, {-2, -1, -4, -3}},
        {"an icon from behind", icon, FACING_UP, 0, {5, 6, 7, 8}},
        {"an icon that walks", icon, FACING_DOWN, 1, {5, 6, 7, 8}},
    };
    const Strip strip(24);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(tiles_of(SpriteImage::frame(c.sprite, strip.tiles, c.facing, c.frame)), c.tiles);
    }
    // The frame needs tiles 20 to 23 and this strip ends at 21, so the whole picture stays empty
    // and not just its lower half.
    const Strip cut(22);
    EXPECT_EQ(tiles_of(SpriteImage::frame(walking, cut.tiles, FACING_LEFT, 1)),
              (std::vector{0, 0, 0, 0}));
}

TEST(SpriteImage, PutsDollsTogether) {
    const Strip strip(12);
    EXPECT_EQ(tiles_of(SpriteImage::big_doll(strip.tiles, Gen2WorldSprite::BIG_SHAPE_SYMMETRIC)),
              (std::vector{1, 2, -2, -1, 3, 4, -4, -3, 5, 6, -6, -5, 7, 8, -8, -7}));
    // Read four to a row: the left edge stays empty in the two lower rows, and tiles 3 and 5 serve
    // again mirrored.
    EXPECT_EQ(tiles_of(SpriteImage::big_doll(strip.tiles, Gen2WorldSprite::BIG_SHAPE_ASYMMETRIC)),
              (std::vector{1, 2, 3, 4, 5, 6, 7, -3, 0, 8, 9, 10, 0, 11, 12, -5}));
}

} // namespace
} // namespace tavrel
