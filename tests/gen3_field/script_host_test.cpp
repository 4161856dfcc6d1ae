/*
 * Plays whole fields frame by frame and checks how scripts begin, what they do to people, ground
 * and player, and how the player leaves for another map. Buttons go into the host's step, and the
 * requests that come out are gathered for the test; variables and the lock on the controls are
 * read from the shared event data. The host does not finish everything alone: a printed text must
 * be reported with finish_message, and a pending warp is carried out by complete_warp.
 */
#include "game/gen3/field/scripts/script_host.h"

#include "test_game/test_field_scripts.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using Kind = Gen3Request::Kind;

constexpr MapId HERE{0, 0}, THERE{0, 1};
// Script lines refer to the last two by number, as @900 and @950, so those must change along with
// these.
constexpr int SCRIPT = 100, OTHER = 200, TEXT = 900, STEPS = 950;

/// A field on which scripts run. The player begins on cell (5, 5) and looks north.
class Played {
public:
    explicit Played(const TestGameBuilder& cartridge, std::string_view edition = "thessol")
        : game(cartridge.build()), events(std::make_shared<Gen3EventData>(edition)) {
        // The camera and the objects come first because the avatar is opened on them. Both are
        // then moved into the host, and the tests reach them through it.
        auto objects = std::make_unique<Gen3ObjectEvents>(
            Gen3FieldCamera::open(game->gen3_field(), HERE, {5, 5}), events);
        auto player = Gen3Avatar::open(*objects, on_grid({5, 5}), NORTH, 0);
        objects->spawn_in_view();
        host.emplace(std::move(objects), std::move(player));
    }

    /// So many frames with a button held, pressed in the first of them.
    Gen3Requests press(Button button, int frames = 1) {
        Gen3Requests all;
        // NONE makes an empty list. The button counts as newly pressed in the first frame and as
        // merely held afterwards, so holding A for five frames is a single press.
        const std::vector held(button == Button::NONE ? 0 : 1, button);
        for (int frame = 0; frame < frames; ++frame) {
            for (Gen3Request& request :
                 host->step(held, frame == 0 ? held : std::vector<Button>())) {
                all.push_back(std::move(request));
            }
        }
        return all;
    }
    Gen3Requests wait(int frames = 1) { return press(Button::NONE, frames); }

    int variable(int id) const { return events->var_get(id); }
    // Positions on the grid are shifted by a border around the map; taking off its corner gives
    // the cell as the map counts it, the reverse of on_grid.
    Cell player_cell() { return host->player().object().current - Gen3MapGrid::CORNER; }

    // The host is declared last, so it is destroyed first, while the game and the events it works
    // on still exist.
    TestGame game;
    std::shared_ptr<Gen3EventData> events;
    std::optional<Gen3ScriptHost> host;
};

/// A field with a script on it, on a meadow that tells of it.
TestGameBuilder with_script(const std::vector<std::string>& lines, const TestFieldMap& map,
                            std::string_view edition = "thessol") {
    // A second map of 4 by 2 cells, so that warps have somewhere to lead.
    TestFieldMap next({0, 1}, {"....", "...."});
    TestGameBuilder cartridge = field_cartridge(edition, {map, next});
    add_field_script(cartridge, SCRIPT, lines);
    // These bytes are read back as the text "A".
    add_field_text(cartridge, TEXT, {0xBB, 0xFF});
    return cartridge;
}

// Whoever is placed here has the identity 3 that the scripts name. Tests that need somebody who
// walks about pass movement type 2 and set a range as well.
TestFieldMap with_person(Cell cell, int movement_type = 8) {
    TestFieldMap map = meadow();
    map.events.objects = {
        {.local_id = 3, .cell = cell, .movement_type = movement_type, .script = SCRIPT}};
    return map;
}

TEST(Gen3ScriptHost, TalksToWhoeverIsAhead) {
    Played field(with_script(
        {"lock", "faceplayer", "message @900", "waitmessage", "waitbuttonpress", "release", "end"},
        with_person({5, 4})));
    // The press starts the script and locks the controls in the same frame, but lock holds it
    // back, so the message comes two frames later.
    EXPECT_FALSE(find_request(field.press(Button::A), Kind::MESSAGE));
    EXPECT_EQ(field.variable(Gen3EventData::VAR_LAST_TALKED), 3);
    EXPECT_EQ(field.variable(Gen3EventData::VAR_FACING), NORTH);
    EXPECT_TRUE(field.events->controls_locked);
    EXPECT_FALSE(find_request(field.wait(), Kind::MESSAGE)) << "everybody has come to a halt";
    const Gen3Requests told = field.wait();
    ASSERT_TRUE(find_request(told, Kind::MESSAGE));
    EXPECT_EQ(find_request(told, Kind::MESSAGE)->text, "A");
    EXPECT_EQ(field.host->objects().by_identity(3, HERE)->facing, SOUTH);

    field.press(Button::A, 5);
    EXPECT_TRUE(field.events->controls_locked) << "the text is not printed yet";
    // The script cannot know when the text is printed; without this call waitmessage would hold it
    // for good.
    field.host->finish_message();
    field.wait(2);
    EXPECT_TRUE(field.events->controls_locked);
    // B answers waitbuttonpress as well as A would. The script contains no closemessage, yet the
    // box is closed by the time it ends.
    field.press(Button::B);
    EXPECT_TRUE(find_request(field.wait(), Kind::CLOSE_MESSAGE));
    EXPECT_FALSE(field.events->controls_locked);
    // The player still looks north: turning takes 8 frames, and the ninth begins the step, which
    // already counts as the new cell.
    field.press(Button::DOWN, 9);
    EXPECT_EQ(field.player_cell(), (Cell{5, 6}));
}

TEST(Gen3ScriptHost, ReadsWhatIsAhead) {
    struct Case {
        const char* what;
        char ahead;
        Gen3BackgroundEvent sign;
        bool read;
    };
    // The player stands south of the sign and looks north, so kind 1 can be read and kind 2
    // cannot. In the last case everything fits but the height.
    const Case cases[] = {
        {"a sign", '.', {.cell = {5, 4}, .kind = 0, .script = SCRIPT}, true},
        {"from the south", '.', {.cell = {5, 4}, .kind = 1, .script = SCRIPT}, true},
        {"not from the north", '.', {.cell = {5, 4}, .kind = 2, .script = SCRIPT}, false},
        {"a hidden item", '.', {.cell = {5, 4}, .kind = 7, .script = SCRIPT}, false},
        {"of a kind without a name", '.', {.cell = {5, 4}, .kind = 9, .script = SCRIPT}, true},
        {"higher up", '.', {.cell = {5, 4}, .elevation = 5, .kind = 0, .script = SCRIPT}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestFieldMap map = meadow();
        map.events.backgrounds = {c.sign};
        Played field(with_script({"setvar 0x4001 1", "end"}, map));
        field.press(Button::A);
        EXPECT_EQ(field.variable(0x4001), c.read);
    }

    // Somebody behind a counter can be reached.
    TestFieldMap shop = with_person({5, 3});
    // The counter fills cell (5, 4), and the person stands one cell beyond it. Rows come first in
    // the map's letters, so rows[4][5] is that cell.
    shop.letters['c'] = {.behavior = 128, .collision = 1};
    shop.rows[4][5] = 'c';
    Played field(with_script({"setvar 0x4001 1", "end"}, shop));
    field.press(Button::A);
    EXPECT_EQ(field.variable(0x4001), 1);
}

TEST(Gen3ScriptHost, RunsWhatThePlayerStepsOn) {
    TestFieldMap map = meadow();
    const Cell cell{5, 4};
    // Four events share one cell. The first has no script, and its variable is taken as the
    // weather. The second has no condition and runs at once. The third compares low bytes, so
    // 0x105 matches a variable that holds 5. The fourth would match too, but 0x4002 stays at 2,
    // which shows that it is not run after the third.
    map.events.coords = {{.cell = cell, .variable = 7},
                         {.cell = cell, .script = OTHER},
                         {.cell = cell, .variable = 0x4005, .value = 0x105, .script = SCRIPT},
                         {.cell = cell, .variable = 0x4005, .value = 5, .script = OTHER}};
    TestGameBuilder cartridge = with_script({"setvar 0x4005 0", "setvar 0x4001 1", "end"}, map);
    add_field_script(cartridge, OTHER,
                     {"addvar 0x4002 1", "delay 50", "addvar 0x4002 1", "waitmessage"});
    Played field(cartridge);
    field.events->var_set(0x4005, 5);
    // The player already looks north, so the step takes the first 16 frames and the ground has its
    // say by the 17th.
    const Gen3Requests requests = field.press(Button::UP, 17);
    ASSERT_TRUE(find_request(requests, Kind::WEATHER));
    EXPECT_EQ(find_request(requests, Kind::WEATHER)->weather, Gen3Weather::FOG_DIAGONAL);
    EXPECT_EQ(field.variable(0x4002), 2) << "runs to its end at once";
    ASSERT_TRUE(find_request(requests, Kind::SCRIPT_ERROR)) << "so it cannot wait";
    EXPECT_EQ(find_request(requests, Kind::SCRIPT_ERROR)->name, "immediate_script_wait");
    EXPECT_EQ(field.variable(0x4001), 1);
}

TEST(Gen3ScriptHost, LetsTheGroundBeginOnceForEachStep) {
    TestFieldMap map = meadow();
    // The script leaves 0x4005 at 0, so the condition still holds after it ends. What keeps it
    // from starting again in each frame on the cell is that no new step has been made.
    map.events.coords = {{.cell = {5, 4}, .variable = 0x4005, .value = 0, .script = SCRIPT}};
    Played field(with_script({"addvar 0x4001 1", "end"}, map));
    field.press(Button::UP, 30);
    EXPECT_LT(field.player_cell().y, 4);
    EXPECT_EQ(field.variable(0x4001), 1);
    field.press(Button::DOWN, 60);
    EXPECT_EQ(field.variable(0x4001), 2);
}

TEST(Gen3ScriptHost, RunsAFrameScriptUntilItFails) {
    TestFieldMap map = meadow();
    // The condition stays true, so a frame script that had not failed would start again and again.
    // After the failure it is left alone: 0x4001 is still 1 after five frames, and the player is
    // free.
    map.events.scripts = {{.type = 2, .conditions = {{0x4005, 0, SCRIPT}}}};
    Played field(with_script({"addvar 0x4001 1", "special 3"}, map));
    EXPECT_TRUE(find_request(field.wait(5), Kind::SCRIPT_ERROR));
    EXPECT_EQ(field.variable(0x4001), 1);
    EXPECT_FALSE(field.events->controls_locked);
}

TEST(Gen3ScriptHost, MovesObjectsAndWaitsForThem) {
    // A walker is met in the middle of a step: it ends that first.
    TestFieldMap map = with_person({8, 5}, 2);
    map.events.objects[0].movement_range = {3, 3};
    TestGameBuilder cartridge = with_script({"lockall", "applymovement 3 @950", "waitmovement 0",
                                             "setvar 0x4001 1", "releaseall", "end"},
                                            map);
    // The number of a movement depends on the group of editions, so this one must agree with the
    // edition of the cartridge.
    const auto walk =
        static_cast<std::uint8_t>(gen3_action(Gen3Group::THESSOL, Gen3Action::WALK, SOUTH));
    // The 254 closes the list, which leaves two steps.
    add_field_movement(cartridge, STEPS, {walk, walk, 254});
    Played field(cartridge);
    Gen3Object& walker = *field.host->objects().by_identity(3, HERE);
    // While somebody is between two cells, current is the one ahead and previous the one behind.
    // Walkers set out at irregular times, so the loop waits for that and gives up after 2000
    // frames.
    for (int frame = 0; frame < 2000 && walker.current == walker.previous; ++frame) {
        field.wait();
    }
    ASSERT_NE(walker.current, walker.previous);
    // This is the cell the unfinished step leads to; the two ordered steps are counted from there.
    const Cell after_step = walker.current;
    field.host->start(SCRIPT);
    // waitmovement 0 names nobody and waits for the steps that were ordered, so the variable is
    // set after both of them.
    for (int frame = 0; frame < 100 && field.variable(0x4001) == 0; ++frame) {
        field.wait();
    }
    EXPECT_EQ(field.variable(0x4001), 1);
    EXPECT_EQ(walker.current, after_step + DOWN * 2);
    EXPECT_FALSE(walker.frozen);
}

TEST(Gen3ScriptHost, LetsWalkersGoOnWhoseScriptHasEnded) {
    // It neither waits for the walk nor lives to see its end.
    TestFieldMap map = with_person({8, 5}, 2);
    map.events.objects[0].movement_range = {3, 3};
    // The delay of 5 frames is shorter than the first ordered step, so releaseall comes while the
    // walk is still going on.
    TestGameBuilder cartridge =
        with_script({"lockall", "applymovement 3 @950", "delay 5", "releaseall", "end"}, map);
    const auto walk =
        static_cast<std::uint8_t>(gen3_action(Gen3Group::THESSOL, Gen3Action::WALK, SOUTH));
    add_field_movement(cartridge, STEPS, {walk, walk, 254});
    // It waits for 1000 frames, longer than the 900 that wanders looks on, so the walker must stay
    // put for all of that time.
    add_field_script(cartridge, OTHER, {"lockall", "delay 1000", "releaseall", "end"});
    Played field(cartridge);
    const Gen3Object& walker = *field.host->objects().by_identity(3, HERE);
    // Tells whether the walker enters another cell within 900 frames; a step counts from its
    // beginning.
    const auto wanders = [&] {
        const Cell cell = walker.current;
        for (int frame = 0; frame < 900 && walker.current == cell; ++frame) {
            field.wait();
        }
        return walker.current != cell;
    };
    // The first round starts nothing after the script, and the second lets another one take hold
    // as soon as the controls are free.
    for (const int next : {0, OTHER}) {
        field.wait(20); // it has ended its own step
        field.host->start(SCRIPT);
        while (field.events->controls_locked) {
            field.wait();
        }
        if (next != 0) {
            field.host->start(next);
        }
        EXPECT_EQ(wanders(), next == 0) << "unless another script holds it";
    }
}

TEST(Gen3ScriptHost, LetsThoseGoOnWhoHaveTurnedToThePlayer) {
    TestFieldMap map = with_person({5, 4}, 2);
    map.events.objects[0].movement_range = {3, 3};
    // Turning to the player is an order too, and it must not keep the person standing afterwards.
    // The second script never locks, so here release has to be enough.
    for (const std::vector<std::string>& script :
         {std::vector<std::string>{"lockall", "faceplayer", "delay 9", "releaseall", "end"},
          std::vector<std::string>{"faceplayer", "release", "end"}}) {
        Played field(with_script(script, map));
        field.press(Button::A);
        const Gen3Object& person = *field.host->objects().by_identity(3, HERE);
        for (int frame = 0; frame < 900 && person.current == on_grid({5, 4}); ++frame) {
            field.wait();
        }
        EXPECT_NE(person.current, on_grid({5, 4})) << script[0];
    }
}

TEST(Gen3ScriptHost, LeavesOrdersWithWhoeverHadThem) {
    TestFieldMap map = with_person({8, 5});
    // Too far off to be there at the start, this one appears with addobject and takes the place
    // that the removed person leaves.
    map.events.objects.push_back({.local_id = 4, .cell = {18, 18}, .movement_type = 8}); // far away
    TestGameBuilder cartridge =
        with_script({"applymovement 3 @950", "delay 5", "removeobject 3", "addobject 4", "delay 60",
                     "waitmovement 4", "setvar 0x4001 1", "end"},
                    map);
    const auto walk =
        static_cast<std::uint8_t>(gen3_action(Gen3Group::THESSOL, Gen3Action::WALK, SOUTH));
    add_field_movement(cartridge, STEPS, {walk, walk, 254});
    Played field(cartridge);
    // The slot has to be noted now, since person 3 can no longer be looked up after the script has
    // removed it.
    const int slot =
        field.host->objects().stage().slot_of(*field.host->objects().by_identity(3, HERE));
    field.host->start(SCRIPT);
    // The two delays take 65 frames together, so 80 are enough if waitmovement finds nothing to
    // wait for. Had the newcomer inherited the steps, it would no longer stand on (18, 18).
    field.wait(80);
    const Gen3Object& next = field.host->objects().object(slot);
    EXPECT_EQ(next.local_id, 4);
    EXPECT_EQ(next.current, on_grid({18, 18}));
    EXPECT_EQ(field.variable(0x4001), 1);
}

TEST(Gen3ScriptHost, ChangesObjectsAndTheGround) {
    // None of these commands waits, so a single frame carries them all out.
    Played field(
        with_script({"setvar 0x4001 0xFFFF", "setobjectxy 3 0x4001 2", "setmetatile 2 2 33 1",
                     "turnobject 255 4", "getplayerxy 0x4002 0x4003", "hideobjectat 3 0 0",
                     "setobjectxyperm 3 9 9", "end"},
                    with_person({5, 4})));
    field.host->start(SCRIPT);
    field.wait();
    Gen3ObjectEvents& objects = field.host->objects();
    // Coordinates taken from a variable are signed: 0xFFFF puts the person on column -1.
    EXPECT_EQ(objects.by_identity(3, HERE)->current, on_grid({-1, 2}));
    EXPECT_TRUE(objects.by_identity(3, HERE)->invisible);
    // setobjectxyperm changes the template from which people are made and leaves the person on the
    // field where it is.
    EXPECT_EQ(objects.template_by_id(3, HERE)->cell, (Cell{9, 9}));
    EXPECT_EQ(objects.camera().grid->behavior_at(on_grid({2, 2})), 33);
    // The last operand of setmetatile, 1, makes the ground solid, which reads as collision 3.
    EXPECT_EQ(objects.camera().grid->collision_at(on_grid({2, 2})), 3);
    EXPECT_EQ(field.variable(0x4003), 5);
    // The object 255 is the player, and direction 4 is east.
    EXPECT_EQ(field.host->player().object().facing, EAST);
}

TEST(Gen3ScriptHost, TakesPeopleAwayAndBringsThemBack) {
    // While the person is away, the new cell and movement type can reach only the template, and
    // addobjectat makes the person anew from it. The later move to (7, 7) goes the other way, from
    // the person to the template, through copyobjectxytoperm.
    Played field(with_script(
        {"removeobjectat 3 0 0", "setobjectxyperm 3 7 6", "setobjectmovementtype 3 9",
         "addobjectat 3 0 0", "hideobjectat 3 0 0", "setobjectxy 3 7 7", "copyobjectxytoperm 3",
         "showobjectat 3 0 0", "message @900", "closemessage", "end"},
        with_person({5, 4})));
    field.host->start(SCRIPT);
    EXPECT_TRUE(find_request(field.wait(), Kind::CLOSE_MESSAGE));
    const Gen3ObjectEvents& objects = field.host->objects();
    // Looked up after the script has run, because the person that stood here before was removed.
    const Gen3Object& person = *field.host->objects().by_identity(3, HERE);
    EXPECT_EQ(person.current, on_grid({7, 7}));
    EXPECT_EQ(person.movement_type, 9);
    EXPECT_FALSE(person.invisible);
    EXPECT_EQ(objects.template_by_id(3, HERE)->cell, (Cell{7, 7}));
}

TEST(Gen3ScriptHost, SaysWhereALiftAndAHoleLead) {
    TestFieldMap lift = meadow(), below = meadow();
    lift.letters['d'] = {.behavior = 105, .collision = 1};
    lift.rows[4][5] = 'd';
    // Map 127, 127 with warp 255 is no real place: it sends the player wherever setdynamicwarp
    // last said.
    lift.events.warps = {{.cell = {5, 4}, .map = {127, 127}, .warp = 255}};
    below.events.id = THERE;
    for (const bool falls : {false, true}) {
        TestGameBuilder cartridge = field_cartridge("thessol", {lift, below});
        // Both targets are set in either round. The lift uses the first and arrives on its cell
        // (3, 0). The hole takes the map from the second but ignores its cell (0, 0), and the
        // player lands on the same cell as above, (5, 5).
        add_field_script(cartridge, SCRIPT,
                         {"setdynamicwarp 0 1 255 3 0", "setholewarp 0 1 255 0 0",
                          falls ? "warphole 255 255" : "end"});
        Played field(cartridge);
        field.host->start(SCRIPT);
        field.wait(2);
        field.press(Button::UP, 20);
        ASSERT_TRUE(field.host->warp_pending());
        field.host->complete_warp();
        EXPECT_EQ(field.host->objects().camera().map_id(), THERE);
        EXPECT_EQ(field.player_cell(), falls ? (Cell{5, 5}) : (Cell{3, 0}));
    }
}

TEST(Gen3ScriptHost, LeavesThroughDoorsArrowsAndStairs) {
    struct Case {
        const char* edition;
        int ahead, here; ///< behaviours
        Button way;
        std::string_view mode;
    };
    // One of the two behaviours is 0 in each case: doors and stairs lie in the cell to the north,
    // while arrows lie under the player and need the way pressed.
    const Case cases[] = {
        {"thessol", 105, 0, Button::UP, "door"},      {"thessol", 0, 100, Button::UP, "warp"},
        {"falvik", 0, 27, Button::UP, "warp"},        {"hadrune", 0, 109, Button::LEFT, "warp"},
        {"wenthal", 0, 110, Button::RIGHT, "warp"},   {"thessol", 96, 0, Button::UP, "warp"},
        {"thessol", 106, 0, Button::UP, "escalator"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.edition + std::to_string(c.ahead + c.here));
        TestFieldMap map = meadow();
        // The door is solid, as is the cell to the north when the warp lies underfoot, so there
        // the player leaves without being able to walk on.
        map.letters['a'] = {.behavior = c.ahead, .collision = c.ahead == 105 || c.here != 0};
        map.letters['h'] = {.behavior = c.here};
        map.rows[4][5] = 'a';
        map.rows[5][5] = 'h';
        map.events.warps = {{.cell = c.ahead != 0 ? Cell{5, 4} : Cell{5, 5}, .map = THERE}};
        Played field(with_script({"end"}, map, c.edition), c.edition);
        // Looking the right way beforehand spares the frames for a turn.
        Gen3ObjectEvents::set_direction(field.host->player().object(), c.way == Button::LEFT ? WEST
                                                                       : c.way == Button::RIGHT
                                                                           ? EAST
                                                                           : NORTH);
        const Gen3Requests requests = field.press(c.way, 20);
        ASSERT_TRUE(find_request(requests, Kind::WARP));
        EXPECT_EQ(find_request(requests, Kind::WARP)->name, c.mode);
        EXPECT_TRUE(field.events->controls_locked);
        const Gen3Requests arrived = field.host->complete_warp();
        EXPECT_EQ(arrived.back().kind, Kind::MAP_LOADED);
        // The other map has no warp to arrive at, so its middle is taken: 4 / 2 = 2 and 2 / 2 = 1.
        EXPECT_EQ(field.player_cell(), (Cell{2, 1}));
        EXPECT_FALSE(field.events->controls_locked);
    }
}

TEST(Gen3ScriptHost, LoadsAMapWithItsScripts) {
    TestFieldMap next(THERE, {"....", "...."});
    next.events.objects = {{.local_id = 1, .cell = {0, 0}}};
    // The order of the results is the order of loading, not of this list. The variable starts
    // again from 0; type 3 makes it 1 and type 1 makes it 3, so the condition of type 4 holds and
    // sets 0x4002. Type 5 comes after that and makes it 4.
    next.events.scripts = {{.type = 5, .script = 300},
                           {.type = 3, .script = 310},
                           {.type = 1, .script = 320},
                           {.type = 4, .conditions = {{0x4001, 3, 330}}}};
    TestGameBuilder cartridge = field_cartridge("thessol", {meadow(), next});
    // The command after the warp would fail if it were ever reached, which shows whether the old
    // script goes on in the new map.
    add_field_script(cartridge, SCRIPT, {"setvar 0x4001 7", "warp 0 1 255 3 0", "special 1"});
    add_field_script(cartridge, 300, {"addvar 0x4001 1", "end"});
    // This changes the template before people are placed, so the person appears on (2, 1) and not
    // on (0, 0).
    add_field_script(cartridge, 310, {"addvar 0x4001 1", "setobjectxyperm 1 2 1", "end"});
    add_field_script(cartridge, 320, {"addvar 0x4001 2", "setmetatile 1 1 33 0", "end"});
    add_field_script(cartridge, 330, {"setvar 0x4002 1", "end"});
    Played field(cartridge);
    field.host->start(SCRIPT);
    EXPECT_EQ(find_request(field.wait(3), Kind::WARP)->target.cell, (Cell{3, 0}));
    field.host->complete_warp();
    EXPECT_EQ(field.variable(0x4001), 4) << "what held for the old map is forgotten";
    EXPECT_EQ(field.variable(0x4002), 1);
    EXPECT_EQ(field.player_cell(), (Cell{3, 0}));
    EXPECT_EQ(field.host->player().object().facing, SOUTH);
    EXPECT_EQ(field.host->objects().by_identity(1, THERE)->current, on_grid({2, 1}));
    EXPECT_EQ(field.host->objects().camera().grid->behavior_at(on_grid({1, 1})), 33);
    EXPECT_FALSE(find_request(field.wait(3), Kind::SCRIPT_ERROR)) << "the old script is over";
}

TEST(Gen3ScriptHost, StaysWhereAMapCannotBeOpened) {
    TestGameBuilder cartridge =
        with_script({"lockall", "warp 0 1 0 0 0", "waitstate", "end"}, meadow());
    // This offset leads to no usable layout, so the map is listed but cannot be opened.
    cartridge.record(RomCache::WORLD_MAPS)["0:1"].as_object()["layout_offset"] = 1;
    Played field(cartridge);
    field.host->start(SCRIPT);
    field.wait(5);
    ASSERT_TRUE(field.host->warp_pending());
    const Gen3Requests requests = field.host->complete_warp();
    EXPECT_EQ(find_request(requests, Kind::SCRIPT_ERROR)->name, "missing_warp_map");
    // The script had locked everything and was waiting; after the failed warp the player must be
    // able to walk again.
    field.press(Button::UP, 9);
    EXPECT_EQ(field.player_cell(), (Cell{5, 4}));
}

} // namespace
} // namespace tavrel
