/*
 * Runs the first generation's battle animations frame by frame on tables written by hand. play()
 * lays out a tiny cartridge in memory, with command rows, subanimations, a frame block and
 * coordinates, and creates a player on it. A test then calls advance_frame() until it returns
 * false, and between the calls reads sprites, sound cues and the scene, or simply counts the
 * frames. Scene changes a test needs are made after play() and before the first frame.
 */
#include <set>

#include <gmock/gmock.h>

#include "game/battle/animation/gen1_anim_player.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// A cartridge whose animation 0 is what the test writes. Subanimation N has type N and two blocks
/// of one sprite at (40, 50) and (48, 50); more of them stand there in turn.
struct Gen1Animation : testing::Test {
    static constexpr int ADDRESS = 0x4000, SUBANIMS = 6;

    static void add_word(Bytes& bytes, int word) {
        bytes.push_back(static_cast<std::uint8_t>(word));
        bytes.push_back(static_cast<std::uint8_t>(word >> 8));
    }

    // The rows come without their end marker, which is added here. A row that draws has three
    // bytes: tile set in the upper two bits and delay in the lower six, then the sound, then the
    // subanimation. A row with a special effect has only two, the effect and the sound. The index
    // is the animation's number counted from 0.
    std::unique_ptr<Gen1BattleAnimPlayer> play(const Bytes& rows, bool enemy_turn = false,
                                               int mode = 0, int shakes = 0, int index = 0) {
        const auto here = [this] { return ADDRESS + static_cast<int>(bytes_.size()); };
        bytes_ = {};
        tables.attack_anims = here();
        for (int i = 0; i <= index; ++i) {
            // Every entry up to the index points just behind this pointer table, where the rows
            // follow: index 0 gives ADDRESS + 2.
            add_word(bytes_, ADDRESS + 2 * (index + 1));
        }
        bytes_.insert(bytes_.end(), rows.begin(), rows.end());
        bytes_.push_back(255);
        tables.subanims = here();
        for (int type = 0; type < SUBANIMS; ++type) {
            // The pointers take 2 * 6 = 12 bytes, and each subanimation takes a header and three
            // bytes per block. With two blocks, type 1 starts at 12 + 7 = 19.
            add_word(bytes_, tables.subanims + 2 * SUBANIMS + (1 + 3 * blocks) * type);
        }
        for (int type = 0; type < SUBANIMS; ++type) {
            // Type and count share one byte, so there is room for 31 blocks at most. Type 5 with
            // two blocks is 5 * 32 + 2 = 162.
            bytes_.push_back(static_cast<std::uint8_t>(type << 5 | blocks));
            for (int block = 0; block < blocks; ++block) {
                for (const int byte : {0, block % 2, mode}) {
                    bytes_.push_back(static_cast<std::uint8_t>(byte));
                }
            }
        }
        tables.frame_blocks = here();
        add_word(bytes_, tables.frame_blocks + 2);
        // One sprite: 0 down and 8 to the right of the base coordinates, tile 3, no attributes.
        // The base coordinates below are also stored with y before x.
        bytes_.insert(bytes_.end(), {1, 0, 8, 3, 0});
        tables.base_coords = here();
        bytes_.insert(bytes_.end(), {50, 40, 50, 48});
        tables.anims = {30, ADDRESS, index + 1, bytes_, ADDRESS};
        tables.tilesets = {{79, 0, 0, true}, {16, 0, 0, true}};
        return Gen1BattleAnimPlayer::create(tables, {index, enemy_turn, shakes});
    }

    Gen1BattleAnimTables tables;
    int blocks = 2; ///< of every subanimation

private:
    Bytes bytes_;
};

TEST_F(Gen1Animation, BlocksComeWhenTheirTilesAreLoadedAndStayForTheDelay) {
    // 0x47 means tile set 1, the one with 16 tiles, and a delay of 7. Mode 0 clears each block
    // before the next, so there are never two sprites: 3 frames without any, 2 * (7 + 1) with one,
    // and a last empty one.
    const auto player = play({0x47, 12, 0});
    std::vector<int> sprites, sounds;
    while (player->advance_frame()) {
        sprites.push_back(static_cast<int>(player->sprites().size()));
        sounds.push_back(static_cast<int>(player->cues().size()));
    }
    // Three frames for 16 tiles, seven for each block, one more until it is cleared.
    EXPECT_THAT(sprites, ElementsAre(0, 0, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 0));
    EXPECT_EQ(std::ranges::find(sounds, 1) - sounds.begin(), 3) << "with the first block";
}

TEST_F(Gen1Animation, SpritesAreMirroredAsTheirTypeSays) {
    struct Case {
        int type;
        bool enemy_turn;
        int x, y, attributes;
    };
    // Unmirrored, the first sprite stands at x = 40 + 8 = 48, y = 50. Types 1 to 4 depend on the
    // enemy's turn, type 5 on the player's. Type 2 gives x = 168 - 48 = 120 and y = 50 + 40 = 90;
    // type 1 gives y = 136 - 50 = 86. Type 3 mirrors only the base, so the offset is still added:
    // 168 - 40 + 8 = 136.
    const Case cases[] = {
        {2, true, 120, 90, AnimSprite::X_FLIP},
        {2, false, 48, 50, 0},
        {5, false, 120, 90, AnimSprite::X_FLIP},
        {5, true, 48, 50, 0},
        {1, true, 120, 86, AnimSprite::X_FLIP | AnimSprite::Y_FLIP},
        {3, true, 136, 86, 0},
        {4, true, 56, 50, 0}, // the last block comes first
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.type);
        const auto player = play({0x01, 255, static_cast<std::uint8_t>(c.type)}, c.enemy_turn);
        while (player->sprites().empty() && player->advance_frame()) {
        }
        ASSERT_EQ(player->sprites().size(), 1u);
        EXPECT_EQ(player->sprites()[0],
                  (AnimSprite{static_cast<std::uint8_t>(c.y), static_cast<std::uint8_t>(c.x), 52,
                              static_cast<std::uint8_t>(c.attributes)}));
    }
}

TEST_F(Gen1Animation, EveryEffectLastsAsLongAsOnTheHandheld) {
    struct Case {
        const char* what;
        int effect, frames;
    };
    const Case cases[] = {
        {"palette", 253, 1},
        {"pause", 225, 11},
        {"long flash", 248, 49},
        {"a shaken screen", 251, 73},
        {"the enemy's status", 228, 33},
        {"waves", 216, 256},
        {"off the screen", 244, 25},
        {"blinking", 243, 61},
        {"one pillar of balls", 237, 10 + 10 + 2},
        {"six pillars", 236, 10 + 48 + 2},
        {"leaves", 231, 3 + 156 + 1},
        {"droplets", 250, 10 + 128 + 1},
        {"petals", 230, 3 + 156 + 1},
        {"balls in a spiral", 226, 10 + 19 * 5 + 1 + 4 + 1},
        {"to and fro", 218, 16 * 6 + 1},
        {"flattened", 238, 8 * 3 + 1},
        {"bouncing", 235, 5 * 7 * 3 + 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const auto player = play({static_cast<std::uint8_t>(c.effect), 255});
        int frames = 0;
        while (player->advance_frame()) {
            ++frames;
        }
        EXPECT_EQ(frames, c.frames);
    }
    // An effect the player does not know is recorded and skipped, but its sound is still played.
    const auto player = play({200, 33});
    player->advance_frame();
    EXPECT_THAT(player->unknown().gen1_effects, ElementsAre(200));
    EXPECT_THAT(player->cues(), ElementsAre(AnimCue{AnimCue::Type::MOVE_SOUND, 33}));
}

TEST_F(Gen1Animation, PicturesLeaveTheirPlace) {
    auto player = play({244, 255});
    player->scene.background.map = BattleTileMap::with_battlers(true);
    player->advance_frame();
    EXPECT_EQ(player->scene.background.map.at(0, 5), BattleTileMap::PLAYER_TILES);
    while (player->advance_frame()) {
    }
    EXPECT_FALSE(player->scene.background.battlers[Side::PLAYER].visible);
    EXPECT_EQ(player->scene.background.map.at(0, 5), BattleTileMap::BLANK);
    EXPECT_EQ(player->scene.background.map.at(12, 0), 0) << "the other one stays";

    player = play({222, 255}, true);
    player->scene.background.map = BattleTileMap::with_battlers(true);
    player->advance_frame();
    EXPECT_EQ(player->scene.background.map.at(1, 5), BattleTileMap::BLANK) << "the foe blinks";
}

TEST_F(Gen1Animation, WhoFliesStaysAwayWhenHitAndComesBackByItself) {
    // It is the player's turn, so its own picture is the player's and the foe's is the enemy's.
    // Both start hidden and off the field; only the first effect may show its picture again.
    constexpr std::uint8_t OWN_PICTURE = 221, FOES_PICTURE = 220;
    for (const std::uint8_t effect : {OWN_PICTURE, FOES_PICTURE}) {
        const auto player = play({effect, 255});
        const Side side = effect == OWN_PICTURE ? Side::PLAYER : Side::ENEMY;
        player->scene.off_field[side] = true;
        player->scene.background.battlers[side].visible = false;
        while (player->advance_frame()) {
        }
        EXPECT_EQ(player->scene.background.battlers[side].visible, effect == OWN_PICTURE);
    }
}

TEST_F(Gen1Animation, WhoeverSinksGoesIntoTheGround) {
    constexpr int SINK = 246, STEP_FRAMES = 3;
    auto player = play({SINK, 255}, true);
    // The assignment yields the player's own map, so this reference follows every later frame.
    const BattleTileMap& map = player->scene.background.map = BattleTileMap::with_battlers(true);
    // Four frames hold two steps, one in the first frame and one three frames later. The picture's
    // top tile, 0, has therefore gone from row 0 to row 2, and what no longer fits above row 7 is
    // cut off.
    for (int frame = 0; frame <= STEP_FRAMES; ++frame) {
        player->advance_frame();
    }
    EXPECT_EQ(map.at(12, 1), BattleTileMap::BLANK);
    EXPECT_EQ(map.at(12, 2), 0);
    EXPECT_EQ(map.at(12, 6), 4);
    EXPECT_EQ(map.at(12, 7), BattleTileMap::BLANK) << "there stands how the other one is";
}

TEST_F(Gen1Animation, AShakenBallRepeatsItsBlocks) {
    constexpr int SHAKE = 193;
    const auto frames_with = [this](int shakes) {
        const auto player = play({0x01, 255, 0}, false, 3, shakes, SHAKE);
        int frames = 0;
        while (player->advance_frame()) {
            ++frames;
        }
        return frames;
    };
    EXPECT_EQ(frames_with(3) - frames_with(1), 2 * 2) << "two blocks of a frame each, twice more";
}

/// Blocks are counted from the last one, which is the first.
TEST_F(Gen1Animation, SomeMovesFlashAndShakeBetweenTheirBlocks) {
    // In this mode blocks stay on the screen, so the number of sprites tells which block is being
    // shown.
    constexpr int KEPT = 3;
    constexpr std::uint8_t OUT = 255; // a pixel to the left or up
    struct Case {
        const char* what;
        int move, blocks;
        std::set<int> flashes, shakes;
    };
    const Case cases[] = {
        {"after each", 5, 3, {1, 2, 3}, {}}, {"HYPER BEAM", 63, 9, {4, 8}, {}},
        {"THUNDERBOLT", 85, 9, {8}, {}},     {"BLIZZARD", 59, 18, {1, 5, 9, 13}, {}},
        {"EXPLOSION", 153, 9, {4, 8}, {}},   {"ROCK SLIDE", 157, 13, {1}, {8, 9, 10, 11}},
        {"any other", 1, 13, {}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        blocks = c.blocks;
        const auto player = play({0x01, 255, 0}, false, KEPT, 0, c.move - 1);
        const Gen2BattleAnimBackground& screen = player->scene.background;
        const int colours = screen.bgp;
        std::set<int> flashes, shakes;
        int aside = 0, up = 0;
        while (player->advance_frame()) {
            // With nine blocks, one sprite gives 9 and nine sprites give 1.
            const int left = c.blocks + 1 - static_cast<int>(player->sprites().size());
            if (screen.bgp != colours) {
                flashes.insert(left);
            }
            if (screen.scx == OUT || screen.scy == OUT) {
                shakes.insert(left);
                ++(screen.scx == OUT ? aside : up);
            }
        }
        EXPECT_EQ(flashes, c.flashes);
        EXPECT_EQ(shakes, c.shakes);
        // A shaken block is out of place for five frames sideways and three upwards; the four of
        // ROCK SLIDE make 20 and 12.
        EXPECT_EQ(aside, 5 * std::ssize(c.shakes));
        EXPECT_EQ(up, 3 * std::ssize(c.shakes));
        EXPECT_EQ(screen.scx + screen.scy, 0) << "it stands still again";
    }
}

TEST_F(Gen1Animation, AFlashReturnsToTheColoursBefore) {
    // The second effect flashes on top of the palette the first one set: 27 and 0 for two frames
    // each, then back to 111.
    const auto player = play({253, 255, 254, 255});
    std::vector<int> palettes;
    while (player->advance_frame()) {
        palettes.push_back(player->scene.background.bg_palette_maps[0]);
    }
    EXPECT_THAT(palettes, ElementsAre(27, 27, 0, 0, 111));
}

} // namespace
} // namespace tavrel
