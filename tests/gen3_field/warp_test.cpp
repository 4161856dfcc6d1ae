/*
 * Checks where a warp leads on three small maps: there and back through a door, the cell chosen on
 * arrival, and the fall through a hole. from_event() sets the destination, and commit() then
 * records the place that was left, which a way back relies on.
 */
#include "game/gen3/field/scripts/warp.h"

#include <gtest/gtest.h>

#include "test_game/test_field.h"

namespace tavrel {
namespace {

constexpr MapId ROAD{3, 0}, HOUSE{4, 0}, CAVE{5, 0};

/// A road with a door to a house, whose exit leads back, and with ways to nowhere.
class Warps : public testing::Test {
protected:
    static TestGame country() {
        // 21 by 14 cells, so that the middle is (10, 7).
        TestFieldMap road(ROAD, std::vector<std::string>(14, std::string(21, '.')));
        road.events.warps = {{.cell = {10, 5}, .map = HOUSE, .warp = 1},
                             {.cell = {1, 1}, .map = {9, 9}}};
        TestFieldMap house(HOUSE, {"......", "......"});
        house.events.type = 8;
        house.events.warps = {{.cell = {0, 0}, .map = CAVE},
                              {.cell = {3, 1}, .map = {127, 127}, .warp = 255}};
        return field_game("falvik", {road, house, TestFieldMap(CAVE, {"..."})});
    }
    // The order matters: `data` refers into `game`, and `warps` works on `data`.
    const TestGame game = country();
    const Gen3FieldData& data = game->gen3_field();
    Gen3Warp warps{data};
};

TEST_F(Warps, LeadThereAndBack) {
    EXPECT_FALSE(warps.from_event(*data.map(HOUSE), 1)) << "nobody has come in yet";
    EXPECT_FALSE(warps.from_event(*data.map(ROAD), 1)) << "no such map";
    EXPECT_FALSE(warps.from_event(*data.map(ROAD), 2)) << "no such warp";

    ASSERT_TRUE(warps.from_event(*data.map(ROAD), 0));
    EXPECT_EQ(warps.position(), (Cell{3, 1}));
    // The way of escape is the cell below the door at (10, 5), so nobody comes out in the doorway.
    EXPECT_EQ(warps.escape, Gen3Warp::record(ROAD, -1, {10, 6}));
    warps.commit(ROAD, {10, 6});

    ASSERT_TRUE(warps.from_event(*data.map(HOUSE), 1));
    EXPECT_EQ(warps.destination.map, ROAD);
    EXPECT_EQ(warps.position(), (Cell{10, 5}));
    warps.commit(HOUSE, {3, 1});
    EXPECT_EQ(warps.last.map, HOUSE);
    EXPECT_EQ(warps.last.cell, (Cell{3, 1}));
}

TEST_F(Warps, ChooseACell) {
    // 200 does not fit, so the middle of the map is taken: 21 / 2 = 10 and 14 / 2 = 7.
    warps.destination = Gen3Warp::record(ROAD, -1, {200, 4});
    EXPECT_EQ(warps.position(), (Cell{10, 7})) << "a cell beyond 127 is none";
    warps.destination = Gen3Warp::record(ROAD, -1, {20, 4});
    EXPECT_EQ(warps.position(), (Cell{20, 4}));
}

TEST_F(Warps, LetThePlayerFall) {
    warps.location = Gen3Warp::record(HOUSE, 1);
    warps.commit(CAVE, {2, 0}); // it has walked there
    // With no hole set, the player lands on the map it is on, at the cell last committed, and the
    // given cell is ignored.
    EXPECT_EQ(warps.fall_destination({1, 0}), Gen3Warp::record(CAVE, -1, {2, 0}));
    warps.hole = Gen3Warp::record(HOUSE, -1);
    EXPECT_EQ(warps.fall_destination({1, 0}), Gen3Warp::record(HOUSE, -1, {1, 0}));
}

} // namespace
} // namespace tavrel
