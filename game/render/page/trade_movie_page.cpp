/*
 * Paints one frame of the trade animation from a TradeMovieView. The constructor gathers the tile
 * sheets once; for each frame picture() turns the codes of the background and window maps into
 * shades, colours them, and then lays the sprites on top. The uncoloured shades are kept until the
 * end, for the sprites are drawn against them. The creature's icon is held from frame to frame and
 * fetched again when the species changes, which is why picture() is not const.
 */
#include "game/render/page/trade_movie_page.h"

#include <algorithm>
#include <array>
#include <bitset>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"
#include "game/render/world/palettes.h"

namespace tavrel {

namespace {

constexpr int WIDTH = 160, HEIGHT = 144;
constexpr int MAP_SIDE = TradeMovieView::MAP_SIDE;
constexpr int BOX = Gen2PicImage::FRONTPIC_TILES;
constexpr int CABLE_TILES = 49, RIGHT_ARROW = 237, LEFT_ARROW = 238;
constexpr int OBJECT_TILES = 98, EGG = 253;
constexpr int BYTE = 0xFF;

/// A tile of a figure, from the figure's place.
struct Part {
    int x, y, tile;
    bool flip_x = false, flip_y = false;
};
constexpr Part HALVES[] = {{-8, -8, 0}, {0, -8, 0, true}, {-8, 0, 1}, {0, 0, 1, true}};
constexpr Part SQUARE[] = {{-8, -8, 0}, {0, -8, 1}, {-8, 0, 2}, {0, 0, 3}};
constexpr Part QUARTERS[] = {
    {-8, -8, 0}, {0, -8, 0, true}, {-8, 0, 0, false, true}, {0, 0, 0, true, true}};
constexpr Part MIRRORED[] = {{-16, -16, 0},
                             {-8, -16, 1},
                             {-16, -8, 2},
                             {-8, -8, 3},
                             {0, -16, 1, true},
                             {8, -16, 0, true},
                             {0, -8, 3, true},
                             {8, -8, 2, true},
                             {-16, 0, 2, false, true},
                             {-8, 0, 3, false, true},
                             {-16, 8, 0, false, true},
                             {-8, 8, 1, false, true},
                             {0, 0, 3, true, true},
                             {8, 0, 2, true, true},
                             {0, 8, 1, true, true},
                             {8, 8, 0, true, true}};

// A sprite's `set` is an index into this table, so the order of the rows matters. `tile` is added
// to the sprite's own tile number.
constexpr struct {
    std::span<const Part> parts;
    int tile;
    bool behind = false; ///< the background covers it
    bool tube = false;   ///< in the colours of the cable
} FIGURES[] = {
    {HALVES, 0, true},
    {SQUARE, 2, true}, // the ball
    {MIRRORED, 6},
    {MIRRORED, 10},
    {MIRRORED, 14}, // a puff of smoke
    {QUARTERS, 18, false, true},
    {QUARTERS, 19, false, true}, // a bulge in the cable
    {SQUARE, 0},
    {SQUARE, 4},    // the creature's icon
    {MIRRORED, 16}, // a bubble
};

} // namespace

std::unique_ptr<Gen2TradeAnimationPage> Gen2TradeAnimationPage::from_data(const GameData& data,
                                                                          int frame_style) {
    auto font = data.cinema().has_trade_anim() ? Gen2Font::from_data(&data) : nullptr;
    return font ? std::unique_ptr<Gen2TradeAnimationPage>(
                      new Gen2TradeAnimationPage(data, std::move(font), frame_style))
                : nullptr;
}

Gen2TradeAnimationPage::Gen2TradeAnimationPage(const GameData& data,
                                               std::shared_ptr<const Gen2Font> font,
                                               int frame_style)
    : data_(data), font_(std::move(font)), frame_style_(frame_style) {
    const auto sheet = [&](const char* name) {
        return TileStrip(data.pictures().tile_indices(name));
    };
    // The cable takes codes 49 to 97, the arrows 237 and 238. draw_tile() looks here only after
    // the creature's codes and those of the frame, so these must not overlap with them.
    tiles_.add(CABLE_TILES, sheet("trade_anim_vesko_cable"), 0, 49)
        .add(RIGHT_ARROW, sheet("trade_anim_arrow_right"), 0, 1)
        .add(LEFT_ARROW, sheet("trade_anim_arrow_left"), 0, 1);
    ball_ = sheet("trade_anim_ball");
    poof_ = sheet("trade_anim_poof");
    cable_ = sheet("trade_anim_cable");
    bubble_ = sheet("trade_anim_bubble");
    tube_ = data.cinema().trade_anim_palette("tube");
}

void Gen2TradeAnimationPage::draw_tile(const TradeMovieView& movie, int code, PixelBuffer& into,
                                       Point at) const {
    // The lowest codes belong to the creature alone: without one, or past the end of its tile
    // list, the cell stays empty and does not fall through to the font.
    if (code < BOX * BOX) {
        if (movie.creature && static_cast<std::size_t>(code) < movie.creature_tiles.size()) {
            // The list turns a code into a tile of the picture, whose tiles run down the columns:
            // the quotient is the column, the remainder the row.
            const int tile = movie.creature_tiles[static_cast<std::size_t>(code)];
            into.blit(*movie.creature, {tile / BOX * TILE, tile % BOX * TILE, TILE, TILE}, at.x,
                      at.y);
        }
    } else if (CellMap::is_frame(code)) {
        font_->draw_frame_code(frame_style_, code, into, at);
    } else if (!tiles_.draw(code, into, at)) {
        font_->draw_code(code, into, at, Gen2Text::FONT_BATTLE_EXTRA);
    }
}

void Gen2TradeAnimationPage::draw_background(const TradeMovieView& movie,
                                             PixelBuffer& shades) const {
    // Each code is drawn once, however often it stands on the maps.
    PixelBuffer tiles((BYTE + 1) * TILE, TILE);
    std::bitset<BYTE + 1> drawn;
    const auto shade_at = [&](ByteView map, int x, int y) -> std::uint8_t {
        const auto cell = static_cast<std::size_t>(y / TILE * MAP_SIDE + x / TILE);
        if (cell >= map.size()) {
            return 0;
        }
        const int code = map[cell];
        if (!drawn[static_cast<std::size_t>(code)]) {
            drawn.set(static_cast<std::size_t>(code));
            draw_tile(movie, code, tiles, {code * TILE, 0});
        }
        return tiles.at(code * TILE + x % TILE, y % TILE);
    };
    // The window's x counts from 7 pixels left of the screen: 7 puts it at the very edge, 87 at
    // pixel 80.
    const Point window{movie.window_at.x - 7, movie.window_at.y};
    for (int y = 0; y < HEIGHT; ++y) {
        for (int x = 0; x < WIDTH; ++x) {
            // Without the bound on the right, x / TILE would run on into the next row of the map.
            const bool covered = x >= window.x && y >= window.y && x - window.x < MAP_SIDE * TILE;
            // The background wraps sideways after 256 pixels: a scroll of 200 at x 100 reads pixel
            // 300 & 255 = 44.
            shades.set(x, y,
                       covered ? shade_at(movie.window, x - window.x, y - window.y)
                               : shade_at(movie.background, (x + movie.scroll_x) & BYTE, y));
        }
    }
}

// Pairs each sheet with its first tile number. The offsets agree with those in FIGURES: a sprite
// whose tile is 98 finds the poof from 98 + 6 and the cable from 98 + 18, or, beside the icon, the
// bubble from 98 + 16.
std::vector<Gen2TradeAnimationPage::Loaded> Gen2TradeAnimationPage::loaded_objects(
    const TradeMovieView& movie) {
    if (movie.objects == TradeMovieView::Objects::BALL) {
        return {{OBJECT_TILES, ball_}, {OBJECT_TILES + 6, poof_}, {OBJECT_TILES + 18, cable_}};
    }
    // The species is noted before the lookup, so a missing icon is not searched for again on every
    // frame.
    if (movie.icon_species != icon_species_) {
        icon_species_ = movie.icon_species;
        icon_ = data_.sprites().species_icon_indices(icon_species_, icon_species_ == EGG);
    }
    return {{OBJECT_TILES, icon_ ? TileStrip(*icon_) : TileStrip()}, {OBJECT_TILES + 16, bubble_}};
}

void Gen2TradeAnimationPage::draw_objects(const TradeMovieView& movie,
                                          const PixelBuffer& background, Picture& picture) {
    const std::vector<Loaded> loaded = loaded_objects(movie);
    const Palette objects = Gen2WorldPalette::fade_palette(
        data_.sprites().party_menu_icon_palette(), movie.object_order);
    ObjectPainter painter(picture, background);
    // Parts, not sprites, use up this budget, even those that find no tile. Once it is spent the
    // remaining sprites are dropped, so the first in the list take precedence.
    int left = ObjectPainter::MOST_OBJECTS;
    for (const TradeMovieView::Sprite& sprite : movie.sprites) {
        if (sprite.set < 0 || sprite.set >= std::ssize(FIGURES)) {
            continue;
        }
        const auto& figure = FIGURES[sprite.set];
        for (const Part& part : figure.parts) {
            if (left-- <= 0) {
                return;
            }
            // Mirroring turns a part about the sprite's position: -8 becomes -8 + 8 = 0, and 0
            // becomes -8, so left and right change places.
            const int offset = sprite.flipped ? -TILE - part.x : part.x;
            // Sums wrap within a byte, and the screen's corner is at 8, 16: a sprite at x 80 with
            // a part at -8 lands on 64, and a sum of 0 on -8, just off the left edge.
            const Point at{((sprite.at.x + offset) & BYTE) - 8,
                           ((sprite.at.y + part.y) & BYTE) - 16};
            const int tile = (sprite.tile + figure.tile + part.tile) & BYTE;
            const auto sheet = std::ranges::find_if(loaded, [tile](const Loaded& sheet) {
                return sheet.sheet.holds(tile - sheet.first);
            });
            if (sheet != loaded.end()) {
                painter.draw(sheet->sheet, tile - sheet->first, at, figure.tube ? tube_ : objects,
                             {part.flip_x != sprite.flipped, part.flip_y}, figure.behind);
            }
        }
    }
}

Picture Gen2TradeAnimationPage::picture(const TradeMovieView& movie) {
    PixelBuffer shades(WIDTH, HEIGHT);
    draw_background(movie, shades);
    // A palette of fewer than four colours, such as an empty one, gives way to the menu's ink; the
    // background's order is applied to either.
    const Palette& colours = movie.in_tube ? tube_ : movie.creature_palette;
    Picture picture = Gen2PicImage::from_indices(
        shades, Gen2WorldPalette::fade_palette(colours.size() < 4 ? Gen2MenuPage::ink() : colours,
                                               movie.background_order));
    draw_objects(movie, shades, picture);
    return picture;
}

} // namespace tavrel
