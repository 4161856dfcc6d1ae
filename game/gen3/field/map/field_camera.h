#pragma once

#include <memory>
#include <vector>

#include "game/gen3/field/map/map_grid.h"

namespace tavrel {

/// Where the player is: the map with its grid, and the view that follows the player over it and
/// across the seams to other maps.
class Gen3FieldCamera {
public:
    static constexpr int VIEW_WIDTH = 15, VIEW_HEIGHT = 14;
    static constexpr int PAN_Y = 32;

    /// With the map cell `pos` in the middle of the view; null where the map cannot be opened.
    static std::shared_ptr<Gen3FieldCamera> open(const Gen3FieldData& data, MapId map, Cell pos);

    const Gen3FieldData& data() const { return data_; }
    MapId map_id() const { return map_->id; }
    const Gen3Map& map() const { return *map_; }

    /// Shared, since a script may still work on the old grid while the next map loads.
    std::shared_ptr<Gen3MapGrid> grid;

    /// The map cell in the middle of the view. Read as a grid cell it is the view's first one.
    Cell pos;

    /// One frame at a speed in pixels; the step to another cell, if there was one. A motion's first
    /// pixel takes the whole step.
    Cell update(Point speed);

    /// Whether the last frame stood still because the next map could not be opened.
    bool stopped() const { return stopped_; }

    /// One cell on; whether that led into another map.
    bool move(Cell step);

    // After the last move: whether it led into another map, and what to subtract from cells of the
    // old map to have those of the new one.
    bool crossed() const { return crossed_; }
    Cell shift() const { return shift_; }

    /// Whether there is anything to see that way.
    bool can_move(Gen3Direction direction) const;

    /// The neighbour that covers a cell of the margin, or null.
    const Gen3Connection* connection_at(Cell cell) const;

    // Places of sprites.

    /// The screen's corner in pixels of the grid.
    Point screen_origin() const;

    /// What is added to sprites that are placed by sprite_position().
    Point sprite_coord_offset() const;
    Point sprite_position(Cell cell) const;

private:
    Gen3FieldCamera(const Gen3FieldData& data, const Gen3Map& map) : data_(data), map_(&map) {}
    bool load_map(MapId map);
    const Gen3Connection* incoming(Gen3Side side) const;
    bool covers(const Gen3Map& map, const Gen3Connection& connection, Cell own) const;
    bool was_of_either(const Gen3Map& before, const Gen3Connection& seam, Cell own) const;
    void copy_view(const std::vector<std::uint16_t>& view, const Gen3Map& before,
                   const Gen3Connection& seam);

    const Gen3FieldData& data_;
    const Gen3Map* map_;
    bool crossed_ = false, stopped_ = false;
    Cell shift_;
    Point scroll_, movement_offset_, pixel_offset_;
};

} // namespace tavrel
