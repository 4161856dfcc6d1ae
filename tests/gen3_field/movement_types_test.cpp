/*
 * Puts map objects with numbered movement types on small test maps and checks where they go, which
 * way they look and in which frame. A test makes a TestField for an edition, adds an object, lets
 * frames pass with field.run or step_movements, and reads the object's fields. steps_of and
 * turns_of write down what is seen as a string of S, N, W and E, so that a whole round compares in
 * one line. copied plays one scene in a field of its own and hands back what the copier did. Where
 * a test uses a local_id again in the same field, it first removes the object that had it.
 */
#include <set>

#include "game/gen3/field/events/berry_trees.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

/// The ways of so many steps, a letter each.
std::string steps_of(TestField& field, Gen3Object& object, int steps, int most_frames = 5000) {
    // The string stays shorter than asked when most_frames run out, so an object that is stuck
    // fails the caller's comparison instead of looping for ever.
    std::string ways;
    Cell cell = object.current;
    for (int frame = 0; frame < most_frames && static_cast<int>(ways.size()) < steps; ++frame) {
        field.run();
        if (object.current != cell) {
            cell = object.current;
            // The direction's number picks the letter: 1 to 4 give S, N, W and E, and 0 gives the
            // question mark.
            ways += "?SNWE"[object.movement_direction];
        }
    }
    return ways;
}

/// The facings of so many frames, a letter for each change.
std::string turns_of(TestField& field, Gen3Object& object, int frames) {
    // The facing before the first frame counts as a letter, so a string of six letters stands for
    // five turns. It also keeps turns.back() valid from the start.
    std::string turns(1, "?SNWE"[object.facing]);
    for (int frame = 0; frame < frames; ++frame) {
        field.run();
        if (const char now = "?SNWE"[object.facing]; now != turns.back()) {
            turns += now;
        }
    }
    return turns;
}

// Follows each patrol for two full rounds, so that the way from the end of a round into the next
// is checked too.
TEST(Gen3MovementTypes, PatrolsGoTheirRounds) {
    // The four ways of the types from 29 on. Each is walked to its end before the next.
    constexpr const char* ROUTES[] = {"NEWS", "EWSN", "SNEW", "WSNE", "NWES", "WESN",
                                      "SNWE", "ESNW", "WNSE", "NSEW", "EWNS", "SEWN",
                                      "ENSW", "NSWE", "WENS", "SWEN", "NWSE", "SENW",
                                      "WSEN", "ENWS", "NESW", "SWNE", "WNES", "ESWN"};
    for (const char* edition : {"thessol", "wenthal"}) {
        TestField field(edition, {meadow()});
        for (int type = 25; type <= 52; ++type) {
            SCOPED_TRACE(type);
            // The reference is bound anew for each type, and the range of two cells both ways sets
            // the length of the legs walked.
            Gen3Object& guard = field.add(
                {.local_id = 1, .cell = {8, 8}, .movement_type = type, .movement_range = {2, 2}});
            std::string round;
            if (type < 29) {
                constexpr const char* LINES[] = {"NS", "SN", "WE", "EW"};
                round = LINES[type - 25];
            } else {
                round = ROUTES[type - 29];
            }
            std::string wanted;
            // Each letter stands for a leg of two cells. Type 25 has the round NS, which gives
            // NNSSNNSS, eight steps. Type 29 has NEWS and gives NNEEWWSS twice, sixteen steps.
            for (const char way : round + round) {
                wanted += std::string(2, way);
            }
            EXPECT_EQ(steps_of(field, guard, static_cast<int>(wanted.size())), wanted);
            // The next type is added with the same local_id on the same cell, so this guard has to
            // go first.
            field.objects.remove(1, {0, 0});
        }
    }
}

// Crowds nine objects and a player into a small walled map and looks at the cells in each frame,
// with the player's state changing all the while to stir those who react to it.
TEST(Gen3MovementTypes, NobodyWalksThroughWallsOrOthers) {
    TestFieldMap map({0, 0}, {"##########", "#..w.#...#", "#.#......#", "#....w...#", "#..#..#..#",
                              "#........#", "##########"});
    for (const char* edition : {"falvik", "hadrune", "thessol"}) {
        // Nine types share a field: first runs 0, 9 and so on to 72, which covers the types 0 to
        // 80.
        for (int first = 0; first < 81; first += 9) {
            TestField field(edition, {map});
            Gen3Object& player = field.add_player({8, 5});
            for (int i = 0; i < 9; ++i) {
                // The objects stand in three rows of three on open cells. For i = 5 the column is
                // 1 + 2 * 3 = 7 and the row 1 + 1 * 2 = 3. Trainer types 0 to 3 take turns, so
                // they meet different movement types.
                field.add({.local_id = i + 1,
                           .cell = {1 + i % 3 * 3, 1 + i / 3 * 2},
                           .elevation = 3,
                           .movement_type = first + i,
                           .movement_range = {2, 2},
                           .trainer_type = i % 4,
                           .sight_or_berry_tree = i});
            }
            for (int frame = 0; frame < 1500; ++frame) {
                field.objects.hold_next(player, field.action(Gen3Action::STEP, EAST));
                // The value goes from 1 to 7 and holds for 40 frames: frame 85 gives 1 + 2 = 3,
                // and frame 280 starts again at 1.
                player.player_copyable_movement = 1 + frame / 40 % 7; // jumps lead over others
                // The facing changes every 90 frames, out of step with the 40 above, so that
                // copiers meet many pairs of the two.
                Gen3ObjectEvents::set_direction(player, gen3_direction(1 + frame / 90 % 4));
                field.objects.step_movements(frame % 3 == 0, false);
                // The set is made anew in each frame, because a cell may be used again later. Only
                // two objects on it at once are wrong, and then insert reports false in second.
                std::set<Cell> cells;
                for (const Gen3Object& object : field.objects.stage().objects) {
                    if (object.active) {
                        // ASSERT ends the test at the first blocked cell, since a wrong position
                        // would otherwise be reported again in the frames that follow.
                        ASSERT_EQ(field.camera->grid->collision_at(object.current), 0)
                            << object.movement_type;
                        ASSERT_TRUE(cells.insert(object.current).second) << object.movement_type;
                    }
                }
            }
        }
    }
}

// A patrol that meets a wall before its range ends neither turns back nor stops moving its legs.
TEST(Gen3MovementTypes, APatrolStepsOnTheSpotBeforeAWall) {
    TestFieldMap map({0, 0}, {"..#..", ".....", ".....", "....."});
    TestField field("falvik", {map});
    // The range of three rows would let the guard go up to row -1. So it is the wall at {2, 0}
    // that keeps it on row 1, not the end of its leg.
    Gen3Object& guard =
        field.add({.local_id = 1, .cell = {2, 2}, .movement_type = 25, .movement_range = {0, 3}});
    field.run(16);
    EXPECT_EQ(guard.current, on_grid({2, 1}));
    field.run(40);
    EXPECT_EQ(guard.current, on_grid({2, 1}));
    // The cell alone would look the same if the guard stood still; this shows that a movement is
    // still running.
    EXPECT_TRUE(guard.single_movement_active);
}

// Foretells the random draws with a copy of the generator and checks the frame and the facing of
// each turn. The order is fixed: the delay, then the way, then the next delay.
TEST(Gen3MovementTypes, LookAroundAfterADelayByChance) {
    struct Case {
        // The delay is 32 frames plus 0 to 3 times the unit, so a unit of 32 gives 32 to 128
        // frames and a unit of 16 gives 32 to 80.
        int type, unit;
        const char* ways; ///< by the low bits of the second number drawn
    };
    // Two bits make four cases, so types with two ways list both twice, and types with three list
    // one twice: S comes up half the time in NSWS.
    for (const Case& c :
         {Case{1, 32, "SNWE"}, Case{13, 32, "SNSN"}, Case{14, 32, "WEWE"}, Case{15, 16, "NWNW"},
          Case{16, 16, "NENE"}, Case{17, 16, "SWSW"}, Case{18, 16, "SESE"}, Case{19, 16, "NSWS"},
          Case{20, 16, "SNES"}, Case{21, 16, "NWEN"}, Case{22, 16, "WESS"}}) {
        SCOPED_TRACE(c.type);
        TestField field("falvik", {meadow()});
        Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = c.type});
        for (std::uint32_t seed = 0; seed < 8; ++seed) {
            field.events->random.value = seed * 0x1234567;
            // Drawing from the copy leaves the field's own generator where it was, so both yield
            // the same numbers.
            Gen3Random ahead = field.events->random;
            // State 0 starts the type afresh, so the next frame draws a delay from the new seed
            // and nothing is left of the last round.
            man.movement_state = 0;
            const int delay = 32 + (ahead.next() & 3) * c.unit;
            const char way = c.ways[ahead.next() & 3];
            const int next_delay = 32 + (ahead.next() & 3) * c.unit;
            field.run(); // turns to where it looks and draws the delay
            // NOWHERE serves as a mark: as long as it is still there, the object has not turned,
            // even if the way drawn is the one it looked before.
            man.facing = NOWHERE;
            field.run(delay - 1);
            EXPECT_EQ(man.facing, NOWHERE);
            field.run();
            EXPECT_EQ("?SNWE"[man.facing], way);
            EXPECT_EQ(man.movement_delay, next_delay) << "drawn in the same frame";
        }
    }
}

// Lets a dashing player pass within or beyond a trainer's sight of three cells and checks whether
// the trainer turns at once.
TEST(Gen3MovementTypes, TrainersTurnToAPlayerWhoDashesPast) {
    struct Case {
        const char* what;
        int type, trainer_type;
        Cell player;
        bool dashing;
        Gen3Direction looks;
    };
    // The trainer stands at {5, 5}. A player at {7, 5} is two cells off and is noticed, one at {9,
    // 5} is four off and is not. Type 13 looks only south and north, so with the player straight
    // to the east it ends up facing south.
    for (const Case& c : {Case{"beside, where it never looks", 13, 1, {7, 5}, true, SOUTH},
                          Case{"above", 13, 1, {6, 3}, true, NORTH},
                          Case{"walking by", 1, 1, {7, 5}, false, NOWHERE},
                          Case{"too far", 1, 1, {9, 5}, true, NOWHERE},
                          Case{"no trainer", 1, 0, {7, 5}, true, NOWHERE},
                          Case{"a buried one", 1, 3, {7, 5}, true, EAST},
                          Case{"who turns round", 23, 1, {3, 5}, true, WEST}}) {
        SCOPED_TRACE(c.what);
        TestField field("thessol", {meadow()});
        Gen3Object& trainer = field.add({.local_id = 1,
                                         .cell = {5, 5},
                                         .movement_type = c.type,
                                         .trainer_type = c.trainer_type,
                                         .sight_or_berry_tree = 3});
        field.add_player(c.player);
        field.run(2);
        // Types 1 and 13 wait at least 32 frames between looks of their own, so a facing that
        // replaces this mark within the next two frames comes from the player.
        trainer.facing = NOWHERE;
        // Calling step_movements directly lets the test say whether the player dashes.
        field.objects.step_movements(c.dashing, false);
        field.objects.step_movements(c.dashing, false);
        EXPECT_EQ(trainer.facing, c.looks);
    }
}

// Wanderers have two free cells between walls, and a range of five that would let them go further.
TEST(Gen3MovementTypes, WanderWhereThereIsRoom) {
    TestFieldMap map({0, 0}, {"#####", "#..##", "#####"});
    for (const int type : {2, 5, 3}) {
        TestField field("hadrune", {map});
        Gen3Object& dog = field.add(
            {.local_id = 1, .cell = {1, 1}, .movement_type = type, .movement_range = {5, 5}});
        // The first entry is for the cell {1, 1}, the second for {2, 1}. The assertion in the loop
        // runs before the index is used and keeps it at 0 or 1.
        bool seen[2] = {};
        for (int frame = 0; frame < 4000; ++frame) {
            field.run();
            // Taking away the grid position of the map's corner turns the object's place back into
            // map coordinates.
            const Cell cell = dog.current - on_grid({0, 0});
            ASSERT_TRUE(cell == (Cell{1, 1}) || cell == (Cell{2, 1}));
            seen[cell.x - 1] = true;
        }
        EXPECT_EQ(seen[1], type != 3) << "who wanders along a column cannot leave";
    }
}

TEST(Gen3MovementTypes, TurnRoundAndRound) {
    TestField field("falvik", {meadow()});
    Gen3Object& one = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 23});
    // 246 frames hold five quarter turns of 49 frames each, and with the facing at the start that
    // makes six letters.
    EXPECT_EQ(turns_of(field, one, 5 * 49 + 1), "SENWSE");
    // The second object joins only now, because turns_of runs the whole field and would have used
    // up its first turns.
    Gen3Object& other = field.add({.local_id = 2, .cell = {7, 5}, .movement_type = 24});
    EXPECT_EQ(turns_of(field, other, 5 * 49 + 1), "SWNESW");
}

// Checks the length of a step on the spot by the frame counter, which goes back to 0 when a step
// is done. For type 69 it reads 7 after seven frames, 0 after the eighth and 1 after the ninth.
TEST(Gen3MovementTypes, StepOnTheSpot) {
    TestField field("thessol", {meadow()});
    struct Case {
        int type, frames;
    };
    for (const Case& c : {Case{64, 16}, Case{69, 8}, Case{74, 4}, Case{79, 32}}) {
        Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = c.type});
        field.run(c.frames - 1);
        EXPECT_EQ(man.movement_frame, c.frames - 1) << c.type;
        field.run();
        EXPECT_EQ(man.movement_frame, 0) << c.type;
        field.run();
        EXPECT_EQ(man.movement_frame, 1) << c.type;
        // In the middle of a step the picture still lies exactly on its cell, so nothing has
        // shifted.
        EXPECT_EQ(man.pixel_position, pixels_of(man.current));
        field.objects.remove(1, {0, 0});
    }
}

/// What a copier at {5, 5} does while the player, first seen facing south, moves east.
struct Copied {
    Cell way;
    Gen3Direction facing;
};

// Builds a new field for each call, so no copier inherits the facing remembered by another. The
// range of nine cells is wide enough not to stop the single step that is measured.
Copied copied(const char* edition, TestFieldMap map, int type, int copy, bool centered = false) {
    TestField field(edition, {std::move(map)});
    Gen3Object& player = field.add_player({12, 12}); // who moves first
    Gen3Object& copier = field.add({.local_id = 1,
                                    .cell = {5, 5},
                                    .elevation = 3,
                                    .movement_type = type,
                                    .movement_range = {9, 9}});
    // The player has to face south before the first frame, since that is when the copier takes
    // note of it; the later turn to the east is measured from there.
    Gen3ObjectEvents::set_direction(player, SOUTH);
    field.run();
    field.objects.hold(player, field.action(Gen3Action::WALK, EAST));
    player.player_copyable_movement = copy;
    // Sixteen frames are the length of one walked cell, so a copier that follows has gone one cell
    // at most.
    for (int frame = 0; frame < 16; ++frame) {
        field.objects.step_movements(false, centered);
    }
    return {copier.current - copier.initial, copier.facing};
}

// A copier that looks north has west on its left, hence {-1, 0}; one that looks west has south
// there, hence {0, 1}, as rows count downwards. The last checks change the surroundings: a
// centered player, grass everywhere, and a wall.
TEST(Gen3MovementTypes, CopyThePlayer) {
    struct Case {
        const char* what;
        int type, copy;
        Cell way;
        Gen3Direction facing;
    };
    // From south, east lies to the left; a copier turns that to where it looks itself.
    const Case cases[] = {
        {"looking north", 53, 2, {-1, 0}, WEST},   {"looking south", 54, 2, {1, 0}, EAST},
        {"looking west", 55, 2, {0, 1}, SOUTH},    {"looking east", 56, 2, {0, -1}, NORTH},
        {"a turn", 54, 1, {0, 0}, EAST},           {"a jump in place", 54, 6, {0, 0}, EAST},
        {"nothing to copy", 54, 0, {0, 0}, SOUTH}, {"grass only", 60, 2, {0, 0}, EAST},
    };
    for (const Case& c : cases) {
        for (const char* edition : {"falvik", "hadrune"}) {
            SCOPED_TRACE(std::string(edition) + ", " + c.what);
            const Copied did = copied(edition, meadow(), c.type, c.copy);
            EXPECT_EQ(did.way, c.way);
            EXPECT_EQ(did.facing, c.facing);
        }
    }
    EXPECT_EQ(copied("falvik", meadow(), 54, 2, true).way, (Cell{0, 0}))
        << "it begins while the player is on the way";
    TestFieldMap grass({0, 0}, std::vector<std::string>(20, std::string(20, 'w')));
    EXPECT_EQ(copied("falvik", grass, 60, 2).way, (Cell{1, 0}));
    TestFieldMap walls = meadow();
    // Rows come first: this is column 6 of row 5, the cell just east of the copier at {5, 5}.
    walls.rows[5][6] = '#';
    EXPECT_EQ(copied("falvik", walls, 54, 2).way, (Cell{0, 0}));
}

// A disguise is asked for once, in the first frame, and ends either by the reveal movement or with
// the object that wears it.
TEST(Gen3MovementTypes, ADisguiseIsThrownOff) {
    TestField field("falvik", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 58});
    EXPECT_EQ(effects_in(field.run()), (std::vector{29}));
    EXPECT_TRUE(effects_in(field.run(20)).empty());
    const int frames = field.carry_out(man, field.action(Gen3Action::REVEAL));
    EXPECT_GE(frames, 29);
    EXPECT_LE(frames, 32);
    EXPECT_EQ(man.disguise.spawned, false);

    // One who leaves takes it along.
    field.add({.local_id = 2, .cell = {5, 6}, .movement_type = 57});
    // This frame puts the disguise on; without it the removal would have no effect to stop.
    field.run();
    field.objects.remove(2, {0, 0});
    const Gen3Requests requests = field.run();
    // The assertion has to come before requests[0], which must not be read from an empty list.
    ASSERT_FALSE(requests.empty());
    EXPECT_EQ(requests[0].kind, Gen3Request::Kind::STOP_FIELD_EFFECT);
    EXPECT_EQ(requests[0].effect, 28);
}

// The reveal is reported while its movement is still running, and five frames of it leave a single
// entry.
TEST(Gen3MovementTypes, ABuriedTrainerTellsWhenItComesOut) {
    TestField field("thessol", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 63});
    field.run();
    EXPECT_TRUE(man.fixed_priority);
    field.objects.hold(man, field.action(Gen3Action::REVEAL));
    field.run(5);
    EXPECT_EQ(field.objects.stage().buried_reveals, (std::vector{0})) << "once";
    EXPECT_EQ(Gen3ObjectEvents::held_status(man), Gen3Held::RUNNING);
}

TEST(Gen3MovementTypes, ABerryTreeShowsHowItGrows) {
    TestField field("falvik", {meadow()});
    Gen3BerryTrees& trees = *field.events->berries;
    // The number 7 ties the two together: the object below carries it in sight_or_berry_tree and
    // takes its picture and palette from that tree.
    trees.plant(7, 3, 2);
    Gen3Object& tree =
        field.add({.local_id = 1, .cell = {5, 4}, .movement_type = 12, .sight_or_berry_tree = 7});
    field.run(5);
    EXPECT_EQ(tree.graphics_id, 11);
    EXPECT_EQ(tree.palette_num, 3);
    EXPECT_FALSE(field.objects.berry_tree_sparkling(1, {0, 0}));

    trees.plant(7, 3, 3);
    int frames = 0, blinks = 0, new_looks = 0;
    // 200 frames are more than the 129 of sparkling, so the count also shows that it stops.
    for (int frame = 0; frame < 200; ++frame) {
        field.run();
        const bool sparkles = field.objects.berry_tree_sparkling(1, {0, 0});
        frames += sparkles;
        blinks += sparkles && tree.invisible;
        // Of the 129 frames 65 show the new picture, so it replaces the old one about halfway
        // through and not at the end.
        new_looks += sparkles && tree.graphics_id == 12;
    }
    EXPECT_EQ(frames, 129) << "and one in which it ends";
    EXPECT_EQ(new_looks, 65);
    EXPECT_GT(blinks, 60);

    trees.remove(7);
    field.run(20);
    EXPECT_TRUE(tree.invisible);

    // Trees that were never seen wait.
    trees.plant(7, 3, 1, false);
    field.objects.allow_seen_berry_growth();
    EXPECT_FALSE(trees.tree(7).stop_growth);
}

// Drives the creature by a step counter kept in an event variable and by where the player stands.
// The steps build on each other, since the creature stays where the last one left it.
TEST(Gen3MovementTypes, TheCreatureOfTheIsleRunsAway) {
    TestFieldMap isle({26, 57}, std::vector<std::string>(24, std::string(24, 'W')));
    TestField field("thessol", {isle});
    Gen3Object& player = field.add_player({5, 10});
    Gen3Object& creature = field.add({.local_id = 1,
                                      .graphics_id = 229,
                                      .cell = {5, 5},
                                      .movement_type = 59,
                                      .movement_range = {9, 9}});
    Gen3ObjectEvents::set_direction(player, NORTH);
    // Makes the player walk one cell with the given counter and returns how far the creature moved
    // meanwhile. The variable and the copyable movement are set before the frames run, as the
    // creature reacts during them.
    const auto step = [&](int counter, Gen3Direction way) {
        field.events->var_set(Gen3EventData::VAR_ISLE_STEP_COUNTER, counter);
        field.objects.hold_next(player, field.action(Gen3Action::WALK, way));
        player.player_copyable_movement = 2;
        const Cell from = creature.current;
        field.run(16);
        return creature.current - from;
    };
    field.run();
    EXPECT_EQ(step(8, NORTH), (Cell{0, -1})) << "away from the player";
    EXPECT_FALSE(creature.invisible);
    EXPECT_EQ(step(18, NORTH), (Cell{0, 0})) << "it rests";
    EXPECT_TRUE(creature.invisible);
    // The player stands south-west of it: north and east lead away, by turns.
    player.current = player.previous = on_grid({3, 7});
    // The picture is moved along with the cell, as the walk that follows starts from both.
    player.pixel_position = pixels_of(player.current);
    // With the player to the south-west, counter 10 sends the creature north and counter 11 sends
    // it east.
    EXPECT_EQ(step(10, EAST), (Cell{0, -1}));
    player.current = player.previous = on_grid({2, 7});
    EXPECT_EQ(step(11, EAST), (Cell{1, 0}));
    // Where the grass ends behind it, it slips aside.
    for (const auto& [object, cell] :
         {std::pair{&creature, Cell{5, 0}}, std::pair{&player, Cell{5, 3}}}) {
        object->current = object->previous = on_grid(cell);
        object->pixel_position = pixels_of(object->current);
    }
    // The creature is on row 0 with the player coming from the south, so there is no cell to the
    // north and it goes one east instead.
    EXPECT_EQ(step(12, NORTH), (Cell{1, 0}));
}

} // namespace
} // namespace tavrel
