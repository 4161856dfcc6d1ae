/*
 * Plays the wipe that leads from the map into a battle and checks its length and single moments of
 * it. The odds choose the course, advance_frame() moves it on, and wipe() shows the screen as 18
 * rows of 20 cells, together with the order, the figures, the line offsets and the source cells.
 * Successive run() calls on one transition add up, so a moment is counted from its construction.
 */
#include "game/render/world/battle_transition.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace tavrel {
namespace {

using Odds = Gen2BattleTransition::Odds;

/// Half a wave, all at its height.
Wave square_wave() {
    static const Bytes TABLE = [] {
        Bytes bytes;
        // The low byte comes first, so each word is 256. With a flat half wave a sway is plus or
        // minus its full height.
        for (int word = 0; word < Wave::HALF; ++word) {
            bytes.insert(bytes.end(), {0, 1});
        }
        return bytes;
    }();
    return Wave(TABLE);
}

int count(const BattleWipe& wipe, int look) {
    return static_cast<int>(std::ranges::count(wipe.cells, look));
}

void run(Gen2BattleTransition& transition, int frames) {
    while (frames-- > 0) {
        transition.advance_frame();
    }
}

struct Length {
    Odds odds;
    // The first counts calls until finished() turns true, the second until advance_frame() returns
    // false, that call included; the transition goes on in between.
    int until_battle, until_end;
};

// Takes the transition by value and plays it to the end. A 0 in until_battle means not yet, so
// only the first finished frame is kept; 1000 calls are the limit.
void expect_length(Gen2BattleTransition transition, const Length& length, int last_order) {
    SCOPED_TRACE(testing::Message() << "trainer " << length.odds.trainer << " stronger "
                                    << length.odds.stronger << " cave " << length.odds.cave);
    int frames = 0, until_battle = 0;
    for (bool goes_on = true; goes_on && frames < 1000;) {
        goes_on = transition.advance_frame();
        ++frames;
        until_battle = until_battle == 0 && transition.finished() ? frames : until_battle;
    }
    EXPECT_EQ(until_battle, length.until_battle);
    EXPECT_EQ(frames, length.until_end);
    EXPECT_EQ(count(transition.wipe(), BattleWipe::BLACK), 360);
    EXPECT_EQ(transition.wipe().figures, BattleWipe::NOBODY);
    EXPECT_EQ(transition.wipe().order, last_order);
}

TEST(BattleTransition, TakesItsTime) {
    const Length lengths[] = {
        {{}, 160, 168},
        {{.stronger = true}, 116, 124},
        {{.stronger = true, .cave = true}, 135, 140},
        {{.cave = true}, 141, 146},
        {{.trainer = true}, 163, 171},
        {{.darkness = true}, 88, 96},
    };
    Random random(1);
    for (const Length& length : lengths) {
        expect_length({length.odds, {}, random, square_wave()}, length, 228);
    }

    const Length gen1_lengths[] = {
        {{}, 112, 113},
        {{.trainer = true}, 163, 164},
        {{.stronger = true}, 142, 143},
        {{.trainer = true, .stronger = true}, 130, 131},
        {{.cave = true}, 70, 71},
        {{.trainer = true, .cave = true}, 64, 75},
        {{.stronger = true, .cave = true}, 64, 65},
        {{.trainer = true, .stronger = true, .cave = true}, 64, 75},
    };
    for (const Length& length : gen1_lengths) {
        expect_length(Gen2BattleTransition::first_generation(length.odds), length, 255);
    }
}

TEST(BattleTransition, ShowsABallForATrainerAndFlashes) {
    Random random(1);
    Gen2BattleTransition transition({.trainer = true}, {}, random);
    run(transition, 21);
    EXPECT_EQ(count(transition.wipe(), BattleWipe::SQUARE), 112);
    EXPECT_EQ(transition.wipe().cells[1 * 20 + 8], BattleWipe::SQUARE); // the middle of its top
    EXPECT_EQ(transition.wipe().figures, BattleWipe::ALL);
    run(transition, 5); // the ball stays for 4 frames, and one passes before the flashes
    EXPECT_EQ(transition.wipe().order, 249);
    run(transition, 4);
    EXPECT_EQ(transition.wipe().order, 255);
}

TEST(BattleTransition, ABallLiesThereUntilItIsCovered) {
    constexpr int SCATTERING = 105; // frames until it has begun
    Random random(1);
    Gen2BattleTransition transition({.trainer = true, .stronger = true}, {}, random);
    run(transition, SCATTERING);
    EXPECT_GT(count(transition.wipe(), BattleWipe::BLACK), 0);
    EXPECT_GT(count(transition.wipe(), BattleWipe::SQUARE), 50);
}

TEST(BattleTransition, ClosesFromItsOwnSide) {
    Random random(1);
    Gen2BattleTransition zoom({.stronger = true, .cave = true}, {}, random);
    run(zoom, 99);
    // A block 4 wide and 2 high, which with its corner at row 8, column 8 lies in the middle of
    // the screen.
    EXPECT_EQ(count(zoom.wipe(), BattleWipe::BLACK), 4 * 2);
    EXPECT_EQ(zoom.wipe().cells[8 * 20 + 8], BattleWipe::BLACK);
    EXPECT_EQ(zoom.wipe().figures, BattleWipe::BATTLERS);

    Gen2BattleTransition spin({}, {}, random);
    run(spin, 100);
    // Rows 6, 7 and 8 are black from the left edge for 2, 5 and 9 cells, a wedge towards the
    // middle; the cells below include the right end of each.
    EXPECT_EQ(count(spin.wipe(), BattleWipe::BLACK), 2 + 5 + 9);
    for (const int cell : {6 * 20 + 1, 6 * 20, 7 * 20 + 4, 8 * 20 + 8}) {
        EXPECT_EQ(spin.wipe().cells[static_cast<std::size_t>(cell)], BattleWipe::BLACK) << cell;
    }

    auto stripes = Gen2BattleTransition::first_generation({.cave = true});
    run(stripes, 10);
    // One cell for each of the 18 rows, at the left in row 0 and at the right in row 1.
    EXPECT_EQ(count(stripes.wipe(), BattleWipe::BLACK), 18);
    EXPECT_EQ(stripes.wipe().cells[0], BattleWipe::BLACK);
    EXPECT_EQ(stripes.wipe().cells[20 + 19], BattleWipe::BLACK);
}

TEST(BattleTransition, SwaysMoreAndMore) {
    Random random(1);
    Gen2BattleTransition transition({.cave = true}, {}, random, square_wave());
    run(transition, 100);
    EXPECT_EQ(std::ranges::max(transition.wipe().line_offsets), 0);
    run(transition, 6);
    EXPECT_EQ(transition.wipe().line_offsets[1], 3);
    EXPECT_EQ(transition.wipe().line_offsets[17], -3);
    EXPECT_EQ(count(transition.wipe(), BattleWipe::BLACK), 0);
}

TEST(BattleTransition, SqueezesThePicture) {
    auto shrinks = Gen2BattleTransition::first_generation({.trainer = true, .cave = true});
    run(shrinks, 10);
    // A source is the cell whose content is shown, or -1 for none. The upper left part has moved
    // one cell towards the middle, which leaves nothing for the corner.
    EXPECT_EQ(shrinks.wipe().sources[0], -1);
    EXPECT_EQ(shrinks.wipe().sources[20 + 1], 0); // a row down, a column to the right
    EXPECT_EQ(shrinks.wipe().sources[8 * 20 + 8], 7 * 20 + 7);

    auto parts =
        Gen2BattleTransition::first_generation({.trainer = true, .stronger = true, .cave = true});
    run(parts, 10);
    // The opposite course: cell 0 shows row 1, column 1, so the picture moves outwards and a gap
    // opens in row 8.
    EXPECT_EQ(parts.wipe().sources[0], 20 + 1);
    EXPECT_EQ(parts.wipe().sources[8 * 20 + 3], -1);
}

} // namespace
} // namespace tavrel
