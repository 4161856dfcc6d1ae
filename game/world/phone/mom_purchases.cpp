/*
 * Decides what mom would buy with the savings she holds, without changing the state. The ordered
 * list is tried first; if its next thing is missing or too dear, a random thing is possible, but
 * only when the savings stand exactly on a trigger balance. The caller has to store the index and
 * balance that come back.
 */
#include "game/world/phone/mom_purchases.h"

#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/gen2/layout/world/services.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int LADDER = 0, RANDOM_LIST = 1;
constexpr int KIND_DOLL = 2;

// Carries the balance even in a refusal, because the search may have moved it on.
MomPurchase refusal(std::string reason, int trigger_balance) {
    MomPurchase nothing{Result::failure(std::move(reason))};
    nothing.trigger_balance = trigger_balance;
    return nothing;
}

MomPurchase bought(const Record& row, int next_index, int set, int trigger_balance) {
    return {{},
            small_int_of(row, "kind") == KIND_DOLL,
            small_int_of(row, "item"),
            small_int_of(row, "cost"),
            next_index,
            set,
            trigger_balance};
}

} // namespace

MomPurchase mom_purchase_rule(const GameData& data, const Gen2WorldState& state,
                              const Gen2WorldMap& map, std::uint32_t row) {
    const WorldValues& values = state.values();
    const int savings = state.money(WorldValues::MOMS_MONEY);
    const int index = values.mom_item_index;
    int trigger = values.mom_item_trigger_balance;

    if (!Gen2WorldPhone::map_has_phone_service(map)) {
        return refusal("phone_service_unavailable", trigger);
    }
    if (index < data.household().mom_item_count(LADDER)) {
        const Record& next = data.household().mom_item(LADDER, index);
        if (!next.empty() && savings >= small_int_of(next, "trigger")) {
            // Moves one place along the list and leaves the trigger balance as it was; set 0 marks
            // the ordered list.
            return bought(next, index + 1, 0, trigger);
        }
    }
    // Steps up to the first boundary at or above the savings. From trigger T with step M, savings
    // of T + 2M match exactly, while one more ends at T + 3M and is refused with that new balance.
    while (trigger < savings) {
        trigger += Gen2Layout::MOM_MONEY;
    }
    if (trigger != savings) {
        return refusal("mom_balance_not_on_a_boundary", trigger);
    }
    const int count = data.household().mom_item_count(RANDOM_LIST);
    const int picked = count > 0 ? static_cast<int>(row % static_cast<std::uint32_t>(count)) : 0;
    const Record& chance = data.household().mom_item(RANDOM_LIST, picked);
    // The set is counted from 1, as 0 means the ordered list. Raising the trigger by one more step
    // keeps the same savings from buying again. If the row is empty, the old balance is returned.
    return chance.empty() ? refusal("mom_items_unavailable", values.mom_item_trigger_balance)
                          : bought(chance, index, picked + 1, trigger + Gen2Layout::MOM_MONEY);
}

} // namespace tavrel
