#pragma once

#include <array>
#include <optional>

#include "game/gen1/layout/field/map_rules.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

/// How one travels in the first generation without a door: by air, through holes, on warp pads.

/// The towns in order: its number for each that was visited, else 254.
std::array<int, Gen1Layout::NUM_CITY_MAPS> gen1_visited_towns(const Overworld& world);

/// Lands in a town, on foot. Refused with "missing_map".
MoveResult gen1_fly_to(Overworld& world, int town, MapEntry entry = MAP_ENTRY_FLY);

/// Whether the player leaves a warp by the direction in which he looks: over a carpet, or off the
/// map.
bool gen1_leaves_warp(const Overworld& world, Cell cell);

/// Where somebody lands who steps into a hole.
struct DungeonLanding {
    int map = 0;
    int warp = 0; ///< the hole's number, from 1
    Cell cell;
    bool operator==(const DungeonLanding&) const = default;
};
std::optional<DungeonLanding> gen1_dungeon_hole_at(const Overworld& world, Cell cell);

/// none() if the player stands on no hole.
MoveResult gen1_dungeon_fall(Overworld& world);

/// What is under the player's feet.
enum class Gen1Floor { PLAIN, WARP_PAD, HOLE };
Gen1Floor gen1_warp_pad_or_hole(Overworld& world);
bool gen1_warp_pad_pending(Overworld& world); ///< he is about to be whirled away

/// The player has just come in through a door, so that it is heard.
bool gen1_entered_a_door(Overworld& world);

} // namespace tavrel
