/*
 * Draws the four-row strip at the lower edge of the screen, the small icons that go with its
 * notices, and a framed box for a picture over the map. Strip and box are filled as panels of
 * shade indices, to be coloured later, while an icon comes out already coloured. An icon is first
 * read from a record into a NoticeIcon and later turned into a picture through a table of
 * functions chosen by the generation of the game data. Without the strip's own sheet a notice
 * falls back to the font's frame, whereas a place gets no strip.
 */
#include "game/render/page/services/sign_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/pages.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/render/menu/party_page.h"
#include "game/render/page/gen1_trainer_card_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/told_pixels.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int COLUMNS = CellMap::COLUMNS, TOP = CellMap::ROWS - Gen2SignPage::ROWS;

// Tiles of the strip's own sheet. Its upper and lower edges take two tiles in turn.
constexpr int SIGN_TILES = Gen2Layout::MAP_ENTRY_SIGN_TILES, TOP_EDGE = 2, BOTTOM_EDGE = 8,
              INSIDE = 13;
// Corners are picked by side, left then right, but the edges below by row, upper then lower.
constexpr int TOP_CORNERS[] = {1, 4}, BOTTOM_CORNERS[] = {7, 10};
constexpr int LEFT_EDGE[] = {5, 6}, RIGHT_EDGE[] = {11, 12};

constexpr int ICON_SIDE = 16, ICON_TILES = 4, SHADES = 4;
constexpr int BADGES = Gen1Layout::BADGE_COUNT; ///< of each region

/// Four tiles that follow each other, as two rows.
PixelBuffer quarters(const TileStrip& sheet, int first) {
    // The tiles run left to right and then down: first and first + 1 on top, first + 2 and first +
    // 3 beneath.
    PixelBuffer icon(ICON_SIDE, ICON_SIDE);
    for (int i = 0; i < ICON_TILES; ++i) {
        sheet.draw(first + i, icon, pixels_of_cell({i % 2, i / 2}));
    }
    return icon;
}

// What stands for a badge or a creature.

std::optional<Picture> of_sprite(const std::optional<Gen2WorldSprite>& looks, ByteView tiles,
                                 const Palette& colors) {
    // Either can be absent, and there is no icon without both. Of the looks no more than their
    // presence counts here, as the colours come in ready made.
    if (!looks || tiles.empty()) {
        return std::nullopt;
    }
    return Gen2PicImage::from_indices(quarters(TileStrip(tiles), 0), colors, true);
}

Palette clothes(const GameData& data, const std::optional<Gen2WorldSprite>& looks, int time_of_day,
                const Palette& /*map_colors*/) {
    // The empty palette is never used for drawing, because of_sprite gives up on the same missing
    // looks first.
    return looks ? data.sprites().overworld_sprite_palette(looks->default_palette, time_of_day)
                 : Palette();
}

std::optional<Picture> badge(const GameData& data, int badge) {
    const TileStrip badges(data.pictures().tile_indices("card_badges"));
    // Numbers from 8 on belong to the other region and have no picture here. Badge n takes four
    // tiles from 4 * n, so badge 3 is made of tiles 12 to 15.
    if (badge < 0 || badge >= BADGES || badges.tiles == 0) {
        return std::nullopt;
    }
    return Gen2PicImage::from_indices(quarters(badges, badge * ICON_TILES),
                                      data.palettes().card_badge_palette(), true);
}

std::optional<Picture> species(const GameData& data, int species, int time_of_day) {
    // Kept in a local so that the view handed to of_sprite stays valid while the icon is drawn.
    const SharedBytes tiles = data.sprites().species_icon_indices(species);
    const auto looks = data.sprites().overworld_icon(data.sprites().mon_menu_icon(species));
    return of_sprite(looks, tiles ? ByteView(*tiles) : ByteView(),
                     clothes(data, looks, time_of_day, {}));
}

/// As the trainer card shows it, each quarter in colours of its own.
std::optional<Picture> gen1_badge(const GameData& data, int number) {
    // Number 10 becomes badge 2, and a number below 8 turns negative and is refused by the range
    // check.
    const int badge = number - BADGES; // those of the second generation's region come first
    const TileStrip faces(data.pictures().tile_indices("badge_faces"));
    if (badge < 0 || badge >= BADGES || faces.tiles == 0) {
        return std::nullopt;
    }
    // One palette for the whole icon won't do here, so each tile is coloured on its own and goes
    // straight into the picture. Pixels of the transparent index are skipped and stay as the new
    // picture has them.
    Picture icon(ICON_SIDE, ICON_SIDE);
    for (int quarter = 0; quarter < ICON_TILES; ++quarter) {
        const int tile = badge * Gen1Layout::BADGE_FACE_STRIDE + Gen1Layout::BADGE_FACE_BADGE_AT;
        const Palette& colors =
            data.tilesets().world_palette(Gen1TrainerCardPage::badge_palette(badge, quarter));
        Gen2PicImage::blit_tile(
            icon, faces, tile + quarter, pixels_of_cell({quarter % 2, quarter / 2}),
            Gen2PicImage::lookup(colors), {.skip = Gen2PicImage::TRANSPARENT_INDEX});
    }
    return icon;
}

// What the generations do differently for an icon. All functions of a slot share one signature, so
// each takes arguments that it may ignore: the second generation's clothes leave out the map's
// colours, the first's use nothing else.
struct Icons {
    std::optional<Picture> (*badge)(const GameData& data, int number);
    std::optional<Picture> (*species)(const GameData& data, int number, int time_of_day);
    Palette (*clothes)(const GameData& data, const std::optional<Gen2WorldSprite>& looks,
                       int time_of_day, const Palette& map_colors);
};

constexpr Icons FIRST_GENERATION = {
    .badge = gen1_badge,
    .species = [](const GameData& data, int number,
                  int /*time_of_day*/) { return Gen2PartyPage::icon(data, number, false); },
    .clothes =
        [](const GameData& /*data*/, const std::optional<Gen2WorldSprite>& /*looks*/,
           int /*time_of_day*/,
           const Palette& map_colors) { return Gen2WorldPalette::gen1_object_colors(map_colors); },
};

constexpr Icons SECOND_GENERATION = {.badge = badge, .species = species, .clothes = clothes};

} // namespace

std::unique_ptr<Gen2SignPage> Gen2SignPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    // The sheet may be empty without making the page null; strip and place deal with that
    // themselves.
    const TileStrip sheet(data.pictures().tile_indices("map_entry_sign"), SIGN_TILES);
    return font ? std::unique_ptr<Gen2SignPage>(
                      new Gen2SignPage(std::move(font), frame_style, sheet))
                : nullptr;
}

PagePanel Gen2SignPage::strip() const {
    PagePanel sign{{0, TOP}, PixelBuffer(COLUMNS * TILE, ROWS * TILE)};
    // A text box frame of the same size stands in, so that a notice can be shown without the
    // sheet.
    if (sheet_.tiles == 0) {
        font_->draw_box(frame_style_, sign.shades, {}, {COLUMNS, ROWS});
        return sign;
    }
    constexpr int LAST = COLUMNS - 1;
    CellMap map(INSIDE, {COLUMNS, ROWS});
    for (int x = 1; x < LAST; ++x) {
        // The tile changes after every two cells: columns 1 and 2 take TOP_EDGE + 1, columns 3 and
        // 4 take TOP_EDGE, and so on, with the lower edge in step.
        const int turn = (x - 1) / 2 % 2 == 0 ? 1 : 0;
        map.set({x, 0}, TOP_EDGE + turn);
        map.set({x, ROWS - 1}, BOTTOM_EDGE + turn);
    }
    for (const int side : {0, 1}) {
        const int x = side * LAST;
        map.set({x, 0}, TOP_CORNERS[side]);
        map.set({x, 1}, side == 0 ? LEFT_EDGE[0] : RIGHT_EDGE[0]);
        map.set({x, 2}, side == 0 ? LEFT_EDGE[1] : RIGHT_EDGE[1]);
        map.set({x, 3}, BOTTOM_CORNERS[side]);
    }
    map.draw([&](int tile, Point at) { sheet_.draw(tile, sign.shades, at); });
    return sign;
}

std::optional<PagePanel> Gen2SignPage::place(std::string_view name) const {
    constexpr int ROW = 2;
    // This test has to come before strip, which would otherwise put the name into a plain frame.
    if (sheet_.tiles == 0) {
        return std::nullopt;
    }
    PagePanel sign = strip();
    const int cells = font_->cells_of(name);
    // Centred, with the odd cell left over on the right: a name of 9 cells in 20 columns begins in
    // column 5. A name wider than the strip begins in column 0 instead of at a negative one.
    font_->draw_text(name, sign.shades, pixels_of_cell({std::max(COLUMNS - cells, 0) / 2, ROW}));
    return sign;
}

PagePanel Gen2SignPage::notice(std::string_view title, std::string_view line) const {
    // The icon takes columns 1 and 2, which leaves column 3 as a gap. Text from column 4 with at
    // most 15 cells ends in column 18, just before the right edge, so these numbers, ICON and
    // NOTICE_CELLS change together.
    constexpr Point TITLE{4, 1}, LINE{4, 2};
    PagePanel sign = strip();
    const auto write = [&](std::string_view text, Point cell) {
        font_->draw_text(text, sign.shades, pixels_of_cell(cell), Gen2Text::FONT_MAIN,
                         NOTICE_CELLS);
    };
    write(title, TITLE);
    write(line, LINE);
    return sign;
}

std::optional<NoticeIcon> NoticeIcon::from_record(const Record& told) {
    // The order is the precedence: a record with both "badge" and "tile" becomes a badge. The
    // number isn't checked here; picture returns nothing if it has no use for it.
    constexpr std::pair<std::string_view, Kind> NUMBERED[] = {
        {"badge", Kind::BADGE}, {"species", Kind::SPECIES}, {"sprite", Kind::SPRITE}};
    for (const auto& [key, kind] : NUMBERED) {
        if (has(told, key)) {
            return NoticeIcon{kind, small_int_of(told, key), {}};
        }
    }
    const List tile = told_pixels(told, "tile");
    // A tile must have exactly 256 values, all of them numbers, or the whole icon is dropped.
    if (tile.size() != ICON_SIDE * ICON_SIDE ||
        !std::ranges::all_of(tile, [](const Value& shade) { return shade.is_number(); })) {
        return std::nullopt;
    }
    NoticeIcon icon{Kind::SHADES, 0, {}};
    for (const Value& shade : tile) {
        // Values outside the four shades go to the nearest one, so 7 becomes 3 and -2 becomes 0.
        // Each can then index a palette of four colours.
        icon.shades.push_back(
            static_cast<std::uint8_t>(std::clamp<std::int64_t>(as_int(shade), 0, SHADES - 1)));
    }
    return icon;
}

std::optional<Picture> NoticeIcon::picture(const GameData& data, int time_of_day,
                                           const Palette& text_colors) const {
    const Icons& icons =
        data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
    switch (kind) {
        case Kind::BADGE:
            return icons.badge(data, number);
        case Kind::SPECIES:
            return icons.species(data, number, time_of_day);
        case Kind::SPRITE: {
            const auto looks = data.sprites().overworld_sprite(number);
            // The text colours serve as the map's colours, from which the first generation derives
            // those of its sprites.
            return of_sprite(looks, data.sprites().overworld_sprite_indices(number),
                             icons.clothes(data, looks, time_of_day, text_colors));
        }
        case Kind::SHADES: {
            PixelBuffer icon(ICON_SIDE, ICON_SIDE);
            // The fields are public, so shades may come from elsewhere than from_record. Their
            // number must match before they replace the buffer's pixels, whose width and height
            // stay as they are.
            if (text_colors.size() < SHADES || shades.size() != icon.pixels.size()) {
                return std::nullopt;
            }
            icon.pixels = shades;
            return Gen2PicImage::from_indices(icon, text_colors);
        }
    }
    return std::nullopt;
}

std::optional<PagePanel> picture_box(const GameData& data, const PictureRef& picture,
                                     int frame_style) {
    constexpr Rect BOX{6, 4, 9, 10};
    const auto font = Gen2Font::from_data(&data);
    if (!font || !picture) {
        return std::nullopt;
    }
    // The panel carries its place on the screen, so everything inside is drawn from the panel's
    // own corner.
    PagePanel panel{{BOX.x, BOX.y}, PixelBuffer(BOX.width * TILE, BOX.height * TILE)};
    font->draw_box(frame_style, panel.shades, {}, {BOX.width, BOX.height});
    // In both generations.
    const PixelBuffer shades = data.pictures().picture_pixels(picture);
    // The origin depends on the size of the picture. The extra TILE in both directions below steps
    // over the frame.
    const Point at = Gen2PicImage::frontpic_origin(shades, Gen2PicImage::Stance::SECOND_COLUMN);
    panel.shades.blit(shades, TILE + at.x, TILE + at.y);
    return panel;
}

} // namespace tavrel
