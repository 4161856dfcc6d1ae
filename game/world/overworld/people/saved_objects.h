#pragma once

#include <vector>

#include "game/data/records/map_place.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {

struct Overworld;

/// What a save keeps of a map's people and boulders, and how it comes back: a boulder that lay in
/// its old place again could shut the only way out.
std::vector<SavedObject> saved_objects(const Overworld& world, MapId map);

/// Loads everybody anew. What belongs to another map, or lies outside this one, is left out.
void restore_objects(Overworld& world, const std::vector<SavedObject>& saved);

/// Whoever followed somebody goes on with it, from where both stand. Nothing if one of them is not
/// there any more, or the map is another one.
void restore_follow(Overworld& world, const SavedFollow& saved);

} // namespace tavrel
