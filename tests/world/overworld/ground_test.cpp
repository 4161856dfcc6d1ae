/*
 * Checks the ground of a small made-up country: which cells block a walker, how block changes
 * alter that, and which cell the player faces. The same questions are put to an open world and to
 * a Ground built from bare map data, with or without a list of changed blocks. Cells and blocks
 * are separate grids: one block covers two by two cells, so block (1, 0) holds cells (2, 0) to (3,
 * 1).
 */
#include "game/world/overworld/ground/ground.h"

#include <gtest/gtest.h>

#include "game/data/world/map_data.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/rules/field/collision.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using namespace Gen2WorldCollision;

TEST(Ground, FollowsChangedBlocks) {
    SmallWorld country;
    country.map(HERE, {"..T.", "...."});
    // The four letters fill a block row by row, so the water in last place lands on cell (3, 1)
    // and the tree's cell (2, 0) becomes plain land.
    const int cleared = country.block("...~");
    country.open(HERE, {1, 0});
    const Cell tree{2, 0}, block{1, 0};
    EXPECT_EQ(collision_permission_at(*country, tree), WALL_TILE);

    const int before = country->changes.revision;
    ASSERT_TRUE(change_block(*country, block, cleared).ok);
    EXPECT_EQ(collision_permission_at(*country, tree), LAND_TILE);
    EXPECT_EQ(collision_permission_at(*country, {3, 1}), WATER_TILE);
    EXPECT_GT(country->changes.revision, before);

    change_block(*country, block, 0);
    EXPECT_EQ(collision_code_at(*country, tree), -1) << "block 0 is solid";
    // Writing back the block the map itself has drops the entry instead of storing an equal one,
    // so the list of changes holds real differences only.
    change_block(*country, block, country->map->block_at(1, 0));
    EXPECT_TRUE(country->changes.blocks.empty()) << "nothing differs any more";
    EXPECT_EQ(collision_permission_at(*country, tree), WALL_TILE);

    // The map is four cells wide, hence two blocks, and block column 2 is already outside it.
    EXPECT_EQ(change_block(*country, {2, 0}, 1).reason, "invalid_block_cell");
    EXPECT_EQ(change_block(*country, block, country->tileset->block_count).reason, "invalid_block");
}

TEST(Ground, BlocksEdgesAsTheEditionDoes) {
    for (const bool quenloe : {true, false}) {
        SCOPED_TRACE(quenloe);
        SmallWorld country(quenloe ? "quenloe" : "belvan");
        country.map(HERE, {"].", ".."}).open(HERE, {1, 0});
        // The wall stands on the right side of the cell to the left.
        EXPECT_EQ(step_blocked_from(*country, {1, 0}, LEFT), quenloe);
        // The same wall is met from cell (1, 0) on the way left in one edition and on the way down
        // in the other.
        EXPECT_EQ(step_blocked_from(*country, {1, 0}, DOWN), !quenloe);
        EXPECT_TRUE(step_blocked_from(*country, {0, 0}, RIGHT));
        EXPECT_FALSE(step_blocked_from(*country, {1, 0}, NO_DIRECTION));
    }
}

TEST(Ground, IsAskedWithoutAWorld) {
    SmallWorld country;
    country.map(HERE, {"..", "~#"});
    const Gen2WorldMap& map = *country.data().maps().world_map(1, 1);
    const Ground ground(country.data(), map);
    EXPECT_EQ(collision_permission_at(ground, {0, 1}), WATER_TILE);
    EXPECT_EQ(collision_permission_at(ground, {0, 2}), WALL_TILE) << "beyond the edge";
    const ChangedBlocks changed{{{0, 0}, 0}};
    EXPECT_EQ(collision_permission_at(Ground(country.data(), map, changed), {0, 0}), WALL_TILE);
}

TEST(Ground, IsTalkedAcrossCounters) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        SmallWorld country(edition);
        const MapId map{edition[0] == 't' ? 0 : 1, 1};
        country.map(map, {".C..", "...."}).open(map, {0, 0});
        country->player.facing = FACING_RIGHT;
        EXPECT_EQ(facing_cell(*country), (Cell{1, 0}));
        // The counter on (1, 0) is reached across, so the object looked for is one cell further
        // on.
        EXPECT_EQ(object_facing_cell(*country), (Cell{2, 0}));
        country->player.facing = 9;
        EXPECT_EQ(object_facing_cell(*country), (Cell{0, 1})) << "any other facing looks down";
    }
}

} // namespace
} // namespace tavrel
