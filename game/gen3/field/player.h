#pragma once

#include "game/gen3/world/directions.h"

namespace tavrel {

/// How the player is getting on, for all who deal with it: see Gen3Avatar.
namespace Gen3Player {

enum class Tile {
    NOT_MOVING,
    TRANSITION, ///< between two cells
    CENTER      ///< has just arrived on a cell, or has just turned
};

enum class Running { NOT_MOVING, TURN_DIRECTION, MOVING };

} // namespace Gen3Player

/// Where held keys point: one way at a time.
constexpr Gen3Direction gen3_pad_direction(int keys) {
    return (keys & Gen3Key::UP) != 0      ? NORTH
           : (keys & Gen3Key::DOWN) != 0  ? SOUTH
           : (keys & Gen3Key::LEFT) != 0  ? WEST
           : (keys & Gen3Key::RIGHT) != 0 ? EAST
                                          : NOWHERE;
}

} // namespace tavrel
