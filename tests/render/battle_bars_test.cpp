/*
 * Checks how hit points and experience become bar lengths in pixels, and how the bars run from one
 * length to the next. The animations are advanced frame by frame: hit points run straight to their
 * goal, while experience halts between its segments until it is resumed.
 */
#include <gmock/gmock.h>

#include "game/options/rules.h"
#include "game/render/battle/bars.h"

namespace tavrel {
namespace {

TEST(Bars, WhoLivesHasAPixel) {
    // Whoever lives gets at least one pixel, although 1 * 48 / 1000 rounds down to 0; more than
    // the maximum is cut to 48.
    EXPECT_EQ(bar_pixels(1, 1000), 1);
    EXPECT_EQ(bar_pixels(255, 256), 47) << "divided by 4 first";
    EXPECT_EQ(bar_pixels(0, 20), 0);
    EXPECT_EQ(bar_pixels(30, 20), 48);
}

TEST(Bars, ExpIsDividedAsTheHandheldDoes) {
    const Gen2Rules rules;
    constexpr int CUBIC = 0; // 125 at level 5, 216 at level 6
    EXPECT_EQ(exp_bar_pixels(CUBIC, 5, 125, rules), 0);
    // The numbers come from scaling what is missing, rounding down and taking it from 64: 216 -
    // 170 = 46, 46 * 64 / 91 = 32, 64 - 32 = 32.
    EXPECT_EQ(exp_bar_pixels(CUBIC, 5, 170, rules), 32);
    EXPECT_EQ(exp_bar_pixels(CUBIC, 5, 215, rules), 64);
}

TEST(Bars, HpRunsAPixelInEverySecondFrame) {
    Gen2HpBarAnimation drain(100, 0, 100, false);
    int frames = 0;
    std::vector<int> numbers;
    while (!drain.finished()) {
        ++frames;
        if (drain.advance_frame()) {
            numbers.push_back(drain.hp());
        }
    }
    // 48 pixels at two frames each.
    EXPECT_EQ(frames, 96);
    EXPECT_EQ(numbers[0], 99);
    EXPECT_EQ(numbers[1], 97);
    EXPECT_EQ(numbers.back(), 0);
    EXPECT_TRUE(Gen2HpBarAnimation(30, 30, 100, false).finished());

    for (const bool off_by_one : {false, true}) {
        Gen2HpBarAnimation shorter(20, 0, 20, off_by_one);
        while (shorter.pixels() > 24) {
            shorter.advance_frame();
        }
        EXPECT_EQ(shorter.hp(), off_by_one ? 11 : 10);
    }
}

TEST(Bars, ExpStopsAtEachLevelAndBeginsAgain) {
    Gen2ExpBarAnimation full(0, {64});
    std::vector<int> moves;
    for (int frame = 1; !full.finished(); ++frame) {
        if (full.advance_frame()) {
            moves.push_back(frame);
        }
    }
    EXPECT_THAT(std::vector(moves.begin(), moves.begin() + 5),
                testing::ElementsAre(13, 16, 18, 20, 21));
    EXPECT_EQ(moves.back(), 80);

    Gen2ExpBarAnimation two(50, {64, 20});
    while (!two.paused()) {
        two.advance_frame();
    }
    EXPECT_EQ(two.pixels(), 64);
    EXPECT_TRUE(two.segment_finished());
    EXPECT_FALSE(two.advance_frame()) << "until the level has been read about";
    two.resume();
    // The new segment starts from 0, and ten frames are fewer than the 13 before the first move
    // above.
    for (int frame = 0; frame < 10; ++frame) {
        two.advance_frame();
    }
    EXPECT_EQ(two.pixels(), 0);
    while (!two.finished()) {
        two.advance_frame();
    }
    EXPECT_EQ(two.pixels(), 20);
}

} // namespace
} // namespace tavrel
