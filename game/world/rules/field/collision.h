#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct Gen2WorldTileset;

/// What the collision codes of the second generation mean to somebody who walks there, and the
/// questions that both generations answer. gen1_collision.h has the first generation's own.
///
/// A cell has a code from 0 to 255; in the first generation it has the number of a tile instead. -1
/// says that there is no code, as outside the map.
namespace Gen2WorldCollision {

/// Permissions
inline constexpr int LAND_TILE = 0, WATER_TILE = 1, WALL_TILE = 15;

inline constexpr int FACE_RIGHT = 1, FACE_LEFT = 2, FACE_UP = 4, FACE_DOWN = 8;

/// The bit of a direction, 0 for anything else.
constexpr int face_mask_for_direction(Cell direction) {
    return direction == UP      ? FACE_UP
           : direction == DOWN  ? FACE_DOWN
           : direction == LEFT  ? FACE_LEFT
           : direction == RIGHT ? FACE_RIGHT
                                : 0;
}

inline constexpr int COLL_HEADBUTT_TREE = 0x15, COLL_HEADBUTT_TREE_1D = 0x1D;
inline constexpr int COLL_LONG_GRASS = 0x14, COLL_LONG_GRASS_1C = 0x1C;
inline constexpr int COLL_ICE = 0x23, COLL_ICE_2B = 0x2B;
inline constexpr int COLL_WHIRLPOOL = 0x24, COLL_WHIRLPOOL_2C = 0x2C;
inline constexpr int COLL_WATERFALL = 0x33, COLL_CURRENT_DOWN = 0x3B;
inline constexpr int COLL_PIT = 0x60, COLL_PIT_68 = 0x68;
inline constexpr int COLL_DOOR = 0x71, COLL_DOOR_79 = 0x79, COLL_STAIRCASE = 0x7A, COLL_CAVE = 0x7B;
inline constexpr int COLL_COUNTER = 0x90, COLL_COUNTER_98 = 0x98;

int permission_for(int code);
bool talks(int code); ///< something there answers the A button

enum class Grass { NONE, TALL, LONG };
Grass grass_kind(int code);
inline bool is_grass(int code) {
    return grass_kind(code) != Grass::NONE;
}
inline bool is_long_grass(int code) {
    return grass_kind(code) == Grass::LONG;
}

/// Wild creatures may appear there even under the open sky.
bool gates_encounter(int code);
bool is_ice(int code);

/// Whether one hops off this cell in a direction.
bool allows_hop(int code, Cell direction);

/// The sides of a cell that are walled, as face bits.
int side_wall_face_mask(int code);

/// Whether a wall stops a person of the map. The player obeys tile_permissions() instead.
bool side_wall_step_blocked(int from, int to, Cell direction);

/// Codes of a cell and its neighbours.
struct Surroundings {
    int here = -1, above = -1, below = -1, left = -1, right = -1;
};

/// The directions in which the player cannot leave a cell, as face bits. In the first two editions
/// a neighbour's wall blocks the way down, wherever it stands.
int tile_permissions(const Surroundings& codes, bool quenloe);

/// Carpets that are left by pressing towards the edge of the map.
Cell directional_warp_direction(int code); ///< NO_DIRECTION for other codes
inline bool is_directional_warp(int code) {
    return directional_warp_direction(code) != NO_DIRECTION;
}
bool is_warp_tile(int code);
bool is_pit_tile(int code);

/// Who arrives there by a warp looks down.
bool faces_down_on_spawn(int code);

/// What a cell does with the player who stands on it.
struct ForcedAction {
    enum Kind { NONE, FORCE_TURN, WALK, LEDGE } kind = NONE; ///< LEDGE: see forced_movement()
    Cell direction = NO_DIRECTION;
    bool operator==(const ForcedAction&) const = default;
};
ForcedAction forced_action(int code);

/// One talks across it.
bool is_counter(int code);

/// The standard script that a piece of furniture runs, or -1.
int tile_collision_std_index(int code, bool quenloe);

} // namespace Gen2WorldCollision
} // namespace tavrel
