#pragma once

#include <optional>
#include <string_view>

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldObject;
struct Overworld;
struct ScriptRequest;

/// The talk of the first trainer who sees the player, with the way and the distance he has to walk.
/// Nothing blocks his sight.
std::optional<ScriptRequest> find_sight_request(const Overworld& world);

struct Sighting {
    int object_index = 0;
    Cell direction;
    int distance = 0; ///< 1 is next to him
    bool operator==(const Sighting&) const = default;
};

/// The same without a script, for those of the first generation. Nobody sees a player who has
/// nobody able to fight.
std::optional<Sighting> find_sighting(const Overworld& world);

/// A trainer whose battle cannot begin sees nobody until the map is entered anew: else he would
/// challenge the player for ever. The log is told why.
void look_away(Overworld& world, int object_index, std::string_view reason);

} // namespace tavrel
