/*
 * Draws the whole box screen into one buffer of shades and, apart from that, lists the sprites of
 * two kinds of cursor for the owner to lay over it. draw() works from the top down and relies on
 * its order where two frames overlap. The cursors do not depend on draw() having run, but their
 * pixel positions have to match the rows in which it writes the names.
 */
#include "game/render/page/services/pc_box_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int MAIL_MARK = 0, ITEM_MARK = 1, ARROW_RIGHT = 2, ARROW_LEFT = 3;
// In pixels, and equal to the two cells between names in draw(); the two must change together.
constexpr int CURSOR_STEP = 16;

/// Equal tiles side by side.
struct Run {
    // Pixels of the first tile; the others follow to its right. The run {79, 25, 8, 1} ends at
    // pixel 142, and the closing piece at 143 joins it.
    int x, y, count, tile;
    TileFlips flips = {};
};

// The third edition draws a frame around the row, the others a bar over and under it.
constexpr Run FRAME[] = {
    {72, 22, 9, 0},
    {143, 22, 1, 0},
    {72, 41, 9, 0, {false, true}},
    {143, 41, 1, 0, {false, true}},
    {70, 30, 1, 1},
    {70, 33, 1, 1, {false, true}},
    {145, 30, 1, 1, {true, false}},
    {145, 33, 1, 1, {true, true}},
};
constexpr Run BARS[] = {{71, 25, 1, 0}, {79, 25, 8, 1}, {143, 25, 1, 2},
                        {71, 33, 1, 3}, {79, 33, 8, 4}, {143, 33, 1, 5}};
constexpr Run INSERT_FRAME[] = {{72, 23, 1, 6}, {80, 27, 8, 0, {false, true}}, {144, 23, 1, 7}};
constexpr Run INSERT_BARS[] = {{72, 23, 1, 6}, {80, 27, 8, 1}, {144, 23, 1, 7}};

// A negative row gives no sprites. Others move the runs down by 16 pixels each and start again at
// the top after eight: row 2 shifts a bar from y 25 to 57, and row 9 looks like row 1.
std::vector<TileSprite> sprites(std::span<const Run> runs, int row) {
    std::vector<TileSprite> sprites;
    for (const Run& run : runs) {
        for (int i = 0; i < run.count && row >= 0; ++i) {
            sprites.push_back(
                {{run.x + i * TILE, run.y + CURSOR_STEP * (row % 8)}, run.tile, run.flips});
        }
    }
    return sprites;
}

} // namespace

std::unique_ptr<Gen2PcBoxPage> Gen2PcBoxPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    return font ? std::unique_ptr<Gen2PcBoxPage>(
                      new Gen2PcBoxPage(std::move(font), frame_style,
                                        TileStrip(data.pictures().tile_indices("pc_mail")),
                                        data.id() == RomRegistry::QUENLOE))
                : nullptr;
}

PixelBuffer Gen2PcBoxPage::draw(const Box& box) const {
    PixelBuffer page(160, 144);
    const auto text = [&](Point cell, std::string_view text) {
        font_->draw_text(text, page, pixels_of_cell(cell), Gen2Text::FONT_BATTLE_EXTRA);
    };
    const auto frame = [&](Rect cells) {
        font_->draw_box(frame_style_, page, pixels_of_cell({cells.x, cells.y}),
                        {cells.width, cells.height});
    };
    const auto mark = [&](Point cell, int mark) { marks_.draw(mark, page, pixels_of_cell(cell)); };

    frame({8, 0, 12, 3});
    text({10, 1}, box.name);
    if (box.arrows) {
        mark({8, 1}, ARROW_LEFT);
        mark({19, 1}, ARROW_RIGHT);
    }
    // The list's frame takes over the bottom of the name's, and both meet in its corners.
    frame({8, 2, 12, 12});
    // Drawn after the list's box, whose own upper corners would otherwise cover them.
    font_->draw_frame_code(frame_style_, CellMap::BOTTOM_LEFT, page, pixels_of_cell({8, 2}));
    font_->draw_frame_code(frame_style_, CellMap::BOTTOM_RIGHT, page, pixels_of_cell({19, 2}));
    // Names stand in rows 4 to 12, inside a frame that closes in row 13; more than five are
    // ignored.
    const int rows = std::min(static_cast<int>(box.rows.size()), LIST_HEIGHT);
    for (int i = 0; i < rows; ++i) {
        text({9, 4 + 2 * i}, box.rows[i].cancel ? "CANCEL" : box.rows[i].name);
    }
    frame({0, 15, 20, 3});
    text({1, 16}, box.prompt);

    // The box's name, list and prompt are complete by now; only the creature's details are left
    // out.
    if (!box.mon) {
        return page;
    }
    Point level{1, 12};
    // The glyph takes the first cell and pushes the number on: with it, 42 fills columns 2 and 3,
    // without it a number starts in column 1. Three columns suffice either way for up to two or
    // three digits, so the gender can stay fixed in column 5.
    if (Gen2Font::level_glyph_shown(box.mon->level)) {
        font_->draw_code(Gen2Text::LEVEL_CODE, page, pixels_of_cell(level),
                         Gen2Text::FONT_BATTLE_EXTRA);
        ++level.x;
    }
    text(level, std::to_string(box.mon->level));
    text({5, 12}, box.mon->gender);
    text({1, 14}, box.mon->species);
    if (box.mon->holds != Mon::Holds::NOTHING) {
        mark({7, 12}, box.mon->holds == Mon::Holds::MAIL ? MAIL_MARK : ITEM_MARK);
    }
    return page;
}

std::vector<TileSprite> Gen2PcBoxPage::cursor(int row) const {
    return quenloe_ ? sprites(FRAME, row) : sprites(BARS, row);
}

std::vector<TileSprite> Gen2PcBoxPage::insert_cursor(int row) const {
    return quenloe_ ? sprites(INSERT_FRAME, row) : sprites(INSERT_BARS, row);
}

} // namespace tavrel
