/*
 * Puts a world state through batches of changes, flags, steps, timers and roaming, and counts how
 * often it signals a change. The fixture connects its counter before the test body runs, so a test
 * that needs an exact count after some set-up zeroes told first. Random numbers come from a script
 * in the order they are drawn, so one draw too many or too few shifts the results that follow.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/progress.h"
#include "game/world/state/roamers.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// A world that counts how often it told of changes.
struct Told : testing::Test {
    Gen2WorldState state;
    int told = 0;
    // Declared last because it needs the other two; members are destroyed in reverse order, so it
    // also goes before the state it listens to.
    Connection listener = state.changed.connect([this] { ++told; });
};

using WorldCommit = Told;
using WorldFlags = Told;
using WorldSteps = Told;
using Roamers = Told;

TEST_F(WorldCommit, RefusesEverythingOrNothing) {
    state.apply_changes({.items = {{9, 1}, {4, 2}}});
    const WorldValues before = state.values();
    ChangeSet crowded_memory, crowded_pc;
    for (int i = 1; i <= 65; ++i) {
        crowded_memory.script_memory.set(i, 1);
        crowded_pc.pc_items.set(i, 1);
    }
    struct Case {
        const char* reason;
        ChangeSet changes;
    };
    // The bag holds 9 and then 4, so the three item orders fail for a repeated item, a missing one
    // and one that is not held. The ball stage comes with a valid item change: if the fields were
    // applied one by one, item 5 would be left behind after the refusal. Sixty-five entries are
    // too many for the PC and for script memory.
    const Case cases[] = {
        {"invalid_event_flag", {.event_flags = {{-1, true}}}},
        {"invalid_item_quantity", {.items = {{5, -1}}}},
        {"invalid_item_quantity", {.items = {{0, 1}}}},
        {"pc_item_capacity", crowded_pc},
        {"script_memory_capacity", crowded_memory},
        {"invalid_script_memory", {.script_memory = {{1, 256}}}},
        {"invalid_fruit_trees", {.fruit_trees = {{31, true}}}},
        {"invalid_bc_ball_stage", {.items = {{5, 3}}, .bc_ball_stage = 6}},
        {"invalid_coins", {.coins = -1}},
        {"invalid_swarm_map", {.swarm = SwarmChange{}}},
        {"invalid_fishing_swarm_species", {.fishing_swarm_species = 212}},
        {"invalid_item_order", {.item_order = {{9, 9}}}},
        {"invalid_item_order", {.item_order = {{9}}}},
        {"invalid_item_order", {.item_order = {{9, 5}}}},
    };
    // The set-up has already signalled once.
    told = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.reason);
        const auto commit = state.apply_changes(c.changes);
        EXPECT_FALSE(commit.ok);
        EXPECT_EQ(commit.reason, c.reason);
        EXPECT_EQ(state.values(), before);
    }
    EXPECT_EQ(told, 0);
}

TEST_F(WorldCommit, TellsOnceAndOnlyOfChanges) {
    // None of an item that is not held is no change.
    EXPECT_FALSE(state.apply_changes({.items = {{5, 0}}}).changed);
    EXPECT_EQ(told, 0);
    EXPECT_TRUE(state.apply_changes({.items = {{9, 1}, {4, 2}}, .coins = 10000}).changed);
    EXPECT_EQ(told, 1);
    const ChangeSet other_order{.item_order = {{4, 9}}};
    EXPECT_TRUE(state.apply_changes(other_order).changed) << "the player sees the order";
    EXPECT_FALSE(state.apply_changes(other_order).changed);

    ChangeSet scene;
    scene.scenes.set({24, 7}, 0);
    EXPECT_TRUE(state.apply_changes(scene).changed) << "scene 0 is not the same as no scene";
}

TEST_F(WorldCommit, SharesFlagsWithTheDayCareAndTheIndex) {
    // Flag 6 lives in day_care_man and flag 8 in mom_savings_flags, so neither is left among the
    // engine flags. The flag's bit must join the savings value of the same batch, not be
    // overwritten by it. Caught also wins over the false for seen.
    state.apply_changes({.engine_flags = {{6, true}, {8, true}},
                         .seen_species = {{25, false}},
                         .caught_species = {{25, true}},
                         .mom_savings_flags = MOM_ACTIVE});
    EXPECT_EQ(state.values().day_care_man, DAY_CARE_HAS_MON);
    EXPECT_EQ(state.values().mom_savings_flags, MOM_ACTIVE | MOM_SAVING_SOME_MONEY);
    EXPECT_TRUE(state.values().engine_flags.empty());
    EXPECT_TRUE(state.has_seen_species(25));
}

TEST_F(WorldCommit, ListenersStayWithTheirWorld) {
    Gen2WorldState copy = state;
    copy.set_event_flag(5);
    EXPECT_EQ(told, 0);
    state.passing.owed_egg_steps = 3;
    state.restore(copy);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(state.is_event_flag_active(5));
    EXPECT_EQ(state.passing.owed_egg_steps, 0);
    // Assigning a fresh world neither signals nor cuts the listener off: told goes from 1 to 2
    // through the flag alone, not to 3.
    state = Gen2WorldState{};
    state.set_event_flag(6);
    EXPECT_EQ(told, 2);
}

TEST_F(WorldFlags, AreNumberedByTheEdition) {
    struct Case {
        const char* what;
        int number, third, first_two;
    };
    // With false, number 16 has no flag and the higher ones move down by one: 17 gives 16, and the
    // first badge is 26 instead of 27. The + 1 in the last column undoes this, so both editions
    // can be compared with the same number. What does not exist gives -1.
    const Case cases[] = {
        {"below the missing flag", engine_flag(15, true), 15, engine_flag(15, false)},
        {"the missing flag", -1, -1, engine_flag(16, false)},
        {"above it", 16, 16, engine_flag(17, false)},
        {"first badge", badge_flag(0, true), 27, badge_flag(0, false) + 1},
        {"no such badge", badge_flag(16, true), -1, badge_flag(16, false)},
        {"first generation's badge", gen1_badge_flag(0), 35, 35},
        {"nobody flies to the cave", flypoint_flag(17, true), -1, flypoint_flag(17, false)},
        {"the place after it", flypoint_flag(18, true), 68, flypoint_flag(18, false) + 1},
        {"no such place", flypoint_flag(28, true), -1, flypoint_flag(28, false)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(c.number, c.third);
        EXPECT_EQ(c.first_two, c.third);
    }
    EXPECT_FALSE(glyvane_letter_unlocked(12, 1));
    EXPECT_TRUE(glyvane_letter_unlocked(12, 2));
    EXPECT_TRUE(glyvane_letter_unlocked(26, -1));
}

TEST_F(WorldFlags, FollowTheGeneration) {
    state.set_engine_flag(6);
    state.set_engine_flag(6);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(state.values().day_care_man, DAY_CARE_HAS_MON);

    // Under these habits flag 6 stays an ordinary engine flag, and ENGINE_VELLDEX is kept as event
    // flag 37 instead. The state holds just the address of its habits, which a copy takes along.
    Gen2WorldState old;
    old.habits = &StateHabits::of_edition("tarsel");
    old.set_engine_flag(6);
    old.set_engine_flag(ENGINE_VELLDEX);
    EXPECT_EQ(old.values().day_care_man, 0);
    EXPECT_EQ(old.values().engine_flags, NumberSet{6});
    EXPECT_TRUE(old.is_event_flag_active(37));
    const Gen2WorldState copy = old;
    EXPECT_TRUE(copy.is_engine_flag_active(ENGINE_VELLDEX)) << "a copy plays by the same rules";
}

TEST_F(WorldFlags, ANewDayClearsItsOwn) {
    for (const int flag : {79, 80, 96, 97, 98, 101, 158, 161}) {
        state.set_engine_flag(flag);
    }
    state.set(&WorldValues::fishing_swarm_species, 211);
    state.set(&WorldValues::lucky_number_days_left, 2);
    state.set(&WorldValues::jarrik_break_timer, 1);
    // Taken before the reset, so that both kinds of edition start from the same flags. The first
    // clears 97, 158 and 161 but spares 79; the other does the reverse.
    const Gen2WorldState eve = state;
    ScriptedRandom random{6};
    EXPECT_TRUE(reset_daily_flags(state, true, &random, 3));
    EXPECT_EQ(state.values().engine_flags, (NumberSet{79, 98}));
    EXPECT_EQ(state.values().fishing_swarm_species, 211) << "until another swarm comes";
    EXPECT_EQ(state.values().lucky_number_days_left, 0);
    EXPECT_EQ(state.values().jarrik_break_timer, 5);

    Gen2WorldState first_editions = eve;
    reset_daily_flags(first_editions, false);
    EXPECT_EQ(first_editions.values().fishing_swarm_species, 0);
    EXPECT_EQ(first_editions.values().engine_flags, (NumberSet{97, 98, 158, 161}));
}

TEST_F(WorldSteps, EarnAtTheRightStep) {
    for (int step = 1; step <= 512; ++step) {
        EXPECT_TRUE(count_step(state));
        // The comparison yields 0 or 1, so the steps owed are 0 up to step 127, 1 from 128 and 2
        // from 384, which is 256 steps later.
        EXPECT_EQ(state.passing.owed_egg_steps, step >= 384 ? 2 : step >= 128) << step;
        EXPECT_EQ(state.passing.owed_step_happiness, step == 512) << step;
    }
    EXPECT_EQ(state.passing.owed_day_care_steps, 512);
    EXPECT_EQ(told, 512);

    state.set(&WorldValues::repel_steps, 2);
    told = 0;
    EXPECT_TRUE(count_step(state));
    EXPECT_FALSE(count_step(state)) << "the repel wears off instead";
    EXPECT_EQ(told, 2);
    EXPECT_TRUE(state.passing.repel_expired);
    // The counter is back at 0 after 512 steps. The first step here makes it 1, and the one that
    // ends the repel is not counted, though it signals.
    EXPECT_EQ(state.values().step_count, 1);
}

TEST_F(WorldSteps, WaitsEnd) {
    state.set(&WorldValues::wild_encounter_cooldown, WILD_ENCOUNTER_COOLDOWN_STEPS);
    std::string quiet;
    for (int i = 0; i < 7; ++i) {
        quiet += consume_wild_encounter_cooldown(state) ? '1' : '0';
    }
    EXPECT_EQ(quiet, "1111000");

    // A fresh wait is 20 minutes, so 19 are too few. The call that ends the wait returns true, and
    // a later one returns false because nothing is left to run out.
    EXPECT_FALSE(advance_phone_receive_timer(state, 19));
    EXPECT_FALSE(consume_phone_receive_timer(state));
    EXPECT_TRUE(advance_phone_receive_timer(state, 25));
    EXPECT_FALSE(advance_phone_receive_timer(state, 1));
    for (const int delay : {10, 5, 3, 3}) {
        EXPECT_TRUE(consume_phone_receive_timer(state));
        EXPECT_EQ(state.values().phone_receive_minutes, delay);
        // Runs the new wait out, since the next round could not consume it otherwise. The waits
        // shrink from 10 to 3 and stay there.
        advance_phone_receive_timer(state, delay);
    }

    // One step from 1022 is still too few. A step whose last argument is false brings no call, but
    // does not lose it either: the next step with true does.
    state.set(&WorldValues::bike_step, 1022);
    EXPECT_FALSE(do_bike_step(state, true, true));
    EXPECT_FALSE(do_bike_step(state, true, false));
    EXPECT_TRUE(do_bike_step(state, true, true));
    EXPECT_FALSE(do_bike_step(state, true, true)) << "the call is pending";

    // Counts the days to the next weekday 5; on that day itself it is a full week, not 0.
    for (const auto& [weekday, days] : {std::pair{5, 7}, {6, 6}, {0, 5}}) {
        restart_lucky_number_countdown(state, weekday);
        EXPECT_EQ(state.values().lucky_number_days_left, days);
    }
    ScriptedRandom random{0x1CD, 0xAB};
    EXPECT_TRUE(refresh_lucky_id_number(state, 4, random));
    // The low byte of the first draw, 0xCD, becomes the low half and the second draw the high
    // half. The second call leaves the number alone and draws nothing.
    EXPECT_EQ(state.values().lucky_id_number, 0xABCD);
    EXPECT_FALSE(refresh_lucky_id_number(state, 4, random));
    EXPECT_EQ(random.draws(), 2);
}

const RoamingMap ROUTES[] = {{{1, 1}, {{1, 2}, {1, 3}}}, {{1, 2}, {{1, 1}}}, {{1, 3}, {{1, 1}}}};

TEST_F(Roamers, WalkJumpAndStay) {
    state.set_event_flag(EVENT_RELEASED_THE_BEASTS);
    const Roamer definitions[] = {{243, 40, {1, 1}, 9, 9}, {244, 40, {1, 2}}};
    init_roaming_mons(state, definitions);
    // Two definitions still make three places, and the hp of 9 that was given is reset to 0.
    EXPECT_EQ(state.values().roaming_mons.size(), 3u);
    EXPECT_EQ(state.values().roaming_mons[0].hp, 0);

    EXPECT_TRUE(advance_roaming(state, ROUTES, nullptr, {9, 9}).empty());
    EXPECT_EQ(state.values().roam_cur_map, MapId{});

    // The first draws a connection that is not there, then the second one; the other must jump,
    // lands on the player's map, and tries again.
    ScriptedRandom random{3, 1, 32, 2, 0};
    const auto moves = advance_roaming(state, ROUTES, &random, {1, 3});
    // Draws 3 and 1 belong to 243, and connection 1 leads it to {1, 3}. Then 32 makes 244 jump, 2
    // picks ROUTES[2], and 0 picks ROUTES[0], which is {1, 1}. A walk may end on the player's map,
    // as the first move does; a jump may not.
    EXPECT_EQ(moves, (std::vector<RoamMove>{{0, 243, {1, 1}, {1, 3}, false},
                                            {1, 244, {1, 2}, {1, 1}, true}}));
    EXPECT_EQ(random.draws(), 5);
    EXPECT_EQ(state.values().roam_cur_map, (MapId{1, 3}));

    // Nobody goes back to where the player was last.
    jump_roaming(state, {}, &random, {});
    state.set(&WorldValues::roam_last_map, MapId{1, 1});
    ScriptedRandom stuck{4};
    told = 0;
    // 243 stands on {1, 3}, whose one way leads to the last map, and 244 on {1, 1}, which the
    // shortened table does not list. So neither moves.
    EXPECT_EQ(advance_roaming(state, std::span(ROUTES).subspan(1), &stuck, {5, 5}).size(), 0u);
    EXPECT_EQ(told, 0);
    EXPECT_EQ(state.values().roam_last_map, (MapId{1, 3})) << "the maps move on all the same";
}

TEST_F(Roamers, ComeAndGo) {
    // The one draw must outlast the refusals: the placement that succeeds uses it to pick
    // ROUTES[1], which is {1, 2}.
    ScriptedRandom random{1};
    settle_roaming_mons(state);
    EXPECT_EQ(place_roamer(state, 0, 245, 40, ROUTES, random, {}), "beasts_not_released");
    state.set_event_flag(EVENT_RELEASED_THE_BEASTS);
    EXPECT_EQ(place_roamer(state, 3, 245, 40, ROUTES, random, {}), "no_such_roam_slot");
    EXPECT_EQ(place_roamer(state, 1, 245, 40, {}, random, {}), "no_roam_map");
    EXPECT_EQ(place_roamer(state, 1, 245, 40, ROUTES, random, {}), "");
    EXPECT_EQ(place_roamer(state, 1, 244, 40, ROUTES, random, {}), "roam_slot_taken");
    ASSERT_EQ(roaming_mons_on(state, {1, 2}).size(), 1u);

    EXPECT_TRUE(note_roam_battle_end(state, 245, false, 300, 0x12345));
    // The hp of 300 stops at 255, while 0x12345 keeps its low 16 bits.
    EXPECT_EQ(roaming_mons_on(state, {1, 2})[0].mon, (Roamer{245, 40, {1, 2}, 255, 0x2345}));
    EXPECT_TRUE(note_roam_battle_end(state, 245, true, 9, 9));
    EXPECT_TRUE(roaming_mons_on(state, {1, 2}).empty());
    EXPECT_FALSE(note_roam_battle_end(state, 245, true, 9, 9));

    state.habits = &StateHabits::of_edition("tarsel");
    settle_roaming_mons(state);
    EXPECT_TRUE(state.values().roaming_mons.empty());
}

TEST_F(Told, SettingsKeepTheirBounds) {
    set_radio_knob(state, 81);
    set_radio_knob(state, 80);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(state.values().radio_knob, 80);
    EXPECT_FALSE(play_map_music(state, -5));
    EXPECT_FALSE(set_maptile_decoration(state, "window", 1));
    EXPECT_TRUE(set_maptile_decoration(state, "bed", 2));
    EXPECT_FALSE(set_variable_sprite(state, 239, 5));
    EXPECT_FALSE(set_variable_sprite(state, 244, 0));
    EXPECT_TRUE(set_variable_sprite(state, 244, 82)) << "it is that one already";
    // The two signals are the knob and the bed. Setting sprite 244 to its default 82 succeeds
    // without one.
    EXPECT_EQ(told, 2);
    note_first_glyvane_seen(state, 3);
    note_first_glyvane_seen(state, 5);
    EXPECT_EQ(state.values().first_glyvane_seen, 3);
    // The places are 0 and 1, so this egg-less mon goes nowhere.
    set_day_care_mon(state, 2, Gen2SaveMon{});
    EXPECT_FALSE(day_care_mon(state, 2));
}

} // namespace
} // namespace tavrel
