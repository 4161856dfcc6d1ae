/*
 * Tests a single object on a map, without any world around it: when it shows, how it steps, turns,
 * spins and bounces, and how long its bubble stays. Time passes only through the tick calls, one
 * pass or frame each. An object's cell is where its steps will end, and the steps still to run say
 * how far behind it is drawn. Scripted steps wait in a queue, which is played in order until it is
 * empty.
 */
#include "game/world/overworld/people/map_object.h"

#include <gtest/gtest.h>

#include "game/core/random.h"

namespace tavrel {
namespace {

using Object = Gen2WorldObject;

// Index 0 and the missing last value serve every test here; only the movement and the cell make a
// difference.
Object object_with(int movement, Cell cell = {5, 5}) {
    return Object::from_event(0, {.cell = cell, .movement = movement}, std::nullopt);
}

TEST(MapObject, IsThereByTheHour) {
    struct Case {
        const char* what;
        int hour_1, hour_2, hour, time_of_day;
        bool visible;
    };
    // Both hours are included, and a first hour above the second runs past midnight: 20 to 4 holds
    // 22 and 4 but not 12. When hour_1 is -1, hour_2 names the time of day instead: 4 fits times 2
    // and 3, but not 1.
    const Case cases[] = {
        {"always", -1, -1, 3, 2, true},
        {"past midnight", 20, 4, 22, 2, true},
        {"past midnight", 20, 4, 4, 2, true},
        {"past midnight", 20, 4, 12, 1, false},
        {"by night", -1, 4, 22, 2, true},
        {"in the dark", -1, 4, 22, 3, true},
        {"by night", -1, 4, 12, 1, false},
        {"equal hours", 9, 9, 12, 1, true},
        {"within the day", 9, 17, 17, 1, true},
        {"within the day", 9, 17, 18, 2, false},
        {"no hour is known", 9, 17, -1, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Object object;
        object.event.hour_1 = c.hour_1;
        object.event.hour_2 = c.hour_2;
        EXPECT_EQ(object.visible_at(c.hour, c.time_of_day), c.visible);
    }
}

TEST(MapObject, WalksItsQueueToTheEnd) {
    // The object is already given its final cell. Three steps right are still to run, so the first
    // one goes from x 8 - 3 = 5 to 6.
    Object object = object_with(Object::MOVEMENT_STILL + 1, {8, 2});
    for (int step = 0; step < 3; ++step) {
        object.queue_step(
            {.direction = RIGHT, .passes = 8, .facing = RIGHT, .kind = StepKind::STEP});
    }
    object.queue_step({.facing = UP}); // turns once it has arrived
    auto span = object.step_span();
    ASSERT_TRUE(span);
    EXPECT_EQ(span->from, (Cell{5, 2}));
    EXPECT_EQ(span->to, (Cell{6, 2}));
    std::vector<int> frames;
    // Three steps of 8 passes make 24. The last pass also takes the turn behind them, so by then
    // the queue is empty and the object looks up.
    for (int pass = 1; object.tick_step(); ++pass) {
        frames.push_back(object.frame);
        EXPECT_EQ(object.scripted_steps, pass < 24);
        EXPECT_EQ(object.facing, pass < 24 ? FACING_RIGHT : FACING_UP);
    }
    ASSERT_EQ(frames.size(), 24u);
    // The frame is the pass divided by 4: passes 1 to 3 give 0, 4 to 7 give 1, and 8 starts 2.
    EXPECT_EQ((std::vector(frames.begin(), frames.begin() + 9)),
              (std::vector{0, 0, 0, 1, 1, 1, 1, 2, 2}));
    EXPECT_EQ(object.step_offset(16), Point());
}

TEST(MapObject, StandsOnBothLegsWhenItHasRun) {
    Object object = object_with(Object::MOVEMENT_WANDER);
    object.start_step(RIGHT, STEP_PASSES_FAST);
    while (object.tick_step()) {
    }
    EXPECT_EQ(object.frame, 0);
}

TEST(MapObject, TurnsAtOnceWhenNothingRuns) {
    Object object = object_with(Object::MOVEMENT_WANDER);
    // A turn has no passes of its own, so with an empty queue there is nothing to wait for.
    object.queue_step({.facing = LEFT});
    EXPECT_EQ(object.facing, FACING_LEFT);
    EXPECT_FALSE(object.scripted_steps || object.is_stepping());
    // A wait of 0 lasts 256 passes, as a byte that is counted down before it is tested would.
    object.queue_wait(0);
    EXPECT_EQ(object.step_remaining, 256);
}

TEST(MapObject, PushedBouldersSlide) {
    Object boulder = object_with(Object::MOVEMENT_STRENGTH_BOULDER);
    boulder.start_step(RIGHT, 16);
    for (int pass = 0; pass < 8; ++pass) {
        boulder.tick_step();
        EXPECT_EQ(boulder.frame, 0);
    }
    // After 8 of 16 passes it is half a cell short of (5, 5), which is 8 of the 16 pixels to the
    // left, and (4, 5) is still being left.
    EXPECT_EQ(boulder.step_offset(16), (Point{-8, 0}));
    EXPECT_EQ(boulder.vacating_cell(), (Cell{4, 5}));
    EXPECT_FALSE(boulder.takes_facing());
}

TEST(MapObject, SomeNeverStandStill) {
    Object spinner = object_with(Object::MOVEMENT_SPINCOUNTERCLOCKWISE);
    EXPECT_EQ(spinner.facing, FACING_LEFT);
    EXPECT_EQ(spinner.idle_passes, 16);
    std::vector<int> facings;
    // Each facing is fed back in, so four turns must visit all four sides and end where they
    // began.
    for (int turn = 0, facing = FACING_DOWN; turn < 4; ++turn) {
        facings.push_back(facing = next_spin_facing(spinner.event.movement, facing));
    }
    EXPECT_EQ(facings, (std::vector{FACING_RIGHT, FACING_UP, FACING_LEFT, FACING_DOWN}));
    EXPECT_EQ(next_spin_facing(Object::MOVEMENT_SPINCLOCKWISE, FACING_DOWN), FACING_LEFT);

    Object bouncer = object_with(Object::MOVEMENT_MIRELK);
    int turns = 0;
    for (int pass = 0; pass < 32; ++pass) {
        // Each true counts as 1, and 32 passes with 4 turns make one turn in 8 passes.
        turns += bouncer.tick_bounce();
    }
    EXPECT_EQ(turns, 4);
}

TEST(MapObject, BigDollsCoverFourCells) {
    const Object doll = object_with(Object::MOVEMENT_BIGDOLL, {4, 6});
    // The cell is the upper left one of the four, so the doll reaches from (4, 6) to (5, 7).
    EXPECT_TRUE(doll.occupies({4, 6}) && doll.occupies({5, 7}));
    EXPECT_FALSE(doll.occupies({6, 6}) || doll.occupies({3, 6}));
    EXPECT_EQ(doll.big_object_shape(), Gen2WorldSprite::BIG_SHAPE_ASYMMETRIC);
}

TEST(MapObject, BubblesGoByThemselves) {
    Object object;
    object.set_emote(0, true, 60);
    // The first 59 frames report nothing, and the 60th takes the bubble away and says so.
    for (int frame = 1; frame < 60; ++frame) {
        EXPECT_FALSE(object.tick_emote());
    }
    EXPECT_TRUE(object.tick_emote());
    EXPECT_FALSE(object.emote_visible);
    object.set_emote(0, true);
    EXPECT_FALSE(object.tick_emote());
    EXPECT_TRUE(object.emote_visible) << "until somebody hides it";
}

TEST(MapObject, ReloadedMapsShowItAsBefore) {
    Object walker = object_with(Object::MOVEMENT_WANDER);
    walker.start_step(LEFT, 16);
    walker.facing = FACING_LEFT;
    walker.set_emote(3, true, 9);
    Object again = object_with(Object::MOVEMENT_WANDER);
    // A step under way and a bubble pass over to the new object, which would otherwise jump to its
    // cell or lose its bubble.
    again.carry_presentation_from(walker);
    EXPECT_EQ(again.facing, FACING_LEFT);
    EXPECT_EQ(again.step_remaining, 16);
    EXPECT_TRUE(again.emote_visible);

    Object idler = object_with(Object::MOVEMENT_WANDER);
    idler.facing = FACING_UP;
    again = object_with(Object::MOVEMENT_WANDER);
    again.carry_presentation_from(idler);
    EXPECT_EQ(again.facing, FACING_DOWN) << "only walkers keep their facing";
}

} // namespace
} // namespace tavrel
