/*
 * Starts effects on the world map and checks how long they last and where their tiles are at
 * chosen frames. The effects timed in the table move on advance_frame(), while the jump shadow and
 * the screen shake need advance_pass(). One object can play several effects in turn, so a test
 * runs the current one out before it reads the first sprite of the next. The last test needs no
 * such object: it adds up the steps of a warp and applies them to a pose.
 */
#include "game/render/world/effects/effects.h"

#include <gtest/gtest.h>

#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// Half a wave of 256: sin(i * pi / 32).
Wave wave() {
    constexpr int WORDS[] = {0,   25,  50,  74,  98,  121, 142, 162, 181, 198, 213,
                             226, 237, 245, 251, 255, 256, 255, 251, 245, 237, 226,
                             213, 198, 181, 162, 142, 121, 98,  74,  50,  25};
    static const Bytes TABLE = [&] {
        Bytes bytes;
        for (const int word : WORDS) {
            // Low byte first: 256 is stored as 0, 1.
            bytes.push_back(static_cast<std::uint8_t>(word));
            bytes.push_back(static_cast<std::uint8_t>(word >> 8));
        }
        return bytes;
    }();
    return Wave(TABLE);
}

const TestGame& game() {
    static const TestGame GAME = TestGameBuilder().build();
    return GAME;
}

// Only for effects timed by advance_frame(): there is no upper limit, so one that waits for passes
// would never leave the loop.
int frames_until_gone(Gen2WorldEffects& effects) {
    int frames = 0;
    for (; effects.sprites_active(); ++frames) {
        effects.advance_frame();
    }
    return frames;
}

void run(Gen2WorldEffects& effects, int frames) {
    while (frames-- > 0) {
        effects.advance_frame();
    }
}

/// Where the first tile of the first effect is.
Point place(const Gen2WorldEffects& effects) {
    // at() throws if there is no sprite, or if it has no tiles in this frame.
    return effects.sprites().at(0).tiles.at(0).offset;
}

TEST(Effects, LastAsLongAsTheirScriptsWait) {
    struct Case {
        const char* what;
        // A plain function pointer, so the lambdas below can capture nothing and get the game from
        // game().
        void (*start)(Gen2WorldEffects&);
        int frames;
        bool holds_map;
    };
    const Case cases[] = {
        {"a tree",
         [](auto& e) {
             e.start_headbutt_tree({1, 1});
         },
         32, true},
        {"cut grass",
         [](auto& e) {
             e.start_cut({1, 1}, true, 0, {0, 0});
         },
         32, true},
        {"three balls", [](auto& e) { e.start_heal_machine(*game(), 0, 3); }, 170, false},
        {"no balls", [](auto& e) { e.start_heal_machine(*game(), 0, 0); }, 0, false},
        {"away", [](auto& e) { e.start_fly(3, false); }, 128, true},
        {"back", [](auto& e) { e.start_fly(3, true); }, 64, true},
        {"the shrine", [](auto& e) { e.start_thyrwen_shrine(); }, 323, false},
        {"dust",
         [](auto& e) {
             e.start_gen1_boulder_dust({8, 8}, 0);
         },
         24, false},
        {"the old cut of grass", [](auto& e) { e.start_gen1_cut(0, true); }, 32, false},
        {"the ship", [](auto& e) { e.start_gen1_ss_caledra(); }, 1270, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Gen2WorldEffects effects(wave());
        c.start(effects);
        // Asked before any frame has passed, since frames_until_gone() plays the effect to its
        // end.
        EXPECT_EQ(effects.holds_map(), c.holds_map);
        EXPECT_EQ(frames_until_gone(effects), c.frames);
    }
}

TEST(Effects, KeepTimeWithTheWalkers) {
    Gen2WorldEffects effects;
    effects.start_jump_shadow(EffectSprite::PLAYER, FACING_LEFT, 16);
    EXPECT_EQ(place(effects), (Point{0, 12}));
    // A frame leaves the shadow alone; it takes a pass to move it on.
    EXPECT_FALSE(effects.advance_frame());
    int passes = 0;
    for (; effects.sprites_active(); ++passes) {
        EXPECT_TRUE(effects.advance_pass());
    }
    EXPECT_EQ(passes, 18);
    effects.start_grass_rustle(0, 0);
    EXPECT_FALSE(effects.sprites_active());
}

TEST(Effects, ShakeTheScreen) {
    Gen2WorldEffects effects;
    effects.start_screen_shake(68); // four passes, two pixels
    std::vector<int> heights;
    while (effects.shaking()) {
        // Read before each pass, so -2 is there as soon as the shake starts, and the fourth value
        // is already back at 0.
        heights.push_back(effects.offset().y);
        effects.advance_pass();
    }
    EXPECT_EQ(heights, (std::vector{-2, 2, -2, 0}));
    effects.start_screen_shake(128);
    EXPECT_FALSE(effects.shaking());
}

TEST(Effects, MoveAsTheCartridgeMovesThem) {
    Gen2WorldEffects effects(wave());
    effects.start_headbutt_tree({3, 4});
    run(effects, 9);
    EXPECT_EQ(effects.sprites()[0].tiles[0], (EffectTile{{0, 0}, 4, true}));
    EXPECT_EQ(effects.hidden_tree_cells(), (std::vector<Cell>{{3, 4}}));
    // Lets the tree finish, so that sprites()[0] is the next effect.
    frames_until_gone(effects);

    effects.start_cut({3, 4}, false, 0, {0, 0});
    run(effects, 19);
    EXPECT_EQ(effects.sprites()[0].tiles[1].offset, (Point{10, 0}));
    run(effects, 1);
    // The entry is still in the list, but in frame 20 it has no tiles, so place() would throw.
    EXPECT_TRUE(effects.sprites()[0].tiles.empty());
    frames_until_gone(effects);

    effects.start_cut({3, 4}, true, FACING_RIGHT, {5, 4});
    EXPECT_EQ(place(effects), (Point{32, 12})) << "four pixels to the right of its origin";
    frames_until_gone(effects);

    effects.start_heal_machine(*game(), effects::HealMachine::DULMARS_LAB, 3);
    EXPECT_EQ(effects.sprites()[0].tiles.at(2).offset, (Point{40, 54}));
    run(effects, 90);
    EXPECT_EQ(effects.sprites()[0].rotation, 1);
    EXPECT_EQ(effects.sprites()[0].tiles.size(), 5u);
    frames_until_gone(effects);

    effects.start_fly(3, false);
    run(effects, 63);
    EXPECT_EQ(place(effects), (Point{64, 60}));
    run(effects, 2);
    // Two frames later it is 7 pixels further right and 4 higher, since y grows downwards.
    EXPECT_EQ(place(effects), (Point{71, 56})) << "it rises and swings";
    frames_until_gone(effects);

    effects.start_fly(3, true);
    run(effects, 43);
    EXPECT_EQ(place(effects).y, 60);
    frames_until_gone(effects);

    effects.start_thyrwen_shrine();
    EXPECT_TRUE(effects.sprites()[0].tiles.empty());
    // One frame short of the 323 in the table above, so the last position can still be read: 82 -
    // 8 - 16 = 58.
    run(effects, 322);
    EXPECT_EQ(effects.sprites()[0].tiles[0].offset.y, 82 - 8 - 16) << "landed";
    EXPECT_FALSE(effects.sprites()[0].tiles[0].flip_x);
}

TEST(Effects, Gen1CutsFlyApart) {
    Gen2WorldEffects effects;
    effects.start_gen1_cut(FACING_DOWN, false);
    EXPECT_EQ(effects.sprites()[0].rotation, 128);
    run(effects, 7);
    const auto tree = effects.sprites()[0].tiles;
    const Point corner{64 + 8 - 8, 60 + 36 - 16};
    EXPECT_EQ(tree[0], (EffectTile{{corner.x + 8, corner.y}, 45}));
    EXPECT_EQ(tree[3], (EffectTile{{corner.x, corner.y + 8}, 62}));
    frames_until_gone(effects);

    effects.start_gen1_cut(FACING_DOWN, true);
    // Reads the sprite anew at each call, so it serves before and after the eight frames, in which
    // part 0 goes from 1 to -15, 16 pixels to the left.
    const auto x_of = [&](int part) {
        return effects.sprites()[0].tiles[part].offset.x - corner.x;
    };
    EXPECT_EQ((std::vector{x_of(0), x_of(1), x_of(2), x_of(3)}), (std::vector{1, 10, -2, 7}));
    run(effects, 8);
    EXPECT_EQ(x_of(0), -15);
    EXPECT_EQ(effects.sprites()[0].tiles[0].offset.y - corner.y, 8);
}

TEST(Effects, Gen1DustDriftsBehindTheBoulder) {
    Gen2WorldEffects effects;
    effects.start_gen1_boulder_dust({8, 24}, FACING_DOWN);
    const Point first = effects.sprites()[0].tiles[0].offset;
    EXPECT_EQ(effects.sprites()[0].rotation, 128);
    run(effects, 3);
    // The boulder faces down, so behind it is up: one pixel less in y after three frames.
    EXPECT_EQ(effects.sprites()[0].tiles[0].offset, (Point{first.x, first.y - 1}));
    EXPECT_EQ(effects.sprites()[0].rotation, 228);
}

TEST(Effects, TheShipStaysAwayOnceItHasLeft) {
    Gen2WorldEffects effects;
    effects.start_gen1_ss_caledra();
    run(effects, 123);
    // No value at all, which is not the same as an offset of 0.
    EXPECT_EQ(effects.ss_caledra_band_offset(), std::nullopt);
    EXPECT_EQ(effects.sprites().size(), 1u) << "the first puff of smoke";
    run(effects, 1023);
    EXPECT_EQ(effects.ss_caledra_band_offset(), 127);
    EXPECT_EQ(effects.sprites().size(), 8u);
    run(effects, 100);
    EXPECT_EQ(effects.ss_caledra_band_offset(), 127) << "until the script has put water there";
    // After 123 + 1023 + 100 = 1246 frames nothing is drawn, though sprites_active() holds until
    // frame 1270.
    EXPECT_TRUE(effects.sprites().empty());
}

TEST(WarpSteps, TakeTheirTime) {
    struct Case {
        const char* what;
        Gen1Journey kind;
        bool enters, on_pad;
        int frames, ostrin;
    };
    using enum Gen1Journey;
    const Case cases[] = {
        {"pad", PAD, false, false, 32, 35},
        {"hole", HOLE, false, false, 29, 32},
        {"escape", ESCAPE, false, false, 165, 168},
        {"fly", FLY, false, false, 164, 167},
        {"onto a pad", PAD, true, true, 47, 54},
        {"off a pad", PAD, true, false, 75, 82},
        {"escaped", ESCAPE, true, false, 95, 102},
        {"escaped onto a pad", ESCAPE, true, true, 67, 74},
        {"fallen", HOLE, true, false, 117, 124},
        {"flown", FLY, true, false, 105, 110},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The name hides the function game() in this loop. The comparison below goes through
        // std::string_view because == on two pointers would compare addresses.
        for (const char* game : {"tarsel", "ostrin"}) {
            const auto steps = c.enters ? gen1_enter_steps(c.kind, game, 4, c.on_pad)
                                        : gen1_leave_steps(c.kind, game, 4);
            int frames = 0;
            Gen1PlayerPose pose;
            // The steps act in order on one pose, so the check after the loop shows that together
            // they leave it as it stood. For "ostrin" leaving takes 3 frames more, and entering 7,
            // or 5 after a flight.
            for (const Gen1WarpStep& step : steps) {
                frames += step.hold;
                step.apply(pose);
            }
            EXPECT_EQ(frames, game == std::string_view("ostrin") ? c.ostrin : c.frames);
            EXPECT_EQ(pose, Gen1PlayerPose{.image = 4}) << "he stands there as before";
            // Leaving ends with a swap, entering does not.
            EXPECT_EQ(steps.back().swap, !c.enters);
        }
    }
}

} // namespace
} // namespace tavrel
