/*
 * Builds the scene of the ride once and then cuts each frame out of it. from_data fills a map of
 * cells with a repeated strip of scenery, puts the train over its left part and keeps the result
 * both as colours and as shades. picture moves every line by its own scroll, repeats the scenery
 * beside the train without end, and finally draws the player behind whatever the shades do not
 * leave clear.
 */
#include "game/render/page/films/magnet_train_page.h"

#include <algorithm>

#include "game/core/wrapped.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int WIDTH = 160, HEIGHT = 144;
constexpr Size CELLS{32, 18};
// It has to begin at column 0, as picture takes scene columns from 0 up to the train's width for
// the train. At least two columns of the 32 must stay free to its right, for there picture finds
// the scenery.
constexpr Rect TRAIN{0, Gen2Layout::MAGNET_TRAIN_FG_ROW, Gen2Layout::MAGNET_TRAIN_FG_COLUMNS,
                     Gen2Layout::MAGNET_TRAIN_FG_ROWS}; ///< cells
constexpr int SCENERY_COLUMNS = 2, TOWN = 1;

// The first three bands are 4, 10 and 4 rows high and together cover the map's 18 rows; the small
// last box lies within the middle one.
constexpr Gen2PicImage::AttributeBox COLOURS[] = {
    {{0, 0, 32, 4}, 2}, {{0, 4, 32, 10}, 0}, {{0, 14, 32, 4}, 2}, {{7, 8, 6, 1}, 4}};

} // namespace

std::unique_ptr<Gen2MagnetTrainPage> Gen2MagnetTrainPage::from_data(const GameData& data,
                                                                    const Look& look) {
    const auto sprite =
        data.sprites().overworld_sprite(Gen2WorldSprite::player_normal_sprite(look.female));
    if (!data.minigames().has_magnet_train() || !look.tileset || !sprite) {
        return nullptr;
    }
    const TileStrip tiles(data.tilesets().world_tileset_indices(look.tileset->number),
                          look.tileset->tile_count);
    if (tiles.tiles == 0) {
        return nullptr;
    }
    const Bytes scenery = data.minigames().magnet_train_tilemap("bg");
    const Bytes train = data.minigames().magnet_train_tilemap("fg");
    CellMap map(CellMap::CLEAR, CELLS);
    for (int row = 0; row < CELLS.height; ++row) {
        // Two bytes for each row: row 5 takes bytes 10 and 11 and repeats them 16 times across.
        // The map must therefore hold at least 36 bytes.
        const ByteView pattern = ByteView(scenery).subspan(
            static_cast<std::size_t>(row * SCENERY_COLUMNS), SCENERY_COLUMNS);
        for (int column = 0; column < CELLS.width; column += SCENERY_COLUMNS) {
            map.put({column, row}, pattern);
        }
    }
    // The train comes after the scenery because it replaces the cells there.
    for (int row = 0; row < TRAIN.height; ++row) {
        map.put({TRAIN.x, TRAIN.y + row},
                ByteView(train).subspan(static_cast<std::size_t>(row * TRAIN.width),
                                        static_cast<std::size_t>(TRAIN.width)));
    }

    std::unique_ptr<Gen2MagnetTrainPage> page(new Gen2MagnetTrainPage());
    page->shades_ = PixelBuffer(CELLS.width * TILE, CELLS.height * TILE);
    map.draw([&](int tile, Point at) { tiles.draw(tile, page->shades_, at); });
    std::vector<Palette> palettes;
    for (const int number : Gen2WorldPalette::palette_slots(TOWN, look.time_of_day)) {
        palettes.push_back(data.tilesets().world_palette(number));
    }
    // Scene and shades have the same size, so picture can read both with one index.
    page->scene_ = Gen2PicImage::from_attributes(
        page->shades_, Gen2PicImage::attribute_boxes(COLOURS, CELLS), palettes);
    page->sprite_ = *sprite;
    page->sprite_tiles_ = TileStrip(data.sprites().overworld_sprite_indices(sprite->number));
    page->sprite_colours_ = data.sprites().overworld_sprite_palette(
        Gen2WorldSprite::player_palette(look.female), look.time_of_day);
    return page;
}

Picture Gen2MagnetTrainPage::picture(const MagnetTrainView& ride) const {
    return picture(ride, {WIDTH, HEIGHT}, {});
}

// Goes through the larger picture line by line, counted from the handheld's own corner, so that y
// is negative above it and reaches 144 below it.
Picture Gen2MagnetTrainPage::picture(const MagnetTrainView& ride, Size size, Point at) const {
    constexpr int TRAIN_WIDTH = TRAIN.width * TILE, PATTERN = SCENERY_COLUMNS * TILE;
    // Lines are moved by bytes: more than half of the way round is a move to the other side.
    const auto left_of = [&](int line) {
        // A scroll of 200 is read as -56: the line then starts 56 pixels to the left of the train.
        return static_cast<std::int8_t>(ride.line_scrolls[static_cast<std::size_t>(line)]);
    };
    Picture picture(size.width, size.height);
    PixelBuffer shades(size.width, size.height);
    std::size_t to = 0;
    for (int y = -at.y; y < size.height - at.y; ++y) {
        const int line = y < 0         ? wrapped(y, PATTERN)
                         : y >= HEIGHT ? HEIGHT - PATTERN + wrapped(y, PATTERN)
                                       : y;
        const int left = left_of(line) - at.x;
        for (int x = left; x < left + size.width; ++x, ++to) {
            // Here x counts in the scene. Outside the train it is folded into the 16 pixels of
            // scenery right beside it: x = -3 reads the pixel 13 columns after the train's end.
            const bool train = x >= 0 && x < TRAIN_WIDTH;
            const std::size_t from = static_cast<std::size_t>(line) * scene_.width +
                                     (train ? x : TRAIN_WIDTH + wrapped(x, PATTERN));
            picture.pixels[to] = scene_.pixels[from];
            shades.pixels[to] = shades_.pixels[from];
        }
    }
    if (ride.player_frame >= 0) {
        // Only the windows are clear: elsewhere the train hides who sits in it.
        constexpr Point CORNER{16, 24};
        constexpr int ROUND = 256;
        // The player's point is the middle of a sprite of 16 x 16 pixels: (88, 80) puts its upper
        // left corner at (72, 56). The line found from it must be one of the 144, as it picks a
        // scroll without a check.
        const Point seat{ride.player.x - CORNER.x, ride.player.y - CORNER.y};
        const int left = left_of(seat.y);
        // Wraps the place in the scene, not the one on the screen, so that the player stays on the
        // train's side of the turn. With the seat at 10 and a scroll of 20 it remains at 10; with
        // a scroll of -56 the scene's -46 becomes 210, which is 266 on the screen, out of the
        // handheld's picture but perhaps within a larger one.
        const int x = wrapped(seat.x + left, ROUND) - left;
        const int first = sprite_.frame_tile_offset(FACING_DOWN, ride.player_frame);
        const bool mirrored = Gen2WorldSprite::frame_is_mirrored(FACING_DOWN, ride.player_frame);
        ObjectPainter painter(picture, shades);
        for (int part = 0; part < 4; ++part) {
            // Parts run left to right, then down. A mirrored frame also has to swap its columns,
            // which part ^ 1 does: 0 with 1 and 2 with 3.
            painter.draw(sprite_tiles_, first + (mirrored ? part ^ 1 : part),
                         {at.x + x + part % 2 * TILE, at.y + seat.y + part / 2 * TILE},
                         sprite_colours_, {.x = mirrored}, true);
        }
    }
    return picture;
}

} // namespace tavrel
