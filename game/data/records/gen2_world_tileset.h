#pragma once

#include <map>
#include <string>

#include "game/core/bytes.h"
#include "game/core/record.h"

namespace tavrel {

/// One tileset of the first two generations: blocks of four by four tiles, and what each tile or
/// cell means to somebody who walks there.
struct Gen2WorldTileset {
    static constexpr int DEFAULT_TILE_COUNT = 224, NO_TILE = 255;
    static constexpr int BLOCK_TILES = 16, BLOCK_CELLS = 4;

    int number = 0;
    std::string name; ///< from the edition's table; empty without an entry
    int block_count = 0;
    int tile_count = DEFAULT_TILE_COUNT;
    Bytes meta; ///< the tiles of each block, row by row

    // Second generation.
    Bytes collision; ///< the codes of each block's four cells
    int animation_pointer = 0, palette_map_pointer = 0;
    Bytes palette_map; ///< two tiles in a byte
    List animation_commands;

    // First generation.
    Bytes passable_tiles, counter_tiles;
    int grass_tile = NO_TILE;
    int animation = 0;
    bool water = false;
    std::map<int, Value> bookshelves; ///< what a tile runs when it is read

    static Gen2WorldTileset from_cache(const Record& row);

    /// The tile at a position from 0 to 15 of a block, 0 where there is none.
    int tile_index(int block, int position) const;

    /// The collision code of a block's cell, each coordinate 0 or 1; -1 where there is none. Block
    /// 0 has none, so it is a wall.
    int collision_index(int block, int x, int y) const;

    int palette_index(int tile) const;
    bool tile_passable(int tile) const;
};

} // namespace tavrel
