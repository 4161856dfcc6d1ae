/*
 * Checks the numbering of movement actions in both directions: from a number to its row, and from
 * an action and a direction to its number. The numbers differ between the groups, so expectations
 * are given for each group.
 */
#include "game/gen3/field/objects/actions.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

using Row = Gen3ActionRow;

TEST(Gen3Actions, EveryNumberOfAnEditionMeansSomething) {
    struct Case {
        Gen3Group group;
        int count;
    };
    for (const Case& c :
         {Case{Gen3Group::FP, 138}, Case{Gen3Group::HAWE, 170}, Case{Gen3Group::THESSOL, 158}}) {
        for (int action = 0; action < c.count; ++action) {
            EXPECT_NE(gen3_action_row(c.group, action), nullptr) << action;
        }
        // Numbers run without gaps from 0 to count - 1, so the count itself is the first one
        // without a row.
        EXPECT_EQ(gen3_action_row(c.group, c.count), nullptr);
        EXPECT_EQ(gen3_action_row(c.group, -1), nullptr);
    }
}

TEST(Gen3Actions, AreFoundByNameAndDirection) {
    struct Case {
        Gen3Action action;
        Gen3Direction direction;
        int fp, thessol, hawe;
    };
    // -1 stands for an action that the group does not have. FP and THESSOL give JUMP_OFF and
    // JUMP_ON the same number, 60 to the west, where HAWE tells them apart as 168 and 72.
    const Case cases[] = {
        {Gen3Action::WALK, NORTH, 9, 9, 17},
        {Gen3Action::WALK_SLOW, SOUTH, 4, 4, 12},
        {Gen3Action::CREEP, EAST, 7, 7, 11},
        {Gen3Action::JUMP_OFF, WEST, 60, 60, 168},
        {Gen3Action::JUMP_ON, WEST, 60, 60, 72},
        {Gen3Action::RUN_SLOW, NORTH, -1, -1, 66},
        {Gen3Action::WHEELIE_RIDE_DOWN, EAST, 137, 139, -1},
        {Gen3Action::FACE_PLAYER, NORTH, 62, 62, 74},
        {Gen3Action::RESTART_ANIM, NOWHERE, 57, 57, 69},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(gen3_action(Gen3Group::FP, c.action, c.direction), c.fp);
        EXPECT_EQ(gen3_action(Gen3Group::THESSOL, c.action, c.direction), c.thessol);
        EXPECT_EQ(gen3_action(Gen3Group::HAWE, c.action, c.direction), c.hawe);
    }
    EXPECT_EQ(gen3_action_row(Gen3Group::HAWE, 9)->parameter, Row::SLOW);
    EXPECT_EQ(gen3_action_row(Gen3Group::HAWE, 13)->parameter, Row::HAWE_SLOW);
    EXPECT_EQ(gen3_action_row(Gen3Group::FP, 9)->direction, NORTH);
}

} // namespace
} // namespace tavrel
