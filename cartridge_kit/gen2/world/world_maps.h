#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/land/kit_map.h"

namespace tavrel {

/// The places of our country, and those of the annex.
std::vector<PlaceFile> places_of(Gen2Kit& kit);

/// Numbers that our country leaves open show a patch of meadow. The large one is for whoever must
/// be able to stand in its far corner: the spawn points of towns that we do not have.
inline constexpr std::string_view SMALL_MEADOW = "small_meadow", LARGE_MEADOW = "large_meadow";

/// Tilesets for these maps. Each map's blocks get the label "maps.NAME.blocks"; the answer is the
/// block that lies beyond it.
std::map<std::string, int, std::less<>> write_tilesets(Gen2Kit& kit, std::span<const KitMap> maps);

/// The number of the tileset for a kind of land; -1 for none.
int look_number(const Gen2Kit& kit, std::string_view look);

/// What the ride of the train is drawn with: tiles of the halts, row by row.
struct TrainRide {
    Bytes train, outside;
};
TrainRide train_ride(Gen2Kit& kit);

/// Palettes and roofs, and the pictures by which tiles move.
void write_land_colours(Gen2Kit& kit);
void write_motions(Gen2Kit& kit);

/// Scripts that maps call by their number, such as what happens at a bookshelf.
void name_standard_scripts(Gen2Kit& kit);
void write_standard_scripts(Gen2Kit& kit);

/// What scripts call those who have a telephone.
void name_contacts(Gen2Kit& kit);

} // namespace tavrel
