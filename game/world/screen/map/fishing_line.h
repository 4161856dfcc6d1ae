#pragma once

#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

struct WorldStage;

/// Fishing: the line is thrown, a press pulls it in, and whoever hangs on it wants to fight.

void cast_line(WorldStage& stage, EncounterMethod rod);
void pull_line(WorldStage& stage); ///< A or B while the line is out

} // namespace tavrel
