/*
 * Sends a creature along the cable between two handhelds. begin_journey clears the screen and
 * loads the icon tiles that place_traveller's sprites refer to, so it runs first. From there
 * travel_right and travel_left mirror each other: scroll moves the world past the sprites, carry
 * moves the sprites over a still world, and flash changes the look of both after each step. The
 * map is wider than the screen, so the cable is extended into columns still out of view before the
 * scrolling reaches them.
 */
#include <algorithm>
#include <array>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/import/text/gen1_text.h"
#include "game/world/cutscenes/gen1/gen1_trade_movie.h"

/// How a creature travels from one handheld to the other.
namespace tavrel {

namespace {

using Lcd = Gen1Lcd;

// The two values differ in bit 5 alone, which switches the window; bit 3 picks map 1 for the
// background.
constexpr int PICTURE_BELOW = 0xAB; ///< the screen lies on map 1
constexpr int CABLE_ALONE = 0x8B;   ///< the same without a window

constexpr int BULGE_TILE = 126;
constexpr int PLUG = 93, CABLE = 94, CORNER_DOWN = 95, CORNER_UP = 96, VERTICAL = 97;
constexpr int CABLE_ROW = 4;

constexpr int BUBBLE_ICON = 14, SECOND_FRAME = Gen1Layout::MON_ICON_FRAME_OFFSET;
// Four sprites make the icon and sixteen the bubble. A unit scrolls 8 * 2 = 16 pixels, two cells.
constexpr int TRAVELLER_SPRITES = 20, UNIT_FRAMES = 8, UNIT_STEP = 2;

} // namespace

MovieScene Gen1TradeMovie::show_open_end() {
    constexpr int START = 160, ROLLED = 80;
    cells = CellMap(BLANK);
    co_await copy_to_map(0);
    co_await set_species(0);
    // The cells are blank here, so this wipes the cable's row in columns 12 to 31. The scroll of
    // 160 then puts the picture's left edge at pixel 144, and the later 240 puts it at 64.
    co_await copy_cable_off_screen(12);
    scroll_x = START;
    co_await delay(1);
    lcd.lcdc = CABLE_ALONE;
    draw_map("link_cable", {6, 2});
    co_await through_transfer();
    sound.play_effect(Gen1Sfx::SFX_HEAL_HP);
    scroll_x = START + ROLLED;
}

/// The ball runs along the cable as a bulge.
MovieScene Gen1TradeMovie::ball_enters() {
    constexpr int Y = 32, START = 96, END = 160, STEP = 4;
    constexpr std::array FLIPS = {0, Lcd::OAM_XFLIP, Lcd::OAM_YFLIP,
                                  Lcd::OAM_XFLIP | Lcd::OAM_YFLIP};
    co_await animate(Gen1Layout::ANIM_ID_TRADE_SHAKE);
    co_await delay(10);
    lcd.obp0 = NORMAL_PALETTE;
    // Sixteen positions from 96 to 156, three frames each, with tiles 127 and 126 in turn. One
    // tile, mirrored four ways, makes the whole bulge.
    for (int x = START, look = 1; x < END; x += STEP, look ^= 1) {
        for (int i = 0; i < 4; ++i) {
            sprites[static_cast<std::size_t>(i)] = {byte(Y + i / 2 * TILE), byte(x + i % 2 * TILE),
                                                    byte(BULGE_TILE + look),
                                                    byte(FLIPS[static_cast<std::size_t>(i)])};
        }
        co_await delay(3);
        if (x + STEP < END) {
            sound.play_effect(Gen1Sfx::SFX_TINK);
        }
    }
    clear_sprites();
    transfer = true;
    co_await clear_screen();
    co_await copy_to_map(0);
    co_await cells_shown();
    transfer = false;
}

MovieScene Gen1TradeMovie::begin_journey() {
    constexpr int ICON_SHADES = 0xD0;
    transfer = true;
    co_await clear_screen();
    transfer = false;
    if (ostrin_) {
        co_await set_species(0);
    }
    lcd.obp1 = ICON_SHADES;
    constexpr int HALF = Gen1Layout::MON_ICON_FRAME_TILES;
    for (int icon = 0; icon < Gen1Layout::MON_ICON_NYBBLES; ++icon) {
        const TileStrip strip(data().sprites().overworld_icon_indices(icon + 1));
        lcd.load_tiles(HALF * icon, strip, 0, HALF);
        // flash switches frames by toggling SECOND_FRAME in the tile number, so the second half
        // must lie exactly that far from the first.
        lcd.load_tiles(SECOND_FRAME + HALF * icon, strip, HALF, HALF);
    }
    co_await delay(ostrin_ ? 32 : 30);
    co_await delay(1);
    lcd.lcdc = PICTURE_BELOW;
    scroll_x = 0;
    window_y = WINDOW_OFF;
    lcd.obp0 = NORMAL_PALETTE;
}

MovieScene Gen1TradeMovie::travel_right() {
    co_await begin_journey();
    place_traveller(left_species_, {84, 28});
    draw_left_handheld();
    co_await delay(1);
    co_await through_transfer();
    draw_cable();
    co_await copy_cable_off_screen(12);
    // Six units are 96 pixels, which brings columns 12 to 31 into view, so the transfer that
    // follows can put bare cable over the left handheld unseen. The three scrolls add up to 16
    // units or 256 pixels, and scroll_x wraps to 0 again.
    co_await scroll(6, UNIT_STEP);
    transfer = true;
    draw_cable();
    co_await scroll(4, UNIT_STEP);
    draw_right_handheld();
    co_await delay(1);
    co_await scroll(6, UNIT_STEP);
    transfer = false;
    co_await carry({4, 0}, {0, 10});
    clear_sprites();
}

MovieScene Gen1TradeMovie::travel_left() {
    co_await begin_journey();
    place_traveller(right_species_, {100, 68});
    draw_right_handheld();
    co_await delay(1);
    co_await through_transfer();
    draw_cable();
    co_await copy_cable_off_screen(20);
    // Retraces travel_right's path: from (100, 68) up 4 * 10 to (100, 28), then left 4 * 4 to (84,
    // 28), where that journey began.
    co_await carry({0, -10}, {-4, 0});
    co_await scroll(6, -UNIT_STEP);
    transfer = true;
    draw_cable();
    co_await scroll(4, -UNIT_STEP);
    draw_left_handheld();
    co_await delay(1);
    co_await scroll(6, -UNIT_STEP);
    transfer = false;
    clear_sprites();
}

/// The world moves past the traveller.
MovieScene Gen1TradeMovie::scroll(int units, int pixels) {
    for (int unit = 0; unit < units; ++unit) {
        for (int frame = 0; frame < UNIT_FRAMES; ++frame) {
            scroll_x = byte(scroll_x + pixels);
            co_await delay(1);
        }
        flash();
        co_await delay(ostrin_ ? 1 : 0);
    }
}

/// The traveller moves between cable and handheld, in two legs.
MovieScene Gen1TradeMovie::carry(Point first, Point second) {
    for (const Point step : {first, second}) {
        for (int i = 0; i < 4; ++i) {
            for (int slot = 0; slot < TRAVELLER_SPRITES; ++slot) {
                Lcd::Sprite& sprite = sprites[static_cast<std::size_t>(slot)];
                sprite.x = byte(sprite.x + step.x);
                sprite.y = byte(sprite.y + step.y);
            }
            flash();
            co_await delay(ostrin_ ? 1 : 0);
            co_await delay(UNIT_FRAMES);
        }
    }
}

void Gen1TradeMovie::flash() {
    constexpr int CABLE_FLASH = 0x3C;
    // Toggling twice restores the palette: 0xE4 becomes 0xD8, with the shades of colours 1 and 2
    // exchanged, and then 0xE4 again. Each journey calls flash 24 times, an even number, so
    // palette and icon frame end as they began.
    lcd.bgp ^= CABLE_FLASH;
    for (int slot = 0; slot < TRAVELLER_SPRITES; ++slot) {
        sprites[static_cast<std::size_t>(slot)].tile ^= SECOND_FRAME;
    }
}

/// The creature's icon with the bubble around it.
void Gen1TradeMovie::place_traveller(int species, Point at) {
    struct Quarter {
        Point at;
        std::array<int, 4> tiles;
        int flips;
    };
    // One quarter is drawn four times. A flip mirrors each tile in itself but not the tiles'
    // places, so their order is swapped too: 0, 1, 2, 3 becomes 1, 0, 3, 2 for the right side.
    constexpr Quarter BUBBLE[] = {{{8, 8}, {0, 1, 2, 3}, 0},
                                  {{24, 8}, {1, 0, 3, 2}, Lcd::OAM_XFLIP},
                                  {{8, 24}, {2, 3, 0, 1}, Lcd::OAM_YFLIP},
                                  {{24, 24}, {3, 2, 1, 0}, Lcd::OAM_XFLIP | Lcd::OAM_YFLIP}};
    constexpr int ICON_AT = 16;
    const int icon = data().sprites().mon_menu_icon(species) - 1;
    const int first = Gen1Layout::MON_ICON_FRAME_TILES * std::max(icon, 0);
    const auto place = [at](Point from, int i) {
        return Point{at.x + from.x + i % 2 * TILE, at.y + from.y + i / 2 * TILE};
    };
    std::size_t slot = 0;
    for (int i = 0; i < 4; ++i) {
        const bool whole = icon == Gen1Layout::MON_ICON_SPIRAL; // others are mirrored halves
        const Point to = place({ICON_AT, ICON_AT}, i);
        // A mirrored icon takes tiles 0, 0, 2, 2, with the right one of each pair flipped.
        sprites[slot++] = {byte(to.y), byte(to.x), byte(first + (whole ? i : i / 2 * 2)),
                           byte(!whole && i % 2 == 1 ? Lcd::OAM_XFLIP : 0)};
    }
    for (const Quarter& quarter : BUBBLE) {
        for (int i = 0; i < 4; ++i) {
            const Point to = place(quarter.at, i);
            sprites[slot++] = {byte(to.y), byte(to.x),
                               byte(BUBBLE_ICON * Gen1Layout::MON_ICON_FRAME_TILES +
                                    quarter.tiles[static_cast<std::size_t>(i)]),
                               byte(Lcd::OAM_PAL1 | quarter.flips)};
        }
    }
}

// What is drawn.

MovieScene Gen1TradeMovie::copy_cable_off_screen(int column) {
    for (int i = 0; i < COLUMNS; ++i) {
        // The map wraps after 32 columns: starting from column 20, the thirteenth cell lands in
        // column 0.
        lcd.write_map(1, {(column + i) % Lcd::MAP_SIDE, CABLE_ROW}, 1, 1,
                      Bytes{byte(cells.at({i, CABLE_ROW}))});
    }
    co_await delay(10);
}

void Gen1TradeMovie::draw_left_handheld() {
    cells = CellMap(BLANK);
    cells.set({11, CABLE_ROW}, PLUG);
    cells.fill({12, CABLE_ROW, 8, 1}, CABLE);
    draw_map("vesko", {5, 3});
    draw_name({4, 12}, player_name_);
}

void Gen1TradeMovie::draw_right_handheld() {
    constexpr int COLUMN = 14;
    cells = CellMap(BLANK);
    // The cable runs to column 14, drops through rows 5 to 8 and turns back left on row 9 into the
    // plug at column 13.
    cells.fill({0, CABLE_ROW, COLUMN, 1}, CABLE);
    cells.set({COLUMN, CABLE_ROW}, CORNER_DOWN);
    cells.fill({COLUMN, CABLE_ROW + 1, 1, 4}, VERTICAL);
    cells.set({COLUMN - 1, CABLE_ROW + 5}, PLUG);
    cells.set({COLUMN, CABLE_ROW + 5}, CORNER_UP);
    draw_map("vesko", {7, 8});
    draw_name({6, 0}, partner_name_);
}

/// Seven letters have room; longer names widen the box.
void Gen1TradeMovie::draw_name(Point box, const std::string& name) {
    constexpr int LETTERS = 7;
    draw_box(box, {std::max(LETTERS, Gen1Text::encoded_length(name)), 2});
    write({box.x + 1, box.y + 2}, name);
}

void Gen1TradeMovie::draw_cable() {
    // Starting from blank cells matters, as the journeys transfer them over a handheld to wipe it.
    cells = CellMap(BLANK);
    cells.fill({0, CABLE_ROW, COLUMNS, 1}, CABLE);
}

} // namespace tavrel
