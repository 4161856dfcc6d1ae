/*
 * Plays battle background effects one frame at a time and checks what they leave in the scene:
 * line scrolling, palettes, tile maps and whether a picture is visible. Most tests start a script
 * holding a single effect, then sample the background after each frame, so the expected lists are
 * timelines. Since the player keeps its state between calls, a later advance goes on from the last
 * sampled frame. The final two tests need no player and work directly on the background and the
 * tile map.
 */
#include <gmock/gmock.h>

#include "tests/battle/animation_fixture.h"

namespace tavrel {
namespace {

using Script = Gen2BattleAnimScript;
using Screen = Gen2BattleAnimBackground;
using testing::Each;
using testing::ElementsAre;

// A wait in frames that keeps the script from reaching RET while a test still watches; the longest
// run here takes 38. It has to fit into a script byte.
constexpr int LATER = 200;

struct BgEffect : AnimFixture {
    /// An effect from the player's turn, on its own picture or on the foe's.
    std::unique_ptr<Gen2BattleAnimPlayer> start(int effect, int stage, int turn, int param) {
        // The byte order is that of the script command: effect, stage, turn, parameter. With turn
        // 1 effect 39 moves the player's picture, and with turn 0 effect 12 shrinks the enemy's.
        return play({Script::BG_EFFECT, static_cast<std::uint8_t>(effect),
                     static_cast<std::uint8_t>(stage), static_cast<std::uint8_t>(turn),
                     static_cast<std::uint8_t>(param), LATER, Script::RET});
    }

    /// What a register or a line holds after each frame.
    template <typename Look>
    std::vector<int> watch(Gen2BattleAnimPlayer& player, int frames, Look look) {
        // The first entry is the state after one frame, not the state before the effect began.
        std::vector<int> seen;
        for (int frame = 0; frame < frames; ++frame) {
            player.advance_frame();
            seen.push_back(look(player.scene.background));
        }
        return seen;
    }
};

// Scroll values wrap at 256, so 254 means -2. The line moves by 2 a frame to 246, which is -10, on
// the seventh frame and returns at the same pace. Afterwards the line register has to be released
// as well.
TEST_F(BgEffect, ALungeTakesElevenFramesThereAndBack) {
    const auto player = start(36, 0, 1, 0);
    EXPECT_THAT(watch(*player, 13, [](const Screen& s) { return s.lines[48]; }),
                ElementsAre(0, 0, 254, 252, 250, 248, 246, 248, 250, 252, 254, 0, 0));
    EXPECT_EQ(player->scene.background.line_register, Screen::NO_REGISTER);
}

TEST_F(BgEffect, EditionsCountDifferently) {
    // The second lunge takes two lines more, and only the third edition has it.
    auto player = start(37, 0, 1, 0);
    player->advance_frame();
    EXPECT_EQ(player->scene.background.first_line, 45);
    tables.third_edition = false;
    player = start(37, 0, 1, 0);
    player->advance_frame();
    EXPECT_EQ(player->scene.background.first_line, 47);
    player = start(53, 0, 1, 0);
    player->advance_frame();
    EXPECT_THAT(player->unknown().bg_effects, ElementsAre(53));
}

TEST_F(BgEffect, FlashesEndAsTheyBegan) {
    const auto player = start(1, 0, 1, 3);
    // In pairs of bits 228 reads 3, 2, 1, 0 and 27 reads 0, 1, 2, 3, so the flash turns the
    // palette round for two frames and then restores it.
    EXPECT_THAT(watch(*player, 8, [](const Screen& s) { return s.bg_palette_maps[1]; }),
                ElementsAre(228, 228, 27, 27, 228, 228, 228, 228));
    EXPECT_FALSE(player->effects()[0].active());
}

TEST_F(BgEffect, AFadeHoldsItsLastPaletteUntilItIsReset) {
    // The script waits 20 frames before INC_BG_EFFECT, and only that command lets the fade finish.
    // Until then the palette stays at 64: each step lowers every pair of bits by one down to zero,
    // from 3, 2, 1, 0 (228) to 2, 1, 0, 0 (144) and 1, 0, 0, 0 (64).
    const auto player = play(
        {Script::BG_EFFECT, 22, 0, 0, 0x10, 20, Script::INC_BG_EFFECT, 22, LATER, Script::RET});
    EXPECT_THAT(watch(*player, 9, [](const Screen& s) { return s.bg_palette_maps[1]; }),
                ElementsAre(228, 228, 228, 144, 144, 64, 64, 64, 64));
    EXPECT_EQ(player->scene.background.bg_palette_maps[0], 228) << "nobody else fades";
    // With the 9 frames already watched this makes 23, which is past the wait of 20.
    advance(*player, 14);
    EXPECT_EQ(player->scene.background.bg_palette_maps[1], 228);
    EXPECT_FALSE(player->effects()[0].active());
}

TEST_F(BgEffect, PicturesShrinkAwayAndComeBack) {
    auto player = start(12, 0, 0, 0);
    const auto cells = [](const Screen& s) {
        int cells = 0;
        // These bounds are the enemy's 7 by 7 area. The counts 49, 25, 9 and 0 are squares of side
        // 7, 5, 3 and nothing, each size lasting four frames.
        for (int x = 12; x < 19; ++x) {
            for (int y = 0; y < 7; ++y) {
                cells += s.map.at(x, y) != BattleTileMap::BLANK ? 1 : 0;
            }
        }
        return cells;
    };
    EXPECT_THAT(watch(*player, 17, cells),
                ElementsAre(49, 49, 49, 49, 25, 25, 25, 25, 9, 9, 9, 9, 0, 0, 0, 0, 0));
    EXPECT_FALSE(player->scene.background.battlers[Side::ENEMY].visible);
    EXPECT_FALSE(player->effects()[0].active());

    player = start(10, 0, 0, 0);
    // The map is emptied by hand, so a cell found afterwards could only have been drawn by the
    // effect. Both changes belong after start, which hands over a new player, and before the first
    // frame.
    player->scene.background.map = {};
    player->scene.off_field[Side::ENEMY] = true;
    player->advance_frame();
    EXPECT_EQ(cells(player->scene.background), 0) << "it is underground";
}

TEST_F(BgEffect, APictureSlidesOffTheScreen) {
    const auto player = start(39, 0, 1, 0);
    advance(*player, 38);
    const Screen& screen = player->scene.background;
    // A shift of -72 pixels is nine tiles of 8.
    EXPECT_EQ(screen.battlers[Side::PLAYER].shift, (PointF{-72, 0}));
    EXPECT_FALSE(screen.battlers[Side::PLAYER].visible);
    EXPECT_EQ(screen.map.at(2, 6), BattleTileMap::BLANK);
}

TEST_F(BgEffect, DiggingRestsAfterEveryEighthLine) {
    const auto player = start(35, 0, 0, 0);
    const std::vector<int> hidden = watch(*player, 32, [](const Screen& s) {
        return static_cast<int>(std::ranges::count(s.lines, Screen::OFF_SCREEN));
    });
    // Two more lines vanish per frame up to eight; the count then stands still through index 20
    // and moves on to 10 at index 21.
    EXPECT_THAT(std::vector(hidden.begin(), hidden.begin() + 6), ElementsAre(0, 2, 4, 6, 8, 8));
    EXPECT_EQ(hidden[20], 8);
    EXPECT_EQ(hidden[21], 10);
}

TEST_F(BgEffect, AShakeLeavesTheScreenInItsPlace) {
    const auto player = start(31, 4, 2, 0x10);
    // The screen swings 2 pixels one way (254 is -2) and 2 the other, two frames each. It must end
    // at 0, or whatever follows would be drawn out of place.
    EXPECT_THAT(watch(*player, 6, [](const Screen& s) { return s.scx; }),
                ElementsAre(254, 254, 2, 2, 0, 0));
}

TEST_F(BgEffect, WindowsTellWhoseWholePictureMoves) {
    Screen screen;
    screen.line_register = Screen::SCX;
    screen.end_line = 55;
    screen.lines.fill(8);
    // Scrolling by 8 moves the picture the opposite way, hence -8. The window ends near the foot
    // of the enemy's seven rows of 8 lines, so the player's picture gets no offset. Lines marked
    // OFF_SCREEN are hidden, not moved, and give none either.
    EXPECT_EQ(screen.window_offset(Side::ENEMY), (PointF{-8, 0}));
    EXPECT_EQ(screen.window_offset(Side::PLAYER), PointF());
    screen.lines.fill(Screen::OFF_SCREEN);
    EXPECT_EQ(screen.window_offset(Side::ENEMY), PointF());
}

TEST(BattleTileMap, PicturesSinkAndGrowByTheirTiles) {
    BattleTileMap map = BattleTileMap::with_battlers(false);
    // Tiles are numbered down each column. The enemy's start at 0 in column 12, so (18, 6) is 6 *
    // 7 + 6 = 48. The player's start at 49 in column 2, row 6, with six to a column: 49 + 5 * 6 +
    // 5 = 84.
    EXPECT_EQ(map.at(18, 6), 48);
    EXPECT_EQ(map.at(7, 11), 84);
    map.faint_step(Side::ENEMY);
    EXPECT_EQ(map.at(12, 0), BattleTileMap::BLANK);
    EXPECT_EQ(map.at(12, 6), 5);

    map = {};
    map.send_out_step(Side::PLAYER, BattleTileMap::SEND_OUT_STEPS[1], true);
    // This small picture is 3 by 3 and shows every third tile of a 7 by 7 one: 49 is its first, 49
    // + 3 * 7 = 70 the fourth column, and 49 + 6 * 7 + 6 = 97 the last corner.
    EXPECT_EQ(map.at(3, 9), 49);
    EXPECT_EQ(map.at(4, 9), 70);
    EXPECT_EQ(map.at(5, 11), 97);
    map.send_out_step(Side::ENEMY, BattleTileMap::SEND_OUT_STEPS[0], true);
    EXPECT_EQ(map.at(15, 6), 78);
    map = BattleTileMap::with_battlers(true);
    map.squish_step(Side::PLAYER, true, true);
    EXPECT_EQ(map.at(1, 5), BattleTileMap::BLANK);
    // Column 2 of the picture now stands where column 3 was: the left part has moved one tile
    // inwards and left column 1 blank.
    EXPECT_EQ(map.at(4, 5), 49 + 2 * 7);
    for (int step = 0; step < BattleTileMap::PLAYER_SLIDE_STEPS; ++step) {
        map.slide_step(Side::PLAYER);
    }
    EXPECT_EQ(map.at(1, 5), BattleTileMap::BLANK);
}

} // namespace
} // namespace tavrel
