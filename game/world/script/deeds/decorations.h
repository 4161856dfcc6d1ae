#pragma once

#include "game/world/script/script_run.h"

/// The player's room at home.
namespace tavrel {

/// Says what stands or hangs somewhere in the room.
void describe_decoration(ScriptRun& run, int place);

/// The blocks of bed, plant, poster and carpet.
void show_decoration_blocks(ScriptRun& run, int special);

/// The console and the dolls.
void show_decoration_objects(ScriptRun& run, int special);

} // namespace tavrel
