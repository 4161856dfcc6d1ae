#pragma once

#include <optional>
#include <string>

#include "game/world/overworld/player/player.h"
#include "game/world/state/world_records.h"

namespace tavrel {

/// What only first-generation games keep about the overworld. The steps of their scripts belong to
/// Gen1Scripts.
struct Gen1State {
    Gen1Walk walk;

    int last_map = 0;          ///< the last one under the open sky
    int last_blackout_map = 0; ///< the town to which whoever faints returns
    int palette_offset = 0;    ///< by which a dark cave is faded

    std::optional<Gen1Fossil> fossil; ///< that is being revived

    /// How the current map was reached: warps count from 0.
    struct WarpedFrom {
        int warp = 0, map = 0;
    };
    std::optional<WarpedFrom> warped_from;
    std::optional<WarpedFrom> lift; ///< in a lift: where its first warp leads instead
    int destination_warp = -1;
    int warps_dropped = 0; ///< of the map's warps, the last ones that its scripts took away

    int map_load_pending = 0; ///< the map's load script has to run: a mask of reasons

    // Marks that end with the map.
    bool gym_leader = false;
    bool companion_script_active = false;
    bool pushed_boulder = false;
};

} // namespace tavrel
