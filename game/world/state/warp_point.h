#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

/// A warp of a map, counted from 1: where an escape or a way back leads.
struct WarpPoint {
    int warp = 0;
    MapId map{0, 0};

    static void fields(auto& self, auto&& field) {
        field("warp", self.warp);
        field("map_group", self.map.group);
        field("map_number", self.map.number);
    }
    bool operator==(const WarpPoint&) const = default;
};

} // namespace tavrel
