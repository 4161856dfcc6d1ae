/*
 * Checks the player's avatar: opening it, walking, running, bumping, jumping, its state within a
 * step, and what scripts and vehicles do to it. Most tests build a PlayedField from a few map
 * rows, hold buttons for an exact number of frames and then look at the cell, the facing or the
 * sounds. The frame counts build on each other: a turn takes 8 frames, an ordinary step 16, and a
 * step counts as the new cell from its first frame. Changing one press() therefore shifts what the
 * later ones meet.
 */
#include "game/gen3/field/player/avatar.h"

#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

namespace Key = Gen3Key;
using Kind = Gen3Request::Kind;
using Sounds = std::vector<std::string_view>;
using State = Gen3PlayerState;
using Tile = Gen3Player::Tile;

constexpr std::string_view EDITIONS[] = {"falvik", "hadrune", "thessol"};

// Sets the three flags without asking for the edition, so one call serves every field. Without it,
// even holding B gives no cell in under 16 frames.
void learn_to_run(PlayedField& field) {
    for (const int flag : {2144, 2095, 2240}) {
        field.events->flag_set(flag);
    }
}

TEST(Gen3Avatar, OpensForAPlayer) {
    TestField field("thessol", {meadow()});
    EXPECT_FALSE(Gen3Avatar::open(field.objects, on_grid({5, 5}), SOUTH, 2));
    EXPECT_FALSE(Gen3Avatar::open(field.objects, on_grid({5, 5}), SOUTH_WEST, 0));
    const auto girl = Gen3Avatar::open(field.objects, on_grid({5, 5}), NOWHERE, 1);
    ASSERT_TRUE(girl);
    EXPECT_EQ(girl->object().graphics_id, 89);
    // With the girl these COUNT - 1 objects fill the stage. She then gets another local_id but
    // keeps her slot, so a new player finds no room.
    for (int id = 1; id < Gen3ObjectStage::COUNT; ++id) {
        field.add({.local_id = id, .cell = {id, 9}, .movement_type = 8});
    }
    field.objects.object(girl->slot()).local_id = 99;
    EXPECT_FALSE(Gen3Avatar::open(field.objects, on_grid({5, 5}), SOUTH, 0)) << "no room";
}

TEST(Gen3Avatar, GoesAsFastAsTheGroundAllows) {
    struct Case {
        const char* what;
        char ground;
        int keys;
        int map_type;
        // The order is that of EDITIONS, which indexes this list.
        std::vector<int> frames; ///< a cell in Falvik, in Hadrune, in Thessol
    };
    const Case cases[] = {
        {"a walk", '.', 0, 3, {16, 16, 16}},
        {"a run", '.', Key::B, 3, {8, 8, 8}},
        {"in a house", '.', Key::B, 8, {16, 8, 8}},
        {"through long grass", 'W', Key::B, 3, {16, 8, 16}},
        {"over planks", 'p', Key::B, 3, {16, 16, 16}},
        {"up stairs", 'r', 0, 3, {16, 23, 16}},
        {"running up them", 'r', Key::B, 3, {8, 11, 8}},
    };
    for (const Case& c : cases) {
        for (std::size_t i = 0; i < std::size(EDITIONS); ++i) {
            SCOPED_TRACE(c.what + (" in " + std::string(EDITIONS[i])));
            // A strip one cell wide with the start at its bottom. The three calls of paces() below
            // enter 2, 1 and 2 cells, so seven cells of ground are enough.
            TestFieldMap map({0, 0}, std::vector<std::string>(8, std::string(1, c.ground)));
            map.rows.back() = "@";
            map.letters['p'] = {.behavior = 10};
            map.letters['r'] = {.behavior = 42};
            map.events.type = c.map_type;
            PlayedField field(EDITIONS[i], map);
            EXPECT_GE(field.paces(Key::UP | c.keys, 1).at(0), 16) << "it has to learn to run";
            learn_to_run(field);
            // The last step of the call above began before the flags were set and is still under
            // way. Asking for 0 cells walks on into the next cell and drops the count, so that the
            // old pace is not measured.
            field.paces(Key::UP | c.keys, 0);
            EXPECT_EQ(field.paces(Key::UP | c.keys, 1), (std::vector{c.frames[i]}));
        }
    }
}

TEST(Gen3Avatar, TurnsBeforeItWalks) {
    PlayedField field("thessol", TestFieldMap({0, 0}, {"...", ".@.", "..."}));
    field.press(Key::LEFT, 8);
    EXPECT_EQ(field.player().facing, WEST);
    EXPECT_EQ(field.cell(), (Cell{1, 1}));
    field.press(0, 20);
    EXPECT_EQ(field.cell(), (Cell{1, 1})) << "a short press only turns";
    // Eight frames turn the player north and the ninth begins the step, which already changes the
    // cell. Of the 16 frames to the right, 15 finish that step and the last begins the next, with
    // no turn between.
    field.press(Key::UP, 9);
    EXPECT_EQ(field.cell(), (Cell{1, 0}));
    field.press(Key::RIGHT, 16);
    EXPECT_EQ(field.cell(), (Cell{2, 0})) << "on the way it turns without stopping";
}

TEST(Gen3Avatar, BumpsIntoWhatIsInTheWay) {
    struct Case {
        const char* what;
        char here, ahead;
        int key;
        Sounds sounds;
    };
    const Case cases[] = {
        {"a wall", '.', '#', Key::UP, {"wall_hit"}},
        {"a door", '.', 'D', Key::UP, {}},
        {"a way out", 'o', '#', Key::DOWN, {}},
        {"beside it", 'o', '#', Key::LEFT, {"wall_hit"}},
        {"a ledge from below", '.', 'v', Key::UP, {"wall_hit"}},
    };
    for (const std::string_view edition : EDITIONS) {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.what + (" in " + std::string(edition)));
            const char side = c.ahead;
            // The player starts on the @, walks onto the cell called here and then faces the one
            // ahead. For DOWN the rows are turned upside down, so that the same walk leads south.
            TestFieldMap map({0, 0},
                             {std::string{side, side, side}, std::string{side, c.here, side},
                              std::string{side, '@', side}, std::string(3, side)});
            map.letters['o'] = {.behavior = 101};
            if (c.key == Key::DOWN) {
                std::swap(map.rows[0], map.rows[3]);
                std::swap(map.rows[1], map.rows[2]);
            }
            PlayedField field(edition, map);
            field.paces(c.key == Key::DOWN ? Key::DOWN : Key::UP, 0);
            field.settle();
            // Only LEFT needs a turn first, as the walk onto the cell already faces the other
            // ways. The sounds so far are then thrown away, so that just the bump is heard.
            field.press(c.key, c.key == Key::LEFT ? 8 : 0);
            field.sounds();
            // A bump lasts 32 frames and sounds once, at its start. The single frame after it must
            // therefore sound again if the key is still held.
            field.press(c.key, 32);
            EXPECT_EQ(field.sounds(), c.sounds);
            EXPECT_EQ(field.player().current, field.player().previous);
            field.press(c.key);
            EXPECT_EQ(field.sounds(), c.sounds) << "again and again";
        }
    }
}

TEST(Gen3Avatar, GivesUpABump) {
    for (const std::string_view edition : EDITIONS) {
        SCOPED_TRACE(edition);
        TestFieldMap map({0, 0}, {"...", "...", ".@."});
        map.events.objects = {{.local_id = 1, .cell = {1, 1}, .movement_type = 8}};
        PlayedField field(edition, map);
        Gen3Object& man = *field.objects.by_identity(1, {0, 0});
        // Eight frames to turn and ten of the bump, which is thus far from over when LEFT is
        // pressed. The step to the left must still begin in that very frame.
        field.press(Key::UP, 8 + 10);
        EXPECT_EQ(field.sounds(), (Sounds{"wall_hit"}));
        field.press(Key::LEFT);
        EXPECT_EQ(field.cell(), (Cell{0, 2})) << "another way is free at once";

        // Each press uses 15 frames to finish the step before it. The 16th begins the way back to
        // the right, and then the bump into the man.
        field.press(Key::RIGHT, 16);
        field.press(Key::UP, 16);
        EXPECT_EQ(field.cell(), (Cell{1, 2}));
        field.objects.move_to_map_coords(man, on_grid({0, 0}));
        // The man has gone, but the bump has only just begun. In Thessol the player walks on at
        // once, in the others not within these two frames.
        field.press(Key::UP, 2);
        EXPECT_EQ(field.cell().y == 1, edition == "thessol") << "the others finish it";
    }
}

TEST(Gen3Avatar, JumpsDownLedges) {
    PlayedField field("falvik", TestFieldMap({0, 0}, {"@", "v", "."}));
    field.press(Key::DOWN, 32);
    EXPECT_EQ(field.cell(), (Cell{0, 2}));
    EXPECT_EQ(field.sounds(), (Sounds{"ledge"}));
    EXPECT_EQ(field.events->stat(43), 1);
    // Twenty frames are more than the turn needs, so the player does try to go up and the ledge
    // holds it back.
    field.press(Key::UP, 20);
    EXPECT_EQ(field.cell(), (Cell{0, 2}));
}

TEST(Gen3Avatar, KnowsWhereItIsInAStep) {
    // What leads nowhere, by the editions' numbers of movements.
    const std::map<std::string_view, std::vector<std::pair<int, int>>> stationary = {
        {"falvik", {{0, 3}, {16, 20}, {25, 40}, {98, 109}, {122, 125}}},
        {"thessol", {{0, 3}, {16, 20}, {25, 40}, {100, 111}, {124, 127}}},
        {"hadrune", {{0, 7}, {24, 28}, {33, 48}, {112, 123}, {136, 139}}},
    };
    for (const auto& [edition, spans] : stationary) {
        PlayedField field(edition, TestFieldMap({0, 0}, {"@"}));
        Gen3ObjectEvents::clear_held(field.player());
        field.avatar->update_tile_state();
        EXPECT_EQ(field.avatar->tile_state(), Tile::NOT_MOVING);
        for (int action = 0; action < 170; ++action) {
            // The loop runs over the same numbers for all editions, and those that hold_next()
            // refuses are passed over.
            if (!field.objects.hold_next(field.player(), action)) {
                continue;
            }
            const bool still = std::ranges::any_of(spans, [=](const auto& span) {
                return action >= span.first && action <= span.second;
            });
            field.avatar->update_tile_state();
            EXPECT_EQ(field.avatar->tile_state(), still ? Tile::NOT_MOVING : Tile::TRANSITION)
                << action;
            // No frame is run here, so the end of the movement is set by hand. A movement that
            // leads somewhere goes from TRANSITION to CENTER, while a stationary one is NOT_MOVING
            // before and after.
            field.player().held_movement_finished = true;
            field.avatar->update_tile_state();
            EXPECT_EQ(field.avatar->tile_state(), still ? Tile::NOT_MOVING : Tile::CENTER)
                << action;
        }
    }

    PlayedField field("thessol", TestFieldMap({0, 0}, {"..", "@."}));
    field.press(Key::UP, 8);
    field.avatar->update_tile_state();
    EXPECT_EQ(field.avatar->tile_state(), Tile::CENTER) << "it has just turned";
    EXPECT_TRUE(field.avatar->accepts_field_buttons());
    // These eight frames are the first half of a step, so the buttons are refused until it ends.
    field.press(Key::UP, 8);
    EXPECT_FALSE(field.avatar->accepts_field_buttons()) << "not between two cells";
}

TEST(Gen3Avatar, StandsStillForScripts) {
    PlayedField field("thessol", TestFieldMap({0, 0}, {"...", "@..", "..."}));
    field.press(Key::RIGHT, 8);
    // Five frames of the step pass before the freeze, which must leave it running. The 11 frames
    // without buttons complete the 16, and only then does the freeze put the player into the FACE
    // action.
    field.press(Key::RIGHT, 5);
    field.avatar->freeze_for_script();
    EXPECT_EQ(field.player().movement_frame, 5) << "not in mid-step";
    field.press(0, 11);
    field.avatar->update_tile_state();
    field.avatar->freeze_for_script();
    EXPECT_EQ(field.player().movement_action, field.action(Gen3Action::FACE, EAST));
    field.avatar->stop_for_script();
    EXPECT_EQ(field.player().movement_direction, EAST);
}

TEST(Gen3Avatar, TravelsAsItsEditionKnows) {
    struct Case {
        State wanted;
        std::vector<int> graphics; ///< of a girl in Falvik and Hadrune
    };
    const Case cases[] = {
        {State::FAST_BIKE, {90, 8}},   {State::TRICK_BIKE, {91, 8}}, {State::SURFING, {92, 9}},
        {State::UNDERWATER, {112, 9}}, {State::ON_FOOT, {89, 7}},
    };
    // The index picks both the edition and the column of graphics, so only Falvik and Hadrune are
    // run.
    for (int i = 0; i < 2; ++i) {
        PlayedField field(EDITIONS[i], TestFieldMap({0, 0}, {"@"}), 1);
        for (const Case& c : cases) {
            field.avatar->change_to(c.wanted);
            EXPECT_EQ(field.player().graphics_id, c.graphics[static_cast<std::size_t>(i)]);
        }
    }

    // Through a door on the bike, but out of a script on foot.
    PlayedField field("thessol", TestFieldMap({0, 0}, {".@."}), 1);
    EXPECT_EQ(field.avatar->get_on_off(State::FAST_BIKE).at(0).kind, Kind::CYCLING_MUSIC);
    // Any value but the default would do; it shows below that arrive() hands the challenge on to
    // the new avatar.
    field.avatar->cycling_challenge() = {.on = true, .collisions = Clamped<0, 100>(7)};
    // Facing west makes the two arrivals differ: by the door the direction is kept, on foot it
    // becomes south.
    field.press(Key::LEFT, 8);
    for (const bool afoot : {false, true}) {
        // Each arrival gets a stage of its own and leaves the old avatar on its bike, so the
        // second get_on_off() below gets off.
        Gen3ObjectEvents objects(field.camera, field.events);
        const auto next = field.avatar->arrive(objects, on_grid({2, 0}), afoot);
        ASSERT_TRUE(next);
        EXPECT_EQ(next->object().graphics_id, afoot ? 89 : 90);
        EXPECT_EQ(next->object().facing, afoot ? SOUTH : WEST);
        EXPECT_TRUE(next->object().tracked_by_camera);
        EXPECT_EQ(static_cast<Gen3Avatar&>(*next).cycling_challenge().collisions, 7);
    }
    EXPECT_EQ(field.avatar->get_on_off(State::FAST_BIKE).at(0).kind, Kind::SPECIAL_MAP_MUSIC);
    EXPECT_EQ(field.player().graphics_id, 89);
}

} // namespace
} // namespace tavrel
