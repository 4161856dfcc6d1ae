#pragma once

#include <vector>

#include "game/world/gen1/script_memory.h"

namespace tavrel {

/// Whether a step is done at once. Without a source of sound nobody waits for one.
bool is_immediate(const Gen1World& gen1, const Step& step);

/// Does it. `rest` is what follows in its list; some steps put more in front of that. `events` gets
/// what the screen has to know.
void carry_out(Gen1World& gen1, const Step& step, Steps& rest, std::vector<ScriptEvent>& events);

} // namespace tavrel
