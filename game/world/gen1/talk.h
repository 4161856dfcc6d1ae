#pragma once

#include "game/core/record.h"
#include "game/world/gen1/script_memory.h"
#include "game/world/gen1/step.h"

namespace tavrel {

/// What the A button finds on a first-generation map: something hidden, a shelf, a door for the
/// card key, a sign, a person.
Steps talk_steps(Gen1World& gen1);

/// A text of the current map, counted from 1; empty if there is none. Scripts can choose another
/// table of texts; -1 is the map's own.
const Record& map_text(const Gen1World& gen1, int id, int table);

} // namespace tavrel
