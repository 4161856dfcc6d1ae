/*
 * Compares fish lengths and grooming results with fixed values; the calls take plain numbers and
 * need no game or world state.
 */
#include <gtest/gtest.h>

#include "game/world/rules/creatures/grooming.h"
#include "game/world/rules/encounters/fish_record.h"
#include "game/world/state/world_records.h"

/// Rules that scripts and hosts share, with numbers worked out by hand.
namespace tavrel {
namespace {

TEST(FishRecord, MeasuresByValuesAndTrainer) {
    EXPECT_EQ(flundrel_length(0x0000, 0).text(), "0′7″");
    EXPECT_EQ(flundrel_length(0x0400, 0).text(), "1′9″");
    const BestFlundrel best{Byte{1}, Byte{9}, "FINN"};
    EXPECT_FALSE(flundrel_length(0x0400, 0).beats(best)) << "an equal one is no record";
    // Feet are compared before inches, so 2′0″ beats 1′9″ although it has fewer inches.
    EXPECT_TRUE((FlundrelLength{2, 0}.beats(best)));
}

TEST(Grooming, FollowsTheRoll) {
    struct Case {
        Groomer groomer;
        int roll;
        GroomOutcome outcome;
    };
    // The rolls sit at the borders: 75 and 76 part the older brother's first two outcomes, and for
    // the lady 255 alone leaves the outcome that 254 still gets.
    const Case cases[] = {
        {Groomer::OLDER_BROTHER, 75, {2, 9}},     {Groomer::OLDER_BROTHER, 76, {3, 10}},
        {Groomer::OLDER_BROTHER, 255, {4, 11}},   {Groomer::YOUNGER_BROTHER, 153, {2, 12}},
        {Groomer::YOUNGER_BROTHER, 230, {4, 14}}, {Groomer::LADY, 254, {2, 18}},
        {Groomer::LADY, 255, {115, 208}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(groom_outcome(c.groomer, c.roll, true), c.outcome) << c.roll;
    }
}

} // namespace
} // namespace tavrel
