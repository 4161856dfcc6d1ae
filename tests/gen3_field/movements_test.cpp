/*
 * Gives objects numbered movement actions and checks how long they take, where they end and what
 * they show on the way. An action is handed over with hold or hold_next and advanced by field.run,
 * or carry_out does both and returns the frames used. A finished action stays on the object until
 * it is cleared or replaced, which is why later actions in a test go through hold_next or
 * carry_out. field.action looks up the number for an edition; numbers written out in a test belong
 * to the edition of its field.
 */
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using Objects = Gen3ObjectEvents;

constexpr const char* EDITIONS[] = {"falvik", "hadrune", "thessol"};

// One player carries out all cases in turn, so each has to leave it cleanly on a cell for the next
// to start from.
TEST(Gen3Movements, TakeTheirTimeAndEndOnTheirCell) {
    struct Case {
        Gen3Action action;
        int frames, cells;
        // Zero means that the group HAWE takes as long as the others. WALK_SLOW is the one that
        // differs, with 23 frames instead of 31.
        int hawe_frames = 0;
    };
    const Case cases[] = {
        {Gen3Action::FACE, 1, 0},
        {Gen3Action::WALK_SLOW, 31, 1, 23},
        {Gen3Action::CREEP, 31, 1},
        {Gen3Action::WALK, 16, 1},
        {Gen3Action::WALK_FAST, 8, 1},
        {Gen3Action::RIDE_CURRENT, 6, 1},
        {Gen3Action::WALK_FASTER, 4, 1},
        {Gen3Action::SLIDE, 2, 1},
        {Gen3Action::RUN, 8, 1},
        {Gen3Action::RUN_SLOW, 11, 1},
        {Gen3Action::SPIN, 8, 1},
        {Gen3Action::STEP_SLOW, 32, 0},
        {Gen3Action::STEP, 16, 0},
        {Gen3Action::STEP_FAST, 8, 0},
        {Gen3Action::STEP_FASTER, 4, 0},
        {Gen3Action::JUMP, 16, 1},
        {Gen3Action::JUMP_FAR, 32, 2},
        {Gen3Action::JUMP_OFF, 32, 1},
        {Gen3Action::JUMP_IN_PLACE, 16, 0},
        {Gen3Action::JUMP_TURN_AWAY, 16, 0},
        {Gen3Action::WHEELIE_FACE, 1, 0},
        {Gen3Action::WHEELIE_HOP_IN_PLACE, 16, 0},
        {Gen3Action::WHEELIE_HOP, 16, 1},
        {Gen3Action::WHEELIE_HOP_FAR, 32, 2},
        {Gen3Action::WHEELIE_STEP, 8, 0},
        {Gen3Action::WHEELIE_RIDE_UP, 8, 1},
        {Gen3Action::WHEELIE_RIDE, 8, 1},
        {Gen3Action::WHEELIE_RIDE_DOWN, 8, 1},
        {Gen3Action::WAIT_4, 4, 0},
        {Gen3Action::WAIT_16, 16, 0},
    };
    for (const char* edition : EDITIONS) {
        TestField field(edition, {meadow()}, {10, 10});
        Gen3Object& player = field.add_player({10, 10});
        for (const Case& c : cases) {
            // South and north cancel out, and so do west and east, so an action that exists in all
            // four directions brings the player back to where it began and never nearer to the
            // edge.
            for (const Gen3Direction direction : {SOUTH, NORTH, WEST, EAST}) {
                const int action = field.action(c.action, direction);
                // Not every edition knows every action, and a negative number marks one that is
                // lacking.
                if (action < 0) {
                    continue;
                }
                SCOPED_TRACE(std::string(edition) + " " + std::to_string(action));
                const Cell from = player.current;
                const bool hawe = field.objects.group() == Gen3Group::HAWE;
                EXPECT_EQ(field.carry_out(player, action),
                          hawe && c.hawe_frames != 0 ? c.hawe_frames : c.frames);
                // JUMP_FAR east from {10, 10} covers two cells and has to end on {12, 10}.
                EXPECT_EQ(player.current, from + step_of(direction) * c.cells);
                // The two cells differ while an object is under way, so equal ones show that it
                // has arrived.
                EXPECT_EQ(player.previous, player.current);
                EXPECT_EQ(player.pixel_position, pixels_of(player.current));
                EXPECT_EQ(player.jump_y, 0);
            }
        }
    }
}

// Tries every action number of an edition, including those that no other test names.
TEST(Gen3Movements, AllComeToAnEnd) {
    for (const char* edition : EDITIONS) {
        TestField field(edition, {meadow(40, 40)}, {20, 20});
        // The numbers run without a gap from 0, and the first one without a row ends the loop.
        for (int action = 0; gen3_action_row(field.objects.group(), action); ++action) {
            SCOPED_TRACE(std::string(edition) + " " + std::to_string(action));
            Gen3Object& object =
                field.add({.local_id = 1, .graphics_id = 86, .cell = {20, 20}, .movement_type = 8});
            // Some actions turn an object towards or away from the player, so there has to be one.
            // Both are made anew each time, because actions can leave an object hidden or locked.
            field.add_player({22, 20});
            // The limit leaves room for long actions such as the figure of 288 frames tested
            // below.
            EXPECT_LT(field.carry_out(object, action), 300);
            EXPECT_EQ(object.pixel_position, pixels_of(object.current));
            field.objects.remove(1, {0, 0});
            field.objects.remove(Gen3Object::PLAYER, {0, 0});
        }
    }
}

// Follows a held movement from none through running to finished, and checks which calls may put a
// new one in its place.
TEST(Gen3Movements, AreHeldUntilSomebodyClearsThem) {
    TestField field("falvik", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    const int walk = field.action(Gen3Action::WALK, EAST);
    EXPECT_EQ(Objects::held_status(man), Gen3Held::NONE);
    EXPECT_TRUE(field.objects.hold(man, walk));
    EXPECT_FALSE(field.objects.hold(man, walk)) << "one at a time";
    field.run(15);
    // While the movement runs this call only reports and clears nothing; one frame later it is
    // finished and still there.
    EXPECT_EQ(Objects::clear_held_if_finished(man), Gen3Held::RUNNING);
    field.run();
    EXPECT_EQ(Objects::held_status(man), Gen3Held::FINISHED);
    EXPECT_FALSE(field.objects.hold(man, walk)) << "a finished movement stays";
    EXPECT_TRUE(field.objects.hold_next(man, walk));
    EXPECT_FALSE(field.objects.hold_next(man, 200)) << "no such movement";
}

// Checks a jump frame by frame: when the cells change, how high it is, and which effects it asks
// for.
TEST(Gen3Movements, JumpOverALedgeInAnArc) {
    TestField field("falvik", {meadow()});
    Gen3Object& player = field.add_player({5, 5});
    field.run();
    field.objects.hold(player, field.action(Gen3Action::JUMP_FAR, EAST));
    Gen3Requests requests = field.run();
    EXPECT_EQ(effects_in(requests), (std::vector{3})) << "a shadow";
    // The first cell is taken in the very first frame, long before the picture gets there.
    EXPECT_EQ(player.current, on_grid({6, 5}));
    EXPECT_EQ(player.jump_y, -4);
    field.run();
    EXPECT_EQ(player.jump_y, -4) << "each height lasts two frames";
    // Together with the two frames above this makes 16, half of the 32 that the jump lasts, and
    // here the second cell is taken.
    field.run(14);
    EXPECT_EQ(player.current, on_grid({7, 5}));
    EXPECT_EQ(player.previous, on_grid({6, 5}));
    requests = field.run(16);
    EXPECT_EQ(effects_in(requests), (std::vector{10})) << "dust";
    EXPECT_FALSE(player.has_shadow);

    field.objects.hold_next(player, field.action(Gen3Action::JUMP_OFF, EAST));
    EXPECT_TRUE(effects_in(field.run(32)).empty()) << "neither shadow nor dust";

    Objects::set_direction(player, EAST);
    field.objects.hold_next(player, field.action(Gen3Action::JUMP_TURN_AWAY, EAST));
    // The turn comes in the eighth of sixteen frames, so after seven the object still looks east.
    field.run(7);
    EXPECT_EQ(player.facing, EAST);
    field.run();
    EXPECT_EQ(player.facing, WEST);
}

// Turns an object at {10, 10} towards or away from a player who is moved about it.
TEST(Gen3Movements, FaceWhoeverIsMeant) {
    TestField field("thessol", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {10, 10}, .movement_type = 9});
    Gen3Object& player = field.add_player({10, 12});
    const auto face = [&](int action) {
        field.carry_out(man, action);
        return man.facing;
    };
    EXPECT_EQ(face(62), SOUTH);
    EXPECT_EQ(face(63), NORTH) << "away from the player";
    // The player is now two columns and two rows away, which makes both west and south possible.
    player.current = on_grid({8, 12});
    EXPECT_EQ(face(62), WEST) << "columns come first";
    player.current = on_grid({10, 9});
    EXPECT_EQ(face(62), NORTH);
    // The player still stands to the north, so the answer shows that this action does not look at
    // it.
    EXPECT_EQ(face(78), WEST) << "as at the start";
}

TEST(Gen3Movements, HoverFlyAndGoInFigures) {
    TestField field("thessol", {meadow()});
    Gen3Object& bird = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    // Reads the height in the first frame and in every so-many-th after it: 33 frames with a step
    // of 4 give nine values, from frames 0 to 32.
    const auto heights = [&](int frames, int every) {
        std::vector<int> heights;
        for (int frame = 0; frame < frames; ++frame) {
            field.run();
            if (frame % every == 0) {
                heights.push_back(bird.jump_y);
            }
        }
        return heights;
    };
    // The action itself ends, yet the hovering it began goes on, as the heights read afterwards
    // show.
    field.carry_out(bird, 152);
    EXPECT_EQ(heights(33, 4), (std::vector{-1, 0, 1, 2, 3, 2, 1, 0, -1}));
    EXPECT_EQ(field.carry_out(bird, 154), 4) << "until it is back on its height";
    EXPECT_EQ(heights(8, 1), std::vector(8, 0));

    field.objects.hold_next(bird, 155);
    int left = 0, right = 0, up = 0, down = 0, frames = 0;
    // The loop runs until the movement reports its end, so the frames are counted and not assumed.
    // The extremes begin at 0, the offset at rest.
    while (Objects::held_status(bird) == Gen3Held::RUNNING) {
        field.run();
        ++frames;
        left = std::min(left, bird.x2);
        right = std::max(right, bird.x2);
        up = std::min(up, bird.jump_y);
        down = std::max(down, bird.jump_y);
    }
    EXPECT_EQ(frames, 288);
    EXPECT_EQ((std::array{left, right, up, down}), (std::array{-78, 78, -16, 16}));
    EXPECT_EQ(bird.x2, 0);

    field.carry_out(bird, 156);
    // Heights are negative upwards, so this is 160 pixels above the ground, and the next action
    // brings the object back down.
    EXPECT_EQ(bird.jump_y, -160);
    field.carry_out(bird, 157);
    EXPECT_EQ(bird.jump_y, 0);
}

TEST(Gen3Movements, PlayStartedAnimations) {
    TestField field("hadrune", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    // The parts add up to 125 frames, the first of which only starts the animation.
    EXPECT_EQ(field.carry_out(man, 153), 1 + 13 + 17 + 13 + 81) << "two hops and a rest";
    EXPECT_EQ(field.carry_out(man, 154), 1 + 64) << "a shake";
    field.run(16);
    // The action has ended sixteen frames before, but the picture is still off its place.
    EXPECT_NE(man.x2, 0) << "which goes on until somebody ends it";
}

// Follows the icon's offset from frame to frame while it leaps up and falls back.
TEST(Gen3Movements, ShowAnIconThatRisesAndSettles) {
    TestField field("falvik", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    field.run();
    field.objects.hold(man, 86);
    std::vector<int> offsets;
    for (int frame = 0; frame < 12; ++frame) {
        field.run();
        offsets.push_back(field.objects.stage().effects.at(0)->y_offset);
    }
    // The speed begins at -5 and grows by one each frame: -5, then -5 - 4 = -9, then -9 - 3 = -12,
    // up to the top at -15. The same steps lead back to 0, where it stays.
    EXPECT_EQ(offsets, (std::vector{-5, -9, -12, -14, -15, -15, -14, -12, -9, -5, 0, 0}));
    EXPECT_TRUE(field.objects.field_effect_active(0));
    const Gen3Requests requests = field.run(40);
    EXPECT_FALSE(field.objects.field_effect_active(0)) << "its animation is over";
    EXPECT_EQ(requests.back().kind, Gen3Request::Kind::STOP_FIELD_EFFECT);
}

TEST(Gen3Movements, BreakAnObstacle) {
    TestField field("falvik", {meadow()});
    Gen3Object& rock =
        field.add({.local_id = 1, .graphics_id = 86, .cell = {5, 5}, .movement_type = 8});
    // The sum is 43 frames, and at its end the object is only hidden, not removed.
    EXPECT_EQ(field.carry_out(rock, 90), 1 + 9 + 32 + 1) << "it breaks, then blinks";
    EXPECT_TRUE(rock.invisible);
    EXPECT_TRUE(rock.active) << "who asked for it takes it away";
}

// Action 148 locks an object's picture and facing, action 149 frees them, and there is room for
// sixteen locked objects.
TEST(Gen3Movements, LockPicturesOfSixteenObjects) {
    TestField field("thessol", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    field.carry_out(man, 148);
    EXPECT_TRUE(man.inanimate);
    EXPECT_TRUE(man.facing_locked);
    field.objects.hold_next(man, field.action(Gen3Action::WALK, EAST));
    field.run();
    EXPECT_TRUE(man.anim.paused) << "it glides";
    field.run(15);
    field.carry_out(man, 149);
    EXPECT_FALSE(man.inanimate);
    EXPECT_FALSE(man.facing_locked);

    for (int id = 1; id <= 17; ++id) {
        // One object plays seventeen by changing its number. None of them is unlocked, so their
        // places stay taken and the seventeenth finds none.
        man.local_id = id;
        // Without this reset the lock of the last round would still show and the seventeenth would
        // seem to succeed.
        man.inanimate = false;
        field.carry_out(man, 148);
        EXPECT_EQ(man.inanimate, id <= 16) << id;
    }
}

} // namespace
} // namespace tavrel
