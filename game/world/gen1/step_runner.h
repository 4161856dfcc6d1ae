#pragma once

#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// Runs the steps of the map's scripts: all that can be done at once, up to the first one that has
/// to wait. A battle comes after everything else in its list.
Gen1Scripts::Results run_steps(Gen1World& gen1);

/// The same with a new list.
Gen1Scripts::Results run_steps(Gen1World& gen1, Steps steps);

/// Answers the step that waits, and goes on. A choice of 0 is a yes.
Gen1Scripts::Results answer_step(Gen1World& gen1, int choice, const RuntimeAnswer& answer);

/// Runs the steps at the front of a list that need nobody, and takes them out.
void run_immediate(Gen1World& gen1, Steps& steps, std::vector<ScriptEvent>& events);

} // namespace tavrel
