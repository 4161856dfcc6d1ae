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

/// What scripts and approaches did to objects, kept for when the objects are loaded again. It ends
/// with the map: from then on an object's own flag says whether it is there.
struct ObjectOverrides {
    std::map<ObjectKey, Cell> cells;
    std::map<ObjectKey, int> facings;
    std::map<ObjectKey, int> sprites;
    std::map<ObjectKey, bool> shown;
    std::set<ObjectKey> looking_away; ///< trainers whose battle could not begin; not saved
};

/// An object of the map, or the player, that walks behind another one.
struct Follow {
    int follower = 0, leader = 0; ///< PLAYER_INDEX for the player
    bool exact = true;            ///< takes the longer way first; others go sideways first
};

} // namespace tavrel
