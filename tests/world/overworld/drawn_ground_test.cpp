/*
 * Checks the ground queries on a tiny map with a neighbour to the west: what is drawn past an
 * edge, what stops the player there, and that a block changed at runtime counts at once.
 */
#include "game/world/overworld/ground/drawn_ground.h"

#include <gtest/gtest.h>

#include "game/world/overworld/ground/ground.h"
#include "game/world/rules/field/collision.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using namespace Gen2WorldCollision;

TEST(DrawnGround, GoesOnBeyondTheEdge) {
    const Record joined{
        {"connections", List{Record{{"direction", "west"}, {"map_group", 1}, {"map_number", 2}}}}};
    SmallWorld country;
    country.map({1, 1}, {"v.D.", "...."}, joined).map({1, 2}, {"..~~", "..~~"});
    country.open({1, 1}, {0, 0});
    EXPECT_EQ(drawn_permission_at(*country, {-1, 0}), WATER_TILE);
    EXPECT_EQ(collision_permission_at(*country, {-1, 0}), WALL_TILE);
    EXPECT_EQ(drawn_permission_at(*country, {4, 0}), WALL_TILE) << "the border";
    EXPECT_EQ(ledge_hops_at(*country, {0, 0}), std::vector<Cell>{DOWN});
    EXPECT_TRUE(is_door_at(*country, {2, 0}) && !is_door_at(*country, {1, 0}));

    // A block spans two by two cells, so this one swaps the ledge at {0, 0} for plain ground.
    country->changes.blocks[{0, 0}] = country.block("....");
    EXPECT_TRUE(ledge_hops_at(*country, {0, 0}).empty()) << "changed blocks count";
}

} // namespace
} // namespace tavrel
