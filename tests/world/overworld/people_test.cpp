/*
 * Checks how the people on a map move, block, follow, load and catch sight of the player. The
 * tests lay out a SmallWorld from rows of characters and a list of objects, open it at a cell and
 * call the overworld functions directly, often pass by pass. Chance comes from a ScriptedRandom
 * that hands out its numbers in the order given, so one more draw in the code shifts the later
 * results. A move shows in two parts: the cell changes at once, and the step is then worked off
 * over the passes.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/overworld/people/trainer_sight.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_event.h"
#include "game/world/script/script_request.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "tests/data/stored_values.h"
#include "tests/world/small_world.h"
#include "tests/world/walker.h"

namespace tavrel {
namespace {

// The map used with the "tarsel" edition, where HERE serves the other tests.
constexpr MapId GEN1_HERE{0, 40};
constexpr int WANDER = Gen2WorldObject::MOVEMENT_WANDER;

// Open ground in a square, so that no wall or nearby edge decides a result by accident.
std::vector<std::string> meadow(std::size_t size = 12) {
    return std::vector<std::string>(size, std::string(size, '.'));
}

// The rows are the JSON list of objects. Their order gives the indices that the tests use, so the
// first row becomes objects[0].
Record with_objects(std::string_view rows) {
    return {{"events", Record{{"bank", 5}, {"objects", parsed(rows)}}}};
}

// Hands the same random source to all the passes, so the scripted draws carry on from one call to
// the next.
void run_passes(Overworld& world, Random& random, int passes) {
    while (passes-- > 0) {
        advance_object_steps_pass(world, &random);
    }
}

// A wanderer draws a direction, walks, then draws how long to idle. The four scripted numbers are
// thus right, idle 5, right again, idle 0, and the last check on the draws proves that nothing
// else was drawn.
TEST(People, WanderAroundTheirPlace) {
    SmallWorld country;
    country.map(HERE, meadow(),
                with_objects(R"([{"x": 5, "y": 5, "movement": 2, "x_radius": 1, "y_radius": 1}])"));
    country.open(HERE, {5, 8});
    Gen2WorldObject& walker = country->objects[0];
    EXPECT_FALSE(advance_object_steps_pass(*country, nullptr)) << "nobody moves without chance";

    // Directions count up, right, down, left; 0 idles longest.
    ScriptedRandom random{1, 5, 1, 0};
    // The cell is already the new one while the picture is still a whole cell behind, hence the
    // offset of -16 pixels.
    run_passes(*country, random, 1);
    EXPECT_EQ(walker.cell, (Cell{6, 5})) << "at once, and walks there for 16 passes";
    EXPECT_EQ(walker.step_offset(16), (Point{-16, 0}));
    run_passes(*country, random, 16);
    // The sixteenth pass ends the walk and draws the idle count of 5.
    EXPECT_EQ(walker.idle_passes, 5);
    // Five passes use up the idling and the sixth decides. Going right again would lead to x 7,
    // two cells from home with a radius of 1, so he stays and the draw of 0 becomes 256 idle
    // passes.
    run_passes(*country, random, 6);
    EXPECT_EQ(walker.cell, (Cell{6, 5})) << "no further than its radius";
    EXPECT_EQ(walker.idle_passes, 256);
    EXPECT_EQ(random.draws(), 4);

    // Loading the same map's objects again must not put him back on x 5, where the record has him.
    load_objects(*country);
    EXPECT_EQ(country->objects[0].cell, (Cell{6, 5})) << "remembered until the map is left";
}

// The first object turns by chance, the second by a fixed order that takes it from right to down
// within 16 passes.
TEST(People, SpinAsTheyAreMade) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 5, "y": 5, "movement": 10},
                                                 {"x": 6, "y": 5, "movement": 31}])"));
    country.open(HERE, {5, 8});
    // The first 0 turns the first object to the right, and 33 leaves it an idle count of 1.
    ScriptedRandom random{0, 33, 0};
    run_passes(*country, random, 1);
    EXPECT_EQ(country->objects[0].facing, FACING_RIGHT) << "never stays as it is";
    EXPECT_EQ(country->objects[0].idle_passes, 1);
    EXPECT_EQ(country->objects[1].facing, FACING_RIGHT);
    run_passes(*country, random, 16);
    EXPECT_EQ(country->objects[1].facing, FACING_DOWN);
}

// There is no radius in these records: how far somebody may stray depends on the direction he
// draws and on his present distance from home.
TEST(People, Gen1StraysByItsOwnRules) {
    struct Case {
        const char* what;
        Cell strayed; ///< from the map's cell
        std::int64_t way;
        bool steps;
    };
    // The limits come in pairs, one cell apart. Up and left are still allowed 7 cells from home
    // and refused at 8, while right is allowed 3 cells above home and refused at 4.
    const Case cases[] = {
        {"up", {0, -7}, 0, true},
        {"up from too far", {0, -8}, 0, false},
        {"right near home", {0, -3}, 1, true},
        {"right from afar", {0, -4}, 1, false},
        {"left", {-7, 0}, 3, true},
        {"left from too far", {-8, 0}, 3, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country("tarsel");
        // With 24 cells a side and home at 12, even the farthest case stands at 4 with free ground
        // before it, so a refusal comes from the distance and not from the edge.
        country.map(GEN1_HERE, meadow(24), with_objects(R"([{"x": 12, "y": 12, "movement": 2}])"));
        // The player stands diagonally next to the object, near it but not on a cell that it could
        // step to.
        country.open(GEN1_HERE, Cell{13, 13} + c.strayed);
        country->frame_number = 9;
        country->objects[0].cell = Cell{12, 12} + c.strayed;
        ScriptedRandom random{c.way, 1};
        run_passes(*country, random, 1);
        EXPECT_EQ(country->objects[0].is_stepping(), c.steps);
    }
}

// While the player walks, the moment within his step matters: the same call does nothing when the
// step has just begun and moves the object one pass later.
TEST(People, Gen1DecidesOnceInAStepOfThePlayer) {
    SmallWorld country("tarsel");
    country.map(GEN1_HERE, meadow(), with_objects(R"([{"x": 5, "y": 5, "movement": 2}])"));
    country.open(GEN1_HERE, {5, 7});
    // The cell is changed before the step starts, the order in which these tests begin a step by
    // hand.
    country->player.cell += DOWN;
    start_player_step(*country, DOWN, 8);
    ScriptedRandom random{0};
    EXPECT_FALSE(advance_object_steps_pass(*country, &random));
    advance_player_step_pass(*country);
    EXPECT_TRUE(advance_object_steps_pass(*country, &random));
}

// Somebody on the move holds both the cell he leaves and the one he enters. The editions differ in
// one point: under "tarsel" the player may already enter a cell that an object is leaving.
TEST(People, StandInEachOthersWay) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        // Comparing with a string_view compares the text; two plain character pointers would be
        // compared by address.
        const bool gen1 = edition == std::string_view("tarsel");
        const MapId map = gen1 ? GEN1_HERE : HERE;
        SmallWorld country(edition);
        country.map(map, meadow(),
                    with_objects(R"([{"x": 5, "y": 5, "movement": 2}, {"x": 8, "y": 8}])"));
        country.open(map, {5, 7});
        Gen2WorldObject &walker = country->objects[0], &other = country->objects[1];
        // The walker leaves {5, 5} for {6, 5}, and the checks below ask about both cells while the
        // step is still under way.
        walker.cell += RIGHT;
        walker.start_step(RIGHT, 16);
        EXPECT_FALSE(can_walk_to(*country, {6, 5}));
        EXPECT_EQ(can_walk_to(*country, {5, 5}), gen1) << "the cell that is being left";
        EXPECT_FALSE(can_object_walk_to(*country, {5, 5}, other));

        // Now the player goes from {5, 7} to {6, 7}. Both cells are closed to objects in both
        // editions, and {7, 7} stays free until an actor is put there.
        country->player.cell += RIGHT;
        start_player_step(*country, RIGHT, 8);
        EXPECT_FALSE(can_object_walk_to(*country, {5, 7}, other));
        EXPECT_FALSE(can_object_walk_to(*country, {6, 7}, other));
        EXPECT_TRUE(can_object_walk_to(*country, {7, 7}, other));
        set_actor_cells(*country, {{7, 7}});
        EXPECT_FALSE(can_object_walk_to(*country, {7, 7}, other) || can_walk_to(*country, {7, 7}));
    }
}

// Movement 33 makes an object two cells wide and high, with its own cell as the upper left corner.
TEST(People, BigDollsNeedRoomForTheirNewCells) {
    SmallWorld country;
    country.map(HERE, {"....", "...#", "....", "...."},
                with_objects(R"([{"x": 0, "y": 0, "movement": 33}])"));
    country.open(HERE, {0, 3});
    const Gen2WorldObject& doll = country->objects[0];
    // From {1, 0} the doll would cover x 1 to 2 and y 0 to 1, all free. From {2, 0} it would reach
    // {3, 1}, which is the wall.
    EXPECT_TRUE(can_object_walk_to(*country, {1, 0}, doll, RIGHT));
    EXPECT_FALSE(can_object_walk_to(*country, {2, 0}, doll)) << "a wall in one corner";
}

// In start_object_follow the follower comes first and the leader second, so here object 1 follows
// object 0.
TEST(Followers, StepToWhereTheLeaderWas) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 3, "y": 4}, {"x": 5, "y": 7}])"));
    country.open(HERE, {3, 5});
    start_object_follow(*country, 1, 0, false);
    EXPECT_EQ(country->objects[1].cell, (Cell{4, 4})) << "goes to the leader's side at once";

    // Freezing everybody except the leader has to spare his follower too, or he would be left
    // behind.
    freeze_all_other_objects(*country, 0);
    EXPECT_FALSE(country->objects[1].frozen);
    // The cell passed in is the one the leader has just left. The follower stands beside it on {4,
    // 4} and takes one step there.
    advance_followers(*country, 0, {3, 4});
    EXPECT_EQ(country->objects[1].cell, (Cell{3, 4}));
    EXPECT_EQ(country->objects[1].step_remaining, 8);

    struct Case {
        const char* what;
        bool exact;
        Cell way, step;
    };
    // The way is the distance from the player to the cell he should reach. For {1, 3} an exact
    // follower goes down first, since 3 is more than 1, and another goes right first. A target
    // above row 0 gives no step at all.
    const Case cases[] = {
        {"the longer way first", true, {1, 3}, DOWN},
        {"sideways first", false, {1, 3}, RIGHT},
        {"over the edge", true, {0, -1}, NO_DIRECTION},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        country->player.cell = c.step == NO_DIRECTION ? Cell{4, 0} : Cell{4, 4};
        const Cell before = country->player.cell;
        // The roles are turned round: the player follows object 0, so it is his cell that has to
        // change.
        country->follow = Follow{Gen2WorldObject::PLAYER_INDEX, 0, c.exact};
        advance_followers(*country, 0, before + c.way);
        EXPECT_EQ(country->player.cell - before, c.step);
        // Without this the player's step would still be under way when the next case begins.
        clear_player_step(*country);
    }

    // The follow left over from the last case is still set, which is what the two refusals below
    // are measured against.
    country->objects[0].active = false;
    start_object_follow(*country, 1, 0);
    EXPECT_TRUE(country->follow) << "a hidden leader changes nothing";
    start_object_follow(*country, 0, 1);
    EXPECT_FALSE(country->follow) << "a hidden follower ends it";
}

// The player follows object 0, so hiding either of them, deleting the leader or applying a map
// must end it.
TEST(Followers, StopWithTheMapAndWithWhoeverIsHidden) {
    constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;
    const std::function<void(Overworld&)> endings[] = {
        [](Overworld& world) { show_object(world, HERE, 0, false); },
        [](Overworld& world) { show_object(world, HERE, PLAYER, false); },
        [](Overworld& world) { delete_object(world, 0); },
        [](Overworld& world) {
            // Applying the very map that is already open counts as well.
            apply_map(world, *world.map, {0, 0});
        },
    };
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 3, "y": 3}, {"x": 2, "y": 3}])"));
    for (const auto& end : endings) {
        country.open(HERE, {4, 3});
        start_object_follow(*country, PLAYER, 0);
        // Neither hiding the other object nor hiding object 0 of another map may end it: both the
        // index and the map have to match.
        show_object(*country, HERE, 1, false);
        show_object(*country, THERE, 0, false);
        EXPECT_TRUE(country->follow) << "that was somebody else";
        end(*country);
        EXPECT_FALSE(country->follow);
    }
}

// A follower next to the player would shut him into a dead end, so the player may walk into his
// cell and the two change places.
TEST(Followers, ChangePlacesWithThePlayer) {
    struct Case {
        const char* what;
        std::vector<std::string> rows;
        Cell player, follower;
        const char* way;
        Cell player_ends, follower_ends;
    };
    // In the dead end, "l3" starts with a swap, player to 4 and follower to 5, and then the
    // follower trails one cell behind. At the ledge he comes down cell by cell and may stand on
    // {1, 1}, the wall that the player hops over.
    const std::vector<std::string> dead_end{"......", "######"}, ledge{".v", "##", "..", ".."};
    const Case cases[] = {
        {"out of a dead end", dead_end, {5, 0}, {4, 0}, "l3", {2, 0}, {3, 0}},
        {"and back", dead_end, {5, 0}, {4, 0}, "l r", {5, 0}, {4, 0}},
        {"behind a ledge he lets the player come", ledge, {1, 0}, {0, 0}, "d2 u", {1, 2}, {1, 1}},
        {"and catches up", ledge, {1, 0}, {0, 0}, "d2 u d", {1, 3}, {1, 2}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map(HERE, c.rows, with_objects(R"([{"x": 0, "y": 0}, {"x": 0, "y": 0}])"));
        country.open(HERE, c.player);
        country->objects[0].cell = c.follower;
        // Both records lie on {0, 0}, so the second object is hidden to keep it out of the walk.
        country->objects[1].active = false;
        start_object_follow(*country, 0, Gen2WorldObject::PLAYER_INDEX);
        WorldWalker(*country).walk(c.way);
        EXPECT_EQ(country->player.cell, c.player_ends);
        EXPECT_EQ(country->objects[0].cell, c.follower_ends);

        country->objects[1].active = true;
        // Changing places is a right of the player's own follower; once he follows object 1 he
        // blocks like anybody else.
        start_object_follow(*country, 0, 1);
        EXPECT_FALSE(can_walk_to(*country, c.follower_ends)) << "he follows somebody else now";
    }
}

// Turns the player round after 1 to 49 frames, so that the reversal falls on many different
// moments of a step. In a corridor one cell high the follower cannot step aside, and comparing x
// is enough.
TEST(Followers, KeepToThePlayerWheneverHeTurnsBack) {
    SmallWorld country;
    country.map(HERE, {"........", "########"}, with_objects(R"([{"x": 1, "y": 0}])"));
    for (int frames = 1; frames < 50; ++frames) {
        SCOPED_TRACE(frames);
        country.open(HERE, {2, 0});
        start_object_follow(*country, 0, Gen2WorldObject::PLAYER_INDEX);
        WorldWalker walker(*country);
        for (int frame = 0; frame < 2 * frames; ++frame) {
            walker.frame(frame < frames ? RIGHT : LEFT);
            // Checked after each frame: 0 would mean both on one cell, 2 a follower left behind.
            ASSERT_EQ(std::abs(country->player.cell.x - country->objects[0].cell.x), 1);
        }
        // Seven steps cross the whole row of 8 cells, so he reaches the left end wherever the
        // turning left him.
        walker.walk("l7");
        EXPECT_EQ(country->player.cell, (Cell{0, 0}));
    }
}

// Some sprite numbers stand for another one that is looked up in the state, and where nothing is
// found the answer is 1.
TEST(Loading, ShowsTheSpritesThatAreMeant) {
    SmallWorld country;
    country.map(HERE, meadow()).open(HERE, {0, 0});
    EXPECT_EQ(resolved_sprite(*country, 20), 20);
    EXPECT_EQ(resolved_sprite(*country, 241), 1) << "nobody yet";
    EXPECT_EQ(resolved_sprite(*country, 224), 1) << "the day care is empty";
    // The lookup may pass through several entries: 241 leads to 245, then 242, then 20, three
    // lookups in all.
    set_variable_sprite(*country->state, 241, 245);
    set_variable_sprite(*country->state, 245, 242);
    set_variable_sprite(*country->state, 242, 20);
    EXPECT_EQ(resolved_sprite(*country, 241), 20);
    // Now 243 comes in between, which makes four lookups, one more than is followed.
    set_variable_sprite(*country->state, 242, 243);
    set_variable_sprite(*country->state, 243, 20);
    EXPECT_EQ(resolved_sprite(*country, 241), 1) << "too far";
    // This map has no objects, so index 0 is out of range and the call reports failure.
    EXPECT_FALSE(set_object_sprite(*country, 0, 5));
}

// A set flag hides its object, but neither 0 nor 65535 hides anybody here, although flag 0 is set
// as well.
TEST(Loading, HidesWhomTheFlagsHide) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 1, "y": 1, "event_flag": 0},
            {"x": 2, "y": 1, "event_flag": 65535}, {"x": 3, "y": 1, "event_flag": 9}])"));
    auto state = std::make_shared<Gen2WorldState>();
    state->set_event_flag(0);
    state->set_event_flag(9);
    country.open(HERE, {0, 0}, state);
    EXPECT_TRUE(country->objects[0].active && country->objects[1].active);
    EXPECT_FALSE(country->objects[2].active);
}

// Hiding somebody by script holds for the current visit. His flag 9 is not set, so a fresh load
// shows him again.
TEST(Loading, FollowsTheFlagAgainOnceTheMapIsLeft) {
    constexpr MapId THERE{1, 9};
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 1, "y": 1, "event_flag": 9}])"))
        .map(THERE, meadow())
        .open(HERE, {0, 0});
    const auto there_and_back = [&] {
        apply_script_warp(*country, {THERE, {0, 0}});
        apply_script_warp(*country, {HERE, {0, 0}});
    };
    apply_script_events(*country, {{events::ObjectVisibility{0, false}, HERE}});
    EXPECT_FALSE(country->objects[0].active) << "whatever his flag says";
    there_and_back();
    EXPECT_TRUE(country->objects[0].active);
}

// The opponent's sprite 20 replaces the 4 of the record, and a later event that merely turns him
// must not bring the 4 back.
TEST(Loading, KeepsTheLooksThatSomebodyWasGiven) {
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(R"([{"x": 1, "y": 1, "sprite": 4}])"))
        .open(HERE, {0, 0});
    apply_script_events(*country, {{events::BattleTowerOpponent{0, 20}, HERE}});
    apply_script_events(*country, {{events::ObjectFacing{0, FACING_UP}, HERE}});
    EXPECT_EQ(country->objects[0].event.sprite, 20);
}

// Both trainers look down the same column, the second from right behind the first, and he sees
// past him.
TEST(TrainerSight, SeesStraightAheadAndThroughWalls) {
    constexpr const char* TRAINERS =
        R"([{"x": 5, "y": 2, "object_type": 2, "sight_range": 3, "script": 16384,
             "trainer": {"event_flag": 0, "after_script": 16396}},
            {"x": 5, "y": 1, "object_type": 2, "sight_range": 5, "script": 16384,
             "trainer": {"event_flag": 7, "after_script": 16396}}])";
    struct Case {
        const char* what;
        Cell player;
        int seen_by, distance;
    };
    // At {5, 5} the distances are 3 and 4, both within range, and the lower index wins. At {5, 6}
    // they are 4 and 5, so the first, with a range of 3, drops out.
    const Case cases[] = {
        {"both do; the first counts", {5, 5}, 0, 3},
        {"too far for one", {5, 6}, 1, 5},
        {"beside", {6, 4}, -1, 0},
        {"behind", {5, 0}, -1, 0},
    };
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(TRAINERS)).open(HERE, {0, 0});
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        country->player.cell = c.player;
        const auto request = find_sight_request(*country);
        ASSERT_EQ(request.has_value(), c.seen_by >= 0);
        if (request) {
            EXPECT_EQ(request->object_index, c.seen_by);
            EXPECT_EQ(request->distance, c.distance);
            EXPECT_EQ(request->direction, DOWN);
        }
    }
    country->player.cell = {5, 5};
    // For a trainer, flag 0 is a real flag that marks him as beaten, unlike the event_flag 0 of an
    // object's visibility.
    country->state->set_event_flag(0);
    EXPECT_EQ(find_sight_request(*country)->object_index, 1) << "beaten trainers rest, flag 0 too";
}

// Else they would challenge him for ever.
TEST(TrainerSight, PassesOverWhomNobodyCouldFight) {
    // The player stands two cells in front of him, well within range, so the party alone decides
    // the first two checks.
    constexpr const char* TRAINER =
        R"([{"x": 5, "y": 2, "object_type": 2, "sight_range": 3, "script": 16384,
             "trainer": {"event_flag": 0, "after_script": 16396}}])";
    SmallWorld country;
    country.map(HERE, meadow(), with_objects(TRAINER)).map(THERE, meadow()).open(HERE, {5, 4});
    PartySummary party;
    // An egg and a fainted member: nobody who could fight. Reviving the second is enough to be
    // challenged again.
    party.members = {{.species = 1, .egg = true}, {.species = 2, .fainted = true}};
    set_party_summary(*country, party);
    EXPECT_FALSE(find_sighting(*country));
    party.members[1].fainted = false;
    set_party_summary(*country, party);
    EXPECT_TRUE(find_sighting(*country));

    // The trainer is passed over for as long as the player stays on the map; leaving and coming
    // back clears it.
    look_away(*country, 0, "unknown_trainer");
    EXPECT_FALSE(find_sighting(*country)) << "his battle cannot begin";
    apply_script_warp(*country, {THERE, {0, 0}});
    apply_script_warp(*country, {HERE, {5, 4}});
    EXPECT_TRUE(find_sighting(*country));
}

} // namespace
} // namespace tavrel
