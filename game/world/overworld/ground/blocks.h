#pragma once

#include <vector>

#include "game/core/picture.h"
#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/world/overworld/maps/map_changes.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;
struct Ground;
struct Overworld;

/// A block that took another's place, or why it did not: "invalid_block_cell" or "invalid_block".
struct BlockChange : Result {
    Cell cell; ///< in blocks
    int block = 0;
};

/// The block that lies there now, 0 outside the map.
int block_at(const Ground& ground, Cell block);

/// Until the map is left or loaded again.
BlockChange change_block(Overworld& world, Cell block, int number);

/// The block that is drawn there. Beyond the edge that is a strip of a connected map or else the
/// map's border block, which is also seen where the second generation has block 0.
int drawn_block_for(const GameData& data, const Gen2WorldMap& map, Cell block,
                    const ChangedBlocks& changed = {});
int drawn_block_of(const GameData& data, const Gen2WorldMap& map, int number);

// Tiles, four by four to a block

/// -1 outside the map.
int tile_index_at(const Ground& ground, Cell tile);

/// As drawn, row by row, beyond the edge too.
std::vector<int> tile_indices_in_window(const Ground& ground, Cell origin, Size size);

/// The tile in the top left corner of the handheld's screen.
Cell screen_origin_tile(const Overworld& world);

/// First generation: writes a tile over whole rows of the screen.
void erase_screen_rows(Overworld& world, int first_row, int rows, int tile);

} // namespace tavrel
