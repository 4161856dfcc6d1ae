/*
 * Answers what a collision code means to somebody who walks there: whether the cell is land, water
 * or wall, where it is walled, what it forces on the player and what its furniture runs. The
 * answers come from a table of 256 permissions, from the code's upper half, which names a family
 * whose low bits choose a direction, and from short lists of single codes. A code outside 0 to 255
 * counts as a wall and belongs to no family, so -1 may be passed in for a missing cell. No
 * function keeps any state.
 */
#include "game/world/rules/field/collision.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace tavrel::Gen2WorldCollision {
namespace {

constexpr std::uint8_t L = LAND_TILE, W = WATER_TILE, X = WALL_TILE;
// TALK is a bit above the permission values 0, 1 and 15, so one byte can hold both. XT is 31, and
// taking the bit away gives 15 again.
constexpr std::uint8_t TALK = 16, WT = W | TALK, XT = X | TALK;

// The code's upper half is the row and its lower half the column: 0x12 is the third entry of the
// second row, a wall that answers.
constexpr std::uint8_t PERMISSIONS[256] = {
    // 0   1   2   3   4   5   6   7   8   9   A   B   C   D   E   F
    L, L, L,  L, L,  L,  L, X, L, L, L,  L, L,  L,  L, X, // 00
    L, L, XT, L, L,  XT, L, L, L, L, XT, L, L,  XT, L, L, // 10
    W, W, WT, L, WT, W,  W, X, W, W, WT, L, WT, W,  W, X, // 20
    W, W, W,  W, W,  W,  W, W, W, W, W,  W, W,  W,  W, W, // 30
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // 40
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // 50
    L, L, X,  L, L,  L,  L, L, L, L, X,  L, L,  L,  L, L, // 60
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // 70
    X, X, X,  X, X,  L,  L, L, X, X, X,  X, X,  L,  L, L, // 80
    X, X, X,  X, X,  X,  X, X, X, X, X,  X, X,  X,  X, X, // 90
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // A0
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // B0
    W, W, W,  W, W,  W,  W, W, W, W, W,  W, W,  W,  W, W, // C0
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // D0
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, L, // E0
    L, L, L,  L, L,  L,  L, L, L, L, L,  L, L,  L,  L, X, // F0
};

// Families of codes, by their upper half
constexpr int TALL_GRASS = 0x10, WATER = 0x20, CURRENT = 0x30, WALK = 0x40, WALK_ALT = 0x50,
              WARPS = 0x70, LEDGES = 0xA0, SIDE_WALLS = 0xB0, SIDE_BUOYS = 0xC0;

// Within a family the low bits choose the direction.
constexpr int R = FACE_RIGHT, F = FACE_LEFT, U = FACE_UP, D = FACE_DOWN;
// Entries 4 to 7 hold two sides, and one matching bit is enough for a hop: 0xA4 lets one hop to
// the right or down.
constexpr int LEDGE_FACE_MASK[8] = {R, F, U, D, R | D, D | F, U | R, U | F};
constexpr int SIDE_WALL_FACE_MASK[8] = {R, F, U, D, D | R, D | F, U | R, U | F};
// By the low three bits of the cell that is left. The direction of the step plays no part in it.
constexpr bool SIDE_WALL_LEAVE_BLOCKED[8] = {false, false, true, false, false, true, true, true};
constexpr Cell CURRENT_DIRECTION[4] = {RIGHT, LEFT, UP, DOWN};
// This family starts one later than WALK_ALT: 0x41 and 0x50 both walk to the right, while 0x40
// forces nothing.
constexpr Cell WALK_DIRECTION[8] = {NO_DIRECTION, RIGHT, LEFT, UP, DOWN};
constexpr Cell WALK_ALT_DIRECTION[8] = {RIGHT, LEFT, UP, DOWN};

constexpr int WARP_STEP_CODES[] = {COLL_DOOR, COLL_DOOR_79, COLL_STAIRCASE, COLL_CAVE};
constexpr int SPAWN_FACING_DOWN_CODES[] = {0x71, 0x79, 0x7A, 0x73, 0x7B, 0x74, 0x7C, 0x75, 0x7D};
constexpr int ENCOUNTER_TILE_CODES[] = {0x08, 0x18, 0x14, 0x28, 0x29, 0x48, 0x49, 0x4A, 0x4B, 0x4C};

constexpr struct {
    int code;
    Cell direction;
} DIRECTIONAL_WARPS[] = {{0x70, DOWN}, {0x78, UP}, {0x76, LEFT}, {0x7E, RIGHT}};

constexpr struct {
    // The two columns differ only for 0x93, which gives 49 with quenloe and 43 without.
    int code, quenloe, others;
} FURNITURE[] = {
    {0x91, 3, 3},   // bookshelf
    {0x93, 49, 43}, // PC
    {0x94, 11, 11}, // radio
    {0x95, 7, 7},   // town map
    {0x96, 6, 6},   // shelf of a shop
    {0x97, 9, 9},   // television
    {0x9D, 8, 8},   // window
    {0x9F, 5, 5},   // incense burner
};

constexpr bool exists(int code) {
    return code >= 0 && code <= 0xFF;
}

/// -1 for no code.
constexpr int family(int code) {
    // The check must come first: -1 & 0xF0 is 0xF0, which would pass for a real family.
    return exists(code) ? code & 0xF0 : -1;
}

template <typename List>
constexpr bool holds(const List& list, int code) {
    return std::ranges::find(list, code) != std::ranges::end(list);
}

ForcedAction walk(Cell direction) {
    return direction == NO_DIRECTION ? ForcedAction{} : ForcedAction{ForcedAction::WALK, direction};
}

} // namespace

int permission_for(int code) {
    return exists(code) ? PERMISSIONS[code] & ~TALK : WALL_TILE;
}

bool talks(int code) {
    return exists(code) && (PERMISSIONS[code] & TALK) != 0;
}

Grass grass_kind(int code) {
    if (code == COLL_LONG_GRASS || code == COLL_LONG_GRASS_1C) {
        return Grass::LONG;
    }
    // This accepts 0x10, 0x18, 0x20 and 0x28. Long grass, 0x14 and 0x1C, has other low bits and
    // would come out as NONE, so it is answered above.
    const bool grassy = family(code) == TALL_GRASS || family(code) == WATER;
    return grassy && (code & 7) == 0 ? Grass::TALL : Grass::NONE;
}

bool gates_encounter(int code) {
    return holds(ENCOUNTER_TILE_CODES, code);
}

bool is_ice(int code) {
    return code == COLL_ICE || code == COLL_ICE_2B;
}

bool allows_hop(int code, Cell direction) {
    return family(code) == LEDGES &&
           (LEDGE_FACE_MASK[code & 7] & face_mask_for_direction(direction)) != 0;
}

int side_wall_face_mask(int code) {
    const bool walled = family(code) == SIDE_WALLS || family(code) == SIDE_BUOYS;
    return walled ? SIDE_WALL_FACE_MASK[code & 7] : 0;
}

bool side_wall_step_blocked(int from, int to, Cell direction) {
    // A step without one of the four directions is never blocked, even off a cell that holds its
    // walker.
    if (face_mask_for_direction(direction) == 0) {
        return false;
    }
    // The cell that is left blocks by its code alone, the one that is entered only by a wall on
    // the side where the walker comes in. A step to the right into 0xB1, walled on its left, is
    // refused.
    const bool held = side_wall_face_mask(from) != 0 && SIDE_WALL_LEAVE_BLOCKED[from & 7];
    return held || (side_wall_face_mask(to) & face_mask_for_direction(-direction)) != 0;
}

int tile_permissions(const Surroundings& codes, bool quenloe) {
    int blocked = side_wall_face_mask(codes.here);
    const auto neighbour = [&](int code, int its_face, int ours) {
        // Only the side that touches the middle cell counts. If the right neighbour is 0xB1,
        // walled on its left, the mask gains FACE_RIGHT with quenloe and FACE_DOWN without.
        if ((side_wall_face_mask(code) & its_face) != 0) {
            blocked |= quenloe ? ours : FACE_DOWN;
        }
    };
    neighbour(codes.below, FACE_UP, FACE_DOWN);
    neighbour(codes.above, FACE_DOWN, FACE_UP);
    neighbour(codes.right, FACE_LEFT, FACE_RIGHT);
    neighbour(codes.left, FACE_RIGHT, FACE_LEFT);
    return blocked;
}

Cell directional_warp_direction(int code) {
    for (const auto& carpet : DIRECTIONAL_WARPS) {
        if (carpet.code == code) {
            return carpet.direction;
        }
    }
    return NO_DIRECTION;
}

bool is_warp_tile(int code) {
    // Pits have codes in the 0x60 family, so the test for the warp family alone would miss them.
    return is_pit_tile(code) || family(code) == WARPS;
}

bool is_pit_tile(int code) {
    return code == COLL_PIT || code == COLL_PIT_68;
}

bool faces_down_on_spawn(int code) {
    return holds(SPAWN_FACING_DOWN_CODES, code);
}

ForcedAction forced_action(int code) {
    // Whirlpools share the family of water, which the switch below leaves without an action, so
    // they have to be caught before it.
    if (code == COLL_WHIRLPOOL || code == COLL_WHIRLPOOL_2C) {
        return {ForcedAction::FORCE_TURN};
    }
    switch (family(code)) {
        case CURRENT:
            // Two bits are enough because the directions repeat every four codes: 0x33 and 0x3B
            // both give 3, down.
            return walk(CURRENT_DIRECTION[code & 3]);
        case WALK:
            return walk(WALK_DIRECTION[code & 7]);
        case WALK_ALT:
            return walk(WALK_ALT_DIRECTION[code & 7]);
        case WARPS:
            // Only doors, staircases and caves push the player a step down; other codes of the
            // warp family leave him standing.
            return holds(WARP_STEP_CODES, code) ? walk(DOWN) : ForcedAction{};
        default:
            return {};
    }
}

bool is_counter(int code) {
    return code == COLL_COUNTER || code == COLL_COUNTER_98;
}

int tile_collision_std_index(int code, bool quenloe) {
    for (const auto& row : FURNITURE) {
        if (row.code == code) {
            return quenloe ? row.quenloe : row.others;
        }
    }
    return -1;
}

} // namespace tavrel::Gen2WorldCollision
