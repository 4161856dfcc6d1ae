#pragma once

#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

struct WorldStage;

/// Shows what scripts did and what the last one waits for. Everything that the overworld answers
/// comes here, an empty answer too: the screen settles with it.
void show_script_results(WorldStage& stage, const ScriptResults& results);

} // namespace tavrel
