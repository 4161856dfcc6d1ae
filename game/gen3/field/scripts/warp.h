#pragma once

#include "game/data/world/gen3_field_data.h"
#include "game/gen3/field/request.h"

namespace tavrel {

/// Where the player is, came from and goes to, and the places that scripts choose for later.
class Gen3Warp {
public:
    explicit Gen3Warp(const Gen3FieldData& data) : data_(data) {}

    /// As the cartridge keeps it: each number is cut to a signed byte.
    static Gen3WarpTarget record(MapId map, int warp, Cell cell = {-1, -1});

    Gen3WarpTarget destination; ///< of the next warp
    Gen3WarpTarget location;    ///< since the last one
    Gen3WarpTarget last;        ///< where the player was before that
    Gen3WarpTarget dynamic;     ///< where exits lead that are marked as leading back
    Gen3WarpTarget hole;        ///< the map below
    Gen3WarpTarget dive, escape;

    bool exists(const Gen3WarpTarget& target) const { return data_.map(target.map) != nullptr; }

    /// Makes a map's warp the next one. False if it leads nowhere.
    bool from_event(const Gen3Map& from, int warp);

    /// The cell of the destination's map where the player arrives; the map has to exist.
    Cell position() const;

    Gen3WarpTarget fall_destination(Cell cell) const;

    /// The player leaves a cell of a map for the destination.
    void commit(MapId map, Cell cell);

private:
    const Gen3FieldData& data_;
};

} // namespace tavrel
