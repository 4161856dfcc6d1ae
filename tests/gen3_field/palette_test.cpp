/*
 * Checks the mixing of colours, the timing and order of fades, and the handing out of sprite
 * palette slots. A fade advances by one update_fade() a frame, and transfer() has to follow before
 * a finished step lets the next one begin.
 */
#include <gtest/gtest.h>

#include "game/gen3/field/video/palette.h"

namespace tavrel {
namespace {

using Status = Gen3Palette::Status;

constexpr int WHITE_WORD = 0x7FFF;

/// The frames of a fade, from the one that starts it to the one in which it is done.
int frames_of(int delay, int start, int target, std::uint32_t selected = Gen3Palette::ALL) {
    Gen3Palette palette;
    EXPECT_TRUE(palette.begin_fade(selected, delay, start, target, 0));
    // Starts at 2 for the frame of begin_fade() and the one that reports DONE; the loop counts
    // those in between.
    int frames = 2;
    for (; frames < 1000 && palette.update_fade() != Status::DONE; ++frames) {
        palette.transfer();
    }
    return frames;
}

TEST(Gen3Palette, MixesChannelByChannel) {
    // 10 + (31 - 10) * 8 / 16 is 20.5, cut to 20. The weight runs from 0 to 16.
    EXPECT_EQ(Gen3Palette::blend_color(10, 8, 31), 20);
    EXPECT_EQ(Gen3Palette::blend_color(31, 3, 0), 25) << "rounded down";
    EXPECT_EQ(Gen3Palette::blend_color(0x1234, 0, WHITE_WORD), 0x1234);
    EXPECT_EQ(Gen3Palette::blend_color(0x1234, 16, 0x4321), 0x4321);
}

TEST(Gen3Palette, FadesTakeTheirTime) {
    // A fade that changes nothing takes 7 frames, as the fourth line shows. 16 levels add 16
    // frames without a delay, 24 with a delay of 1 and 12 with -1, which takes larger steps.
    EXPECT_EQ(frames_of(0, 0, 16), 23);
    EXPECT_EQ(frames_of(1, 0, 16), 31);
    EXPECT_EQ(frames_of(-1, 0, 16), 19);
    EXPECT_EQ(frames_of(0, 4, 4), 7);
    EXPECT_EQ(frames_of(0, 16, 0, 0), 23) << "nothing selected";
    EXPECT_LT(frames_of(-14, 0, 16), 100) << "a step that would wrap to 0";
}

TEST(Gen3Palette, FadesBackgroundsFirstAndWaitsToBeSeen) {
    Gen3Palette palette;
    const Bytes red{31, 0};
    palette.load(red, 0);
    palette.load(red, Gen3Palette::OBJ_OFFSET);
    ASSERT_TRUE(palette.begin_fade(Gen3Palette::ALL, 0, 16, 0, 0xFFFF));
    EXPECT_FALSE(palette.begin_fade(Gen3Palette::ALL, 0, 0, 16, 0));
    // The starting call already colours the backgrounds; the sprites follow with the next update.
    // The top bit of 0xFFFF is dropped, as a colour has 15.
    EXPECT_EQ(palette.faded[0], WHITE_WORD);
    EXPECT_EQ(palette.faded[Gen3Palette::OBJ_OFFSET], 31);
    EXPECT_EQ(palette.update_fade(), Status::ACTIVE);
    EXPECT_EQ(palette.faded[Gen3Palette::OBJ_OFFSET], WHITE_WORD);
    EXPECT_EQ(palette.update_fade(), Status::LOADING);
    palette.transfer();
    EXPECT_EQ(palette.update_fade(), Status::ACTIVE);
    palette.reset_fade();
    EXPECT_EQ(palette.update_fade(), Status::DONE);
}

TEST(Gen3Palette, HandsOutSlotsAboveTheReservedOnes) {
    Gen3Palette palette;
    for (const int slot : {12, 13, 14, 15, Gen3Palette::NO_SLOT}) {
        EXPECT_EQ(palette.alloc_sprite(4100), slot);
    }
    palette.free_sprite(12);
    // The tag still holds 13 to 15, and the lowest is found.
    EXPECT_EQ(palette.sprite_index(4100), 13);
    palette.reserved_sprite_count = 8;
    EXPECT_EQ(palette.alloc_sprite(7), 8);
    EXPECT_EQ(palette.sprite_index(8), Gen3Palette::NO_SLOT);
}

TEST(Gen3Palette, LoadsWhatFits) {
    Gen3Palette palette;
    // There are 512 colours of two bytes, low byte first, so two fit from 510 on and the fifth
    // byte is left over.
    palette.load(Bytes{1, 2, 3, 4, 5}, 510);
    EXPECT_EQ(palette.unfaded[510], 0x0201);
    EXPECT_EQ(palette.faded[511], 0x0403);
    palette.load(Bytes{9, 9, 9}, 510);
    EXPECT_EQ(palette.faded[511], 0x0409) << "half a colour";
}

} // namespace
} // namespace tavrel
