#include "game/world/overworld/ground/drawn_ground.h"

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {

int drawn_code_at(const Ground& ground, Cell cell) {
    const int stored = ground.map.collision_at(cell.x, cell.y);
    if ((stored >= 0 && !ground.changed.contains(block_of(cell))) || !ground.tileset) {
        return stored;
    }
    return code_in_block(ground,
                         drawn_block_for(ground.data, ground.map, block_of(cell), ground.changed),
                         place_in_block(cell));
}

int drawn_permission_at(const Ground& ground, Cell cell) {
    return permission_for_code(ground, drawn_code_at(ground, cell), ground.tileset);
}

bool is_door_at(const Ground& ground, Cell cell) {
    using namespace Gen2WorldCollision;
    const int code = drawn_code_at(ground, cell);
    return ground.gen1 ? gen1_is_door_tile(ground.map.tileset, code)
                       : code == COLL_DOOR || code == COLL_DOOR_79 || code == COLL_CAVE;
}

std::vector<Cell> ledge_hops_at(const Ground& ground, Cell cell) {
    using namespace Gen2WorldCollision;
    std::vector<Cell> hops;
    const int here = drawn_code_at(ground, cell);
    for (const Cell direction : DIRECTIONS) {
        if (ground.gen1 ? gen1_allows_hop(ground.map.tileset, here,
                                          drawn_code_at(ground, cell + direction), direction)
                        : allows_hop(here, direction)) {
            hops.push_back(direction);
        }
    }
    return hops;
}

} // namespace tavrel
