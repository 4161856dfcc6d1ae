/*
 * Holds the choice of nutrelles from the bag as a small state machine: a list, in one profile also
 * a number, then the result. The list is gathered once, at construction, and has one row more than
 * it has entries, for leaving. The caller moves and chooses, answers the number if it is asked
 * for, and reads item and quantity when the phase is DONE. Leaving gives 0 for both.
 */
#include "game/world/menus/talks/nutrelle_selection.h"

#include "game/core/wrapped.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/rules/pack/nutrelles.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int MENU_HEIGHT = 4;

} // namespace

std::vector<Gen2WorldNutrelle::Entry> Gen2WorldNutrelle::find_in_bag(const GameData& data,
                                                                     const Gen2WorldState& state) {
    // The order is that of the NUTRELLES table, not that of the bag.
    std::vector<Entry> entries;
    for (const Nutrelle& nutrelle : NUTRELLES) {
        if (const int held = state.item_quantity(nutrelle.item); held > 0) {
            entries.push_back({nutrelle.item, nutrelle.ball, data.items().item(nutrelle.item).name,
                               std::min(held, Gen2WorldPack::MAX_ITEM_STACK)});
        }
    }
    return entries;
}

Gen2WorldNutrelle::Gen2WorldNutrelle(const GameData& data, const Gen2WorldState& state)
    : one_at_a_time_(!data.is_quenloe_profile()), entries_(find_in_bag(data, state)) {
    // With nothing to offer, the phase is DONE from the start.
    if (entries_.empty()) {
        leave();
    }
}

int Gen2WorldNutrelle::visible_rows() const {
    return one_at_a_time_ ? rows() : std::min(rows(), MENU_HEIGHT);
}

const Gen2WorldNutrelle::Entry* Gen2WorldNutrelle::selected_entry() const {
    const int index = scroll_ + cursor_;
    return index < static_cast<int>(entries_.size()) ? &entries_[index] : nullptr;
}

void Gen2WorldNutrelle::move(int steps) {
    if (one_at_a_time_) {
        // scroll_ stays 0 in this mode, so the cursor alone is the index.
        cursor_ = wrapped(cursor_ + steps, rows());
        return;
    }
    const int index = std::clamp(scroll_ + cursor_ + steps, 0, rows() - 1);
    // Scrolls just far enough to keep the row in sight. With 7 rows, 4 of them visible, scroll 0
    // and index 4, the range is 1 to 4, so the scroll becomes 1 and the cursor 3.
    scroll_ = std::clamp(scroll_, index - visible_rows() + 1, index);
    cursor_ = index - scroll_;
}

void Gen2WorldNutrelle::choose() {
    const Entry* entry = selected_entry();
    if (!entry) {
        leave();
    } else if (one_at_a_time_) {
        finish(entry->item, 1);
    } else {
        phase_ = Phase::SELECT_QUANTITY;
    }
}

void Gen2WorldNutrelle::leave() {
    finish(0, 0);
}

void Gen2WorldNutrelle::choose_quantity(int quantity) {
    if (quantity > 0) {
        // Needs an entry under the cursor, which choose() makes sure of before it asks for the
        // number.
        finish(selected_entry()->item, quantity);
    } else {
        phase_ = Phase::SELECT_NUTRELLE;
    }
}

void Gen2WorldNutrelle::finish(int item, int quantity) {
    item_ = item;
    quantity_ = quantity;
    phase_ = Phase::DONE;
}

} // namespace tavrel
