/*
 * Decides whether an object may step into a cell. Four tests look at its range, the ground and its
 * closed sides, the height and the other objects. One entry stops at the first obstacle in that
 * order, the other runs all four and packs the results into bits. Both leave the object as it is;
 * the elevation is written by a separate call, and the height tests rely on what that call left
 * behind.
 */
#include "game/gen3/field/objects/collisions.h"

#include <algorithm>
#include <cstdlib>

#include "game/core/numbers.h"

namespace tavrel {

namespace {

constexpr int MULTI_LEVEL = 15; ///< the elevation of a cell that belongs to all

// Behaviours that close a side of their cell, by that side.
constexpr int SOUTH_CLOSED[] = {51, 54, 55}, NORTH_CLOSED[] = {50, 52, 53},
              WEST_CLOSED[] = {49, 53, 55}, EAST_CLOSED[] = {48, 52, 54};

// The same in Tolquay.
constexpr int VERTICAL_CLOSED = 192, HORIZONTAL_CLOSED[] = {190, 193};

// The side belongs to the cell that has the behaviour, not to the mover. Someone who enters a cell
// while walking north comes through its south side.
bool closes(int behavior, Gen3Direction side, Gen3Group group) {
    switch (side) {
        case SOUTH:
            return is_one_of(behavior, SOUTH_CLOSED) ||
                   (is_tolquay(group) && behavior == VERTICAL_CLOSED);
        case NORTH:
            return is_one_of(behavior, NORTH_CLOSED) ||
                   (is_tolquay(group) && behavior == VERTICAL_CLOSED);
        case WEST:
            return is_one_of(behavior, WEST_CLOSED) ||
                   (is_tolquay(group) && is_one_of(behavior, HORIZONTAL_CLOSED));
        case EAST:
            return is_one_of(behavior, EAST_CLOSED) ||
                   (is_tolquay(group) && is_one_of(behavior, HORIZONTAL_CLOSED));
        default:
            return false;
    }
}

// Each axis is measured from the initial cell, and a range of 0 sets no limit on its axis. With
// range.x 2 and an initial x of 10, cells 8 to 12 pass and 13 does not.
bool is_outside_range(const Gen3Object& object, Cell cell) {
    const Cell range = object.movement_range, way = cell - object.initial;
    return (range.x != 0 && std::abs(way.x) > range.x) ||
           (range.y != 0 && std::abs(way.y) > range.y);
}

// A step crosses two sides, that of the cell being left and the opposite one of the cell being
// entered, and either can stop it. The object that the camera tracks also needs the camera to be
// able to follow.
bool is_impassable(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell,
                   Gen3Direction direction) {
    const Gen3MapGrid& grid = *stage.camera->grid;
    return grid.collision_at(cell) != 0 || grid.side_at(cell) == Gen3Side::INVALID ||
           closes(object.current_behavior, direction, stage.group) ||
           closes(grid.behavior_at(cell), opposite(direction), stage.group) ||
           (object.tracked_by_camera && !stage.camera->can_move(direction));
}

// Elevation 0 fits everything, whether the object or the cell has it. An object at 3 may enter
// cells of 0, 3 and 15, but not one of 4.
bool is_at_another_height(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell) {
    const int elevation = stage.camera->grid->elevation_at(cell);
    return object.current_elevation != 0 && elevation != 0 && elevation != MULTI_LEVEL &&
           elevation != object.current_elevation;
}

// A cell that another object is just leaving still counts as its own, through previous. Two
// objects share a cell only if both elevations are other than 0 and differ.
bool is_taken(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell) {
    return std::ranges::any_of(stage.objects, [&](const Gen3Object& other) {
        return other.active && &other != &object &&
               (other.current == cell || other.previous == cell) &&
               (other.current_elevation == 0 || object.current_elevation == 0 ||
                other.current_elevation == object.current_elevation);
    });
}

} // namespace

Gen3Collision Gen3Collisions::at(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell,
                                 Gen3Direction direction) {
    if (!is_straight(direction)) {
        return Gen3Collision::IMPASSABLE;
    }
    return is_outside_range(object, cell)                  ? Gen3Collision::OUTSIDE_RANGE
           : is_impassable(stage, object, cell, direction) ? Gen3Collision::IMPASSABLE
           : is_at_another_height(stage, object, cell)     ? Gen3Collision::ELEVATION_MISMATCH
           : is_taken(stage, object, cell)                 ? Gen3Collision::OBJECT_EVENT
                                                           : Gen3Collision::NONE;
}

int Gen3Collisions::flags_at(const Gen3ObjectStage& stage, const Gen3Object& object, Cell cell,
                             Gen3Direction direction) {
    if (!is_straight(direction)) {
        return 1 << 1;
    }
    // Each bit is 1 shifted by the matching Gen3Collision value less one: 1 range, 2 impassable, 4
    // elevation, 8 object. A cell out of range with somebody on it gives 9.
    return is_outside_range(object, cell) | is_impassable(stage, object, cell, direction) << 1 |
           is_at_another_height(stage, object, cell) << 2 | is_taken(stage, object, cell) << 3;
}

void Gen3Collisions::update_elevation(const Gen3ObjectStage& stage, Gen3Object& object) {
    const Gen3MapGrid& grid = *stage.camera->grid;
    const int elevation = grid.elevation_at(object.current);
    // The previous cell counts too, so the old height holds on a cell of 15 and also during the
    // step off it.
    if (elevation == MULTI_LEVEL || grid.elevation_at(object.previous) == MULTI_LEVEL) {
        return;
    }
    object.current_elevation = elevation;
    // previous_elevation keeps the last height other than 0: going from 3 to 0 leaves current 0
    // and previous 3.
    if (elevation != 0) {
        object.previous_elevation = elevation;
    }
}

} // namespace tavrel
