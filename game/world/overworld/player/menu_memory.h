#pragma once

#include <optional>

#include "game/data/records/pack_place.h"

namespace tavrel {

/// Where the player left the menus. Nothing of it is saved.
struct MenuMemory {
    int start_cursor = 0;          ///< the START menu's row
    int party_cursor = 0;          ///< counted from 1; 0 at first
    int index_species = 0;         ///< whose entry was open last
    std::optional<PackPlace> pack; ///< nothing before the pack was first open

    /// After a battle the START menu, the first three pockets and the party begin anew.
    void forget_after_battle();
};

} // namespace tavrel
