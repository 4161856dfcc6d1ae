#include "game/world/overworld/ground/ground.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"

namespace tavrel {

const ChangedBlocks Ground::NO_CHANGES;

Ground::Ground(const Overworld& world)
    : data(world.data),
      map(*world.map),
      tileset(world.tileset),
      changed(world.changes.blocks),
      mode(world.player.mode),
      gen1(world.gen1),
      quenloe(world.quenloe) {}

Ground::Ground(const GameData& data, const Gen2WorldMap& map, const ChangedBlocks& changed,
               MovementMode mode)
    : data(data),
      map(map),
      tileset(data.tilesets().world_tileset(map.tileset)),
      changed(changed),
      mode(mode),
      gen1(data.generation() == 1),
      quenloe(data.is_quenloe_profile()) {}

bool cell_in_bounds(const Ground& ground, Cell cell) {
    return cell.x >= 0 && cell.y >= 0 && cell.x < ground.map.collision_width &&
           cell.y < ground.map.collision_height;
}

int code_in_block(const Ground& ground, int block, Cell place) {
    return ground.gen1
               ? ground.tileset->tile_index(block, Gen1Layout::cell_tile_index(place.x, place.y))
               : ground.tileset->collision_index(block, place.x, place.y);
}

int collision_code_at(const Ground& ground, Cell cell) {
    if (!ground.tileset) {
        return -1;
    }
    if (!ground.changed.empty()) {
        const auto change = ground.changed.find(block_of(cell));
        if (change != ground.changed.end()) {
            return code_in_block(ground, change->second, place_in_block(cell));
        }
    }
    return ground.map.collision_at(cell.x, cell.y);
}

int gen2_code_at(const Ground& ground, Cell cell) {
    return ground.gen1 ? -1 : collision_code_at(ground, cell);
}

int permission_for_code(const Ground& ground, int code, const Gen2WorldTileset* tileset) {
    return ground.gen1
               ? Gen2WorldCollision::gen1_permission(tileset, code, ground.data.id() == "ostrin")
               : Gen2WorldCollision::permission_for(code);
}

int collision_permission_at(const Ground& ground, Cell cell) {
    return permission_for_code(ground, collision_code_at(ground, cell), ground.tileset);
}

int tile_permissions_at(const Ground& ground, Cell cell) {
    return Gen2WorldCollision::tile_permissions({.here = collision_code_at(ground, cell),
                                                 .above = collision_code_at(ground, cell + UP),
                                                 .below = collision_code_at(ground, cell + DOWN),
                                                 .left = collision_code_at(ground, cell + LEFT),
                                                 .right = collision_code_at(ground, cell + RIGHT)},
                                                ground.quenloe);
}

bool edge_step_blocked(const Ground& ground, Cell from, int code_ahead, Cell direction) {
    const int face = Gen2WorldCollision::face_mask_for_direction(direction);
    if (face == 0) {
        return false;
    }
    return ground.gen1 ? Gen2WorldCollision::gen1_pair_blocked(
                             ground.map.tileset, collision_code_at(ground, from), code_ahead,
                             ground.mode == MovementMode::SURF)
                       : (tile_permissions_at(ground, from) & face) != 0;
}

bool step_blocked_from(const Ground& ground, Cell from, Cell direction) {
    return edge_step_blocked(ground, from, collision_code_at(ground, from + direction), direction);
}

bool allows_hop_at(const Ground& ground, Cell cell, Cell direction) {
    const int here = collision_code_at(ground, cell);
    return ground.gen1 ? Gen2WorldCollision::gen1_allows_hop(
                             ground.map.tileset, here, collision_code_at(ground, cell + direction),
                             direction)
                       : Gen2WorldCollision::allows_hop(here, direction);
}

bool standable_at(const Ground& ground, Cell cell) {
    if (!cell_in_bounds(ground, cell)) {
        return false;
    }
    const int code = collision_code_at(ground, cell);
    return permission_for_code(ground, code, ground.tileset) != Gen2WorldCollision::WALL_TILE ||
           (ground.gen1 ? Gen1Layout::cut_tile(ground.map.tileset, code) >= 0
                        : Gen2WorldFieldMove::cut_tree_tile(code));
}

bool reach_step_blocked(const Ground& ground, Cell from, Cell direction) {
    if (!ground.gen1) {
        return step_blocked_from(ground, from, direction);
    }
    return Gen2WorldCollision::gen1_pair_blocked(
        ground.map.tileset, collision_code_at(ground, from),
        collision_code_at(ground, from + direction),
        collision_permission_at(ground, from) == Gen2WorldCollision::WATER_TILE);
}

bool is_counter(const Ground& ground, int code) {
    return ground.gen1 ? std::ranges::find(ground.tileset->counter_tiles, code) !=
                             ground.tileset->counter_tiles.end()
                       : Gen2WorldCollision::is_counter(code);
}

Cell facing_direction(const Overworld& world) {
    return direction_of(world.player.facing);
}

Cell facing_cell(const Overworld& world) {
    return world.player.cell + facing_direction(world);
}

Cell object_facing_cell(const Overworld& world) {
    const Ground ground = world;
    const Cell faced = facing_cell(world);
    int code = collision_code_at(ground, faced);
    if (ground.gen1 && code < 0) {
        code = code_in_block(ground, ground.map.border_block, place_in_block(faced));
    }
    return is_counter(ground, code) ? faced + facing_direction(world) : faced;
}

} // namespace tavrel
