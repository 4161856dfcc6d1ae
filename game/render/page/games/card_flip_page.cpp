/*
 * Paints the card table: cell codes become shades, the text and coin boxes are laid over them,
 * palettes are applied cell by cell, and a frame made of objects marks either a card or the chosen
 * bet. The frames are tables of small tiles with pixel offsets; the bet's cell on the board
 * selects the table and the corner it is drawn from. Codes are looked up in the game's own sheets
 * first and in the menu font after that. Loading gives a page only if the menus, the three
 * numbered sheets and the whole board are there.
 */
#include "game/render/page/games/card_flip_page.h"

#include <algorithm>
#include <vector>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/records/coin_case.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/render/menu/yes_no.h"
#include "game/render/picture/object_painter.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

// The second sheet fills codes 62 to 127, which is 128 - 62 = 66 tiles.
constexpr int SECOND_SHEET_TILE = 62, BACKGROUND_TILES = 128;

// Frames and cursors, made of rows of objects

/// Objects from left to right with so many pixels between them.
struct ObjectRow {
    // Counted from the shape's corner, like the x of its parts. An x of -1 lets a frame begin one
    // pixel outside its cell.
    int y;
    struct Part {
        int x, tile;
        TileFlips flips{};
    };
    std::vector<Part> parts;
};
using Shape = std::vector<ObjectRow>;

constexpr TileFlips X{.x = true}, Y{.y = true}, XY{.x = true, .y = true};

/// A shape whose side pieces repeat every eight pixels.
Shape with_sides(ObjectRow first, int from, int to, const std::vector<ObjectRow::Part>& sides,
                 ObjectRow last) {
    Shape shape{std::move(first)};
    // `to` is included: 16 to 80 makes nine rows. The last row may follow by less than eight
    // pixels, as 81 after 80 in MON, and then overlaps the one before.
    for (int y = from; y <= to; y += TILE) {
        shape.push_back({y, sides});
    }
    shape.push_back(std::move(last));
    return shape;
}

// Rows eight pixels high at 0 and 5 span 13 pixels, and x from -1 to 15 spans 17: a 16 x 12 cell
// with its border.
const Shape SINGLE = {{0, {{-1, 0}, {0, 2}, {8, 3}}}, {5, {{-1, 0, Y}, {0, 2, Y}, {8, 3}}}};

const Shape MON = [] {
    Shape shape = with_sides({0, {{-1, 0}, {0, 2}, {8, 0, X}}}, 16, 80, {{-1, 1}, {8, 3}},
                             {81, {{-1, 0, Y}, {0, 2, Y}, {8, 3}}});
    // The mark begins at y = 8 and the number rows at 24, so the rows at 0 and 8 frame the
    // heading. The second has no inner piece and is put in by hand.
    shape.insert(shape.begin() + 1, {8, {{-1, 1}, {8, 1, X}}});
    return shape;
}();

const Shape NUMBER = {
    {0, {{-1, 0}, {0, 2}, {8, 2}, {16, 3}, {24, 2}, {32, 3}, {40, 2}, {48, 3}, {56, 2}, {64, 3}}},
    {5,
     {{-1, 0, Y},
      {0, 2, Y},
      {8, 2, Y},
      {16, 3},
      {24, 2, Y},
      {32, 3},
      {40, 2, Y},
      {48, 3},
      {56, 2, Y},
      {64, 3}}}};

// The last row ends at 17 + 8 = 25 pixels: two cells of 12 and the border line.
const Shape NUMBER_PAIR = with_sides(
    {0, {{0, 0}, {8, 2}, {16, 2}, {24, 3}, {32, 2}, {40, 3}, {48, 2}, {56, 3}, {64, 2}, {72, 3}}},
    8, 16, {{0, 1}, {24, 3}, {40, 3}, {56, 3}, {72, 3}},
    {17,
     {{0, 0, Y},
      {8, 2, Y},
      {16, 2, Y},
      {24, 3},
      {32, 3},
      {40, 3},
      {48, 3},
      {56, 3},
      {64, 3},
      {72, 3}}});

const Shape MON_PAIR = [] {
    Shape shape = with_sides({0, {{-1, 0}, {24, 0, X}}}, 24, 88, {{-1, 1}, {8, 3}, {24, 3}},
                             {89, {{-1, 0, Y}, {0, 2, Y}, {8, 3, Y}, {16, 2, Y}, {24, 3, XY}}});
    // This mark begins at y = 0, so the heading takes three rows before the repeated ones start at
    // 24.
    const std::vector<ObjectRow::Part> upper{{-1, 1}, {24, 1, X}};
    shape.insert(shape.begin() + 1, {{8, upper}, {16, upper}});
    return shape;
}();

const Shape IMPOSSIBLE = {{0, {{0, 0}, {8, 0, X}}}, {8, {{0, 0, Y}, {8, 0, XY}}}};

// 40 x 48 pixels, or 5 x 6 cells, so the frames of the two cards, six rows apart, meet without
// overlapping.
const Shape CARD_FRAME =
    with_sides({0, {{0, 4}, {8, 6}, {16, 6}, {24, 6}, {32, 4, X}}}, 8, 32, {{0, 5}, {32, 5, X}},
               {40, {{0, 4, Y}, {8, 6, Y}, {16, 6, Y}, {24, 6, Y}, {32, 4, XY}}});

/// What marks a bet, and where on the screen it begins.
std::pair<const Shape&, Point> mark_of(Point bet) {
    constexpr int LEFT = 96, TOP = 24, CELL_WIDTH = 16, CELL_HEIGHT = 12;
    // The first two columns and rows are headings, hence the - 2. Bet (3, 5) gives x = 96 + 16 =
    // 112 and y = 24 + 36 = 60.
    const int x = LEFT + (bet.x - 2) * CELL_WIDTH, y = TOP + (bet.y - 2) * CELL_HEIGHT;
    // This corner has to be tested before the switches, which would take it for a heading of
    // columns or rows.
    if (bet.x < 2 && bet.y < 2) {
        return {IMPOSSIBLE, {80 + bet.x * TILE, bet.y * TILE}};
    }
    switch (bet.y) {
        case 0:
            // Halving and doubling gives both columns of a pair the same left edge: for x = 4 and
            // x = 5 the result is 2, so the mark stands at 96 + 32 = 128. The rows of NUMBER_PAIR
            // are joined the same way.
            return {MON_PAIR, {LEFT + (bet.x - 2) / 2 * 2 * CELL_WIDTH, 0}};
        case 1:
            return {MON, {x, TILE}};
        default:
            break;
    }
    switch (bet.x) {
        case 0:
            return {NUMBER_PAIR, {80, TOP + (bet.y - 2) / 2 * 2 * CELL_HEIGHT}};
        case 1:
            return {NUMBER, {88, y}};
        default:
            return {SINGLE, {x, y}};
    }
}

} // namespace

std::shared_ptr<const Gen2CardFlipPage> Gen2CardFlipPage::from_data(const GameData& data,
                                                                    int frame_style) {
    const MinigameData& games = data.minigames();
    auto menus = games.has_card_flip() ? Gen2MenuPage::from_data(data, frame_style) : nullptr;
    if (!menus) {
        return nullptr;
    }
    const auto sheet = [&](std::string_view name) {
        return TileStrip(games.card_flip_indices("card_flip_" + std::string(name)));
    };
    const TileStrip first = sheet("1"), second = sheet("2"), objects = sheet("3");
    Bytes board = games.card_flip_tilemap();
    // board() hands the tilemap out as it is, so its length is checked here.
    if (first.tiles == 0 || second.tiles == 0 || objects.tiles == 0 ||
        board.size() < Gen2Layout::CARD_FLIP_TILEMAP_BYTES) {
        return nullptr;
    }
    std::shared_ptr<Gen2CardFlipPage> page(new Gen2CardFlipPage(std::move(menus)));
    page->digits_lifted_ = data.id() == RomRegistry::QUENLOE;
    page->board_ = std::move(board);
    // The last range, 0 to 127, overlaps the second sheet's, so the order of these calls matters.
    page->tiles_.add(Gen2Layout::CARD_FLIP_LIGHT_OFF_TILE, sheet("off"), 0, 1)
        .add(Gen2Layout::CARD_FLIP_LIGHT_ON_TILE, sheet("on"), 0, 1)
        .add(SECOND_SHEET_TILE, second, 0, BACKGROUND_TILES - SECOND_SHEET_TILE)
        .add(0, first, 0, BACKGROUND_TILES);
    page->objects_ = objects;
    for (int i = 0; i < Gen2Layout::CARD_FLIP_PALETTES; ++i) {
        page->palettes_.push_back(games.card_flip_palette(i));
    }
    return page;
}

void Gen2CardFlipPage::draw_code(int code, PixelBuffer& page, Point at) const {
    // A code below the font's first that has no tile either leaves the page as it was.
    if (tiles_.draw(code, page, at) || code < Gen2Layout::FONT_FIRST_CODE) {
        return;
    }
    // Only what passes through here is lifted, the map's cells and the coins; the message is
    // written by the font directly.
    if (!digits_lifted_ || code < Gen2Layout::FONT_DIGIT_ZERO_CODE) {
        menus_->font().draw_code(code, page, at);
        return;
    }
    // The glyph gets a tile of its own so that its rows 1 to 7 can land on rows 0 to 6. The cell's
    // row 7 keeps what the page held.
    PixelBuffer digit(TILE, TILE);
    menus_->font().draw_code(code, digit, {0, 0});
    page.blit(digit, {0, 1, TILE, TILE - 1}, at.x, at.y);
}

void Gen2CardFlipPage::draw_boxes(const CardFlipView& view, PixelBuffer& page) const {
    const Gen2Font& font = menus_->font();
    const auto text = [&](Point cell, std::string_view words) {
        font.draw_text(words, page, pixels_of_cell(cell));
    };
    font.draw_box(menus_->frame_style(), page, pixels_of_cell({0, 12}), {20, 6});
    for (int row = 14; const std::string& line : font.lines(view.text)) {
        text({1, row}, line);
        row += 2;
    }
    // Comes after the message because it stands over the lower right part of that box.
    font.draw_box(menus_->frame_style(), page, pixels_of_cell({9, 15}), {11, 3});
    text({10, 16}, "COIN");
    // 50 coins become 0050 in columns 15 to 18; column 19 is the box's frame.
    const std::string coins = padded_number(std::min(view.coins, MAX_COINS), 4, '0');
    for (int column = 15; const char digit : coins) {
        draw_code(Gen2Layout::FONT_DIGIT_ZERO_CODE + digit - '0', page,
                  pixels_of_cell({column++, 16}));
    }
    if (view.arrow) {
        // Row 17 is the bottom edge of the coin box, so the arrow has to be drawn after it.
        font.draw_code(Gen2MenuPage::DOWN_ARROW_CODE, page, pixels_of_cell({18, 17}));
    }
    if (view.yes_no >= 0) {
        menus_->draw(page, Gen2MenuBox::yes_no(),
                     {.items = YesNo::options(), .cursor = view.yes_no});
    }
}

Picture Gen2CardFlipPage::picture(const CardFlipView& view, const Palette& objects) const {
    PixelBuffer page(CellMap::COLUMNS * TILE, CellMap::ROWS * TILE);
    view.cells.draw([&](int code, Point at) { draw_code(code, page, at); });
    draw_boxes(view, page);
    Picture picture = Gen2PicImage::from_attributes(page, view.slots, palettes_);

    ObjectPainter painter(picture, page);
    // Rows of a shape overlap, so the order of its parts decides what is seen.
    painter.let_later_ones_cover();
    const auto draw = [&](const Shape& shape, Point corner, bool behind) {
        for (const ObjectRow& row : shape) {
            for (const ObjectRow::Part& part : row.parts) {
                painter.draw(objects_, part.tile, {corner.x + part.x, corner.y + row.y},
                             objects.size() < 4 ? palettes_.front() : objects, part.flips, behind);
            }
        }
    };
    // A framed card takes precedence over a bet. Its number must be 0 or 1, the two entries of
    // CARD_AT. The frame lies in front, while a bet's mark lies behind what the page shows.
    if (view.framed_card) {
        draw(CARD_FRAME, pixels_of_cell(CARD_AT[*view.framed_card]), false);
    } else if (view.bet) {
        const auto [shape, corner] = mark_of(*view.bet);
        draw(shape, corner, true);
    }
    return picture;
}

} // namespace tavrel
