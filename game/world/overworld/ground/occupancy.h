#pragma once

#include <set>

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldObject;
struct Overworld;

/// Who may enter which cell.

/// The player, as he gets about now, onto ground of that permission.
bool player_may_enter(const Overworld& world, int permission);

/// The player, on this step: the cell, its walls, and whoever stands there or has not quite left.
/// Who follows the player makes way for him.
bool can_walk_to(const Overworld& world, Cell cell, Cell direction = NO_DIRECTION);

/// The same as if nobody else were on the map.
bool step_permission_allows(const Overworld& world, Cell cell, Cell direction);

/// An object, which need not be one of the map's. A big one is asked for all cells that it would
/// newly cover, or for all four without a direction.
bool can_object_walk_to(const Overworld& world, Cell cell, const Gen2WorldObject& object,
                        Cell direction = NO_DIRECTION);

/// The cells where the player, his companion or an object of the map stands, or which he has not
/// quite left: nobody may appear there.
std::set<Cell> taken_cells(const Overworld& world);

/// The cells that the actors of mods hold.
void set_actor_cells(Overworld& world, std::set<Cell> cells);

} // namespace tavrel
