#pragma once

#include "game/world/script/script_run.h"

/// The battle tower as its scripts run it. Its record changes at once, not with the script.
namespace tavrel {

/// The opponent speaks: 1 to greet, 2 when he has lost, 3 when he has won.
void say_tower_line(ScriptRun& run, int line);

/// The player has beaten the opponent and hears the number of the next.
void count_tower_victory(ScriptRun& run);

} // namespace tavrel
