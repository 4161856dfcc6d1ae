#pragma once

#include "game/world/overworld/people/gen1_companion.h"

namespace tavrel {

struct Warped {
    bool from_outside = false;
    bool to_last_map = false; ///< out of a house, to wherever it was entered
    int destination = 0, map_left = 0;
    int facing = 0;
};
CompanionSpawn spawn_after_warp(const Warped& warped);

Cell spawn_cell(int spawn, Cell player, int player_facing);

/// Where it looks there.
int spawn_facing(int spawn, int player_facing, int otherwise);

} // namespace tavrel
