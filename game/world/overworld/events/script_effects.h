#pragma once

#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;
struct ScriptEvent;

/// Carries out what a script's events ask of the map, in their order, and answers what came of
/// them. Other events are left alone.
std::vector<ScriptEvent> apply_script_events(Overworld& world,
                                             const std::vector<ScriptEvent>& events);

/// Whether a script may send the player there: "missing_map", "missing_tileset" or
/// "invalid_target_cell".
Result validate_script_warp(const Overworld& world, MapId map, Cell cell);

/// The warp that a script wanted taken and did not take itself: "warp", "fall" into a pit, or
/// empty. Told once.
std::string_view take_warp_check(Overworld& world);
bool standing_on_pit(const Overworld& world);

/// An object of the current map that an event names, or the player; false for any other.
bool names_loaded_object(const Overworld& world, MapId map, int index);

} // namespace tavrel
