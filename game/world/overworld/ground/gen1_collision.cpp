/*
 * Keeps the first generation's walking rules as constant tables of tile numbers and answers
 * questions by searching them from the start. There is no state, and each function can be called
 * by itself. gen1_permission() is the one that uses no table here: it goes by the tileset's own
 * record.
 */
#include "game/world/overworld/ground/gen1_collision.h"

#include <algorithm>

#include "game/data/records/gen2_world_tileset.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/rules/field/collision.h"

namespace tavrel::Gen2WorldCollision {
namespace {

using Gen1Layout::TILESET_CAVERN, Gen1Layout::TILESET_FOREST, Gen1Layout::TILESET_OVERWORLD;

/// Two tiles of a tileset between which nobody steps, either way.
struct TilePair {
    int tileset, one, other;
};
// Each pair is listed once, in either order, since gen1_pair_blocked() tries both ways round.
constexpr TilePair TILE_PAIRS_LAND[] = {
    {TILESET_FOREST, 48, 46}, {TILESET_FOREST, 82, 46}, {TILESET_FOREST, 85, 46},
    {TILESET_FOREST, 86, 46}, {TILESET_FOREST, 32, 46}, {TILESET_FOREST, 94, 46},
    {TILESET_FOREST, 95, 46}, {TILESET_CAVERN, 32, 5},  {TILESET_CAVERN, 65, 5},
    {TILESET_CAVERN, 42, 5},  {TILESET_CAVERN, 5, 33},
};
// Takes the place of the land pairs while surfing and is not added to them.
constexpr TilePair TILE_PAIRS_WATER[] = {
    {TILESET_FOREST, 20, 46},
    {TILESET_FOREST, 72, 46},
    {TILESET_CAVERN, 20, 5},
};

/// Ledges, all of the overworld's tileset.
constexpr struct {
    Cell direction;
    // The tile one stands on, and the one ahead that is hopped over.
    int here, ledge;
} LEDGES[] = {
    {DOWN, 44, 55}, {DOWN, 57, 54},  {DOWN, 57, 55},  {LEFT, 44, 39},
    {LEFT, 57, 39}, {RIGHT, 44, 13}, {RIGHT, 44, 29}, {RIGHT, 57, 13},
};

// No tileset is named, so these tiles count in whichever tileset they appear. A tile may serve
// several directions, as 1 does for down and up.
constexpr struct {
    Cell direction;
    int tile;
} WARP_CARPETS[] = {
    {DOWN, 1}, {DOWN, 18}, {DOWN, 23}, {DOWN, 61}, {DOWN, 4},   {DOWN, 24},  {DOWN, 51},
    {UP, 1},   {UP, 92},   {LEFT, 26}, {LEFT, 75}, {RIGHT, 15}, {RIGHT, 78},
};

struct TilesetTile {
    int tileset, tile;
    // std::ranges::find() in holds() compares whole entries with this.
    bool operator==(const TilesetTile&) const = default;
};
constexpr TilesetTile WARP_TILES[] = {
    {0, 27},  {0, 88},  {1, 26},  {1, 28},  {2, 94},  {3, 90},  {3, 92},  {3, 58},  {4, 26},
    {4, 28},  {5, 74},  {6, 94},  {7, 74},  {8, 84},  {8, 92},  {8, 50},  {9, 59},  {9, 26},
    {9, 28},  {10, 59}, {10, 26}, {10, 28}, {11, 19}, {12, 59}, {12, 26}, {12, 28}, {13, 55},
    {13, 57}, {13, 30}, {13, 74}, {15, 27}, {15, 19}, {16, 21}, {16, 85}, {16, 4},  {17, 24},
    {17, 26}, {17, 34}, {18, 26}, {18, 28}, {18, 56}, {19, 26}, {19, 28}, {19, 83}, {20, 52},
    {22, 67}, {22, 88}, {22, 32}, {22, 27}, {22, 19}, {23, 27}, {23, 59},
};
// Each of these is in WARP_TILES as well, but not the other way round: {1, 26} is a warp and no
// door.
constexpr TilesetTile DOOR_TILES[] = {
    {0, 27},  {0, 88},  {2, 94},  {3, 58},  {8, 84},  {9, 59},  {10, 59}, {12, 59},
    {13, 30}, {16, 4},  {16, 21}, {18, 28}, {18, 56}, {18, 26}, {19, 26}, {19, 28},
    {19, 83}, {20, 52}, {22, 67}, {22, 88}, {22, 27}, {23, 59}, {23, 27},
};

constexpr int DUNGEON_TILESETS[] = {3, 7, 10, 12, 13, 15, 17, 18, 19, 20, 22};

template <typename List, typename Entry>
bool holds(const List& list, const Entry& entry) {
    return std::ranges::find(list, entry) != std::ranges::end(list);
}

} // namespace

int gen1_permission(const Gen2WorldTileset* tileset, int tile, bool ostrin) {
    if (tileset == nullptr || tile < 0) {
        // A missing tile counts as wall, which closes the map at its edge.
        return WALL_TILE;
    }
    // Water is asked for first, so a shore is water even if the tileset calls its tile passable.
    if (Gen1Layout::is_shore_or_water(tileset->number, tileset->water, tile, ostrin)) {
        return WATER_TILE;
    }
    return tileset->tile_passable(tile) ? LAND_TILE : WALL_TILE;
}

// In the forest, going from 46 to 48 on foot matches {48, 46} turned round and is blocked. While
// surfing the same step is free, as only 20 and 72 are paired with 46 there.
bool gen1_pair_blocked(int tileset, int here, int ahead, bool surfing) {
    const auto parts = [&](const TilePair& pair) {
        return pair.tileset == tileset && ((pair.one == here && pair.other == ahead) ||
                                           (pair.one == ahead && pair.other == here));
    };
    return surfing ? std::ranges::any_of(TILE_PAIRS_WATER, parts)
                   : std::ranges::any_of(TILE_PAIRS_LAND, parts);
}

// The first match is enough: tiles listed twice, such as 55 or 13, have the same direction in both
// rows.
int gen1_ledge_direction(int tileset, int ledge) {
    for (const auto& row : LEDGES) {
        if (tileset == TILESET_OVERWORLD && row.ledge == ledge) {
            return facing_of(row.direction);
        }
    }
    return -1;
}

// Here the tile one stands on counts too: to the right, 29 can be hopped from 44 but not from 57.
bool gen1_allows_hop(int tileset, int here, int ahead, Cell direction) {
    return tileset == TILESET_OVERWORLD && std::ranges::any_of(LEDGES, [&](const auto& row) {
               return row.direction == direction && row.here == here && row.ledge == ahead;
           });
}

bool gen1_is_warp_tile(int tileset, int tile) {
    return holds(WARP_TILES, TilesetTile{tileset, tile});
}

bool gen1_is_door_tile(int tileset, int tile) {
    return holds(DOOR_TILES, TilesetTile{tileset, tile});
}

bool gen1_is_warp_carpet(Cell direction, int tile) {
    return std::ranges::any_of(WARP_CARPETS, [&](const auto& row) {
        return row.direction == direction && row.tile == tile;
    });
}

bool gen1_is_dungeon_tileset(int tileset) {
    return holds(DUNGEON_TILESETS, tileset);
}

} // namespace tavrel::Gen2WorldCollision
