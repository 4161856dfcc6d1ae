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
    whole.fill({1 << 30, 0, 1 << 30, 9}, COLOR);
    EXPECT_EQ(whole.picture, pixels.picture);
}

} // namespace
} // namespace tavrel
