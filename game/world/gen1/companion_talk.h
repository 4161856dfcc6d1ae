#pragma once

#include "game/world/gen1/step.h"

namespace tavrel {

/// What the companion of the third edition answers when it is talked to; nothing without one. An
/// emotion below 0 is the one that it feels.
Steps companion_talk(Gen1World& gen1, int emotion = -1);

} // namespace tavrel
