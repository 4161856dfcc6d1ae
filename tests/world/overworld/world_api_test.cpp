/*
 * Opens worlds through the API, saves them as snapshots and opens those again to see what carries
 * over. A snapshot is a copy, so clearing a flag in either world does not change it. Two tests
 * also pass it through its record form before opening it. A bad position, hour, facing, mode or
 * map makes opening fail, while an object entry or a follower that does not fit is left out and
 * the world still opens.
 */
#include "game/world/overworld/world_api.h"

#include <gtest/gtest.h>

#include <tuple>

#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/script/script_event.h"
#include "game/world/state/world_snapshot.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

// 20 cells wide and 18 high, so x ends at 19 and y at 17; {-3, 500} is held to {0, 17}.
std::vector<std::string> meadow() {
    return std::vector<std::string>(18, std::string(20, '.'));
}

TEST(WorldAPI, OpensWhereItCan) {
    SmallWorld country;
    country.map(HERE, meadow()).map(THERE, meadow(), {{"tileset", 9}});
    country.open(HERE, {-3, 500});
    EXPECT_EQ(country->player.cell, (Cell{0, 17}));
    EXPECT_EQ(country->map_name_sign, -1);
    // A map that does not exist yields no world, unlike a cell out of range, which is moved to the
    // nearest one.
    EXPECT_FALSE(Gen2WorldAPI::open(country.data(), {7, 7}));
    EXPECT_FALSE(Gen2WorldAPI::open(country.data(), THERE)) << "its tileset is missing";
}

TEST(WorldAPI, GoesOnFromASnapshotOfItsOwn) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {4, 5});
    country->player.facing = FACING_LEFT;
    country->player.mode = MovementMode::BIKE;
    country->time = {3, 21, 59, 77};
    country->warps.dig = WarpPoint{2, THERE};
    country->state->set_event_flag(99);
    const Gen2WorldSnapshot saved = country.api().snapshot();
    // Cleared after saving, so that finding the flag set again proves it came from the snapshot.
    country->state->clear_event_flag(99);

    const auto again = Gen2WorldAPI::open_snapshot(country.data(), saved);
    ASSERT_TRUE(again);
    const Overworld& world = again->world();
    EXPECT_EQ(world.player.cell, (Cell{4, 5}));
    EXPECT_EQ(world.player.facing, FACING_LEFT);
    EXPECT_EQ(world.player.mode, MovementMode::BIKE);
    EXPECT_EQ(world.time, (WorldTime{3, 21, 59, 77}));
    EXPECT_EQ(world.warps.dig, (WarpPoint{2, THERE}));
    EXPECT_TRUE(world.state->is_event_flag_active(99));

    again->world().state->clear_event_flag(99);
    EXPECT_TRUE(saved.world_state.is_event_flag_active(99)) << "playing on leaves the save alone";

    // Spoils one field of a fresh copy at a time, so a refusal comes from that field alone. 20 and
    // 24 are the first values past the map's width and the hours of a day.
    const auto refuses = [&](auto change) {
        Gen2WorldSnapshot broken = saved;
        change(broken);
        return !Gen2WorldAPI::open_snapshot(country.data(), broken);
    };
    EXPECT_TRUE(refuses([](auto& s) { s.player_cell.x = 20; }));
    EXPECT_TRUE(refuses([](auto& s) { s.world_hour = 24; }));
    EXPECT_TRUE(refuses([](auto& s) { s.player_facing = 4; }));
    EXPECT_TRUE(refuses([](auto& s) { s.movement_mode_valid = false; }));
    EXPECT_TRUE(refuses([](auto& s) { s.map_id = {}; }));
}

TEST(WorldAPI, FindsEverybodyWhereTheyWereWhenItWasSaved) {
    SmallWorld country;
    const Record events{{"objects", List{Record{{"x", 1}, {"y", 1}, {"movement", 25}},
                                         Record{{"x", 2}, {"y", 1}, {"sprite", 3}}}}};
    country.map(HERE, meadow(), {{"events", events}}).map(THERE, meadow(), {{"events", events}});
    country.open(HERE, {9, 9});
    place_object(*country, HERE, 0, {1, 4});
    show_object(*country, HERE, 1, false);
    Gen2WorldSnapshot saved = Gen2WorldSnapshot::from_record(country.api().snapshot().to_record());
    // The map has no object 7, and this entry must not keep the snapshot from opening.
    saved.objects.push_back({.map = HERE, .index = 7, .cell = Cell{0, 0}});
    const auto again = Gen2WorldAPI::open_snapshot(country.data(), saved);
    EXPECT_EQ(again->world().objects[0].cell, (Cell{1, 4})) << "else it could shut the way out";
    EXPECT_FALSE(again->world().objects[1].active);

    saved.map_id = THERE; // by the editor
    // Objects are saved under their map, so what happened on the first map does not carry over:
    // object 0 stands at its own {1, 1} here.
    const auto elsewhere = Gen2WorldAPI::open_snapshot(country.data(), saved);
    EXPECT_EQ(elsewhere->world().objects[0].cell, (Cell{1, 1}));
}

TEST(WorldAPI, WhoHasLeftStaysAwayUntilAScriptHasHimBack) {
    SmallWorld country;
    const Record somebody{{"x", 1}, {"y", 1}};
    country.map(HERE, meadow(),
                {{"events", Record{{"objects", List{somebody, somebody, somebody}}}}});
    country.open(HERE, {9, 9});
    const Bytes leave{12, 73, 71}; // step down, remove, end
    apply_script_events(*country, {{events::ObjectMovement{0, 0, 0, leave}, HERE},
                                   {events::ObjectDeleted{1}, HERE}});
    // The removal is part of object 0's movement, so the steps must run to their end before
    // anything is saved.
    while (advance_scripted_steps_pass(*country)) {
    }
    // Unlike the two removals above, this one is not remembered: object 2 is back after reopening.
    delete_object(*country, 2); // only makes room
    const auto goes_on = [&country] {
        const auto again = Gen2WorldAPI::open_snapshot(country.data(), country.api().snapshot());
        std::vector<bool> there;
        for (const Gen2WorldObject& object : again->world().objects) {
            there.push_back(object.active);
        }
        return there;
    };
    EXPECT_EQ(goes_on(), (std::vector{false, false, true}));
    // Showing object 0 again is remembered as well, while object 1 stays away.
    apply_script_events(*country, {{events::ObjectVisibility{0, true}, HERE}});
    EXPECT_EQ(goes_on(), (std::vector{true, false, true}));
}

TEST(WorldAPI, WhoFollowsSomebodyGoesOnWithIt) {
    constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;
    struct Case {
        const char* what;
        Follow follow;
        // Changes the snapshot between saving and opening, as an editor or another save might.
        void (*since)(Gen2WorldSnapshot&);
        bool goes_on;
    };
    const auto nothing = [](Gen2WorldSnapshot&) {};
    // A pair reads follower, leader, exact. It goes on when the two differ and both are present on
    // the saved map; otherwise the follow is dropped without failing the opening.
    const Case cases[] = {
        {"the player", {0, PLAYER, true}, nothing, true},
        {"somebody else, from afar", {0, 1, false}, nothing, true},
        {"and the player does", {PLAYER, 1, true}, nothing, true},
        {"who is there at night", {2, PLAYER, true}, nothing, true},
        {"an older save", {0, PLAYER, true}, [](auto& saved) { saved.follow.reset(); }, false},
        {"the editor moved the player",
         {0, PLAYER, true},
         [](auto& saved) { saved.map_id = THERE; },
         false},
        {"nobody like that",
         {0, PLAYER, true},
         [](auto& saved) { saved.follow->follower = 9; },
         false},
        {"himself", {0, PLAYER, true}, [](auto& saved) { saved.follow->follower = PLAYER; }, false},
        {"he is hidden",
         {0, PLAYER, true},
         [](auto& saved) { saved.objects.push_back({.map = HERE, .index = 0, .shown = false}); },
         false},
    };
    SmallWorld country;
    const Record events{
        {"objects", List{Record{{"x", 1}, {"y", 1}}, Record{{"x", 5}, {"y", 8}},
                         Record{{"x", 2}, {"y", 1}, {"hour_1", 20}, {"hour_2", 23}}}}};
    country.map(HERE, meadow(), {{"events", events}}).map(THERE, meadow(), {{"events", events}});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        country.open(HERE, {9, 9});
        // Object 2 is about from hour 20 to 23, so the snapshot has to carry hour 22 for it to be
        // found as a follower.
        country->time.hour = 22;
        country->follow = c.follow;
        auto saved = Gen2WorldSnapshot::from_record(country.api().snapshot().to_record());
        c.since(saved);
        const auto again = Gen2WorldAPI::open_snapshot(country.data(), saved);
        const auto& follow = again->world().follow;
        ASSERT_EQ(follow.has_value(), c.goes_on);
        EXPECT_EQ(again->world().objects[0].cell, (Cell{1, 1})) << "nobody was moved";
        if (follow) {
            EXPECT_EQ(std::tuple(follow->follower, follow->leader, follow->exact),
                      std::tuple(c.follow.follower, c.follow.leader, c.follow.exact));
        }
    }
}

TEST(WorldAPI, ContinuesAtHomeAfterAnEnding) {
    SmallWorld country;
    List spawns;
    // 27 entries make index 26 valid, and that one alone lies on the other map, so landing there
    // proves which spawn was chosen.
    for (int spawn = 0; spawn < 27; ++spawn) {
        const MapId map = spawn == 26 ? THERE : HERE;
        spawns.push_back(
            Record{{"map_group", map.group}, {"map_number", map.number}, {"x", 2}, {"y", 3}});
    }
    country.cartridge().section(RomCache::WORLD_SPAWNS, Record{{"spawns", spawns}});
    country.map(HERE, meadow()).map(THERE, meadow()).open(HERE, {9, 9});
    country->spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_TARSEL;
    const auto again = Gen2WorldAPI::open_snapshot(country.data(), country.api().snapshot());
    ASSERT_TRUE(again);
    EXPECT_EQ(map_id(again->world()), THERE);
    EXPECT_EQ(again->world().player.cell, (Cell{2, 3}));
    // The mark is used up on opening; if it stayed, the next continue would move the player home
    // again.
    EXPECT_EQ(again->world().spawn_after_champion, 0);
    EXPECT_EQ(again->snapshot().map_id, THERE);
}

TEST(WorldAPI, KnowsWhoPlays) {
    for (const char* edition : {"quenloe", "belvan"}) {
        SmallWorld country(edition);
        country.map(HERE, meadow()).open(HERE, {0, 0});
        // The number fits 16 bits: 0xFFFF is taken, while 0x10000 is refused and leaves the old
        // one in place.
        EXPECT_TRUE(set_player_id(*country, 0xFFFF));
        EXPECT_FALSE(set_player_id(*country, 0x10000));
        EXPECT_EQ(country->player.id, 0xFFFF);
        set_player_gender(*country, true);
        // One of these two editions takes up the choice; in the other the player stays as he was,
        // with sprite 1.
        EXPECT_EQ(country->player.female, std::string_view(edition) == "quenloe");
        EXPECT_EQ(country->player.sprite, country->player.female ? 96 : 1);
    }
}

} // namespace
} // namespace tavrel
