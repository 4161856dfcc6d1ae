/*
 * Finds which table routine lies at an offset, and what a hidden coin's argument is worth.
 */
#include "game/gen1/layout/field/hidden_objects.h"

#include "game/gen1/layout/items.h"
#include "game/gen1/layout/script/address_names.h"

namespace tavrel::Gen1Layout {

std::string_view hidden_routine(const LayoutProfile& layout, int offset) {
    for (const std::string_view name : HIDDEN_TABLE_ROUTINES) {
        const int place = place_named(layout, name);
        // A place of 0 or less never matches, not even an equal offset.
        if (place > 0 && place == offset) {
            return name;
        }
    }
    return {};
}

int hidden_coin_amount(int argument) {
    // ITEM_COIN + 40 gives 20 coins, ITEM_COIN + 30 has no row and gives 100.
    return value_for(HIDDEN_COIN_AMOUNTS, argument - ITEM_COIN, HIDDEN_COIN_DEFAULT);
}

} // namespace tavrel::Gen1Layout
