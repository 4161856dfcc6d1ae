#pragma once

#include <array>
#include <string_view>

/// Tilesets of the second generation with their animations, colours and roofs.
namespace tavrel::Gen2Layout {

/// Tileset record, numbered from 0. A far pointer is a bank and an address:
///   0 tiles, compressed (far)   6 collision data (far)        11 unused (2)
///   3 block definitions (far)   9 address of animations (2)   13 address of the palette map (2)
inline constexpr int TILESET_RECORD_SIZE = 15;
inline constexpr int TILESET_META_BYTES_PER_BLOCK = 16;     ///< 4 x 4 tile numbers, row by row
inline constexpr int TILESET_COLLISION_BYTES_PER_BLOCK = 4; ///< one per cell, row by row

/// The tiles come in up to two runs: the first fills slots 0 to 95, the second those from 128 on.
/// Between them lie the tiles of texts.
inline constexpr int TILESET_TILE_COUNT = 224;
inline constexpr int TILESET_BLOCK_TILES = 96;
inline constexpr int TILESET_BLOCK_STRIDE = 128;

/// Animation commands: parameter (2), address of the routine (2). The one that is done is the last.
inline constexpr int WORLD_ANIMATION_BANK = 63;
inline constexpr int WORLD_ANIMATION_COMMAND_BYTES = 4;
inline constexpr int WORLD_ANIMATION_MAX_COMMANDS = 64;

/// A nibble per tile slot, the low one first; its low three bits are the palette.
inline constexpr int WORLD_PALETTE_MAP_BYTES = 112;

/// Background palettes of four colours, numbered in cartridge order.
inline constexpr int WORLD_PALETTE_GROUP_COUNT = 42;
inline constexpr int WORLD_PALETTE_GROUP_BYTES = 8;
inline constexpr int PAL_BG_WATER = 3;
inline constexpr int PAL_BG_YELLOW = 4;
inline constexpr int PAL_BG_ROOF = 6;

/// Some tilesets of the third edition have eight palettes of their own, numbered on from the others
/// in this order.
inline constexpr int SPECIAL_PALETTE_BASE = WORLD_PALETTE_GROUP_COUNT;
inline constexpr std::array SPECIAL_PALETTE_TILESETS = {21, 22, 29, 5, 27, 13};

/// The mansion stores nine palettes: yellow comes from a place of its own, water takes the seventh,
/// roofs take the ninth.
inline constexpr int SPECIAL_PALETTE_MANSION = 13;

/// The ice path uses its palettes only where the environment is not indoor.
inline constexpr int SPECIAL_PALETTE_ICE_PATH = 29;
inline constexpr int SPECIAL_PALETTE_ENVIRONMENT_INDOOR = 3;

/// A roof number, or 255, for each map group; entry 0 has no group.
inline constexpr int MAP_GROUP_ROOF_COUNT = 27;
inline constexpr int ROOF_COUNT = 5;
inline constexpr int ROOF_TILES = 9;
inline constexpr int ROOF_TILE_BYTES = 144;
inline constexpr int ROOF_VRAM_TILE = 10; ///< the first tile slot that a roof takes

/// Names of the tilesets from number 1; number 0 has none.
inline constexpr auto TILESET_NAMES_BELVAN_CORRITH = std::to_array<std::string_view>({
    "QUESSALY",
    "QUESSALY_MODERN",
    "DURNHOLT",
    "HOUSE",
    "PLAYERS_HOUSE",
    "VELLCENTER",
    "GATE",
    "PORT",
    "LAB",
    "FACILITY",
    "MART",
    "MANSION",
    "GAME_CORNER",
    "LAST_FOUR_ROOM",
    "TRADITIONAL_HOUSE",
    "TRAIN_STATION",
    "CHAMPIONS_ROOM",
    "LIGHTHOUSE",
    "PLAYERS_ROOM",
    "TOWER",
    "CAVE",
    "PARK",
    "RUINS_OF_ORUNN",
    "RADIO_TOWER",
    "UNDERGROUND",
    "ICE_PATH",
    "DARK_CAVE",
    "FOREST",
});
inline constexpr auto TILESET_NAMES_QUENLOE = std::to_array<std::string_view>({
    "QUESSALY",
    "QUESSALY_MODERN",
    "DURNHOLT",
    "BATTLE_TOWER_OUTSIDE",
    "HOUSE",
    "PLAYERS_HOUSE",
    "VELLCENTER",
    "GATE",
    "PORT",
    "LAB",
    "FACILITY",
    "MART",
    "MANSION",
    "GAME_CORNER",
    "LAST_FOUR_ROOM",
    "TRADITIONAL_HOUSE",
    "TRAIN_STATION",
    "CHAMPIONS_ROOM",
    "LIGHTHOUSE",
    "PLAYERS_ROOM",
    "VELLCOM_CENTER",
    "BATTLE_TOWER_INSIDE",
    "TOWER",
    "CAVE",
    "PARK",
    "RUINS_OF_ORUNN",
    "RADIO_TOWER",
    "UNDERGROUND",
    "ICE_PATH",
    "DARK_CAVE",
    "FOREST",
    "BETA_WORD_ROOM",
    "SOLVARRE_WORD_ROOM",
    "DOMELISK_WORD_ROOM",
    "SPIRREL_WORD_ROOM",
    "PTERASK_WORD_ROOM",
});

/// The name of a tileset; empty for 0 and for numbers that the edition lacks.
std::string_view tileset_name(bool quenloe, int number);

/// The number of a named tileset, or -1.
int tileset_number(bool quenloe, std::string_view name);

} // namespace tavrel::Gen2Layout
