#pragma once

#include "game/world/script/script_run.h"

namespace tavrel {

/// The seer tells where and when a creature was met, and how it has grown since.
void see_past(ScriptRun& run, int special, const PartyChoice& choice);

} // namespace tavrel
