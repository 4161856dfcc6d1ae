#pragma once

#include "game/render/world/effects/warp_steps.h"

namespace tavrel {

struct WorldStage;

/// How the first generation leaves a map. Through a door the screen turns black and the next map
/// appears. On warp pads, through holes, by air and on an escape the player is seen going, and
/// coming down again.

/// Through the warp or the hole under the player.
void leave_gen1_map(WorldStage& stage, bool fall);

/// `town` is where a flight leads; an escape has to wait in the world.
void start_gen1_journey(WorldStage& stage, Gen1Journey kind, int town = -1);

/// Once a frame, while the map's fade is one of these.
void advance_gen1_journey(WorldStage& stage);

} // namespace tavrel
