/*
 * Checks when a trainer notices the player and how it then walks up. A test draws a small map as
 * rows of text, with the player at the @, and puts trainers on it through Guarded. Calling check()
 * fills the list of approaching trainers; come() then starts the approach and runs field frames
 * and sight steps in turn until the waiting script is released. The requests gathered on the way
 * stay in told, where the tests look for effects, camera moves and the end. check() has to come
 * before come(), since the approach works from the trainers it found.
 */
#include "game/gen3/field/trainers/trainer_sight.h"

#include "game/gen3/world/effects.h"
#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

using Kind = Gen3Request::Kind;

// Base numbers: the trainer at index i gets script 500 + i and battle number 7 + i, so the second
// one has 501 and 8.
constexpr int SCRIPT = 500, TRAINER = 7;

/// Trainers on a map, each with a battle script of its own: the first is trainer 7.
struct Guarded {
    Guarded(std::string_view edition, std::vector<std::string> rows,
            std::vector<Gen3ObjectTemplate> trainers, const std::vector<int>& modes = {},
            int layout = 0)
        : field(edition, guarded(std::move(rows), std::move(trainers), modes, layout)),
          sight(field.objects, *field.avatar) {}

    /// The frames until the waiting script may go on.
    int come() {
        field.objects.freeze_except_player();
        field.events->controls_locked = true;
        // Replaces what an earlier call gathered. Otherwise a second come() would find the
        // SCRIPT_ENABLE of the first approach and stop at once.
        told = sight.start_approach();
        int frames = 0;
        // The count goes up only while the request is missing, so it ends as the number of frames
        // played. A result of 1000 means the script was never released, which the callers' upper
        // bounds turn into a failure.
        while (!heard(Kind::SCRIPT_ENABLE) && ++frames < 1000) {
            field.frame(0);
            const Gen3Requests more = sight.step();
            told.insert(told.end(), more.begin(), more.end());
        }
        return frames;
    }
    // Looks through everything gathered since come() last began, not just the latest frame.
    bool heard(Kind kind) const { return find_request(told, kind) != nullptr; }

    // Finds an object by its local id, which starts at 1. The pointer is not checked, so the
    // object must still exist when this is called.
    Gen3Object& trainer(int id = 1) { return *field.objects.by_identity(id, {0, 0}); }
    // Objects count their cells from the corner of the bordered grid; taking CORNER off gives the
    // cell as the rows of the test show it.
    Cell cell_of(int id = 1) { return trainer(id).current - Gen3MapGrid::CORNER; }

    // Must stay declared before sight: members are built in this order, and sight is given this
    // field's objects and avatar.
    PlayedField field;
    Gen3TrainerSight sight;
    Gen3Requests told;

private:
    static TestFieldMap guarded(std::vector<std::string> rows,
                                std::vector<Gen3ObjectTemplate> trainers,
                                const std::vector<int>& modes, int layout) {
        TestFieldMap map({0, 0}, std::move(rows));
        for (std::size_t i = 0; i < trainers.size(); ++i) {
            const int id = static_cast<int>(i);
            // Local ids follow the order of the list, from 1, whatever the template said before.
            trainers[i].local_id = id + 1;
            trainers[i].elevation = 3;
            trainers[i].script = SCRIPT + id;
            // Trainers beyond the end of `modes` get mode 0, so a test names modes only where they
            // matter.
            map.battles[SCRIPT + id] = {i < modes.size() ? modes[i] : 0, TRAINER + id};
        }
        map.events.objects = std::move(trainers);
        map.events.layout_id = layout;
        return map;
    }
};

Gen3ObjectTemplate looking(Gen3Direction direction, Cell cell, int range, int type = 1) {
    return {.cell = cell,
            .movement_type = Gen3MovementTypes::facing(direction),
            .trainer_type = type,
            .sight_or_berry_tree = range};
}

TEST(Gen3TrainerSight, SeesThePlayer) {
    constexpr std::string_view EDITIONS[] = {"falvik", "hadrune", "thessol"};
    struct Case {
        const char* what;
        const char* lane; ///< the trainer stands on its first cell
        Gen3Direction looks;
        int range, type;
        // Holds the first letters of the editions: "fht" means all three, "f" only falvik, and an
        // empty string none.
        std::string_view seen; ///< in which of the editions
    };
    const Case cases[] = {
        {"beside it", ".@", EAST, 1, 1, "fht"},
        {"as far as it looks", "...@", EAST, 3, 1, "fht"},
        {"further away", "...@", EAST, 2, 1, ""},
        {"behind it", "...@", WEST, 9, 1, ""},
        {"all round, from the ash", "...@", WEST, 9, 3, "fht"},
        {"by somebody who waits to be asked", "...@", EAST, 9, 2, ""},
        {"behind a wall", "..#@", EAST, 9, 1, "f"},
        {"over a puddle", ".__@", EAST, 9, 1, "fht"},
    };
    for (const Case& c : cases) {
        for (const std::string_view edition : EDITIONS) {
            SCOPED_TRACE(c.what + (" in " + std::string(edition)));
            Guarded lane(edition, {c.lane}, {looking(c.looks, {0, 0}, c.range, c.type)});
            // Only the first letter is looked up, so the editions in this test need different
            // initials.
            const bool seen = c.seen.find(edition[0]) != std::string_view::npos;
            EXPECT_EQ(lane.sight.check(), seen);
            ASSERT_EQ(lane.sight.approaching().size(), seen ? 1U : 0U);
            if (seen) {
                EXPECT_EQ(lane.sight.approaching()[0].script, SCRIPT);
                // The trainer stands at x 0 of a single row, so the player's own x is the
                // distance: 3 for "...@".
                EXPECT_EQ(lane.sight.approaching()[0].distance, lane.field.cell().x);
                // Marks trainer 7, the one with script 500, as beaten; the same look must then
                // find nobody.
                lane.field.events->flag_set(Gen3TrainerSight::BEATEN_FLAGS + TRAINER);
                EXPECT_FALSE(lane.sight.check()) << "only once";
            }
        }
    }
}

TEST(Gen3TrainerSight, TakesOnPairs) {
    struct Case {
        const char* what;
        std::string_view edition;
        std::vector<int> modes; ///< of two trainers who both see the player
        bool two_usable;
        // Object slots, not indices: the first trainer is in slot 1 and the second in slot 2, as
        // the player has slot 0.
        std::vector<int> slots;
    };
    // The mode decides together with the edition and `two_usable`. With one usable creature, mode
    // 7 in thessol and mode 4 in wenthal pass the first trainer over, so slot 2 is taken instead.
    // Mode 6 in thessol comes without the second trainer even if two could fight, while in wenthal
    // it does not keep the first from coming.
    const Case cases[] = {
        {"two at once", "thessol", {0, 0}, true, {1, 2}},
        {"one after the other", "thessol", {0, 0}, false, {1}},
        {"one at a time", "falvik", {0, 0}, true, {1}},
        {"a pair alone", "thessol", {6, 0}, true, {1}},
        {"no pair for one creature", "thessol", {7, 0}, false, {2}},
        {"nor there", "wenthal", {4, 0}, false, {2}},
        {"no pair there", "wenthal", {6, 0}, false, {1}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Guarded lane(c.edition, {"..@.."}, {looking(EAST, {0, 0}, 5), looking(WEST, {4, 0}, 5)},
                     c.modes);
        EXPECT_TRUE(lane.sight.check(c.two_usable));
        std::vector<int> slots;
        for (const Gen3TrainerSight::Trainer& trainer : lane.sight.approaching()) {
            slots.push_back(trainer.slot);
        }
        EXPECT_EQ(slots, c.slots);
    }
}

TEST(Gen3TrainerSight, AsksForTheFlagsOfAFacility) {
    // On these layouts the answer comes from the callback, asked by object slot. Without one, or
    // when it returns true for slot 1, the trainer is not seen; false for slot 1 lets it come.
    // Only layout 361 keeps the trainer's own script, the other reports -1.
    for (const int layout : {361, 415}) {
        Guarded floor("thessol", {"..@"}, {looking(EAST, {0, 0}, 5)}, {}, layout);
        EXPECT_FALSE(floor.sight.check());
        EXPECT_FALSE(floor.sight.check(true, [](int) { return true; }));
        EXPECT_TRUE(floor.sight.check(true, [](int slot) { return slot != 1; }));
        EXPECT_EQ(floor.sight.approaching()[0].script, layout == 361 ? SCRIPT : -1);
    }
}

TEST(Gen3TrainerApproach, ComesUpToThePlayer) {
    for (const std::string_view edition : {"falvik", "wenthal"}) {
        Guarded lane(edition, {"....@"}, {looking(EAST, {0, 0}, 5)});
        ASSERT_TRUE(lane.sight.check());
        const int frames = lane.come();
        EXPECT_EQ(effects_in(lane.told), (std::vector{Gen3Effect::EXCLAMATION_MARK}));
        // From x 0 to the cell beside the player at x 4 are three cells of 16 frames, so at least
        // 48 frames pass. The rest of the approach must take less than the whole life of the icon.
        EXPECT_GT(frames, 3 * 16);
        EXPECT_LT(frames, 3 * 16 + Gen3ObjectEvents::ICON_FRAMES);
        EXPECT_EQ(lane.cell_of(), (Cell{3, 0}));
        // Only falvik turns the player towards the trainer, who comes from the west; in wenthal
        // the player goes on facing south.
        EXPECT_EQ(lane.field.player().facing, edition == "falvik" ? WEST : SOUTH);
        EXPECT_EQ(lane.trainer().movement_type, Gen3MovementTypes::FACE_EAST);
        // The template moves along with the object, so a trainer put up again from it would appear
        // where it stopped, not where it began.
        EXPECT_EQ(lane.field.objects.template_by_id(1, {0, 0})->cell, (Cell{3, 0}));
        EXPECT_TRUE(lane.sight.step().empty()) << "once";
    }
}

TEST(Gen3TrainerApproach, BringsTheSecondAfterTheFirst) {
    Guarded lane("thessol", {"...@.."}, {looking(EAST, {0, 0}, 5), looking(WEST, {5, 0}, 5)});
    ASSERT_TRUE(lane.sight.check());
    lane.come();
    // Both were seen, but the first approach must leave the second trainer waiting on its own
    // cell.
    EXPECT_EQ(lane.cell_of(2), (Cell{5, 0}));
    // Makes the second trainer the one to come, and has to be called between the two approaches.
    // It returns false once there is nobody left to bring.
    EXPECT_TRUE(lane.sight.prepare_second());
    EXPECT_TRUE(lane.trainer(1).frozen);
    lane.come();
    EXPECT_EQ(lane.cell_of(2), (Cell{4, 0}));
    EXPECT_FALSE(lane.sight.prepare_second());
    EXPECT_TRUE(lane.sight.start_approach().empty()) << "nobody comes twice";
}

TEST(Gen3TrainerApproach, ComesOutOfHiding) {
    for (const int type : {Gen3MovementTypes::TREE_DISGUISE, Gen3MovementTypes::BURIED}) {
        const bool buried = type == Gen3MovementTypes::BURIED;
        Gen3ObjectTemplate hidden = looking(SOUTH, {0, 0}, 5, buried ? 3 : 1);
        hidden.movement_type = type;
        Guarded lane("thessol", {".", ".", ".", "@"}, {hidden});
        ASSERT_TRUE(lane.sight.check());
        EXPECT_LT(lane.come(), 300);
        const std::vector<int> effects = effects_in(lane.told);
        // Only the buried trainer stirs up ash, and just once; the disguised one comes out without
        // it.
        EXPECT_EQ(std::ranges::count(effects, Gen3Effect::ASH_PUFF), buried ? 1 : 0);
        EXPECT_EQ(lane.cell_of(), (Cell{0, 2}));
        // Hiding uses a fixed drawing priority, which must be let go once the trainer walks in the
        // open.
        EXPECT_FALSE(lane.trainer().fixed_priority);
        EXPECT_EQ(lane.trainer().movement_type, Gen3MovementTypes::FACE_SOUTH);
    }

    // A script brings one out, and goes on when it stands there.
    Gen3ObjectTemplate hidden = looking(SOUTH, {0, 0}, 5, 3);
    hidden.movement_type = Gen3MovementTypes::BURIED;
    Guarded lane("falvik", {".", ".", "@"}, {hidden});
    lane.field.objects.hold(lane.trainer(), lane.field.action(Gen3Action::REVEAL));
    int frames = 0;
    while (lane.trainer().movement_type == Gen3MovementTypes::BURIED && ++frames < 300) {
        lane.field.frame(0);
        lane.sight.step();
        // Exactly one of the two must hold after each step: the action is finished, or the trainer
        // is still buried. If they came apart, a script waiting for the action could go on too
        // early.
        EXPECT_NE(Gen3ObjectEvents::held_status(lane.trainer()) == Gen3Held::FINISHED,
                  lane.trainer().movement_type == Gen3MovementTypes::BURIED);
    }
    EXPECT_LT(frames, 100);
    EXPECT_EQ(lane.cell_of(), (Cell{0, 0}));
}

TEST(Gen3TrainerApproach, IsSeenFromFarBelow) {
    const std::vector<std::string> near{".", ".", ".", "@"}, far{".", ".", ".", ".", "@"},
        above{"@", ".", ".", ".", "."};
    Gen3ObjectTemplate buried = looking(SOUTH, {0, 0}, 7, 3), buried_below = buried;
    buried.movement_type = buried_below.movement_type = Gen3MovementTypes::BURIED;
    buried_below.cell = {0, 4};
    struct Case {
        const char* what;
        // References are enough here: initialising an aggregate with braces keeps the temporaries
        // from looking() alive as long as `cases` itself.
        const std::vector<std::string>& rows;
        const Gen3ObjectTemplate& trainer;
        bool camera_goes;
        Cell comes_to;
    };
    // The camera goes at a distance of 4 but not at 3, and only when the trainer is above the
    // player. The last case is also 4 cells away, but from below.
    const Case cases[] = {
        {"near", near, looking(SOUTH, {0, 0}, 7), false, {0, 2}},
        {"far", far, looking(SOUTH, {0, 0}, 7), true, {0, 3}},
        {"out of the ash", far, buried, true, {0, 3}},
        {"from below, where the camera would lose it", above, buried_below, false, {0, 1}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Guarded lane("hadrune", c.rows, {c.trainer});
        ASSERT_TRUE(lane.sight.check());
        lane.come();
        std::vector<int> followed;
        for (const Gen3Request& request : lane.told) {
            if (request.kind == Kind::CAMERA_FOLLOW) {
                followed.push_back(request.object);
            }
        }
        // Slot 2 is the camera's own object, the next free one after player and trainer; following
        // slot 0 afterwards brings the view back to the player.
        EXPECT_EQ(followed, c.camera_goes ? (std::vector{2, 0}) : std::vector<int>());
        // The camera's object has the local id 127 and must be gone at the end, or it would keep a
        // slot.
        EXPECT_FALSE(lane.field.objects.by_identity(127, {0, 0}));
        EXPECT_EQ(lane.cell_of(), c.comes_to);
    }

    // Without room for the camera's object nobody calls from there.
    std::vector<Gen3ObjectTemplate> crowd = {looking(SOUTH, {0, 0}, 7)};
    // Player, trainer and these 14 make 16 objects. They fill columns 1 to 7 of two rows, which
    // leaves column 0 open for the trainer's look. The player is only 2 cells away, yet the free
    // slot is still asked for.
    for (int i = 0; i < 14; ++i) {
        crowd.push_back({.cell = {1 + i % 7, i / 7}, .movement_type = 8});
    }
    Guarded lane("hadrune", {"........", "........", "@......."}, crowd);
    EXPECT_FALSE(lane.sight.check());
    // Giving up any one of the bystanders makes room again.
    lane.trainer(9).active = false;
    EXPECT_TRUE(lane.sight.check());
}

TEST(Gen3TrainerApproach, EndsWithItsTrainer) {
    Guarded lane("thessol", {"....@"}, {looking(EAST, {0, 0}, 5)});
    ASSERT_TRUE(lane.sight.check());
    lane.sight.start_approach();
    lane.trainer().active = false;
    // The first step after the trainer has vanished reports nothing and the next one releases the
    // script, so the script does not wait for ever.
    EXPECT_TRUE(lane.sight.step().empty());
    EXPECT_EQ(lane.sight.step().at(0).kind, Kind::SCRIPT_ENABLE);
}

} // namespace
} // namespace tavrel
