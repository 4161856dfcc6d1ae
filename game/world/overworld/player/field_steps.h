#pragma once

#include <vector>

#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;

/// What hangs on the player's steps, and what is counted frame by frame.

/// Counts a step, once it has settled; false if it doesn't count, since a call of the story waits
/// or the repel has run out. The first generation counts steps when they begin.
bool count_step(Overworld& world);
void count_committed_step(Overworld& world);

/// Counts a step on the bicycle; true if the shop that lent it wants to phone now.
bool count_bike_step(Overworld& world);

/// Counts the emotes of everybody; true if one ended.
bool advance_emotes_frame(Overworld& world);

/// Grass that somebody has stepped into since the last call.
struct GrassRustle {
    int object_index = -1; ///< -1 is the player
    Cell cell;
    int passes = 0; ///< for which it rustles
    bool operator==(const GrassRustle&) const = default;
};
std::vector<GrassRustle> take_grass_rustles(Overworld& world);

} // namespace tavrel
