// Every routine and every effect over some seconds, on both turns. The digests keep them as they
// are; that they are right is checked by hand elsewhere.

#include <gmock/gmock.h>

#include "cartridge_kit/imported_cartridge.h"
#include "test_game/test_game.h"
#include "tests/battle/animation_fixture.h"

namespace tavrel {
namespace {

using Script = Gen2BattleAnimScript;

// An FNV-1a hash fed with whole ints instead of single bytes. The order of the values counts, so
// reordering the add calls changes the digests even when the pictures stay the same. The product
// is meant to wrap, which unsigned arithmetic allows.
class Digest {
public:
    void add(int value) { state_ = (state_ ^ static_cast<std::uint32_t>(value)) * 16777619U; }
    // The upper 16 bits, so a digest lies between 0 and 65535 and is never negative.
    int value() const { return static_cast<int>(state_ >> 16); }

private:
    std::uint32_t state_ = 2166136261U;
};

struct AnimGallery : AnimFixture {
    /// Plays a program on both turns and with several parameters, which stand at a place of it.
    int digest_of(Bytes program, std::size_t param_at) {
        // One digest runs through all ten plays, 5 parameters on 2 turns. A mismatch therefore
        // names the routine or effect, but not the parameter or the turn.
        Digest digest;
        for (const int param : {0, 2, 0x13, 0x48, 0xA4}) {
            for (const bool enemy_turn : {false, true}) {
                program[param_at] = static_cast<std::uint8_t>(param);
                const auto player = play(program, {.enemy_turn = enemy_turn});
                // The call that returns false is not looked at. Every frame before it adds at
                // least 14 values, even without sprites, so an animation that grows longer or
                // shorter changes the digest too.
                while (player->advance_frame()) {
                    look_at(*player, digest);
                }
            }
        }
        return digest.value();
    }

    // Adds four values for each sprite, in drawing order, then six scanlines and eight registers,
    // palettes and map cells. It is a sample: a change to some other line or cell passes
    // unnoticed.
    static void look_at(const Gen2BattleAnimPlayer& player, Digest& digest) {
        for (const AnimSprite& sprite : player.sprites()) {
            for (const int byte : {sprite.x, sprite.y, sprite.tile, sprite.attributes}) {
                digest.add(byte);
            }
        }
        const Gen2BattleAnimBackground& screen = player.scene.background;
        for (const int line : {0, 30, 46, 54, 60, 94}) {
            digest.add(screen.lines[static_cast<std::size_t>(line)]);
        }
        for (const int byte :
             {int{screen.scx}, int{screen.scy}, int{screen.line_register},
              int{screen.bg_palette_maps[0]}, int{screen.bg_palette_maps[1]},
              int{screen.ob_palette_maps[2]}, screen.map.at(4, 8), screen.map.at(14, 3)}) {
            digest.add(byte);
        }
    }
};

TEST_F(AnimGallery, RoutinesStayAsTheyAre) {
    static constexpr int DIGESTS[] = {
        47240, 10074, 39452, 7819,  52149, 38318, 28825, 32818, 24735, 49141, 4984,  54045,
        41429, 35316, 59049, 46050, 38862, 31188, 6946,  27176, 39948, 52105, 55238, 19703,
        12055, 39105, 53074, 62090, 25788, 46528, 20625, 54058, 11428, 35219, 54782, 14885,
        35257, 26847, 24512, 42594, 31407, 23628, 60874, 64325, 46605, 11855, 53547, 13055,
        550,   2666,  13864, 15923, 29250, 9228,  52059, 12311, 11613, 1538,  34296, 13925,
        34876, 44703, 27284, 31671, 13845, 784,   44949, 8396,  13507, 30316, 14933, 48651,
        50368, 39250, 62297, 40542, 29684, 56863, 10833, 3894};
    std::vector<int> digests;
    for (int routine = 0; routine < 80; ++routine) {
        // The fixture's object N runs routine N, here from x 64 and y 88, and index 4 is its
        // parameter. It runs for 100 frames, moves on by a stage twice with 60 frames after each,
        // and is then put at stage 7 for 40 frames, so later stages are reached as well.
        digests.push_back(digest_of(
            {Script::OBJ, static_cast<std::uint8_t>(routine), 64, 88, 0, 100, Script::INC_OBJ, 1,
             60, Script::INC_OBJ, 1, 60, Script::SET_OBJ, 1, 7, 40, Script::RET},
            4));
    }
    EXPECT_THAT(digests, testing::ElementsAreArray(DIGESTS));
}

TEST_F(AnimGallery, EffectsStayAsTheyAre) {
    static constexpr int DIGESTS[] = {38882, 41638, 60909, 16578, 29543, 3849,  44620, 22658, 65380,
                                      20717, 29317, 54537, 63292, 41034, 32257, 17738, 12534, 41839,
                                      36327, 10396, 15099, 54142, 21377, 27159, 33557, 330,   15121,
                                      48971, 24456, 39857, 45084, 11618, 30958, 28640, 48748, 2463,
                                      48098, 53227, 35696, 64919, 24878, 47900, 41476, 62362, 33832,
                                      647,   43376, 36655, 21097, 63292, 41308, 19297, 27771};
    std::vector<int> digests;
    // Effects count from 1, so the first digest belongs to effect 1 and the last of the 53 to
    // effect 53. Effects 13 and 50 share the digest 63292: what is sampled does not tell them
    // apart.
    for (int effect = 1; effect < 54; ++effect) {
        const auto id = static_cast<std::uint8_t>(effect);
        // Shakes count down what others call their stage.
        const bool shakes = effect == 31 || effect == 32 || effect == 46;
        // For the other effects 0 is the first stage; for these three the same byte is a count,
        // and 0 would leave nothing to count down.
        const std::uint8_t stage = shakes ? 40 : 0;
        // What is to be shown has been hidden, and water needs its lines.
        const std::uint8_t before = effect == 10 || effect == 11 ? 9 : effect == 49 ? 48 : 0;
        // The object gives the effects a sprite to act on. The preparing effect gets 6 frames
        // before the tested one starts; where none is needed it is effect 0. Index 15 is the
        // parameter of the tested effect, not of the preparing one. After 80 frames the effect is
        // moved on by its id twice, with 60 and then 20 frames to run.
        digests.push_back(digest_of({Script::OBJ, 0,     64,
                                     88,          0,     Script::BG_EFFECT,
                                     before,      0,     1,
                                     0,           6,     Script::BG_EFFECT,
                                     id,          stage, 1,
                                     0,           80,    Script::INC_BG_EFFECT,
                                     id,          60,    Script::INC_BG_EFFECT,
                                     id,          20,    Script::RET},
                                    15));
    }
    EXPECT_THAT(digests, testing::ElementsAreArray(DIGESTS));
}

// Uses the tables of an imported cartridge instead of the fixture's, so real scripts are run. The
// asserts stop at the first animation that goes wrong, and the trace names its edition, number and
// parameter.
TEST(BattleAnimations, EveryOneOfACartridgeComesToItsEnd) {
    for (const char* edition : {"belvan", "quenloe"}) {
        const TestGame game(imported_cartridge(edition));
        const auto tables = BattleAnimTables::of(*game);
        ASSERT_TRUE(tables);
        for (int animation = 0; animation < tables->scripts.count; ++animation) {
            for (const int param : {0, 1, 2}) {
                SCOPED_TRACE(testing::Message() << edition << " " << animation << " " << param);
                const auto player =
                    Gen2BattleAnimPlayer::create(*tables, {animation, false, param, {0, 0, 1}});
                int frames = 0;
                // The counter rises only on frames that go on, and it stops a script that loops
                // for ever: one still running on its 1000th frame leaves 1000 here and fails the
                // next line.
                while (player->advance_frame() && ++frames < 1000) {
                }
                ASSERT_LT(frames, 1000);
                // Coming to an end is not enough: the player must not have failed, nor have met
                // ids it does not know.
                ASSERT_FALSE(player->failed());
                ASSERT_EQ(player->unknown(), UnknownAnimIds());
            }
        }
    }
}

} // namespace
} // namespace tavrel
