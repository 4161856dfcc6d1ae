#pragma once

#include "game/world/script/script_run.h"

/// What scripts do with the people and things of a map. The overworld carries it out when it reads
/// the result.
namespace tavrel {

/// The object that a command's number stands for.
inline constexpr int LAST_TALKED = 254; ///< whom the player spoke to last
int object_of(const ScriptRun& run, int object_id);

/// Lets an object, or the player, walk as the bytes say, and waits until it has.
void move_object(ScriptRun& run, int object_index, Bytes movement, ScriptRun::Step then = {});

/// Shakes the screen.
void shake(ScriptRun& run, int value, ScriptRun::Step then = {});

/// Sets or clears the flag that hides an object, if it has one.
void stage_object_flag(ScriptRun& run, int object_index, bool hidden);

} // namespace tavrel
