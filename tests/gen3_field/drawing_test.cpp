/*
 * Draws a row of six blocks with made-up tiles and reads single pixels back. The tiles are of one
 * colour each and the colours of palette 0 are steps of red, so the red of a pixel tells which
 * tile, and thereby which layer, lies on top. Sprites use a red of 31, which no block here
 * reaches. The later tests step tilesets with moving tiles and check what is copied in which
 * frame.
 */
#include <gtest/gtest.h>

#include "game/gen3/field/video/field_vram.h"
#include "test_game/test_field.h"

namespace tavrel {
namespace {

constexpr int BEHAVIOR_BITS = 4096; ///< the layer type stands above them

Bytes tile(int index) {
    // A byte holds two pixels of four bits each, and times 17 puts the same number in both: 5 * 17
    // = 0x55. This works up to 15, beyond which the byte would overflow.
    return Bytes(32, static_cast<std::uint8_t>(index * 17));
}

/// Tile n shows colour n of palette 0, which is n steps of red; tile 20 lies under plain blocks.
/// Metatile m has tile `m % 16` below and tile `m / 16 % 16` above.
struct SketchedTileset {
    Bytes tiles, palettes, metatiles, attributes;
    Gen3Tileset tileset;

    SketchedTileset() {
        for (int i = 0; i < 21; ++i) {
            // Tile 20 gets colour 20 % 16 = 4, and tiles 16 to 19 repeat the first four.
            const Bytes more = tile(i % 16);
            tiles.insert(tiles.end(), more.begin(), more.end());
        }
        for (int color = 0; color < 256; ++color) {
            // Two bytes a colour, the lower first. Red takes the lowest five bits, so the first
            // byte is the red. The second holds the palette's number, which reaches into green:
            // colour 4 of palette 3 is 0x0304, with red 4 and green 24.
            palettes.insert(palettes.end(), {static_cast<std::uint8_t>(color % 16),
                                             static_cast<std::uint8_t>(color / 16)});
        }
        for (int block = 0; block < 512; ++block) {
            for (int entry = 0; entry < 8; ++entry) {
                // The first four entries are the lower half of the block, the last four the upper.
                // Metatile 33 has tile 33 % 16 = 1 below and 33 / 16 = 2 above.
                const int word = entry < 4 ? block % 16 : block / 16 % 16;
                metatiles.insert(metatiles.end(), {static_cast<std::uint8_t>(word), 0});
            }
        }
        attributes.resize(1024);
        tileset.metatile_count = 512;
        tileset.attribute_size = 2;
        tileset.tiles = tiles;
        tileset.palettes = palettes;
        tileset.metatiles = metatiles;
        tileset.attributes = attributes;
    }
};

/// The red of a pixel as the handheld counts it.
int red(Pixel pixel) {
    // Rounds up, to undo the rounding down on the way from 31 steps to 255. Red 4 is stored as 32,
    // and (32 * 31 + 254) / 255 is 4 again, where plain division would give 3.
    return (pixel.r * 31 + 254) / 255;
}

class Gen3Drawing : public ::testing::Test {
protected:
    static constexpr int NORMAL = 0, COVERED = 1, SPLIT = 2;

    /// A map of one row: plain ground, then blocks of each layer type and one of an unknown type.
    static TestGame row_of_blocks() {
        TestFieldMap map({0, 0}, {"abcdef"});
        const auto block = [](int lower, int upper, int layer_type) {
            return TestFieldMap::Ground{.behavior = layer_type * BEHAVIOR_BITS,
                                        .metatile = upper * 16 + lower};
        };
        map.letters['a'] = block(0, 0, NORMAL);
        map.letters['b'] = block(1, 0, NORMAL);
        map.letters['c'] = block(1, 2, NORMAL);
        map.letters['d'] = block(3, 4, COVERED);
        map.letters['e'] = block(5, 6, SPLIT);
        map.letters['f'] = block(7, 8, 3);
        return field_game("falvik", {map});
    }

    Picture draw(std::span<const Gen3SpritePart> sprites = {}, int blend = 0,
                 const Gen3Overlay* overlay = nullptr) {
        // The map's first cell is (7, 7) on the grid, and a cell measures 16 pixels, so the
        // picture shows just the six blocks: a at x = 0, b at 16 and so on to f at 80.
        return vram.draw_screen(*grid, {.origin = {7 * 16, 7 * 16},
                                        .size = {96, 16},
                                        .sprites = sprites,
                                        .blend = blend,
                                        .overlay = overlay});
    }
    static Gen3SpritePart sprite(int x, int priority, ByteView tiles) {
        return {.x = x, .size = {8, 8}, .tiles = tiles, .priority = priority};
    }

    // The order of these members counts: the grid is opened from the game, and the video memory is
    // built from the sketch and the palette.
    TestGame game = row_of_blocks();
    std::shared_ptr<Gen3MapGrid> grid = Gen3MapGrid::open(game->gen3_field(), {0, 0});
    SketchedTileset sketch;
    std::shared_ptr<Gen3Palette> palette = std::make_shared<Gen3Palette>();
    // The second tileset is empty and begins at metatile 512. The blocks of the row all have lower
    // numbers, so they are drawn from the sketch.
    Gen3FieldVram vram{sketch.tileset, Gen3Tileset{.secondary = true, .metatile_offset = 512},
                       palette};
};

TEST_F(Gen3Drawing, BlocksLieInLayers) {
    const Picture picture = draw();
    EXPECT_EQ(red(picture.at(0, 0)), 4) << "the ground under plain blocks";
    EXPECT_GT(picture.at(0, 0).g, 0) << "in palette 3";
    // Colour 0 lets the layer below show, so b shows its lower tile, while in c, d and e the upper
    // tile hides the lower one.
    EXPECT_EQ(red(picture.at(16, 0)), 1);
    EXPECT_EQ(red(picture.at(47, 15)), 2);
    EXPECT_EQ(red(picture.at(48, 0)), 4);
    EXPECT_EQ(red(picture.at(64, 0)), 6);
    EXPECT_EQ(picture.at(80, 0), (Pixel{0, 0, 0, 255})) << "an unknown type draws nothing";
    EXPECT_EQ(vram.draw(*grid, {7, 7, 6, 1}), picture);
}

TEST_F(Gen3Drawing, SpritesStandBetweenTheLayers) {
    const Bytes white = tile(15);
    palette->load(Bytes{31, 0}, Gen3Palette::OBJ_OFFSET + 15);
    // Over the three types of blocks, behind and before their upper layer.
    const struct {
        // A sprite stands before the layers of its own priority. The upper tile of c and e is
        // hidden by priority 1 but not by 2; that of d lies one layer lower, so 2 hides it as well
        // and only 3 goes behind it.
        int x, priority, red;
    } cases[] = {{32, 1, 31}, {32, 2, 2}, {48, 1, 31}, {48, 2, 31}, {48, 3, 4}, {64, 2, 6}};
    for (const auto& c : cases) {
        const Gen3SpritePart part = sprite(c.x, c.priority, white);
        EXPECT_EQ(red(draw({&part, 1}).at(c.x, 0)), c.red) << c.x << ", " << c.priority;
    }
    const Gen3SpritePart parts[] = {sprite(0, 3, white), sprite(4, 0, white)};
    // The second sprite covers x = 4 to 11, so pixel 12 is the first one beside it and must look
    // as if there were no sprites.
    EXPECT_EQ(draw(parts).at(12, 0), draw().at(12, 0));

    // Positions wrap at 512, so 508 means -4: the left four columns fall off the screen and the
    // others cover x = 0 to 3.
    const Gen3SpritePart wrapped = sprite(508, 0, white);
    const Picture picture = draw({&wrapped, 1});
    EXPECT_EQ(red(picture.at(3, 0)), 31) << "its right half";
    EXPECT_EQ(red(picture.at(4, 0)), 4);
}

TEST_F(Gen3Drawing, HalfTransparentSpritesMixWithTheGround) {
    const Bytes white = tile(15);
    palette->load(Bytes{31, 0}, Gen3Palette::OBJ_OFFSET + 15);
    Gen3SpritePart part = sprite(48, 1, white);
    part.blend = true;
    // Sprite and ground count eight sixteenths each: (248 + 32) >> 4 = 17.
    EXPECT_EQ(red(draw({&part, 1}, 8 | 8 << 8).at(48, 0)), (31 * 8 + 4 * 8) >> 4);
    part.x = 80;
    EXPECT_EQ(red(draw({&part, 1}, 8 | 8 << 8).at(80, 0)), 31) << "over nothing";
}

TEST_F(Gen3Drawing, SpritesAreMirroredAndTurned) {
    Bytes image(64, 0);
    image[0] = 0x0F; // one dot in the corner of two tiles
    palette->load(Bytes{31, 0}, Gen3Palette::OBJ_OFFSET + 15);
    Gen3SpritePart part{.x = 16, .size = {16, 8}, .tiles = image};
    const auto dot = [&] {
        const Picture with = draw({&part, 1});
        for (int y = 0; y < with.height; ++y) {
            for (int x = 0; x < with.width; ++x) {
                if (red(with.at(x, y)) == 31) {
                    return Point{x - 16, y};
                }
            }
        }
        return Point{-1, -1};
    };
    EXPECT_EQ(dot(), (Point{0, 0}));
    part.h_flip = true;
    EXPECT_EQ(dot(), (Point{15, 0}));
    part.v_flip = true;
    EXPECT_EQ(dot(), (Point{15, 7}));
    // In the matrix 256 stands for 1, so this one mirrors x round the middle of the box at x = 8.
    // The dot at 0 would land on 16, one pixel past the last column. The flips set before have no
    // effect now.
    part.matrix = Gen3SpriteMatrix{-256, 0, 0, 256};
    EXPECT_EQ(dot(), (Point{-1, -1})) << "turned round its middle, the dot lies beside the box";
    part.double_size = true;
    // The box is now 32 by 16 with its middle at (16, 8). The dot lies 8 left of the middle and 4
    // above it; mirrored, it comes to x = 16 + 8 and y = 8 - 4.
    EXPECT_EQ(dot(), (Point{24, 4}));
}

TEST_F(Gen3Drawing, AnOverlayShowsThroughItsWindows) {
    Gen3Overlay overlay;
    const Bytes tiles = [] {
        Bytes two = tile(0);
        const Bytes full = tile(9);
        two.insert(two.end(), full.begin(), full.end());
        return two;
    }();
    overlay.map.assign(1024, 1);
    overlay.tiles = tiles;
    // The upper byte is the left edge, the lower one the first column outside, so this window
    // covers x = 16 to 31, the block b.
    overlay.win0h = 16 << 8 | 32;
    overlay.win0v = 255;
    // Left and right edge are both 255, which leaves the second window without any width.
    overlay.win1h = 65535;
    overlay.winin = 31;
    // One bit for each layer: bit 0 is the overlay and bit 2 the middle layer. Without the latter,
    // d shows its lower tile 3 instead of 4.
    overlay.winout = 0x1E & ~4;
    const Picture picture = draw({}, 0, &overlay);
    EXPECT_EQ(red(picture.at(16, 0)), 9);
    EXPECT_EQ(red(picture.at(31, 15)), 9);
    EXPECT_EQ(red(picture.at(32, 0)), 2) << "outside there is no overlay";
    EXPECT_EQ(red(picture.at(48, 0)), 3) << "nor the middle layer";
}

TEST_F(Gen3Drawing, MovingTilesFollowTheirCounters) {
    const Bytes first = tile(11), second = tile(12), colors{31, 0};
    Gen3Tileset moving = sketch.tileset;
    // The counter runs 1, 2, 3 and then from 4 back to 0. Every second step copies entry counter /
    // 2 of the table: at 2 that is frame 8, tile 12, and at 0 it is frame 7, tile 11. The first
    // step copies nothing, so tile 1 still shows its own colour.
    moving.animation = {.name = "Water",
                        .length = 4,
                        .rows = {{.every = 2, .div = 2, .table = {7, 8}, .bytes = 32, .tile = 1}},
                        .frames = {{7, first}, {8, second}}};
    Gen3Tileset light{.secondary = true, .metatile_offset = 512};
    light.animation = {.name = "Light",
                       .rows = {{.every = 4, .div = 4, .table = {9}, .bytes = 2, .palette = 0}},
                       .frames = {{9, colors}}};
    Gen3FieldVram both(moving, light, palette);
    std::vector<int> shown;
    for (int frame = 0; frame < 5; ++frame) {
        both.step();
        shown.push_back(red(both.draw(*grid, {8, 7, 1, 1}).at(0, 0)));
    }
    EXPECT_EQ(shown, (std::vector<int>{1, 12, 12, 11, 11}));
    EXPECT_EQ(palette->unfaded[0], 31) << "colours move in step with the primary tileset";
}

TEST(Gen3TilesetAnims, IndexesBelowZeroChooseOtherFrames) {
    const Bytes frames(64, 1);
    Gen3TilesetAnim anim{.name = "Flowers", .length = 16, .sync = true};
    anim.frames = {{1, ByteView(frames).first(1)}, {2, ByteView(frames).first(2)}};
    // Both rows are due at counters 1 and 9, with the index counter / 8 - 1. At 9 it is 0 and
    // belongs to the first row. At 1 it is -1, which counts as a large number and falls to the row
    // from 12 on. So "2" comes before "1". The frames are shorter than the 9 bytes asked for, and
    // the copy has the frame's size.
    anim.rows = {{.every = 8, .at = 1, .div = 8, .sub = 1, .below = 12, .table = {1}, .bytes = 9},
                 {.every = 8, .at = 1, .div = 8, .sub = 1, .from = 12, .table = {2}, .bytes = 9}};
    const Gen3TilesetAnim nothing{.length = 0};
    Gen3TilesetAnims anims(anim, nothing);
    std::string copied;
    for (int frame = 0; frame < 16; ++frame) {
        for (const Gen3TilesetAnims::Copy& copy : anims.step()) {
            copied += std::to_string(copy.frame.size());
        }
    }
    EXPECT_EQ(copied, "21");
    anims.step();
    anims.restart_secondary(anim);
    // The counter goes on to 2, where nothing is due. Had the restart set it back to 0, this step
    // would have reached 1 and copied a frame.
    EXPECT_EQ(anims.step().size(), 0U) << "in step with the other one";
}

} // namespace
} // namespace tavrel
