/*
 * Reads codes, permissions, doors and ledges from the blocks as they are drawn, so that cells
 * beyond the edge have an answer too. The other functions all start from drawn_code_at() and let
 * the ground's habits interpret the code.
 */
#include "game/world/overworld/ground/drawn_ground.h"

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/ground_habits.h"

namespace tavrel {

int drawn_code_at(const Ground& ground, Cell cell) {
    const int stored = ground.map.collision_at(cell.x, cell.y);
    // The stored code serves only where there is one and its block is unchanged. Without a tileset
    // nothing better can be worked out, so even a -1 is passed on.
    if ((stored >= 0 && !ground.changed.contains(block_of(cell))) || !ground.tileset) {
        return stored;
    }
    return ground.habits.code_in_block(
        *ground.tileset, drawn_block_for(ground.data, ground.map, block_of(cell), ground.changed),
        place_in_block(cell));
}

int drawn_permission_at(const Ground& ground, Cell cell) {
    return ground.habits.permission(drawn_code_at(ground, cell), ground.tileset);
}

bool is_door_at(const Ground& ground, Cell cell) {
    return ground.habits.is_door(ground, drawn_code_at(ground, cell));
}

std::vector<Cell> ledge_hops_at(const Ground& ground, Cell cell) {
    std::vector<Cell> hops;
    const int here = drawn_code_at(ground, cell);
    for (const Cell direction : DIRECTIONS) {
        if (ground.habits.allows_hop(ground, here, drawn_code_at(ground, cell + direction),
                                     direction)) {
            hops.push_back(direction);
        }
    }
    return hops;
}

} // namespace tavrel
