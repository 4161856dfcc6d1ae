#pragma once

#include <optional>
#include <vector>

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldObject;
struct Overworld;
struct ScriptEvent;
namespace events {
struct ObjectMovement;
struct PlayerMovement;
} // namespace events

/// What scripts do to the people and things of a map. Each change outlives a reload of the objects;
/// those for another map wait until it is loaded. All answer whether the objects have to be loaded
/// anew for the change to show. The index may be the player's.

bool place_object(Overworld& world, MapId map, int index, Cell cell);
bool show_object(Overworld& world, MapId map, int index, bool shown);
bool turn_object(Overworld& world, MapId map, int index, int facing);
bool turn_object_to_player(Overworld& world, MapId map, int index);
bool turn_object_to_object(Overworld& world, MapId map, int index, int target);

/// Takes an object off the current map. A saved game knows nothing of it.
void delete_object(Overworld& world, int index);

/// The same for good: who has left is still gone when a saved game goes on.
void remove_object(Overworld& world, int index);

/// Who was shown, hidden or removed between his steps stays so when the objects are loaded again.
void remember_step_change(Overworld& world, Gen2WorldObject& object);

/// The player or an object walks along a stream of steps. Everybody else stands still until the
/// script ends or its wait is over.
std::vector<ScriptEvent> move_by_script(Overworld& world, MapId map,
                                        const events::PlayerMovement& movement);
std::vector<ScriptEvent> move_by_script(Overworld& world, MapId map,
                                        const events::ObjectMovement& movement);

} // namespace tavrel
