#pragma once

#include <array>

#include "game/core/picture.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/rows.h"

/// What the first generation allows where: bicycle, field moves, water, doors.
namespace tavrel::Gen1Layout {

/// Bicycle: allowed on these maps whatever their tileset.
inline constexpr std::array BIKE_ALLOWED_MAPS = {ROUTE_23, HALVARN_PLATEAU};
inline constexpr int BIKE_RIDING_TILESET_COUNT = 5;

/// Cells that put the player on the bicycle or the water: map, y, x.
inline constexpr int FORCED_BIKE_SURF_ROWS = 8;
inline constexpr int FORCED_BIKE_SURF_ROW_SIZE = 3;

/// The current below the islands: the step of the two maps' scripts that it brings about, and the
/// stairs where nobody can surf until both boulders are in place.
inline constexpr int BRINMERE_MOVE_OBJECT = 2;
inline constexpr Point BRINMERE_B4F_STAIRS = {7, 11};
inline constexpr std::array BRINMERE_BOULDER_EVENTS = {2512, 2513};

inline constexpr int BOULDER_STAIRS_TILE = 21; ///< no boulder goes there

/// Sleepers that a flute wakes: the event that starts the fight, the one that ends it, and from how
/// many cells (y, x) the flute reaches them.
struct LummothFlute {
    int map, fight, beat, count;
};
inline constexpr std::array<LummothFlute, 2> LUMMOTH_FLUTES = {{
    {ROUTE_12, 1166, 1167, 4},
    {ROUTE_16, 1224, 1225, 2},
}};
inline constexpr int LUMMOTH_FLUTE_ROW_SIZE = 2;

/// Badges by their bits, and the one that each field move needs.
inline constexpr int CRAGGENBADGE = 0;
inline constexpr int RILLOWBADGE = 1;
inline constexpr int VOLTRENBADGE = 2;
inline constexpr int PRISMELBADGE = 3;
inline constexpr int ANIMELBADGE = 4;
inline constexpr Keyed<int> FIELD_MOVE_BADGES[] = {
    {15, RILLOWBADGE},   // cut
    {19, VOLTRENBADGE},  // fly
    {57, ANIMELBADGE},   // surf
    {70, PRISMELBADGE},  // strength
    {148, CRAGGENBADGE}, // flash
};

/// Cut: the tiles that fall, and the block that takes the place of one with such a tile.
inline constexpr int CUT_TREE_TILE = 61;
inline constexpr int CUT_GRASS_TILE = 82;
inline constexpr int CUT_GYM_TREE_TILE = 80;
inline constexpr Keyed<int> CUT_BLOCK_SWAPS[] = {
    {50, 109}, {51, 108}, {52, 111}, {53, 76}, {96, 110}, {11, 10}, {60, 53}, {63, 53}, {61, 54},
};
inline constexpr int CUT_BLOCK_SWAP_SIZE = 2;
inline constexpr int CUT_BLOCK_SWAP_END = 255;

/// Tiles that are water too, though not in a port nor, in the third edition, in these tilesets.
inline constexpr std::array SHORE_TILES = {72, 50};
inline constexpr std::array OSTRIN_NO_SHORE_TILESETS = {TILESET_DOJO, TILESET_GYM};

inline constexpr int OVERWORLD_DOOR_TILE = 11;   ///< above the player after entering a door
inline constexpr int MAP_PAL_OFFSET_DARK = 6;    ///< how far an unlit cave is faded
inline constexpr int TOWN_MAP_NOT_VISITED = 254; ///< in the list of visited towns

inline constexpr int BOX_COUNT = 12;
inline constexpr int BOX_CAPACITY = 20;

/// The event after which the storage system is named after its inventor. The PC's code tests it:
/// load from a far address, then a bit test.
inline constexpr int MET_TOBRIX_EVENT = 1360;
inline constexpr int EVENT_MET_TOBRIX = MET_TOBRIX_EVENT;

/// Every trainer's creatures have these DVs: 9, 8, 8, 8.
inline constexpr int TRAINER_DVS = 0x9888;

} // namespace tavrel::Gen1Layout
