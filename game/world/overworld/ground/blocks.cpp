/*
 * Answers which block and which tile lies or is drawn at a place of a map, and records changes to
 * blocks and screen tiles while the game runs. A changed block goes before the one stored in the
 * map. Beyond the edge, drawn_block_for() asks the connected maps and falls back on the border
 * block, and tile_indices_in_window() builds on that. change_block() and erase_screen_rows() write
 * to world.changes and raise its revision; the other functions only read.
 */
#include "game/world/overworld/ground/blocks.h"

#include <algorithm>
#include <cmath>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/ground/placements.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/view.h"

namespace tavrel {

namespace {

constexpr int BLOCK_TILES = 4;       ///< on each side
constexpr int STRIP_DEPTH = 3;       ///< blocks of a connected map that are seen over the edge
constexpr int BACKGROUND_TILES = 32; ///< the width of the handheld's background

bool on_map(const Gen2WorldMap& map, Cell block) {
    return block.x >= 0 && block.y >= 0 && block.x < map.width_blocks &&
           block.y < map.height_blocks;
}

// The list is sparse: a block without an entry is the one stored in the map.
int with_changes(const Gen2WorldMap& map, Cell block, const ChangedBlocks& changed) {
    if (!changed.empty()) {
        const auto change = changed.find(block);
        if (change != changed.end()) {
            return change->second;
        }
    }
    return map.block_at(block.x, block.y);
}

/// Whether a place beyond the edge lies within what a connection shows.
bool covers(const Gen2WorldMap& map, const MapConnection& connection, Cell block) {
    // Half open: upwards this takes rows -3 to -1, and downwards on a map 10 blocks high rows 10
    // to 12.
    const auto band = [](int place, int from) {
        return place >= from && place < from + STRIP_DEPTH;
    };
    const Cell way = connection.direction;
    if (!(way == UP      ? band(block.y, -STRIP_DEPTH)
          : way == DOWN  ? band(block.y, map.height_blocks)
          : way == LEFT  ? band(block.x, -STRIP_DEPTH)
          : way == RIGHT ? band(block.x, map.width_blocks)
                         : false)) {
        return false;
    }
    // Without a length the connection takes up the whole side, corners included.
    if (connection.length <= 0) {
        return true;
    }
    // A connection up or down has no x part in its direction, so its strip runs along x and is
    // placed by the x offset.
    const bool along_x = way.x == 0;
    const int offset = along_x ? connection.x_offset : connection.y_offset;
    // The offset counts against the strip, and the strip begins at most 3 blocks before the map's
    // corner. An offset that comes to 5 blocks gives max(-3, -5) = -3, and with a length of 8 the
    // places -3 to 4 are covered.
    const int start = std::max(-STRIP_DEPTH, -block_of(offset));
    const int place = along_x ? block.x : block.y;
    return place >= start && place < start + connection.length;
}

/// The block of a connected map that is seen beyond the edge, -1 for none.
int strip_block(const GameData& data, const Gen2WorldMap& map, Cell block,
                const ChangedBlocks& changed) {
    // Goes from the last connection to the first, so where two strips overlap in a corner the
    // later one in the list wins, provided that its map has a block there.
    for (auto connection = map.connections.rbegin(); connection != map.connections.rend();
         ++connection) {
        if (!covers(map, *connection, block)) {
            continue;
        }
        const Gen2WorldMap* target =
            data.maps().world_map(connection->map.group, connection->map.number);
        if (!target) {
            continue;
        }
        const Cell place = block - connection_origin_blocks(map, *target, *connection);
        if (on_map(*target, place)) {
            // The changes belong to the map one is on. A neighbour is shown as stored, unless the
            // map is connected to itself.
            return with_changes(*target, place, target == &map ? changed : Ground::NO_CHANGES);
        }
    }
    return -1;
}

/// Where a tile lies in its block, counted row by row.
int tile_place(Cell tile) {
    // The mask also works for negative tiles: -1 becomes 3, the last column or row of the block
    // before. Tile (6, 9) gives 1 * 4 + 2 = 6.
    return (tile.y & (BLOCK_TILES - 1)) * BLOCK_TILES + (tile.x & (BLOCK_TILES - 1));
}

// Halves twice, from tiles to cells and from cells to blocks: tile 9 is in cell 4, which is in
// block 2.
Cell block_of_tile(Cell tile) {
    return block_of(block_of(tile));
}

} // namespace

int block_at(const Ground& ground, Cell block) {
    return with_changes(ground.map, block, ground.changed);
}

BlockChange change_block(Overworld& world, Cell block, int number) {
    if (!on_map(*world.map, block)) {
        return {Result::failure("invalid_block_cell"), block, number};
    }
    if (number < 0 || number >= world.tileset->block_count) {
        return {Result::failure("invalid_block"), block, number};
    }
    // Putting the map's own block back removes the entry, so the list keeps real differences only;
    // drawn_code_at() takes any entry as a sign that the stored codes no longer hold.
    if (number == world.map->block_at(block.x, block.y)) {
        world.changes.blocks.erase(block);
    } else {
        world.changes.blocks[block] = number;
    }
    // Raised for each accepted change, even if the same block lay there before.
    ++world.changes.revision;
    return {Result::success(), block, number};
}

int drawn_block_for(const GameData& data, const Gen2WorldMap& map, Cell block,
                    const ChangedBlocks& changed) {
    const int number = on_map(map, block) ? with_changes(map, block, changed)
                                          : strip_block(data, map, block, changed);
    // A block 0 that comes from a connected map is also replaced by this map's border block, not
    // by its own.
    return number < 0 ? map.border_block : drawn_block_of(data, map, number);
}

int drawn_block_of(const GameData& data, const Gen2WorldMap& map, int number) {
    return number == 0 && GroundHabits::of(data).block_0_is_border ? map.border_block : number;
}

// Goes by the block that lies there, not the one drawn: block 0 stays block 0 here.
int tile_index_at(const Ground& ground, Cell tile) {
    const Cell block = block_of_tile(tile);
    return ground.tileset && on_map(ground.map, block)
               ? ground.tileset->tile_index(block_at(ground, block), tile_place(tile))
               : -1;
}

std::vector<int> tile_indices_in_window(const Ground& ground, Cell origin, Size size) {
    std::vector<int> tiles;
    if (size.width <= 0 || size.height <= 0) {
        return tiles;
    }
    // The cast comes first, so that the product is formed as std::size_t and not as int.
    tiles.reserve(static_cast<std::size_t>(size.width) * size.height);
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            const Cell tile = origin + Cell{x, y};
            // Blocks of a connected map are looked up in this map's tileset too.
            tiles.push_back(ground.tileset
                                ? ground.tileset->tile_index(
                                      drawn_block_for(ground.data, ground.map, block_of_tile(tile),
                                                      ground.changed),
                                      tile_place(tile))
                                : -1);
        }
    }
    return tiles;
}

Cell screen_origin_tile(const Overworld& world) {
    // A cell is two tiles wide, so an origin 3.5 cells from the left edge gives tile 7.
    constexpr int TILE_PIXELS = CELL_PIXELS / 2;
    const PointF origin = visible_origin_cells(world);
    return {static_cast<int>(std::floor(origin.x * CELL_PIXELS)) / TILE_PIXELS,
            static_cast<int>(std::floor(origin.y * CELL_PIXELS)) / TILE_PIXELS};
}

void erase_screen_rows(Overworld& world, int first_row, int rows, int tile) {
    const Cell origin = screen_origin_tile(world);
    for (int y = 0; y < rows; ++y) {
        for (int x = 0; x < BACKGROUND_TILES; ++x) {
            // The key is a tile of the map, reckoned from where the view stands during this call,
            // not a place on the screen.
            world.changes.screen_tiles[origin + Cell{x, first_row + y}] = tile;
        }
    }
    ++world.changes.revision;
}

} // namespace tavrel
