/*
 * Runs whole fields on small maps by feeding them buttons frame by frame, then checks where people
 * stand, what scripts have set and what was requested. A test describes maps and scripts, builds a
 * game from them and opens a Gen3Field on it; advance_frame() does all the rest. Cells come in two
 * counts: player_cell() and the templates count from the corner of the map, while an object's
 * current cell counts on the grid, with on_grid() or Gen3MapGrid::CORNER between them. A walked
 * cell takes 16 frames, and player_cell() names the new cell from the start of the step.
 */
#include "game/gen3/field/gen3_field.h"

#include <set>

#include "game/core/random.h"
#include "game/gen3/field/events/berry_trees.h"
#include "game/gen3/world/behaviors.h"
#include "test_game/test_field_scripts.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

constexpr MapId TOWN{0, 0}, ROAD{0, 1}, HOUSE{1, 0};
constexpr int GREETING = 100, ROAD_SCRIPT = 200;

/// A town with a house and a road to the east, played by somebody who only walks.
class Journey : public testing::Test {
protected:
    static TestGame country() {
        TestFieldMap town(TOWN, {"........", "..D.....", "........", "........"});
        // The offset says where the road's first row lies, two above the town's, so row 2 here is
        // row 4 there. The road must name the opposite offset, 2, for the way back.
        town.events.connections = {{Gen3Side::EAST, -2, ROAD}};
        town.events.warps = {{.cell = {2, 1}, .map = HOUSE}};
        TestFieldMap road(ROAD, std::vector<std::string>(9, std::string(12, '.')));
        road.events.connections = {{Gen3Side::WEST, 2, TOWN}};
        road.events.weather = Gen3Weather::RAIN;
        // An event with no script changes the weather: this one brings the horizontal fog to
        // whoever steps on (4, 4).
        road.events.coords = {{.cell = {4, 4}, .variable = 6}};
        road.events.objects = {{.local_id = 4, .cell = {3, 2}, .movement_type = 8}};
        // This script runs on arrival and moves object 4 from its template's (3, 2) to (3, 1),
        // before anybody looks.
        road.events.scripts = {{.type = 3, .script = ROAD_SCRIPT}};
        TestFieldMap house(HOUSE, {".....", ".....", "..a.."});
        house.letters['a'] = {.behavior = 101};
        house.events.type = 8;
        house.events.warps = {{.cell = {2, 2}, .map = TOWN}};
        house.events.objects = {
            {.local_id = 1, .cell = {2, 1}, .movement_type = 8, .script = GREETING}};
        TestGameBuilder cartridge = field_cartridge("thessol", {town, road, house});
        // The last command fails, and nothing before it undoes the lock, so the field itself has
        // to free everybody. Before that the man is moved off (2, 1), which lets the player walk
        // there afterwards.
        add_field_script(cartridge, GREETING,
                         {"lock", "message @900", "waitmessage", "setobjectxy 1 0 0", "special 7"});
        add_field_script(cartridge, ROAD_SCRIPT, {"setobjectxyperm 4 3 1", "end"});
        add_field_text(cartridge, 900, {0xBB, 0xFF});
        return cartridge.build();
    }

    void SetUp() override {
        field = Gen3Field::open(*game, {TOWN, {2, 2}, NORTH});
        ASSERT_TRUE(field);
    }

    Gen3Requests press(Button button, int frames) {
        Gen3Requests all;
        // The button is held in each frame but new only in the first, as in one long press. NONE
        // becomes two empty lists.
        const std::vector held(button == Button::NONE ? 0 : 1, button);
        for (int frame = 0; frame < frames; ++frame) {
            for (Gen3Request& request :
                 field->advance_frame(held, frame == 0 ? held : std::vector<Button>())) {
                all.push_back(std::move(request));
            }
            // What is seen belongs together.
            const Gen3FieldCamera& camera = field->objects().camera();
            const Gen3Object& player = field->player().object();
            // The middle of the picture less half an object of 16 pixels: 240 / 2 - 8 = 112 and
            // 160 / 2 - 8 = 72. It is checked after each frame, so a camera that lags for one
            // frame at a seam or a door is found.
            EXPECT_EQ(player.pixel_position - camera.screen_origin(), (Point{112, 72}));
        }
        return all;
    }

    // Declared before the field, so that the field is destroyed first.
    const TestGame game = country();
    std::unique_ptr<Gen3Field> field;
};

TEST_F(Journey, LeadsOverASeam) {
    // Eight steps from column 2 reach column 10. The town is 8 wide, so that is column 2 of the
    // road, and row 2 becomes row 4.
    press(Button::RIGHT, 16 * 8);
    EXPECT_EQ(field->map().id, ROAD);
    EXPECT_EQ(field->player_cell(), (Cell{2, 4}));
    ASSERT_TRUE(field->objects().by_identity(4, ROAD));
    EXPECT_EQ(field->objects().by_identity(4, ROAD)->current, on_grid({3, 1}))
        << "where the road's script wants it";
    press(Button::LEFT, 48);
    EXPECT_EQ(field->map().id, TOWN);
}

TEST_F(Journey, LeadsIntoTheRain) {
    press(Button::RIGHT, 16 * 8);
    EXPECT_EQ(field->weather().current(), Gen3Weather::RAIN) << "of the road";
    // Three more steps lead from column 2 to column 5 and so across the fog at (4, 4).
    press(Button::RIGHT, 16 * 3);
    press(Button::NONE, 100);
    EXPECT_EQ(field->weather().current(), Gen3Weather::FOG_HORIZONTAL) << "of one place on it";

    // The flight ends on the same map, which must still be entered afresh, or the fog would stay.
    ASSERT_TRUE(field->fly({25}, {ROAD}));
    press(Button::NONE, 600);
    EXPECT_EQ(field->weather().current(), Gen3Weather::RAIN) << "its own again";
    EXPECT_TRUE(field->is_free());
}

TEST_F(Journey, LeadsThroughADoorAndBackInSpiteOfAnError) {
    press(Button::UP, 100);
    ASSERT_EQ(field->map().id, HOUSE);
    EXPECT_EQ(field->player_cell(), (Cell{2, 2}));
    const Gen3Requests requests = press(Button::A, 10);
    EXPECT_EQ(requests.at(0).kind, Gen3Request::Kind::MESSAGE);
    EXPECT_EQ(requests.at(1).kind, Gen3Request::Kind::SCRIPT_ERROR);
    EXPECT_FALSE(field->objects().by_identity(1, HOUSE)->frozen);
    // Half a step is enough, since the cell counts as entered when the step begins.
    press(Button::UP, 8);
    EXPECT_EQ(field->player_cell(), (Cell{2, 1}));
    press(Button::DOWN, 30);
    press(Button::NONE, 100);
    EXPECT_EQ(field->map().id, TOWN);
    EXPECT_EQ(field->player_cell(), (Cell{2, 2})) << "it has stepped out of the door";
}

TEST_F(Journey, IsSeenInTheDarkOnly) {
    const auto brightest = [&] {
        return std::ranges::max(field->objects().stage().palette->faded);
    };
    press(Button::NONE, 60);
    const int day = brightest();
    // By now the house is loaded but the colours are not back yet. If maps changed before the fade
    // was done, the brightest colour would equal that of the day.
    press(Button::UP, 24);
    ASSERT_EQ(field->map().id, HOUSE);
    EXPECT_LT(brightest(), day);
    press(Button::NONE, 60);
    EXPECT_EQ(brightest(), day);
}

TEST(Gen3Field, KeepsAScriptGoingBesideOneThatFails) {
    TestFieldMap map = meadow();
    // Both events are on one cell. Script 200 has no condition and fails at once, while script 100
    // has locked everybody for 100 frames. The step and the wait are not over after 40 frames, so
    // a lock that is gone by then was taken away by the other script's error.
    map.events.coords = {{.cell = {5, 4}, .script = 200},
                         {.cell = {5, 4}, .variable = 0x4005, .value = 0, .script = 100}};
    map.events.objects = {{.local_id = 1, .cell = {8, 4}, .movement_type = 8}};
    TestGameBuilder cartridge = field_cartridge("thessol", {map});
    add_field_script(cartridge, 100, {"lockall", "delay 100", "releaseall", "end"});
    add_field_script(cartridge, 200, {"special 7"});
    const TestGame game = cartridge.build();
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, NORTH});
    constexpr Button UP = Button::UP;
    for (int frame = 0; frame < 40; ++frame) {
        field->advance_frame({&UP, 1}, {});
    }
    ASSERT_TRUE(field->events().controls_locked);
    EXPECT_TRUE(field->objects().by_identity(1, TOWN)->frozen);
}

TEST(Gen3Field, WaitsForNothingThatIsNotThere) {
    TestFieldMap map = meadow();
    map.events.coords = {{.cell = {5, 4}, .variable = 0x4005, .value = 0, .script = 100}};
    TestGameBuilder cartridge = field_cartridge("thessol", {map});
    // Nothing has begun that could end the wait, so the field must go on by itself. The variable
    // then closes the event, and the player gets past row 4 with the button still held.
    add_field_script(cartridge, 100, {"waitstate", "setvar 0x4005 1", "end"});
    const TestGame game = cartridge.build();
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, NORTH});
    constexpr Button UP = Button::UP;
    for (int frame = 0; frame < 40; ++frame) {
        field->advance_frame({&UP, 1}, {});
    }
    EXPECT_EQ(field->events().var_get(0x4005), 1);
    EXPECT_LT(field->player_cell().y, 4);
}

TEST(Gen3Field, RemembersWhoWasInFrontWhileNobodyLooked) {
    TestFieldMap map = meadow();
    map.events.objects = {{.local_id = 1, .cell = {5, 4}, .movement_type = 8},
                          {.local_id = 2, .cell = {5, 4}, .movement_type = 8}};
    const TestGame game = field_cartridge("thessol", {map}).build();
    const auto field = Gen3Field::open(*game, {TOWN, {8, 8}});
    for (const int behind : {1, 2}) {
        for (const int id : {1, 2}) {
            Gen3Object& man = *field->objects().by_identity(id, TOWN);
            man.fixed_priority = true;
            man.palette_num = id;
            // The lower number is in front. The frame sorts them by it; afterwards both have 8,
            // and only the order from that frame can still tell them apart. The palette number
            // serves as a name tag in the drawn list.
            man.subpriority = id == behind ? 9 : 8;
        }
        field->advance_frame({}, {});
        field->objects().by_identity(behind, TOWN)->subpriority = 8;
        EXPECT_NE(field->objects().sprites().oam().at(0).palette, behind);
    }
}

TEST(Gen3Field, DivesWhereItIsDeep) {
    TestFieldMap deep = meadow();
    deep.events.type = 5;
    const TestGame game = field_game("thessol", {deep});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}});
    EXPECT_EQ(field->player().body().travel.by, Gen3PlayerState::UNDERWATER);
    EXPECT_FALSE(field->fly({25}, {TOWN})) << "no bird comes here";
}

/// So many frames with a button held.
void hold(Gen3Field& field, Button button, int frames) {
    for (int frame = 0; frame < frames; ++frame) {
        // Nothing counts as newly pressed here, so a test that needs a fresh press calls
        // advance_frame() itself.
        field.advance_frame({&button, 1}, {});
    }
}

TEST(Gen3Field, StandsStillToUseAMove) {
    // Not on the ice, but right behind it.
    TestFieldMap ice(TOWN, {"...iiii....."});
    ice.letters['i'] = {.behavior = Gen3Behavior::TOLQUAY_ICE};
    const TestGame pond = field_game("thessol", {ice});
    const auto slider = Gen3Field::open(*pond, {TOWN, {1, 0}, EAST});
    while (slider->player_cell().x < 3) {
        hold(*slider, Button::RIGHT, 1);
    }
    int frames = 0;
    // The move is tried before each frame, so it succeeds at the first moment it can. The ice
    // covers columns 3 to 6, which makes column 7 the first possible place; any earlier success
    // would be in the middle of sliding.
    while (!slider->use_strength({25}) && ++frames < 100) {
        hold(*slider, Button::RIGHT, 1);
    }
    EXPECT_EQ(slider->player_cell().x, 7);
    hold(*slider, Button::NONE, 600);
    EXPECT_TRUE(slider->is_free());

    // Nor while it whirls on over ordinary ground.
    TestFieldMap whirl(TOWN, {".w....#"});
    whirl.letters['w'] = {.behavior = 84};
    const TestGame hall = field_game("hadrune", {whirl});
    const auto dancer = Gen3Field::open(*hall, {TOWN, {0, 0}, EAST});
    hold(*dancer, Button::RIGHT, 16);
    // The whirl begins on column 1 and goes on without a button until the wall at column 6 stops
    // it, so column 5 is the first place where a move is allowed.
    for (frames = 0; !dancer->use_strength({25}); ++frames) {
        ASSERT_LT(frames, 100);
        hold(*dancer, Button::NONE, 1);
    }
    EXPECT_EQ(dancer->player_cell().x, 5);

    // A jump to the side is over: the way leads ahead.
    TestFieldMap shore(TOWN, {"~~~~~", ".....", "....."});
    shore.events.allow_cycling = true;
    const TestGame sea = field_game("thessol", {shore});
    const auto rider = Gen3Field::open(*sea, {TOWN, {1, 1}, NORTH});
    hold(*rider, Button::NONE, 2);
    ASSERT_TRUE(rider->ride(Gen3PlayerState::TRICK_BIKE));
    hold(*rider, Button::NONE, 2);
    const std::vector jump{Button::B, Button::RIGHT};
    // The column is asked first, because water lies north of column 1 as well and surf() could
    // succeed there before the jump.
    for (frames = 0; rider->player_cell().x == 1 || !rider->surf({25}); ++frames) {
        ASSERT_LT(frames, 100);
        rider->advance_frame(jump, {});
    }
    hold(*rider, Button::NONE, 600);
    // From (2, 1) the water is entered to the north. Had the jump to the right turned the player,
    // the way would lead along the shore.
    EXPECT_EQ(rider->player_cell(), (Cell{2, 0}));
}

TEST(Gen3Field, TakesNoPoseForAStep) {
    TestFieldMap map(TOWN, {"..#"});
    map.events.coords = {{.cell = {1, 0}, .script = 100}};
    TestGameBuilder cartridge = field_cartridge("hadrune", {map});
    add_field_script(cartridge, 100, {"addvar 0x4005 1", "end"});
    const TestGame game = cartridge.build();
    const auto field = Gen3Field::open(*game, {TOWN, {0, 0}, EAST});
    // The one step onto (1, 0) counts once. After it the player only walks on the spot against the
    // wall, and neither that nor the pose for the move may run the script again.
    hold(*field, Button::RIGHT, 60); // against the wall
    while (!field->use_strength({25})) {
        hold(*field, Button::RIGHT, 1);
    }
    hold(*field, Button::NONE, 600);
    EXPECT_EQ(field->events().var_get(0x4005), 1);
}

TEST(Gen3Field, CountsTheStepsOnTheIsle) {
    const MapId isle{26, 57};
    const TestGame game =
        field_game("thessol", {TestFieldMap(isle, std::vector<std::string>(9, "........."))});
    const auto field = Gen3Field::open(*game, {isle, {1, 1}});
    hold(*field, Button::RIGHT, 16 * 5);
    hold(*field, Button::NONE, 40);
    // The count is compared with the cells really walked, from column 1 on, so a frame more or
    // less for starting does not matter.
    EXPECT_EQ(field->events().var_get(Gen3EventData::VAR_ISLE_STEP_COUNTER),
              field->player_cell().x - 1);
}

TEST(Gen3Field, LetsATreeGrowOnBehindThePlayer) {
    constexpr int SEEN = 3, UNSEEN = 4;
    TestFieldMap map = meadow(60, 12);
    map.events.objects = {
        {.local_id = 1, .cell = {6, 4}, .movement_type = 12, .sight_or_berry_tree = SEEN},
        {.local_id = 2, .cell = {55, 4}, .movement_type = 12, .sight_or_berry_tree = UNSEEN}};
    const TestGame game = field_game("thessol", {map});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, EAST});
    Gen3BerryTrees& trees = *field->events().berries;
    for (const int tree : {SEEN, UNSEEN}) {
        trees.plant(tree, 1, Gen3BerryTrees::PLANTED, false);
    }
    // About 25 cells lead to column 30, far past the tree at column 6 and still far from the one
    // at column 55. Neither grows from being planted alone: the first has been in the picture, and
    // that sets it going.
    hold(*field, Button::RIGHT, 16 * 25);
    field->pass_minutes(60);
    EXPECT_EQ(trees.tree(SEEN).stage, Gen3BerryTrees::SPROUTED);
    EXPECT_EQ(trees.tree(UNSEEN).stage, Gen3BerryTrees::PLANTED);
}

TEST(Gen3Field, KeepsThePlayerWhileABaseOpensInSpiteOfAnError) {
    TestFieldMap cliff(TOWN, {"..c..", ".....", "....."});
    cliff.letters['c'] = {.behavior = 144, .collision = 1, .metatile = 38};
    TestGameBuilder cartridge = field_cartridge("thessol", {cliff});
    // The script fails right after it has locked the controls. The error would normally give them
    // back at once, but the move is still being shown, so the lock must hold for these 60 frames
    // and end only after that.
    add_field_script(cartridge, 100, {"lockall", "special 7"});
    Value& natives = cartridge.record(RomCache::WORLD_SCRIPTS)["native"];
    natives = Record{{"cave_use_secret_power", 100}};
    const TestGame game = cartridge.build();
    const auto field = Gen3Field::open(*game, {TOWN, {2, 1}, NORTH});
    hold(*field, Button::NONE, 2);
    ASSERT_TRUE(field->open_secret_base({25}));
    for (int frame = 0; frame < 60; ++frame) {
        hold(*field, Button::NONE, 1);
        ASSERT_TRUE(field->events().controls_locked) << frame;
    }
    hold(*field, Button::NONE, 600);
    EXPECT_TRUE(field->is_free());
}

TEST(Gen3Field, SurfsWhereNobodySwims) {
    TestFieldMap map(TOWN, {"~~~", "...", "..."});
    map.events.objects = {{.local_id = 1, .cell = {1, 0}, .elevation = 1, .movement_type = 8}};
    const TestGame game = field_game("thessol", {map});
    constexpr int POSE = 3;
    for (const int column : {1, 2}) {
        const auto field = Gen3Field::open(*game, {TOWN, {column, 1}, NORTH});
        // Someone is in the water at column 1, so surf() must refuse there and accept at column 2.
        // The pose has to show within two frames of it, though the player was walking on the spot.
        hold(*field, Button::UP, 20); // it still steps on the spot, against the water
        EXPECT_EQ(field->surf({25}), column == 2);
        hold(*field, Button::NONE, 2);
        EXPECT_EQ(field->player().object().graphics_id == POSE, column == 2) << "at once";
    }
}

TEST(Gen3Field, PosesInTheNextFrame) {
    constexpr int POSE = 3;
    const TestGame game = field_game("thessol", {meadow()});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}});
    hold(*field, Button::NONE, 2);
    ASSERT_TRUE(field->use_strength({25}));
    hold(*field, Button::NONE, 1);
    EXPECT_EQ(field->player().object().graphics_id, POSE);
}

TEST(Gen3Field, RidesOnAnyWayWithoutStopping) {
    const TestGame game = field_game("thessol", {meadow()});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, EAST});
    hold(*field, Button::RIGHT, 16);
    ASSERT_TRUE(field->ride(Gen3PlayerState::FAST_BIKE));
    // One frame is enough: the step to (6, 5) has just ended, and the bike starts the next one
    // from there without a pause or a turn first.
    hold(*field, Button::DOWN, 1);
    EXPECT_EQ(field->player_cell(), (Cell{6, 6}));
}

TEST(Gen3Field, StaysOnTheBikeWhereNobodyWalks) {
    TestFieldMap map(TOWN, {"...", ".b.", "..."});
    map.letters['b'] = {.behavior = Gen3Behavior::TOLQUAY_BUMPY_SLOPE};
    map.events.allow_cycling = true;
    const TestGame game = field_game("falvik", {map});
    for (const int row : {1, 2}) {
        const auto field = Gen3Field::open(*game, {TOWN, {1, row}});
        hold(*field, Button::NONE, 2);
        ASSERT_TRUE(field->ride(Gen3PlayerState::TRICK_BIKE));
        hold(*field, Button::NONE, 9);
        // The second call asks to get off. On the slope in row 1 that is refused, and on the plain
        // ground of row 2 it is allowed.
        EXPECT_EQ(field->ride(Gen3PlayerState::TRICK_BIKE), row == 2);
    }
}

TEST(Gen3Field, MovesBouldersWithStrength) {
    TestFieldMap map = meadow();
    map.events.objects = {{.local_id = 1, .graphics_id = 87, .cell = {5, 4}, .movement_type = 8}};
    const TestGame game = field_cartridge("thessol", {map}).build();
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, NORTH});
    const auto boulder_after = [&](int frames, Button button) {
        for (int frame = 0; frame < frames; ++frame) {
            field->advance_frame({&button, 1}, {});
        }
        return field->objects().by_identity(1, TOWN)->current - Gen3MapGrid::CORNER;
    };
    EXPECT_EQ(boulder_after(60, Button::UP), (Cell{5, 4}));
    // The push against the boulder has to end first, since a move is refused while the player is
    // still in motion.
    boulder_after(60, Button::NONE);
    ASSERT_TRUE(field->use_strength({25}));
    // The pose alone moves nothing. After it one push of 20 frames takes the boulder exactly one
    // cell, from row 4 to row 3.
    EXPECT_EQ(boulder_after(300, Button::NONE), (Cell{5, 4}));
    EXPECT_EQ(boulder_after(20, Button::UP), (Cell{5, 3}));
}

TEST(Gen3Field, KeepsToOneLevelFromTheFirstFrame) {
    TestFieldMap shore(TOWN, {"...", "...", "~~o"});
    shore.letters['o'] = {.elevation = 15};
    constexpr int ROCK = 86;
    shore.events.objects = {{.local_id = 1, .graphics_id = ROCK, .cell = {2, 2}, .elevation = 4}};
    const TestGame game = field_cartridge("thessol", {shore}).build();

    const auto bather = Gen3Field::open(*game, {TOWN, {1, 1}, SOUTH});
    constexpr Button DOWN[] = {Button::DOWN};
    // The button is down in the very first frame, so the player's level must be known before any
    // frame has run, or the step would lead into the water.
    bather->advance_frame(DOWN, DOWN);
    EXPECT_EQ(bather->player_cell(), (Cell{1, 1}));

    const auto breaker = Gen3Field::open(*game, {TOWN, {2, 1}, SOUTH});
    EXPECT_FALSE(breaker->break_rock({25})) << "it lies on a bridge above";
}

constexpr int BATTLE = 300, LOOKS_AROUND = 1;

/// Somebody who sees the player from afar; the first has the first battle.
Gen3ObjectTemplate trainer(int id, Cell cell, int movement_type) {
    // Sight and berry tree share one field: here it is a view of 7 cells. The script number only
    // serves as the key into the map's battles, 300 for the first trainer, 301 for the second.
    return {.local_id = id,
            .cell = cell,
            .elevation = 3,
            .movement_type = movement_type,
            .trainer_type = 1,
            .sight_or_berry_tree = 7,
            .script = BATTLE + id - 1};
}

/// Whether the player, who stands still, is in the middle of the picture and of what is loaded.
bool is_followed(Gen3Field& field) {
    const Gen3Object& player = field.player().object();
    const Gen3FieldCamera& camera = field.objects().camera();
    // The two conditions are independent: the first compares what is drawn, the second which part
    // of the world is loaded. A player moved by a script can break either one alone.
    return player.pixel_position - camera.screen_origin() == Point{112, 72} &&
           player.current == on_grid(camera.pos);
}

TEST(Gen3Field, SeesWhoCallsFromBeyondASeam) {
    TestFieldMap town = meadow(), road = meadow();
    town.events.connections = {{Gen3Side::NORTH, 0, ROAD}};
    town.events.objects = {
        {.local_id = 1, .kind = 255, .cell = {5, -3}, .target = ROAD, .target_row = 1}};
    road.events.id = ROAD;
    road.events.connections = {{Gen3Side::SOUTH, 0, TOWN}};
    road.events.scripts = {{.type = 3, .script = ROAD_SCRIPT}}; // it fails
    road.events.objects = {trainer(1, {5, 17}, LOOKS_AROUND)};
    road.battles[BATTLE] = {0, 7};
    const TestGame game = field_game("hadrune", {town, road});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 3}, NORTH});
    hold(*field, Button::UP, 20);
    ASSERT_TRUE(field->events().controls_locked);
    bool went = false;
    for (int frame = 0; frame < 600 && field->events().controls_locked; ++frame) {
        hold(*field, Button::NONE, 1);
        // The battle belongs to the road, so the field goes there for a while. Without this note a
        // field that never left the town would pass the checks below just as well.
        went |= field->map().id == ROAD;
    }
    EXPECT_TRUE(went);
    EXPECT_EQ(field->map().id, TOWN);
    EXPECT_TRUE(is_followed(*field));
    // The trainer has come down to the cell north of the player, and the current cells of both are
    // on the same grid although their maps differ.
    EXPECT_EQ(field->objects().by_identity(1, ROAD)->current,
              field->player().object().current + UP);
    const int row = field->player_cell().y;
    hold(*field, Button::DOWN, 40);
    hold(*field, Button::NONE, 20);
    EXPECT_TRUE(is_followed(*field));
    EXPECT_GT(field->player_cell().y, row) << "who was beaten calls no more";
}

TEST(Gen3Field, KeepsTheWayOfATrainerClear) {
    constexpr int PACES_NORTH = 25;
    TestFieldMap map = meadow();
    // The trainer looks along row 4, which the player enters at column 6. The other one walks up
    // and down in column 3 and crosses that row. They must never share a cell, and the trainer
    // still has to arrive at column 5, next to the player.
    map.events.objects = {trainer(1, {0, 4}, Gen3MovementTypes::facing(EAST)),
                          {.local_id = 2,
                           .cell = {3, 5},
                           .elevation = 3,
                           .movement_type = PACES_NORTH,
                           .movement_range = {1, 2}}};
    map.battles[BATTLE] = {0, 7};
    const TestGame game = field_game("thessol", {map});
    const auto field = Gen3Field::open(*game, {TOWN, {6, 6}, NORTH});
    const auto cell_of = [&](int id) { return field->objects().by_identity(id, TOWN)->current; };
    for (int frame = 0; frame < 300; ++frame) {
        hold(*field, Button::UP, 1);
        ASSERT_NE(cell_of(1), cell_of(2));
    }
    EXPECT_EQ(cell_of(1), on_grid({5, 4}));
    EXPECT_FALSE(field->objects().by_identity(2, TOWN)->frozen);
}

TEST(Gen3Field, IsReachedByATrainerWhoLooksAround) {
    TestFieldMap map = meadow();
    map.events.objects = {trainer(1, {5, 1}, LOOKS_AROUND)};
    map.battles[BATTLE] = {0, 7};
    const TestGame game = field_game("hadrune", {map});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 6}});
    // The trainer turns at random, so there is plenty of time for a look to the south. From row 1
    // the player in row 6 is within the 7 cells, and the walk ends in row 5.
    hold(*field, Button::NONE, 1500);
    EXPECT_EQ(field->objects().by_identity(1, TOWN)->current, on_grid({5, 5}));
}

TEST(Gen3Field, MeetsEachTrainerOfACrowdFaceToFace) {
    constexpr int PEOPLE = 8;
    constexpr Button WAYS[] = {Button::UP, Button::DOWN, Button::LEFT, Button::RIGHT};
    int battles = 0;
    for (unsigned seed = 0; seed < 20; ++seed) {
        SCOPED_TRACE(seed);
        Random random(seed);
        TestFieldMap map = meadow(9, 7); // everybody stays in view
        for (int i = 0; i < PEOPLE; ++i) {
            const int type = i % 2 == 0 ? random.between(1, 6) : random.between(13, 52);
            // People stand in columns 0 to 7, by turns in rows 1 and 5, and the player begins
            // between them, so no two start on one cell.
            map.events.objects.push_back(trainer(i + 1, {i, i % 2 == 0 ? 1 : 5}, type));
            map.events.objects.back().movement_range = {3, 3};
            // The second number is the one that flags count by: battle i sets flag 1280 + i when
            // it is won.
            map.battles[BATTLE + i] = {0, i};
        }
        const TestGame game = field_game(seed % 2 == 0 ? "thessol" : "wenthal", {map});
        const auto field = Gen3Field::open(*game, {TOWN, {4, 3}});
        std::set<int> met;
        Button way = Button::NONE;
        for (int frame = 0; frame < 2000; ++frame) {
            way = frame % 40 == 0 ? WAYS[random.between(0, 3)] : way;
            hold(*field, way, 1);
            // The player and everybody else go into one set, so an insert that fails means two on
            // one cell. This is checked in each frame, also in the middle of a step.
            std::set<Cell> cells{field->player_cell()};
            for (int i = 0; i < PEOPLE; ++i) {
                const Gen3Object& person = *field->objects().by_identity(i + 1, TOWN);
                ASSERT_TRUE(cells.insert(person.current - Gen3MapGrid::CORNER).second) << i;
                // The flag is asked first and the insert succeeds once, so the meeting is examined
                // in the very frame in which the battle is won, before either of them can move or
                // turn away.
                if (field->events().flag_get(1280 + i) && met.insert(i).second) {
                    ASSERT_EQ(next_cell(person.current, person.facing),
                              field->player().object().current);
                }
            }
        }
        battles += static_cast<int>(met.size());
    }
    // Of at most 20 * 8 = 160 battles a good part must happen; otherwise the checks above would
    // pass because nobody met.
    EXPECT_GT(battles, 50);
}

TEST(Gen3Field, FacesATrainerAfterAJumpToTheSide) {
    TestFieldMap map = meadow();
    map.events.allow_cycling = true;
    map.events.objects = {trainer(1, {6, 9}, Gen3MovementTypes::facing(NORTH))};
    map.battles[BATTLE] = {0, 7};
    const TestGame game = field_game("thessol", {map});
    const auto rider = Gen3Field::open(*game, {TOWN, {5, 5}, NORTH});
    hold(*rider, Button::NONE, 2);
    ASSERT_TRUE(rider->ride(Gen3PlayerState::TRICK_BIKE));
    hold(*rider, Button::NONE, 2);
    const std::vector jump{Button::B, Button::RIGHT};
    // The jump leads from (5, 5) to (6, 5), four cells in front of the trainer, who looks north
    // along column 6. The loop ends in the frame in which the trainer takes over, when the player
    // still faces as before.
    for (int frame = 0; frame < 100 && !rider->events().controls_locked; ++frame) {
        rider->advance_frame(jump, {});
    }
    EXPECT_EQ(rider->player().object().facing, NORTH) << "it jumps as it stands";
    hold(*rider, Button::NONE, 300);
    EXPECT_EQ(rider->player().object().facing, SOUTH);
}

TEST(Gen3Field, StopsRunningForATrainer) {
    TestFieldMap map = meadow();
    map.events.objects = {trainer(1, {8, 1}, Gen3MovementTypes::facing(SOUTH))};
    map.battles[BATTLE] = {0, 7};
    const TestGame game = field_game("thessol", {map});
    const auto field = Gen3Field::open(*game, {TOWN, {5, 5}, EAST});
    const Gen3Object& player = field->player().object();
    hold(*field, Button::NONE, 2);
    // The animation for standing to the east is noted before the run, which is to the east too, so
    // the same number must be back in the frame in which the lock falls.
    const int stands = player.anim.anim_num;
    field->events().flag_set(2240); // may run
    const std::vector run{Button::B, Button::RIGHT};
    for (int frame = 0; frame < 100 && !field->events().controls_locked; ++frame) {
        field->advance_frame(run, {});
    }
    ASSERT_TRUE(field->events().controls_locked);
    EXPECT_EQ(player.anim.anim_num, stands);
}

/// A player who comes north to a guarded cell, at which the map has something, too.
class GuardedCell : public testing::TestWithParam<const char*> {
protected:
    // The two trainers have battles 7 and 8, so their flags are BEATEN and BEATEN + 1. STORY and
    // COUNT each raise a variable of their own, which shows how often they ran.
    static constexpr int STORY = 100, COUNT = 400, BEATEN = 1280 + 7;
    static constexpr Cell CELL{5, 4};

    TestFieldMap guarded() {
        TestFieldMap map = meadow();
        for (const int i : {0, 1}) {
            // They stand three cells to the left and right of the cell, both looking at it, so one
            // step brings the player before both at once.
            map.events.objects.push_back(trainer(i + 1, {i == 0 ? 2 : 8, CELL.y},
                                                 Gen3MovementTypes::facing(i == 0 ? EAST : WEST)));
            map.battles[BATTLE + i] = {0, 7 + i};
        }
        return map;
    }

    void open(const TestFieldMap& map) {
        const TestFieldMap house(HOUSE, {"..."});
        TestGameBuilder cartridge = field_cartridge(GetParam(), {map, house});
        add_field_script(cartridge, STORY, {"lockall", "addvar 0x4001 1", "releaseall", "end"});
        add_field_script(cartridge, COUNT, {"addvar 0x4002 1", "end"});
        // Each call starts a new game and a new field, so flags and variables from an earlier
        // round do not count in the next.
        game.emplace(cartridge.build());
        field = Gen3Field::open(**game, {TOWN, CELL + DOWN, NORTH});
    }

    std::optional<TestGame> game;
    std::unique_ptr<Gen3Field> field;
};

TEST_P(GuardedCell, HearsTheGroundBeforeTheTrainers) {
    TestFieldMap map = guarded();
    // Three things wait on the cell: a change of weather, a script without a condition, and a
    // story that locks the controls. The story never sets 0x4005, so it would run again if the
    // same step were heard twice.
    map.events.coords = {{.cell = CELL, .variable = 9},
                         {.cell = CELL, .script = COUNT},
                         {.cell = CELL, .variable = 0x4005, .value = 0, .script = STORY}};
    open(map);
    constexpr Button UP = Button::UP;
    int storms = 0;
    for (int frame = 0; frame < 1000 && field->player_cell().y >= CELL.y; ++frame) {
        for (const Gen3Request& request : field->advance_frame({&UP, 1}, {})) {
            storms += request.kind == Gen3Request::Kind::WEATHER ? 1 : 0;
        }
        // In each frame the story must have run if the first trainer is beaten: with the flag set
        // the variable has to be at least 1. This catches a trainer who comes first even if the
        // sums at the end are right.
        ASSERT_GE(field->events().var_get(0x4001), field->events().flag_get(BEATEN) ? 1 : 0);
    }
    EXPECT_EQ(storms, 1);
    EXPECT_EQ(field->events().var_get(0x4001), 1);
    EXPECT_EQ(field->events().var_get(0x4002), 1) << "each step counts once";
    EXPECT_TRUE(field->events().flag_get(BEATEN));
    EXPECT_TRUE(field->events().flag_get(BEATEN + 1)) << "before the player goes on";
}

TEST_P(GuardedCell, EscapesDownALadderButNotByAButton) {
    TestFieldMap map = guarded();
    map.events.backgrounds = {{.cell = CELL + UP, .script = STORY}};
    for (const bool flies : {false, true}) {
        open(map);
        // Waits until the cell is reached and the step to it is over. No trainer may have locked
        // the controls by then, so that what follows falls into the frame in which they are due.
        while (field->player_cell() != CELL ||
               Gen3ObjectEvents::held_status(field->player().object()) == Gen3Held::RUNNING) {
            hold(*field, Button::UP, 1);
            ASSERT_FALSE(field->events().controls_locked);
        }
        constexpr Button A = Button::A;
        // The first round skips the flight and presses only A, the second tries both. Neither gets
        // ahead of the trainers: both rounds end with the battle won and the sign to the north
        // unread.
        EXPECT_FALSE(flies && field->fly({25}, {HOUSE}));
        field->advance_frame({&A, 1}, {&A, 1});
        hold(*field, Button::NONE, 600);
        EXPECT_TRUE(field->events().flag_get(BEATEN));
        EXPECT_EQ(field->events().var_get(0x4001), 0);
    }

    map.letters['l'] = {.behavior = Gen3Behavior::WARP_LADDER};
    // The same cell as a ladder: the warp is taken before the trainers look, so the player gets
    // away and no battle is noted.
    map.rows[CELL.y][CELL.x] = 'l';
    map.events.warps = {{.cell = CELL, .map = HOUSE}};
    open(map);
    hold(*field, Button::UP, 30);
    hold(*field, Button::NONE, 100);
    EXPECT_EQ(field->map().id, HOUSE);
    EXPECT_FALSE(field->events().flag_get(BEATEN));
}

INSTANTIATE_TEST_SUITE_P(Gen3Field, GuardedCell, testing::Values("falvik", "hadrune", "thessol"));

TEST(Gen3Field, SwimsWhereItBeginsOnWater) {
    TestFieldMap shore(TOWN, {".....", "~hb.,"});
    // Three cells of water in one row that differ in elevation. Only the plain one at column 0
    // makes a swimmer; at 3 and 15 the player begins on foot in spite of the behavior.
    shore.letters['h'] = {.behavior = 21, .elevation = 3};
    shore.letters['b'] = {.behavior = 21, .elevation = 15};
    for (const char* edition : {"hadrune", "thessol"}) {
        const TestGame game = field_game(edition, {shore});
        EXPECT_FALSE(Gen3Field::open(*game, {TOWN, {0, 2}})) << "outside the map";
        for (const int column : {0, 1, 2, 3, 4}) {
            SCOPED_TRACE(column);
            const auto by = column == 0 ? Gen3PlayerState::SURFING : Gen3PlayerState::ON_FOOT;
            const auto swimmer = Gen3Field::open(*game, {TOWN, {column, 1}, NORTH});
            EXPECT_EQ(swimmer->player().body().travel.by, by);
            hold(*swimmer, Button::UP, 100);
            hold(*swimmer, Button::NONE, 60);
            EXPECT_EQ(swimmer->player_cell().y, 0);
            EXPECT_EQ(swimmer->player().body().travel.by, Gen3PlayerState::ON_FOOT);

            // Landing has to decide between swimming and walking by the same rule as opening the
            // field did, although the player has just walked in row 0.
            ASSERT_TRUE(swimmer->fly({25}, {TOWN, -1, {column, 1}}));
            hold(*swimmer, Button::NONE, 600);
            ASSERT_TRUE(swimmer->is_free());
            EXPECT_EQ(swimmer->player_cell(), (Cell{column, 1}));
            EXPECT_EQ(swimmer->player().body().travel.by, by);
        }
    }
}

TEST(Gen3Field, KeepsThePlayerInThePictureWhereverAScriptPutsHim) {
    constexpr int ON_ARRIVAL = 3, EVERY_FRAME = 2;
    for (const int type : {ON_ARRIVAL, EVERY_FRAME}) {
        TestFieldMap town = meadow(), road = meadow();
        town.events.connections = {{Gen3Side::EAST, 0, ROAD}};
        road.events.id = ROAD;
        road.events.connections = {{Gen3Side::WEST, 0, TOWN}};
        // Both kinds get the same entry. Script type 2 depends on the condition that 0x4005 is 0,
        // and the script sets it to 1 first, so it puts the player at (6, 9) once and not in each
        // frame.
        road.events.scripts = {
            {.type = type, .script = ROAD_SCRIPT, .conditions = {{0x4005, 0, ROAD_SCRIPT}}}};
        TestGameBuilder cartridge = field_cartridge("thessol", {town, road});
        add_field_script(cartridge, ROAD_SCRIPT, {"setvar 0x4005 1", "setobjectxy 255 6 9", "end"});
        const TestGame game = cartridge.build();
        const auto field = Gen3Field::open(*game, {TOWN, {18, 5}, EAST});
        // The road begins two steps on, at column 20, so the script strikes while the player is
        // still walking. The camera must take up the new place and not carry on from the old one.
        hold(*field, Button::RIGHT, 70);
        hold(*field, Button::NONE, 20);
        ASSERT_EQ(field->map().id, ROAD);
        EXPECT_EQ(field->player_cell().y, 9);
        EXPECT_TRUE(is_followed(*field));
    }
}

TEST(Gen3Field, JumpsNoLedgeThatLeadsOutOfTheWorld) {
    const TestGame game = field_game("thessol", {TestFieldMap(TOWN, {"...", ".v.", "v.."})});
    for (const int column : {0, 1}) {
        // Column 0 starts at (0, 1) over a ledge in the last row: the jump would end in row 3,
        // outside the map, so the player stays. Column 1 starts at (1, 0), jumps the ledge in row
        // 1 and lands in row 2.
        const auto field = Gen3Field::open(*game, {TOWN, {column, 1 - column}, SOUTH});
        hold(*field, Button::DOWN, 60);
        EXPECT_EQ(field->player_cell(), (Cell{column, column == 0 ? 1 : 2}));
    }
}

} // namespace
} // namespace tavrel
