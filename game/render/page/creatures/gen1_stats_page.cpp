/*
 * Draws the stats screen in its first-generation form and gives it its colours. draw_words() puts
 * down the lines and the names common to the pages, then picks the body by page number: condition,
 * moves, or the placements drawn by the base class. picture() takes the finished pixels from
 * draw() and assigns palettes by cell, so the bar's position is shared by the drawing and the
 * colouring and has to stay the same for both.
 */
#include "game/render/page/creatures/gen1_stats_page.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/render/battle/bars.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

using Tiles = Gen2BattleTiles;

constexpr int BOX_TILES = Gen2PicImage::FRONTPIC_TILES;
constexpr Point BAR{11, 3};
// The coloured part of the bar starts this many cells right of BAR, at column 13.
constexpr int BAR_LABEL_CELLS = 2;

} // namespace

Gen1StatsPage::Gen1StatsPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud,
                             Gen2BattleTiles tiles)
    : Gen2StatsScreenPage(data, std::move(hud), std::move(tiles), LOOKS) {}

void Gen1StatsPage::draw_words(PixelBuffer& page, const View& view) const {
    /// A line down, round the corner to the left, and an arrow at its end.
    const auto rule = [&](Point from, int rows, int columns) {
        // With from {19, 1}, 6 rows and 10 columns, the line fills rows 1 to 6 of column 19, the
        // corner is at {19, 7}, the run covers columns 9 to 18 and the arrow ends it at column 8.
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
        draw_condition(page, mon);
        return;
    }
    tile(page, {19, 3}, Tiles::GEN1_LINE_VERTICAL);
    // Page 1 has returned by now, so 2 shows the moves and higher numbers go to the placements.
    if (view.page == OWN_PAGES) {
        draw_moves(page, mon);
    } else {
        draw_placements(page, view.placements);
    }
}

void Gen1StatsPage::draw_condition(PixelBuffer& page, const StatsPageMon& mon) const {
    draw_level(page, {14, 2}, mon.level);
    hud_->draw_bar_frame(page, BAR, tiles_.hp_bar_end);
    hud_->draw_hp_bar(page, BAR, mon.hp, mon.max_hp);
    text(page, {12, 4}, share_string(mon.hp, mon.max_hp));
    text(page, {9, 6}, "STATUS/");
    text(page, {16, 6}, mon.status);
    text(page, {10, 9}, "TYPE1/");
    // The list of types may be empty, which leaves the first line blank; the second heading
    // appears only along with a second type.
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
    // Seven letters or fewer start at column 12, eight at 11, nine or more at 10. Up to nine
    // letters the name ends before column 19, where the line runs down.
    text(page, {std::clamp(19 - letters, 10, 12), 16}, mon.ot_name);

    hud_->font().draw_box(0, page, pixels_of_cell({0, BODY}), {10, 10});
    draw_stats(page, {1, 9}, mon.stats, 5);
}

void Gen1StatsPage::draw_moves(PixelBuffer& page, const StatsPageMon& mon) const {
    text(page, {9, 3}, "EXP POINTS");
    text(page, {12, 4}, padded_number(mon.exp, 7));
    text(page, {9, 5}, "LEVEL UP");
    // Seven digits fill columns 7 to 13, right up to the sign at 14.
    text(page, {7, 6}, padded_number(mon.exp_to_next, 7));
    tile(page, {14, 6}, Tiles::GEN1_TO);
    draw_level(page, {16, 6}, mon.next_level);
    // The box goes down before the moves so that its tiles cannot overwrite them.
    hud_->font().draw_box(0, page, pixels_of_cell({0, BODY}), {SCREEN.width, 10});
    draw_move_list(page, mon.moves, {2, 9}, {11, 10});
}

/// Black on white, but for the creature and what is lit of its bar.
Picture Gen1StatsPage::picture(const View& view) const {
    const StatsPageMon& mon = view.mon;
    // These are indices into the palettes array below, so both must keep the same order. No box
    // names PAGE: it is for the cells outside the boxes.
    enum { PAGE, CREATURE, BAR_COLOURS };
    const int lit = bar_pixels(mon.hp, mon.max_hp);
    const auto on_page = [](Palette colors) { // each has a white of its own
        // An empty palette passes through untouched, since front() needs at least one colour.
        if (!colors.empty()) {
            colors.front() = WHITE;
        }
        return colors;
    };
    const Palette palettes[] = {{WHITE, WHITE, BLACK, BLACK},
                                on_page(creature_palette(mon)),
                                on_page(data_.palettes().hp_bar_palette(lit))};
    std::vector<Gen2PicImage::AttributeBox> boxes;
    // Without a species there is no box, and the picture's cells keep the page colours.
    if (mon.species > 0) {
        boxes.push_back({{LOOKS.creature.x, LOOKS.creature.y, BOX_TILES, BOX_TILES}, CREATURE});
    }
    if (view.page == 1) {
        // Rounds up, so a partly lit cell is coloured whole: 17 lit pixels give 3 cells, 1 gives 1
        // and 0 gives none.
        const int cells = (lit + TILE - 1) / TILE;
        boxes.push_back({{BAR.x + BAR_LABEL_CELLS, BAR.y, cells, 1}, BAR_COLOURS});
    }
    return Gen2PicImage::from_attributes(draw(view), Gen2PicImage::attribute_boxes(boxes, SCREEN),
                                         palettes);
}

} // namespace tavrel
