/*
 * Reads a tileset from a stored row and looks up what its blocks and tiles mean. The lookups go
 * through flat byte lists: a block's number and a position in it give the place of a tile or a
 * collision code, and a tile's number gives its palette. Each of them checks its arguments and the
 * list's real length, so a short list yields the fallback value.
 */
#include "game/data/records/gen2_world_tileset.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/reading.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen2/layout/world/tilesets.h"

namespace tavrel {

// The header repeats these numbers without including the layouts, so a change on one side alone
// stops the build here.
static_assert(Gen2WorldTileset::DEFAULT_TILE_COUNT == Gen2Layout::TILESET_TILE_COUNT &&
              Gen2WorldTileset::NO_TILE == Gen1Layout::TILESET_NO_TILE &&
              Gen2WorldTileset::BLOCK_TILES == Gen1Layout::TILESET_BLOCK_TILES);

Gen2WorldTileset Gen2WorldTileset::from_cache(const Record& row) {
    Gen2WorldTileset tileset;
    tileset.number = small_int_of(row, "number");
    tileset.block_count = small_int_of(row, "block_count");
    tileset.tile_count = small_int_of(row, "tile_count", DEFAULT_TILE_COUNT);
    tileset.meta = byte_list_of(row, "meta");
    tileset.collision = byte_list_of(row, "collision");
    tileset.animation_pointer = small_int_of(row, "animation_pointer");
    tileset.palette_map_pointer = small_int_of(row, "palette_map_pointer");
    tileset.palette_map = byte_list_of(row, "palette_map");
    tileset.animation_commands = list_of(row, "animation_commands");
    tileset.passable_tiles = byte_list_of(row, "passable_tiles");
    tileset.counter_tiles = byte_list_of(row, "counter_tiles");
    tileset.grass_tile = small_int_of(row, "grass_tile", NO_TILE);
    tileset.animation = small_int_of(row, "animation");
    tileset.water = flag_of(row, "water");
    for (const auto& [tile, script] : record_of(row, "bookshelves")) {
        tileset.bookshelves[static_cast<int>(number_of_text(tile))] = script;
    }
    return tileset;
}

int Gen2WorldTileset::tile_index(int block, int position) const {
    if (block < 0 || block >= block_count || position < 0 || position >= BLOCK_TILES) {
        return 0;
    }
    // Position 5 of block 2 is place 2 * 16 + 5 = 37.
    const auto place = static_cast<std::size_t>(block) * BLOCK_TILES + position;
    const int tile = place < meta.size() ? meta[place] : 0;
    // A number at or past tile_count falls back on tile 0.
    return tile < tile_count ? tile : 0;
}

int Gen2WorldTileset::collision_index(int block, int x, int y) const {
    // Block 0 is refused before the list is looked at, whatever codes the list holds for it.
    if (block < 1 || block >= block_count || x < 0 || x > 1 || y < 0 || y > 1) {
        return -1;
    }
    // The lower right cell of block 1 is place 4 + 2 + 1 = 7.
    const auto place = static_cast<std::size_t>(block) * BLOCK_CELLS + y * 2 + x;
    return place < collision.size() ? collision[place] : -1;
}

int Gen2WorldTileset::palette_index(int tile) const {
    // A negative tile may give a huge place here; the test below turns it away before the place is
    // used.
    const auto place = static_cast<std::size_t>(tile) / 2;
    if (tile < 0 || tile >= tile_count || place >= palette_map.size()) {
        return 0;
    }
    // Tile 4 takes the low half of byte 2, tile 5 the high half. The mask keeps three bits, so the
    // result runs from 0 to 7.
    return (tile % 2 == 0 ? palette_map[place] : palette_map[place] >> 4) & 7;
}

bool Gen2WorldTileset::tile_passable(int tile) const {
    // With an empty list no tile is passable.
    return std::find(passable_tiles.begin(), passable_tiles.end(), tile) != passable_tiles.end();
}

} // namespace tavrel
