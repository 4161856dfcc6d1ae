/*
 * Decides whether more of an item fits into the pack, and names the pocket for texts.
 * receive_check only judges: it returns a Receipt with the reason for a refusal, and adding the
 * item is left to the caller. Limits come from the table below or, where all pockets share one,
 * from PackHabits.
 */
#include "game/world/rules/pack/pack_rules.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/rules/pack/pack_habits.h"

namespace tavrel::Gen2WorldPack {

namespace {

struct PocketRow {
    int capacity;
    std::string_view name;
};
// Indexed by pocket number. Row 0 serves for numbers outside 1 to 4, so a pocket added by a mod
// has no limit on its entries.
constexpr PocketRow POCKETS[] = {
    {-1, "PACK"}, {20, "ITEM POCKET"}, {25, "KEY POCKET"}, {12, "BALL POCKET"}, {-1, "TM POCKET"}};

const PocketRow& row_of(int pocket) {
    return POCKETS[pocket > 0 && pocket < static_cast<int>(std::size(POCKETS)) ? pocket : 0];
}

// Takes and returns the whole derived result, so that fields already filled in survive the
// refusal.
template <typename Refusal>
Refusal refused(Refusal refusal, const char* reason) {
    refusal.ok = false;
    refusal.reason = reason;
    return refusal;
}

} // namespace

int pocket_capacity(int pocket) {
    return row_of(pocket).capacity;
}

std::string_view source_pocket_name(const GameData& data, int item) {
    // With a single pocket there is nothing to tell apart, so row 0 gives the name "PACK".
    const bool one_for_all = PackHabits::of(data).pockets.size() == 1;
    return row_of(one_for_all ? 0 : data.items().item(item).pocket).name;
}

Receipt receive_check(const GameData& data, const Counts& owned, int item, int quantity) {
    const Item& received = data.items().item(item);
    const int held = owned.of(item);
    Receipt receipt;
    receipt.quantity = held + quantity;
    if (received.number == 0) {
        return refused(receipt, "unknown_item");
    }
    if (quantity <= 0) {
        return refused(receipt, "invalid_item_quantity");
    }
    if (receipt.quantity > MAX_ITEM_STACK) {
        // With 95 held and 10 more offered, 105 is over 99 and available becomes 4.
        receipt.available = MAX_ITEM_STACK - held;
        return refused(receipt, refusals::ITEM_STACK_FULL);
    }
    const int shared = PackHabits::of(data).capacity;
    const int capacity = shared > 0 ? shared : pocket_capacity(received.pocket);
    // An item that is already held needs no new entry, so even a full pocket takes more of it.
    if (held > 0 || capacity < 0) {
        return receipt;
    }
    int entries = 0;
    for (const auto& other : owned) {
        // Counts different items, not their quantities: 20 kinds fill a pocket of 20, however many
        // there are of each.
        entries += shared > 0 || data.items().item(other.number).pocket == received.pocket;
    }
    return entries < capacity ? receipt : refused(receipt, refusals::POCKET_FULL);
}

std::string_view coin_game_refusal_line(int coins, int coin_cases) {
    // The coins are checked first, so a player with neither coins nor case hears about the coins.
    return coins <= 0        ? "You have no coins."
           : coin_cases <= 0 ? "You don't have a\nCOIN CASE."
                             : std::string_view();
}

} // namespace tavrel::Gen2WorldPack
