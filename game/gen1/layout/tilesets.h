#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/gen1/layout/maps.h"

/// Tilesets of the first generation, and the names of its maps and tilesets.
namespace tavrel::Gen1Layout {

inline constexpr int TILESET_COUNT_TARSEL_MIRAVO = 24;
inline constexpr int TILESET_COUNT_OSTRIN = 25;

/// Tileset record, numbered from 0:
///   0 bank                            5 address of the passable tiles (2),  10 grass tile
///   1 address of the blocks (2)         in the layout's own bank            11 kind of animation
///   3 address of the tiles (2)        7 three tiles of counters
inline constexpr int TILESET_RECORD_SIZE = 12;
inline constexpr int TILESET_COUNTER_TILES = 3;
inline constexpr int TILESET_NO_TILE = 255; ///< in place of the grass
inline constexpr int TILESET_LIST_END = 255;
inline constexpr int TILESET_TILE_COUNT = 96;

/// A block is 4 x 4 tiles, or 2 x 2 walking cells.
inline constexpr int MAP_BLOCK_TILE_WIDTH = 4;
inline constexpr int MAP_BLOCK_CELL_WIDTH = 2;
inline constexpr int TILESET_BLOCK_TILES = 16;

/// Blocks of each tileset; the cartridges do not say.
inline constexpr std::array<int, TILESET_COUNT_TARSEL_MIRAVO> TILESET_BLOCKS_TARSEL_MIRAVO = {
    128, 19, 37, 128, 19, 116, 37, 116, 35, 128, 128, 17,
    128, 62, 23, 110, 58, 128, 79, 72,  58, 36,  128, 73};
inline constexpr std::array<int, TILESET_COUNT_OSTRIN> TILESET_BLOCKS_OSTRIN = {
    128, 19, 40,  128, 19,  116, 40, 116, 35, 128, 128, 17, 128,
    62,  23, 110, 58,  128, 79,  72, 58,  36, 128, 73,  20};

// Tilesets that rules name, besides those in maps.h
inline constexpr int TILESET_OVERWORLD = 0;
inline constexpr int TILESET_FOREST = 3;
inline constexpr int TILESET_SHIP = 13;
inline constexpr int TILESET_SHIP_PORT = 14;
inline constexpr int TILESET_CEMETERY = 15;
inline constexpr int TILESET_INTERIOR = 16;
inline constexpr int TILESET_CAVERN = 17;
inline constexpr int TILESET_PLATEAU = 23;
inline constexpr std::string_view TILESET_NAME_BEACH_HOUSE = "BEACH_HOUSE"; ///< the last

inline constexpr int WATER_TILE = 20;

/// The tile of a block, counted row by row, that decides whether one of its cells can be walked on:
/// the lower left of the cell's four. Grass is asked of the one right of it. Both coordinates are 0
/// or 1.
constexpr int cell_tile_index(int cell_x, int cell_y) {
    return (cell_y * 2 + 1) * MAP_BLOCK_TILE_WIDTH + cell_x * 2;
}
constexpr int cell_encounter_tile_index(int cell_x, int cell_y) {
    return cell_tile_index(cell_x, cell_y) + 1;
}

/// The identifiers of a map and of a tileset, both numbered from 0; empty for what the edition
/// lacks.
std::string map_name(std::string_view id, int number);
std::string tileset_name(std::string_view id, int number);

} // namespace tavrel::Gen1Layout
