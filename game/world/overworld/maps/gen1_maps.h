#pragma once

#include "game/core/record.h"

namespace tavrel {

struct Gen2WorldMap;
struct Overworld;

/// What only maps of the first generation have.

/// The script that runs when the current map is loaded, for a mask of reasons. A door that was
/// opened with the card key on this map stays open from then on.
const List& gen1_map_load_script(Overworld& world, int mask);

/// Whether such a script has to run at once.
bool gen1_map_load_pending(const Overworld& world);

/// Before a map is entered: a cave without light fades it, the open sky lights it again.
void gen1_apply_palette_offset(Overworld& world, const Gen2WorldMap& target);

} // namespace tavrel
