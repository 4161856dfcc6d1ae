#pragma once

#include "game/gen3/gen3_group.h"
#include "game/gen3/world/directions.h"

namespace tavrel {

/// What the ground of a cell does: the low eight bits of its metatile's behaviour. The groups of
/// editions share the table and use some of its numbers differently; what has a group's name here
/// means something else, or nothing, in the others.
namespace Gen3Behavior {

inline constexpr int MASK = 255;

inline constexpr int TALL_GRASS = 2, TOLQUAY_LONG_GRASS = 3, TOLQUAY_DEEP_SAND = 6,
                     TOLQUAY_SHORT_GRASS = 7, TOLQUAY_LONG_GRASS_EDGE = 9, NO_RUNNING = 10,
                     WATERFALL = 19, PUDDLE = 22, TOLQUAY_ICE = 32, SAND = 33, HAWE_ICE = 35,
                     TOLQUAY_ASH_GRASS = 36, HAWE_CRACKED_ICE = 39, HOT_SPRING = 40,
                     HAWE_ROCK_STAIRS = 42, HAWE_STOP_SPINNING = 88, WARP_STAIRS = 96,
                     WARP_LADDER = 97, HAWE_HOLE = 102, WARP_DOOR = 105, ESCALATOR_UP = 106,
                     ESCALATOR_DOWN = 107, COUNTER = 128, HAWE_GRASS = 209,
                     TOLQUAY_BUMPY_SLOPE = 209;

/// A ledge that is jumped in its own direction.
constexpr Gen3Direction ledge(int behavior) {
    constexpr Gen3Direction LEDGES[] = {EAST, WEST, NORTH, SOUTH};
    return behavior >= 56 && behavior <= 59 ? LEDGES[behavior - 56] : NOWHERE;
}

/// An arrow at the edge of a map: who stands on it and presses this way leaves.
constexpr Gen3Direction arrow_warp(int behavior, Gen3Group group) {
    constexpr Gen3Direction ARROWS[] = {EAST, WEST, NORTH, SOUTH};
    if (behavior >= 98 && behavior <= 101) {
        return ARROWS[behavior - 98];
    }
    if (is_tolquay(group)) {
        return behavior == 109 || behavior == 28 ? SOUTH : behavior == 27 ? NORTH : NOWHERE;
    }
    return NOWHERE;
}

/// Stairs at the side of a room, taken like an arrow: only Hadrune and Wenthal have them.
constexpr Gen3Direction stair_warp(int behavior, Gen3Group group) {
    if (is_tolquay(group) || behavior < 108 || behavior > 111) {
        return NOWHERE;
    }
    return behavior % 2 != 0 ? WEST : EAST;
}

/// Grass that hides feet and creatures: tall grass and, where it grows, long grass.
constexpr bool is_grass(int behavior, Gen3Group group) {
    return behavior == TALL_GRASS ||
           behavior == (is_tolquay(group) ? TOLQUAY_LONG_GRASS : HAWE_GRASS);
}

/// Water, and ice, that show what is above them.
constexpr bool is_water_mirror(int behavior, Gen3Group group) {
    return behavior == 16 || behavior == PUDDLE || behavior == 26 ||
           (is_tolquay(group) ? behavior == 20 || behavior == 43 : behavior == 27);
}
constexpr bool is_ice_mirror(int behavior, Gen3Group group) {
    return behavior == (is_tolquay(group) ? TOLQUAY_ICE : HAWE_ICE);
}

} // namespace Gen3Behavior

} // namespace tavrel
