#pragma once

#include "game/world/script/script_run.h"

/// The creatures that callers talk of. Each writes a name for the call's texts.
namespace tavrel {

/// One that the player has never seen, from the caller's route; the script value is 1 for none.
void name_rare_mirelk(ScriptRun& run, int special);

/// One that is common there.
void name_wild_mirelk(ScriptRun& run, int special);

/// One of the caller's own.
void name_own_mirelk(ScriptRun& run, int special);

} // namespace tavrel
