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

/// An object, or the player, that walks behind another one.
struct Follow {
    ObjectKey follower; ///< index PLAYER_INDEX for the player, like the next
    int leader = 0;
    bool exact = true; ///< takes the longer way first; others go sideways first
};

} // namespace tavrel
