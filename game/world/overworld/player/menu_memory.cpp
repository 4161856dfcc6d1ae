/*
 * Sets the remembered menu places back after a battle; index_species and the later pockets keep
 * theirs.
 */
#include "game/world/overworld/player/menu_memory.h"

#include <algorithm>

namespace tavrel {

void MenuMemory::forget_after_battle() {
    constexpr std::size_t POCKETS_RESET_BY_BATTLE = 3;
    start_cursor = party_cursor = 0;
    if (!pack) {
        return;
    }
    pack->pocket = 0;
    for (std::vector<int>* list : {&pack->cursors, &pack->scroll}) {
        // A shorter list is cleared to its end.
        std::fill_n(list->begin(), std::min(list->size(), POCKETS_RESET_BY_BATTLE), 0);
    }
}

} // namespace tavrel
