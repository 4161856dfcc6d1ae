/*
 * Decides where the companion turns up after a change of map and which way it looks there.
 * spawn_after_warp() boils the warp down to a spawn state, which the other two functions later
 * turn into a cell and a facing, when the player's place is known. Facings are counted 0 to 3
 * here.
 */
#include "game/world/gen1/companion/companion_spawn.h"

#include "game/core/numbers.h"
#include "game/gen1/layout/maps.h"
#include "game/world/gen1/companion/companion_body.h"

namespace tavrel {

namespace {

using Gen1Layout::HOLLICKS_LAB, Gen1Layout::STONE_TUNNEL_1F;

constexpr int ROUTE_22_GATE = 193, ROUTE_2_GATE = 49, ZE_ZEVO_B1F = 60;
constexpr int WENDROW_FOREST_NORTH_GATE = 47, WENDROW_FOREST_SOUTH_GATE = 50;

/// The last road's second floor, and gates that are entered from the side.
constexpr int OUTSIDE_BELOW_MAPS[] = {194, 76, 79, 186, 190, 184, 84};

/// Entered from below, but from above these have no room beside the player.
constexpr int OUTSIDE_FACING_MAPS[] = {
    WENDROW_FOREST_NORTH_GATE, 230, 62, 94, 128, ROUTE_2_GATE, 164};

/// The forest, rest houses, lifts and a laboratory with pads that warp.
constexpr int WARP_PAD_RIGHT_MAPS[] = {51, 221, 223, 224, 225, 222, 236, 127, 168, 169, 170};

} // namespace

CompanionSpawn spawn_after_warp(const Warped& warped) {
    const int map = warped.destination;
    const bool down = warped.facing == FACING_DOWN, up = warped.facing == FACING_UP;
    // Coming from outside is asked first and settles the matter, whatever the other flags say.
    if (warped.from_outside) {
        if (map == HOLLICKS_LAB) {
            return SPAWN_LEFT;
        }
        if (map == ZE_ZEVO_B1F || map == STONE_TUNNEL_1F) {
            return SPAWN_ON_PLAYER_DOWN;
        }
        if (is_one_of(map, OUTSIDE_BELOW_MAPS)) {
            return SPAWN_BELOW;
        }
        // Only a player who looks down finds no room beside him; with any other facing it stands
        // to his right.
        const bool narrow = map == ROUTE_22_GATE || is_one_of(map, OUTSIDE_FACING_MAPS);
        return narrow && down ? SPAWN_ON_PLAYER_DOWN : SPAWN_RIGHT;
    }
    if (warped.to_last_map) {
        // Here the map that is left counts, not the one that is entered.
        const bool gate = warped.map_left == ROUTE_22_GATE || warped.map_left == ROUTE_2_GATE;
        return gate && up ? SPAWN_RIGHT : SPAWN_ON_PLAYER_DOWN;
    }
    // The two forest gates depend on the facing: the north one puts it to the right if he looks
    // up, the south one unless he looks down. The listed maps do so for every facing.
    const bool right = map == WENDROW_FOREST_NORTH_GATE   ? up
                       : map == WENDROW_FOREST_SOUTH_GATE ? !down
                                                          : is_one_of(map, WARP_PAD_RIGHT_MAPS);
    return right ? SPAWN_RIGHT : SPAWN_ON_PLAYER;
}

Cell spawn_cell(int spawn, Cell player, int player_facing) {
    // With the player at (5, 5) looking left, behind is (6, 5) and in front is (4, 5).
    const Cell ahead = direction_of(player_facing);
    switch (spawn) {
        case SPAWN_ON_PLAYER:
        case SPAWN_ON_PLAYER_DOWN:
            return player;
        case SPAWN_BEHIND:
            return player - ahead;
        case SPAWN_BELOW:
            return player + DOWN;
        case SPAWN_ABOVE:
            return player + UP;
        case SPAWN_LEFT:
            return player + LEFT;
        case SPAWN_IN_FRONT:
            return player + ahead;
        // Any number without a case of its own, such as one from a stored record, ends up on the
        // right too.
        default:
            return player + RIGHT;
    }
}

int spawn_facing(int spawn, int player_facing, int otherwise) {
    switch (spawn) {
        case SPAWN_ON_PLAYER:
        case SPAWN_RIGHT:
        case SPAWN_BELOW:
        case SPAWN_LEFT:
            return player_facing;
        case SPAWN_ON_PLAYER_DOWN:
            return FACING_DOWN;
        case SPAWN_IN_FRONT:
            // It looks back at the player.
            return opposite_facing(player_facing);
        default:
            // Behind and above have no fixed facing, so the caller's is taken.
            return otherwise;
    }
}

} // namespace tavrel
