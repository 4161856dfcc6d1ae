#pragma once

namespace tavrel {

/// The ways on the third generation's field, as its tables number them; y grows southward. Reads as
/// an int: tables are indexed by it, and families of four rows begin with SOUTH.
enum Gen3Direction : int {
    NOWHERE,
    SOUTH,
    NORTH,
    WEST,
    EAST,
    SOUTH_WEST,
    SOUTH_EAST,
    NORTH_WEST,
    NORTH_EAST
};

/// NOWHERE for a number that is no direction.
constexpr Gen3Direction gen3_direction(int number) {
    return number >= SOUTH && number <= NORTH_EAST ? static_cast<Gen3Direction>(number) : NOWHERE;
}

/// One of the four ways to a neighbour, no diagonal.
constexpr bool is_straight(Gen3Direction direction) {
    return direction >= SOUTH && direction <= EAST;
}

constexpr Gen3Direction opposite(Gen3Direction direction) {
    constexpr Gen3Direction OPPOSITES[] = {NOWHERE,    NORTH,      SOUTH,      EAST,      WEST,
                                           NORTH_EAST, NORTH_WEST, SOUTH_EAST, SOUTH_WEST};
    return OPPOSITES[direction];
}

/// Where a connection leads, and on which side of its map a cell of the margin lies. The first four
/// are numbered like the directions; the last two are no diagonals.
enum class Gen3Side { INVALID = -1, NONE, SOUTH, NORTH, WEST, EAST, DIVE, EMERGE };

/// The handheld's key bits.
namespace Gen3Key {
inline constexpr int A = 1, B = 2, SELECT = 4, START = 8, RIGHT = 16, LEFT = 32, UP = 64,
                     DOWN = 128;
} // namespace Gen3Key

} // namespace tavrel
