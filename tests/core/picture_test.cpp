/*
 * Checks pixel work on images small enough to verify by hand: copying part of one byte buffer into
 * another, and flattening the layers of a frame over its background colour. Layers are painted in
 * list order, so a later one covers an earlier one wherever it is opaque. Expected pixels are
 * listed row by row from the top left.
 */
#include "game/core/picture.h"

#include <gtest/gtest.h>

#include "game/core/screen_frame.h"

namespace tavrel {
namespace {

constexpr Pixel RED{255, 0, 0, 255}, GREEN{0, 255, 0, 255}, DARK{0, 0, 0, 255};

TEST(PixelBuffer, BlitLeavesOutWhatDoesNotFit) {
    PixelBuffer source(2, 2);
    source.pixels = {1, 2, 3, 4};
    struct Case {
        const char* what;
        Rect part;
        int x, y;
        Bytes result; // of a 2x2 buffer
    };
    // A part cut at its left or top also moves its landing place. The part that begins at x -1 has
    // no pixel for target column 0, so source value 1 lands in column 1 and the result is 0, 1.
    const Case cases[] = {
        {"over the left top", {0, 0, 2, 2}, -1, -1, {4, 0, 0, 0}},
        {"over the right bottom", {0, 0, 2, 2}, 1, 1, {0, 0, 0, 1}},
        {"a part that begins outside its source", {-1, 0, 2, 1}, 0, 0, {0, 1, 0, 0}},
        {"a part that ends outside its source", {1, 1, 9, 9}, 0, 0, {4, 0, 0, 0}},
        {"far away", {0, 0, 2, 2}, 5, -7, {0, 0, 0, 0}},
    };
    for (const Case& c : cases) {
        PixelBuffer target(2, 2);
        target.blit(source, c.part, c.x, c.y);
        EXPECT_EQ(target.pixels, c.result) << c.what;
    }
}

TEST(ScreenFrame, FlattensLayersFromTheBottomUp) {
    Picture dots(2, 1);
    dots.pixels = {RED, Pixel{}};
    // The green layer covers columns 1 and 2 of the top row. The picture then starts at column 1:
    // its red pixel hides the green, its empty one lets the green through.
    ScreenFrame frame{4, 2, DARK, {Layer::solid({0, 1, 0, 1}, {1, 0, 2, 1})}};
    frame.layers.push_back({.picture = share(dots), .x = 1, .y = 0});
    EXPECT_EQ(flatten(frame).pixels,
              (std::vector<Pixel>{DARK, RED, GREEN, DARK, DARK, DARK, DARK, DARK}));
}

TEST(ScreenFrame, ScalesClipsAndMixes) {
    Picture dots(2, 1);
    dots.pixels = {RED, GREEN};
    // Doubled, the picture covers all of the 4x2 frame as red, red, green, green. The clip keeps
    // only columns 1 and 2 of the top row.
    ScreenFrame frame{4, 2, DARK, {{.picture = share(dots), .scale = 2, .clip = {1, 0, 2, 1}}}};
    EXPECT_EQ(flatten(frame).pixels,
              (std::vector<Pixel>{DARK, RED, GREEN, DARK, DARK, DARK, DARK, DARK}));
    // A default clip limits nothing, so the corner pixel is painted again.
    frame.layers[0].clip = {};
    frame.layers[0].opacity = 0.5;
    // Half of 255 is 127.5, which opacity cuts to 127.
    EXPECT_EQ(flatten(frame).at(0, 0), (Pixel{127, 0, 0, 255}));
    frame.layers[0] = {.picture = share(dots), .x = -0.5, .smooth = true};
    // Moved by half a pixel, the corner samples midway between red and green, and here 127.5
    // becomes 128 in both channels.
    EXPECT_EQ(flatten(frame).at(0, 0), (Pixel{128, 128, 0, 255}));
    frame.layers[0] = {.picture = share(dots), .x = -7, .y = 90};
    EXPECT_EQ(flatten(frame).at(0, 0), DARK);
}

TEST(ScreenFrame, WideRowsMixLikeSinglePixels) {
    // A width of 19 is no multiple of 4, 8 or 16, so a row mixed in blocks of such a size would
    // leave a remainder. Red stands alone at 0 and 5 and unbroken from 10 on, which gives both
    // mixed and uniform stretches.
    Picture wide(19, 1), below(19, 1, GREEN);
    for (int i = 0; i < 19; ++i) {
        wide.pixels[static_cast<std::size_t>(i)] = i % 5 == 0 || i > 9 ? RED : Pixel{};
    }
    const Picture flat =
        flatten({19, 1, DARK, {{.picture = share(below)}, {.picture = share(wide)}}});
    for (int i = 0; i < 19; ++i) {
        EXPECT_EQ(flat.at(i, 0), wide.at(i, 0).a ? RED : GREEN) << i;
    }
}

} // namespace
} // namespace tavrel
