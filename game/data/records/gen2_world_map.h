#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/records/map_events.h"

namespace tavrel {

/// One map of the first two generations, as the cartridge has it; nothing changes it. What scripts
/// and field moves do to a map is kept by the world.
///
/// A block is two by two cells, a cell is what one step crosses. (0, 0) is the top left.
struct Gen2WorldMap {
    static constexpr int BLOCK_CELLS = 2;

    int group = 0, number = 0;
    MapId id() const { return {group, number}; }
    std::string name; ///< from the edition's table; empty without an entry

    int tileset = 0;
    int environment = 0;         ///< second generation: 1 town, 2 route, 3 indoor, 4 cave, ...
    bool has_environment = true; ///< otherwise the tileset tells what lies under the open sky
    int location = 0;            ///< landmark
    int music = 0;
    int music_bank = 0; ///< first generation
    int phone_flag = 0; ///< second generation: 0 where the phone works
    int palette = 0;
    int fish_group = 0;

    int border_block = 0;
    int width_blocks = 0, height_blocks = 0;
    Bytes blocks; ///< row by row
    int collision_width = 0, collision_height = 0;
    Bytes collision; ///< a code for each cell; in the first generation a tile number

    int connection_flags = 0;
    std::vector<MapConnection> connections; ///< north, south, west, east
    MapScripts scripts;
    MapEvents events;

    // First generation.
    List texts;                            ///< text_at() counts from 1
    std::map<int, List> alternate_texts;   ///< by the address of their table
    std::map<int, Value> movement_scripts; ///< by their number

    /// The map of a stored row; what the row lacks or garbles keeps its default.
    static Gen2WorldMap from_cache(const Record& row);

    /// Under the open sky, in a town or on a route.
    bool is_outside() const;

    const Record& text_at(int id) const;
    int block_at(int x, int y) const;     ///< 0 outside
    int collision_at(int x, int y) const; ///< -1 outside
};

} // namespace tavrel
