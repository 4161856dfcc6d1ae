/*
 * Draws the move screen in two stages: draw() lays frames, text and cursors into a page of shades,
 * then picture() colours that page and puts the creature's icon on top. The level and the move
 * list are drawn by a stats page, which from_data() has to obtain along with the font. View::held
 * picks the mode: from 0 up the lower box only asks where the move goes, below 0 it describes the
 * move under the cursor. Nothing is kept between calls, so a change shows only once a new View is
 * drawn.
 */
#include "game/render/page/creatures/move_page.h"

#include <array>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/render/battle/bars.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr Gen2Text::Font FONT = Gen2Text::FONT_BATTLE_EXTRA;
constexpr int LEFT_ARROW = 113, CURSOR_COLUMN = 1, MOVE_ROW = 3, DETAIL_ROW = 12;
// Columns 11 to 19 of rows 1 and 2 take palette 1, the second in the array that picture() passes.
constexpr Gen2PicImage::AttributeBox HP_COLOURS[] = {{{11, 1, 9, 2}, 1}};

} // namespace

std::unique_ptr<Gen2MoveScreenPage> Gen2MoveScreenPage::from_data(const GameData& data,
                                                                  int frame_style) {
    // This needs its own check, because the stats page can be had for the first generation too and
    // would not come back null.
    if (data.generation() == RomRegistry::GEN1) {
        return nullptr;
    }
    auto font = Gen2Font::from_data(&data);
    auto stats = Gen2StatsScreenPage::from_data(data);
    return font && stats ? std::unique_ptr<Gen2MoveScreenPage>(new Gen2MoveScreenPage(
                               data, std::move(font), std::move(stats), frame_style))
                         : nullptr;
}

void Gen2MoveScreenPage::text(PixelBuffer& into, Point cell, std::string_view text) const {
    font_->draw_text(text, into, pixels_of_cell(cell), FONT);
}

// Draws a tab on the lower box, from row 10 into that box's top edge in row 11, so it must come
// after both boxes. The fill clears the border in columns 1 to 5, which opens the tab downwards
// and leaves exactly the five cells of the label.
void Gen2MoveScreenPage::draw_type_frame(PixelBuffer& page, bool labelled) const {
    constexpr int RIGHT = 6, TOP = 10, BOTTOM = 11;
    const auto edge = [&](Point cell, int code) {
        font_->draw_frame_code(frame_style_, code, page, pixels_of_cell(cell));
    };
    edge({0, TOP}, CellMap::TOP_LEFT);
    for (int x = 1; x < RIGHT; ++x) {
        edge({x, TOP}, CellMap::HORIZONTAL);
    }
    edge({RIGHT, TOP}, CellMap::TOP_RIGHT);
    edge({0, BOTTOM}, CellMap::VERTICAL);
    edge({RIGHT, BOTTOM}, CellMap::BOTTOM_LEFT); // it grows out of the frame below
    const Point label = pixels_of_cell({1, BOTTOM});
    page.fill({label.x, label.y, (RIGHT - 1) * TILE, TILE}, 0);
    if (labelled) {
        text(page, {1, BOTTOM}, "TYPE/");
    }
}

PixelBuffer Gen2MoveScreenPage::draw(const View& view) const {
    constexpr int LEAST_SHOWN_POWER = 2;
    PixelBuffer page(160, 144);
    font_->draw_box(frame_style_, page, pixels_of_cell({0, 1}), {20, 11});
    // The upper box covers rows 1 to 11 and this one rows 11 to 17. They share row 11, where the
    // later box wins.
    font_->draw_box(frame_style_, page, pixels_of_cell({0, 11}), {20, 7});
    const int name_cells = font_->cells_of(view.nickname, FONT);
    text(page, {5, 1}, view.nickname);
    // The level follows straight after the name: one of six cells puts it in column 11.
    stats_->draw_level(page, {5 + name_cells, 1}, view.level);
    const auto code = [&](Point cell, int code) {
        font_->draw_code(code, page, pixels_of_cell(cell), FONT);
    };
    if (view.previous) {
        code({16, 0}, LEFT_ARROW);
    }
    if (view.next) {
        code({18, 0}, Gen2MenuPage::CURSOR_CODE);
    }
    stats_->draw_move_list(page, view.moves, {2, MOVE_ROW}, {10, MOVE_ROW + 1});
    // Moves are two rows apart, so a held move 1 is marked in row 5. The cursor is drawn after it
    // and therefore has the last word when both are in the same row.
    if (view.held >= 0) {
        code({CURSOR_COLUMN, MOVE_ROW + 2 * view.held}, Gen2MenuPage::HOLLOW_CURSOR_CODE);
    }
    code({CURSOR_COLUMN, MOVE_ROW + 2 * view.cursor}, Gen2MenuPage::CURSOR_CODE);

    if (view.held >= 0) {
        if (!view.moves.empty()) {
            draw_type_frame(page, false);
        }
        text(page, {1, DETAIL_ROW}, "Where?");
        return page;
    }
    // With no move under the cursor, as with an empty list, the lower box stays blank and has no
    // tab.
    if (view.cursor < 0 || view.cursor >= std::ssize(view.moves)) {
        return page;
    }
    draw_type_frame(page, true);
    text(page, {2, DETAIL_ROW}, view.type);
    const bool quenloe = data_.is_quenloe_profile();
    text(page, {quenloe ? 12 : 11, DETAIL_ROW}, quenloe ? "ATK/" : "ATTK/");
    // Powers 0 and 1 both show as dashes; from 2 up the number is padded to three places.
    text(page, {16, DETAIL_ROW},
         view.power < LEAST_SHOWN_POWER ? "---" : padded_number(view.power, 3));
    // The 18 cells are the width between the side borders. Lines go in rows 14 and 16, above the
    // box's lower edge in row 17.
    for (int y = 14; const std::string& line : font_->lines(view.description, 18, FONT)) {
        text(page, {1, y}, line);
        y += 2;
    }
    return page;
}

// Frames 1 to 9 give look 0, 10 to 18 look 1, and 19 starts again with 0. At 0 or below there is
// no icon yet.
int Gen2MoveScreenPage::icon_after(int frames) {
    constexpr int LOOKS = 2, FRAMES = 9;
    return frames > 0 ? (frames - 1) / FRAMES % LOOKS : -1;
}

Picture Gen2MoveScreenPage::picture(const View& view) const {
    constexpr Point ICON{20, 2};
    constexpr int ICON_TILES = 4;
    // The bar's palette is chosen by its lit pixels, not by the hit points themselves.
    const int lit = bar_pixels(view.hp, view.max_hp);
    const std::array<Palette, 2> palettes{data_.palettes().move_screen_palette(),
                                          data_.palettes().hp_bar_palette(lit)};
    Picture picture = Gen2PicImage::from_attributes(
        draw(view), Gen2PicImage::attribute_boxes(HP_COLOURS, {CellMap::COLUMNS, CellMap::ROWS}),
        palettes);

    const SharedBytes tiles = data_.sprites().species_icon_indices(view.species);
    const Palette colors = data_.sprites().party_menu_icon_palette();
    if (view.icon >= 0 && tiles && colors.size() == 4) {
        const TileStrip strip(*tiles);
        for (int i = 0; i < ICON_TILES; ++i) {
            const Point at = pixels_of_cell({i % 2, i / 2});
            // A look is four tiles in two rows of two: look 1 uses tiles 4 to 7, and its last
            // lands at pixel 28, 10. Skipping the transparent index lets the page show around the
            // icon.
            Gen2PicImage::blit_tile(picture, strip, view.icon * ICON_TILES + i,
                                    {ICON.x + at.x, ICON.y + at.y}, Gen2PicImage::lookup(colors),
                                    {.skip = Gen2PicImage::TRANSPARENT_INDEX});
        }
    }
    return picture;
}

} // namespace tavrel
