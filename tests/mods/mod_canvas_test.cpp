/*
 * Compares pixels after drawing on a mod's canvas: first a tint over a whole picture with the same
 * tint laid on pixel by pixel, then drawing where one pixel stands for several units of the
 * canvas. Both also use areas at the edge of what an int can hold.
 */
#include "game/mods/view/mod_canvas.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

TEST(ModCanvas, TintsAWholePictureAsItDoesEachPixel) {
    constexpr int SIDE = 64;
    ModCanvas whole;
    whole.picture = Picture(SIDE, SIDE, {});
    for (int i = 0; i < SIDE * SIDE; ++i) {
        const auto shade = static_cast<std::uint8_t>(i);
        // The shade wraps at 256, so every alpha value occurs, 16 times each.
        whole.picture.pixels[i] = {shade, static_cast<std::uint8_t>(i / 16), 200, shade};
    }
    ModCanvas pixels = whole;
    constexpr Pixel COLOR{10, 200, 30, 77};
    whole.fill({-5, -5, 1000, 1000}, COLOR);
    for (int i = 0; i < SIDE * SIDE; ++i) {
        pixels.fill({i % SIDE, i / SIDE, 1, 1}, COLOR);
    }
    EXPECT_EQ(whole.picture, pixels.picture);
    whole.fill({10, 10, -5, -5}, COLOR);
    // The right edge would be at 2^31, one more than an int holds.
    whole.fill({1 << 30, 0, 1 << 30, 9}, COLOR);
    EXPECT_EQ(whole.picture, pixels.picture);
}

TEST(ModCanvas, DrawsSmallWhatIsSeenFromAfar) {
    constexpr Pixel RED{255, 0, 0, 255}, BLUE{0, 0, 255, 255};
    ModCanvas canvas;
    canvas.picture = Picture(8, 8, {0, 0, 0, 255});
    canvas.built_in.side = 4;
    EXPECT_EQ(canvas.size(), (Size{32, 32}));
    const auto seen = [&](int x, int y) { return canvas.picture.at(x, y); };

    // A pixel is four units wide, so 4 to 12 fills columns 1 and 2.
    canvas.fill({4, 8, 8, 4}, RED);
    canvas.fill({12, 8, 2, 4}, BLUE); // too narrow to be seen
    EXPECT_EQ(seen(0, 2), seen(1, 1));
    EXPECT_EQ(seen(1, 2), RED);
    EXPECT_EQ(seen(2, 2), RED);
    EXPECT_EQ(seen(3, 2), seen(1, 3));

    canvas.blend(Picture(6, 4, BLUE), {-2, 20});
    EXPECT_EQ(seen(0, 5), BLUE);
    EXPECT_EQ(seen(1, 5), seen(1, 1));
    canvas.blend(Picture(4, 4, RED), {18, 20}); // half on either
    EXPECT_EQ(seen(4, 5), seen(5, 5));
    EXPECT_NEAR(seen(4, 5).r, 128, 1);

    canvas.fill({-5, -5, 1 << 30, 1 << 30}, RED);
    // The smallest and the largest int as a position.
    canvas.blend(Picture(1, 1, BLUE), {-(1 << 30) * 2, (1 << 30) - 1 + (1 << 30)});
    EXPECT_EQ(canvas.picture, Picture(8, 8, RED));
}

} // namespace
} // namespace tavrel
