/*
 * Checks the timing of the player's steps and where they put him on the screen. A step is started
 * or queued with a number of passes and worked off by advance_player_step_pass. The player's cell
 * already holds the destination, so what is drawn lies behind it by the part of the way still to
 * go. The view is worked out from that drawn position.
 */
#include "game/world/overworld/player/player_steps.h"

#include <gtest/gtest.h>

#include "game/world/overworld/view.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr MapId GEN1_HERE{0, 1};

std::vector<std::string> meadow() {
    return std::vector<std::string>(8, "........");
}

// The cell moves first, since start_player_step leaves that to its caller.
void walk(Overworld& world, Cell direction) {
    world.player.cell += direction;
    start_player_step(world, direction, STEP_PASSES_WALK);
}

// The walking frame changes every 4 passes and carries on into the next step: 0 and 1 in the
// first, 2 and 3 in the second.
TEST(PlayerSteps, LastTheirPassesAndKeepTheLegsMoving) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {1, 1});
    std::vector<int> frames;
    for (int step = 0; step < 2; ++step) {
        walk(*country, RIGHT);
        for (int pass = 1; pass < STEP_PASSES_WALK; ++pass) {
            EXPECT_TRUE(advance_player_step_pass(*country));
            frames.push_back(player_walk_frame(*country));
        }
        // The last pass still returns true although the step is then over; the call after it
        // returns false. Loops that count passes rely on this.
        EXPECT_TRUE(advance_player_step_pass(*country));
        EXPECT_FALSE(country->step.in_progress());
    }
    EXPECT_EQ(frames, (std::vector<int>{0, 0, 0, 1, 1, 1, 1, 2, 2, 2, 3, 3, 3, 3}));
    EXPECT_FALSE(advance_player_step_pass(*country));
    EXPECT_EQ(take_pass_overrun_frames(*country), 0);
}

// Queued steps run one after another, a queued turn waits for its place among them, and the tail
// runs once after the last.
TEST(PlayerSteps, QueueUpAndRunTheirTailOnce) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {0, 0});
    queue_player_step(*country, NO_DIRECTION, 0, false, LEFT);
    EXPECT_EQ(country->player.facing, FACING_LEFT) << "at once, when nothing is under way";
    EXPECT_FALSE(country->step.scripted);

    // The final destination is set before the four steps are queued, so the first of them begins
    // at x 0.
    country->player.cell = {4, 0};
    for (int step = 0; step < 4; ++step) {
        queue_player_step(*country, RIGHT, 8, false, RIGHT);
    }
    queue_player_step(*country, NO_DIRECTION, 0, false, UP);
    int tails = 0;
    country->step.tail = [&] { ++tails; };

    EXPECT_EQ(player_position_cells(*country), (PointF{0, 0}));
    EXPECT_EQ(player_step_span(*country)->to, (Cell{1, 0}));
    // The cells on the way come newest first, without the destination itself.
    EXPECT_EQ(player_walk_cells(*country), (std::vector<Cell>{{3, 0}, {2, 0}, {1, 0}, {0, 0}}));
    int passes = 0;
    while (advance_player_step_pass(*country)) {
        ++passes;
    }
    EXPECT_EQ(passes, 32);
    EXPECT_EQ(tails, 1);
    EXPECT_EQ(country->player.facing, FACING_UP);
}

// Reads the surplus after each of 17 passes: 2 frames on the first, then 1 on the ninth and the
// seventeenth.
TEST(PlayerSteps, MakeTheFirstGenerationsPassesLonger) {
    SmallWorld country("tarsel");
    const Record person{{"events", Record{{"objects", List{Record{{"x", 6}, {"y", 6}}}}}}};
    country.map(GEN1_HERE, meadow(), person).open(GEN1_HERE, {0, 0});
    country->player.cell = {0, 2};
    start_player_step(*country, DOWN * 2, STEP_PASSES_HOP, true, StepKind::JUMP_STEP);
    std::vector<int> longer;
    for (int pass = 0; pass < STEP_PASSES_HOP + 1; ++pass) {
        advance_player_step_pass(*country);
        longer.push_back(take_pass_overrun_frames(*country));
    }
    EXPECT_EQ(longer, (std::vector<int>{2, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1}));
}

// The origin may be negative, so the map's edge does not hold the view back.
TEST(View, KeepsThePlayerInItsMiddle) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {7, 3});
    EXPECT_EQ(visible_origin_cell(*country), (Cell{2, -2}));
    EXPECT_EQ(visible_screen_origin_cell(*country), (Cell{3, -1}));
    country->view_pixels = {240, 160};
    EXPECT_EQ(player_view_pixel(*country), (Point{104, 72}));
    // Cells are 16 pixels: 7 * 16 - 104 is 8 and 3 * 16 - 72 is -24.
    EXPECT_EQ(view_origin_subpixel(*country), (PointF{8, -24}));

    country->player.cell = {5, 5};
    walk(*country, RIGHT);
    advance_player_step_pass(*country);
    advance_player_step_pass(*country);
    country->pass_fraction = 0.5;
    // Two and a half of 8 passes are done, which is 0.3125 of the way from 5 to 6.
    EXPECT_DOUBLE_EQ(player_position_cells(*country).x, 5.3125);
    EXPECT_DOUBLE_EQ(player_step_span(*country)->progress, 0.3125);
}

// The player is hidden for half of the 32 passes. The other 16 give heights above the ground, and
// the fall slows from 9 pixels a pass to 1 before it ends at 0.
TEST(View, LetsThePlayerFallFromTheSky) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {1, 1});
    start_player_step(*country, NO_DIRECTION, 32, false, StepKind::SKYFALL);
    std::vector<int> heights;
    for (int pass = 0; pass < 32; ++pass) {
        if (!player_skyfall_hidden(*country)) {
            heights.push_back(player_jump_offset(*country));
        }
        advance_player_step_pass(*country);
    }
    EXPECT_EQ(heights, (std::vector<int>{-87, -78, -69, -60, -51, -43, -36, -29, -22, -17, -12, -8,
                                         -5, -2, -1, 0}));
}

} // namespace
} // namespace tavrel
