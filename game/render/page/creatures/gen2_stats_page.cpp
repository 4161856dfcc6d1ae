/*
 * Draws the stats screen in its second-generation form and colours it. draw_words() sends an egg
 * to a page of its own; otherwise it draws the header with the page squares and then one body
 * chosen by page number. picture() takes the pixels from draw() and lays palettes over them by
 * cell, with a paper colour that changes with the page. The squares are placed by indicator() in
 * both steps, which keeps the drawing and its colours together.
 */
#include "game/render/page/creatures/gen2_stats_page.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/import/text/gen2_text.h"
#include "game/render/battle/bars.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

using Tiles = Gen2BattleTiles;

constexpr int LEFT_ARROW = 113, RIGHT_ARROW = 237, RULE = 98;
constexpr int ID = Gen2Text::ID_CODE, NUMERO = Gen2Text::NUMERO_CODE, DOT = Gen2Text::DOT_CODE,
              SLASH = Gen2Text::SLASH_CODE;
constexpr Point BAR{0, 9}, EXP_BAR{11, 16};

/// Squares that stand for the pages, the last at column 17.
constexpr Point indicator(int page, int pages) {
    // Each square is two cells wide. With three pages they start at columns 13, 15 and 17; a
    // fourth page pushes the first one out to 11.
    return {17 - 2 * (pages - page), 5};
}

} // namespace

// The column of the item's name depends on the game data and is settled here once, so
// draw_belongings() need not ask again.
Gen2StatsPage::Gen2StatsPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud,
                             Gen2BattleTiles tiles)
    : Gen2StatsScreenPage(data, std::move(hud), std::move(tiles), LOOKS),
      item_cell_{data.is_quenloe_profile() ? 8 : 6, 8} {}

void Gen2StatsPage::draw_words(PixelBuffer& page, const View& view) const {
    // The egg test comes before the page number is looked at, so an egg shows the same page
    // whatever number the view holds, and no header.
    if (view.mon.egg) {
        draw_egg(page, view.mon);
        return;
    }
    draw_header(page, view);
    // Pages past the screen's own ones belong to the placements. The last branch takes page 1 and
    // also any number below it.
    if (view.page > OWN_PAGES) {
        draw_placements(page, view.placements);
    } else if (view.page == 3) {
        draw_origin(page, view.mon);
    } else if (view.page == 2) {
        draw_belongings(page, view.mon);
    } else {
        draw_condition(page, view.mon);
    }
}

void Gen2StatsPage::draw_header(PixelBuffer& page, const View& view) const {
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

    // The left arrow moves with the number of pages, one cell before the first square: column 12
    // for three pages. The right one can stay at 19, as the last square fills columns 17 and 18.
    code(page, {indicator(1, view.pages).x - 1, 6}, LEFT_ARROW);
    code(page, {19, 6}, RIGHT_ARROW);
    for (int number = 1; number <= view.pages; ++number) {
        const Point at = indicator(number, view.pages);
        const int square =
            number == view.page ? Tiles::PAGE_SQUARE_LARGE : Tiles::PAGE_SQUARE_SMALL;
        // A square is four tiles in a row on the sheet, laid out two by two: part 1 goes to the
        // upper right, part 2 to the lower left.
        for (const int part : {0, 1, 2, 3}) {
            tile(page, {at.x + part % 2, at.y + part / 2}, square + part);
        }
    }
}

void Gen2StatsPage::draw_condition(PixelBuffer& page, const StatsPageMon& mon) const {
    constexpr int DAYS = 0x0F;
    hud_->draw_bar_frame(page, BAR, Tiles::EXP_BAR_RIGHT_CAP);
    hud_->draw_hp_bar(page, BAR, mon.hp, mon.max_hp);
    tile(page, {8, 9}, Tiles::EXP_BAR_RIGHT_CAP);
    text(page, {1, 10}, share_string(mon.hp, mon.max_hp));
    text(page, {0, 12}, "STATUS/");
    // The low four bits count as still ill and hide the ordinary status. If they are zero but a
    // higher bit is set, the dot marks it and the status shows as usual: 0x31 prints "#RUS", 0x30
    // prints the dot and the status.
    if (mon.vellrus & DAYS) {
        text(page, {1, 13}, "#RUS");
    } else {
        if (mon.vellrus) { // it has got over it
            code(page, {8, 8}, DOT);
        }
        text(page, {6, 13}, mon.status);
    }
    text(page, {0, 14}, "TYPE/");
    // At most two types are shown, on rows 15 and 16, the last ones of the screen.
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
    // The caps stand just outside the bar, which starts at column 11 and ends before 19.
    tile(page, {10, 16}, Tiles::EXP_BAR_LEFT_CAP);
    tile(page, {19, 16}, Tiles::EXP_BAR_RIGHT_CAP);
}

void Gen2StatsPage::draw_belongings(PixelBuffer& page, const StatsPageMon& mon) const {
    text(page, {0, 8}, "ITEM");
    text(page, item_cell_, mon.item_name);
    text(page, {0, 10}, "MOVE");
    draw_move_list(page, mon.moves, {8, 10}, {12, 11});
}

void Gen2StatsPage::draw_origin(PixelBuffer& page, const StatsPageMon& mon) const {
    constexpr int CAUGHT_BY_GIRL = 0x80, UNKNOWN = 0x7F;
    code(page, {0, 9}, ID);
    code(page, {1, 9}, NUMERO);
    code(page, {2, 9}, DOT);
    text(page, {2, 10}, padded_number(mon.ot_id, 5, '0'));
    text(page, {0, 12}, "OT/");
    // A long name begins further left, and one that fills the line has the sign above it.
    constexpr int SIGN = 9;
    const int letters = hud_->font().cells_of(mon.ot_name);
    // Seven letters or fewer start at column 2, eight at 1, nine or more at 0. Nine letters end at
    // column 8 and leave the sign its cell at 9; ten reach it, so the sign moves up to row 12.
    text(page, {std::clamp(SIGN - letters, 0, 2), 13}, mon.ot_name);
    // Zero and 0x7F both mean that nothing is known, and no sign is drawn. Otherwise the top bit
    // alone decides: 0x85 gives "♀", 0x05 gives "♂".
    if (mon.caught_data != 0 && mon.caught_data != UNKNOWN) {
        text(page, {SIGN, letters > SIGN ? 12 : 13}, mon.caught_data & CAUGHT_BY_GIRL ? "♀" : "♂");
    }
    tiles_.draw_run_down(Tiles::STATS_DIVIDER, SCREEN.height - BODY, page,
                         pixels_of_cell({10, BODY}));
    draw_stats(page, {11, 8}, mon.stats, 6);
}

void Gen2StatsPage::draw_egg(PixelBuffer& page, const StatsPageMon& mon) const {
    tiles_.draw_run(RULE, SCREEN.width, page, pixels_of_cell({0, BODY - 1}));
    text(page, {8, 1}, "EGG");
    code(page, {8, 3}, ID);
    code(page, {9, 3}, NUMERO);
    code(page, {10, 3}, DOT);
    // Number and owner stay hidden; of the egg's data only the steps matter here, through the
    // message they select.
    text(page, {11, 3}, "?????");
    text(page, {8, 5}, "OT/");
    text(page, {11, 5}, "?????");
    for (int y = 9; const std::string& line : split_text(egg_message(mon.egg_steps), '\n')) {
        text(page, {1, y}, line);
        y += 2;
    }
}

Picture Gen2StatsPage::picture(const View& view) const {
    const StatsPageMon& mon = view.mon;
    const ScreenPaletteData& colours = data_.palettes();
    const Color paper = mon.egg ? WHITE : colours.stats_page_tint(view.page);
    // The first colour of a palette is its background, so it is swapped for the paper to keep the
    // bars from standing in boxes of another shade. The creature's palette is left as it is.
    const auto on_paper = [&](Palette palette) {
        if (!palette.empty()) {
            palette[0] = paper;
        }
        return palette;
    };
    // Indices into the palettes vector, in the order it is filled. FIRST_INDICATOR must equal its
    // size before the loop, so that page 1 finds palette 3, page 2 palette 4 and so on. PAGE is
    // the palette of the HP bar, which therefore needs no box of its own.
    enum { PAGE, CREATURE, EXP, FIRST_INDICATOR };
    std::vector<Palette> palettes{
        on_paper(colours.hp_bar_palette(bar_pixels(mon.hp, mon.max_hp))), creature_palette(mon),
        on_paper(colours.bar_palette(ScreenPaletteData::EXP_BAR_PALETTE))};
    // The second box runs from column 10 to 19, which takes in the caps on both sides of the bar.
    std::vector<Gen2PicImage::AttributeBox> boxes{
        {{0, 0, SCREEN.width, BODY}, CREATURE},
        {{EXP_BAR.x - 1, EXP_BAR.y, SCREEN.width - EXP_BAR.x + 1, 1}, EXP}};
    for (int number = 1; number <= view.pages; ++number) {
        const Point at = indicator(number, view.pages);
        palettes.push_back(colours.stats_page_palette(number));
        // The squares lie within the creature's box, which spans the full width, so their boxes
        // come after it in the list.
        boxes.push_back({{at.x, at.y, 2, 2}, FIRST_INDICATOR + number - 1});
    }
    return Gen2PicImage::from_attributes(draw(view), Gen2PicImage::attribute_boxes(boxes, SCREEN),
                                         palettes);
}

} // namespace tavrel
