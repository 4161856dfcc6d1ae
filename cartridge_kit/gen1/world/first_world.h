#pragma once

#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen1/world/first_country.h"
#include "game/core/picture.h"

namespace tavrel {

/// How the land of a map looks: its tileset, and the block that lies beyond its edges. The map's
/// own blocks lie in "maps.NAME.blocks".
struct FirstLook {
    int tileset = 0, beyond = 0;
    std::vector<Point> computers; ///< cells
};
using FirstLooks = std::map<std::string, FirstLook, std::less<>>; ///< by map
FirstLooks write_first_tilesets(Gen1Kit& kit, const FirstCountry& country);

/// People and things that stand on maps. Maps call them by the names of walkers.txt, and creatures
/// by their own.
void write_first_walkers(Gen1Kit& kit);

/// The third edition's companion, drawn from all sides: six pictures, as of everybody who walks.
std::vector<PixelBuffer> read_companion(Gen1Kit& kit);

/// What lies hidden on maps, and what happens at things that are no signs.
void write_hidden_things(Gen1Kit& kit, const FirstCountry& country, const FirstLooks& looks);

} // namespace tavrel
