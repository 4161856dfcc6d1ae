#pragma once

#include <string>
#include <string_view>

#include "game/core/numbers.h"
#include "game/core/result.h"

namespace tavrel {

namespace refusals {
inline constexpr char ITEM_STACK_FULL[] = "item_stack_full", POCKET_FULL[] = "pocket_full";
} // namespace refusals

class GameData;

/// What the pack can hold, and in which pocket. Mods may add pockets of their own.
namespace Gen2WorldPack {

enum Pocket { POCKET_ITEM = 1, POCKET_KEY_ITEM = 2, POCKET_BALL = 3, POCKET_TM_HM = 4 };

inline constexpr int MAX_ITEM_STACK = 99;
inline constexpr int ITEM_COIN_CASE = 54;

int pocket_capacity(int pocket); ///< different items; -1: any number

/// "BALL POCKET", as texts call the pocket of an item.
std::string_view source_pocket_name(const GameData& data, int item);

struct Receipt : Result {
    int quantity = 0;  ///< held afterwards
    int available = 0; ///< "item_stack_full": how many more would fit
};

/// Whether somebody who owns these items can take more of one.
Receipt receive_check(const GameData& data, const Counts& owned, int item, int quantity);

/// Why nobody lets the player play for coins; empty if they do.
std::string_view coin_game_refusal_line(int coins, int coin_cases);

} // namespace Gen2WorldPack

} // namespace tavrel
