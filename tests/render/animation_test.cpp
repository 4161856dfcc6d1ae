/*
 * Steps two kinds of animation one frame at a time and compares what shows after each step with a
 * written-out timeline. The picture tests play short byte scripts and read cells of a box 7 tiles
 * square, stored column by column. The tileset tests build a small game around a list of commands,
 * whose place in the list decides the frame they run in, and read shades from a strip of tiles.
 * Both keep state between calls, so an expected value depends on the calls made before it.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_animation.h"
#include "game/render/world/world_animation.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using Kind = Gen2PicAnimation::Kind;
using Cue = Gen2PicAnimation::Cue;

/// A picture of 5 x 5 tiles whose only frame replaces the first tile by an extra one.
struct Scripted {
    explicit Scripted(Bytes commands) : script(std::move(commands)) {}
    Bytes script, idle{255, 0}, frame{1, 0, 0, 0, 30};
    PictureAnimation record() const { return {5, script, idle, {frame}}; }
};

int frames_until_finished(Gen2PicAnimation& animation) {
    int frames = 0;
    while (!animation.finished() && frames < 1000) {
        animation.advance();
        ++frames;
    }
    return frames;
}

/// For each frame whether the first tile is replaced: "..###".
std::string looks(Gen2PicAnimation& animation, int cell = 9) {
    // Cell 9 is column 1, row 2, since 1 * 7 + 2 = 9: the upper left corner of a picture 5 tiles
    // wide in the box. The step comes before the look, so the first character describes the box
    // after one call.
    std::string shown;
    while (!animation.finished() && shown.size() < 1000) {
        animation.advance();
        shown += animation.box()[static_cast<std::size_t>(cell)] == 54 ? '#' : '.';
    }
    return shown;
}

TEST(PicAnimation, RunsToTheFrame) {
    struct Case {
        const char* what;
        Kind kind;
        Bytes script;
        const char* shown;
    };
    // A timeline is preparation, script and tail: EGG1 prepares for two frames, the other kinds in
    // this table for three, and all close with four plain ones. The loop shows its two frames
    // three times and adds one, 3 * 2 + 1 = 7 marks.
    const Case cases[] = {
        {"the cry, two frames of preparation, the picture, three to end",
         Kind::MON_NORMAL,
         {1, 8, 255, 0},
         "...########..."
         "."},
        {"slowly, ten frames last twelve", Kind::MON_SLOW, {1, 10, 255, 0}, "...############...."},
        {"a loop shows its frames three times and takes one more",
         Kind::EGG1,
         {254, 3, 1, 2, 253, 1, 255, 0},
         "..######"
         "#...."},
        {"a frame of no length is seen all the same",
         Kind::EGG1,
         {1, 0, 0, 2, 1, 1, 255, 0},
         "..#..#...."},
        {"a script that breaks off ends", Kind::EGG1, {1, 2, 1}, "..##...."},
        {"a script that only jumps ends", Kind::EGG1, {254, 9, 253, 0}, "......"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const Scripted picture(c.script);
        Gen2PicAnimation animation(picture.record(), c.kind);
        EXPECT_EQ(looks(animation), c.shown);
        EXPECT_EQ(animation.box()[9], 9);
    }
}

TEST(PicAnimation, CriesAndWaitsAsTheOccasionAsks) {
    const Scripted picture({1, 1, 255, 0});
    Gen2PicAnimation menu(picture.record(), Kind::MON_MENU);
    // The cue uses up the first call, so the count below starts with the second.
    EXPECT_EQ(menu.advance(), Cue::NO_WAIT);
    // Set-up 2, one picture and its end, 18 frames of waiting, the idle set-up 2, its end, the
    // end 3.
    EXPECT_EQ(frames_until_finished(menu), 2 + 2 + 18 + 2 + 1 + 3);

    Gen2PicAnimation trade(picture.record(), Kind::MON_TRADE);
    int frame = 0;
    while (trade.advance() == Cue::NONE) {
        ++frame;
    }
    EXPECT_EQ(frame, 3 + 3 + 18);

    Gen2PicAnimation none({}, Kind::MON_NORMAL);
    EXPECT_TRUE(none.finished());
    EXPECT_TRUE(none.box().empty());
    EXPECT_EQ(none.advance(), Cue::NONE);
}

TEST(PicAnimation, MirrorsColumns) {
    const Scripted picture({1, 1, 255, 0});
    Gen2PicAnimation animation(picture.record(), Kind::EGG1, true);
    EXPECT_EQ(animation.box()[0], 42) << "the first column shows the last one's tiles";
    // Mirrored, the picture's first tile moves from column 1 to column 6 - 1 = 5 and keeps its
    // row, which makes it cell 37.
    EXPECT_EQ(looks(animation, 5 * 7 + 2), "..#....");
}

TEST(PicAnimation, DrawsTheLooksOfACreature) {
    const TestGame game(imported_cartridge("quenloe"));
    const PixelBuffer strip = Gen2PicImage::frontpic_strip(
        *game, game->pictures().species_pic(1), game->pictures().species_pic_animation(1));
    Gen2PicAnimation animation(*game->pictures().pic_animation(1), Kind::MON_NORMAL);
    const PixelBuffer still = Gen2PicImage::animation_box_indices(animation.box(), strip);
    PixelBuffer expected(56, 56);
    expected.blit(game->pictures().picture_pixels(game->pictures().species_pic(1)), 8, 16);
    EXPECT_EQ(still, expected);
    // MON_NORMAL prepares for three frames, so the fourth call is the first that can change the
    // look.
    for (int i = 0; i < 4; ++i) {
        animation.advance();
    }
    EXPECT_NE(Gen2PicImage::animation_box_indices(animation.box(), strip), still);
    EXPECT_TRUE(Gen2PicImage::animation_box_indices(animation.box(), strip, 6).pixels.empty());
}

/// A tileset of one program; `asset` is ten tiles of which number n is filled with shade n % 4.
struct Tiles {
    explicit Tiles(const List& commands) : game(build(commands)) { animation.configure(place()); }
    static TestGame build(const List& commands) {
        List asset;
        for (int tile = 0; tile < 20; ++tile) {
            for (int byte = 0; byte < 16; ++byte) {
                // The shift binds before the mask: even bytes take bit 0 of the tile number, odd
                // bytes bit 1. Tile 6, binary 110, gives 0x00 and 0xFF in turn, which is shade 2,
                // and 6 % 4 = 2.
                asset.push_back((tile >> byte % 2 & 1) != 0 ? 0xFF : 0);
            }
        }
        Record assets;
        for (const char* name :
             {"water", "flower", "forest", "lava", "tower", "whirlpool", "fountain"}) {
            assets[name] = asset;
        }
        // 224 tiles in one row; the leftmost pixel of tile 20 is marked with 3, so a scroll can be
        // followed by where the 3 turns up.
        PixelBuffer strip(224 * 8, 8);
        strip.set(20 * 8, 0, 3);
        return TestGameBuilder()
            .section(RomCache::WORLD_ANIMATION_ASSETS, assets)
            .section(RomCache::WORLD_TILESETS,
                     List{Record{{"number", 1}, {"animation_commands", commands}}})
            .file(RomCache::world_tile(1), strip.pixels)
            .build();
    }
    Gen2WorldAnimation::Place place() const {
        return {&*game, nullptr, game->tilesets().world_tileset(1), {}};
    }
    int shade(int tile, int x = 0) const { return animation.current_indices().at(tile * 8 + x, 0); }

    // Declared before the animation, so it is built first and destroyed last; the animation is
    // configured with a pointer to it.
    TestGame game;
    Gen2WorldAnimation animation;
};

Record command(const char* operation, int tile = -1, int asset = -1) {
    return {{"operation", operation}, {"tile", tile}, {"asset_index", asset}};
}

TEST(WorldAnimation, CopiesTheTileOfTheTimer) {
    struct Case {
        const char* operation;
        int timer, asset, tile;
        int shade; ///< the number of the asset's tile, modulo 4
    };
    const Case cases[] = {
        {"water", 0, -1, 20, 0},    {"water", 5, -1, 20, 2},
        {"flower", 1, -1, 3, 1},    {"flower", 2, -1, 3, 3},
        {"lava_1", 0, -1, 91, 2},   {"lava_1", 7, -1, 91, 1},
        {"lava_2", 2, -1, 56, 1},   {"tower", 4, 3, 20, (15 + 4) % 4},
        {"whirlpool", 3, 1, 20, 3}, {"forest_right", 1, -1, 15, 2},
        {"fountain", 5, -1, 20, 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.operation);
        // Each timer command raises the timer by one and takes a frame, so n of them and the
        // operation need n + 1 calls.
        List commands(static_cast<std::size_t>(c.timer), command("timer"));
        commands.push_back(command(c.operation, 20, c.asset));
        Tiles tiles(commands);
        for (int i = 0; i <= c.timer; ++i) {
            tiles.animation.advance_frame();
        }
        // Pixel 1 is read because pixel 0 of tile 20 is 3 from the start: the whirlpool case,
        // which expects 3, would pass there without a copy.
        EXPECT_EQ(tiles.shade(c.tile, 1), c.shade);
    }
}

TEST(WorldAnimation, TreesOfARestlessForestTakeTurns) {
    constexpr int LEFT = 12, RIGHT = 15;
    Tiles tiles({command("timer"), command("forest_left"), command("forest_right"),
                 command("forest_left_2"), command("forest_right_2")});
    auto restless = tiles.place();
    restless.forest_is_restless = [] { return true; };
    tiles.animation.configure(restless);
    for (const auto& [left, right] : {std::pair(1, 3), std::pair(0, 2)}) {
        // The first round begins with the timer and needs three frames, the second goes on with
        // the two later commands and needs two.
        for (int frame = left == 1 ? 0 : 1; frame < 3; ++frame) {
            tiles.animation.advance_frame();
        }
        EXPECT_EQ(tiles.shade(LEFT, 1), left);
        EXPECT_EQ(tiles.shade(RIGHT, 1), right);
    }
}

TEST(WorldAnimation, RunsOneCommandInEachFrame) {
    Tiles tiles({command("timer"), command("timer"), command("water", -1), command("whirlpool", 20),
                 command("unheard of"), command("water", 20), command("done")});
    std::string changes;
    // Seven commands make 14 frames two passes. Water without a tile, a whirlpool without an asset
    // and an unknown operation change nothing but still use a frame; water on tile 20 comes sixth
    // and shows in frames 6 and 13.
    for (int i = 0; i < 14; ++i) {
        changes += tiles.animation.advance_frame() ? '#' : '.';
    }
    EXPECT_EQ(changes, ".....#......#.") << "the end takes a frame too";

    tiles.animation.advance_frame();
    // Fifteen frames have run: two passes with two ticks each and the first tick of a third. The
    // reload must keep both the position and the timer.
    tiles.animation.reload_tileset(tiles.place(), Gen2WorldPalette::TIME_DAY);
    EXPECT_EQ(tiles.animation.command_index(), 1);
    EXPECT_EQ(tiles.animation.timer(), 5);
    tiles.animation.configure({});
    EXPECT_FALSE(tiles.animation.advance_frame());
}

TEST(WorldAnimation, ScrollsATileThereAndBack) {
    Tiles tiles({command("read_buffer", 20), command("scroll_horizontal"),
                 command("write_buffer", 20), command("done")});
    std::string places; // of the pixel that began at the left
    // A round is one pass, and only the write, at i == 2, reports a change. The mark starts at 0,
    // goes right to 3, then four steps left, wrapping from 0 to 7, then four right.
    for (int round = 0; round < 12; ++round) {
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(tiles.animation.advance_frame(), i == 2);
        }
        for (int x = 0; x < 8; ++x) {
            places += tiles.shade(20, x) == 3 ? std::to_string(x) : "";
        }
    }
    EXPECT_EQ(places, "123210701232");
    EXPECT_EQ(tiles.animation.changed_tiles(), std::set<int>());
}

TEST(WorldAnimation, KeepsAScrollingTileWhenAMapsEdgeIsCrossed) {
    for (int crossed_after = 1; crossed_after < 5; ++crossed_after) {
        SCOPED_TRACE(crossed_after);
        Tiles tiles({command("read_buffer", 20), command("scroll_vertical"),
                     command("write_buffer", 20), command("done")});
        for (int frame = 1; frame <= 8; ++frame) {
            tiles.animation.advance_frame();
            if (frame == crossed_after) {
                tiles.animation.reload_tileset(tiles.place(), Gen2WorldPalette::TIME_DAY);
            }
        }
        const ByteView pixels = tiles.animation.current_indices().pixels;
        // The whole strip is searched, because the mark moves to other rows. 0 would mean that the
        // reload lost it, 2 that it was doubled.
        EXPECT_EQ(std::ranges::count(pixels, 3), 1);
    }
}

TEST(WorldAnimation, StepsColours) {
    Tiles tiles({command("cave_palette"), command("water_palette"), command("timer")});
    // Ten rounds of three commands. The timer comes last in a round, so the tenth water_palette
    // has seen nine ticks.
    for (int i = 0; i < 30; ++i) {
        tiles.animation.advance_frame();
    }
    EXPECT_EQ(tiles.animation.cave_palette_color(), -1) << "only in the dark";
    EXPECT_EQ(tiles.animation.water_palette_color(), 0) << "after nine ticks of the timer";

    // The flicker counts frames since the start, whatever tileset they belonged to.
    tiles.animation.configure(tiles.place(), Gen2WorldPalette::TIME_DARK);
    EXPECT_TRUE(tiles.animation.advance_frame());
    EXPECT_TRUE(tiles.animation.palette_changed());
    // 31 is the 30 frames above and this one; 31 >> 1 is 15, whose lowest bit is 1.
    EXPECT_EQ(tiles.animation.cave_palette_color(), 31 >> 1 & 1);
}

TEST(WorldAnimation, KnowsEveryLookOfATile) {
    Tiles tiles({command("water", 20), command("flower"), command("timer"), command("done")});
    Gen2WorldAnimation& animation = tiles.animation;
    EXPECT_EQ(animation.tile_frames(20).size(), 5u) << "four of its own and the first";
    EXPECT_EQ(animation.tile_frames(3).size(), 3u);
    EXPECT_TRUE(animation.tile_frames(0).empty());
    const PixelBuffer dark(8, 8, 3);
    EXPECT_TRUE(animation.write_tile_indices(0, dark.pixels));
    EXPECT_FALSE(animation.write_tile_indices(0, dark.pixels)) << "it is there already";
    EXPECT_FALSE(animation.write_tile_indices(224, dark.pixels));
}

} // namespace
} // namespace tavrel
