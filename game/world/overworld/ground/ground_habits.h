#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Gen2WorldTileset;
struct Ground;

/// How each generation reads the ground: a cell has a collision code there, or the number of a
/// tile; -1 stands for none. `ground.h` asks for all of this by cells.
struct GroundHabits {
    static const GroundHabits& of(const GameData& data);

    bool cells_have_codes;    ///< with ice, whirlpools and the like; otherwise numbers of tiles
    bool block_0_is_border;   ///< and drawn like it
    bool border_can_be_faced; ///< the player finds what lies there; otherwise nothing

    /// The code that a cell of a block has, each coordinate of its place being 0 or 1.
    int (*code_in_block)(const Gen2WorldTileset& tileset, int block, Cell place);

    /// Land, water or wall.
    int (*permission)(int code, const Gen2WorldTileset* tileset);

    bool (*edge_blocked)(const Ground& ground, Cell from, int code_ahead, Cell direction);
    bool (*allows_hop)(const Ground& ground, int here, int ahead, Cell direction);
    bool (*is_tree)(const Ground& ground, int code);    ///< that can be cut
    bool (*is_counter)(const Ground& ground, int code); ///< one talks across it
    bool (*is_door)(const Ground& ground, int code);
    bool (*grows_grass)(const Ground& ground, Cell cell);

    /// Whether a cell lets the player go a way that he chooses: a current does not, a door only
    /// lets him out.
    bool (*lets_go)(const Ground& ground, Cell cell, Cell direction);
};

} // namespace tavrel
