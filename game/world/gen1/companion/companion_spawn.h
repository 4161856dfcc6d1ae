#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

/// Where the companion appears on a map, seen from the player. Saved games hold these numbers;
/// any other means: to his right.
enum CompanionSpawn {
    SPAWN_ON_PLAYER = 0,
    SPAWN_RIGHT = 1,
    SPAWN_BEHIND = 2,
    SPAWN_ON_PLAYER_DOWN = 3,
    SPAWN_BELOW = 4,
    SPAWN_ABOVE = 5,
    SPAWN_LEFT = 6,
    SPAWN_IN_FRONT = 7,
};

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
