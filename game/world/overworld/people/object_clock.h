#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldObject;
struct Overworld;

/// Which people and things are there now.

/// Shows and hides every object for this hour and time of day.
void set_object_time(Overworld& world, int hour, int time_of_day);

/// The same for those on the maps around, who come and go with their flags at once.
void show_connected_objects(Overworld& world);

/// The first object that covers a cell, or null. Those that are hidden now count only when asked
/// for, deleted ones never.
Gen2WorldObject* object_at(Overworld& world, Cell cell, bool only_active = true);
const Gen2WorldObject* object_at(const Overworld& world, Cell cell, bool only_active = true);

/// Shows and hides objects by their flags, as scripts leave them.
void load_object_masks(Overworld& world);

} // namespace tavrel
