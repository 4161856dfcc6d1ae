/*
 * Draws small made-up maps and checks the result pixel by pixel or layer by layer. The colours
 * carry the proof: red tells the shade, green the palette and blue whether it is a person, and
 * shade(), palette() and is_person() read them back. Stage holds the game, the map and the scene;
 * a test changes scene, look or effects and asks for a fresh picture, layers or pieces. Others
 * look at the rows of draw_rows(), which tell what is drawn, where and in which order.
 */
#include "game/render/world/world_renderer.h"

#include <gtest/gtest.h>

#include <cmath>

#include "game/core/handheld.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/render/world/effects/effects.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr int GROUND = 0, GRASS = 4;

/// Five tiles: four of one shade each, and grass, every other column of which is clear.
Bytes tiles() {
    Bytes strip;
    // The strip is stored by pixel rows across all five tiles, so y is the outer loop. Grass has
    // shade 0 in even columns and 3 in odd ones.
    for (int y = 0; y < TILE; ++y) {
        for (int tile = 0; tile <= GRASS; ++tile) {
            for (int x = 0; x < TILE; ++x) {
                strip.push_back(static_cast<std::uint8_t>(tile == GRASS ? x % 2 * 3 : tile));
            }
        }
    }
    return strip;
}

/// Palettes whose green tells their number and whose red tells the shade.
List palettes(int count, int blue) {
    List rows;
    for (int number = 0; number < count; ++number) {
        List row;
        for (int shade = 0; shade < 4; ++shade) {
            // Five bits for each colour, red lowest. Shade 2 of palette 17 is 16 | 17 << 5 = 560
            // without blue. The number wraps at 32 to stay within its bits, so palettes 32 to 41
            // look like 0 to 9.
            row.push_back(shade * 8 | number % 32 << 5 | blue << 10);
        }
        rows.push_back(row);
    }
    return rows;
}

/// A map all of one block, with people as a test puts them there. Block n shows tile n.
class Stage {
public:
    // World palettes have no blue and sprite palettes have it full, which is_person() relies on.
    // The sprite is shade 2 throughout, so it has no clear pixels.
    Stage()
        : game_(TestGameBuilder("quenloe")
                    .section(RomCache::WORLD_PALETTES, palettes(42, 0))
                    .section(RomCache::OVERWORLD_SPRITE_PALETTES, palettes(32, 31))
                    .section(RomCache::OVERWORLD_SPRITES,
                             List{Record{{"number", 1}, {"type", 3}, {"tiles", 4}}})
                    .section(RomCache::WORLD_TILESETS, tileset())
                    .file(RomCache::world_tile(1), tiles())
                    .file(RomCache::overworld_sprite(1), Bytes(4 * 64, 2))
                    .build()) {
        map_.tileset = 1;
        map_.environment = 1;
        scene.data = &*game_;
        // The scene points into this object's own map and game, so a Stage must not be copied.
        scene.map = &map_;
        scene.tileset = game_->tilesets().world_tileset(1);
        // Eight by eight blocks of 32 pixels, beginning one block outside the view on the left and
        // at the top. The block at the view's corner is therefore 1 * 8 + 1 = 9.
        scene.first_block = {-1, -1};
        scene.columns = 8;
        scene.blocks.assign(64, {&map_, GROUND});
    }

    WorldScene::Figure person(Cell cell) const {
        WorldScene::Figure figure;
        figure.sprite = game_->sprites().overworld_sprite(1);
        // Cells are 16 pixels wide. Figures are drawn four pixels higher than this: one in row 2
        // covers y 28 to 43.
        figure.pixel = {cell.x * 16, cell.y * 16};
        figure.row = figure.object_row = cell.y;
        return figure;
    }

    // Here steps is how many positions there are within a pixel when scrolling, and side how many
    // pixels of the world go into one drawn pixel along each axis.
    std::vector<Layer> layers(int steps = 1, int side = 1) {
        return renderer_.draw(scene, look, effects, nullptr, steps, side);
    }
    WorldPieces pieces(int steps, int side) {
        // Takes the same arguments as layers(), so that both can be compared for one state of the
        // stage.
        return {renderer_, scene, look, effects, nullptr, steps, side};
    }
    Picture picture() { return flatten({scene.view.width, scene.view.height, {}, layers()}); }

    WorldScene scene;
    WorldLook look;
    Gen2WorldEffects effects;

private:
    static List tileset() {
        List meta;
        for (int block = 0; block <= GRASS; ++block) {
            for (int tile = 0; tile < 16; ++tile) {
                meta.push_back(block);
            }
        }
        return {Record{{"number", 1},
                       {"block_count", GRASS + 1},
                       {"tile_count", GRASS + 1},
                       {"meta", meta},
                       {"palette_map", List{0x10}}}}; // tile 1 has the second palette
    }

    TestGame game_;
    Gen2WorldMap map_;
    Gen2WorldRenderer renderer_;
};

int shade(Pixel pixel) {
    // Turns eight bits back into five, rounding to the nearest. Red 16 comes back as 16 whether it
    // was widened to 131 or to 132, and 16 / 8 is shade 2.
    return (pixel.r * 31 + 127) / 255 / 8;
}
int palette(Pixel pixel) {
    return (pixel.g * 31 + 127) / 255;
}
bool is_person(Pixel pixel) {
    return pixel.b > 0;
}

TEST(WorldRenderer, ColoursTilesBySlot) {
    Stage stage;
    stage.scene.blocks[9] = {stage.scene.map, 1}; // at the corner of the view
    stage.look.light.time_of_day = Gen2WorldPalette::TIME_NIGHT;
    Picture picture = stage.picture();
    EXPECT_EQ(shade(picture.at(0, 0)), 1);
    // Each time of day has eight palettes and night begins at 16. Tile 1 has slot 1 and so 17, the
    // ground beside it slot 0 and so 16.
    EXPECT_EQ(palette(picture.at(0, 0)), 17);
    EXPECT_EQ(palette(picture.at(32, 0)), 16);
    // An order of 0 sends all four shades to the first colour.
    stage.look.light.fade_order = 0;
    EXPECT_EQ(shade(stage.picture().at(0, 0)), 0);
    stage.look.poison_flash = true;
    // The fade order is still 0, and the pixel must show the first colour of the flash.
    EXPECT_EQ(stage.picture().at(0, 0), pixel_of(Gen2WorldPalette::poison_flash_palette()[0]));
    stage.scene.blocks.clear();
    EXPECT_EQ(stage.picture().at(0, 0).a, 255) << "the background";
}

TEST(WorldRenderer, ShowsThoseInFrontOverTheOthers) {
    Stage stage;
    auto far = stage.person({2, 2}), near = stage.person({2, 3});
    // Drawn from y 36 to 51 now, while the far one covers 28 to 43. Both lie at 42, and only the
    // far one at 30.
    near.pixel.y -= 8; // on his way
    far.palette = 1;
    near.palette = 2;
    // The nearer one comes first in the list, so the list's order alone would give the wrong
    // result.
    stage.scene.figures = {near, far};
    EXPECT_EQ(palette(stage.picture().at(34, 42)), 2);
    EXPECT_EQ(palette(stage.picture().at(34, 30)), 1);

    // The player's row is 2, behind the near figure's 3, so the row does not decide here.
    stage.scene.player = stage.person({2, 2});
    stage.scene.player->palette = 3;
    EXPECT_EQ(palette(stage.picture().at(34, 42)), 3) << "the player stands over all";
    stage.look.sprites_hidden = true;
    EXPECT_FALSE(is_person(stage.picture().at(34, 42)));
    stage.look.sprites_hidden = false;
    stage.scene.player->sprite.reset();
    EXPECT_EQ(stage.picture().at(32, 28), (Pixel{0xD3, 0x4A, 0x5A, 0xFF})) << "a mark instead";
}

TEST(WorldRenderer, ShowsABubbleOverWhomeverStandsBehindIt) {
    Stage stage;
    stage.scene.player = stage.person({2, 2});
    stage.scene.figures = {stage.person({2, 3})};
    stage.scene.figures[0].emote = 0;
    // Rows come in drawing order, so the last one lies on top.
    EXPECT_EQ(draw_rows(stage.scene, stage.look, stage.effects).back().role, "emote");
}

TEST(WorldRenderer, LetsGrassCoverTheFeet) {
    Stage stage;
    stage.scene.blocks.assign(64, {stage.scene.map, GRASS});
    stage.scene.figures = {stage.person({2, 2})};
    stage.scene.figures[0].grass = Cell{2, 2};
    const Picture picture = stage.picture();
    // The figure covers y 28 to 43 and the grass only its lower half, from 36 on. At 30 both
    // columns show the person; at 40 the even one does and the odd one shows a blade.
    EXPECT_TRUE(is_person(picture.at(32, 30)) && is_person(picture.at(33, 30)));
    EXPECT_TRUE(is_person(picture.at(32, 40))) << "clear between the blades";
    EXPECT_FALSE(is_person(picture.at(33, 40)));

    // A shaken map takes its grass along, but not the people.
    stage.effects.start_screen_shake(68);
    // 28 is the figure's topmost row, which must stay in place while the map is shaken.
    EXPECT_TRUE(is_person(stage.picture().at(33, 28)));
}

TEST(WorldRenderer, TellsModsWhereEffectsOfTheScreenLie) {
    Stage stage;
    stage.scene.corner = {24, 8};
    stage.effects.start_fly(1, false);
    const Record row = to_record(draw_rows(stage.scene, stage.look, stage.effects).at(0));
    ASSERT_EQ(text_of(row, "anchor"), "screen");
    const List &at = list_of(row, "origin"), &cell = list_of(row, "position_cells"),
               &ground = list_of(row, "ground");
    for (const int axis : {0, 1}) {
        const double corner = axis == 0 ? 24 : 8, lift = axis == 0 ? 8 : 16;
        // The middle of an 8-pixel step decides the cell, and the ground is the middle of that
        // cell's lower edge. An origin of x 64 gives (24 + 64 + 8) / 16 = 6 and a ground of 6 * 16
        // + 8 - 24 = 80. floor keeps places left of or above the map apart: -0.25 is cell -1, not
        // 0.
        EXPECT_EQ(as_real(cell[axis]), std::floor((corner + as_real(at[axis]) + 8) / 16));
        EXPECT_EQ(as_real(ground[axis]), as_real(cell[axis]) * 16 + lift - corner);
    }
}

TEST(WorldRenderer, WhoFliesAwayIsSeenToTheEdgeOfALargerPicture) {
    constexpr Point AROUND{80, 32}; // the handheld's screen, within the view
    Stage stage;
    // 320 is 160 + 2 * 80 and 208 is 144 + 2 * 32, so the handheld's screen lies in the middle.
    stage.scene.view = {320, 208};
    stage.scene.player = stage.person({4, 4});
    stage.scene.player->pixel = {64 + AROUND.x, 64 + AROUND.y};
    const auto place = [&] {
        return draw_rows(stage.scene, stage.look, stage.effects).at(0).place;
    };
    struct Case {
        int x, y;
        Point place;
    };
    // At rest the place is just moved by AROUND: 64 + 80 = 144 and 60 + 32 = 92. At the screen's
    // edge that would give 240 or 16, still in sight, so the way is stretched until 160 becomes
    // 320 and -16 stays -16.
    for (const Case& c : {Case{64, 60, {144, 92}}, {160, 60, {320, 92}}, {64, -16, {144, -16}}}) {
        stage.effects.apply_warp_step({.x = c.x, .y = c.y});
        EXPECT_EQ(place(), c.place) << c.x << " " << c.y;
    }

    // Without the player and his pose, row 0 is the one of the flight.
    stage.scene.player.reset();
    stage.effects.clear_player_pose();
    stage.effects.start_fly(1, true);
    int highest = 0;
    for (int frame = 0; frame < 60; ++frame) {
        // The flight's place counts from the handheld's screen, so AROUND.y is added to measure it
        // from the top of the view. A figure is 16 pixels high and is out of sight at -16.
        highest = std::min(highest, place().y + AROUND.y);
        stage.effects.advance_frame();
    }
    EXPECT_LE(highest, -16);
    EXPECT_EQ(place().y, 60) << "there it lands";
}

TEST(WorldRenderer, TellsModsWhereAHoppingFigureWouldStand) {
    Stage stage;
    stage.scene.figures = {stage.person({3, 3})};
    stage.scene.figures[0].shadow = true;
    stage.scene.figures[0].height = 9;
    const std::vector<DrawRow> rows = draw_rows(stage.scene, stage.look, stage.effects);
    // The shadow and the figure, which the height of 9 lifts away from it. Both must name the same
    // ground.
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(value_of(to_record(rows[0]), "ground"), value_of(to_record(rows[1]), "ground"));
}

TEST(WorldRenderer, ScrollsWithinPixelsInFewLayers) {
    Stage stage;
    stage.scene.blocks.assign(64, {stage.scene.map, GRASS});
    stage.scene.figures = {stage.person({3, 3})};
    stage.scene.player = stage.person({4, 4});
    stage.scene.player->grass = Cell{4, 4};
    EXPECT_EQ(stage.layers(4).size(), 1u) << "at rest everything is one picture";
    // With four steps 0.3 is cut to 0.25; with one step it is cut to 0.
    stage.scene.corner = {0.3, 0};
    EXPECT_EQ(stage.layers().size(), 1u) << "whole pixels only";
    const auto layers = stage.layers(4);
    ASSERT_EQ(layers.size(), 3u);
    EXPECT_EQ(layers[0].x, -0.25);
    // One pixel more than the view, because a shift by a quarter uncovers part of another column.
    EXPECT_EQ(layers[0].picture->width, 161);
    EXPECT_EQ(layers[1].x, 64) << "the player never moves";
    // The player is drawn from y 60, so his feet begin at 68. The clip stays with him while the
    // grass beneath it shifts with the map, and the picture must still fill it.
    EXPECT_EQ(layers[2].clip, (RectF{64, 68, 16, 8})) << "the grass moves before his feet";
    EXPECT_EQ(layers[2].seen(), layers[2].clip) << "and covers them to the edge";
}

TEST(WorldRenderer, GivesItsPictureInPieces) {
    Stage stage;
    stage.scene.blocks.assign(64, {stage.scene.map, GRASS});
    // The second figure stands at x 0 and is cut by the view's edge as soon as the corner moves
    // right.
    stage.scene.figures = {stage.person({3, 3}), stage.person({0, 5})};
    stage.scene.figures[0].grass = Cell{3, 3};
    stage.scene.player = stage.person({4, 4});
    stage.scene.player->grass = Cell{4, 4};
    struct Case {
        PointF corner;
        int side;
    };
    for (const Case& c : {Case{{0, 0}, 1}, {{7.3, 5.6}, 1}, {{5.5, 2.4}, 1}, {{3, 1}, 2}}) {
        SCOPED_TRACE(c.corner.x);
        stage.scene.corner = c.corner;
        WorldPieces pieces = stage.pieces(4, c.side);
        std::vector<Layer> layers = stage.layers(4, c.side);
        // Otherwise flatten would blow the picture up again, while pieces.whole() has the size of
        // 160 / side by 144 / side.
        layers[0].scale = 1; // as coarse as it is drawn
        const Picture whole = flatten({160 / c.side, 144 / c.side, {}, std::move(layers)});
        EXPECT_EQ(pieces.whole(), whole);
        Picture made = pieces.ground();
        // The rows must go on in this order, since later ones cover earlier ones.
        for (const DrawRow& row : pieces.rows()) {
            pieces.put(row, made, {});
        }
        EXPECT_EQ(made, whole);
    }

    // Elsewhere, somebody who stands half outside is cut off, or not.
    stage.scene.corner = {8, 0};
    WorldPieces pieces = stage.pieces(1, 1);
    const auto shown_at = [&](int x, int beyond) {
        Picture wide(300, 144);
        // Row 2 is the figure at (0, 5); rows 0 and 1 are the other one and its grass. With the
        // corner at 8 it begins at x -8, which is 92 in the wide picture, and the view's edge is
        // at 100. The last argument lets eight pixels beyond that edge show.
        pieces.put(pieces.rows().at(2), wide, {100, 0}, beyond);
        return is_person(wide.at(x, 80));
    };
    EXPECT_TRUE(shown_at(100, 0));
    EXPECT_FALSE(shown_at(99, 0));
    EXPECT_TRUE(shown_at(99, 8));
}

TEST(WorldRenderer, DrawsSmallerWhatIsSeenFromAfar) {
    Stage stage;
    stage.scene.blocks[9] = {stage.scene.map, 1};
    stage.scene.figures = {stage.person({2, 2})};
    // One pixel off, its edges fall inside the squares that are merged, so mixed colours are
    // checked too.
    stage.scene.figures[0].pixel.x += 1; // on his way
    const Picture whole = stage.picture();
    for (const int side : {2, 4}) {
        const std::vector<Layer> layers = stage.layers(1, side);
        ASSERT_EQ(layers.size(), 1u);
        EXPECT_EQ(layers[0].scale, side);
        const Picture& small = *layers[0].picture;
        ASSERT_EQ(small.size(), (Size{160 / side, 144 / side}));
        for (int y = 0; y < small.height; ++y) {
            for (int x = 0; x < small.width; ++x) {
                int green = 0;
                for (int pixel = 0; pixel < side * side; ++pixel) {
                    // The mean over the square that a small pixel stands for; the tolerance of 2
                    // leaves room for rounding.
                    green += whole.at(x * side + pixel % side, y * side + pixel / side).g;
                }
                ASSERT_NEAR(small.at(x, y).g, green / (side * side), 2) << x << " " << y;
            }
        }
    }
}

TEST(WorldRenderer, GivesTheScreenToABattle) {
    Stage stage;
    stage.scene.blocks[9] = {stage.scene.map, 1};
    BattleWipe wipe;
    // 20 by 18 cells, the whole handheld screen. A source of -1 leaves a cell its own tile.
    wipe.cells.assign(360, BattleWipe::NONE);
    wipe.cells[6] = BattleWipe::BLACK;
    wipe.cells[7] = BattleWipe::SQUARE;
    wipe.tile = Bytes(64, 2);
    wipe.sources.assign(360, -1);
    // Cell 0 lies in the block of shade 1, so cell 5 shows that shade. Cell 6 has a source as
    // well, but its black comes first.
    wipe.sources[5] = 0;
    wipe.sources[6] = 0;
    // The look keeps a pointer, so the changes to wipe below show in the next picture.
    stage.look.wipe = &wipe;
    Picture picture = stage.picture();
    EXPECT_EQ(shade(picture.at(5 * TILE, 0)), 1) << "the tile of another cell";
    EXPECT_EQ(shade(picture.at(6 * TILE, 0)), 3) << "black is not moved";
    EXPECT_EQ(shade(picture.at(7 * TILE, 0)), 2);
    EXPECT_EQ(shade(picture.at(8 * TILE, 0)), 0);

    stage.scene.view = {224, 144}; // four cells more on either side
    stage.scene.corner = {-32, 0};
    // Cell 20 is the first of the second row. The four added cells to its left take over its
    // black, while the row below stays as it was.
    wipe.cells[20] = BattleWipe::BLACK;
    picture = stage.picture();
    EXPECT_EQ(shade(picture.at(0, TILE)), 3) << "the edge of the screen goes on to the window's";
    EXPECT_NE(shade(picture.at(0, 2 * TILE)), 3);
    stage.scene.view = {160, 144};
    stage.scene.corner = {};

    // The ground has shade 0 and takes the first of these colours.
    wipe.palette = {BLACK, WHITE, BLACK, WHITE};
    EXPECT_EQ(stage.picture().at(8 * TILE, 0), pixel_of(BLACK)) << "flooded";
    stage.scene.figures = {stage.person({2, 2}), stage.person({4, 2})};
    stage.scene.figures[1].index = 5;
    wipe.figures = BattleWipe::BATTLERS;
    // Only the figure whose index is the opponent's stays; the other one goes.
    wipe.opponent = 5;
    picture = stage.picture();
    EXPECT_FALSE(is_person(picture.at(34, 34)));
    EXPECT_TRUE(is_person(picture.at(66, 34)));
}

TEST(WorldRenderer, SlidesTheHarbourAway) {
    Stage stage;
    // Tile row 10 lies in block row 10 / 4 = 2. One row and one column outside the view come
    // before it, so the index is 3 * 8 + 1 = 25, at x 0 to 31 and y 64 to 95.
    const int row = (10 / 4 + 1) * 8 + 1;
    stage.scene.blocks[static_cast<std::size_t>(row)] = {stage.scene.map, 1};
    stage.effects.start_gen1_ss_caledra();
    // After 123 frames the strip moves one pixel in eight frames, so 72 more make nine. The
    // block's right edge goes from 32 to 23, between the two pixels read below.
    for (int frame = 0; frame < 123 + 8 * 9; ++frame) {
        stage.effects.advance_frame();
    }
    const Picture picture = stage.picture();
    EXPECT_EQ(shade(picture.at(22, 82)), 1);
    EXPECT_EQ(shade(picture.at(23, 82)), 0) << "nine pixels further left";
}

} // namespace
} // namespace tavrel
