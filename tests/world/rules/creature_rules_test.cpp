/*
 * Exercises the rules that change creatures between battles, along with the rate at which a wild
 * one is caught. The catch tests build small games of their own and compare exact numbers. The
 * fixture tests alter the save's party in place and often go on from what the previous call left,
 * so their statements depend on their order. Where chance matters, a scripted random hands out the
 * rolls in the order in which the rule asks for them.
 */
#include "game/world/rules/creatures/catch_rules.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/engine_flags.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

using CreatureRules = HostFixture;

TEST(CatchRate, WorksInTheCartridgesBytes) {
    const TestGame game =
        TestGameBuilder("quenloe").species(1, {{"catch_rate", 45}}).item(5).item(159).build();
    struct Case {
        int max_hp, hp, status, ball, expected;
    };
    // The numbers follow rate * (3 * max - 2 * hp) / (3 * max): 20 of 20 gives 45 * 20 / 60 = 15,
    // and 1 of 100 gives 44. Status 3 adds 10. The last case gets the bare 45, so with ball 159
    // neither the lost health nor the status counts.
    for (const Case& c : {Case{20, 20, 0, 5, 15}, Case{100, 100, 0, 5, 15}, Case{100, 1, 0, 5, 44},
                          Case{20, 20, 3, 5, 25}, Case{100, 1, 3, 159, 45}}) {
        BattleMon wild = *BattleMon::create(*game, Gen2Rules(), 1, 10);
        wild.stats[Stat::HP] = c.max_hp;
        wild.hp = c.hp;
        wild.status = c.status;
        EXPECT_EQ(CatchRules::final_catch_rate(wild, {.ball = c.ball}), c.expected)
            << c.max_hp << " " << c.hp << " " << c.ball;
    }
}

TEST(CatchRate, ALoveBallLovesThoseOfTheSameGender) {
    constexpr int LOVE_BALL = 166, MALE = 0xFFFF, FEMALE = 0;
    const TestGame game = TestGameBuilder("quenloe")
                              .species(1, {{"catch_rate", 24}, {"gender_ratio", 127}})
                              .item(LOVE_BALL)
                              .build();
    BattleMon wild = *BattleMon::create(*game, Gen2Rules(), 1, 10), friendly = wild;
    wild.dvs = MALE;
    // Only the thrower's gender changes between the calls. At full health a third of the rate is
    // left: 24 / 3 = 8 for opposite genders, and 24 * 8 / 3 = 64 for equal ones.
    const auto rate = [&](int dvs) {
        friendly.dvs = dvs;
        return CatchRules::final_catch_rate(wild, {.ball = LOVE_BALL, .thrower = &friendly});
    };
    EXPECT_EQ(rate(FEMALE), 8);
    EXPECT_EQ(rate(MALE), 64);
}

TEST(CatchRate, EveryBallLikesSomebodyElse) {
    constexpr int ULTRA = 2, GREAT = 4, HEAVY = 157, LURE = 160, FAST = 161, MOON = 165;
    constexpr int PLAIN = 1, FAST_ONE = 81, BY_MOON = 30, ODD_ONE = 64;
    struct Case {
        const char* what;
        int ball, species, weight, expected; ///< a third, for the wild one is in best health
        int type = BattleType::NORMAL;
    };
    // The numerator is the rate after the ball has changed 45: doubled to 90, half added to make
    // 67, tripled to 135 or times four to 180. The heavy ball adds or subtracts instead, from -20
    // for weight 2000 to +40 for 9100. Integer division drops the rest, so 67 / 3 is 22.
    const Case cases[] = {
        {"twice as good", ULTRA, PLAIN, 0, 90 / 3},
        {"half as good again", GREAT, PLAIN, 0, 67 / 3},
        {"on the hook", LURE, PLAIN, 0, 135 / 3, BattleType::FISH},
        {"in the grass", LURE, PLAIN, 0, 45 / 3},
        {"runs away", FAST, FAST_ONE, 0, 180 / 3},
        {"stays", FAST, PLAIN, 0, 45 / 3},
        {"the second of its evolutions has an odd method", MOON, BY_MOON, 0, 180 / 3},
        {"one evolution", MOON, PLAIN, 0, 45 / 3},
        {"a feather", HEAVY, PLAIN, 2000, 25 / 3},
        {"a dog", HEAVY, PLAIN, 2500, 45 / 3},
        {"a calf", HEAVY, PLAIN, 5000, 65 / 3},
        {"a cow", HEAVY, PLAIN, 7000, 75 / 3},
        {"a rock", HEAVY, PLAIN, 9100, 85 / 3},
        {"whose weight is misread", HEAVY, ODD_ONE, 9100, 65 / 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        List evolutions{Record{{"method", 2}, {"parameter", 8}, {"target", 5}}};
        if (c.species == BY_MOON) {
            // Only species 30 gets this second entry. The first one is shared by all the cases,
            // and with it alone the moon ball leaves the rate at 45.
            evolutions.push_back(Record{{"method", 10}, {"parameter", 1}, {"target", 6}});
        }
        const TestGame game = TestGameBuilder("quenloe")
                                  .species(c.species, {{"catch_rate", 45},
                                                       {"evolutions", evolutions},
                                                       {"dex", Record{{"weight", c.weight}}}})
                                  .build();
        BattleMon wild = *BattleMon::create(*game, Gen2Rules(), c.species, 10);
        wild.stats[Stat::HP] = wild.hp = 20;
        EXPECT_EQ(CatchRules::final_catch_rate(wild, {.ball = c.ball, .battle_type = c.type}),
                  c.expected);
    }
}

TEST_F(CreatureRules, EggsHatchWhenTheirStepsAreOver) {
    save.party[0].is_egg = save.party[1].is_egg = true;
    save.party[0].happiness = save.party[1].happiness = 2;
    // For an egg, happiness is the count still to go. Both fall from 2 to 1, then the first
    // reaches 0 and its index is returned before the second is counted again, so the third step is
    // not used.
    EXPECT_EQ(apply_egg_steps(save, 3), 0);
    EXPECT_EQ(save.party[1].happiness, 1); // the other waits until this one has hatched

    const auto hatched = hatch_egg(*game, state, save, 0, host.caught_here(1));
    ASSERT_TRUE(hatched);
    EXPECT_EQ(save.party[0].happiness, 120);
    EXPECT_EQ(save.party[0].nickname, "OTTER");
    EXPECT_TRUE(state.has_caught_species(OTTER));
    EXPECT_FALSE(hatch_egg(*game, state, save, 1, host.caught_here(1)));
}

TEST_F(CreatureRules, PoisonTakesTheLastOneDown) {
    // With the first already down, the second is the last one standing. Its 2 hp last for one
    // poison step; the next takes it to 0, which also clears its status.
    save.party[0].hp = 0;
    save.party[1].status = Gen2Status::POISON;
    save.party[1].hp = 2;
    EXPECT_FALSE(apply_poison_step(*game, save).whiteout);
    const PoisonPass pass = apply_poison_step(*game, save);
    EXPECT_EQ(pass.fainted, std::vector{1});
    EXPECT_TRUE(pass.whiteout);
    EXPECT_EQ(save.party[1].status, 0);
}

TEST_F(CreatureRules, TheVirusSpreadsToANeighbourAndFades) {
    save.party.push_back(mon(OTTER, 3));
    // The high half of the byte is the strain, the low half the days left. Going forwards from the
    // first carrier, the spread passes the second, who is infected already, and reaches the third
    // with the nearer strain: 3 from 0x33, not 2 from 0x23.
    save.party[0].vellrus = 0x23;
    save.party[1].vellrus = 0x33;
    random = ScriptedRandom{0, 200}; // it spreads, forwards
    const AfterBattle after = give_vellrus_and_convert_berries(*game, state, save, random);
    EXPECT_EQ(after.vellrus_index, 2);
    EXPECT_EQ(save.party[2].vellrus >> 4, 3);

    // Two days take 0x23 to 0x21. Nine are more than anybody has left, so the tick after that
    // finds nothing to change and returns false.
    EXPECT_TRUE(apply_vellrus_tick(save, 2));
    EXPECT_EQ(save.party[0].vellrus, 0x21);
    EXPECT_TRUE(apply_vellrus_tick(save, 9));
    EXPECT_FALSE(apply_vellrus_tick(save, 1));

    save.party.clear(); // nobody to catch it: the search ends all the same
    EXPECT_EQ(give_vellrus_and_convert_berries(*game, state, save, random).vellrus_index, -1);
}

TEST_F(CreatureRules, TheVirusComesOutOfNowhereBeyondTheCity) {
    constexpr int NO_JUICE = 99, NOBODY = 7, NO_STRAIN = 0;
    // The pass without the flag must come first, since the other one leaves an infection in the
    // same save.
    for (const bool reached : {false, true}) {
        state.set_engine_flag(engine_flag(ENGINE_REACHED_MERCADON, game->is_quenloe_profile()),
                              reached);
        // The party has two members, so the roll of 7 is thrown away and the 1 after it picks the
        // second. A strain roll of 0 is drawn again as well, and 0x35 yields 0x63: strain 6 for 3
        // days.
        random = ScriptedRandom{NO_JUICE, 0, 2, NOBODY, 1, NO_STRAIN, 0x35};
        const AfterBattle after = give_vellrus_and_convert_berries(*game, state, save, random);
        EXPECT_EQ(after.vellrus_index, reached ? 1 : -1);
        EXPECT_EQ(save.party[1].vellrus, reached ? 0x63 : 0) << "a strain, and its days";
    }
}

TEST_F(CreatureRules, ABerryInAShellBecomesJuice) {
    constexpr int SHELL = 213, BERRIES = 173, JUICE = 139, RARELY = 15, MOSTLY = 16, NO_VIRUS = 99;
    state.set_engine_flag(engine_flag(ENGINE_REACHED_MERCADON, game->is_quenloe_profile()));
    save.party[1].species = SHELL;
    save.party[0].item = save.party[1].item = BERRIES;
    // A roll of 15 converts and 16 does not. The failing roll goes first because the juice would
    // stay in the save for the next pass.
    for (const int rolled : {MOSTLY, RARELY}) {
        random = ScriptedRandom{rolled, NO_VIRUS, NO_VIRUS};
        give_vellrus_and_convert_berries(*game, state, save, random);
        EXPECT_EQ(save.party[0].item, BERRIES);
        EXPECT_EQ(save.party[1].item, rolled == RARELY ? JUICE : BERRIES);
    }
}

TEST_F(CreatureRules, TheDayCareTakesNobodyWhoIsNeeded) {
    EXPECT_EQ(Gen2WorldDayCare::deposit_refusal(*game, save, 0), "");
    // The conditions pile up, so each new answer also shows which check comes first: a lone member
    // outranks an egg, and an egg outranks the last healthy one.
    save.party[1].hp = 0;
    EXPECT_EQ(Gen2WorldDayCare::deposit_refusal(*game, save, 0), "last_healthy_mon");
    save.party[0].is_egg = true;
    EXPECT_EQ(Gen2WorldDayCare::deposit_refusal(*game, save, 0), "cant_accept_egg");
    save.party.resize(1);
    EXPECT_EQ(Gen2WorldDayCare::deposit_refusal(*game, save, 0), "only_one_mon");
}

TEST_F(CreatureRules, AGuestGrowsWithEveryStepAndComesBackSound) {
    ASSERT_TRUE(Gen2WorldDayCare::deposit(state, save, WorldValues::SLOT_LADY, 0));
    EXPECT_EQ(save.party.size(), 1u);
    for (int i = 0; i < 300; ++i) {
        Gen2WorldDayCare::step(state, *game, random);
    }
    const auto back = Gen2WorldDayCare::retrieve(state, save, *game, WorldValues::SLOT_LADY);
    ASSERT_TRUE(back);
    EXPECT_GT(back->level, back->previous_level);
    EXPECT_EQ(Gen2WorldDayCare::price_to_retrieve(back->level - back->previous_level),
              100 + 100 * (back->level - back->previous_level));
    EXPECT_EQ(verdict(), "");
    EXPECT_FALSE(Gen2WorldDayCare::retrieve(state, save, *game, WorldValues::SLOT_LADY));
}

TEST(DayCare, TwoWhoGetAlongHaveAnEgg) {
    const TestGame game = TestGameBuilder("quenloe")
                              .species(1, {{"name", "OTTER"},
                                           {"egg_groups", List{1, 1}},
                                           {"gender_ratio", 127},
                                           {"hatch_cycles", 20}})
                              .build();
    Gen2SaveMon man, lady;
    man.species = lady.species = 1;
    man.dvs = 0xF234; // male
    lady.dvs = 0x0678;
    man.ot_id = 1;
    using namespace Gen2WorldDayCare;
    EXPECT_EQ(compatibility(*game, man, lady), 254);
    EXPECT_EQ(compatibility(*game, man, man), 0);
    // A shared trainer number lowers the match from 254 to 177.
    lady.ot_id = 1;
    EXPECT_EQ(compatibility(*game, man, lady), 177);
    lady.dvs = 0x0234;
    EXPECT_EQ(compatibility(*game, man, lady), 255);
    lady.dvs = 0x0678;

    Gen2WorldState state;
    set_day_care_mon(state, WorldValues::SLOT_MAN, man);
    set_day_care_mon(state, WorldValues::SLOT_LADY, lady);
    // The 150 comes back as the number of steps until the egg. The bytes 0x01 and 0x11 form its
    // own values 0x0111, into which the father's defence 2 and low special bits 4 are put: 0x0214.
    ScriptedRandom random{10, 150, 0x01, 0x11, 0};
    Gen2SaveData player;
    player.player_name = "MIRA";
    ASSERT_TRUE(init_breeding(state, *game, player, random));
    // Counting starts at 1 because the step that brings the egg leaves the loop before the
    // increment. The limit of 1000 ends the test if no egg ever comes.
    int steps = 1;
    while (!Gen2WorldDayCare::step(state, *game, random) && steps < 1000) {
        ++steps;
    }
    EXPECT_EQ(steps, 150);
    EXPECT_FALSE(init_breeding(state, *game, player, random)) << "it stays that egg";
    ASSERT_EQ(give_egg(state, player), 0);
    EXPECT_TRUE(player.party[0].is_egg);
    EXPECT_EQ(player.party[0].dvs, 0x0214); // the father's defence and low special bits
}

} // namespace
} // namespace tavrel
