/*
 * Tests the two field moves that change the ground near the player: cutting grass or a tree, and
 * opening a secret base in a wall. A `Clearing` builds a small map from letters and puts the
 * player in its middle. A test calls `set_up`, which gives the effect to play or -1, and then
 * mostly `show`, which plays an effect frame by frame and writes down its requests. What changed
 * is read back from the camera's grid with `row`, by metatile.
 */
#include "game/gen3/field/effects/cut_grass.h"
#include "game/gen3/field/effects/secret_power.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

constexpr Cell MIDDLE{3, 3};

/// Seven by seven cells with the player in the middle of them. `g` is grass, `L` long grass, `h`
/// grass on a hill.
class Clearing : public TestField {
public:
    Clearing(std::string_view edition, const std::vector<std::string>& rows,
             Gen3Direction facing = NORTH, MapId id = {0, 0})
        : TestField(edition, {map_of(rows, id)}, MIDDLE), player(add_player(MIDDLE)) {
        objects.turn(player, facing);
        player.current_elevation = player.previous_elevation = 3;
    }

    /// The metatiles of a row, from the map's own first column on.
    std::vector<int> row(int y) const {
        std::vector<int> ids;
        for (int x = 0; x < 7; ++x) {
            ids.push_back(camera->grid->metatile_id_at(on_grid({x, y})));
        }
        return ids;
    }

    /// Starts a show; in which of its frames each request came, and all that it asked for.
    std::vector<std::string> show(Gen3FieldRunner& runner, int effect) {
        std::vector<std::string> heard;
        Gen3Requests requests;
        EXPECT_TRUE(
            runner.start({.effect = effect, .player = objects.stage().slot_of(player)}, requests));
        // An effect that does not finish within 100 frames leaves no `over` entry, so the
        // comparison fails instead of the test hanging.
        for (int frame = 0; frame < 100; ++frame) {
            for (const Gen3Request& request : requests) {
                heard.push_back(std::to_string(frame) + " " +
                                (request.kind == Gen3Request::Kind::SOUND
                                     ? std::string(request.name)
                                     : "script"));
            }
            requests.clear();
            // Asked only after the requests are written down, so that those of the last frame are
            // kept, such as a `script` that comes in the same frame as `over`.
            if (!runner.active()) {
                heard.push_back("over " + std::to_string(frame));
                break;
            }
            // Called before `animate`, so its nth call, counted from 0, sees the map as n frames
            // have left it.
            watch();
            runner.animate(requests);
        }
        return heard;
    }

    Gen3Object& player;
    std::function<void()> watch = [] {};

private:
    static TestFieldMap map_of(const std::vector<std::string>& rows, MapId id) {
        TestFieldMap map(id, rows);
        map.letters['g'] = {.behavior = 2, .metatile = 13};
        map.letters['h'] = {.behavior = 2, .elevation = 4, .metatile = 13};
        map.letters['L'] = {.behavior = 3, .metatile = 21};
        map.letters['c'] = {.behavior = 144, .collision = 1, .metatile = 38};
        map.letters['t'] = {.behavior = 156, .collision = 1, .metatile = 55};
        map.events.backgrounds = {
            {.cell = {3, 2}, .kind = Gen3EventFormat::SECRET_BASE, .secret_base = 42}};
        return map;
    }
};

// One cell in each direction is in reach: the grass at (3, 1) is two rows away and stays 13, while
// that at (2, 2) becomes 1. The second `set_up` gives -1 although the hill grass at (2, 4) still
// stands: it has elevation 4 and the player 3, so it does not count.
TEST(Gen3CutGrass, CutsWhatGrowsAroundThePlayer) {
    Clearing field("falvik",
                   {".......", "..ggg..", "..g.g..", "..gg#..", "..hgL..", "..ggL..", "......."});
    Gen3CutGrass cut(field.objects);
    ASSERT_EQ(cut.set_up(field.player), Gen3Effect::CUT_AROUND);
    field.events->controls_locked = true;
    EXPECT_EQ(field.show(cut, Gen3Effect::CUT_AROUND),
              (std::vector<std::string>{"0 m_cut", "over 31"}));
    EXPECT_FALSE(field.events->controls_locked);
    EXPECT_TRUE(field.objects.sprites().pics.empty());
    EXPECT_EQ(field.row(1)[3], 13) << "out of reach";
    EXPECT_EQ(field.row(2)[2], 1);
    EXPECT_EQ(field.row(4)[2], 13) << "on another level";
    EXPECT_EQ(field.row(4)[3], 1);
    EXPECT_EQ(cut.set_up(field.player), -1);
}

TEST(Gen3CutGrass, LongGrassHangsOverWhatWasCutBelowIt) {
    Clearing field("thessol", std::vector<std::string>(7, "LLLLLLL"));
    Gen3CutGrass cut(field.objects);
    ASSERT_EQ(cut.set_up(field.player), Gen3Effect::CUT_AROUND);
    field.show(cut, Gen3Effect::CUT_AROUND);
    // Row 2 is the top row that is cut. It has uncut long grass above it in row 1 and so gets 520,
    // while row 3 has cut cells above it and gets the plain 1.
    EXPECT_EQ(field.row(2), (std::vector{21, 21, 520, 520, 520, 21, 21}));
    EXPECT_EQ(field.row(3), (std::vector{21, 21, 1, 1, 1, 21, 21}));
}

TEST(Gen3CutGrass, ASharpCutterReachesFurtherButNotThroughWalls) {
    Clearing field("thessol",
                   {"ggggggg", "ggggggg", "ggggggg", "gg#g#gg", "ggggggg", "ggggggg", "ggggggg"});
    Gen3CutGrass cut(field.objects);
    ASSERT_EQ(cut.set_up(field.player, Gen3CutGrass::HYPER_CUTTER), Gen3Effect::CUT_AROUND);
    field.show(cut, Gen3Effect::CUT_AROUND);
    EXPECT_EQ(field.row(1), (std::vector{13, 1, 1, 1, 1, 1, 13}));
    // The walls at columns 2 and 4 keep their metatile 0 and shield the grass behind them at 1 and
    // 5, columns that the open row 1 shows to be within reach.
    EXPECT_EQ(field.row(3), (std::vector{13, 13, 0, 1, 0, 13, 13}));
}

TEST(Gen3CutGrass, ATreeComesFirst) {
    Clearing field("falvik", std::vector<std::string>(7, "ggggggg"), EAST);
    field.add({.local_id = 9, .graphics_id = 82, .cell = {4, 3}, .elevation = 3});
    Gen3CutGrass cut(field.objects);
    EXPECT_EQ(cut.set_up(field.player), Gen3Effect::CUT_TREE);
    EXPECT_EQ(field.events->var_get(Gen3EventData::VAR_LAST_TALKED), 9);
}

TEST(Gen3SecretPower, OpensWhatThePlayerFaces) {
    const struct {
        char letter;
        // `open` is the metatile the wall turns into, `opens` the frame in which it is first seen,
        // and `ends` the frame of the script request.
        int asked_for, open, opens, ends;
        const char* sound;
    } cases[] = {{'c', Gen3Effect::OPEN_CAVE, 54, 21, 43, "1 m_rock_throw"},
                 {'t', Gen3Effect::OPEN_TREE, 39, 41, 42, "1 m_scratch"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.letter);
        std::vector<std::string> rows(7, ".......");
        rows[2][3] = c.letter;
        Clearing field("thessol", rows);
        Gen3SecretPower power(field.objects);
        power.set_up(field.player);
        EXPECT_EQ(field.events->current_secret_base, 42);

        int frame = 0, opened = 0;
        field.watch = [&] {
            // Keeps the first such frame: 0 means not seen yet, and once `opened` is set the later
            // frames leave it alone.
            opened = opened == 0 && field.row(2)[3] == c.open ? frame : opened;
            ++frame;
        };
        EXPECT_EQ(field.show(power, c.asked_for),
                  (std::vector<std::string>{c.sound, std::to_string(c.ends) + " script",
                                            "over " + std::to_string(c.ends)}));
        EXPECT_EQ(opened, c.opens);
        EXPECT_EQ(field.camera->grid->collision_at(on_grid({3, 2})), 3) << "still a wall";
    }
}

TEST(Gen3SecretPower, IsForWhoHasNoBaseYet) {
    std::vector<std::string> rows(7, ".......");
    rows[2][3] = rows[3][4] = 'c';
    Clearing field("falvik", rows, EAST);
    Gen3SecretPower power(field.objects);
    EXPECT_EQ(power.set_up(field.player), -1) << "it must lie to the north";
    EXPECT_EQ(field.events->current_secret_base, 0);
    field.objects.turn(field.player, NORTH);
    // The base owned is 7 and this spot is 42, so having a base somewhere else is enough for a
    // refusal, told by 1 in VAR_RESULT.
    field.events->secret_bases = {7};
    EXPECT_EQ(power.set_up(field.player), -1);
    EXPECT_EQ(field.events->var_get(Gen3EventData::VAR_RESULT), 1);
}

} // namespace
} // namespace tavrel
