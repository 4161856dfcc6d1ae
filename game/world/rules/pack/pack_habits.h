#pragma once

#include <array>
#include <span>

#include "game/world/rules/pack/pack_actions.h"

namespace tavrel::Gen2WorldPack {

/// In what the generations carry and use items differently.
struct PackHabits {
    static const PackHabits& of(const GameData& data);

    // The pack

    std::span<const int> pockets;    ///< as the player turns them over
    int capacity;                    ///< for all pockets together; 0: each has its own
    std::span<const Action> actions; ///< that every item offers; none: as it allows
    bool sorting_exchanges;          ///< two rows; otherwise one moves between others

    // Use on the map

    struct FieldItem {
        FieldEffect effect;
        int item;
    };
    std::span<const FieldItem> field_items; ///< but for the rods
    std::array<int, 3> rods;                ///< from the worst
    bool repels_replace_each_other;         ///< otherwise the next one waits
};

} // namespace tavrel::Gen2WorldPack
