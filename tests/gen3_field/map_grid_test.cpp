/*
 * Tests the block grid that surrounds a map with a border and the edges of its neighbours, and the
 * camera that moves over it and from one map into the next. Grid cells count from the corner of
 * the border, so a map's own cell (0, 0) is {7, 7}; camera positions count from the map's own
 * corner, and `on_grid` turns these into grid cells. When a move crosses an edge, the camera takes
 * on the neighbour's id, a position within it and a grid to match.
 */
#include "game/gen3/world/behaviors.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

/// Cells that tell by their behaviour where they come from: '0' to '9' and 'a' to 'z'.
TestFieldMap numbered(MapId id, std::vector<std::string> rows) {
    TestFieldMap map(id, std::move(rows));
    // Digits give 100 to 109 and `a` to `v` give 120 to 141, so a behaviour read from the grid
    // names the letter, and with it the row and column, that it came from.
    for (char letter = '0'; letter <= '9'; ++letter) {
        map.letters[letter] = {.behavior = 100 + letter - '0'};
    }
    for (char letter = 'a'; letter <= 'v'; ++letter) {
        map.letters[letter] = {.behavior = 120 + letter - 'a'};
    }
    return map;
}

TEST(Gen3MapGrid, SurroundsAMapWithItsBorder) {
    const TestField field("falvik", {meadow(20, 20)});
    const Gen3MapGrid& grid = *field.camera->grid;
    // The border adds 15 columns and 14 rows, 7 of each before the map: the last map cell is at 19
    // + 7 = 26 both ways.
    EXPECT_EQ(grid.width(), 35);
    EXPECT_EQ(grid.height(), 34);
    EXPECT_EQ(grid.collision_at({7, 7}), 0);
    EXPECT_EQ(grid.elevation_at({26, 26}), 3);
    EXPECT_EQ(grid.side_at({26, 26}), Gen3Side::NONE);

    EXPECT_EQ(grid.block_at({3, 3}), Gen3MapGrid::UNDEFINED);
    EXPECT_EQ(grid.collision_at({3, 3}), 1);
    EXPECT_EQ(grid.elevation_at({3, 3}), 0);
    EXPECT_EQ(grid.side_at({3, 3}), Gen3Side::INVALID);
    EXPECT_EQ(grid.collision_at({-1, 10}), 3) << "beyond the grid lies the border";
    EXPECT_EQ(grid.side_at({-1, 10}), Gen3Side::INVALID);
}

TEST(Gen3MapGrid, ShowsTheEdgesOfItsNeighbours) {
    TestFieldMap home = numbered({0, 0}, {"....", "....", "...."});
    const TestFieldMap south = numbered({0, 1}, {"0123456789", "abcdefghij"});
    const TestFieldMap east = numbered({0, 2}, {"0a", "1b", "2c", "3d"});
    home.events.connections = {
        {Gen3Side::SOUTH, -2, {0, 1}}, {Gen3Side::EAST, 1, {0, 2}}, {Gen3Side::DIVE, 0, {0, 1}}};
    const TestField field("hadrune", {home, south, east});
    const Gen3MapGrid& grid = *field.camera->grid;
    // The south map starts two columns left of home: 7 - 2 = 5 is its column 0, and {7, 11} is
    // column 2 of its second row, `c`, which is 122.
    EXPECT_EQ(grid.behavior_at({5, 10}), 100) << "two columns further left";
    EXPECT_EQ(grid.behavior_at({7, 11}), 122);
    EXPECT_EQ(grid.side_at({7, 10}), Gen3Side::SOUTH);
    // The east map follows the four home columns, at 7 + 4 = 11, one row down: its row 0 is at 8,
    // and {11, 7} above it belongs to no neighbour.
    EXPECT_EQ(grid.behavior_at({11, 8}), 100) << "a row further down";
    EXPECT_EQ(grid.behavior_at({12, 9}), 121);
    EXPECT_EQ(grid.side_at({11, 8}), Gen3Side::EAST);
    EXPECT_EQ(grid.side_at({11, 7}), Gen3Side::INVALID);
    EXPECT_EQ(grid.side_at({-1, 8}), Gen3Side::INVALID);

    // A neighbour that begins far to the left is cut on both sides.
    home.events.connections = {{Gen3Side::NORTH, -9, {0, 1}}};
    const TestField far("hadrune", {home, numbered({0, 1}, {"0123456789abcdefghijklmnopqrstuv"})});
    // Column 0 would be at 7 - 9 = -2, so the grid's first column shows column 2, and its last,
    // 18, shows column 20, `k`, which is 130.
    EXPECT_EQ(far.camera->grid->behavior_at({0, 6}), 102);
    EXPECT_EQ(far.camera->grid->behavior_at({18, 6}), 130);
}

TEST(Gen3MapGrid, IsChangedInPlace) {
    const TestField field("falvik", {meadow()});
    Gen3MapGrid& grid = *field.camera->grid;
    // The top four bits, the elevation, are not taken over here, while the collision bits and the
    // metatile are. `set_metatile_entry` below replaces the elevation too.
    grid.set_metatile_id({8, 8}, 0xF000 | Gen3MapGrid::COLLISION_MASK | 33);
    EXPECT_EQ(grid.behavior_at({8, 8}), 33);
    EXPECT_EQ(grid.collision_at({8, 8}), 3);
    EXPECT_EQ(grid.elevation_at({8, 8}), 3) << "keeps its height";
    grid.set_impassable({8, 8}, false);
    EXPECT_EQ(grid.collision_at({8, 8}), 0);
    grid.set_metatile_entry({8, 8}, 0x4005);
    EXPECT_EQ(grid.elevation_at({8, 8}), 4);
    grid.set_metatile_entry({-1, 0}, 5);
}

TEST(Gen3FieldCamera, StepsOnTheFirstPixelOfACell) {
    const TestField field("falvik", {meadow()}, {5, 5});
    Gen3FieldCamera& camera = *field.camera;
    std::vector<int> steps;
    for (int frame = 1; frame <= 33; ++frame) {
        // Each call moves by one pixel and returns a cell step only when the first pixel of a new
        // cell is entered. After 33 pixels, two cells and one pixel, `pos` is already three cells
        // on; one pixel back makes it two.
        if (camera.update({0, 1}) != Cell()) {
            steps.push_back(frame);
        }
    }
    EXPECT_EQ(steps, (std::vector{1, 17, 33}));
    EXPECT_EQ(camera.pos, (Cell{5, 8}));
    EXPECT_EQ(camera.screen_origin(), (Point{5 * 16, 5 * 16 + 33 + 40})) << "pixel by pixel";
    EXPECT_EQ(camera.update({0, -1}), (Cell{0, -1})) << "one pixel back";
    EXPECT_EQ(camera.pos, (Cell{5, 7}));
    EXPECT_EQ(camera.sprite_coord_offset(), (Point{0, -32 - 40}));
    // What is placed by its cell stands where its pixels are.
    EXPECT_EQ(camera.sprite_position({9, 9}) + camera.sprite_coord_offset(),
              (pixels_of({9, 9}) - camera.screen_origin()));
}

TEST(Gen3FieldCamera, CrossesIntoTheNextMap) {
    TestFieldMap home = meadow(6, 6);
    home.events.connections = {{Gen3Side::EAST, 0, {0, 1}}, {Gen3Side::NORTH, 3, {0, 2}}};
    TestFieldMap east({0, 1}, std::vector<std::string>(6, "wwwwww"));
    east.events.connections = {{Gen3Side::WEST, 0, {0, 0}}};
    TestFieldMap north({0, 2}, std::vector<std::string>(9, "ssssss"));
    {
        const TestField field("falvik", {home, east, north}, {5, 2});
        Gen3FieldCamera& camera = *field.camera;
        camera.grid->set_metatile_entry(on_grid({5, 2}), 0x3021);
        camera.grid->set_metatile_entry({5, 4}, 0x3022); // at the left edge of the view
        EXPECT_TRUE(camera.move({1, 0}));
        EXPECT_EQ(camera.map_id(), (MapId{0, 1}));
        EXPECT_EQ(camera.pos, (Cell{0, 2}));
        EXPECT_EQ(camera.shift(), (Cell{6, 0}));
        EXPECT_EQ(camera.grid->behavior_at(on_grid({-1, 2})), 33) << "changed ground comes along";
        EXPECT_EQ(camera.grid->metatile_id_at({-1, 4}), 0x22) << "still seen during the step";
        EXPECT_NE(camera.grid->collision_at({-1, 4}), 0);
        EXPECT_FALSE(camera.move({1, 0}));
        EXPECT_FALSE(camera.crossed());
    }
    const TestField field("falvik", {home, east, north}, {4, 0});
    EXPECT_TRUE(field.camera->move({0, -1}));
    // Column 4 less the connection's offset 3 is 1, and the row above home is the last of nine, 8.
    // The shift is what to subtract from old coordinates: {4, -1} less {3, -9} is {1, 8}.
    EXPECT_EQ(field.camera->pos, (Cell{1, 8}));
    EXPECT_EQ(field.camera->shift(), (Cell{3, -9}));

    const TestField edge("falvik", {home, east, north}, {0, 0});
    EXPECT_FALSE(edge.camera->can_move(WEST));
    EXPECT_TRUE(edge.camera->can_move(EAST));
    EXPECT_FALSE(edge.camera->move({0, -1})) << "the neighbour begins further right";
    // Grid column 12 is map column 5, below the north map that begins at 3; grid column 9 is map
    // column 2, just before it.
    EXPECT_EQ(edge.camera->connection_at({12, 6})->map, (MapId{0, 2}));
    EXPECT_EQ(edge.camera->connection_at({9, 6}), nullptr);
}

/// Home with the east beside it. North of the east, and south of home, lie others.
TEST(Gen3FieldCamera, FindsEachMapsOwnNeighboursAtACorner) {
    TestFieldMap home = meadow(6, 6), east = meadow(6, 6), north = meadow(6, 9),
                 south = meadow(6, 9);
    east.events.id = {0, 1};
    north.events.id = {0, 2};
    south.events.id = {0, 3};
    south.rows.assign(9, "ssssss");
    home.events.connections = {{Gen3Side::EAST, 0, {0, 1}}, {Gen3Side::SOUTH, 0, {0, 3}}};
    east.events.connections = {{Gen3Side::WEST, 0, {0, 0}}, {Gen3Side::NORTH, 0, {0, 2}}};
    const TestField field("falvik", {home, east, north, south}, {5, 2});
    Gen3FieldCamera& camera = *field.camera;
    // Ground can still be shown that no neighbour of the current map holds, so a cell must also
    // have a valid side to count as free.
    const auto is_free = [&](Cell cell) {
        return camera.grid->collision_at(on_grid(cell)) == 0 &&
               camera.grid->side_at(on_grid(cell)) != Gen3Side::INVALID;
    };
    EXPECT_TRUE(is_free({5, 6}));
    ASSERT_TRUE(camera.move({1, 0}));
    EXPECT_TRUE(is_free({0, -1})) << "home knows nothing there";
    // Home's {5, 6} is {-1, 6} when seen from the east map. It lies in the south map, which is not
    // among the east's connections.
    EXPECT_EQ(camera.grid->behavior_at(on_grid({-1, 6})), Gen3Behavior::SAND) << "still seen";
    EXPECT_FALSE(is_free({-1, 6})) << "but not the east's";
    EXPECT_TRUE(is_free({-1, 5}));

    ASSERT_TRUE(camera.move({-1, 0}));
    EXPECT_TRUE(is_free({5, 6}));
    EXPECT_TRUE(is_free({5, 5}));
    EXPECT_FALSE(is_free({6, -1}));
}

TEST(Gen3FieldCamera, TellsNeighboursOnTheSameSideApart) {
    TestFieldMap home = meadow(20, 10), left = meadow(10, 10), right = meadow(10, 10);
    left.events.id = {0, 1};
    right.events.id = {0, 2};
    home.events.connections = {{Gen3Side::SOUTH, 0, {0, 1}}, {Gen3Side::SOUTH, 10, {0, 2}}};
    for (const auto& [column, map] : {std::pair{9, 1}, std::pair{10, 2}}) {
        const TestField field("falvik", {home, left, right}, {column, 9});
        EXPECT_TRUE(field.camera->move({0, 1}));
        EXPECT_EQ(field.camera->map_id(), (MapId{0, map}));
        EXPECT_EQ(field.camera->pos, (Cell{column % 10, 0}));
    }
}

TEST(Gen3FieldCamera, StaysWhereTheNextMapCannotBeOpened) {
    TestFieldMap home = meadow(6, 6);
    home.events.connections = {{Gen3Side::EAST, 0, {0, 1}}};
    TestGameBuilder cartridge = field_cartridge("falvik", {home, TestFieldMap({0, 1}, {"w"})});
    // Changes the neighbour's record before the cartridge is built, so that the connection exists
    // but the map behind it fails to open.
    cartridge.record(RomCache::WORLD_MAPS)["0:1"].as_object()["layout_offset"] = 1;
    const TestGame game = cartridge.build();
    const auto camera = Gen3FieldCamera::open(game->gen3_field(), {0, 0}, {5, 0});
    camera->grid->set_metatile_entry({13, 7}, 0); // a stretch of its border that can be walked on
    const Point origin = camera->screen_origin();
    EXPECT_EQ(camera->update({1, 0}), Cell());
    EXPECT_TRUE(camera->stopped());
    // Neither a cell nor a pixel: the picture must not run ahead of the position when a crossing
    // fails.
    EXPECT_EQ(camera->screen_origin(), origin);
    EXPECT_EQ(camera->map_id(), (MapId{0, 0}));
    camera->update({-1, 0});
    EXPECT_FALSE(camera->stopped());
}

} // namespace
} // namespace tavrel
