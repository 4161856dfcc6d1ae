/*
 * Moves the player between tiny maps and checks where he lands, what is refused and what is
 * remembered. Warps and connections answer with a result that carries a reason, and the refusals
 * tested leave the player on the old map. Entering a map settles his way of moving and records the
 * places that digging and teleporting later return to. An escape takes two calls: a request that
 * checks the conditions and a completion that moves the player.
 */
#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/gen1/gen1_map_scripts.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "tests/data/stored_values.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr int TOWN = 1, INDOOR = 3, CAVE = 4;
constexpr MapId ROAD{1, 1}, HOUSE{1, 2};

// Four equal rows, so the default is a 4 by 4 map whose last cell is {3, 3}.
std::vector<std::string> field(std::string_view row = "....") {
    return std::vector<std::string>(4, std::string(row));
}

// A key in more replaces the one set here, so an events entry there would drop the warps.
Record fields(int environment, std::string_view warps, const Record& more = {}) {
    Record row{{"environment", environment}, {"events", Record{{"warps", parsed(warps)}}}};
    for (const auto& [key, value] : more) {
        row[key] = value;
    }
    return row;
}

TEST(Warps, LeadToTheirDestination) {
    SmallWorld country;
    // Destinations count from 1 here: the first warp's 2 means the second warp of the house, at
    // {3, 1}. 0 names none, and 255 stands for the way one came in.
    country.map(ROAD, {"D.D.", "D.D.", "....", "...."}, fields(TOWN, R"([
        {"x": 0, "y": 0, "destination": 2, "map_group": 1, "map_number": 2},
        {"x": 2, "y": 0, "destination": 0, "map_group": 1, "map_number": 2},
        {"x": 0, "y": 1, "destination": 1, "map_group": 9, "map_number": 9},
        {"x": 2, "y": 1, "destination": 255, "map_group": 1, "map_number": 2},
        {"x": 3, "y": 3, "destination": 1, "map_group": 1, "map_number": 2}])"));
    country.map(HOUSE, {"....", "..._", "....", "...."}, fields(INDOOR, R"([
        {"x": 0, "y": 0, "destination": 1, "map_group": 1, "map_number": 1},
        {"x": 3, "y": 1, "destination": 255, "map_group": 1, "map_number": 1}])"));
    struct Case {
        const char* what;
        Cell from;
        const char* reason;
    };
    // These run before any warp succeeds, because the first success fills the backup and 255 would
    // then lead somewhere. An empty reason with ok false means that no warp was taken, as opposed
    // to one that failed.
    const Case cases[] = {
        {"no such warp there", {2, 0}, "missing_destination"},
        {"no such map", {0, 1}, "missing_map"},
        {"nobody came from anywhere", {2, 1}, "no_backup_warp"},
        {"a warp on plain ground", {3, 3}, ""},
        {"no warp", {1, 1}, ""},
    };
    country.open(ROAD, {0, 0});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const MoveResult refused = try_warp(*country, c.from);
        EXPECT_FALSE(refused.ok);
        EXPECT_EQ(refused.reason, c.reason);
        EXPECT_EQ(country->map->id(), ROAD);
    }
    const MoveResult in = try_warp(*country, {0, 0});
    EXPECT_TRUE(in.ok);
    EXPECT_EQ(in.to_map, HOUSE);
    EXPECT_EQ(country->player.cell, (Cell{3, 1}));
    // That one leads back to wherever one came from.
    EXPECT_EQ(country->warps.backup, (WarpPoint{1, ROAD}));
    EXPECT_EQ(country->warps.dig, (WarpPoint{1, ROAD}));
    // This warp has destination 255, so the backup decides: warp 1 of the road is at {0, 0}.
    EXPECT_TRUE(try_warp(*country, {3, 1}).ok);
    EXPECT_EQ(country->player.cell, (Cell{0, 0}));
}

TEST(Warps, Gen1KeepsThePlayerInPlaceBetweenRoomsThatLookAlike) {
    SmallWorld country("tarsel");
    // Here destinations count from 0, so this is the first warp of the other map.
    constexpr const char* WARP = R"([{"x": 1, "y": 1, "destination": 0, "map_number": %d}])";
    const auto warp_to = [&](int map) { return fields(0, format_text(WARP, map)); };
    country.map({0, 40}, {"....", ".D..", "....", "...."}, warp_to(41));
    country.map({0, 41}, {"....", "...D", "....", "...."}, fields(0, R"([{"x": 3, "y": 1}])"));
    country.open({0, 40}, {1, 1});
    ASSERT_TRUE(try_warp(*country, {1, 1}).ok);
    EXPECT_EQ(country->map->number, 41);
    // The warp of map 41 is at {3, 1}, yet the player keeps {1, 1}; the destination warp and the
    // door state are recorded all the same.
    EXPECT_EQ(country->player.cell, (Cell{1, 1}));
    EXPECT_EQ(country->first.destination_warp, 0);
    EXPECT_TRUE(country->first.walk.standing_on_door);
}

TEST(Connections, JoinTheEdgesOfMaps) {
    const auto joined = [](int offset, int map = 2) {
        return Record{{"connections", List{Record{{"direction", "north"},
                                                  {"map_group", 1},
                                                  {"map_number", map},
                                                  {"x_offset", offset}}}}};
    };
    struct Case {
        const char* what;
        Record connections;
        Cell from;
        const char* reason;
        Cell landing;
    };
    // The offset is added to the player's x. From 2, an offset of -2 lands on 0 in the bottom row,
    // -1 lands on 1, where the wall is, and 2 gives 4, outside a map 4 cells wide.
    const Case cases[] = {
        {"over the edge", joined(-2), {2, 0}, "", {0, 3}},
        {"a wall beyond", joined(-1), {2, 0}, "blocked_target_cell", {}},
        {"nothing beyond", joined(2), {2, 0}, "invalid_target_cell", {}},
        {"no such map", joined(0, 7), {2, 0}, "missing_map", {}},
        {"not at the edge", joined(0), {2, 1}, "not_at_edge", {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map(ROAD, field(), c.connections).map({1, 2}, {"....", "....", "....", ".#.."});
        country.open(ROAD, c.from);
        country->player.facing = FACING_UP;
        const MoveResult result = try_connection(*country, UP);
        EXPECT_EQ(result.reason, c.reason);
        EXPECT_EQ(country->map->id(), (result.ok ? MapId{1, 2} : ROAD));
        EXPECT_EQ(country->player.cell, result.ok ? c.landing : c.from);
        // Crossing is itself a step, so it leaves 8 passes to play out; a refusal starts none.
        EXPECT_EQ(country->step.remaining, result.ok ? 8 : 0);
    }
    SmallWorld country;
    country.map(ROAD, field(), joined(0)).open(ROAD, {0, 3});
    // With no connection on that side there is nothing to refuse, so the result is none rather
    // than a failure.
    EXPECT_TRUE(try_connection(*country, DOWN).none());
}

TEST(MapEntry, RemembersTheWayOut) {
    constexpr int CENTRE = 7;
    struct Case {
        const char* what;
        int from, to, tileset, warp;
        bool dig, spawn;
    };
    // In these cases the way out for digging is kept when the player leaves environment 1 or 2 for
    // a building or a cave and the warp is not 0. The spawn map changes in the one row that leads
    // from a town into tileset 7; coming from environment 6 does neither.
    const Case cases[] = {
        {"a centre in a town", TOWN, INDOOR, CENTRE, 1, true, true},
        {"a centre behind a gate", 6, INDOOR, CENTRE, 1, false, false},
        {"a cave", 2, CAVE, 1, 2, true, false},
        {"a script's warp", 2, CAVE, 1, 0, false, false},
        {"another road", 2, 2, 1, 1, false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map(ROAD, field(), {{"environment", c.from}});
        country.map(HOUSE, field(), {{"environment", c.to}, {"tileset", c.tileset}});
        country.open(ROAD, {0, 0});
        // The cell {9, 9} lies outside the map on purpose, to show that it is held to the last
        // cell.
        apply_map(*country, *country.data().maps().world_map(1, 2), {9, 9}, {.from_warp = c.warp});
        EXPECT_EQ(country->player.cell, (Cell{3, 3})) << "held within the map";
        EXPECT_EQ(country->warps.dig.has_value(), c.dig);
        EXPECT_EQ(country->warps.last_spawn_map == ROAD, c.spawn);
    }
}

TEST(MapEntry, SettlesHowThePlayerGetsAbout) {
    struct Case {
        const char* what;
        MovementMode before;
        int environment;
        const char* ground;
        MovementMode after;
    };
    constexpr auto WALK = MovementMode::WALK, SURF = MovementMode::SURF, BIKE = MovementMode::BIKE;
    // Going indoors ends riding, a cave does not, and the ground under the player decides between
    // walking and surfing.
    const Case cases[] = {
        {"rides into a house", BIKE, INDOOR, "....", WALK},
        {"rides into a cave", BIKE, CAVE, "....", BIKE},
        {"surfs ashore", SURF, TOWN, "....", WALK},
        {"lands in the water", WALK, TOWN, "~~~~", SURF},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map(ROAD, field()).map(HOUSE, field(c.ground), {{"environment", c.environment}});
        country.open(ROAD, {0, 0});
        country->player.mode = c.before;
        // Set beforehand so that its clearing on entry shows.
        country->state->set_engine_flag(ENGINE_DOWNHILL);
        apply_map(*country, *country.data().maps().world_map(1, 2), {0, 0});
        EXPECT_EQ(country->player.mode, c.after);
        EXPECT_FALSE(country->state->is_engine_flag_active(ENGINE_DOWNHILL));
    }
    // A road may order riders onto their bicycles at any time.
    SmallWorld country;
    country.map(ROAD, field()).open(ROAD, {0, 0});
    // Setting the flag changes the mode at once, with no map entered in between, and a request to
    // get off is then refused.
    country->state->set_engine_flag(ENGINE_ALWAYS_ON_BIKE);
    EXPECT_EQ(country->player.mode, BIKE);
    EXPECT_EQ(bike_request(*country).kind, BikeResult::CANT_GET_OFF);
}

TEST(Bicycle, IsRiddenWhereThereIsRoom) {
    SmallWorld country;
    country.map(ROAD, field()).map(HOUSE, field(), {{"environment", INDOOR}}).open(ROAD, {0, 0});
    // The same request gets on and off, depending on the mode. Riding takes 4 passes a step,
    // against the 8 left after a crossing in the connection test.
    EXPECT_EQ(bike_request(*country).kind, BikeResult::ON);
    EXPECT_EQ(country->player.sprite, 2);
    EXPECT_EQ(step_passes(*country), 4);
    EXPECT_EQ(bike_request(*country).kind, BikeResult::OFF);
    country.open(HOUSE, {0, 0});
    EXPECT_EQ(bike_request(*country).reason, "cannot_use_bike");
}

PartySummary party_with(int move) {
    PartySummary party;
    party.members.push_back({.species = 25, .moves = {move}});
    return party;
}

TEST(Escapes, LeadBackUnderTheSky) {
    constexpr int DIG = 91, TELEPORT = 100, CONTEST = ENGINE_BUG_CONTEST_TIMER;
    SmallWorld country;
    country.map(ROAD, {"....", "D...", "....", "...."},
                fields(TOWN, R"([{"x": 0, "y": 1, "map_group": 1, "map_number": 2}])"));
    // The house counts as a cave here, because digging is refused outside one, as the road shows
    // further down.
    country.map(HOUSE, field(), {{"environment", CAVE}});
    country.cartridge().section(
        RomCache::WORLD_SPAWNS,
        parsed(R"({"spawns": [{"map_group": 1, "map_number": 1, "x": 2, "y": 2}]})"));
    country.open(HOUSE, {0, 0});
    // The move is checked before the dig warp, so adding the party first and the warp second
    // brings out one reason after the other.
    EXPECT_EQ(dig_request(*country).reason, "move_not_known");
    set_party_summary(*country, party_with(DIG));
    EXPECT_EQ(dig_request(*country).reason, "no_dig_warp");
    country->warps.dig = WarpPoint{1, ROAD};
    ASSERT_TRUE(dig_request(*country).ok);
    // The contest flag is set between request and completion. The completion clears it and leaves
    // an abort that can be taken once; the second take gives false.
    country->state->set_engine_flag(CONTEST);
    ASSERT_TRUE(complete_escape(*country).ok);
    EXPECT_EQ(country->map->id(), ROAD);
    EXPECT_EQ(country->player.cell, (Cell{0, 1}));
    EXPECT_TRUE(take_contest_abort(*country));
    EXPECT_FALSE(take_contest_abort(*country) || country->state->is_engine_flag_active(CONTEST));
    // The completion used up the request, so a second one has nothing to carry out.
    EXPECT_EQ(complete_escape(*country).reason, "no_pending_escape");
    EXPECT_EQ(dig_request(*country).reason, "not_in_a_cave");

    set_party_summary(*country, party_with(TELEPORT));
    // Teleporting goes by the spawn record of the last spawn map, hence the landing at {2, 2} and
    // not at the dig warp's {0, 1}.
    EXPECT_EQ(teleport_request(*country).reason, "no_spawn_point");
    country->warps.last_spawn_map = ROAD;
    ASSERT_TRUE(teleport_request(*country).ok);
    ASSERT_TRUE(complete_escape(*country).ok);
    EXPECT_EQ(country->player.cell, (Cell{2, 2}));
}

TEST(Gen1Travel, FliesToTownsAndFallsThroughHoles) {
    SmallWorld country("tarsel");
    country.map({0, 3}, field())
        .map({0, 50}, field(),
             parsed_record(
                 R"({"events": {"dungeon_holes": [{"x": 1, "y": 1, "destination": 3}]}})"));
    country.cartridge()
        .manifest("town_map", parsed_record(R"({"fly_warps": [{"map": 3, "x": 2, "y": 1}]})"))
        .manifest("special_warps",
                  parsed_record(R"({"dungeon_warps": [{"map": 3, "warp": 1, "x": 3, "y": 3}]})"));
    country.open({0, 50}, {1, 1});
    country->player.mode = MovementMode::BIKE;
    // An unknown map is refused before the mode is touched.
    EXPECT_EQ(gen1_fly_to(*country, 9).reason, "missing_map");
    EXPECT_EQ(country->player.mode, MovementMode::BIKE) << "nothing happened";

    // The hole in the player's cell names map 3, and the dungeon warps give the landing cell
    // there, {3, 3}. The fall also ends riding.
    ASSERT_TRUE(gen1_dungeon_fall(*country).ok);
    EXPECT_EQ(country->player.cell, (Cell{3, 3}));
    EXPECT_EQ(country->player.mode, MovementMode::WALK);
    EXPECT_TRUE(gen1_dungeon_fall(*country).none());
    ASSERT_TRUE(gen1_fly_to(*country, 3).ok);
    EXPECT_EQ(country->player.cell, (Cell{2, 1}));
    const auto towns = gen1_visited_towns(*country);
    // The list is indexed by map number: a visited town holds its own number, and 254 marks one
    // not visited, like map 0.
    EXPECT_TRUE(towns[3] == 3 && towns[0] == 254);
}

TEST(Gen1Travel, TheCurrentBelowTheIslandsTakesWhoeverFallsIn) {
    constexpr int BYTE = 7, SWEPT_ALONG = 2;
    SmallWorld country("tarsel");
    country
        .map({0, 161}, field(),
             parsed_record(
                 R"({"events": {"dungeon_holes": [{"x": 1, "y": 1, "destination": 162}]}})"))
        .map({0, 162}, field("~~~~"),
             parsed_record(R"({"scripts": {"entry": [{"op": "map_script_table", "byte": 7}]}})"));
    // The landing cell {3, 3} is also listed for forced surfing, which ties the fall to the
    // current.
    country.cartridge().manifest("special_warps", parsed_record(R"({
        "dungeon_warps": [{"map": 162, "warp": 1, "x": 3, "y": 3}],
        "forced_bike_surf": [{"map": 162, "x": 3, "y": 3}]})"));
    WorldParts parts;
    parts.gen1_scripts = std::make_unique<Gen1MapScripts>();
    country.open({0, 161}, {1, 1}, {}, std::move(parts));
    ASSERT_TRUE(gen1_dungeon_fall(*country).ok);
    EXPECT_EQ(country->player.mode, MovementMode::SURF);
    // Byte 7 is the one that the entry script of map 162 names for its script table, so the new
    // script state shows there.
    EXPECT_EQ(country->state->values().gen1_map_scripts.of(BYTE), SWEPT_ALONG);
}

} // namespace
} // namespace tavrel
