/*
 * Pins down who is met in grass, on water, on a rod and in trees, and how the bug contest is timed
 * and judged. Most tests build a small game, feed a list of rolls to a scripted random and compare
 * the result. Several also compare the number of draws, because a rule that asks once too often
 * would shift the meaning of the rolls after it. Tables of cases carry the borders, with one roll
 * on either side.
 */
#include <gtest/gtest.h>

#include "game/battle/rules/battle_type.h"
#include "game/core/random.h"
#include "game/data/world/encounter_data.h"
#include "game/world/rules/encounters/bug_contest_rules.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/rules/encounters/tree_encounters.h"
#include "game/world/rules/encounters/wild_encounters.h"
#include "test_game/test_game.h"
#include "test_game/test_maps.h"

namespace tavrel {
namespace {

using namespace Gen2WorldEncounter;

std::vector<WildMon> slots(std::initializer_list<int> species) {
    std::vector<WildMon> slots;
    for (const int number : species) {
        // The last digit sets the level, so species 17 comes at level 17 but species 21 at level
        // 11.
        slots.push_back({10 + number % 10, number});
    }
    return slots;
}

WildTable grass(int rate) {
    const auto by_day = slots({11, 12, 13, 14, 15, 16, 17}),
               by_night = slots({21, 22, 23, 24, 25, 26, 27});
    // Morning and day share one list and night has the other, so the species alone tells which
    // time was used.
    return {{}, "", {rate, rate, rate}, {by_day, by_day, by_night}};
}

TEST(WildEncounters, DrawInTheCartridgesOrder) {
    const TestGame game = TestGameBuilder("quenloe").build();
    const Roamer roamer{.species = 243, .level = 40, .map = {1, 2}, .hp = 55, .dvs = 7};
    const Roamer of_a_mod{.species = 300, .level = 40, .map = {1, 2}};
    // The roamer roll counts from 1: 1 finds the empty first entry, 2 the roamer on this map, and
    // 3 the one whose species this game lacks. After a miss the search goes on to the ordinary
    // slots.
    const std::vector<Roamer> roamers{{}, roamer, of_a_mod};
    struct Case {
        const char* what;
        EncounterMethod method;
        std::initializer_list<std::int64_t> rolls;
        Repel repel;
        int species, level;
        int draws;
    };
    constexpr auto GRASS = EncounterMethod::GRASS, SURF = EncounterMethod::SURF;
    // In grass the rolls are spent on the rate, the roamer and the slot. In the second case 24 is
    // under the rate of 25, 100 brings no roamer, 200 and 100 are too high for a slot, and 99
    // takes the last one. On water the third roll raises the level instead, here from 11 to 15.
    const Case cases[] = {
        {"a roll at the rate meets nobody", GRASS, {25}, {}, 0, 0, 1},
        {"a high slot roll is drawn again", GRASS, {24, 100, 200, 100, 99}, {}, 17, 17, 5},
        {"a roamer on this map goes first", GRASS, {0, 2}, {}, 243, 40, 2},
        {"one in another slot does not", GRASS, {0, 1, 0}, {}, 11, 11, 3},
        {"nor does one whose mod is off", GRASS, {0, 3, 0}, {}, 11, 11, 3},
        {"a repelled roamer leaves nobody", GRASS, {0, 2}, {9, 41}, 0, 0, 2},
        {"the repel lets equals through", GRASS, {0, 0, 0}, {9, 11}, 11, 11, 3},
        {"but nobody weaker", GRASS, {0, 0, 0}, {9, 12}, 0, 0, 3},
        {"on water the level rises", SURF, {24, 0, 242}, {}, 31, 15, 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptedRandom random(c.rolls);
        Conditions conditions;
        conditions.map = {1, 2};
        conditions.roamers = roamers;
        conditions.repel = c.repel;
        const WildTable water{{}, "", {25}, {slots({31, 32, 33})}};
        const auto met =
            resolve(*game, c.method == SURF ? water : grass(25), c.method, conditions, random);
        EXPECT_EQ(met ? met->species : 0, c.species);
        EXPECT_EQ(met ? met->level : 0, c.level);
        EXPECT_EQ(random.draws(), c.draws);
        if (c.species == 243) {
            EXPECT_EQ(met->hp, 55);
            EXPECT_EQ(met->battle_type, BattleType::ROAMING);
        }
    }
}

TEST(WildEncounters, HeedMusicTagAndForce) {
    // Doubling stays within a byte: 150 * 2 = 300 leaves 44, and 128 * 2 = 256 leaves 0. Halving
    // 25 drops the rest and gives 12.
    EXPECT_EQ(apply_music_effect(150, 81), 44);
    EXPECT_EQ(apply_music_effect(128, 75), 0);
    EXPECT_EQ(apply_music_effect(25, 80), 12);

    const TestGame game = TestGameBuilder("quenloe").build();
    Conditions lured;
    // Force skips the rate roll, which is why the encounter reports -1 for it, but a rate of 0
    // still means that nobody lives here.
    lured.forced = true;
    lured.time_of_day = 3;
    ScriptedRandom random({0});
    EXPECT_FALSE(resolve(*game, grass(0), EncounterMethod::GRASS, lured, random)) << "empty map";
    const auto met = resolve(*game, grass(1), EncounterMethod::GRASS, lured, random);
    ASSERT_TRUE(met);
    EXPECT_EQ(met->species, 21) << "the dark is night";
    EXPECT_EQ(met->encounter_roll, -1);
}

TEST(WildEncounters, ShareTheSlotsOutWhole) {
    for (const auto& [id, whole] : {std::pair{"belvan", 100}, std::pair{"tarsel", 256}}) {
        const TestGame game = TestGameBuilder(id).build();
        int grass_total = 0, water_total = 0;
        // Runs past both ends of the table on purpose: slot numbers that do not exist must not
        // change the sum.
        for (int slot = -1; slot < 12; ++slot) {
            grass_total += slot_chance(*game, slot, EncounterMethod::GRASS);
            water_total += slot_chance(*game, slot, EncounterMethod::SURF);
        }
        EXPECT_EQ(grass_total, whole);
        EXPECT_EQ(water_total, whole);
    }
}

TEST(Fishing, BitesByGroupAndHour) {
    // The old rod has one slot without a fish of its own, which points to time group 0; the good
    // rod has none; the super rod's only slot ends at 9. A bite needs a roll below 128, so 127
    // bites and 128 does not, and a slot roll of 10 is past the super rod's end.
    const FishingGroup group{1, 128, {{{{255, {}, 0}}, {}, {{9, {9, 9}}}}}, {}};
    const auto fish = [](int species) { return Record{{"species", species}, {"level", 10}}; };
    const TestGame game =
        TestGameBuilder("quenloe")
            .section(
                RomCache::WORLD_ENCOUNTERS,
                Record{{"fishing", Record{{"time_groups",
                                           List{Record{{"day", fish(60)}, {"night", fish(61)}}}}}}})
            .build();
    const auto cast = [&](EncounterMethod rod, int time,
                          std::initializer_list<std::int64_t> rolls) {
        ScriptedRandom random(rolls);
        const auto bite = resolve_fishing(*game, group, rod, time, random);
        return bite ? bite->species : 0;
    };
    EXPECT_EQ(cast(EncounterMethod::OLD_ROD, 0, {127, 255}), 60);
    EXPECT_EQ(cast(EncounterMethod::OLD_ROD, 3, {127, 255}), 61);
    EXPECT_EQ(cast(EncounterMethod::OLD_ROD, 0, {128}), 0);
    EXPECT_EQ(cast(EncounterMethod::GOOD_ROD, 0, {0, 0}), 0);
    EXPECT_EQ(cast(EncounterMethod::SUPER_ROD, 0, {0, 10}), 0);
}

TEST(Fishing, FlipsCoinsInTheFirstGeneration) {
    const TestGame game = TestGameBuilder("tarsel").build();
    FishingGroup rod;
    rod.slots = {{.mon = {5, 118}}, {.mon = {5, 60}}};
    struct Case {
        std::initializer_list<std::int64_t> rolls;
        int species;
    };
    // An odd roll catches nothing. In an even one the two bits above the lowest pick the slot: 8
    // gives 0, 2 and 10 give 1, while 4 and 6 give 2 and 3, beyond the two slots, and are drawn
    // again.
    const Case cases[] = {{{8}, 118}, {{2}, 60}, {{4, 6, 10}, 60}, {{4, 1}, 0}};
    for (const Case& c : cases) {
        ScriptedRandom random(c.rolls);
        const auto bite = resolve_fishing(*game, rod, EncounterMethod::GOOD_ROD, 0, random);
        EXPECT_EQ(bite ? bite->species : 0, c.species);
        EXPECT_EQ(random.draws(), static_cast<int>(c.rolls.size()));
    }
    ScriptedRandom unused({1});
    EXPECT_EQ(resolve_fishing(*game, rod, EncounterMethod::OLD_ROD, 0, unused)->species, 118);
    EXPECT_EQ(unused.draws(), 0) << "the old rod always catches";

    // In the third edition who bites is drawn first, and then whether.
    rod.slots = {{.threshold = 99, .mon = {5, 118}}, {.threshold = 229, .mon = {5, 60}}};
    // A threshold belongs to its own slot, so 99 is still the first and 100 the second, and 255,
    // above the last threshold, stays with the last slot. The second roll decides the bite: 1
    // lands it, 2 does not.
    for (const Case& c :
         {Case{{99, 1}, 118}, Case{{100, 1}, 60}, Case{{255, 1}, 60}, Case{{99, 2}, 0}}) {
        ScriptedRandom random(c.rolls);
        const auto bite = resolve_fishing(*game, rod, EncounterMethod::SUPER_ROD, 0, random);
        EXPECT_EQ(bite ? bite->species : 0, c.species);
    }
}

TEST(Fishing, IsToldButtonByButton) {
    Gen2WorldFishing cast;
    using Step = Gen2WorldFishing::Step;
    EXPECT_EQ(cast.advance().step, Step::NOT_STARTED);
    ASSERT_TRUE(cast.begin(EncounterRequest{.species = 60}));
    EXPECT_FALSE(cast.begin({})) << "one line at a time";
    // The bite is told first and the encounter handed over by the next call, which also frees the
    // object for another cast.
    EXPECT_EQ(cast.advance().step, Step::BITE);
    EXPECT_EQ(cast.advance().encounter->species, 60);
    EXPECT_FALSE(cast.is_busy());
    cast.begin({}, true);
    EXPECT_EQ(cast.advance().step, Step::NO_FISH);
}

TEST(BugContest, KeepsTimeAndScores) {
    using namespace Gen2WorldBugContest;
    const ContestStart start{2, 10, 0, 30};
    EXPECT_EQ(minutes_remaining(start, start), 20);
    // 61 of the 1200 seconds are gone; the 1139 left make 18 whole minutes.
    EXPECT_EQ(minutes_remaining(start, {2, 10, 1, 31}), 18);
    EXPECT_EQ(seconds_remaining(start, {2, 10, 20, 30}), 0);
    EXPECT_EQ(seconds_remaining(start, {2, 10, 20, 31}), -1);
    EXPECT_EQ(seconds_remaining(ContestStart{6, 23, 50, 0}, {0, 0, 0, 0}), 600) << "over the week";
    EXPECT_EQ(seconds_remaining({}, start), -1);

    ContestMon mon;
    EXPECT_EQ(score(mon), 0);
    mon.species = 10;
    mon.max_hp = 20, mon.hp = 16, mon.attack = 1, mon.item = 5;
    // Maximum health counts four times (80), the 16 hp left give an eighth (2), and attack and a
    // held item add 1 each.
    EXPECT_EQ(score(mon), 80 + 2 + 1 + 1);
    mon.dvs = 0xFFFF;
    EXPECT_EQ(score(mon), 84 + 29);
    // 0xD lacks only the second lowest bit of 0xF, so that bit alone earns the 29 points.
    mon.dvs = 0xDDDD;
    EXPECT_EQ(score(mon), 84);
}

TEST(BugContest, LetsThePlayerWinTies) {
    using namespace Gen2WorldBugContest;
    List contestants;
    for (int i = 0; i < NUM_CONTESTANTS; ++i) {
        const Record showing{{"species", 10 + i}, {"score", 300}};
        contestants.push_back(Record{{"placings", List{showing, showing, showing}}});
    }
    const TestGame game =
        TestGameBuilder("quenloe")
            .section(RomCache::WORLD_ENCOUNTERS,
                     Record{{"bug_contest", Record{{"contestants", contestants}}}})
            .build();
    ScriptedRandom random({0});
    const Judgement judgement = judge(*game, 123, 300, {0, 1, 2, 3, 4, 5, 6}, random);
    EXPECT_EQ(judgement.player_place, 1);
    ASSERT_EQ(judgement.placings.size(), 3u);
    EXPECT_EQ(judgement.placings[1].id, 11) << "the last contestant";
    // One point less puts three contestants ahead, and 0 stands for no place at all.
    EXPECT_EQ(judge(*game, 123, 299, {0, 1, 2, 3, 4, 5, 6}, random).player_place, 0);

    // 25 rolls belong to one contestant: 25, 50, 75 and 249 give 1, 2, 3 and 9. 255 is out of
    // range and 24 names number 0 a second time, so both are passed over.
    ScriptedRandom draws({255, 0, 24, 25, 50, 75, 249});
    EXPECT_EQ(select_withdrawn(draws), (std::vector<int>{0, 1, 2, 3, 9}));
}

TEST(TreeEncounters, GiveEachPlayerTreesOfHisOwn) {
    using namespace Gen2WorldTreemon;
    // The same tree changes its score with the second number alone.
    EXPECT_EQ(score({0, 0}, 14), SCORE_RARE);
    EXPECT_EQ(score({0, 0}, 10), SCORE_GOOD);
    EXPECT_EQ(score({0, 0}, 15), SCORE_BAD);

    const TestGame game = TestGameBuilder("belvan").build();
    EXPECT_TRUE(starts_asleep(*game, 163, 1));
    EXPECT_FALSE(starts_asleep(*game, 163, 2));
    EXPECT_TRUE(starts_asleep(*game, 16, 2));
}

TEST(WildEncounters, NestsAreAlsoWhereAModPutSomebodyIntoTheWater) {
    constexpr int PLACE = 30, SWIMMER = 60;
    TestGameBuilder cartridge("quenloe");
    TestMap pond({1, 2}, {"~~~~", "~~~~"});
    pond.location = PLACE;
    add_map(cartridge, pond);
    // The water entry names a region but no slots, so the place has no nest until the patch adds
    // some.
    cartridge.section(RomCache::WORLD_ENCOUNTERS,
                      Record{{"water", Record{{"1:2", Record{{"region", "quessaly"}}}}}});
    const TestGame game = cartridge.build();
    EXPECT_TRUE(nests(*game, SWIMMER, "quessaly", {}).empty());
    ASSERT_TRUE(game.content().patch("encounter", "mod",
                                     Gen2ContentOverlay::encounter_number("surf", 1, 2),
                                     Record{{"slots", List{Record{{"species", SWIMMER}}}}}));
    EXPECT_EQ(nests(*game, SWIMMER, "quessaly", {}), std::vector{PLACE});
}

} // namespace
} // namespace tavrel
