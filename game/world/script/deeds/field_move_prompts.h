#pragma once

#include "game/world/script/script_run.h"

/// What the player reads in front of a boulder, a rock, a tree or water, and the question whether a
/// creature should help.
namespace tavrel {

void ask_for_strength(ScriptRun& run);
void ask_for_rock_smash(ScriptRun& run);

/// The question for the request's move, in front of a tile. A yes is told as an event; whoever
/// reads it carries the move out.
void ask_for_field_move(ScriptRun& run);

/// Breaks the rock that the script talks for, with all that it takes. A creature may have slept
/// below it.
void smash_rock(ScriptRun& run);

} // namespace tavrel
