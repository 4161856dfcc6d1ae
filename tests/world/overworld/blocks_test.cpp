/*
 * Checks which block is drawn at a place: the map's own, that of a neighbour beyond the edge, or
 * the border block where neither counts. Most maps are fields of one letter, so the block number
 * tells which map a place belongs to. Blocks are looked up by block coordinates, while field
 * sizes, offsets and the player's place are in cells, two to a block.
 */
#include "game/world/overworld/ground/blocks.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/placements.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

constexpr MapId NORTH{1, 2}, FAR_NORTH{1, 3};

Record connection(const char* direction, MapId map, int length = 0, int x_offset = 0) {
    return {{"direction", direction}, {"map_group", map.group}, {"map_number", map.number},
            {"length", length},       {"x_offset", x_offset},   {"y_offset", 0}};
}

std::vector<std::string> field(int width, int height, char letter) {
    return std::vector<std::string>(height, std::string(width, letter));
}

TEST(Blocks, ShowConnectedMapsBeyondTheEdge) {
    struct Case {
        const char* what;
        int length, x_offset, x;
        bool shown;
    };
    // An offset of 4 cells moves the northern map two blocks to the left; with length 2 the strip
    // covers columns -2 and -1, so 0 is border again. An offset of 20 would begin at -10, but the
    // strip starts at -3.
    const Case cases[] = {
        {"a length of 0 shows all of the map", 0, 0, 0, true},
        {"a strip begins at the offset", 2, 4, -2, true},
        {"and ends with its length", 2, 4, 0, false},
        {"it never begins before the third block", 2, 20, -3, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country
            .map(HERE, field(8, 8, '.'),
                 {{"connections", List{connection("north", NORTH, c.length, c.x_offset)}}})
            .map(NORTH, field(40, 8, 'w'))
            .open(HERE, {0, 0});
        const int grass = country.block("wwww"), border = country->map->border_block;
        EXPECT_EQ(drawn_block_for(country.data(), *country->map, {c.x, -1}),
                  c.shown ? grass : border);
        // The northern map is four blocks high and would still have a row here, so the border
        // comes from the limit on depth and not from the map's end.
        EXPECT_EQ(drawn_block_for(country.data(), *country->map, {c.x, -4}), border) << "too deep";
    }
}

TEST(Blocks, PreferTheLastConnectionAndTheBorderToBlockZero) {
    SmallWorld country;
    country
        .map(HERE, field(4, 4, '.'),
             {{"connections", List{connection("north", NORTH), connection("north", FAR_NORTH)}},
              {"blocks", List{0, 1, 1, 1}}})
        .map(NORTH, field(4, 4, 'w'))
        .map(FAR_NORTH, field(4, 4, '~'))
        .open(HERE, {0, 0});
    EXPECT_EQ(drawn_block_for(country.data(), *country->map, {0, -1}), country.block("~~~~"));
    EXPECT_EQ(drawn_block_for(country.data(), *country->map, {0, 0}), country->map->border_block);
    // This asks for the map's own tiles and gets -1 outside, while the window below looks beyond
    // the edge.
    EXPECT_EQ(tile_index_at(*country, {0, -1}), -1);
    EXPECT_EQ(tile_indices_in_window(*country, {0, -1}, {1, 1}),
              (std::vector<int>{country.block("~~~~")}));
}

TEST(Blocks, EraseRowsOfTheScreen) {
    SmallWorld country("tarsel");
    country.map({0, 1}, field(8, 8, '.')).open({0, 1}, {4, 4});
    erase_screen_rows(*country, 2, 2, 7);
    erase_screen_rows(*country, 2, 2, 8);
    // Both calls erase the same rows, so the second replaces the entries of the first and adds
    // none.
    ASSERT_EQ(country->changes.screen_tiles.size(), 64u);
    EXPECT_EQ(country->changes.screen_tiles.at({0, 2}), 8);
}

TEST(Placements, AddUpTheWaysToNeighbours) {
    SmallWorld country;
    country.map(HERE, field(8, 8, '.'), {{"connections", List{connection("north", NORTH, 0, 4)}}})
        .map(NORTH, field(4, 6, 'w'),
             {{"connections",
               List{connection("south", HERE), connection("north", FAR_NORTH, 0, -3)}}})
        .map(FAR_NORTH, field(4, 4, '~'))
        .open(HERE, {0, 0});
    const auto& placed = map_placements(*country);
    ASSERT_EQ(placed.size(), 2u) << "the map itself is not among them";
    // NORTH is 6 cells high, thus 3 blocks. FAR_NORTH goes up 2 more, and its offset of -3 cells
    // counts as two blocks to the right: -2 + 2 = 0 and -3 - 2 = -5.
    EXPECT_EQ(placed[0].origin, (Cell{-2, -3}));
    EXPECT_EQ(placed[1].origin, (Cell{0, -5}));
    EXPECT_EQ(expanded_block_at(*country, {0, -5}).number, country.block("~~~~"));
    EXPECT_EQ(expanded_block_at(*country, {9, 9}).number, country->map->border_block);
    EXPECT_EQ(placements_around(country.data(), *country->map, 1).size(), 1u);
}

TEST(CameraReach, EndsWhereThePlayerCanNeverBeNear) {
    SmallWorld country;
    std::vector<std::string> rows = field(40, 4, '.');
    for (std::string& row : rows) {
        // The wall crosses all rows, so from column 0 the player gets no further than cell 9.
        // Block 7 covers cells 14 and 15, block 8 begins with cell 16.
        row[10] = '#';
    }
    country.map(HERE, rows, {{"environment", 3}}).open(HERE, {0, 0});
    EXPECT_TRUE(camera_reaches(*country, {7, 0})) << "five cells behind the wall are seen";
    EXPECT_FALSE(camera_reaches(*country, {8, 0}));
    EXPECT_EQ(expanded_block_at(*country, {8, 0}).number, country->map->border_block);
    const int revision = camera_reach_revision(*country);
    // Asking again without a move must not count as a change.
    EXPECT_EQ(camera_reach_revision(*country), revision);

    country->player.cell = {12, 0}; // a warp within the map
    EXPECT_TRUE(camera_reaches(*country, {8, 0}));
    EXPECT_GT(camera_reach_revision(*country), revision);
}

} // namespace
} // namespace tavrel
