/*
 * Checks how move_stored_player rewrites a world snapshot so that its player stands on another
 * map. Each test links small maps by warps, takes a snapshot, moves the player and then looks at
 * the snapshot or opens it again. Much depends on how he gets out afterwards, since some doors
 * lead back to wherever he came from.
 */
#include "game/world/outside/stored_player.h"

#include <gtest/gtest.h>

#include "game/data/records/map_environment.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/world_snapshot.h"
#include "test_game/test_maps.h"
#include "tests/data/stored_values.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

Record with_warps(int environment, std::string_view warps) {
    return {{"environment", environment}, {"events", Record{{"warps", parsed(warps)}}}};
}

TEST(StoredPlayer, WalksOnWhereHeIsPut) {
    SmallWorld country;
    const std::vector<std::string> room = {"D...", "....", "...D", "...."};
    country.map({1, 1}, {"~~..", "~~..", "....", "...D"}, with_warps(MapEnvironment::TOWN, R"([
        {"x": 3, "y": 3, "destination": 1, "map_group": 1, "map_number": 2}])"));
    country.map({1, 2}, room, with_warps(MapEnvironment::INDOOR, R"([
        {"x": 0, "y": 0, "destination": 1, "map_group": 1, "map_number": 1},
        {"x": 3, "y": 2, "destination": 1, "map_group": 1, "map_number": 3}])"));
    // Destination 255 names no door of its own. Leaving by it has to lead to cell (3, 2) of map
    // 1/2, the door that leads in here, although the row says 1/1; so the moved snapshot must
    // remember that door.
    country.map({1, 3}, room, with_warps(MapEnvironment::INDOOR, R"([
        {"x": 0, "y": 0, "destination": 255, "map_group": 1, "map_number": 1}])"));
    country.open({1, 1}, {0, 0});
    country->player.mode = MovementMode::SURF;
    country->spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    Gen2WorldSnapshot saved = country.api().snapshot();

    move_stored_player(country.data(), saved, {1, 3}, {1, 1});
    EXPECT_EQ(saved.movement_mode, MovementMode::WALK);
    const auto there = Gen2WorldAPI::open_snapshot(country.data(), saved);
    ASSERT_TRUE(there);
    EXPECT_EQ(there->world().map->id(), (MapId{1, 3})) << "no ending leads him away";
    EXPECT_TRUE(try_warp(there->world(), {0, 0}).ok);
    EXPECT_EQ(there->world().player.cell, (Cell{3, 2})) << "by the door that leads there";

    // The mode follows from the place and is not kept from the snapshot, which said WALK just now:
    // this town has water in its upper left corner.
    move_stored_player(country.data(), saved, {1, 1}, {1, 1});
    EXPECT_EQ(saved.movement_mode, MovementMode::SURF);
}

TEST(StoredPlayer, FindsTheWayOutOfTheFirstGenerationsHouses) {
    SmallWorld country("tarsel");
    add_block(country.cartridge(), "....", 1); // a tileset for rooms
    const auto map = [&country](int number, const char* warps, bool inside) {
        Record row = with_warps(inside ? MapEnvironment::INDOOR : MapEnvironment::TOWN, warps);
        row["tileset"] = inside ? 1 : 0;
        country.map({0, number}, {"....", "D...", "....", "...D"}, row);
    };
    map(1, R"([{"x": 3, "y": 3, "map_number": 50}])", false);
    map(2, R"([{"x": 3, "y": 3, "map_number": 40}])", false);
    map(40, R"([{"x": 0, "y": 1, "map_number": 255}, {"x": 3, "y": 3, "map_number": 41}])", true);
    map(41, R"([{"x": 3, "y": 3, "destination": 1, "map_number": 40}])", true);
    country.open({0, 1}, {0, 0});
    Gen2WorldSnapshot saved = country.api().snapshot();
    // Wrong on purpose. Map 41 is entered from 40, and 40 from the door of map 2, so the way has
    // to be followed back through both houses to get 2.
    saved.gen1_last_map = 1;
    move_stored_player(country.data(), saved, {0, 41}, {1, 1});
    EXPECT_EQ(saved.gen1_last_map, 2);
}

} // namespace
} // namespace tavrel
