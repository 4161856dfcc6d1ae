#include "game/render/page/creatures/stats_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/render/battle/bars.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/cells/number_text.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Tiles = Gen2BattleTiles;

constexpr Gen2Text::Font FONT = Gen2Text::FONT_BATTLE_EXTRA;
constexpr int LEVEL = 110, LEFT_ARROW = 113, ID = 115, NUMERO = 116, RIGHT_ARROW = 237, DOT = 242,
              SLASH = 243;
constexpr int POINTS_LABEL = 62, RULE = 98, GEN1_POINTS_LABEL = 114;

constexpr Size SCREEN{CellMap::COLUMNS, CellMap::ROWS};
constexpr int BOX_TILES = Gen2PicImage::FRONTPIC_TILES;
constexpr int BODY = 8; ///< the first row below the creature
constexpr Rect GEN1_BOX{1, 0, BOX_TILES, BOX_TILES};
constexpr Point BAR{0, 9}, GEN1_BAR{11, 3}, EXP_BAR{11, 16};
constexpr int BAR_LABEL_CELLS = 2;

/// Squares that stand for the pages, the last at column 17.
constexpr Point indicator(int page, int pages) {
    return {17 - 2 * (pages - page), 5};
}

std::string of(int part, int whole) {
    return padded_number(part, 3) + "/" + padded_number(whole, 3);
}

} // namespace

int Gen2StatsScreenPage::own_pages(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? GEN1_OWN_PAGES : OWN_PAGES;
}

std::unique_ptr<Gen2StatsScreenPage> Gen2StatsScreenPage::from_data(const GameData& data) {
    auto hud = Gen2BattleHud::from_data(data);
    auto tiles = Gen2BattleTiles::stats_page(data);
    return hud && tiles ? std::unique_ptr<Gen2StatsScreenPage>(
                              new Gen2StatsScreenPage(data, std::move(hud), *std::move(tiles)))
                        : nullptr;
}

Gen2StatsScreenPage::Gen2StatsScreenPage(const GameData& data,
                                         std::shared_ptr<const Gen2BattleHud> hud,
                                         Gen2BattleTiles tiles)
    : data_(data),
      hud_(std::move(hud)),
      tiles_(std::move(tiles)),
      gen1_(data.generation() == RomRegistry::GEN1),
      item_cell_{data.is_quenloe_profile() ? 8 : 6, 8} {}

void Gen2StatsScreenPage::text(PixelBuffer& into, Point cell, std::string_view text) const {
    hud_->font().draw_text(text, into, pixels_of_cell(cell), FONT);
}

void Gen2StatsScreenPage::code(PixelBuffer& into, Point cell, int code) const {
    hud_->font().draw_code(code, into, pixels_of_cell(cell), FONT);
}

void Gen2StatsScreenPage::tile(PixelBuffer& into, Point cell, int tile) const {
    tiles_.draw(tile, into, pixels_of_cell(cell));
}

void Gen2StatsScreenPage::draw_level(PixelBuffer& into, Point cell, int level) const {
    if (Gen2Font::level_glyph_shown(level)) {
        code(into, cell, LEVEL);
        ++cell.x;
    }
    text(into, cell, std::to_string(level));
}

void Gen2StatsScreenPage::draw_move_list(PixelBuffer& into,
                                         std::span<const StatsPageMon::Move> moves, Point names,
                                         Point points) const {
    for (int slot = 0; slot < MOVE_SLOTS; ++slot, names.y += 2, points.y += 2) {
        if (slot >= std::ssize(moves)) {
            text(into, names, "-");
            text(into, points, "--");
            continue;
        }
        const StatsPageMon::Move& move = moves[static_cast<std::size_t>(slot)];
        text(into, names, move.name);
        for (const int x : {0, 1}) {
            tile(into, {points.x + x, points.y}, POINTS_LABEL);
        }
        text(into, {points.x + 3, points.y}, padded_number(move.pp, 2));
        code(into, {points.x + 5, points.y}, SLASH);
        text(into, {points.x + 6, points.y}, padded_number(move.max_pp, 2));
    }
}

void Gen2StatsScreenPage::draw_stats(PixelBuffer& into, Point cell, const StatValues& stats,
                                     int spacing) const {
    constexpr std::pair<const char*, Stat> ROWS[] = {{"ATTACK", Stat::ATTACK},
                                                     {"DEFENSE", Stat::DEFENSE},
                                                     {"SPCL.ATK", Stat::SP_ATTACK},
                                                     {"SPCL.DEF", Stat::SP_DEFENSE},
                                                     {"SPEED", Stat::SPEED}};
    for (const auto& [name, stat] : ROWS) {
        text(into, cell, name);
        text(into, {cell.x + spacing, cell.y + 1}, padded_number(stats[stat], 3));
        cell.y += 2;
    }
}

std::string_view Gen2StatsScreenPage::egg_message(int steps) {
    return steps < 6    ? "It's making sounds\ninside. It's going\nto hatch soon!"
           : steps < 11 ? "It moves around\ninside sometimes.\nIt must be close\nto hatching."
           : steps < 41 ? "Wonder what's\ninside? It needs\nmore time, though."
                        : "This EGG needs a\nlot more time to\nhatch.";
}

PixelBuffer Gen2StatsScreenPage::draw(const View& view) const {
    PixelBuffer page(SCREEN.width * TILE, SCREEN.height * TILE);
    draw_creature(page, view);
    if (gen1_) {
        draw_gen1(page, view);
        return page;
    }
    if (view.mon.egg) {
        draw_egg(page, view.mon);
        return page;
    }
    draw_header(page, view);
    if (view.page > OWN_PAGES) {
        draw_placements(page, view.placements);
    } else if (view.page == 3) {
        draw_origin(page, view.mon);
    } else if (view.page == 2) {
        draw_belongings(page, view.mon);
    } else {
        draw_condition(page, view.mon);
    }
    return page;
}

/// On the floor of its box. A moving one fills the box, already turned round.
void Gen2StatsScreenPage::draw_creature(PixelBuffer& page, const View& view) const {
    const StatsPageMon& mon = view.mon;
    if (mon.species <= 0) {
        return;
    }
    const Point box = gen1_ ? pixels_of_cell({GEN1_BOX.x, GEN1_BOX.y}) : Point{};
    if (view.animation && !view.animation->pixels.empty()) {
        page.blit(*view.animation, box.x, box.y);
        return;
    }
    const PictureData& pictures = data_.pictures();
    const bool letter = !mon.egg && mon.species == Gen2Layout::GLYVANE_SPECIES;
    const PictureRef found = mon.egg ? pictures.egg_pic()
                             : letter && mon.glyvane_form > 0
                                 ? pictures.glyvane_pic(mon.glyvane_form - 1)
                                 : pictures.species_pic(mon.species);
    if (!found) {
        return;
    }
    const PixelBuffer shades = pictures.picture_pixels(found);
    const Point at = Gen2PicImage::frontpic_origin(data_, shades, !letter);
    page.blit(letter ? shades : Gen2PicImage::x_flipped_indices(shades), box.x + at.x,
              box.y + at.y);
}

void Gen2StatsScreenPage::draw_header(PixelBuffer& page, const View& view) const {
    const StatsPageMon& mon = view.mon;
    code(page, {8, 0}, NUMERO);
    code(page, {9, 0}, DOT);
    text(page, {10, 0}, padded_number(mon.dex_number, 3, '0'));
    draw_level(page, {14, 0}, mon.level);
    text(page, {18, 0}, mon.gender);
    if (mon.shiny) {
        tile(page, {19, 0}, Tiles::SHINY);
    }
    text(page, {8, 2}, mon.nickname);
    code(page, {9, 4}, SLASH);
    text(page, {10, 4}, mon.species_name);
    tiles_.draw_run(RULE, SCREEN.width, page, pixels_of_cell({0, BODY - 1}));

    code(page, {indicator(1, view.pages).x - 1, 6}, LEFT_ARROW);
    code(page, {19, 6}, RIGHT_ARROW);
    for (int number = 1; number <= view.pages; ++number) {
        const Point at = indicator(number, view.pages);
        const int square =
            number == view.page ? Tiles::PAGE_SQUARE_LARGE : Tiles::PAGE_SQUARE_SMALL;
        for (const int part : {0, 1, 2, 3}) {
            tile(page, {at.x + part % 2, at.y + part / 2}, square + part);
        }
    }
}

void Gen2StatsScreenPage::draw_condition(PixelBuffer& page, const StatsPageMon& mon) const {
    constexpr int DAYS = 0x0F;
    hud_->draw_bar_frame(page, BAR, Tiles::EXP_BAR_RIGHT_CAP);
    hud_->draw_hp_bar(page, BAR, mon.hp, mon.max_hp);
    tile(page, {8, 9}, Tiles::EXP_BAR_RIGHT_CAP);
    text(page, {1, 10}, of(mon.hp, mon.max_hp));
    text(page, {0, 12}, "STATUS/");
    if (mon.vellrus & DAYS) {
        text(page, {1, 13}, "#RUS");
    } else {
        if (mon.vellrus) { // it has got over it
            code(page, {8, 8}, DOT);
        }
        text(page, {6, 13}, mon.status);
    }
    text(page, {0, 14}, "TYPE/");
    for (std::size_t i = 0; i < std::min<std::size_t>(mon.types.size(), 2); ++i) {
        text(page, {1, 15 + static_cast<int>(i)}, mon.types[i]);
    }
    tiles_.draw_run_down(Tiles::STATS_DIVIDER, SCREEN.height - BODY, page,
                         pixels_of_cell({9, BODY}));

    text(page, {10, 9}, "EXP POINTS");
    text(page, {13, 10}, padded_number(mon.exp, 7));
    text(page, {10, 12}, "LEVEL UP");
    text(page, {13, 13}, padded_number(mon.exp_to_next, 7));
    text(page, {14, 14}, "TO");
    draw_level(page, {17, 14}, mon.next_level);
    hud_->draw_exp_bar(page, mon.exp_pixels, EXP_BAR);
    tile(page, {10, 16}, Tiles::EXP_BAR_LEFT_CAP);
    tile(page, {19, 16}, Tiles::EXP_BAR_RIGHT_CAP);
}

void Gen2StatsScreenPage::draw_belongings(PixelBuffer& page, const StatsPageMon& mon) const {
    text(page, {0, 8}, "ITEM");
    text(page, item_cell_, mon.item_name);
    text(page, {0, 10}, "MOVE");
    draw_move_list(page, mon.moves, {8, 10}, {12, 11});
}

void Gen2StatsScreenPage::draw_origin(PixelBuffer& page, const StatsPageMon& mon) const {
    constexpr int CAUGHT_BY_GIRL = 0x80, UNKNOWN = 0x7F;
    code(page, {0, 9}, ID);
    code(page, {1, 9}, NUMERO);
    code(page, {2, 9}, DOT);
    text(page, {2, 10}, padded_number(mon.ot_id, 5, '0'));
    text(page, {0, 12}, "OT/");
    // A long name begins further left, and one that fills the line has the sign above it.
    constexpr int SIGN = 9;
    const int letters = hud_->font().cells_of(mon.ot_name);
    text(page, {std::clamp(SIGN - letters, 0, 2), 13}, mon.ot_name);
    if (mon.caught_data != 0 && mon.caught_data != UNKNOWN) {
        text(page, {SIGN, letters > SIGN ? 12 : 13}, mon.caught_data & CAUGHT_BY_GIRL ? "♀" : "♂");
    }
    tiles_.draw_run_down(Tiles::STATS_DIVIDER, SCREEN.height - BODY, page,
                         pixels_of_cell({10, BODY}));
    draw_stats(page, {11, 8}, mon.stats);
}

void Gen2StatsScreenPage::draw_egg(PixelBuffer& page, const StatsPageMon& mon) const {
    tiles_.draw_run(RULE, SCREEN.width, page, pixels_of_cell({0, BODY - 1}));
    text(page, {8, 1}, "EGG");
    code(page, {8, 3}, ID);
    code(page, {9, 3}, NUMERO);
    code(page, {10, 3}, DOT);
    text(page, {11, 3}, "?????");
    text(page, {8, 5}, "OT/");
    text(page, {11, 5}, "?????");
    for (int y = 9; const std::string& line : split_text(egg_message(mon.egg_steps), '\n')) {
        text(page, {1, y}, line);
        y += 2;
    }
}

void Gen2StatsScreenPage::draw_placements(PixelBuffer& page,
                                          std::span<const StatsPlacement> placements) const {
    const Rect body{0, BODY, SCREEN.width, SCREEN.height - BODY};
    for (const StatsPlacement& placed : placements) {
        const Point cell = placed.divider ? Point{*placed.divider, BODY} : placed.cell;
        if (!body.contains(cell)) {
            continue;
        }
        if (placed.divider) {
            tiles_.draw_run_down(gen1_ ? Tiles::GEN1_LINE_VERTICAL : Tiles::STATS_DIVIDER,
                                 body.height, page, pixels_of_cell(cell));
        } else {
            text(page, cell, placed.text);
        }
    }
}

// The first generation

void Gen2StatsScreenPage::draw_gen1(PixelBuffer& page, const View& view) const {
    /// A line down, round the corner to the left, and an arrow at its end.
    const auto rule = [&](Point from, int rows, int columns) {
        tiles_.draw_run_down(Tiles::GEN1_LINE_VERTICAL, rows, page, pixels_of_cell(from));
        const Point corner{from.x, from.y + rows};
        tile(page, corner, Tiles::GEN1_LINE_CORNER);
        tiles_.draw_run(Tiles::GEN1_LINE_HORIZONTAL, columns, page,
                        pixels_of_cell({corner.x - columns, corner.y}));
        tile(page, {corner.x - columns - 1, corner.y}, Tiles::GEN1_LINE_ARROW);
    };
    const StatsPageMon& mon = view.mon;
    const bool first = view.page <= 1;
    rule({19, 1}, 6, 10);
    tile(page, {1, 7}, Tiles::GEN1_NUMERO);
    text(page, {2, 7}, ".");
    text(page, {3, 7}, padded_number(mon.dex_number, 3, '0'));
    text(page, {9, 1}, first ? mon.nickname : mon.species_name);
    if (first) {
        rule({19, 9}, 8, 6);
        draw_gen1_stats(page, mon);
        return;
    }
    tile(page, {19, 3}, Tiles::GEN1_LINE_VERTICAL);
    if (view.page == GEN1_OWN_PAGES) {
        draw_gen1_moves(page, mon);
    } else {
        draw_placements(page, view.placements);
    }
}

void Gen2StatsScreenPage::draw_gen1_stats(PixelBuffer& page, const StatsPageMon& mon) const {
    draw_level(page, {14, 2}, mon.level);
    hud_->draw_bar_frame(page, GEN1_BAR, tiles_.hp_bar_end);
    hud_->draw_hp_bar(page, GEN1_BAR, mon.hp, mon.max_hp);
    text(page, {12, 4}, of(mon.hp, mon.max_hp));
    text(page, {9, 6}, "STATUS/");
    text(page, {16, 6}, mon.status);
    text(page, {10, 9}, "TYPE1/");
    text(page, {11, 10}, mon.types.empty() ? "" : mon.types[0]);
    if (mon.types.size() > 1) {
        text(page, {10, 11}, "TYPE2/");
        text(page, {11, 12}, mon.types[1]);
    }
    tile(page, {10, 13}, Tiles::GEN1_ID);
    tile(page, {11, 13}, Tiles::GEN1_NUMERO);
    text(page, {12, 13}, "/");
    text(page, {12, 14}, padded_number(mon.ot_id, 5, '0'));
    text(page, {10, 15}, "OT/");
    const int letters = hud_->font().cells_of(mon.ot_name);
    text(page, {std::clamp(19 - letters, 10, 12), 16}, mon.ot_name);

    hud_->font().draw_box(0, page, pixels_of_cell({0, BODY}), {10, 10});
    constexpr std::pair<const char*, Stat> ROWS[] = {{"ATTACK", Stat::ATTACK},
                                                     {"DEFENSE", Stat::DEFENSE},
                                                     {"SPEED", Stat::SPEED},
                                                     {"SPECIAL", Stat::SP_ATTACK}};
    for (int y = 9; const auto& [name, stat] : ROWS) {
        text(page, {1, y}, name);
        text(page, {6, y + 1}, padded_number(mon.stats[stat], 3));
        y += 2;
    }
}

void Gen2StatsScreenPage::draw_gen1_moves(PixelBuffer& page, const StatsPageMon& mon) const {
    text(page, {9, 3}, "EXP POINTS");
    text(page, {12, 4}, padded_number(mon.exp, 7));
    text(page, {9, 5}, "LEVEL UP");
    text(page, {7, 6}, padded_number(mon.exp_to_next, 7));
    tile(page, {14, 6}, Tiles::GEN1_TO);
    draw_level(page, {16, 6}, mon.next_level);
    hud_->font().draw_box(0, page, pixels_of_cell({0, BODY}), {SCREEN.width, 10});
    for (int slot = 0; slot < MOVE_SLOTS; ++slot) {
        const int y = 9 + 2 * slot;
        if (slot >= std::ssize(mon.moves)) {
            text(page, {2, y}, "-");
            text(page, {11, y + 1}, "--");
            continue;
        }
        const StatsPageMon::Move& move = mon.moves[static_cast<std::size_t>(slot)];
        text(page, {2, y}, move.name);
        for (const int x : {11, 12}) {
            tile(page, {x, y + 1}, GEN1_POINTS_LABEL);
        }
        text(page, {14, y + 1}, padded_number(move.pp, 2) + "/" + padded_number(move.max_pp, 2));
    }
}

// Colours

Palette Gen2StatsScreenPage::creature_palette(const StatsPageMon& mon) const {
    return mon.egg ? data_.pictures().egg_palette()
                   : data_.creatures().palette(mon.species, mon.shiny);
}

Picture Gen2StatsScreenPage::picture(const View& view) const {
    if (gen1_) {
        return gen1_picture(view);
    }
    const StatsPageMon& mon = view.mon;
    const ScreenPaletteData& colours = data_.palettes();
    const Color paper = mon.egg ? WHITE : colours.stats_page_tint(view.page);
    const auto on_paper = [&](Palette palette) {
        if (!palette.empty()) {
            palette[0] = paper;
        }
        return palette;
    };
    enum { PAGE, CREATURE, EXP, FIRST_INDICATOR };
    std::vector<Palette> palettes{
        on_paper(colours.hp_bar_palette(bar_pixels(mon.hp, mon.max_hp))), creature_palette(mon),
        on_paper(colours.bar_palette(ScreenPaletteData::EXP_BAR_PALETTE))};
    std::vector<Gen2PicImage::AttributeBox> boxes{
        {{0, 0, SCREEN.width, BODY}, CREATURE},
        {{EXP_BAR.x - 1, EXP_BAR.y, SCREEN.width - EXP_BAR.x + 1, 1}, EXP}};
    for (int number = 1; number <= view.pages; ++number) {
        const Point at = indicator(number, view.pages);
        palettes.push_back(colours.stats_page_palette(number));
        boxes.push_back({{at.x, at.y, 2, 2}, FIRST_INDICATOR + number - 1});
    }
    return Gen2PicImage::from_attributes(draw(view), Gen2PicImage::attribute_boxes(boxes, SCREEN),
                                         palettes);
}

/// Black on white, but for the creature and what is lit of its bar.
Picture Gen2StatsScreenPage::gen1_picture(const View& view) const {
    const StatsPageMon& mon = view.mon;
    enum { PAGE, CREATURE, BAR_COLOURS };
    const int lit = bar_pixels(mon.hp, mon.max_hp);
    Palette bar = data_.palettes().hp_bar_palette(lit);
    if (!bar.empty()) {
        bar[0] = WHITE;
    }
    const Palette palettes[] = {{WHITE, WHITE, BLACK, BLACK}, creature_palette(mon), bar};
    std::vector<Gen2PicImage::AttributeBox> boxes;
    if (mon.species > 0) {
        boxes.push_back({GEN1_BOX, CREATURE});
    }
    if (view.page == 1) {
        const int cells = (lit + TILE - 1) / TILE;
        boxes.push_back({{GEN1_BAR.x + BAR_LABEL_CELLS, GEN1_BAR.y, cells, 1}, BAR_COLOURS});
    }
    return Gen2PicImage::from_attributes(draw(view), Gen2PicImage::attribute_boxes(boxes, SCREEN),
                                         palettes);
}

} // namespace tavrel
