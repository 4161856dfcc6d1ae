#pragma once

#include "game/world/script/script_run.h"

namespace tavrel {

/// Sets up the next battle. A type that was chosen before it holds until a battle is over, and what
/// is said after a victory or a defeat until the script names other words.
void prepare_battle(ScriptRun& run, BattleSetup setup);

/// What is set up now: without anything new the last battle, which is fought once more.
const BattleSetup& prepared_battle(ScriptRun& run);

/// The prepared battle is over: the next one is another.
void close_battle(ScriptRun& run);

/// Lets the prepared battle be fought. Afterwards the script value says how it ended, unless the
/// player blacked out: that ends the run without keeping anything.
void fight(ScriptRun& run);

} // namespace tavrel
