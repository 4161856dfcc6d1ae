/*
 * Exercises what can befall the player in the field: wild encounters, fishing, the clock, the bug
 * contest, phone calls and mom's purchases. Every test builds its own SmallWorld; sections and
 * manifests go into the cartridge before a map is opened, then the player or the saved values are
 * changed and the rules are asked again. The lines of a test share that one world, so later
 * expectations rest on earlier calls. ScriptedRandom supplies fixed rolls, and its draw count
 * shows whether a refusal came before the dice.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

/// Grass tables for a map, by their names.
Record wild(std::initializer_list<std::pair<const char*, int>> tables, const char* map = "1:1") {
    Record encounters;
    for (const auto& [name, species] : tables) {
        // All seven slots are alike, so whichever one a roll picks gives this species at level 9.
        const List slots(7, Record{{"species", species}, {"level", 9}});
        // Water tables hold one flat list of slots, the others three lists of seven. The suffix of
        // the name decides, so "swarm_grass" gets three.
        const bool water = std::string_view(name).ends_with("water");
        encounters[name] =
            Record{{map, Record{{"map", map},
                                {"rate", 255},
                                {"rates", List{255, 255, 255}},
                                {"slots", water ? slots : List{slots, slots, slots}}}}};
    }
    return encounters;
}

TEST(Encounters, SpareTheFirstStepsOnAMap) {
    SmallWorld country;
    country.cartridge().section(RomCache::WORLD_ENCOUNTERS, wild({{"grass", 16}}));
    country.map(HERE, {"w.i~", "...."}).open(HERE, {0, 0});
    ScriptedRandom random({0});
    // Every call counts as a step: the first four return nothing and draw nothing, and the fifth
    // is the first to roll.
    for (int step = 1; step < 5; ++step) {
        EXPECT_FALSE(encounter_request(*country, random)) << step;
    }
    EXPECT_EQ(random.draws(), 0);
    const auto met = encounter_request(*country, random);
    ASSERT_TRUE(met);
    EXPECT_EQ(met->species, 16);
    EXPECT_EQ(met->map, HERE);

    // Bare floor refuses an ordinary request, while a forced one skips the test of the ground and
    // still finds the map's table.
    country->player.cell = {1, 0};
    EXPECT_FALSE(encounter_request(*country, random)) << "no grass there";
    EXPECT_TRUE(encounter_request(*country, random, {.forced = true}));
}

TEST(Encounters, DependOnTheGround) {
    for (const int environment : {2, 4}) {
        SCOPED_TRACE(environment);
        SmallWorld country;
        country.map(HERE, {"w.i~", "...."}, {{"environment", environment}}).open(HERE, {0, 0});
        // In environment 4 the bare floor at {1, 0} counts as encounter ground, in environment 2
        // it does not. Grass and water count in both, ice in neither.
        const bool cave = environment == 4;
        EXPECT_TRUE(can_encounter_wild_mon_at(*country, {0, 0}));
        EXPECT_EQ(can_encounter_wild_mon_at(*country, {1, 0}), cave);
        EXPECT_FALSE(can_encounter_wild_mon_at(*country, {2, 0})) << "never on ice";
        EXPECT_TRUE(can_encounter_wild_mon_at(*country, {3, 0}));
        country->state->set(&WorldValues::wild_encounters_off, true);
        EXPECT_FALSE(can_encounter_wild_mon_at(*country, {0, 0}));
    }
}

TEST(Encounters, NeverComeOnTheFirstGenerationsLastColumnAndRow) {
    constexpr MapId CAVE{0, 60};
    SmallWorld country("tarsel");
    country.cartridge().section(RomCache::WORLD_ENCOUNTERS, wild({{"grass", 16}}, "0:60"));
    country.map(CAVE, {"....", "....", "....", "...."}).open(CAVE, {0, 0});
    // The repel serves as a probe: a request on ground where something may appear uses up one step
    // of it. The first cell takes it from 100 to 99, and the last column and the last row must
    // leave it there, so {2, 2} has to come first.
    country->state->set(&WorldValues::repel_steps, 100);
    ScriptedRandom random({0});
    for (const Cell cell : {Cell{2, 2}, Cell{3, 2}, Cell{2, 3}}) {
        country->player.cell = cell;
        EXPECT_EQ(can_encounter_wild_mon_at(*country, cell), cell == (Cell{2, 2}));
        encounter_request(*country, random);
        EXPECT_EQ(country->state->values().repel_steps, 99) << "only where somebody may come";
    }
}

TEST(Encounters, GiveWayToSwarmsAndMods) {
    // One object serves both mod interfaces. It hands back whatever answer holds and keeps only
    // the reason of a refusal, so the test can steer the substitution and see why it was turned
    // down.
    struct Mod : ModHooks, OverworldMods {
        bool has_wild_substitutes() const override { return true; }
        Record substitute_wild(const Record&) override { return answer; }
        void refuse(const std::string&, const std::string& reason, const std::string&) override {
            refused = reason;
        }
        Record answer;
        std::string refused;
    } mod;
    SmallWorld country;
    country.cartridge().section(RomCache::WORLD_ENCOUNTERS,
                                wild({{"grass", 16}, {"swarm_grass", 206}}));
    country.map(HERE, {"w.i~", "...."}).open(HERE, {0, 0}, {}, WorldParts{.mods = &mod});
    ScriptedRandom random({0});
    const auto meet = [&](int lead) {
        return encounter_request(*country, random, {.forced = true, .lead_level = lead});
    };
    // The comma makes the lambda return true after the assignment. Naming this map as a swarm map
    // puts swarm_grass, species 206, in place of grass, species 16. The mod's answer is still
    // empty, which leaves the table's pick as it is.
    country->state->change([](WorldValues& v) { return v.swarm_maps[0] = HERE, true; });
    EXPECT_EQ(meet(-1)->species, 206);
    EXPECT_EQ(meet(-1)->source, EncounterSource::SWARM);
    EXPECT_EQ(active_encounter_tables(*country)[0].slots[0].species, 206);

    // A level of 101 is refused, and the encounter falls back to the swarm's creature instead of
    // failing. With level 5 the same answer is taken.
    mod.answer = {{"id", "m"}, {"species", 25}, {"level", 101}};
    EXPECT_EQ(meet(-1)->species, 206);
    EXPECT_EQ(mod.refused, "invalid_wild_level");
    mod.answer["level"] = 5;
    EXPECT_EQ(meet(-1)->species, 25);
    // The repel is applied after the substitution, as it is the mod's level 5 that falls below the
    // lead's 9, and a forced request does not get past it.
    country->state->set(&WorldValues::repel_steps, 10);
    EXPECT_FALSE(meet(9)) << "the repel keeps the mod's creature away";
}

TEST(Encounters, AreSeenWhereThePlayerCanWalk) {
    SmallWorld country;
    // The wall in column 2 cuts off the grass in column 3, so those four cells must be missing
    // from the result although they are on the map.
    country.map(HERE, {"w.#w", "w.#w", "wv#w", "ww#w"}).open(HERE, {1, 0});
    const auto cells = visible_encounter_cells(*country).grass;
    EXPECT_EQ(cells, (std::vector<Cell>{{0, 0}, {0, 1}, {0, 2}, {0, 3}, {1, 3}}));
    // The revision tells whether the reachable cells have to be worked out anew. Stepping to the
    // neighbouring cell, from which the way back is open, keeps it; the move down to {0, 3} raises
    // it.
    const int revision = encounter_reach_revision(*country);
    country->player.cell = {0, 0};
    EXPECT_EQ(encounter_reach_revision(*country), revision) << "a step there and back";
    country->player.cell = {0, 3};
    EXPECT_GT(encounter_reach_revision(*country), revision);
}

TEST(FieldFishing, TestsRodThenWater) {
    SmallWorld country;
    country.map(HERE, {".~", ".."}, {{"fish_group", 1}}).open(HERE, {0, 0});
    constexpr auto ROD = EncounterMethod::OLD_ROD;
    const auto refusal = [&] { return fishing_check(*country, ROD).reason; };
    EXPECT_EQ(refusal(), "rod_not_owned");
    // Item 58 is the one that counts as this rod. Owning it moves the refusal on to the next
    // condition, the water ahead.
    country->state->change([](WorldValues& values) { return values.items.set(58, 1); });
    EXPECT_EQ(available_fishing_rods(*country), (std::vector{ROD}));
    EXPECT_EQ(refusal(), "not_facing_water");
    country->player.facing = FACING_RIGHT;
    EXPECT_EQ(refusal(), "no_fishing_group") << "the cartridge has none";
    // The fishing group is still missing here, so this reason also shows that surfing is tested
    // before the group.
    country->player.mode = MovementMode::SURF;
    EXPECT_EQ(refusal(), "cannot_fish_while_surfing");
}

TEST(WorldClock, PassesDaysForward) {
    SmallWorld country;
    country.map(HERE, {"..", ".."}).open(HERE, {0, 0});
    // Weekdays run from 0 to 6, so going from 6 to 0 is one day on. The -1 in the last field ends
    // up as 0 and does not keep the old 139.
    country->time = {6, 23, 59, 139};
    set_world_clock(*country, {0, 0, 0, -1});
    EXPECT_EQ(country->time, (WorldTime{0, 0, 0, 0}));
    EXPECT_EQ(take_vellrus_days(*country), 1);
    set_world_clock(*country, {0, 5, 0, -1});
    // Only the hour has moved since, so 0 also proves that the first call took the counted day
    // away.
    EXPECT_EQ(take_vellrus_days(*country), 0);
    set_world_clock(*country, {6, 5, 0, -1});
    EXPECT_EQ(take_vellrus_days(*country), 6) << "a weekday back is six days on";
}

TEST(BugContestInThePark, EndsWithItsTimeOrItsBalls) {
    SmallWorld country;
    country.map(HERE, {"..", ".."}).open(HERE, {0, 0});
    country->time = {2, 10, 0, 0};
    country->second = 30;
    start_bug_contest(*country);
    EXPECT_EQ(country->state->values().park_balls, 20);
    EXPECT_EQ(bug_contest_minutes_remaining(*country), 0) << "it has not begun";
    // Starting the contest hands out the balls and notes the time, but minutes are counted only
    // while this flag is set.
    country->state->set_engine_flag(ENGINE_BUG_CONTEST_TIMER);
    EXPECT_EQ(bug_contest_minutes_remaining(*country), 20);
    // From 10:00:30 to 10:01:31 is 61 seconds, which leaves 18 minutes and 59 seconds; the rest is
    // cut off, not rounded up.
    country->time.minute = 1;
    country->second = 31;
    EXPECT_EQ(bug_contest_minutes_remaining(*country), 18);
}

TEST(PhoneCalls, UseUpTheWaitEvenIfNobodyCalls) {
    SmallWorld country;
    country.map(HERE, {".D", ".."}).open(HERE, {1, 0});
    ScriptedRandom random({0x80, 0});
    country->state->set(&WorldValues::phone_receive_minutes, 0);
    EXPECT_FALSE(try_receive_phone_call(*country, &random).attempted) << "not in a door";
    EXPECT_EQ(random.draws(), 0);
    country->player.cell = {0, 0};
    // Out of the doorway the attempt reaches the dice. It fails on them, yet the wait is set to 10
    // minutes again, so a failed roll cannot be repeated at once.
    const PhoneAttempt attempt = try_receive_phone_call(*country, &random);
    EXPECT_TRUE(attempt.attempted);
    EXPECT_EQ(attempt.reason, "incoming_roll_failed");
    EXPECT_EQ(random.draws(), 2);
    EXPECT_EQ(country->state->values().phone_receive_minutes, 10);
    EXPECT_FALSE(phone_ring_active(*country));
}

TEST(PhoneCalls, StopTheCountOfStepsWhileTheStoryWaits) {
    SmallWorld country;
    const Record script{{"bank", 9}, {"address", 0x4000}};
    country.cartridge().section(
        RomCache::WORLD_PHONE,
        Record{{"contacts", List{Record{{"caller_script", script}}}},
               {"special_calls",
                List{Record{{"condition_kind", "outside"}, {"contact", 0}, {"script", script}}}}});
    country.map(HERE, {"..", ".."}).open(HERE, {0, 0});
    EXPECT_TRUE(count_step(*country));
    // A pending special call makes count_step return false, where the same call returned true just
    // before.
    country->state->set(&WorldValues::pending_special_phone_call, 1);
    EXPECT_FALSE(count_step(*country));
    EXPECT_TRUE(try_special_phone_call(*country).ok);
    ASSERT_TRUE(phone_ring_active(*country));
    EXPECT_EQ(country->phone.ring->total_frames(), 150);
    EXPECT_TRUE(try_special_phone_call(*country).ok) << "it rings already";
}

TEST(MomsSavings, AreSpentInOrderThenByChance) {
    SmallWorld country;
    // For a thing of kind DOLL the item number is an index into the decorations, so item 0 leads
    // to the flag OWN_DOLL.
    constexpr int DOLL = 2, OWN_DOLL = 700;
    const auto thing = [](int trigger, int item, int kind = 1) {
        return Record{{"trigger", trigger}, {"cost", 900}, {"kind", kind}, {"item", item}};
    };
    country.cartridge()
        .manifest("mom_phone", Record{{"items_2", List{thing(900, 1), thing(9000, 0, DOLL)}},
                                      {"items_1", List{thing(0, 5)}}})
        .manifest("decorations", Record{{"attributes", List{Record{{"flag", OWN_DOLL}}}}});
    country.map(HERE, {"..", ".."}).open(HERE, {0, 0});
    // The money is set, not added: each call states mom's whole balance before she shops.
    const auto save = [&](int money) {
        country->state->change([&](WorldValues& v) { return v.money.set(1, money); });
        return let_mom_buy(*country, 7);
    };
    EXPECT_EQ(save(900).item, 1);
    EXPECT_EQ(country->state->money(1), 0);
    EXPECT_EQ(country->state->pc_item_quantity(1), 1);
    // 3000 buys nothing, but the call moves the boundary up to 4600. Meeting that exactly buys
    // from items_1, without using up the doll that is next in items_2.
    EXPECT_EQ(save(3000).reason, "mom_balance_not_on_a_boundary");
    EXPECT_EQ(country->state->values().mom_item_trigger_balance, 4600);
    EXPECT_EQ(save(4600).item, 5);
    EXPECT_EQ(country->state->values().mom_item_set, 1);
    EXPECT_TRUE(save(9000));
    EXPECT_TRUE(country->state->is_event_flag_active(OWN_DOLL)) << "it stands in the PC's list";
}

} // namespace
} // namespace tavrel
