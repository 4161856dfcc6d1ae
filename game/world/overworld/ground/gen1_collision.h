#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldTileset;

/// What the tiles of the first generation mean to somebody who walks there. A cell has the number
/// of its lower left tile where the second generation has a collision code.
namespace Gen2WorldCollision {

int gen1_permission(const Gen2WorldTileset* tileset, int tile, bool ostrin = false);

/// Whether the edge between two tiles cannot be crossed though both can be walked on.
bool gen1_pair_blocked(int tileset, int here, int ahead, bool surfing);

/// The facing in which one hops over a ledge, -1 for other tiles.
int gen1_ledge_direction(int tileset, int ledge);
bool gen1_allows_hop(int tileset, int here, int ahead, Cell direction);

bool gen1_is_warp_tile(int tileset, int tile);
bool gen1_is_door_tile(int tileset, int tile);

/// Whether a warp is taken by walking off it towards this tile.
bool gen1_is_warp_carpet(Cell direction, int tile);

/// Warps within a dungeon tileset lead to their own cells, others keep the player in place.
bool gen1_is_dungeon_tileset(int tileset);

} // namespace Gen2WorldCollision
} // namespace tavrel
