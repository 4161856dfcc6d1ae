#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/rows.h"
#include "game/gen1/layout/script/memory.h"

/// What the first generation hides on its maps: items, coins, things to look at, locks in trash
/// cans, doors with cards, slot machines. Lists end with 255.
namespace tavrel::Gen1Layout {

/// Hidden object: y, x, argument, bank and address of its routine. Maps lead to their lists by a
/// row of map and address, or by the map alone and a table of addresses beside it.
inline constexpr int HIDDEN_EVENT_SIZE = 6;
inline constexpr int HIDDEN_EVENT_END = 255;
inline constexpr int HIDDEN_EVENT_MAP_SIZE = 3;

/// Routines whose objects are read from tables instead of translated.
inline constexpr auto HIDDEN_TABLE_ROUTINES = std::to_array<std::string_view>(
    {"hidden_items", "hidden_coins", "bench_guy_text", "gym_statues", "gym_trash"});

/// The one of them that lies there; empty for none.
std::string_view hidden_routine(const LayoutProfile& layout, int offset);

/// Where items and coins are hidden: map, y, x. A row's number is the bit that remembers it.
inline constexpr int HIDDEN_COORD_SIZE = 3;

/// Coins by the argument, less the coin's item number. One amount is not what its number says.
inline constexpr Keyed<int> HIDDEN_COIN_AMOUNTS[] = {{10, 10}, {20, 20}, {40, 20}};
inline constexpr int HIDDEN_COIN_DEFAULT = 100;
int hidden_coin_amount(int argument);

inline constexpr int BENCH_GUY_ROW_SIZE = 3; ///< map, facing, shared text
inline constexpr int BADGE_ROW_SIZE = 2;     ///< map, badge as a bit
inline constexpr int BOOKSHELF_ROW_SIZE = 3; ///< tileset, tile, shared text

/// Locks in trash cans. A row holds a count and neighbours; what follows the table is copied too,
/// because the draw may reach into it.
inline constexpr int TRASH_CANS = 15;
inline constexpr int TRASH_ROW_SIZE = 5;
inline constexpr int TRASH_ROW_SIZE_OSTRIN = 9;
inline constexpr int TRASH_TABLE_TAIL = 256;
inline constexpr int TRASH_TABLE_TAIL_OSTRIN = 512;
inline constexpr int TRASH_FIRST_MASK = 14; ///< the first lock is in an even can
inline constexpr int TRASH_CAN_MASK = 15;
inline constexpr int LOCK_1ST_EVENT = 353;
inline constexpr int LOCK_2ND_EVENT = 352;
inline constexpr auto TRASH_TEXTS =
    std::to_array<std::string_view>({"trash", "first_lock", "second_lock", "reset"});

/// Doors that a card opens: their tiles, and the block that takes their place. The top floor has
/// its own.
inline constexpr std::array CARD_KEY_DOOR_TILES = {24, 36};
inline constexpr int CARD_KEY_OPEN_BLOCK = 14;
inline constexpr int ORVEX_CO_TOP_FLOOR = 235;
inline constexpr int CARD_KEY_TOP_FLOOR_TILE = 94;
inline constexpr int CARD_KEY_TOP_FLOOR_BLOCK = 3;

/// Slot machines: arguments that only show a text, and from where one can play.
inline constexpr Keyed<std::string_view> SLOTS_REFUSALS[] = {
    {253, "slots_out_of_order"},
    {254, "slots_out_to_lunch"},
    {255, "slots_someones_keys"},
};
inline constexpr std::array SLOTS_FACINGS = {FACING_LEFT, FACING_RIGHT};
inline constexpr int SMILE_BUBBLE = 2;
inline constexpr int SLOTS_WHEELS = 3;
inline constexpr int SLOTS_WHEEL_BYTES = 36;
inline constexpr int SLOTS_TILES_1 = 37;
inline constexpr int SLOTS_TILES_2 = 24;
inline constexpr int SLOTS_TILEMAP_ROWS = 12;

} // namespace tavrel::Gen1Layout
