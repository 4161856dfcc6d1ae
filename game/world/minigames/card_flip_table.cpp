/*
 * Keeps the card table as two maps of equal size, one of tiles and one of palettes, and works out
 * what bets pay and where the cursor goes. The constructor keeps the board's bytes, so that
 * renew() can restore lamps and marks by copying them again. Cards lie left of the board's first
 * column and are drawn as a plain frame, with digit and picture put over it. The functions for
 * bets use no table state; they share just the numbering of cards.
 */
#include "game/world/minigames/card_flip_table.h"

#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/input/vell_button.h"

namespace tavrel {
namespace {

// The tile lists below hold 5 x 6 = 30 entries, row by row, which is the length that lay()
// demands.
constexpr Size CARD = {5, 6};
constexpr int CREATURES = 4;
constexpr int BOARD_COLUMN = Gen2Layout::CARD_FLIP_TILEMAP_AT_COLUMN;

constexpr std::uint8_t FACE_DOWN[] = {8,  9,  9,  9,  10, 11, 40, 43, 40, 12, 11, 44, 45, 46, 12,
                                      11, 47, 48, 49, 12, 11, 50, 51, 52, 12, 13, 14, 14, 14, 15};
// The digit and the picture are not in here: lay_face_up() overwrites the fourth cell of the
// second row and the 3 x 3 block of 40s.
constexpr std::uint8_t FACE_UP[] = {24, 25, 25, 25, 26, 27, 53, 127, 127, 28, 11, 40, 40, 40, 12,
                                    11, 40, 40, 40, 12, 11, 40, 40,  40,  12, 29, 30, 30, 30, 31};
constexpr int PICTURES[CREATURES] = {78, 87, 105, 96}; ///< the first of nine tiles

/// A mark is two cells high. Those of a pair share the middle one of their three cells.
struct DiscardMark {
    int row, upper, lower;
};
// Indexed by number. Numbers 0 and 1 start at rows 3 and 4, so the lower half of the first and the
// upper half of the second both fall on row 4.
constexpr DiscardMark DISCARD_MARKS[] = {{3, 54, 55}, {4, 59, 58}, {6, 54, 56},
                                         {7, 60, 58}, {9, 54, 57}, {10, 60, 58}};
constexpr int SHARED_TILE = 61; ///< once both are marked

} // namespace

CardFlipTable::CardFlipTable(ByteView board) : board_(board.begin(), board.end()) {
    renew();
    for (int creature = 0; creature < CREATURES; ++creature) {
        slots_.fill({12 + 2 * creature, 1, 2, 2}, static_cast<std::uint8_t>(creature + 1));
    }
    // The column of lamps gets the first creature's palette over its whole height.
    slots_.fill({BOARD_COLUMN, 0, 1, Gen2Layout::CARD_FLIP_TILEMAP_ROWS}, 1);
}

// Felt goes down first, so a board with too few bytes leaves felt in the remaining cells. Palettes
// are not touched, and cards on the table vanish too.
void CardFlipTable::renew() {
    constexpr int COLUMNS = Gen2Layout::CARD_FLIP_TILEMAP_COLUMNS;
    cells_ = CellMap(Gen2CardFlipPage::FELT);
    for (int i = 0; i < Gen2Layout::CARD_FLIP_TILEMAP_BYTES && i < std::ssize(board_); ++i) {
        cells_.set({BOARD_COLUMN + i % COLUMNS, i / COLUMNS}, board_[static_cast<std::size_t>(i)]);
    }
}

// The lamps are the board's first column, one row for each deal. The lit tile replaces the board's
// own, so it takes renew() to put it out.
void CardFlipTable::light_lamp(int deal) {
    cells_.set({BOARD_COLUMN, deal}, Gen2Layout::CARD_FLIP_LIGHT_ON_TILE);
}

// Stops just short of the board's first column, so lamps and marks stay.
void CardFlipTable::clear_cards() {
    cells_.fill({0, 0, BOARD_COLUMN, Gen2Layout::CARD_FLIP_TILEMAP_ROWS}, Gen2CardFlipPage::FELT);
}

Rect CardFlipTable::area_of(int slot) {
    const Point at = Gen2CardFlipPage::CARD_AT[slot];
    return {at.x, at.y, CARD.width, CARD.height};
}

void CardFlipTable::lay(int slot, const std::uint8_t (&tiles)[30]) {
    const Rect area = area_of(slot);
    for (int row = 0; row < CARD.height; ++row) {
        cells_.put({area.x, area.y + row},
                   ByteView(tiles).subspan(static_cast<std::size_t>(row * CARD.width), CARD.width));
    }
}

void CardFlipTable::lay_face_down(int slot) {
    lay(slot, FACE_DOWN);
}

// Card 14 has number 14 / 4 = 3 and creature 14 % 4 = 2: it shows the digit 4, the tiles from 105
// on and palette 3. The frame must be laid first, since it would cover both digit and picture.
void CardFlipTable::lay_face_up(int slot, int card) {
    lay(slot, FACE_UP);
    const int number = card / CREATURES, creature = card % CREATURES;
    const Rect area = area_of(slot);
    cells_.set({area.x + 3, area.y + 1}, Gen2Layout::FONT_DIGIT_ZERO_CODE + number + 1);
    cells_.count_up({area.x + 1, area.y + 2, 3, 3}, PICTURES[creature]);
    slots_.fill(area, static_cast<std::uint8_t>(creature + 1));
}

// The palette of these cells stays as the last face left it.
void CardFlipTable::take_away(int slot) {
    cells_.fill(area_of(slot), Gen2CardFlipPage::FELT);
}

// Card 6 is number 1 of creature 2, so its mark stands in column 17, rows 4 and 5. If card 2 is
// marked already, row 4 gets the shared tile, and the upper half of card 2's mark in row 3 stays.
void CardFlipTable::mark_discarded(int card, bool pair_marked) {
    const int number = card / CREATURES, column = 13 + 2 * (card % CREATURES);
    const bool first_of_pair = number % 2 == 0;
    const DiscardMark& mark = DISCARD_MARKS[number];
    cells_.set({column, mark.row}, pair_marked && !first_of_pair ? SHARED_TILE : mark.upper);
    cells_.set({column, mark.row + 1}, pair_marked && first_of_pair ? SHARED_TILE : mark.lower);
}

namespace CardFlipBets {

int payout(Point bet, int card) {
    constexpr int PAIR = 6, NUMBER_PAIR = 9, CREATURE = 12, NUMBER = 18, EXACT = 72, CARDS = 24;
    if (card < 0 || card >= CARDS) {
        return 0;
    }
    const int creature = card % CREATURES, number = card / CREATURES;
    // Relative to the first single card, so negative values mean the heading rows and columns.
    const int column = bet.x - 2, row = bet.y - 2;
    if (row < 0) {
        // The test for column >= 0 matters in the row of pairs: -1 / 2 is 0 in C++, so the empty
        // corner would otherwise count as the first pair.
        const bool covered =
            column >= 0 && (bet.y == 0 ? creature / 2 == column / 2 : creature == column);
        return !covered ? 0 : bet.y == 0 ? PAIR : CREATURE;
    }
    // For card 14, a bet on {0, 4} pays 9 because 3 / 2 equals 2 / 2, {1, 5} pays 18 and {4, 5}
    // pays 72.
    switch (bet.x) {
        case 0:
            return number / 2 == row / 2 ? NUMBER_PAIR : 0;
        case 1:
            return number == row ? NUMBER : 0;
        default:
            return creature == column && number == row ? EXACT : 0;
    }
}

Point moved(Point& from, Button direction) {
    constexpr Point FIRST_NUMBER = {1, 2}, FIRST_CREATURE = {2, 1};
    constexpr int RIGHT = Gen2CardFlipPage::BETS.width - 1,
                  BOTTOM = Gen2CardFlipPage::BETS.height - 1;
    if (!VellButton::is_direction(direction)) {
        return from;
    }
    const bool across = direction == Button::LEFT || direction == Button::RIGHT;
    // Along a line of pairs one step takes two cells.
    const bool pairs = across ? from.y == 0 : from.x == 0;
    const int step = pairs ? 2 : 1;
    // Clearing the lowest bit puts the cursor on the pair's first cell before it steps: from {3,
    // 0} to the right, `from` becomes {2, 0} and the result is {4, 0}. The exits below rely on it
    // as well, since they compare with exactly 2.
    if (pairs) {
        (across ? from.x : from.y) &= ~1;
    }
    switch (direction) {
        case Button::LEFT:
            // The four cells in the upper left corner hold no bet, so going left from the
            // creatures leads round the corner to the first number. UP does the reverse.
            return from.y < 2 && from.x == 2 ? FIRST_NUMBER
                   : from.x < step           ? from
                                             : Point{from.x - step, from.y};
        case Button::RIGHT:
            return from.x + step > RIGHT ? from : Point{from.x + step, from.y};
        case Button::UP:
            return from.x < 2 && from.y == 2 ? FIRST_CREATURE
                   : from.y < step           ? from
                                             : Point{from.x, from.y - step};
        case Button::DOWN:
            return from.y + step > BOTTOM ? from : Point{from.x, from.y + step};
        default:
            return from;
    }
}

} // namespace CardFlipBets
} // namespace tavrel
