#pragma once

#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

struct WorldStage;

/// Fishing: the line is thrown, a press pulls it in, and whoever hangs on it wants to fight.

/// Whether the line is out. `forced`: somebody bites.
bool cast_line(WorldStage& stage, EncounterMethod rod, bool forced = false);
void pull_line(WorldStage& stage); ///< A or B while it is

} // namespace tavrel
