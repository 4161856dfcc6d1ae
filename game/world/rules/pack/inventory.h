#pragma once

#include <vector>

#include "game/core/result.h"
#include "game/data/records/coin_case.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/state/world_values.h"

namespace tavrel {

namespace refusals {
inline constexpr char INSUFFICIENT_ITEM_QUANTITY[] = "insufficient_item_quantity";
} // namespace refusals

class Gen2WorldState;

/// What the player carries, changed within the game's limits. A change that breaks one is refused
/// as a whole.
class Gen2WorldInventory {
public:
    static constexpr int MAX_MONEY = WorldValues::MAX_BALANCE;

    Gen2WorldInventory(const GameData& data, Gen2WorldState& state) : data_(data), state_(state) {}

    /// More of an item needs room in the pack; less does not.
    Result set_item_quantity(int item, int quantity);
    Result change_item_quantity(int item, int delta);

    Result set_money(int account, int balance);
    Result change_money(int account, int delta);

    Result set_coins(int balance);
    Result change_coins(int delta);

private:
    const GameData& data_;
    Gen2WorldState& state_;
};

} // namespace tavrel
