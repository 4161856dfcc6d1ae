#pragma once

#include "cartridge_kit/land/kit_map.h"

namespace tavrel {

/// What a map shows of a neighbour, as cartridges of both 8-bit generations tell it behind the
/// neighbour's number: up to three rows or columns beyond the edge, and so much of their length as
/// lies within three blocks of this map's. `buffer` is where the game puts the blocks of a map and
/// what lies round it. A neighbour's shift is even.
void add_strip(KitBlock& block, const KitMap& map, const KitMap& other,
               const KitMap::Neighbour& neighbour, int buffer);

} // namespace tavrel
