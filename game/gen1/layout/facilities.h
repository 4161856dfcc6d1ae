#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/items.h"

/// Shops, prizes, elevators, the nurse and the safari game of the first generation. Prices and
/// coins are decimal, two digits a byte, the highest first; times are frames.
namespace tavrel::Gen1Layout {

/// Prize counter: two addresses for each menu, its entries and their costs. Entries are internal
/// indexes of species, in one menu items; both lists end as a text does.
inline constexpr int PRIZE_MENUS = 3;
inline constexpr int PRIZE_TM_MENU = 2; ///< the one with items
inline constexpr int PRIZE_POINTER_PAIR = 4;
inline constexpr int PRIZE_ROWS = 3;
inline constexpr int PRIZE_COST_SIZE = 2;
inline constexpr int PRIZE_MON_LEVELS = 6;
inline constexpr int PRIZE_MON_LEVEL_SIZE = 2; ///< internal index, level

/// Vending machine, by bytes from its first text: the menu's text, then item and price of each row.
/// The menu must name the items that have a price, and then offer to leave.
inline constexpr int VENDING_DRINKS_AT = 5;
inline constexpr int VENDING_DRINKS_LENGTH = 37;
inline constexpr int VENDING_ROWS = 3;
inline constexpr int VENDING_PRICES_AT = 103;
inline constexpr int VENDING_ROW_SIZE = 4;
inline constexpr int VENDING_MONEY_CHECK = 200; ///< less is refused, whatever a drink costs

/// Mart: a map text with a count and items. None of them may be 0.
inline constexpr int MART_COUNT_AT = 1;
inline constexpr int MART_ITEMS_AT = 2;
inline constexpr int MART_MAX_ITEMS = 14;

/// Elevator: a count of floors, their names' numbers, the end byte; then warp and map of each.
inline constexpr int ELEVATOR_MAX_FLOORS = 16;
inline constexpr int ELEVATOR_FLOOR_END = 255;
inline constexpr int ELEVATOR_WARP_SIZE = 2;

/// Nurse. In the third edition the walking companion has scripts of its own at the counter.
inline constexpr int NURSE_MOVEMENTS = 3;
inline constexpr int NURSE_TURN_FRAMES = 6;
inline constexpr int NURSE_BOW_FRAMES = 64;
inline constexpr int NURSE_TAKE_FRAMES = 64; ///< before she turns to her machine with the balls
inline constexpr int NURSE_MACHINE_LEAD_FRAMES = 30;
inline constexpr int NURSE_FIT_FRAMES = 40;
inline constexpr int NURSE_TARSEL_TURN_FRAMES = 3; ///< in the first two editions
inline constexpr int NURSE_TARSEL_BOW_FRAMES = 20;

/// Safari: first map of the battles, the first beyond them, the first beyond the whole area.
inline constexpr int SAFARI_FIRST_MAP = 217;
inline constexpr int SAFARI_BATTLE_END_MAP = 221;
inline constexpr int SAFARI_WINDOW_END_MAP = 226;
inline constexpr int SAFARI_ZONE_GATE_MAP = 156;
inline constexpr int SAFARI_GAME_OVER_EVENT = 590;
inline constexpr int IN_SAFARI_ZONE_EVENT = 591;

/// Game over: the step of the gate's script, and the warp where the player comes out.
inline constexpr int SAFARI_SCRIPT_LEAVING = 5;
inline constexpr int SAFARI_GAME_OVER_WARP = 3;

/// Admission. Whoever cannot pay gives all the money for a few balls; whoever asks often enough
/// gets one for nothing.
inline constexpr int SAFARI_STEPS = 502;
inline constexpr int SAFARI_LOW_COST_DIVISOR = 17;
inline constexpr int SAFARI_LOW_COST_DIGITS = 100;
inline constexpr int SAFARI_LOW_COST_MAX_BALLS = 29;
inline constexpr int SAFARI_NAG_LINES = 5;
inline constexpr int SAFARI_NAG_GIFT_VISIT = 3;
inline constexpr int SAFARI_NAG_BALLS = 1;

/// Balls for all the money that somebody has.
constexpr int safari_low_cost_balls(int money) {
    const int balls = money / SAFARI_LOW_COST_DIVISOR % SAFARI_LOW_COST_DIGITS + 1;
    return balls < SAFARI_LOW_COST_MAX_BALLS ? balls : SAFARI_LOW_COST_MAX_BALLS;
}

/// Safari battles. Bait and rocks add a random number, masked, drawn again from the limit on,
/// plus 1.
inline constexpr int SAFARI_BALL_ITEM = ITEM_SAFARI_BALL;
inline constexpr int SAFARI_BAIT_ITEM = 21;
inline constexpr int SAFARI_ROCK_ITEM = 22;
inline constexpr int SAFARI_FACTOR_MASK = 7;
inline constexpr int SAFARI_FACTOR_LIMIT = 5;
inline constexpr int SAFARI_MENU_COLUMN = 12; ///< characters of a column of the battle menu

} // namespace tavrel::Gen1Layout
