/*
 * Checks the arithmetic behind a hit: the attack and defense that enter the damage formula,
 * critical chances, powers worked out from other values, and accuracy. The edition of the game
 * decides which generation's formula applies, while the rules object decides how an overflow is
 * handled. Tests on mons build them from a small game and then overwrite stats, stages or items;
 * the tests on tables and accuracy pass plain numbers and need no game.
 */
#include "game/battle/rules/damage.h"
#include "battle_fixture.h"
#include "game/battle/rules/accuracy.h"

namespace tavrel {
namespace {

class Damage : public BattleFixture {};

TEST_F(Damage, StatsShrinkToBytes) {
    struct Case {
        const char* what;
        const char* edition;
        int attack, defense;
        Gen2Damage::Stats stats;
    };
    // Both stats are divided by 4 together, even if only one is too large. 300 and 1200 become 75
    // and 300; "quenloe" divides again for 18 and 75, while "belvan" stops and keeps the low byte
    // of 300, which is 44. In the last case 2 / 4 leaves a defense of 0.
    const Case cases[] = {
        {"again and again", "quenloe", 300, 1200, {18, 75}},
        {"only once in the first editions", "belvan", 300, 1200, {75, 44}},
        {"first generation", "tarsel", 300, 2, {75, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const TestGame game = small_game(c.edition);
        BattleMon mon = *BattleMon::create(*game, rules_, OTTER, 50);
        mon.stats[Stat::ATTACK] = c.attack;
        mon.stats[Stat::DEFENSE] = c.defense;
        EXPECT_EQ(Gen2Damage::damage_stats(mon, mon, 0, true, {rules_}), c.stats);
    }
}

TEST_F(Damage, ThePowderMayOverflow) {
    const TestGame game = TestGameBuilder().species(132, {{"name", "ANY"}}).build();
    BattleMon mon = *BattleMon::create(*game, rules_, 132, 50);
    mon.item = 35;
    mon.stats[Stat::ATTACK] = 100;
    mon.stats[Stat::DEFENSE] = 200;
    Gen2Rules fixed;
    fixed.set_mode(Gen2Rules::MODE_QOL);
    // Item 35 raises this species' defense by half, from 200 to 300, which no longer fits a byte.
    // The default rules then halve both stats, to 50 and 150, so the attack suffers too; the QOL
    // mode caps the defense at 255 and leaves the attack at 100.
    EXPECT_EQ(Gen2Damage::damage_stats(mon, mon, 0, false, {rules_}), (Gen2Damage::Stats{50, 150}));
    EXPECT_EQ(Gen2Damage::damage_stats(mon, mon, 0, false, {fixed}), (Gen2Damage::Stats{100, 255}));
}

TEST_F(Damage, CriticalHitsIgnoreOnlyWhatHinders) {
    BattleMon attacker = mon(OTTER, 20), defender = mon(OTTER, 20);
    attacker.change_stage(Stat::ATTACK, 2);
    EXPECT_EQ(Gen2Damage::damage_stats(attacker, defender, 0, true, {rules_}).attack, 50);
    defender.change_stage(Stat::DEFENSE, 2);
    // With both stages at 2 the attacker is no longer ahead, so the critical hit drops its own
    // boost along with the defender's: 25 instead of 50.
    EXPECT_EQ(Gen2Damage::damage_stats(attacker, defender, 0, true, {rules_}),
              (Gen2Damage::Stats{25, 25}));
}

TEST_F(Damage, CriticalChances) {
    struct Case {
        const char* edition;
        int move;
        bool focus;
        int species, item, chance;
    };
    // "tarsel" works from the species' base speed of 100, not the stat at level 50: half is 50,
    // and move 2 reaches the cap of 255. Focus lowers the chance there, to 12 and 100, whereas in
    // "quenloe" it goes with a higher one.
    const Case cases[] = {
        {"quenloe", 1, false, OTTER, 0, 17}, {"quenloe", 2, true, OTTER, 0, 85},
        {"quenloe", 1, false, 113, 30, 64},  {"tarsel", 1, false, OTTER, 0, 50},
        {"tarsel", 1, true, OTTER, 0, 12},   {"tarsel", 2, false, OTTER, 0, 255},
        {"tarsel", 2, true, OTTER, 0, 100},
    };
    for (const Case& c : cases) {
        const TestGame game = TestGameBuilder(c.edition)
                                  .species(OTTER, {{"stats", Record{{"speed", 100}}}})
                                  .species(113)
                                  .build();
        BattleMon mon = *BattleMon::create(*game, rules_, c.species, 50);
        mon.item = c.item;
        mon.substatus = c.focus ? Gen2Substatus::FOCUS_ENERGY : 0;
        EXPECT_EQ(Gen2Damage::critical_chance(mon, c.move), c.chance)
            << c.edition << " " << c.move << " " << c.focus;
    }
}

TEST(DamageTables, PowersByRulesOfTheirOwn) {
    using namespace Gen2Damage;
    EXPECT_EQ(magnitude_for(0).magnitude, 4);
    EXPECT_EQ(magnitude_for(14).power, 30);
    EXPECT_EQ(magnitude_for(255).power, 150);
    EXPECT_EQ(present_power(204), 120);
    EXPECT_EQ(present_power(205), -1);
    // Happiness counts as 255 * 10 / 25 = 102; the flag turns the scale round, so 0 gives the same
    // power.
    EXPECT_EQ(happiness_power(255, false), 102);
    EXPECT_EQ(happiness_power(0, true), 102);
    // The power follows HP * 48 / maximum, rounded down: 10 of 100 gives 4, a full bar 48, and 1
    // of 300 gives 0, the strongest step.
    EXPECT_EQ(flail_reversal_power(10, 100), 150);
    EXPECT_EQ(flail_reversal_power(100, 100), 20);
    EXPECT_EQ(flail_reversal_power(1, 300), 200);
    EXPECT_EQ(hidden_power(0xFFFF), (HiddenPower{27, 70}));
    EXPECT_EQ(hidden_power(0), (HiddenPower{1, 31}));
    // The low two bits of the first two hex digits form 4 * a + b, counted from type 1, and type 6
    // is skipped: 0x1000 gives 5, but 0x1100 gives 7.
    EXPECT_EQ(hidden_power(0x1000), (HiddenPower{5, 31}));
    EXPECT_EQ(hidden_power(0x1100), (HiddenPower{7, 31}));
    EXPECT_EQ(apply_variation(255, 217), 217);
    // 1 * 217 / 255 would round down to 0, but damage of 1 stays 1.
    EXPECT_EQ(apply_variation(1, 217), 1);
}

TEST(Accuracy, StagesMoveTheChance) {
    struct Case {
        Gen2Accuracy::Aim aim;
        int chance;
    };
    // One evasion stage costs a quarter, or a third when staged like stats. Results stay within 1
    // and 255. Foresight drops both stages when evasion is ahead, as with 1 against 2, but at 1
    // against 0 the accuracy boost remains and gives 133.
    const Case cases[] = {
        {{.accuracy = 100, .evasion_stage = 1}, 75},
        {{.accuracy = 100, .evasion_stage = 1, .staged_like_stats = true}, 66},
        {{.accuracy = 1, .accuracy_stage = -6}, 1},
        {{.accuracy = 200, .accuracy_stage = 6}, 255},
        {{.accuracy = 100, .accuracy_stage = 1, .evasion_stage = 2, .foresight = true}, 100},
        {{.accuracy = 100, .accuracy_stage = 1, .evasion_stage = 0, .foresight = true}, 133},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Gen2Accuracy::chance(c.aim), c.chance);
    }
}

} // namespace
} // namespace tavrel
