#pragma once

#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// A warp of a map, counted from 1: where an escape or a way back leads.
struct WarpPoint {
    int warp = 0;
    MapId map;

    Record to_record() const {
        return {{"warp", warp}, {"map_group", map.group}, {"map_number", map.number}};
    }
    static WarpPoint from_record(const Value& stored) {
        const Record& row = as_record(stored);
        return {small_int_of(row, "warp"),
                {small_int_of(row, "map_group"), small_int_of(row, "map_number")}};
    }
    bool operator==(const WarpPoint&) const = default;
};

} // namespace tavrel
