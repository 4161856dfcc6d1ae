#pragma once

#include <span>

#include "game/battle/moves/effect_command.h"

namespace tavrel {

/// The steps of an effect in the order in which the engine does them: which random numbers are
/// drawn, and what a miss leaves out, hangs on it. Empty for a number without a sequence of its
/// own, which is a plain hit. Some effects had other steps in the first generation.
std::span<const EffectCommand> engine_sequence(int effect, bool old_steps);

std::span<const EffectCommand> plain_hit();

} // namespace tavrel
