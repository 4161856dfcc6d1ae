#pragma once

#include "game/gen3/world/directions.h"

namespace tavrel {

/// How objects move by themselves, by the numbers in their templates. Those that nobody asks for by
/// name stand in a table where they are carried out.
namespace Gen3MovementTypes {

inline constexpr int FACE_NORTH = 7, FACE_SOUTH = 8, FACE_WEST = 9, FACE_EAST = 10, PLAYER = 11;
inline constexpr int BERRY_TREE = 12; ///< not in Hadrune and Wenthal
inline constexpr int TREE_DISGUISE = 57, MOUNTAIN_DISGUISE = 58, BURIED = 63, INVISIBLE = 76;

constexpr bool is_disguise(int type) {
    return type == TREE_DISGUISE || type == MOUNTAIN_DISGUISE;
}

/// Keeps an object looking that way.
constexpr int facing(Gen3Direction direction) {
    constexpr int TYPES[] = {FACE_SOUTH, FACE_SOUTH, FACE_NORTH, FACE_WEST, FACE_EAST,
                             FACE_SOUTH, FACE_SOUTH, FACE_NORTH, FACE_NORTH};
    return TYPES[direction];
}

} // namespace Gen3MovementTypes

/// What the player has just begun, for objects that copy it.
namespace Gen3Copied {
inline constexpr int FACE = 1, WALK = 2, WALK_FAST = 3, JUMP_FAR = 8;
}

/// Which of the four sequences of a movement shows a direction.
constexpr int anim_offset(Gen3Direction direction) {
    constexpr int OFFSETS[] = {0, 0, 1, 2, 3, 0, 0, 1, 1};
    return OFFSETS[direction];
}

} // namespace tavrel
