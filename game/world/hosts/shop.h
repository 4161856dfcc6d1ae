#pragma once

#include "game/world/hosts/host_world.h"
#include "game/world/rules/pack/mart.h"
#include "game/world/script/requests.h"

namespace tavrel {

namespace refusals {
inline constexpr char INSUFFICIENT_MONEY[] = "insufficient_money",
                      INSUFFICIENT_COINS[] = "insufficient_coins", PACK_FULL[] = "pack_full",
                      BARGAIN_ITEM_SOLD_OUT[] = "bargain_item_sold_out";
} // namespace refusals

/// Buying and selling. Goods and money change hands together, or not at all.
namespace Shop {

struct Deal : Result {
    int total = 0;   ///< paid or received
    int balance = 0; ///< what the player has then
    int owned = 0;   ///< of the item
};

/// Refused with "insufficient_money", "item_stack_full", "pocket_full", "bargain_item_sold_out"...
/// A bargain closes the shop until tomorrow.
Deal purchase(const HostWorld& host, Gen2WorldMart::Mart& mart, int item, int quantity = 1);

Deal sell(const HostWorld& host, int item, int quantity = 1);

/// A drink from the machine. It wants to see 200, whatever the drink costs.
Deal vend(const HostWorld& host, int item, int price);

/// A machine or a creature for coins: "insufficient_coins", "pack_full" for a machine, anything
/// else for a creature that cannot be given. It is stored together with the coins that are left.
Result buy_prize(const HostWorld& host, const requests::Prize::Row& prize, bool machine);

} // namespace Shop

/// The player's room: sets a decoration up or puts one away. `text` is what the player reads.
struct Decorated : Result {
    bool changed = false;
    std::string text;
};
Decorated apply_decoration(const HostWorld& host, int decoration, std::string_view side = {});

/// Hands nuts to the ball maker, whose script then goes on; item 0 hands over none.
HostAnswer hand_over_nutrelles(const HostWorld& host, int item, int quantity);

} // namespace tavrel
