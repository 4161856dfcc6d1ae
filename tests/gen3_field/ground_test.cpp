/*
 * Tests what objects do to the ground they stand on or cross, and what the ground does to them:
 * effects and how long they last, elevation, bobbing and reflections. A test places an object on a
 * map of lettered cells, may give it actions through `hold`, `hold_next` or `carry_out`, and
 * advances the field with `run`, which hands back the requests of those frames. Several tests
 * first run one frame, so that what comes from the spawn is not counted with what follows.
 */
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using Objects = Gen3ObjectEvents;

/// Strips of ground, each a row of four cells that an object crosses from left to right.
struct Strip {
    const char* what;
    const char* cells;
    Gen3Action action;
    std::vector<int> tolquay, hawe; ///< the effects that begin on the way
};

// Sends an object over a strip and gives the effects begun, in order. It starts on the plain cell
// left of the strip and takes three steps, so it enters the first three cells; the fourth is not
// reached.
std::vector<int> crossed(const char* edition, const Strip& strip) {
    TestFieldMap map({0, 0}, {"......", std::string(".") + strip.cells + "....", "......"});
    map.letters['h'] = {.behavior = 209};
    map.letters['d'] = {.behavior = 6};
    map.letters['S'] = {.behavior = 7};
    map.letters['r'] = {.behavior = 16};
    map.letters['f'] = {.behavior = 23};
    map.letters['o'] = {.behavior = 40};
    map.letters['e'] = {.behavior = 34};
    map.letters['u'] = {.behavior = 21};
    TestField field(edition, {map});
    Gen3Object& man =
        field.add({.local_id = 1, .cell = {0, 1}, .elevation = 3, .movement_type = 8});
    field.run();
    std::vector<int> all;
    for (int step = 0; step < 3; ++step) {
        field.objects.hold_next(man, field.action(strip.action, EAST));
        const std::vector<int> begun =
            effects_in(field.run(strip.action == Gen3Action::WALK ? 16 : 32));
        all.insert(all.end(), begun.begin(), begun.end());
    }
    return all;
}

TEST(Gen3Ground, ShowsWhatFeetDoToIt) {
    // The numbers follow the three steps. In `.ww.` the first step begins nothing and the next two
    // begin 4 each. A current begins 34 once although all three cells are current, as an effect
    // still running is not begun again. With each jump comes a 3, and then what the landing cell
    // calls for: 10 on land, 12 and 4 in grass, 14 in water.
    const Strip strips[] = {
        {"dry land", "....", Gen3Action::WALK, {}, {}},
        {"tall grass", ".ww.", Gen3Action::WALK, {4, 4}, {4, 4}},
        {"long grass", "WW..", Gen3Action::WALK, {17, 17}, {}},
        {"their own grass", ".h..", Gen3Action::WALK, {}, {4}},
        {"sand", "ss..", Gen3Action::WALK, {13, 13}, {13, 13}},
        {"deep sand", "dd..", Gen3Action::WALK, {39, 24, 24}, {}},
        {"short grass", "SS..", Gen3Action::WALK, {41}, {}},
        {"a pond", "rr..", Gen3Action::WALK, {5, 5}, {5, 5}},
        {"puddles", "__..", Gen3Action::WALK, {5, 15, 15, 5, 15}, {5, 15, 15, 5, 15}},
        {"a current", "fff.", Gen3Action::WALK, {34}, {34}},
        {"a hot spring", "ooo.", Gen3Action::WALK, {42}, {42}},
        {"seaweed", "e...", Gen3Action::WALK, {53}, {53}},
        {"jumping on land", "....", Gen3Action::JUMP, {3, 10, 3, 10, 3, 10}, {3, 10, 3, 10, 3, 10}},
        {"jumping through grass",
         ".w..",
         Gen3Action::JUMP,
         {3, 10, 3, 12, 4, 3, 10},
         {3, 10, 3, 12, 4, 3, 10}},
        {"jumping into water",
         ".u..",
         Gen3Action::JUMP,
         {3, 10, 3, 14, 3, 10},
         {3, 10, 3, 14, 3, 10}},
    };
    for (const Strip& strip : strips) {
        SCOPED_TRACE(strip.what);
        EXPECT_EQ(crossed("thessol", strip), strip.tolquay);
        EXPECT_EQ(crossed("wenthal", strip), strip.hawe);
    }
}

TEST(Gen3Ground, TellsOfEachMoment) {
    TestField field("falvik", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    const auto moments = [](const Gen3Requests& requests) {
        std::vector<Gen3Request::Kind> kinds;
        for (const Gen3Request& request : requests) {
            kinds.push_back(request.kind);
        }
        return kinds;
    };
    using enum Gen3Request::Kind;
    // Three frames, yet the spawn is told once; the walk of 16 frames further down then tells both
    // its begin and its end.
    EXPECT_EQ(moments(field.run(3)), (std::vector{GROUND_AT_SPAWN}));
    field.objects.hold(man, field.action(Gen3Action::WALK, EAST));
    EXPECT_EQ(moments(field.run(16)), (std::vector{GROUND_AT_STEP_BEGIN, GROUND_AT_STEP_END}));
}

TEST(Gen3Ground, LiftsWhoStandsOnIt) {
    TestFieldMap map({0, 0}, {"..4B5,W"});
    map.letters['4'] = {.elevation = 4};
    map.letters['B'] = {.elevation = 15};
    map.letters['5'] = {.elevation = 5};
    TestField field("thessol", {map});
    Gen3Object& man = field.add({.local_id = 1, .elevation = 3, .movement_type = 8});
    std::vector<int> now, drawn;
    field.run();
    for (int step = 0; step < 5; ++step) {
        field.carry_out(man, field.action(Gen3Action::WALK, EAST));
        now.push_back(man.current_elevation);
        drawn.push_back(man.previous_elevation);
    }
    // On the way over `.4B5,` from elevation 3, the current elevation follows the cell, except
    // that 15 leaves the 4 as it was. `previous_elevation` also passes over 0 and stays 5 on the
    // last cell.
    EXPECT_EQ(now, (std::vector{3, 4, 4, 5, 0})) << "a bridge belongs to every height";
    EXPECT_EQ(drawn, (std::vector{3, 4, 4, 5, 5}));
    EXPECT_EQ(man.priority, 2);
    man.previous = man.current = on_grid({6, 0});
    // He is put on the long grass by hand, with no step to raise this flag, so the test raises it
    // to have the ground looked at again.
    man.trigger_ground_effects = true;
    field.run();
    EXPECT_EQ(man.subsprite_table, 4) << "long grass hides its legs";
}

TEST(Gen3Ground, LeavesTracksThatFade) {
    TestFieldMap map = meadow();
    map.rows[5] = std::string(20, 's');
    TestField field("falvik", {map});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    field.run();
    field.objects.hold(man, field.action(Gen3Action::WALK, EAST));
    std::string seen;
    for (int frame = 1; frame <= 57; ++frame) {
        field.run();
        const auto& effects = field.objects.stage().effects;
        // One character for each frame: `-` without an effect, a space for a hidden one, `#` for
        // one that is drawn.
        seen += effects.empty() ? '-' : effects[0]->invisible ? ' ' : '#';
    }
    // 41 frames in full view, then 15 that alternate between hidden and drawn, and gone in frame
    // 57.
    EXPECT_EQ(seen, std::string(41, '#') + " # # # # # # # " + "-");
}

TEST(Gen3Ground, GrassStaysWithWhoStandsInIt) {
    TestFieldMap map = meadow();
    map.rows[5] = std::string(20, 'w');
    TestField field("falvik", {map});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    Gen3Requests requests = field.run(100);
    // A single 4 in 100 frames: the grass effect begins once and lasts while he stands there.
    EXPECT_EQ(effects_in(requests), (std::vector{4}));
    EXPECT_TRUE(field.objects.field_effect_active(4));
    field.objects.hold(man, field.action(Gen3Action::WALK, NORTH));
    field.run(17);
    EXPECT_FALSE(field.objects.field_effect_active(4));

    field.objects.hold_next(man, field.action(Gen3Action::WALK, SOUTH));
    field.run(50);
    EXPECT_TRUE(field.objects.field_effect_active(4));
    field.camera->grid->set_metatile_id(on_grid({5, 5}), 0);
    field.run();
    EXPECT_FALSE(field.objects.field_effect_active(4)) << "somebody has cut it";
}

TEST(Gen3Ground, EffectsGoWithTheirObject) {
    TestFieldMap map = meadow();
    map.rows[5] = std::string(20, '_');
    TestField field("falvik", {map});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    field.run();
    field.objects.hold(man, field.action(Gen3Action::WALK, EAST));
    const Gen3Requests begun = field.run(2);
    EXPECT_EQ(effects_in(begun), (std::vector{15}));
    EXPECT_EQ(begun.at(0).name, "puddle");
    // `remove` is given no list of requests, so the end of the puddle effect is told by the next
    // `run`.
    field.objects.remove(1, {0, 0});
    const Gen3Requests ended = field.run();
    ASSERT_EQ(ended.size(), 1u);
    EXPECT_EQ(ended[0].kind, Gen3Request::Kind::STOP_FIELD_EFFECT);
    EXPECT_EQ(ended[0].effect, 15);
}

TEST(Gen3Ground, NothingBeginsWithoutASpriteSlot) {
    TestField field("falvik", {meadow()});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    field.run();
    Gen3Requests requests;
    int started = 0;
    // Each start takes a sprite slot. The 47th try fails and adds no request, so both counts are
    // 46; the limit of 100 ends the loop should the slots not run out.
    while (field.objects.start_effect_sprite(man, 10, -1, false, requests) && started < 100) {
        ++started;
    }
    EXPECT_EQ(started, 46);
    EXPECT_EQ(requests.size(), 46u);
    EXPECT_EQ(field.objects.start_surf_blob(man, man.current), nullptr);
    EXPECT_EQ(field.carry_out(man, field.action(Gen3Action::JUMP, EAST)), 16) << "all else goes on";
}

TEST(Gen3Ground, ASurferBobs) {
    struct Case {
        const char* edition;
        int period, height;
    };
    TestFieldMap lake({0, 0}, std::vector<std::string>(12, std::string(12, '~')));
    for (const Case& c : {Case{"falvik", 32, -4}, Case{"hadrune", 0, 0}}) {
        TestField field(c.edition, {lake});
        Gen3Object& player = field.add_player({5, 5});
        player.field_effect_sprite = field.objects.start_surf_blob(player, player.current);
        ASSERT_NE(player.field_effect_sprite, nullptr);
        EXPECT_FALSE(field.objects.field_effect_active(8)) << "nobody waits for it";
        player.field_effect_sprite->bob = Gen3Bob::PLAYER_AND_MON;
        int lowest = 0, highest = 0;
        for (int frame = 0; frame < 64; ++frame) {
            field.run();
            // `y2` is an offset that is negative upwards, and both extremes start from 0, so a
            // result of 0 and 0, as in hadrune, means that the blob did not move at all.
            lowest = std::min(lowest, player.field_effect_sprite->y2);
            highest = std::max(highest, player.field_effect_sprite->y2);
        }
        EXPECT_EQ(lowest, c.height);
        EXPECT_EQ(highest, 0);
        field.objects.destroy_effect_sprite(player.field_effect_sprite);
        EXPECT_TRUE(field.objects.stage().effects.empty());
    }
}

TEST(Gen3Ground, ADiverSinksAndRises) {
    TestField field("thessol", {meadow()});
    Gen3Object& player = field.add_player({5, 5});
    field.objects.start_underwater_bob(player);
    std::vector<int> heights;
    for (int frame = 0; frame < 64; ++frame) {
        field.run();
        // One sample for each four frames: a round goes from 1 up to 4 and back to 0 in eight
        // samples, or 32 frames.
        if (frame % 4 == 0) {
            heights.push_back(player.jump_y);
        }
    }
    EXPECT_EQ(heights, (std::vector{1, 2, 3, 4, 3, 2, 1, 0, 1, 2, 3, 4, 3, 2, 1, 0}));
}

TEST(Gen3Ground, ReflectsWhoStandsAboveIt) {
    TestFieldMap map({0, 0}, {".....", ".....", ".....", "..r..", ".i..."});
    map.letters['r'] = {.behavior = 16};
    map.letters['i'] = {.behavior = 32};
    struct Case {
        Cell cell;
        bool tolquay, hawe;
    };
    // The water `r` is at (2, 3): one or two rows above it give a reflection, three do not. Below
    // (1, 3) lies `i`, which reflects in thessol but not in hadrune. (4, 2) has plain ground below
    // it.
    for (const Case& c :
         {Case{{2, 2}, true, true}, Case{{2, 1}, true, true}, Case{{2, 0}, false, false},
          Case{{1, 3}, true, false}, Case{{4, 2}, false, false}}) {
        for (const char* edition : {"thessol", "hadrune"}) {
            SCOPED_TRACE(edition);
            TestField field(edition, {map});
            const Gen3Object& man = field.add({.local_id = 1, .cell = c.cell, .movement_type = 8});
            field.run();
            // Comparing with a `std::string` compares the letters; two `const char*` would be
            // compared by address.
            EXPECT_EQ(man.has_reflection, edition == std::string("hadrune") ? c.hawe : c.tolquay);
        }
    }
}

} // namespace
} // namespace tavrel
