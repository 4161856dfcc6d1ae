#pragma once

#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

struct Gen2WorldMap;
struct MapConnection;
namespace events {
struct ScriptWarp;
}

/// The ways from map to map: doors, stairs, pits and carpets, and the edges where maps meet. What
/// cannot be taken changes nothing.

// When a warp is due

/// After a step that has settled on a cell. A carpet only warps when it is left towards the edge.
bool warp_pending(const Overworld& world, Cell cell);
bool edge_warp_ready(const Overworld& world, Cell direction);

/// First generation: after a step that was refused.
bool blocked_step_warps(const Overworld& world);

/// There is a warp, and the floor under it lets the player through.
bool warp_opens(const Overworld& world, Cell cell);

// Taking it

/// none() where no warp is. Refusals are "missing_map", "missing_tileset", "missing_destination"
/// and "no_backup_warp".
MoveResult try_warp(Overworld& world, Cell cell, MapEntry entry = MAP_ENTRY_DOOR);

/// Where a script sends the player.
MoveResult apply_script_warp(Overworld& world, const events::ScriptWarp& warp);

/// Over the edge of the map in a direction; none() where no map follows. Refusals are
/// "not_at_edge", "missing_map", "missing_tileset", "invalid_target_cell" and
/// "blocked_target_cell".
MoveResult try_connection(Overworld& world, Cell direction);

/// The cell of the next map that one reaches over an edge.
Cell connection_landing(const Gen2WorldMap& target, const MapConnection& connection, Cell cell);

} // namespace tavrel
