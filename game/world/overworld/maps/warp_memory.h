#pragma once

#include <optional>

#include "game/world/state/warp_point.h"

namespace tavrel {

/// Where the player can return to. The first three are saved.
struct WarpMemory {
    MapId last_spawn_map; ///< from which a healing centre was last entered: whoever faints wakes up
                          ///< there

    std::optional<WarpPoint> dig;    ///< the last warp from the open sky into a building or a cave
    std::optional<WarpPoint> backup; ///< the last one to a warp that leads back

    bool contest_abort_pending = false; ///< see take_contest_abort()
};

/// An escape that waits for its text to be read.
struct PendingEscape {
    enum Kind { TELEPORT, DIG, ESCAPE_ROPE } kind = TELEPORT;
    int spawn = -1;      ///< the place to arrive at; -1 for the warp in WarpMemory::dig
    int wall_event = -1; ///< the flag of the wall that an escape rope opened
    bool operator==(const PendingEscape&) const = default;
};

} // namespace tavrel
