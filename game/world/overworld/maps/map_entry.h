#pragma once

#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;

/// How the player comes onto a map, whatever brought him there.
struct Arrival {
    bool custom_facing = false; ///< he looks where he looked; else some cells turn him down
    int from_warp = 0;          ///< the warp of the old map that he used, counted from 1
    MapEntry entry = MAP_ENTRY_WARP;
    int to_warp = -1; ///< the new map's warp by which he comes, counted from 0
};

/// Null for a map that cannot be entered: there is none, or its tileset is missing.
const Gen2WorldMap* usable_map(const GameData& data, MapId id);

/// Tells the log where the player is, so that a report names the map.
void trace_map(const Overworld& world, const Gen2WorldMap& map, Cell cell);

/// Changes the map: forgets what belonged to the old one, notes where to escape to, loads the new
/// one's people, starts its music and puts its scripts in line. The map must have a tileset.
void apply_map(Overworld& world, const Gen2WorldMap& target, Cell cell, const Arrival& how = {});

/// How the player gets about on the cell where he is now: afloat on water, on the bicycle where it
/// is allowed or ordered, else on foot.
void apply_map_setup_player_state(Overworld& world);

/// First generation: towns where the player has been can be flown to.
void mark_town_visited(Overworld& world);

// Places to wake up, land and escape to. They count as the cartridge lists them; refusals are
// "missing_spawn", "missing_map", "no_dig_warp" and "missing_destination".

int spawn_index_of(const Overworld& world, MapId map); ///< -1 for a map without one
int whiteout_spawn(const Overworld& world);            ///< at home, if nowhere else
MoveResult warp_to_spawn(Overworld& world, int spawn, MapEntry entry = MAP_ENTRY_WARP);

/// The same, but the first generation knows only the town where the player last rested.
MoveResult warp_to_escape_point(Overworld& world, int spawn, MapEntry entry = MAP_ENTRY_WARP);

/// Onto the warp by which the player last left the open sky.
MoveResult warp_to_dig_point(Overworld& world);

/// Ends the safari game and the bug-catching contest, without results.
void warp_to_spawn_point(Overworld& world);

/// Ends a running contest for today; whether one was running.
bool abort_bug_contest(Overworld& world);

/// An escape has ended a contest, so that the party is to be given back. Told once.
bool take_contest_abort(Overworld& world);

} // namespace tavrel
