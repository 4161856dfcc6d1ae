#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "game/core/bytes.h"
#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldMap;

/// Blocks of one map that are not those of the cartridge, by their place in blocks.
using ChangedBlocks = std::map<Cell, int>;

/// A map that is shown beside the current one.
struct MapPlacement {
    const Gen2WorldMap* map = nullptr;
    Cell origin; ///< its first block, in blocks from the current map's first
};

/// Which blocks of an indoor map the handheld's screen can show from anywhere the player can walk.
struct CameraReach {
    const Gen2WorldMap* map = nullptr; ///< for which it was measured, like the next
    int block_revision = -1;
    std::vector<std::uint8_t> walked; ///< by cell
    std::vector<std::uint8_t> blocks; ///< by block, with the margin around the map
    int revision = 0;                 ///< rises with each measurement
};

/// What lies on the current map and around it. All of it ends with the map.
struct MapChanges {
    ChangedBlocks blocks;
    std::map<Cell, int> screen_tiles; ///< first generation: tiles written over the map's, by tile

    /// Rises whenever blocks, written tiles or the maps around may have changed.
    int revision = 0;

    std::vector<MapPlacement> placements;
    bool placed = false;
    CameraReach camera;
};

/// A standing order of a map's script, looked at in each pass: run a script when a boulder lies on
/// a pit.
struct CommandQueue {
    static constexpr int CAPACITY = 4, NONE = 0, STONE_TABLE = 2;

    struct Stone {
        int warp = 0;   ///< the pit's warp, counted from 1
        int object = 0; ///< the boulder's place among the objects plus 2
        int script = 0;
    };

    bool used = false;
    int bank = 0, address = 0;
    int type = NONE;
    std::vector<Stone> stones;
};
using CommandQueues = std::array<CommandQueue, CommandQueue::CAPACITY>;

} // namespace tavrel
