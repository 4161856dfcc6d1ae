#pragma once

#include <compare>

namespace tavrel {

/// A map by its group and number; both -1 for none.
struct MapId {
    int group = -1, number = -1;
    auto operator<=>(const MapId&) const = default;
};

/// A cell of a map, or the way from one cell to another. One step crosses a cell; (0, 0) is the top
/// left, y grows downwards.
struct Cell {
    int x = 0, y = 0;
    auto operator<=>(const Cell&) const = default;

    constexpr Cell operator+(Cell other) const { return {x + other.x, y + other.y}; }
    constexpr Cell operator-(Cell other) const { return {x - other.x, y - other.y}; }
    constexpr Cell operator-() const { return {-x, -y}; }
    constexpr Cell operator*(int times) const { return {x * times, y * times}; }
    constexpr Cell& operator+=(Cell other) { return *this = *this + other; }
    constexpr Cell& operator-=(Cell other) { return *this = *this - other; }
};

/// Directions are the ways to the four neighbours.
inline constexpr Cell NO_DIRECTION{0, 0}, UP{0, -1}, DOWN{0, 1}, LEFT{-1, 0}, RIGHT{1, 0};

/// Facings, as scripts and stored games number them.
inline constexpr int FACING_DOWN = 0, FACING_UP = 1, FACING_LEFT = 2, FACING_RIGHT = 3;

/// The directions by their facings; also the order in which directions are numbered elsewhere.
inline constexpr Cell DIRECTIONS[] = {DOWN, UP, LEFT, RIGHT};

/// Any number that is no facing looks down.
constexpr Cell direction_of(int facing) {
    return facing >= FACING_DOWN && facing <= FACING_RIGHT ? DIRECTIONS[facing] : DOWN;
}

/// The facing of one of the four directions, the fallback for anything else.
constexpr int facing_of(Cell direction, int fallback = -1) {
    for (int facing = FACING_DOWN; facing <= FACING_RIGHT; ++facing) {
        if (DIRECTIONS[facing] == direction) {
            return facing;
        }
    }
    return fallback;
}

/// Half of a coordinate, rounded towards minus infinity: the block that a cell lies in.
constexpr int block_of(int coordinate) {
    return coordinate >> 1;
}
constexpr Cell block_of(Cell cell) {
    return {block_of(cell.x), block_of(cell.y)};
}

/// Where in its block a cell lies, each coordinate 0 or 1.
constexpr Cell place_in_block(Cell cell) {
    return {cell.x & 1, cell.y & 1};
}

} // namespace tavrel
