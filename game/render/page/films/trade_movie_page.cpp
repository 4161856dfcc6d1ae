/*
 * Paints a frame of the trade movie from a view that mirrors the handheld's video memory: two maps
 * of tile codes, scroll and window positions, and flying figures. The maps are first resolved to
 * bare shades, then coloured, and the figures go on last; the shades are kept until then because
 * objects that lie behind the background are tested against them. Map codes and object tiles are
 * numbered separately: the former lead to the creature's box, frames, cable sheets or font, the
 * latter to the sheets the view names as loaded. Painting also updates the icon kept between
 * calls.
 */
#include "game/render/page/films/trade_movie_page.h"

#include <algorithm>
#include <array>
#include <bitset>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int WIDTH = 160, HEIGHT = 144;
constexpr int MAP_SIDE = TradeMovieView::MAP_SIDE;
constexpr int BOX = Gen2PicImage::FRONTPIC_TILES;
constexpr int CABLE_TILES = Gen2Layout::TRADE_ANIM_SHEET_FIRST_TILE,
              RIGHT_ARROW = Gen2Layout::TRADE_ANIM_RIGHT_ARROW_CODE,
              LEFT_ARROW = Gen2Layout::TRADE_ANIM_LEFT_ARROW_CODE;
constexpr int EGG = Gen2Layout::EGG_SPECIES;
constexpr int BYTE = 0xFF;

constexpr int IN_TUBE = 1; ///< the look of what has the cable's colours

// The position in this list is the number by which a placed figure names its shape, so the order
// must stay. The tile numbers fit what loaded_objects() provides: the first seven figures count in
// the ball, poof and cable sheets (from 0, 6 and 18), the last three in the icon and the bubble
// (from 0 and 16).
std::vector<Figure> make_figures() {
    constexpr ObjectLook BEHIND{.behind = true}, TUBE{.palette = IN_TUBE};
    constexpr TileFlips MIRRORED{.x = true};
    constexpr int QUARTER[] = {0, 1, 2, 3};
    const auto square = [](int tile, ObjectLook look = {}) {
        return Figure(tile).add({-8, -8}, Size{2, 2}, 0, 2, look);
    };
    const auto round = [&](int tile) { return Figure(tile).add_mirrored({2, 2}, QUARTER); };
    const auto bulge = [&](int tile) {
        return Figure(tile).add_mirrored({1, 1}, std::span(QUARTER).first(1), TUBE);
    };
    // Two tiles are enough for 16 x 16 pixels: the right half repeats the left one mirrored.
    return {Figure(0)
                .add({{-8, -8}, 0, {}, BEHIND})
                .add({{0, -8}, 0, MIRRORED, BEHIND})
                .add({{-8, 0}, 1, {}, BEHIND})
                .add({{0, 0}, 1, MIRRORED, BEHIND}),
            square(2, BEHIND), // the ball
            round(6),
            round(10),
            round(14), // a puff of smoke
            bulge(18),
            bulge(19), // in the cable
            square(0),
            square(4),  // the creature's icon
            round(16)}; // a bubble
}

} // namespace

std::span<const Figure> Gen2TradeAnimationPage::figures() {
    // Built on the first call and kept until the program ends, so the returned span stays valid.
    static const std::vector<Figure> FIGURES = make_figures();
    return FIGURES;
}

std::unique_ptr<Gen2TradeAnimationPage> Gen2TradeAnimationPage::from_data(const GameData& data,
                                                                          int frame_style) {
    auto font = data.cinema().has_trade_anim() ? Gen2Font::from_data(&data) : nullptr;
    // The constructor is private, which puts it out of reach of `std::make_unique`.
    return font ? std::unique_ptr<Gen2TradeAnimationPage>(
                      new Gen2TradeAnimationPage(data, std::move(font), frame_style))
                : nullptr;
}

// Holds `data` by reference for the icons and palettes fetched while drawing, so the data must
// outlive the page.
Gen2TradeAnimationPage::Gen2TradeAnimationPage(const GameData& data,
                                               std::shared_ptr<const Gen2Font> font,
                                               int frame_style)
    : data_(data), font_(std::move(font)), frame_style_(frame_style) {
    const auto sheet = [&](const char* name) {
        return TileStrip(data.pictures().tile_indices(name));
    };
    tiles_.add(CABLE_TILES, sheet("trade_anim_vesko_cable"), 0, Gen2Layout::TRADE_ANIM_SHEET_TILES)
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
    // The codes of the creature's box come first. `creature_tiles` turns a code into a tile of the
    // picture, counted down the columns: tile 9 is column 9 / 7 = 1 and row 9 % 7 = 2, so its
    // pixels start at (8, 16). Without a creature, or past the end of the list, the code draws
    // nothing and does not fall through to the sheets.
    if (code < BOX * BOX) {
        if (movie.creature && static_cast<std::size_t>(code) < movie.creature_tiles.size()) {
            const int tile = movie.creature_tiles[static_cast<std::size_t>(code)];
            into.blit(*movie.creature, {tile / BOX * TILE, tile % BOX * TILE, TILE, TILE}, at.x,
                      at.y);
        }
    } else if (CellMap::is_frame(code)) {
        font_->draw_frame_code(frame_style_, code, into, at);
    } else if (!tiles_.draw(code, into, at)) {
        // The font is the last resort, for codes that `tiles_` does not hold.
        font_->draw_code(code, into, at, Gen2Text::FONT_BATTLE_EXTRA);
    }
}

void Gen2TradeAnimationPage::draw_background(const TradeMovieView& movie,
                                             PixelBuffer& shades) const {
    // Each code is drawn once, however often it stands on the maps.
    PixelBuffer tiles((BYTE + 1) * TILE, TILE);
    // These marks last for one call, since the creature and its tiles may differ in the next view.
    std::bitset<BYTE + 1> drawn;
    const auto shade_at = [&](ByteView map, int x, int y) -> std::uint8_t {
        const auto cell = static_cast<std::size_t>(y / TILE * MAP_SIDE + x / TILE);
        // A map that is too short, or empty, gives shade 0 instead of a read past its end.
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
    // The register counts from 7, so the default (7, 144) becomes (0, 144), just below the last
    // line, and the window covers nothing.
    const Point window{movie.window_at.x - 7, movie.window_at.y};
    for (int y = 0; y < HEIGHT; ++y) {
        for (int x = 0; x < WIDTH; ++x) {
            const bool covered = x >= window.x && y >= window.y && x - window.x < MAP_SIDE * TILE;
            // The background is 256 pixels wide and wraps round: x = 100 with a scroll of 200
            // gives 300 & 255 = 44, which is column 5. The window counts from its own corner and
            // ignores the scroll.
            shades.set(x, y,
                       covered ? shade_at(movie.window, x - window.x, y - window.y)
                               : shade_at(movie.background, (x + movie.scroll_x) & BYTE, y));
        }
    }
}

std::vector<Gen2TradeAnimationPage::Loaded> Gen2TradeAnimationPage::loaded_objects(
    const TradeMovieView& movie) {
    if (movie.objects == TradeMovieView::Objects::BALL) {
        return {{0, ball_}, {6, poof_}, {18, cable_}};
    }
    // The icon is fetched again only when the species changes; the initial -1 makes species 0
    // count as a change too.
    if (movie.icon_species != icon_species_) {
        icon_species_ = movie.icon_species;
        icon_ = data_.sprites().species_icon_indices(icon_species_, icon_species_ == EGG);
    }
    return {{0, icon_ ? TileStrip(*icon_) : TileStrip()}, {16, bubble_}};
}

void Gen2TradeAnimationPage::draw_objects(const TradeMovieView& movie,
                                          const PixelBuffer& background, Picture& picture) {
    const std::vector<Loaded> loaded = loaded_objects(movie);
    // `object_order` applies to this palette alone. Objects with the IN_TUBE look take `tube_` as
    // it is, so a fade does not reach them.
    const Palette objects = Gen2WorldPalette::fade_palette(
        data_.sprites().party_menu_icon_palette(), movie.object_order);
    ObjectPainter painter(picture, background);
    for (const ScreenObject& object : objects_of(movie.figures, figures())) {
        // The first sheet that holds the number wins. Tile 19 reaches the cable sheet as 19 - 18 =
        // 1, provided the sheets before it end earlier. An object that no sheet holds is skipped.
        const auto sheet = std::ranges::find_if(loaded, [&object](const Loaded& sheet) {
            return sheet.sheet.holds(object.tile - sheet.first);
        });
        if (sheet != loaded.end()) {
            painter.draw(sheet->sheet, object.tile - sheet->first, object.at,
                         object.look.palette == IN_TUBE ? tube_ : objects, object.flips,
                         object.look.behind);
        }
    }
}

Picture Gen2TradeAnimationPage::picture(const TradeMovieView& movie) {
    PixelBuffer shades(WIDTH, HEIGHT);
    draw_background(movie, shades);
    const Palette& colours = movie.in_tube ? tube_ : movie.creature_palette;
    // Fewer than four colours cannot serve four shades, so a view without a creature palette falls
    // back to the menu's ink.
    Picture picture = Gen2PicImage::from_indices(
        shades, Gen2WorldPalette::fade_palette(colours.size() < 4 ? Gen2MenuPage::ink() : colours,
                                               movie.background_order));
    draw_objects(movie, shades, picture);
    return picture;
}

} // namespace tavrel
