/*
 * Lets the avatar step on ground that moves it by itself and checks where it ends up and how fast.
 * Each map is drawn in letters, which ground turns into behaviors, and the player starts at the @
 * sign. A test presses a key to get onto the ground and then runs on with key 0, so that whatever
 * happens next is the ground's doing. At the end several tests press a key again to see that the
 * player obeys once more.
 */
#include "game/gen3/field/player/moving_ground.h"

#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

namespace Key = Gen3Key;
using Sounds = std::vector<std::string_view>;
using State = Gen3PlayerState;

/// A map where a letter is moving ground.
TestFieldMap ground(std::vector<std::string> rows) {
    TestFieldMap map({0, 0}, std::move(rows));
    map.letters['i'] = {.behavior = 72};
    const char* const ARROWS = "ewns"; // and in capitals for currents, slides and spins
    // The groups share one order, east, west, north, south. For i = 2 the letters n, 3, N and c
    // get 66, 70, 82 and 86.
    for (int i = 0; i < 4; ++i) {
        map.letters[ARROWS[i]] = {.behavior = 64 + i};
        map.letters["1234"[i]] = {.behavior = 68 + i};
        map.letters["EWNS"[i]] = {.behavior = 80 + i};
        map.letters["abcd"[i]] = {.behavior = 84 + i}; // spins east, west, north, south
    }
    map.letters['o'] = {.behavior = 88};
    map.letters['m'] = {.behavior = 208};
    return map;
}

// Covers the kinds of ground in a table, with mud twice because the same map ends differently in
// two editions.
TEST(Gen3MovingGround, CarriesThePlayerOn) {
    struct Case {
        const char* what;
        std::string_view edition;
        std::vector<std::string> rows;
        int key;
        Cell end;
        std::vector<int> frames; ///< that the cells between take
    };
    const Case cases[] = {
        {"ice to its end", "thessol", {"@iii.."}, Key::RIGHT, {4, 0}, {8, 8}},
        {"ice to a wall", "hadrune", {"@iii#."}, Key::RIGHT, {3, 0}, {8}},
        {"arrows", "falvik", {"@es", "..w", "..."}, Key::RIGHT, {1, 1}, {16, 16}},
        {"currents", "falvik", {"@EEN", "...."}, Key::RIGHT, {3, 0}, {6}},
        {"a slide", "hadrune", {"@111."}, Key::RIGHT, {4, 0}, {8, 8}},
        {"mud", "falvik", {"..", "m.", "m.", "@."}, Key::UP, {0, 3}, {}},
        {"no mud", "hadrune", {"..", "m.", "m.", "@."}, Key::UP, {0, 2}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        PlayedField field(c.edition, ground(c.rows));
        field.paces(c.key, 0);
        // The list holds the time between one new cell and the next. On @iii.. the ice takes the
        // player from column 1 to 2, 3 and 4, which makes two gaps of 8 frames. One single cell
        // gives an empty list.
        const std::vector<int> frames = field.paces(0, 9, 150);
        EXPECT_EQ(field.cell(), c.end);
        EXPECT_EQ(frames, c.frames);
        field.settle();
        // The facing is locked during some of these rides, and it has to be free again once the
        // player has come to rest.
        EXPECT_FALSE(field.player().facing_locked);
    }
}

// Somebody put down on ice does not slide off until taking a step.
TEST(Gen3MovingGround, LeavesAloneWhoHasJustArrived) {
    PlayedField field("thessol", ground({"@ii."}));
    field.paces(Key::RIGHT, 0);
    field.press(0, 40);
    EXPECT_EQ(field.cell(), (Cell{3, 0}));
    field.objects.move_to_map_coords(field.player(), on_grid({1, 0}));
    // The move to another cell is done by hand, so the test also sets the behavior of the ice
    // there and marks the travel as settled.
    field.player().current_behavior = 72;
    field.avatar->body().travel.settled = true;
    field.press(0, 20);
    EXPECT_EQ(field.cell(), (Cell{1, 0}));
    field.press(Key::RIGHT, 30);
    EXPECT_EQ(field.cell(), (Cell{3, 0})) << "until it goes by itself";
}

// Both runs go up the same column; only the bike that keeps the key pressed from the bottom
// reaches row 0.
TEST(Gen3MovingGround, LetsTheFastestUpTheMud) {
    for (const int run_up : {1, 5}) {
        PlayedField field("thessol", ground({".", "m", "m", "m", "m", ".", ".", ".", ".", "@"}));
        field.avatar->change_to(State::FAST_BIKE);
        field.press(Key::UP, 8);
        if (run_up == 1) {
            field.paces(Key::UP, 3);
            // Letting go this near the mud leaves too little way to gather speed again.
            field.press(0, 60); // it has lost its speed
        }
        field.press(Key::UP, 80);
        EXPECT_EQ(field.cell().y == 0, run_up == 5);
    }
}

// The bike rests on mud at {0, 1} with a wall below it, and can still turn off to the side.
TEST(Gen3MovingGround, LetsTheTrickBikeTurnAtItsFoot) {
    PlayedField field("thessol", ground({"@.", "m.", "##"}));
    field.avatar->change_to(State::TRICK_BIKE);
    field.press(Key::DOWN, 20);
    field.press(0, 20);
    ASSERT_EQ(field.cell(), (Cell{0, 1}));
    field.press(Key::RIGHT, 40);
    EXPECT_EQ(field.cell(), (Cell{1, 1}));
}

// A spin goes on over plain ground until another tile turns or stops it.
TEST(Gen3MovingGround, SpinsThePlayerOn) {
    // East, over ordinary ground, then south to where it stops.
    PlayedField field("wenthal", ground({"@a..d", "....o", "....o"}));
    field.paces(Key::RIGHT, 0);
    EXPECT_EQ(field.paces(0, 9, 60), (std::vector{8, 8, 8}));
    EXPECT_EQ(field.cell(), (Cell{4, 1}));
    // One sound for each cell the spin leads to: {2, 0}, {3, 0}, {4, 0} and {4, 1}.
    EXPECT_EQ(field.sounds(), (Sounds(4, "m_razor_wind2")));
    field.settle();
    field.press(Key::LEFT, 9);
    EXPECT_EQ(field.cell(), (Cell{3, 1})) << "and has control again";

    // Into a boulder, which rolls; the player goes on by itself.
    TestFieldMap map = ground({"@a.B.#", "......"});
    map.letters['B'] = {};
    map.events.objects = {
        {.local_id = 1, .graphics_id = 97, .cell = {3, 0}, .elevation = 3, .movement_type = 8}};
    PlayedField pushed("wenthal", map);
    // The boulder only gives way with this flag set. It rolls from {3, 0} to {4, 0}, next to the
    // wall, and the player stops at {2, 0}.
    pushed.events->flag_set(pushed.events->strength_flag());
    pushed.paces(Key::RIGHT, 0);
    pushed.press(0, 80);
    EXPECT_EQ(pushed.objects.by_identity(1, {0, 0})->current, on_grid({4, 0}));
    EXPECT_EQ(pushed.cell(), (Cell{2, 0}));
    pushed.press(Key::DOWN, 9);
    EXPECT_EQ(pushed.cell(), (Cell{2, 1}));
}

TEST(Gen3MovingGround, NeverHoldsThePlayerForGood) {
    // A rail is no way on, whatever pushes towards it.
    TestFieldMap map = ground({"@er", "..."});
    map.letters['r'] = {.behavior = 213};
    PlayedField field("thessol", map);
    field.press(Key::RIGHT, 60);
    EXPECT_EQ(field.cell(), (Cell{1, 0}));
    // The arrow still points at the rail, but a key to the side has to lead off it.
    field.press(Key::DOWN, 40);
    EXPECT_EQ(field.cell(), (Cell{1, 1}));
}

} // namespace
} // namespace tavrel
