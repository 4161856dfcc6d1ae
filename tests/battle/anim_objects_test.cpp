/*
 * Tests the moving objects of battle animations at two levels. The first tests call move_object on
 * a single object for a number of frames and compare its position, offsets, stage and frameset.
 * The later ones place sprites, or play short programs through the fixture's player and count what
 * is shown after each frame. Expected tiles and palettes rest on the fixture's tables, where an
 * object's number decides its routine and palette.
 */
#include <gmock/gmock.h>

#include "tests/battle/animation_fixture.h"

namespace tavrel {
namespace {

using Script = Gen2BattleAnimScript;
using testing::ElementsAre;

// Drives one routine without a player or script. The scene is shared by the calls of a test, so
// what is set in it before a move, such as the item, is seen by the routine.
struct ObjectRoutine : AnimFixture {
    AnimObject object(int function, int x, int y, int param) {
        AnimObject object;
        object.index = 1;
        object.function = static_cast<std::uint8_t>(function);
        object.x = static_cast<std::uint8_t>(x);
        object.y = static_cast<std::uint8_t>(y);
        object.param = static_cast<std::uint8_t>(param);
        return object;
    }
    void move(AnimObject& object, int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            move_object(object, scene, tables.wave);
        }
    }
    AnimScene scene;
};

TEST_F(ObjectRoutine, MovesAsTheHandheldDoes) {
    struct Case {
        const char* what;
        int function, param, x, y, stage, frames;
        int at_x, at_y, x_offset, y_offset;
        bool active;
    };
    // Offsets are unsigned bytes, so 253 stands for -3, 224 for -32 and 208 for -48. A rise of 8 a
    // frame for 6 frames gives 256 - 48 = 208. Cases in pairs, such as 96 and 97 frames, hold the
    // last frame an object lives and the one on which it goes. For 17 and 2/16 pixels a frame, 8
    // frames make 8 * 17.125 = 137, which shows that the fraction is carried from frame to frame.
    const Case cases[] = {
        {"a last step to the target", 1, 5, 131, 80, 0, 2, 136, 78, 0, 0, true},
        {"back to the user, too slow to fall", 28, 1, 100, 50, 0, 3, 97, 50, 0, 0, true},
        {"17 and 2/16 pixels a frame", 75, 0x12, 0, 50, 0, 8, 137, 50, 0, 0, true},
        {"risen by 48 and not yet gone", 30, 8, 60, 60, 0, 6, 60, 60, 0, 208, true},
        {"gone", 30, 8, 60, 60, 0, 7, 60, 60, 0, 208, false},
        {"shaken to the left", 9, 0x23, 60, 60, 0, 3, 60, 60, 253, 0, true},
        {"shaken to the right", 9, 0x23, 60, 60, 0, 6, 60, 60, 3, 0, true},
        {"a spiral that has closed", 20, 0x31, 60, 60, 0, 96, 60, 60, 0, 0, true},
        {"and ends", 20, 0x31, 60, 60, 0, 97, 60, 60, 0, 0, false},
        {"a beam that has converged", 24, 0, 60, 60, 0, 79, 60, 60, 1, 0, true},
        {"and ends", 24, 0, 60, 60, 0, 80, 60, 60, 0, 0, false},
        {"8 radii of a drum beat", 67, 0, 60, 60, 0, 8, 60, 60, 14, 0, true},
        {"the ninth is none", 67, 0, 60, 60, 0, 9, 60, 60, 14, 0, false},
        {"a needle a step further", 44, 0x12, 60, 60, 1, 1, 62, 59, 0, 0, true},
        {"dropped by 24", 73, 0, 60, 60, 0, 6, 60, 60, 0, 4, true},
        {"rain that begins again", 74, 1, 60, 60, 2, 28, 60, 60, 224, 0, true},
        {"an egg rests at every 16 pixels", 29, 2, 63, 60, 0, 20, 65, 59, 0, 0, true},
        {"a ball that bounced four times", 18, 0, 136, 60, 3, 128, 136, 60, 0, 0, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        AnimObject o = object(c.function, c.x, c.y, c.param);
        o.stage = static_cast<std::uint8_t>(c.stage);
        move(o, c.frames);
        // The bytes are widened to int so that a failure prints them as numbers.
        EXPECT_THAT((std::array{int{o.x}, int{o.y}, int{o.x_offset}, int{o.y_offset}}),
                    ElementsAre(c.at_x, c.at_y, c.x_offset, c.y_offset));
        EXPECT_EQ(o.active(), c.active);
    }
    // Routines run from 0 to 79, so 80 is the first number that is refused.
    AnimObject stranger = object(80, 0, 0, 0);
    EXPECT_FALSE(move_object(stranger, scene, tables.wave));
}

TEST_F(ObjectRoutine, BallsWaitForTheScriptWhereTheyLandAndRest) {
    scene.item = 2;
    AnimObject ball = object(18, 64, 96, 0);
    // The palette is chosen from the scene's item on the first frame, so the item has to be set
    // before any move.
    move(ball, 1);
    EXPECT_EQ(ball.palette, 3) << "by the ball";
    // The flight is over well within 60 frames. The ball then stays at x 136 in stage 2 until the
    // stage is changed from outside.
    move(ball, 60);
    EXPECT_EQ(ball.x, 136);
    EXPECT_EQ(ball.stage, 2);
    EXPECT_EQ(ball.frameset, 11);
    // Takes the place of the script, which moves the ball on. From stage 3 the routine finds its
    // own way to stage 5 and rests there.
    ball.stage = 3;
    move(ball, 128);
    EXPECT_EQ(ball.stage, 5);
    EXPECT_EQ(ball.frameset, 12);
    // Stage 6 lasts for one frame here: it sets the wobbling frameset and falls back to the
    // resting stage, so each wobble has to be asked for again.
    ball.stage = 6;
    move(ball, 1);
    EXPECT_EQ(ball.frameset, 13) << "a wobble";
    EXPECT_EQ(ball.stage, 5);
}

using AnimObjectTest = AnimFixture;

TEST_F(AnimObjectTest, IsMirroredOnTheEnemysTurn) {
    struct Case {
        int y_fix, animation, y;
    };
    // With a y_fix of 255 the object's y is moved down by 40, 48 + 40 = 88. Any other value here
    // is what y is taken from, 144 - 48 = 96, and animation 134 stands 8 pixels higher, at 88.
    for (const Case& c : {Case{255, 0, 88}, {144, 0, 96}, {144, 134, 88}}) {
        AnimScene scene;
        scene.enemy_turn = true;
        scene.animation = c.animation;
        AnimObject object;
        object.flags = AnimObject::MIRRORED | AnimSprite::X_FLIP;
        object.palette = 5;
        object.x = 40;
        object.y = 48;
        object.y_fix = static_cast<std::uint8_t>(c.y_fix);
        std::vector<AnimSprite> sprites;
        object.place_sprites(tables, scene, sprites);
        // Mirrored, x is 180 - 40 = 140, and 8 more come off because the flipped tile extends to
        // the other side of its origin.
        const AnimSprite expected{static_cast<std::uint8_t>(c.y), 140 - 8, AnimTiles::FIRST_TILE,
                                  AnimSprite::X_FLIP | 5};
        EXPECT_THAT(sprites, ElementsAre(expected));
    }
}

TEST_F(AnimObjectTest, TilesFillTheirWindowFromTheStart) {
    // Sheet 1 has 60 tiles and fills places 0 to 59; sheet 2 follows at 60, though not all of its
    // 30 tiles fit into 79 places. The battlers' rows then take the last 13, 7 for the enemy from
    // 66 and 6 for the player from 73, and only six tiles of sheet 2 remain.
    const auto player = play({Script::GFX_2, 1, 2, Script::BATTLER_GFX_1ROW, 0, Script::RET});
    player->advance_frame();
    const auto& tiles = player->tiles();
    ASSERT_EQ(tiles.size(), 79u);
    EXPECT_EQ(tiles[59], (AnimTile{AnimTile::Source::SHEET, 1, 59}));
    EXPECT_EQ(tiles[60], (AnimTile{AnimTile::Source::SHEET, 2, 0}));
    EXPECT_EQ(tiles[66], (AnimTile{AnimTile::Source::BATTLER, 0, 6})) << "the enemy's feet";
    EXPECT_EQ(tiles[73], (AnimTile{AnimTile::Source::BATTLER, 0, 49})) << "the player's head";
}

TEST_F(AnimObjectTest, TenAtATimeAndNamedByTheirNumber) {
    Bytes program;
    // No wait stands between the objects, so all eleven are asked for on the first frame and the
    // last finds no room.
    for (int i = 0; i < 11; ++i) {
        program.insert(program.end(), {Script::OBJ, 1, 100, 100, 1});
    }
    program.insert(program.end(), {Script::INC_OBJ, 3, 1, Script::CLEAR_OBJS, 0, Script::RET});
    const auto player = play(program);
    player->advance_frame();
    EXPECT_EQ(player->sprites().size(), 10u);
    player->advance_frame();
    EXPECT_EQ(player->sprites().size(), 9u) << "it went at its next stage";
    player->advance_frame();
    // Clearing does not take everything at once: three sprites are still there on this frame. The
    // next one is empty but still counts as running, and the end is told a frame later.
    EXPECT_EQ(player->sprites().size(), 3u);
    EXPECT_TRUE(player->advance_frame());
    EXPECT_TRUE(player->sprites().empty());
    EXPECT_FALSE(player->advance_frame());
}

TEST_F(AnimObjectTest, KeptSpritesLoseTheirColours) {
    // Object 5 has palette 5 in the fixture's tables, so attributes of 0 show that keeping the
    // sprite removed it.
    const auto player = play({Script::OBJ, 5, 100, 100, 1, Script::KEEP_SPRITES, Script::RET});
    player->advance_frame();
    ASSERT_EQ(player->sprites().size(), 1u);
    EXPECT_EQ(player->sprites()[0].attributes, 0);
}

} // namespace
} // namespace tavrel
