/*
 * Checks functions that judge a cell by its number, without a world: who may enter, where a ledge
 * can be hopped, which sides are walled, where the player is moved on or warped. The first tests
 * give them collision codes. The last one gives tile numbers of the first generation, where the
 * tileset usually counts too.
 */
#include "game/world/rules/field/collision.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_tileset.h"
#include "game/world/overworld/ground/gen1_collision.h"

namespace tavrel {
namespace {

using namespace Gen2WorldCollision;

TEST(Collision, TellsWhoMayEnterACell) {
    struct Case {
        int code, permission;
        bool talks;
    };
    // -1 and 256 lie just outside a byte and are walls. Neighbouring codes can differ, as 0x84 and
    // 0x85 or 0x22 and 0x23 do, so the high digit alone does not decide.
    const Case cases[] = {
        {-1, WALL_TILE, false},   {256, WALL_TILE, false},   {0x00, LAND_TILE, false},
        {0x07, WALL_TILE, false}, {0x12, WALL_TILE, true},   {0x1D, WALL_TILE, true},
        {0x22, WATER_TILE, true}, {0x23, LAND_TILE, false},  {0x27, WALL_TILE, false},
        {0x2C, WATER_TILE, true}, {0x33, WATER_TILE, false}, {0x62, WALL_TILE, false},
        {0x84, WALL_TILE, false}, {0x85, LAND_TILE, false},  {0x90, WALL_TILE, false},
        {0xA0, LAND_TILE, false}, {0xC7, WATER_TILE, false}, {0xFE, LAND_TILE, false},
        {0xFF, WALL_TILE, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.code);
        EXPECT_EQ(permission_for(c.code), c.permission);
        EXPECT_EQ(talks(c.code), c.talks);
    }
}

TEST(Collision, KnowsGrassAndFurniture) {
    EXPECT_EQ(grass_kind(0x14), Grass::LONG);
    EXPECT_EQ(grass_kind(0x18), Grass::TALL);
    EXPECT_EQ(grass_kind(0x20), Grass::TALL) << "water codes too";
    EXPECT_EQ(grass_kind(0x19), Grass::NONE);
    EXPECT_EQ(grass_kind(-1), Grass::NONE);
    // The flag chooses between two numberings: 0x93 is 49 in one and 43 in the other.
    EXPECT_EQ(tile_collision_std_index(0x93, true), 49);
    EXPECT_EQ(tile_collision_std_index(0x93, false), 43);
    EXPECT_EQ(tile_collision_std_index(0x92, true), -1);
}

TEST(Collision, LedgesHopAsTheirCodeSays) {
    EXPECT_TRUE(allows_hop(0xA4, DOWN) && allows_hop(0xA4, RIGHT) && allows_hop(0xAC, DOWN));
    EXPECT_FALSE(allows_hop(0xA4, UP) || allows_hop(0xA4, NO_DIRECTION) || allows_hop(0xB3, DOWN));
}

TEST(Collision, NeighboursWallThePlayerIn) {
    struct Case {
        const char* what;
        Surroundings codes;
        int quenloe, others;
    };
    // A neighbour counts by the side that it turns to this cell: 0xB3 is walled below, so above
    // the player it closes FACE_UP; 0xB1 is walled on the left, so it counts on his right but not
    // on his left. With false as second argument, a wall found above, right or left is given as
    // FACE_DOWN.
    const Case cases[] = {
        {"its own side", {.here = 0xB0}, FACE_RIGHT, FACE_RIGHT},
        {"from above", {.here = 0, .above = 0xB3}, FACE_UP, FACE_DOWN},
        {"from below", {.here = 0, .below = 0xB2}, FACE_DOWN, FACE_DOWN},
        {"from the right", {.here = 0, .right = 0xB1}, FACE_RIGHT, FACE_DOWN},
        {"from the left", {.here = 0, .left = 0xC0}, FACE_LEFT, FACE_DOWN},
        {"a wall on the far side", {.here = 0, .left = 0xB1}, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(tile_permissions(c.codes, true), c.quenloe);
        EXPECT_EQ(tile_permissions(c.codes, false), c.others);
    }
}

TEST(Collision, SideWallsHoldThePeopleOfAMap) {
    // The first code is that of the cell being left, the second that of the cell being entered,
    // and they are not judged alike: 0xB0 stops whoever enters it going LEFT, yet not somebody who
    // leaves it going RIGHT.
    EXPECT_TRUE(side_wall_step_blocked(0xB2, 0, DOWN)) << "nobody leaves such a cell";
    EXPECT_FALSE(side_wall_step_blocked(0xB0, 0, RIGHT));
    EXPECT_TRUE(side_wall_step_blocked(0, 0xB0, LEFT)) << "enters through its right side";
    EXPECT_FALSE(side_wall_step_blocked(0, 0xB0, RIGHT));
    EXPECT_FALSE(side_wall_step_blocked(0xB2, 0, NO_DIRECTION));
}

TEST(Collision, SomeCellsMoveThePlayer) {
    struct Case {
        int code;
        ForcedAction action;
    };
    // Empty braces mean that the cell leaves the player alone. Codes with the same high digit can
    // differ: 0x44 moves him down, 0x40 does not move him.
    const Case cases[] = {
        {0x3B, {ForcedAction::WALK, DOWN}},
        {0x31, {ForcedAction::WALK, LEFT}},
        {0x40, {}},
        {0x44, {ForcedAction::WALK, DOWN}},
        {0x50, {ForcedAction::WALK, RIGHT}},
        {0x54, {}},
        {0x71, {ForcedAction::WALK, DOWN}},
        {0x70, {}},
        {0x24, {ForcedAction::FORCE_TURN}},
        {-1, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.code);
        EXPECT_EQ(forced_action(c.code), c.action);
    }
    EXPECT_TRUE(is_warp_tile(0x70) && is_warp_tile(0x68) && !is_warp_tile(0x61));
    EXPECT_EQ(directional_warp_direction(0x76), LEFT);
    EXPECT_FALSE(is_directional_warp(0x71));
}

TEST(Collision, Gen1JudgesByTiles) {
    Gen2WorldTileset tileset;
    tileset.number = 5;
    tileset.passable_tiles = {1, 50};
    EXPECT_EQ(gen1_permission(nullptr, 1), WALL_TILE);
    EXPECT_EQ(gen1_permission(&tileset, -1), WALL_TILE);
    EXPECT_EQ(gen1_permission(&tileset, 50), LAND_TILE);
    // Tile 50 is passable and was land until now; in a tileset with water it becomes water, unless
    // the last argument is true. Tile 2 is not in the list and stays a wall.
    tileset.water = true;
    EXPECT_EQ(gen1_permission(&tileset, 50), WATER_TILE) << "a shore";
    EXPECT_EQ(gen1_permission(&tileset, 50, true), LAND_TILE) << "not there in the third edition";
    EXPECT_EQ(gen1_permission(&tileset, 2), WALL_TILE);

    // The order of the two tiles does not matter, but the tileset does: 3 blocks this pair, 17
    // does not.
    EXPECT_TRUE(gen1_pair_blocked(3, 46, 48, false) && gen1_pair_blocked(3, 48, 46, false));
    EXPECT_FALSE(gen1_pair_blocked(3, 46, 48, true) || gen1_pair_blocked(17, 46, 48, false));

    EXPECT_TRUE(gen1_allows_hop(0, 44, 55, DOWN));
    EXPECT_FALSE(gen1_allows_hop(1, 44, 55, DOWN) || gen1_allows_hop(0, 44, 55, LEFT));
    EXPECT_EQ(gen1_ledge_direction(0, 39), FACING_LEFT);
    EXPECT_EQ(gen1_ledge_direction(1, 39), -1);

    EXPECT_TRUE(gen1_is_warp_tile(0, 27) && !gen1_is_warp_tile(14, 27));
    EXPECT_TRUE(gen1_is_door_tile(23, 59) && !gen1_is_door_tile(1, 26));
    EXPECT_TRUE(gen1_is_warp_carpet(UP, 92) && !gen1_is_warp_carpet(DOWN, 92));
}

} // namespace
} // namespace tavrel
