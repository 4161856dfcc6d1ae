#pragma once

#include "game/world/script/script_run.h"

namespace tavrel {

/// Sets up the next battle. A type that was chosen before it holds, and what is said after a
/// victory or a defeat stays from the last one.
void prepare_battle(ScriptRun& run, BattleSetup setup);

/// Lets the prepared battle be fought. Afterwards the script value says how it ended, unless the
/// player blacked out: that ends the run without keeping anything.
void fight(ScriptRun& run);

} // namespace tavrel
