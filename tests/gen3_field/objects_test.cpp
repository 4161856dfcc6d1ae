/*
 * Checks the life of objects on the map: when they appear and leave, who they are, how they freeze
 * and obey held actions, and what keeps them out of a cell. They come from the map's event list
 * through spawn_in_view() or straight from the fixture's add(), and are found again by local id
 * and map together. Flags decide whether a listed object shows, and removal sets them, so several
 * tests read and set the same flags. Cells on the grid are shifted by 7 from those on the map: {3,
 * 4} becomes {10, 11}.
 */
#include "game/gen3/field/events/berry_trees.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using Objects = Gen3ObjectEvents;

TEST(Gen3Objects, AppearInTheView) {
    TestFieldMap map = meadow(30, 30);
    // Graphics 242 is looked up in the variable at VAR_OBJ_GFX_ID_0 + 2, and elevation 19 comes
    // out as 3, its low four bits. Column 10 and row 9 are still in view, column 11 and row 10 are
    // not.
    map.events.objects = {
        {.local_id = 1, .graphics_id = 242, .cell = {3, 4}, .elevation = 19, .movement_type = 8},
        {.local_id = 2, .cell = {11, 0}, .movement_type = 8},
        {.local_id = 3, .cell = {10, 9}, .movement_type = 2, .movement_range = {0, 3}, .flag = 60},
        {.local_id = 4, .cell = {0, 10}, .movement_type = 8},
    };
    TestField field("falvik", {map});
    field.events->var_set(Gen3EventData::VAR_OBJ_GFX_ID_0 + 2, 33);
    field.events->flag_set(60);
    field.objects.spawn_in_view();
    const MapId id{0, 0};
    const Gen3Object* man = field.objects.by_identity(1, id);
    ASSERT_NE(man, nullptr);
    EXPECT_EQ(man->current, (Cell{10, 11}));
    EXPECT_EQ(man->graphics_id, 33) << "by a variable";
    EXPECT_EQ(man->current_elevation, 3);
    EXPECT_EQ(field.objects.by_identity(2, id), nullptr) << "a column too far";
    EXPECT_EQ(field.objects.by_identity(3, id), nullptr) << "hidden";
    EXPECT_EQ(field.objects.by_identity(4, id), nullptr) << "a row too far";

    field.events->flag_clear(60);
    field.objects.spawn_in_view();
    EXPECT_EQ(field.objects.by_identity(3, id)->movement_range, (Cell{1, 3}))
        << "who wanders needs room";
    EXPECT_EQ(field.objects.spawn(map.events.objects[0], id), -1) << "it is there";

    // Those out of sight leave unless they come from here; the player never does.
    Gen3Object& player = field.add_player({0, 0});
    // The camera is moved by hand, so follow_camera() has to clear away what the new view leaves
    // behind.
    field.camera->pos = {12, 12};
    field.objects.follow_camera();
    EXPECT_EQ(field.objects.by_identity(1, id), nullptr);
    EXPECT_TRUE(player.active);
}

TEST(Gen3Objects, HideForGoodWhenRemoved) {
    TestFieldMap map = meadow();
    map.events.objects = {{.local_id = 1, .cell = {3, 4}, .flag = 70}, {.local_id = 2}};
    TestField field("thessol", {map});
    field.objects.spawn_in_view();
    field.objects.remove(1, {0, 0});
    field.objects.remove(2, {0, 0});
    EXPECT_TRUE(field.events->flag_get(70));
    // Object 2 has no flag. Flag 0 means none, and removal must not set it.
    EXPECT_FALSE(field.events->flag_get(0));
    EXPECT_EQ(field.objects.by_identity(1, {0, 0}), nullptr);
    EXPECT_EQ(field.objects.by_identity(2, {0, 0}), nullptr);
}

TEST(Gen3Objects, ComeAsClonesFromOtherMaps) {
    TestFieldMap map = meadow(30, 30), other({0, 1}, {"."});
    other.events.objects = {{.local_id = 5, .graphics_id = 20, .movement_type = 9, .flag = 90}};
    // Rows of the other map count from 1, so target_row 1 is its first object, although that has
    // local id 5. The clone gives the cell; identity, graphics and flag come from the target.
    map.events.objects = {{.local_id = 1,
                           .graphics_id = 21,
                           .kind = Gen3EventFormat::CLONE,
                           .cell = {4, 5},
                           .target = {0, 1},
                           .target_row = 1},
                          {.local_id = 2,
                           .kind = Gen3EventFormat::CLONE,
                           .cell = {4, 6},
                           .target = {0, 1},
                           .target_row = 7}};
    TestField field("hadrune", {map, other});
    EXPECT_EQ(field.objects.template_by_id(1, {0, 0})->flag, 90);
    field.objects.spawn_in_view();
    const Gen3Object* clone = field.objects.by_identity(5, {0, 1});
    ASSERT_NE(clone, nullptr) << "it is who it is on the other map";
    EXPECT_EQ(clone->current, on_grid({4, 5}));
    EXPECT_EQ(clone->facing, WEST);
    EXPECT_EQ(clone->graphics_id, 20);
    EXPECT_EQ(field.objects.by_identity(2, {0, 0}), nullptr) << "there is no such row";
}

TEST(Gen3Objects, ObstaclesKeepAwayFromSeams) {
    TestFieldMap map = meadow(40, 40);
    map.events.objects = {{.local_id = 1, .graphics_id = 96, .cell = {5, 12}, .flag = 20}};
    struct Case {
        const char* what;
        Cell pos;
        int type, graphics;
        bool there;
    };
    // Each case after the first changes one thing: the graphics, the map type or the column of the
    // camera. All three have to fit before the obstacle is held back.
    for (const Case& c :
         {Case{"beside the seam", {0, 5}, 3, 96, false}, Case{"somebody else", {0, 5}, 3, 50, true},
          Case{"indoors", {0, 5}, 8, 96, true}, Case{"further in", {1, 5}, 3, 96, true}}) {
        SCOPED_TRACE(c.what);
        map.events.type = c.type;
        map.events.objects[0].graphics_id = c.graphics;
        TestField field("wenthal", {map}, c.pos);
        field.objects.spawn_in_view();
        EXPECT_EQ(field.objects.by_identity(1, {0, 0}) != nullptr, c.there);
        // An obstacle held back also gets its flag set, so it stays hidden when the camera moves
        // on.
        EXPECT_EQ(field.events->flag_get(20), !c.there);
    }
}

TEST(Gen3Objects, MoveAlongWhenTheCameraCrosses) {
    TestFieldMap home = meadow(6, 20), east({0, 1}, std::vector<std::string>(20, "wwwwwwwwwwww"));
    home.events.connections = {{Gen3Side::EAST, 0, {0, 1}}};
    east.events.connections = {{Gen3Side::WEST, 0, {0, 0}}};
    east.events.objects = {{.local_id = 1, .cell = {2, 5}}};
    TestField field("falvik", {home, east}, {5, 5});
    Gen3Object& player = field.add_player({5, 5});
    // Flag 3 must not outlast the change of map.
    field.events->flag_set(3);
    // The camera crosses first; cross_seam() and follow_camera() then bring the objects along and
    // fill the new view, in that order.
    field.camera->move({1, 0});
    field.objects.cross_seam();
    field.objects.follow_camera();
    // Home is 6 cells wide, so column 5 there is 5 - 6 = -1 on the east map. The player has not
    // stepped yet and stands just outside the new map.
    EXPECT_EQ(player.current, on_grid({-1, 5}));
    EXPECT_EQ(player.pixel_position, pixels_of(player.current));
    EXPECT_NE(field.objects.by_identity(1, {0, 1}), nullptr);
    EXPECT_FALSE(field.events->flag_get(3));
}

TEST(Gen3Objects, FreezeOnceTheirStepIsOver) {
    TestFieldMap map = meadow();
    TestField field("falvik", {map});
    Gen3Object& idle = field.add({.local_id = 1, .cell = {3, 3}, .movement_type = 8});
    Gen3Object& walker =
        field.add({.local_id = 2, .cell = {5, 5}, .movement_type = 25, .movement_range = {0, 3}});
    Gen3Object& player = field.add_player({8, 8});
    // A step takes 16 frames. After 4 of them the walker is between two cells, so its freeze waits
    // until the other 12 have passed.
    field.run(4);
    field.objects.freeze_except_player();
    EXPECT_TRUE(idle.frozen);
    EXPECT_FALSE(player.frozen);
    field.run(12);
    EXPECT_TRUE(walker.frozen);
    EXPECT_EQ(walker.pixel_position, pixels_of(on_grid({5, 4})));
    field.run(20);
    EXPECT_EQ(walker.pixel_position, pixels_of(on_grid({5, 4})));
    EXPECT_FALSE(Objects::freeze(idle)) << "it is frozen";
    EXPECT_TRUE(field.objects.hold(walker, field.action(Gen3Action::WALK, EAST)))
        << "scripts can move it";
    EXPECT_FALSE(Objects::freeze(walker)) << "it has something to do";
    field.run(16);
    // The finished action is taken away before the thaw, so that the walker's own movement type
    // steers it again. 17 frames are enough to see it leave {6, 4}.
    Objects::clear_held(walker);
    field.objects.unfreeze_all();
    field.run(17);
    EXPECT_NE(walker.current, on_grid({6, 4}));
}

TEST(Gen3Objects, AreKeptOutOfCells) {
    // The cases below name cells by column and row: 4 is at {3, 2}, F at {4, 2}, b at {4, 3} and u
    // at {1, 4}.
    TestFieldMap map({0, 0}, {"....#....", ".........", ",..4F....", "....b....", ".u......."});
    map.letters['4'] = {.elevation = 4};
    map.letters['F'] = {.elevation = 15};
    map.letters['b'] = {.behavior = 53}; // closed to the north and west
    map.letters['u'] = {.behavior = 192};
    struct Case {
        const char* what;
        Cell from;
        Gen3Direction way;
        Gen3Collision tolquay, hawe;
    };
    using enum Gen3Collision;
    const Case cases[] = {
        {"free", {1, 1}, EAST, NONE, NONE},
        {"nowhere", {1, 1}, NOWHERE, IMPASSABLE, IMPASSABLE},
        {"a diagonal", {1, 1}, SOUTH_EAST, IMPASSABLE, IMPASSABLE},
        {"a wall", {4, 1}, NORTH, IMPASSABLE, IMPASSABLE},
        {"the edge of the map", {0, 1}, WEST, IMPASSABLE, IMPASSABLE},
        {"too high", {2, 2}, EAST, ELEVATION_MISMATCH, ELEVATION_MISMATCH},
        {"a bridge", {4, 1}, SOUTH, NONE, NONE},
        {"any height", {1, 2}, WEST, NONE, NONE},
        {"out over a closed side", {4, 3}, WEST, IMPASSABLE, IMPASSABLE},
        {"out over an open one", {4, 3}, EAST, NONE, NONE},
        {"in over a closed side", {3, 3}, EAST, IMPASSABLE, IMPASSABLE},
        {"in over an open one", {5, 3}, WEST, NONE, NONE},
        {"closed in Tolquay only", {1, 3}, SOUTH, IMPASSABLE, NONE},
        {"somebody", {7, 2}, NORTH, OBJECT_EVENT, OBJECT_EVENT},
        {"where somebody leaves", {8, 0}, SOUTH, OBJECT_EVENT, OBJECT_EVENT},
    };
    for (const char* edition : {"thessol", "hadrune"}) {
        TestField field(edition, {map});
        Gen3Object& other =
            field.add({.local_id = 9, .cell = {7, 1}, .elevation = 3, .movement_type = 8});
        // The other one stands on {7, 1} and is still leaving {8, 1}; both cells count as taken.
        other.previous = on_grid({8, 1});
        for (const Case& c : cases) {
            SCOPED_TRACE(c.what);
            Gen3Object& object =
                field.add({.local_id = 1, .cell = c.from, .elevation = 3, .movement_type = 8});
            // Whether an object may leave a cell depends on what it stands on. No frame runs here,
            // so that is filled in by hand.
            object.current_behavior = field.camera->grid->behavior_at(object.current);
            const Cell cell = next_cell(object.current, c.way);
            const Gen3Collision wanted = edition == std::string("hadrune") ? c.hawe : c.tolquay;
            EXPECT_EQ(field.objects.collision_at(object, cell, c.way), wanted);
            // Each reason has its own bit, shifted by the enumerator's value less one: the first
            // reason gives 1, the second 2.
            EXPECT_EQ(field.objects.collision_flags_at(object, cell, c.way),
                      wanted == NONE ? 0 : 1 << (static_cast<int>(wanted) - 1));
            // The next case adds local id 1 again, and a second object of the same identity would
            // not be spawned.
            field.objects.remove(1, {0, 0});
        }
        Gen3Object& bound = field.add(
            {.local_id = 1, .cell = {3, 0}, .movement_type = 8, .movement_range = {1, 0}});
        EXPECT_EQ(field.objects.collision_at(bound, on_grid({5, 0}), EAST), OUTSIDE_RANGE);
        // Row 9 is off the map, and column 5 is two cells from column 3 with a range of 1. Both
        // reasons apply at once, so both bits are set: 1 + 2 = 3.
        EXPECT_EQ(field.objects.collision_flags_at(bound, on_grid({5, 9}), EAST), 3);
        EXPECT_EQ(field.objects.collision_at(bound, on_grid({3, 9}), SOUTH), IMPASSABLE)
            << "no limit on that axis";
    }
}

TEST(Gen3Objects, ABoulderFallsOrSetsSomethingOff) {
    TestFieldMap map({0, 0}, {"Ht."});
    map.letters['H'] = {.behavior = 102};
    map.letters['t'] = {.behavior = 32};
    // trainer_type holds the number of a second flag, 200, which hides the boulder one floor
    // below. Falling sets the boulder's own flag 61 and clears this one.
    map.events.objects = {{.local_id = 1, .trainer_type = 200, .flag = 61}};
    map.events.coords = {{.cell = {1, 0}, .script = 900}, {.cell = {2, 0}, .script = 901}};
    for (const char* edition : {"hadrune", "falvik"}) {
        TestField field(edition, {map});
        const bool falls = edition == std::string("hadrune");
        field.events->flag_set(200);
        field.objects.spawn_in_view();
        Gen3Object& boulder = *field.objects.by_identity(1, {0, 0});
        boulder.current = on_grid({1, 0});
        const Gen3Requests scripts = field.objects.boulder_landing(boulder);
        EXPECT_EQ(scripts.size(), falls ? 1u : 0u);
        // A boulder that falls is removed, but the reference still points at its place among the
        // objects, so active can be read afterwards.
        boulder.current = on_grid({0, 0});
        const Gen3Requests requests = field.objects.boulder_landing(boulder);
        EXPECT_EQ(boulder.active, !falls);
        EXPECT_EQ(field.events->flag_get(61), falls);
        EXPECT_EQ(field.events->flag_get(200), !falls) << "it appears one floor below";
        if (falls) {
            EXPECT_EQ(scripts.at(0).script, 900);
            EXPECT_EQ(requests.at(0).name, "fall");
        }
    }
}

} // namespace
} // namespace tavrel
