#pragma once

#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// The safari game of the first generation: so many steps and balls.

bool safari_runs(const Gen1World& gen1);

/// A step of the player; true if none was left, so that the game is over.
bool count_safari_step(Gen1World& gen1);

/// What is said at the end, and the way back to the gate. Nothing while the game goes on.
Steps safari_end(Gen1World& gen1);

/// Without a word, as on an escape.
void leave_safari(Gen1World& gen1);

step::Text safari_text(const Gen1World& gen1, std::string_view name);

} // namespace tavrel
