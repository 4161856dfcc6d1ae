/*
 * Checks the arithmetic of drawing steps and jumps, and what the menu memory keeps after a battle.
 */
#include "game/world/overworld/player/step.h"

#include <gtest/gtest.h>

#include "game/world/overworld/player/menu_memory.h"

namespace tavrel {
namespace {

TEST(Step, IsDrawnBehindTheCellWhereItEnds) {
    const StepQueue none;
    // With 6 of 8 passes left and half a pass gone, (6 - 0.5) / 8 of a cell is still to go; the
    // progress is the other 2.5 / 8.
    const PointF walking = step_behind_cells(none, RIGHT, 6, 8, 0.5);
    EXPECT_DOUBLE_EQ(walking.x, -5.5 / 8);
    EXPECT_DOUBLE_EQ(walking.y, 0);
    EXPECT_DOUBLE_EQ(step_progress(6, 8, 0.5), 0.3125);

    const StepQueue queue{{RIGHT, 8}, {DOWN, 8}};
    // The full current step and the queued one to the right add up to -2; the queued one down
    // gives -1.
    const PointF queued = step_behind_cells(queue, RIGHT, 8, 8);
    EXPECT_DOUBLE_EQ(queued.x, -2);
    EXPECT_DOUBLE_EQ(queued.y, -1);
}

TEST(Step, JumpsAlongTheCartridgesCurve) {
    // A value below 0 is held to the start of the curve.
    EXPECT_EQ(jump_offset_for(-0.5), -4);
    EXPECT_EQ(jump_offset_for(1.0), 0);
    EXPECT_EQ(jump_offset_at(3, 0), 0);
    constexpr int SHORT_JUMP[] = {-4, -8, -11, -12, -11, -9, -6, 0};
    for (int pass = 0; pass < 8; ++pass) {
        EXPECT_EQ(jump_offset_at(pass, 8), SHORT_JUMP[pass]) << pass;
    }
}

TEST(MenuMemory, ForgetsTheFirstPocketsAfterABattle) {
    MenuMemory menus;
    menus.party_cursor = 3;
    menus.forget_after_battle();
    EXPECT_EQ(menus.party_cursor, 0);
    EXPECT_FALSE(menus.pack);

    menus.pack = {2, {4, 5, 6, 7}, {1, 2}};
    menus.forget_after_battle();
    // Of these numbers only the 7 survives.
    EXPECT_EQ(*menus.pack, (PackPlace{0, {0, 0, 0, 7}, {0, 0}}));
}

} // namespace
} // namespace tavrel
