/*
 * Draws the slot machine by writing to the tiles, map cells, sprites and palettes of an emulated
 * picture chip. The constructor loads the sheets and lays out the machine while the palettes are
 * blank; appear() then shows it by setting palettes alone. Texts and menus overwrite cells of the
 * same map, so what they cover must be redrawn or saved. Wheels are sprites and can move without
 * touching those cells.
 */
#include "game/world/minigames/gen1_slot_face.h"

#include <utility>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/text/number_text.h"
#include "game/import/text/gen1_text.h"
#include "game/render/menu/yes_no.h"

namespace tavrel {
namespace {

constexpr Size SCREEN = {20, 18}, MACHINE = {20, 12};
// The screen is 144 lines high, so a window that starts there is never seen.
constexpr int WINDOW_OFF = 144;
// 0xE4 gives each of the four colours its own shade. Flipping bit 6 makes 0xA4, which lightens the
// darkest colour by one step.
constexpr int NORMAL_PALETTE = 0xE4, FLASH = 0x40;

/// Where the sheets lie among the hardware's tiles. The background counts from tile 256 on.
constexpr int SYMBOLS_FOR_SPRITES = 0, LETTERS = 128, FRONT = 256, SYMBOLS = 37,
              TEXT_BOX = FRONT + 96;

constexpr int WHEEL_X[] = {48, 80, 112}, WHEEL_BOTTOM = 88;

/// The upper cells of the balls that a bet lights, in two columns.
struct Balls {
    int rows[2];
};
// Indexed by bet - 1: the first coin lights the middle row, the second rows 4 and 8, the third
// rows 2 and 10. The middle row is listed twice and simply written twice.
constexpr Balls BALLS[] = {{{6, 6}}, {{4, 8}}, {{2, 10}}};
constexpr int BALL_COLUMNS[] = {3, 16}, BALL_LIT = 20, BALL_UNLIT = 35;

} // namespace

Gen1SlotFace::Gen1SlotFace(const GameData& data) {
    const auto load = [&](int at, std::string_view name) {
        const TileStrip sheet(data.pictures().tile_indices(name));
        lcd.load_tiles(at, sheet, 0, sheet.tiles);
    };
    lcd.wy = WINDOW_OFF;
    load(SYMBOLS_FOR_SPRITES, "slots_2");
    load(FRONT, "slots_1");
    // The symbols are loaded a second time because background cells cannot reach the sprites' copy
    // at tile 0; show_won() uses this one.
    load(FRONT + SYMBOLS, "slots_2");
    load(LETTERS, "font");
    load(TEXT_BOX, "font_extra");
    // The machine fills 12 of the 18 rows, so the rest must be blanked here.
    lcd.fill_map(0, Gen1Text::SPACE);
    lcd.write_map(0, {0, 0}, MACHINE.width, MACHINE.height, data.minigames().slots_tilemap());
    white_out();
}

void Gen1SlotFace::white_out() {
    lcd.bgp = lcd.obp0 = lcd.obp1 = 0;
}

void Gen1SlotFace::appear() {
    lcd.bgp = lcd.obp0 = NORMAL_PALETTE;
}

// A second call undoes the first, so an even number of calls is needed to end on the normal
// palette.
void Gen1SlotFace::flash() {
    lcd.bgp ^= FLASH;
}

void Gen1SlotFace::flash_wheels() {
    lcd.obp0 ^= FLASH;
}

void Gen1SlotFace::calm_wheels() {
    lcd.obp0 = NORMAL_PALETTE;
}

// Cells off the screen are dropped, so write() may run over the edge. frame() has no such check,
// and its boxes must fit.
void Gen1SlotFace::set(Point cell, int code) {
    const std::uint8_t id = static_cast<std::uint8_t>(code);
    if (Rect{0, 0, SCREEN.width, SCREEN.height}.contains(cell)) {
        lcd.write_map(0, cell, 1, 1, {&id, 1});
    }
}

void Gen1SlotFace::write(Point cell, std::string_view text) {
    for (const int code : Gen1Text::encode(text)) {
        set(cell, code);
        ++cell.x;
    }
}

void Gen1SlotFace::frame(Point cell, Size inside) {
    for (const Bytes& row : Gen1Text::text_box_rows(inside)) {
        lcd.write_map(0, cell, static_cast<int>(row.size()), 1, row);
        ++cell.y;
    }
}

void Gen1SlotFace::write_counters(int coins, int payout) {
    write({5, 1}, padded_number(coins, 4, '0'));
    write({11, 1}, padded_number(payout, 4, '0'));
}

void Gen1SlotFace::light_balls(int bet, bool lit) {
    for (int level = 0; level < bet; ++level) {
        for (const int row : BALLS[level].rows) {
            for (const int column : BALL_COLUMNS) {
                const int upper = lit ? BALL_LIT : BALL_UNLIT;
                set({column, row}, upper);
                set({column, row + 1}, upper + 1);
            }
        }
    }
}

// Each wheel owns 6 x 2 = 12 sprites, so wheel 1 uses 12 to 23. A row's byte names the left tile
// and the next tile is the right half. The priority flag lets the wheels show just where the front
// has its colour 0.
void Gen1SlotFace::place_wheel(int wheel, ByteView rows) {
    int slot = wheel * WHEEL_ROWS * 2, y = WHEEL_BOTTOM;
    for (const int tile : rows.first(WHEEL_ROWS)) {
        for (const int half : {0, 1}) {
            lcd.set_sprite(slot++, y, WHEEL_X[wheel] + TILE * half, tile + half, Gen1Lcd::OAM_PRIO);
        }
        y -= TILE;
    }
}

// The new frame wipes the old text. Lines go to rows 14 and 16; a third would fall on row 18 and
// be dropped by set().
void Gen1SlotFace::print(std::string_view text) {
    frame({0, 12}, {18, 4});
    for (int row = 14; const std::string& line : split_text(text, '\n')) {
        write({1, row}, line);
        row += 2;
    }
}

void Gen1SlotFace::show_arrow(bool shown) {
    set({18, 16}, shown ? Gen1Text::ARROW_DOWN : Gen1Text::SPACE);
}

void Gen1SlotFace::menu(Point box, Size inside, Point text, const std::vector<std::string>& options,
                        int row) {
    frame(box, inside);
    for (int i = 0; const std::string& option : options) {
        write({text.x, text.y + 2 * i}, option);
        set({text.x - 1, text.y + 2 * i}, i == row ? Gen1Text::ARROW_UP : Gen1Text::SPACE);
        ++i;
    }
}

void Gen1SlotFace::open_bets(int row) {
    // Called again for each move of the cursor, when the menu itself already stands there; saving
    // a second time would keep the menu's edge instead of the machine's.
    if (below_bets_.empty()) {
        const auto first = lcd.maps[0].begin() + BETS_AT.y * Gen1Lcd::MAP_SIDE + BETS_AT.x;
        below_bets_.assign(first, first + BETS_WIDTH);
    }
    menu(BETS_AT, {BETS_WIDTH - 2, 5}, {16, 12}, {"×3", "×2", "×1"}, row);
}

// Emptying the saved cells lets the next open_bets() save afresh. It must follow an open_bets(),
// or there is nothing to put back.
void Gen1SlotFace::close_bets() {
    lcd.write_map(0, BETS_AT, BETS_WIDTH, 1, std::exchange(below_bets_, {}));
}

void Gen1SlotFace::open_question(int row) {
    menu({14, 12}, {4, 3}, {16, 13}, YesNo::options(), row);
}

// Must come after print(), which would wipe it. For symbol 8, codes 45 and 46 form the lower half
// and 47 and 48 the upper.
void Gen1SlotFace::show_won(int symbol) {
    const int first = SYMBOLS + symbol; // its lower half
    set({2, 14}, first);
    set({3, 14}, first + 1);
    set({2, 13}, first + 2);
    set({3, 13}, first + 3);
}

} // namespace tavrel
