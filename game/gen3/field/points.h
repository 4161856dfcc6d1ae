#pragma once

#include "game/core/picture.h"
#include "game/data/records/map_place.h"
#include "game/gen3/world/directions.h"
#include "game/gen3/world/wrapping.h"

/// Places and ways on the third generation's field. Cells count from the corner of the map grid,
/// points in pixels.
namespace tavrel {

inline constexpr int CELL_PIXELS = 16;

constexpr Point operator+(Point one, Point other) {
    return {one.x + other.x, one.y + other.y};
}
constexpr Point operator-(Point one, Point other) {
    return {one.x - other.x, one.y - other.y};
}
constexpr Point operator*(Point point, int times) {
    return {point.x * times, point.y * times};
}

/// Each part cut to 16 bits, with its sign.
constexpr Point signed16(Point point) {
    return {signed16(point.x), signed16(point.y)};
}

/// The corner of a cell.
constexpr Point pixels_of(Cell cell) {
    return {cell.x * CELL_PIXELS, cell.y * CELL_PIXELS};
}

/// The way to the next cell.
constexpr Cell step_of(Gen3Direction direction) {
    constexpr Cell STEPS[] = {{0, 0},  {0, 1}, {0, -1},  {-1, 0}, {1, 0},
                              {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    return STEPS[direction];
}

/// The neighbour of a cell; coordinates wrap at 16 bits.
constexpr Cell next_cell(Cell cell, Gen3Direction direction) {
    const Cell next = cell + step_of(direction);
    return {signed16(next.x), signed16(next.y)};
}

} // namespace tavrel
