/*
 * Checks the small stores of numbers behind the events: flags and variables, the random numbers
 * and the berry trees. Gen3EventData takes the edition, since the flags that are cleared with a
 * map differ between editions. The trees grow only through advance_minutes, so their tests lead
 * them through the stages by hand, and the random state they are built with starts anew in each
 * test.
 */
#include "game/gen3/field/events/event_data.h"

#include <gtest/gtest.h>

#include "game/gen3/field/events/berry_trees.h"
#include "test_game/test_field.h"

namespace tavrel {
namespace {

TEST(Gen3EventData, KeepsFlagsAndVariablesByTheirLowBits) {
    Gen3EventData events("falvik");
    EXPECT_EQ(events.var_get(5), 5) << "a number stands for itself";
    EXPECT_EQ(events.var_get(0x4005), 0);
    // 5 is a plain number and not a variable, so setting it changes nothing.
    events.var_set(5, 9);
    EXPECT_EQ(events.var_get(5), 5);
    // Only the lower 16 bits count, for the name as for the value: 0x14005 means 0x4005, and -1 is
    // kept as 65535.
    events.var_set(0x14005, -1);
    EXPECT_EQ(events.var_get(0x4005), 65535);

    events.flag_set(0);
    events.flag_set(0x10000);
    EXPECT_FALSE(events.flag_get(0)) << "it can never be set";
    events.flag_set(0x10007);
    EXPECT_TRUE(events.flag_get(7));
}

TEST(Gen3EventData, ForgetsWhatHoldsForOneMap) {
    struct Case {
        const char* edition;
        int cleared, kept, strength;
    };
    for (const Case& c : {Case{"falvik", 2145, 2144, 2089}, Case{"wenthal", 2114, 2113, 2053},
                          Case{"thessol", 2176, 2177, 2185}}) {
        SCOPED_TRACE(c.edition);
        Gen3EventData events(c.edition);
        EXPECT_EQ(events.strength_flag(), c.strength);
        // 31 and 32 lie on both sides of a border, and so do cleared and kept, with the kept flag
        // below in two editions and above in thessol. All are set first, so a flag that is off
        // afterwards was cleared.
        for (const int flag : {31, 32, c.cleared, c.kept, c.strength}) {
            events.flag_set(flag);
        }
        events.var_set(0x400F, 1);
        events.var_set(0x4010, 1);
        events.clear_temp();
        EXPECT_FALSE(events.flag_get(31));
        EXPECT_TRUE(events.flag_get(32));
        EXPECT_FALSE(events.flag_get(c.cleared));
        EXPECT_TRUE(events.flag_get(c.kept));
        EXPECT_FALSE(events.flag_get(c.strength));
        EXPECT_EQ(events.var_get(0x400F), 0);
        EXPECT_EQ(events.var_get(0x4010), 1);
    }
}

TEST(Gen3Random, GoesOnFromItsState) {
    Gen3Random random;
    // The state starts at 0, so the first step leaves just the addend 24691. The result is the
    // upper half of the state, which is still 0.
    EXPECT_EQ(random.next(), 0);
    EXPECT_EQ(random.value, 24691u);
    // Unsigned, because the product is meant to wrap at 32 bits.
    EXPECT_EQ(random.next(), (24691u * 1103515245u + 24691u) >> 16);
}

/// Trees on a cartridge where each stage lasts 60 minutes and a tree bears 2 to 5 berries.
class BerryTrees : public testing::Test {
protected:
    static constexpr int HOUR = 60;
    const TestGame game = field_game("falvik", {});
    Gen3Random random;
    Gen3BerryTrees trees{game->gen3_field(), random};
};

TEST_F(BerryTrees, GrowBearAndGrowBack) {
    trees.plant(3, 7, Gen3BerryTrees::PLANTED);
    trees.advance_minutes(HOUR - 1);
    EXPECT_EQ(trees.tree(3).stage, Gen3BerryTrees::PLANTED);
    EXPECT_EQ(trees.tree(3).minutes, 1);
    // The 59 minutes before and these 181 make 240, four stages of an hour. One call has to carry
    // the tree through all of them.
    trees.advance_minutes(3 * HOUR + 1);
    EXPECT_EQ(trees.tree(3).stage, Gen3BerryTrees::BERRIES);
    EXPECT_EQ(trees.tree(3).yield, 2) << "nobody watered it";
    EXPECT_EQ(trees.tree(3).minutes, 4 * HOUR) << "berries hang longer";
    trees.advance_minutes(4 * HOUR);
    EXPECT_EQ(trees.tree(3).stage, Gen3BerryTrees::SPROUTED);
    EXPECT_EQ(trees.tree(3).regrowth, 1);

    // Seven hours lead from one fall to the next; the tenth ends it.
    for (int fall = 2; fall < 10; ++fall) {
        // A regrown tree starts as SPROUTED, so it takes three hours to bear and four more until
        // the berries fall.
        trees.advance_minutes(7 * HOUR);
        EXPECT_EQ(trees.tree(3).regrowth, fall);
    }
    trees.advance_minutes(7 * HOUR);
    EXPECT_EQ(trees.tree(3), Gen3BerryTrees::Tree());
}

TEST_F(BerryTrees, BearMoreForWater) {
    trees.plant(0, 1, Gen3BerryTrees::PLANTED);
    EXPECT_TRUE(trees.water(0));
    EXPECT_TRUE(trees.water(0));
    EXPECT_EQ(trees.tree(0).watered, 1) << "once a stage";
    for (int stage = 2; stage <= 4; ++stage) {
        // The tree is watered anew in each of its four stages, which is what lifts the yield from
        // 2 to 4. The roll is fixed because a fresh Gen3Random gives 0 first.
        trees.advance_minutes(HOUR);
        EXPECT_TRUE(trees.water(0));
    }
    trees.advance_minutes(HOUR); // draws 0: a roll of 9
    EXPECT_EQ(trees.tree(0).yield, 4);
    EXPECT_FALSE(trees.water(0)) << "it bears already";
}

TEST_F(BerryTrees, WitherWhenForgottenAndWaitToBeSeen) {
    trees.plant(0, 1, Gen3BerryTrees::PLANTED);
    trees.plant(1, 1, Gen3BerryTrees::PLANTED, false);
    // The first fall comes after 8 hours and nine more follow 7 hours apart: 8 + 9 * 7 = 71, when
    // the tree is gone. The second tree may not grow yet and has not aged at all.
    trees.advance_minutes(71 * HOUR);
    EXPECT_EQ(trees.tree(0).berry, 0);
    EXPECT_EQ(trees.tree(1).stage, Gen3BerryTrees::PLANTED);
    // Growth starts from here; the 71 hours spent waiting are not made up for.
    trees.allow_growth(1);
    trees.advance_minutes(HOUR);
    EXPECT_EQ(trees.tree(1).stage, Gen3BerryTrees::SPROUTED);
    trees.plant(128, 1, Gen3BerryTrees::PLANTED);
    EXPECT_FALSE(trees.water(128));
}

} // namespace
} // namespace tavrel
