#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/gen3/world/metatile.h"

namespace tavrel {

/// How a tileset moves: which frames are copied over which of its tiles, and when.
struct Gen3TilesetAnim {
    /// Copies a frame in every `every`-th frame of the tileset's counter.
    struct Row {
        int every = 1, at = 0;
        int div = 1, sub = 0, add = 0; ///< what makes the counter the index of a frame
        int from = 0, below = 65536;   ///< the indexes for which it copies anything
        std::vector<int> table;        ///< the frames by their keys
        int bytes = 0;                 ///< of a frame
        int tile = -1;                 ///< the first tile to be replaced, or -1 and then
        std::optional<int> palette;    ///< the palette
        bool operator==(const Row&) const = default;
    };

    std::string name;  ///< empty for a tileset that never moves
    int length = -1;   ///< after how many frames it begins again; -1: with the other tileset
    bool sync = false; ///< it begins in step with the other tileset
    std::vector<Row> rows;
    std::map<int, ByteView> frames;
};

/// What a half of a map's blocks are drawn from. Views belong to whoever read it.
struct Gen3Tileset {
    bool secondary = false;
    int tile_offset = 0, palette_offset = 0; ///< the first that it fills of the map's
    int metatile_offset = 0, metatile_count = 0;
    int attribute_size = 0;

    ByteView tiles, metatiles, attributes, palettes;
    /// What follows the metatiles and their attributes in the dump: maps may use numbers beyond.
    ByteView metatile_tail, attribute_tail;
    Gen3TilesetAnim animation;
};

} // namespace tavrel
