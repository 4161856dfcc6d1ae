#pragma once

#include <optional>
#include <vector>

namespace tavrel {

/// Where the player left the menus. Nothing of it is saved.
struct MenuMemory {
    struct Pack {
        int pocket = 0;
        std::vector<int> cursors, scroll; ///< by pocket
        bool operator==(const Pack&) const = default;
    };

    int party_cursor = 0;
    std::optional<Pack> pack; ///< nothing before the pack was first open

    /// After a battle the first three pockets begin anew, and the party too.
    void forget_after_battle();
};

} // namespace tavrel
