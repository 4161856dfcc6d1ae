/*
 * Sorts an item into one of three battle menu codes by looking it up in the item tables.
 */
#include "game/gen1/layout/items.h"

#include "game/import/layout/shared_content.h"

namespace tavrel::Gen1Layout {

int item_battle_menu(int item) {
    if (lists(BALL_ITEMS, item) || has_key(ITEM_X_STATS, item) ||
        has_key(ITEM_X_SUBSTATUSES, item) || item == ITEM_VELL_DOLL || item == ITEM_VELL_FLUTE) {
        return SharedContent::ITEMMENU_CLOSE;
    }
    if (has_key(ITEM_HEAL_AMOUNTS, item) || has_key(ITEM_STATUS_MASKS, item) ||
        has_key(ITEM_PP_RESTORE, item) || item == ITEM_REVIVE || item == ITEM_MAX_REVIVE) {
        return SharedContent::ITEMMENU_PARTY;
    }
    // Whatever neither test finds ends here, be it 79 or a number that is no item.
    return SharedContent::ITEMMENU_NOUSE;
}

} // namespace tavrel::Gen1Layout
