#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "game/data/records/map_place.h"

namespace tavrel {

class Gen2WorldFishing;
struct Gen2WorldMap;

/// What the overworld remembers for its wild encounters. What is saved of them stands in the
/// world's state.
struct EncounterState {
    std::unique_ptr<Gen2WorldFishing> fishing; ///< never null

    /// The landmark in which the one-catch challenge allows a catch now, -1 for none.
    int brennock_area_open = -1;

    /// The cells to which the player can walk from where he stands.
    struct Reach {
        const Gen2WorldMap* map = nullptr; ///< for which it was made, like the next
        int block_revision = -1;
        Cell origin{-1, -1};
        std::vector<std::uint8_t> cells; ///< 1 where he can get, by cell
        int revision = 0;                ///< rises with every new walk
    } reach;
};

} // namespace tavrel
