#pragma once

#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// Each map of the first generation has a script that looks again whenever the player has settled.
/// Its state is a byte that the world remembers; maps whose script has none answer -1.
int script_byte_of(Gen1World& gen1, int map);

/// The nodes for a state of the current map; none if it has no such state.
const NodeList& state_nodes(Gen1World& gen1, int state);

/// Begins and ends with a map: its marks are forgotten, its load script runs as far as it can.
void leave_map(Gen1World& gen1, MapId target);
void enter_map(Gen1World& gen1);

/// The script's own look around, and that of trainers.
Gen1Scripts::Results look_around(Gen1World& gen1);

/// One state of the script, the last one before the player wakes up elsewhere.
void note_blackout(Gen1World& gen1);

/// The warp that a lift leads to, whichever half of its door one takes.
WarpEvent warp_taken(const Overworld& world, const WarpEvent& warp);

} // namespace tavrel
