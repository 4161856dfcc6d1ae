/*
 * Pins down the arithmetic of stats, experience, status and random turn counts with exact numbers,
 * since a different order of rounding would shift many results by one. The functions take plain
 * values and no game; the rules object matters just where a quirk can be switched on. Tables carry
 * most of the cases, and a trace names the row that failed. Random rolls are checked by the lowest
 * and highest value seen over many draws.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/growth/experience.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"
#include "game/options/rules.h"

namespace tavrel {
namespace {

TEST(Gen2Stats, StatsFollowBaseDvTrainingAndLevel) {
    struct Case {
        int base, dv, stat_exp, level, stat, hp;
    };
    // Worked through for base 50, DV 8, trained 254 * 254, level 50: the root 254 / 4 gives 63,
    // then (58 * 2 + 63) * 50 / 100 = 89. A plain stat adds 5 for 94, HP adds level + 10 for 149.
    // Training of 65535 also gives 63, so the root must not count as 256.
    const Case cases[] = {
        {100, 15, 65535, 100, 298, 403}, {255, 15, 65535, 100, 608, 713}, {1, 0, 0, 1, 5, 11},
        {50, 8, 254 * 254, 50, 94, 149}, {50, 8, 4, 50, 63, 118},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << "base " << c.base << " trained " << c.stat_exp);
        EXPECT_EQ(Gen2Stats::calculate(c.base, c.dv, c.stat_exp, c.level), c.stat);
        EXPECT_EQ(Gen2Stats::calculate(c.base, c.dv, c.stat_exp, c.level, true), c.hp);
    }
}

TEST(Gen2Stats, DvWordTellsHpShinyAndLetter) {
    struct Case {
        int dvs, hp_dv;
        bool shiny;
        int letter;
    };
    // The HP DV joins the lowest bit of the four digits, so 0xFEFE gives 1010, or 10. Shiny needs
    // 10 in the last three digits, and 0x1AAA shows that the first digit matters too. The letter
    // joins the two middle bits of each digit: 0xEAAA gives 11010101 = 213, and 213 / 10 + 1 = 22.
    const Case cases[] = {
        {0xFFFF, 15, false, 26}, {0x0000, 0, false, 1}, {0xFEFE, 10, false, 26},
        {0xEAAA, 0, true, 22},   {0xAAAA, 0, true, 9},  {0x1AAA, 8, false, 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << std::hex << c.dvs);
        EXPECT_EQ(Gen2Stats::hp_dv(c.dvs), c.hp_dv);
        EXPECT_EQ(Gen2Stats::is_shiny(c.dvs), c.shiny);
        EXPECT_EQ(Gen2Stats::glyvane_letter(c.dvs), c.letter);
    }
    // Each value is clamped to 0..15 before packing, so 99 becomes F and -1 becomes 0 without
    // spilling into its neighbours.
    EXPECT_EQ(Gen2Stats::pack_dvs(14, 99, -1, 7), 0xEF07);
}

TEST(Gen2Stats, StagesRoundDownAndStayInRange) {
    // A quarter of 1 rounds down to 0 and is lifted back to 1. The upper end is held at 999.
    EXPECT_EQ(Gen2Stats::apply_stage(1, -6), 1);
    EXPECT_EQ(Gen2Stats::apply_stage(999, 6), 999);
    EXPECT_EQ(Gen2Stats::apply_stage(100, -1), 66);
    EXPECT_EQ(Gen2Stats::apply_stage(101, 1), 151);
}

TEST(Gen2Experience, CurvesReachTheirLevels) {
    struct Case {
        int growth_rate, at_2, at_3, at_100;
    };
    // Divisions round down within the formula: medium slow at level 3 is 32 - 135 + 300 - 140 =
    // 57, where 27 * 6 / 5 has already dropped its fraction. The unknown rate 77 falls back to the
    // medium fast curve.
    const Case cases[] = {
        {Gen2Experience::GROWTH_MEDIUM_FAST, 8, 27, 1000000},
        {Gen2Experience::GROWTH_SLIGHTLY_FAST, 16, 80, 849970},
        {Gen2Experience::GROWTH_SLIGHTLY_SLOW, 16, 130, 949930},
        {Gen2Experience::GROWTH_MEDIUM_SLOW, 9, 57, 1059860},
        {Gen2Experience::GROWTH_FAST, 6, 21, 800000},
        {Gen2Experience::GROWTH_SLOW, 10, 33, 1250000},
        {77, 8, 27, 1000000},
    };
    const Gen2Rules rules;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.growth_rate);
        EXPECT_EQ(Gen2Experience::total_exp_at(c.growth_rate, 1, rules), 0);
        EXPECT_EQ(Gen2Experience::total_exp_at(c.growth_rate, 2, rules), c.at_2);
        EXPECT_EQ(Gen2Experience::total_exp_at(c.growth_rate, 3, rules), c.at_3);
        // Level 101 is treated as 100 here. The extra flag used after the loop lifts that cap,
        // giving 101 * 101 * 101.
        EXPECT_EQ(Gen2Experience::total_exp_at(c.growth_rate, 101, rules), c.at_100);
        // One point below a threshold still belongs to the level before it.
        EXPECT_EQ(Gen2Experience::level_for_exp(c.growth_rate, c.at_2 - 1), 1);
        EXPECT_EQ(Gen2Experience::level_for_exp(c.growth_rate, c.at_2), 2);
        EXPECT_EQ(Gen2Experience::level_for_exp(c.growth_rate, c.at_100 - 1), 99);
        EXPECT_EQ(Gen2Experience::level_for_exp(c.growth_rate, Gen2Experience::MAX_EXP), 100);
    }
    EXPECT_EQ(Gen2Experience::total_exp_at(0, 101, rules, true), 1030301);
}

TEST(Gen2Experience, TheLevelOneQuirkWrapsBelowZero) {
    Gen2Rules rules;
    rules.set_flag(Quirk::MEDIUM_SLOW_LEVEL_ONE_UNDERFLOW, true);
    // The formula gives 1 - 15 + 100 - 140 = -54 at level 1, which wraps in 24 bits to 16777216 -
    // 54. Without the quirk the total is 0.
    EXPECT_EQ(Gen2Experience::total_exp_at(Gen2Experience::GROWTH_MEDIUM_SLOW, 1, rules), 16777162);
    EXPECT_EQ(Gen2Experience::total_exp_at(Gen2Experience::GROWTH_FAST, 1, rules), 0);
    // No rules are passed here, so the wrapped total is accepted for level 1 whether or not the
    // quirk is on.
    EXPECT_TRUE(Gen2Experience::fits_level(Gen2Experience::GROWTH_MEDIUM_SLOW, 1, 16777162));
    EXPECT_FALSE(Gen2Experience::fits_level(Gen2Experience::GROWTH_MEDIUM_SLOW, 2, 16777162));
}

TEST(Gen2Experience, AwardsRoundAfterEachBonus) {
    EXPECT_EQ(Gen2Experience::award_for(10, 100), 142);
    EXPECT_EQ(Gen2Experience::award_for(10, 100, {.traded = true}), 213);
    // 1000 / 7 gives 142, then each bonus adds half, rounded down: 213, 319, 478. Rounding once at
    // the end would give 482.
    EXPECT_EQ(Gen2Experience::award_for(
                  10, 100, {.traded = true, .trainer_battle = true, .lucky_egg = true}),
              478);
    const Gen2Experience::Yield defeated{{45, 49, 49, 45, 65}, 101};
    // The flag halves the values before they are divided among three: 49 becomes 24 and then 8,
    // and 101 becomes 50 and then 16.
    EXPECT_EQ(Gen2Experience::shared_block(defeated, true, 3),
              (Gen2Experience::Yield{{7, 8, 8, 7, 10}, 16}));
    // A count of 0 leaves the block whole instead of dividing by zero.
    EXPECT_EQ(Gen2Experience::shared_block(defeated, false, 0), defeated);
}

TEST(Gen2Status, NamesAndTurns) {
    // The sleep count sits in the low bits beside the other conditions, so counting down must
    // leave the poison bit alone, also when the count is already 0.
    EXPECT_EQ(Gen2Status::tick_sleep(3 | Gen2Status::POISON), 2 | Gen2Status::POISON);
    EXPECT_EQ(Gen2Status::tick_sleep(Gen2Status::POISON), Gen2Status::POISON);
    // When sleep and poison are both set, the short form prefers poison and the full name prefers
    // sleep.
    EXPECT_EQ(Gen2Status::abbreviation(2 | Gen2Status::POISON), "PSN");
    EXPECT_EQ(Gen2Status::name_of(2 | Gen2Status::POISON), "sleep");
    EXPECT_EQ(Gen2Status::abbreviation(Gen2Status::NONE), "");
    // 15 / 16 would be 0, so the base damage is raised to 1 before it is multiplied by 3.
    EXPECT_EQ(Gen2Status::toxic_damage(15, 3), 3);
    EXPECT_EQ(Gen2Substatus::substitute_hp_for(999), 249);
}

TEST(Gen2Status, RollsKeepToTheirGeneration) {
    struct Case {
        const char* what;
        int (*roll)(Random&);
        int low, high;
    };
    const Case cases[] = {
        {"sleep", [](Random& r) { return Gen2Status::roll_sleep(r); }, 2, 7},
        {"a short sleep",
         [](Random& r) { return Gen2Status::roll_sleep(r, {.can_be_short = true}); }, 1, 7},
        {"sleep, tower",
         [](Random& r) { return Gen2Status::roll_sleep(r, {.battle_tower = true}); }, 2, 4},
        {"sleep, cup",
         [](Random& r) {
             // The short option does not lower the cup's minimum of 2.
             return Gen2Status::roll_sleep(r, {.corvallo_cup = true, .can_be_short = true});
         },
         2, 3},
        {"disable", [](Random& r) { return Gen2Substatus::roll_disable(r, false); }, 2, 8},
        {"a short disable", [](Random& r) { return Gen2Substatus::roll_disable(r, true); }, 1, 8},
        {"encore", Gen2Substatus::roll_encore, 3, 6},
        {"trapped, generation 1", Gen2Substatus::roll_gen1_trap_turns, 1, 4},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A fresh generator with a fixed seed makes each case repeatable and independent of the
        // table's order. The 500 draws give both ends of these small ranges ample chance to
        // appear, which the exact comparisons below need.
        Random random(3);
        int low = 99, high = 0;
        for (int i = 0; i < 500; ++i) {
            const int turns = c.roll(random);
            low = std::min(low, turns);
            high = std::max(high, turns);
        }
        EXPECT_EQ(low, c.low);
        EXPECT_EQ(high, c.high);
    }
    // Chance that never gives an acceptable number must not keep the roll going forever; the
    // result is then the lowest allowed count, 2.
    ScriptedRandom stuck{0};
    EXPECT_EQ(Gen2Substatus::roll_disable(stuck, false), 2)
        << "a broken source of chance ends it too";
}

} // namespace
} // namespace tavrel
