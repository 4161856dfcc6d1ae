#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/maps.h"

/// What the first generation allows on which map and tile: warps, caves, water, cutting, colours.
namespace tavrel::Gen1Layout {

inline constexpr int NUM_CITY_MAPS = 11;     ///< towns and cities come first
inline constexpr int FIRST_INDOOR_MAP = 37;  ///< those before it are outdoors
inline constexpr int WARP_TO_LAST_MAP = 255; ///< a warp back to where the player came from

inline constexpr int MAP_SS_CALEDRA_3F = 97;
inline constexpr int MAP_SS_CALEDRA_BOW = 99;
inline constexpr int SS_CALEDRA_BOW_WARP_TILE = 21; ///< the only tile there that leads on
inline constexpr int AQUILLON_CAVE_2F = 226;
inline constexpr int AQUILLON_CAVE_1F = 228;
inline constexpr int TRADE_CENTER = 239;
inline constexpr int COLOSSEUM = 240;
inline constexpr int FROSTINES_ROOM = 245;
inline constexpr int HARGANS_ROOM = 246;

/// Maps whose warps are only taken in the direction of their carpet.
inline constexpr std::array WARP_CARPET_MAPS = {82, 199, 200, 202};

struct MapRange {
    int first, last;
};
inline constexpr std::array DUNGEON_MAPS = {51, 82, 192, 232};
inline constexpr std::array<MapRange, 4> DUNGEON_MAP_RANGES = {
    {{59, 61}, {95, 118}, {141, 151}, {207, 228}}};

/// The screen in tiles, and the one on which the player stands.
inline constexpr int SCREEN_WIDTH_TILES = 20;
inline constexpr int SCREEN_HEIGHT_TILES = 18;
inline constexpr int SCREEN_PLAYER_COLUMN = 8;
inline constexpr int SCREEN_PLAYER_ROW = 9;

/// False for numbers without a map.
bool is_real_map(int map);
bool is_safari_battle_map(int map);
bool is_safari_map(int map);
bool is_dungeon_map(int map);
bool is_outside_tileset(int tileset);

/// Whether a warp is only taken in the direction of its carpet.
bool warp_wants_carpet(int map, int tileset);

/// The tile itself if it can be cut on that tileset, else -1.
int cut_tile(int tileset, int tile);

/// The block that takes the place of one that was cut, or -1.
int cut_block_swap(int block);

/// Whether one can surf on a tile. `water` says whether the tileset has any.
bool is_shore_or_water(int tileset, bool water, int tile, bool ostrin = false);

/// The shared world's movement kind for the two movement bytes of an object.
int object_movement(int byte_1, int byte_2);

/// The palette of a map. Indoors it is that of the town from which the player came.
int overworld_palette(std::string_view id, int map, int tileset, int last_map = -1);

/// The background or object register while a map is faded by so many entries of FADE_PALS.
int vk_palette(int offset, int palette_register);

} // namespace tavrel::Gen1Layout
