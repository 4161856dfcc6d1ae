#pragma once

#include "game/world/hosts/host_world.h"

namespace tavrel {

namespace refusals {
inline constexpr char ALREADY_HOLDING[] = "already_holding", HOLDING_MAIL[] = "holding_mail",
                      CANNOT_HOLD_EGG[] = "cannot_hold_egg",
                      ITEM_CANNOT_BE_HELD[] = "item_cannot_be_held", BAG_FULL[] = "bag_full",
                      NOT_HOLDING[] = "not_holding",
                      ITEM_CANNOT_BE_REGISTERED[] = "item_cannot_be_registered";
} // namespace refusals

/// What the player does to the pack and to what the party holds. Either all of it happens, in the
/// world and in the save, or nothing; the reason then says why.
namespace Gen2WorldBagHost {

Result toss(const HostWorld& host, int item, int quantity = 1);

struct Given : Result {
    int held = 0; ///< what the member held before, 0 for nothing
};

/// Gives a member something to hold. A letter must have been written. What it holds already is only
/// taken if `swap` says so: "already_holding" asks.
Given give_to_party(const HostWorld& host, int item, int party_index, bool swap = false,
                    std::optional<Gen2SaveMail> mail = {});

/// The refusal that giving would meet, before a letter is written.
Given give_check(const HostWorld& host, int item, int party_index, bool swap = false);

/// Back into the pack. A letter is lost.
Given take_from_party(const HostWorld& host, int party_index);

/// Puts an item on the SELECT button.
Result register_item(const HostWorld& host, int item);

/// The item there, or 0. One that is gone from the pack leaves the button.
int registered_item(const GameData& data, Gen2WorldState& state);

/// A press of SELECT while the player sorts a pocket, or the PC: picks up the row under the cursor,
/// or puts down the held one. Answers whether the items' order has changed.
bool sort_items(const HostWorld& host, const std::vector<int>& items, int cursor, int& held,
                bool pc = false);

/// The same for the rows of a list.
template <typename Row>
bool sort_rows(const HostWorld& host, const std::vector<Row>& rows, int cursor, int& held,
               bool pc = false) {
    std::vector<int> items;
    for (const Row& row : rows) {
        items.push_back(row.item);
    }
    return sort_items(host, items, cursor, held, pc);
}

} // namespace Gen2WorldBagHost

} // namespace tavrel
