/*
 * Plays sprite animations without drawing anything and checks the image or the matrix that each
 * frame leaves. Sequences are built from raw words or rows, handed over as shared data, and
 * advanced by animate, one call for each frame. Both kinds of animation have a pause that still
 * lets the first entry through, so that a new sequence shows at once.
 */
#include <gtest/gtest.h>

#include "game/gen3/field/video/affine_anim.h"
#include "game/gen3/field/video/sprite_anim.h"

namespace tavrel {
namespace {

// The upper half of a word carries a number: how many frames an image stays, how often a loop
// repeats, or where a jump leads. So 0x30000 is image 0 for three frames, and 0x10000 | JUMP goes
// to the second word.
constexpr std::uint32_t LOOP = Gen3SpriteFormat::LOOP, JUMP = Gen3SpriteFormat::JUMP,
                        END = Gen3SpriteFormat::END;
constexpr std::uint32_t H_FLIP = 1 << 22;

Gen3SpriteAnim anim_of(const std::vector<std::uint32_t>& words) {
    auto program = std::make_shared<Gen3SpriteProgram>();
    Gen3FrameSequence& sequence = program->anims.emplace_back();
    for (const std::uint32_t word : words) {
        sequence.push_back({word});
    }
    return Gen3SpriteAnim(std::move(program));
}

/// The images of so many frames, as letters.
std::string shown(Gen3SpriteAnim& anim, std::size_t frames) {
    std::string images;
    while (images.size() < frames) {
        anim.animate();
        images += static_cast<char>('A' + anim.image);
    }
    return images;
}

TEST(Gen3SpriteAnim, PlaysItsSequence) {
    // A loop word without a count marks where repeating begins. In the second case B and C are
    // played once and then repeated three times, four in all, before D, which stays at the end. In
    // the last case no image is ever reached, and the letter lies three below 'A'.
    const struct {
        const char* what;
        std::vector<std::uint32_t> words;
        std::string images;
    } cases[] = {
        {"an image of three frames", {0x30000, 1, END}, "AAABBB"},
        {"a loop repeats all since the last",
         {0, LOOP, 1, 2, 0x30000 | LOOP, 3, END},
         "ABCBCBCBCDD"},
        {"a jump shows its target at once", {0, 1, JUMP}, "ABABAB"},
        {"a jump into the sequence", {0, 1, 2, 0x10000 | JUMP}, "ABCBCB"},
        {"nothing but loops", {0x50000 | LOOP, 0x50000 | LOOP, END}, "\x3E\x3E"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Gen3SpriteAnim anim = anim_of(c.words);
        EXPECT_EQ(shown(anim, c.images.size()), c.images);
    }
}

TEST(Gen3SpriteAnim, EndsWhenItReadsTheEnd) {
    // The image lasts 16 frames, and the end is read in the 17th. Asking for the same sequence
    // again changes nothing; start plays it anew.
    Gen3SpriteAnim anim = anim_of({16 << 16, END});
    shown(anim, 16);
    EXPECT_FALSE(anim.ended());
    anim.animate();
    EXPECT_TRUE(anim.ended());
    anim.start_if_different(0);
    EXPECT_TRUE(anim.ended());
    anim.start(0);
    EXPECT_FALSE(anim.ended());
}

TEST(Gen3SpriteAnim, APauseHoldsItButForTheFirstImage) {
    Gen3SpriteAnim anim = anim_of({0x20004 | H_FLIP, 5, END});
    anim.paused = true;
    EXPECT_EQ(shown(anim, 1), "E");
    anim.h_flip = false;
    EXPECT_EQ(shown(anim, 5), "EEEEE");
    EXPECT_TRUE(anim.h_flip) << "mirrored anew in each frame";
    // Goes to the second word of sequence 0, shows its image without waiting for animate, and
    // lifts the pause.
    anim.set_and_start(0, 1);
    EXPECT_EQ(anim.image, 5);
    EXPECT_FALSE(anim.paused);
}

TEST(Gen3SpriteAnim, ASoughtImageStaysAFrameLonger) {
    Gen3SpriteAnim anim = anim_of({0x30000, 0x30001, 2, END});
    // The second word lasts three frames, and all three are still to come after the seek.
    anim.seek(1);
    EXPECT_EQ(shown(anim, 4), "BBBC");
}

Gen3AffineAnim affine_of(Gen3AffineSequence sequence) {
    return Gen3AffineAnim(
        std::make_shared<const std::vector<Gen3AffineSequence>>(1, std::move(sequence)));
}

TEST(Gen3AffineAnim, MakesAMatrix) {
    const struct {
        const char* what;
        Gen3AffineCommand row;
        Gen3SpriteMatrix matrix;
    } cases[] = {
        {"as it is", {256, 256}, {256, 0, 0, 256}},
        {"upside down", {-256, 256, -128}, {256, 0, 0, -256}},
        {"twice as large", {512, 512}, {128, 0, 0, 128}},
        {"a quarter of a turn", {256, 256, 64}, {0, -256, 256, 0}},
        {"gone", {0, 256}, {0, 0, 0, 256}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Gen3AffineAnim anim = affine_of({c.row, {}});
        anim.animate();
        EXPECT_EQ(anim.matrix(), c.matrix);
    }
}

TEST(Gen3AffineAnim, AddsInEachFrameOfARow) {
    // The first row sets the scale, and the second adds 32 in each of four frames: 128, 160, 192,
    // 224, 256. Divided into 65536 and rounded down, these are the widths below; the sixth frame
    // reads the end and keeps the last.
    Gen3AffineAnim anim = affine_of({{128, 256}, {32, 0, 0, 4}, {}});
    for (const int width : {512, 409, 341, 292, 256, 256}) {
        anim.animate();
        EXPECT_EQ(anim.matrix().a, width);
    }
    EXPECT_TRUE(anim.ended());
    anim.change(0);
    anim.paused = true;
    anim.animate();
    EXPECT_EQ(anim.matrix().a, 512) << "a pause does not hold the first row";
    anim.animate();
    EXPECT_EQ(anim.matrix().a, 512);
}

} // namespace
} // namespace tavrel
