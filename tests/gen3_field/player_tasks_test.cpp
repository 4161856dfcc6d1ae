/*
 * Checks what the player does over many frames: pushing boulders, getting on and off the water,
 * using moves, climbing waterfalls and being thrown about by mats. A test starts the action
 * through the avatar or by holding a button, then runs frames until the controls are free or a
 * certain request is heard. Who unlocks the controls matters throughout: the task itself, a runner
 * it has handed over to, or the script that waits for it. Shows placed in objects.runners act as
 * those runners and record how they were started.
 */
#include "game/gen3/field/player/player_tasks.h"

#include "game/gen3/world/effects.h"
#include "tests/gen3_field/avatar_fixture.h"

namespace tavrel {
namespace {

namespace Key = Gen3Key;
using Kind = Gen3Request::Kind;
using Sounds = std::vector<std::string_view>;
using State = Gen3PlayerState;

constexpr Gen3Helper HELPER{25, 1, 2};

/// A show of so many frames that tells how it was started.
struct Show : Gen3FieldRunner {
    explicit Show(int shown_effect, int frames) : effect_(shown_effect), length(frames) {}
    bool start(const Start& start, Gen3Requests&) override {
        started = start;
        left = length;
        // A show of 0 frames refuses to start, which tells the caller that nobody has taken over.
        return length > 0;
    }
    bool active() const override { return left > 0; }
    int effect() const override { return effect_; }
    void animate(Gen3Requests&) override { left = std::max(left - 1, 0); }

    int effect_, length, left = 0;
    Start started;
};

Show& add_show(std::unique_ptr<Gen3FieldRunner>& place, int effect, int frames) {
    auto show = std::make_unique<Show>(effect, frames);
    // Moving the pointer leaves the show where it is in memory, so the reference is good until the
    // place gets another runner.
    Show& made = *show;
    place = std::move(show);
    return made;
}

/// Frames until the player is free again, its buttons held all the while.
int wait_for_control(PlayedField& field, int keys, int most = 1000) {
    int frames = 0;
    // A lock that is not lifted ends the wait after the given number of frames, so a test fails on
    // its numbers and does not hang.
    while (field.events->controls_locked && frames < most) {
        field.frame(keys);
        ++frames;
    }
    return frames;
}

TEST(Gen3PlayerTasks, PushesBoulders) {
    struct Case {
        const char* what;
        std::string_view edition;
        const char* way; ///< from the player on, the boulder beside it
        bool strong, rolls;
    };
    const Case cases[] = {
        {"on free ground", "falvik", "@B.", true, true},
        {"the same", "thessol", "@B.", true, true},
        {"the same", "hadrune", "@B.", true, true},
        {"without strength", "thessol", "@B.", false, false},
        {"against a wall", "thessol", "@B#", true, false},
        {"not up stairs", "thessol", "@Bs", true, false},
        {"into a hole", "hadrune", "@Bh", true, true},
        {"that is a wall there", "falvik", "@Bh", true, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what + (" in " + std::string(c.edition)));
        TestFieldMap map({0, 0}, {c.way});
        map.letters['B'] = {};
        map.letters['s'] = {.behavior = 96};
        // The hole has collision set as well, like a wall. In hadrune the boulder goes in all the
        // same, in falvik it stops.
        map.letters['h'] = {.behavior = 102, .collision = 1};
        map.events.objects = {{.local_id = 1,
                               .graphics_id = c.edition == "hadrune" ? 97 : 87,
                               .cell = {1, 0},
                               .movement_type = 8,
                               .trainer_type = 900 & 255,
                               .flag = 77}};
        PlayedField field(c.edition, map);
        if (c.strong) {
            field.events->flag_set(field.events->strength_flag());
        }
        field.press(Key::RIGHT, 9);
        EXPECT_EQ(field.events->controls_locked, c.rolls);
        EXPECT_EQ(field.sounds(), (Sounds{c.rolls ? "m_strength" : "wall_hit"}));
        // The reference stays usable after the boulder has fallen: the object is inactive then,
        // and that is read below.
        const Gen3Object& boulder = *field.objects.by_identity(1, {0, 0});
        EXPECT_EQ(boulder.current == on_grid({2, 0}), c.rolls);
        if (!c.rolls) {
            continue;
        }
        // The button stays down throughout, yet the player must not follow before the boulder is
        // done.
        EXPECT_EQ(wait_for_control(field, Key::RIGHT), 31);
        EXPECT_EQ(field.cell(), (Cell{0, 0})) << "the player stays where it is";
        EXPECT_EQ(boulder.active, std::string_view(c.what) != "into a hole");
        // With the lock gone, one more frame is enough to enter the cell the boulder has left.
        field.press(Key::RIGHT, 1);
        EXPECT_EQ(field.cell(), (Cell{1, 0}));
    }
}

TEST(Gen3PlayerTasks, GetsOntoTheWaterAndOff) {
    for (const std::string_view edition : {"falvik", "hadrune", "thessol"}) {
        SCOPED_TRACE(edition);
        TestFieldMap map({0, 0}, {"@~~~."});
        map.events.objects = {{.local_id = 1, .cell = {3, 0}, .elevation = 1, .movement_type = 8}};
        PlayedField field(edition, map);
        Show& banner = add_show(field.objects.runners.banner, Gen3Effect::SHOW_CREATURE, 20);
        field.press(Key::RIGHT, 12);
        field.sounds();

        // surf() returns its requests, and heard() looks in told, so they have to be stored there.
        field.told = field.avatar->surf(HELPER);
        EXPECT_TRUE(field.heard(Kind::SURF_MUSIC));
        EXPECT_TRUE(field.objects.field_effect_active(Gen3Effect::SURF));
        field.press(Key::RIGHT, 2);
        EXPECT_TRUE(field.objects.by_identity(1, {0, 0})->frozen);
        // The banner alone takes 20 frames, and getting onto the water more than 32 on top.
        EXPECT_GT(wait_for_control(field, Key::RIGHT), 20 + 32);
        EXPECT_EQ(banner.started.helper.species, 25);
        EXPECT_TRUE(banner.started.outdoors && banner.started.no_ducking);
        EXPECT_FALSE(field.objects.field_effect_active(Gen3Effect::SURF));
        EXPECT_EQ(field.cell(), (Cell{1, 0}));
        EXPECT_EQ(field.player().graphics_id, 2);
        // Remembered before the landing, so that the list of effects can be searched for this very
        // sprite afterwards.
        const auto creature = field.player().field_effect_sprite;
        ASSERT_TRUE(creature);
        EXPECT_EQ(creature->bob, Gen3Bob::PLAYER_AND_MON);

        // The object on {3, 0} would block the way to the shore at {4, 0}.
        field.objects.by_identity(1, {0, 0})->active = false;
        EXPECT_EQ(field.paces(Key::RIGHT, 1), (std::vector{8}));
        // Emptied so that the requests heard next stem from the landing and not from getting on.
        field.told.clear();
        field.paces(Key::RIGHT, 0);
        EXPECT_TRUE(field.events->controls_locked);
        EXPECT_TRUE(field.heard(Kind::RESTORE_FIELD_MUSIC));
        wait_for_control(field, Key::RIGHT);
        EXPECT_EQ(field.cell(), (Cell{4, 0}));
        EXPECT_EQ(field.player().graphics_id, 0);
        EXPECT_FALSE(field.player().field_effect_sprite);
        EXPECT_EQ(std::ranges::count(field.objects.stage().effects, creature), 0);
        EXPECT_EQ(field.heard(Kind::REFRESH_HELP_CONTEXT), edition == "hadrune");
    }
}

TEST(Gen3PlayerTasks, StaysOnTheWaterWhereTheShoreIsTaken) {
    TestFieldMap map({0, 0}, {"@~."});
    map.letters['@'] = {.behavior = 21, .elevation = 1};
    map.events.objects = {{.local_id = 1, .cell = {2, 0}, .elevation = 3, .movement_type = 8}};
    PlayedField field("thessol", map);
    // Put on the water directly, without the task. The shore at {2, 0} is occupied, so no landing
    // starts: the player stops one cell short and keeps its controls.
    field.avatar->change_to(State::SURFING);
    field.press(Key::RIGHT, 40);
    EXPECT_EQ(field.cell(), (Cell{1, 0}));
    EXPECT_FALSE(field.events->controls_locked);
}

TEST(Gen3PlayerTasks, UsesFieldMoves) {
    struct Case {
        int effect, statistic;
        Sounds sounds;
        bool hawe;
    };
    // A statistic of 0 means that none is counted, and the last column tells whether hadrune knows
    // the move.
    const Case cases[] = {
        {Gen3Effect::CUT_TREE, 18, {"m_cut"}, true},
        {Gen3Effect::BREAK_ROCK, 19, {"m_rock_throw"}, true},
        {Gen3Effect::STRENGTH, 0, {}, true},
        {Gen3Effect::OPEN_CAVE, 0, {}, false},
        {Gen3Effect::OPEN_TREE, 0, {}, false},
        {Gen3Effect::OPEN_SHRUB, 0, {}, false},
    };
    for (const std::string_view edition : {"falvik", "hadrune"}) {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.effect);
            PlayedField field(edition, TestFieldMap({0, 0}, {"@."}));
            Show& banner = add_show(field.objects.runners.banner, Gen3Effect::SHOW_CREATURE, 20);
            const bool known = edition == "falvik" || c.hawe;
            EXPECT_EQ(field.avatar->use_move(c.effect, HELPER), known);
            EXPECT_EQ(field.objects.field_effect_active(c.effect), known);
            if (!known) {
                continue;
            }
            // Locked here as by a script that calls the move. The move lets the script go on with
            // SCRIPT_ENABLE but must leave the lock alone.
            field.events->controls_locked = true;
            int frames = 0;
            while (!field.heard(Kind::SCRIPT_ENABLE) && ++frames < 200) {
                field.frame(Key::RIGHT);
            }
            EXPECT_GT(frames, 20);
            EXPECT_LT(frames, 40);
            EXPECT_FALSE(banner.started.no_ducking);
            EXPECT_EQ(field.sounds(), c.sounds);
            EXPECT_EQ(field.events->stat(c.statistic), c.statistic == 0 ? 0 : 1);
            EXPECT_TRUE(field.events->controls_locked) << "the script has to end it";
            EXPECT_FALSE(field.avatar->body().prevent_step);
            EXPECT_EQ(field.player().graphics_id, 0);
        }
        PlayedField field(edition, TestFieldMap({0, 0}, {"@."}));
        // Getting onto the water has its own call, surf(), and use_move() turns it down.
        EXPECT_FALSE(field.avatar->use_move(Gen3Effect::SURF, HELPER));
    }
}

TEST(Gen3PlayerTasks, HandsTheMoveToWhoShowsIt) {
    PlayedField field("thessol", TestFieldMap({0, 0}, {"@."}));
    field.avatar->change_to(State::FAST_BIKE);
    Show& grass = add_show(field.objects.runners.cut_grass, Gen3Effect::CUT_GRASS, 5);
    field.avatar->use_move(Gen3Effect::CUT_AROUND, HELPER);
    field.press(0, 40);
    EXPECT_EQ(grass.started.player, field.avatar->slot());
    EXPECT_TRUE(field.events->controls_locked) << "the cutter gives them back";

    // With 0 frames start() returns false, and the move has to unlock the controls by itself.
    grass.length = 0;
    field.avatar->use_move(Gen3Effect::CUT_AROUND, HELPER);
    field.press(0, 40);
    EXPECT_FALSE(field.events->controls_locked) << "nobody else would";

    Show& entrance = add_show(field.objects.runners.secret_power, Gen3Effect::TREE_ENTRANCE, 5);
    field.avatar->use_move(Gen3Effect::OPEN_TREE, HELPER);
    field.press(0, 40);
    // The runner calls itself TREE_ENTRANCE, while the move it is to show travels in the start
    // data.
    EXPECT_EQ(entrance.started.effect, Gen3Effect::OPEN_TREE);
    EXPECT_TRUE(entrance.started.on_bike);
    EXPECT_FALSE(field.heard(Kind::SCRIPT_ENABLE)) << "the entrance does so";
}

TEST(Gen3PlayerTasks, OpensTheChamberOnce) {
    TestFieldMap ruins({24, 6}, std::vector<std::string>(24, std::string(12, '.')));
    ruins.rows[23][10] = '@';
    PlayedField field("pellisk", ruins);
    field.avatar->use_move(Gen3Effect::STRENGTH, HELPER);
    field.press(0, 40);
    EXPECT_EQ(field.sounds(), (Sounds{"bang"}));
    EXPECT_FALSE(field.events->controls_locked);
    // Grid {15, 27} is {8, 20} on the map, two cells left of the player at {10, 23} and three
    // above it.
    EXPECT_EQ(field.camera->grid->metatile_id_at({15, 27}), 563);
    EXPECT_EQ(field.camera->grid->collision_at({16, 27}), 3);
    EXPECT_EQ(field.camera->grid->elevation_at({16, 27}), 3);
    // With the chamber open, the same move on the same spot does what it does elsewhere and wakes
    // the script.
    field.avatar->use_move(Gen3Effect::STRENGTH, HELPER);
    field.press(0, 40);
    EXPECT_TRUE(field.heard(Kind::SCRIPT_ENABLE));
}

TEST(Gen3PlayerTasks, ClimbsAWaterfall) {
    for (const std::string_view edition : {"falvik", "hadrune"}) {
        TestFieldMap map({0, 0}, {"~", "f", "f", "f", "@"});
        map.letters['f'] = {.behavior = 19, .elevation = 1};
        PlayedField field(edition, map);
        field.press(Key::UP, 3);
        field.avatar->climb_waterfall(HELPER);
        EXPECT_TRUE(field.objects.field_effect_active(Gen3Effect::CLIMB_WATERFALL));
        const int frames = wait_for_control(field, Key::UP);
        EXPECT_EQ(field.cell(), (Cell{0, 0}));
        // From row 4 to row 0 the player climbs four cells of at least 31 frames each, 124 in all,
        // and up to 14 more may pass around them.
        EXPECT_GE(frames, 4 * 31);
        EXPECT_LT(frames, 4 * 31 + 15);
        EXPECT_FALSE(field.objects.field_effect_active(Gen3Effect::CLIMB_WATERFALL));
    }
}

TEST(Gen3PlayerTasks, IsThrownAboutByMats) {
    TestFieldMap map({0, 0}, {".@ms."});
    map.letters['m'] = {.behavior = 187};
    map.letters['s'] = {.behavior = 188};
    PlayedField field("thessol", map);
    field.press(Key::RIGHT, 8 + 16);
    // sounds() hands out what was played and forgets it, so this drops the sounds made on the way
    // to the mat.
    field.sounds();
    field.press(0, 40);
    // The first mat makes the player hop where it stands, so it is still on {2, 0}. One arrival
    // sets it off once, and the next ten frames stay silent.
    EXPECT_EQ(field.sounds(), (Sounds{"ledge", "ledge"}));
    EXPECT_EQ(field.cell(), (Cell{2, 0}));
    field.press(0, 10);
    EXPECT_TRUE(field.sounds().empty()) << "it stands there until it goes";

    field.press(Key::RIGHT, 17);
    EXPECT_EQ(field.sounds(), (Sounds{"warp_in"}));
    EXPECT_TRUE(field.events->controls_locked);
    std::vector<Gen3Direction> turns;
    // Changes of facing are recorded, not frames: 18 entries are the first facing and 17 turns
    // after it.
    while (field.events->controls_locked && turns.size() < 100) {
        if (turns.empty() || turns.back() != field.player().facing) {
            turns.push_back(field.player().facing);
        }
        field.frame(0);
    }
    EXPECT_EQ(turns.size(), 18U);
    EXPECT_EQ(turns.front(), SOUTH);
    field.settle();
    EXPECT_EQ(field.cell(), (Cell{2, 0})) << "back where it came from";
}

} // namespace
} // namespace tavrel
