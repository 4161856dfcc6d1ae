#pragma once

namespace tavrel {

/// What keeps an object or the player from entering a cell. Callers compare ranges of the values.
enum class Gen3Collision {
    NONE,
    OUTSIDE_RANGE, ///< the object does not walk that far
    IMPASSABLE,
    ELEVATION_MISMATCH,
    OBJECT_EVENT,

    // Only for the player.
    STOP_SURFING, ///< the dismount has begun
    LEDGE_JUMP,
    PUSHED_BOULDER, ///< the push has begun
    ROTATING_GATE,
    DIRECTIONAL_STAIR_WARP = ROTATING_GATE, ///< Hadrune and Wenthal, which have no gates
    WHEELIE_HOP,
    ISOLATED_VERTICAL_RAIL,
    ISOLATED_HORIZONTAL_RAIL,
    VERTICAL_RAIL,
    HORIZONTAL_RAIL,
    CRACKED_ICE ///< for bikes in Hadrune and Wenthal
};

} // namespace tavrel
