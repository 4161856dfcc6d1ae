/*
 * Tests a new amount of items, money or coins against its limits and only then hands it to the
 * world state. The methods that take a delta work out the new total and pass it to the matching
 * setter, so the limits stand in one place.
 */
#include "game/world/rules/pack/inventory.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/world_state.h"

namespace tavrel {

Result Gen2WorldInventory::set_item_quantity(int item, int quantity) {
    if (data_.items().item(item).number == 0) {
        return Result::failure("unknown_item");
    }
    if (quantity < 0) {
        return Result::failure("invalid_item_quantity");
    }
    const Counts& owned = state_.values().items;
    // Only the increase needs room: going from 3 to 5 asks the pack about 2.
    if (const int more = quantity - owned.of(item); more > 0) {
        if (auto receipt = Gen2WorldPack::receive_check(data_, owned, item, more); !receipt) {
            return receipt;
        }
    }
    return state_.apply_changes({.items = {{item, quantity}}});
}

Result Gen2WorldInventory::change_item_quantity(int item, int delta) {
    const int quantity = state_.item_quantity(item) + delta;
    // Tested before the setter so that the refusal names its cause: 2 owned and a delta of -3 is a
    // shortage, not an invalid quantity.
    return quantity < 0 ? Result::failure(refusals::INSUFFICIENT_ITEM_QUANTITY)
                        : set_item_quantity(item, quantity);
}

Result Gen2WorldInventory::set_money(int account, int balance) {
    return account < 0 || balance < 0 || balance > MAX_MONEY
               ? Result::failure("invalid_money_balance")
               : state_.apply_changes({.money = {{account, balance}}});
}

Result Gen2WorldInventory::change_money(int account, int delta) {
    // Overspending needs no test here: 100 with a delta of -150 makes -50, which set_money()
    // refuses.
    return set_money(account, state_.money(account) + delta);
}

Result Gen2WorldInventory::set_coins(int balance) {
    return balance < 0 || balance > MAX_COINS ? Result::failure("invalid_coins")
                                              : state_.apply_changes({.coins = balance});
}

Result Gen2WorldInventory::change_coins(int delta) {
    // A gain beyond MAX_COINS is refused whole, not cut down to the limit.
    return set_coins(state_.coins() + delta);
}

} // namespace tavrel
