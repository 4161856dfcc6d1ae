#pragma once

#include <compare>
#include <map>
#include <set>

#include "game/data/records/map_place.h"

namespace tavrel {

/// An object of some map, loaded or not.
struct ObjectKey {
    MapId map;
    int index = 0;
    auto operator<=>(const ObjectKey&) const = default;
};

/// What scripts and approaches did to objects, kept for when the objects are loaded again. An entry
/// for a map that isn't loaded waits for it.
struct ObjectOverrides {
    std::map<ObjectKey, Cell> cells; ///< dropped by every change of map, like the facings
    std::map<ObjectKey, int> facings;
    std::map<ObjectKey, bool> shown; ///< stay as long as the world
    std::set<ObjectKey> transient;   ///< those of `shown` that end with the map
};

/// An object, or the player, that walks behind another one.
struct Follow {
    ObjectKey follower; ///< index PLAYER_INDEX for the player, like the next
    int leader = 0;
    bool exact = true; ///< takes the longer way first; others go sideways first
};

} // namespace tavrel
