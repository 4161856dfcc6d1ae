/*
 * Works out which block is drawn at any place of a view wider than the handheld's.
 * expanded_block_at() takes blocks in the margin from the current map, and further out searches
 * the maps that placements_around() has laid out by their connections. Indoors it also asks how
 * far the camera could ever get, which is measured by walking from the player's cell over all
 * ground he might reach. Both the placements and the camera's reach are kept in `world.changes`
 * and measured again only when they no longer hold.
 */
#include "game/world/overworld/ground/placements.h"

#include <algorithm>
#include <deque>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/view.h"

namespace tavrel {

namespace {

/// Walks on from a cell as far as the camera may follow: over a ledge from both sides, and through
/// a wall that stands on one side only.
template <typename Visit>
void for_camera_steps(const Ground& ground, Cell cell, Visit visit) {
    for (const Cell direction : {UP, DOWN, LEFT, RIGHT}) {
        const Cell next = cell + direction, far = next + direction;
        // The step fails only if it is blocked from both cells; a wall known to one side alone is
        // walked through.
        if (standable_at(ground, next) && !(reach_step_blocked(ground, cell, direction) &&
                                            reach_step_blocked(ground, next, -direction))) {
            // A hop lands two cells on: from (5, 5) going down, (5, 7) is visited and (5, 6) is
            // not. Asking from the far side too lets a ledge be crossed against its direction.
            visit(next);
        } else if (standable_at(ground, far) && (allows_hop_at(ground, cell, direction) ||
                                                 allows_hop_at(ground, far, -direction))) {
            visit(far);
        }
    }
}

// Numbers cells row by row: with a width of 10, cell (3, 2) has place 23. The cell must lie within
// the grid, since places are used as indices without a further check.
struct Grid {
    int width, height;
    std::size_t place(Cell cell) const { return static_cast<std::size_t>(cell.y) * width + cell.x; }
    std::size_t size() const { return static_cast<std::size_t>(width) * height; }
};

Grid cells_of(const Gen2WorldMap& map) {
    return {map.collision_width, map.collision_height};
}
// A map of 10 by 9 blocks has a buffer of 16 by 15, with three more on each side.
Grid buffer_of(const Gen2WorldMap& map) {
    return {map.width_blocks + 2 * BUFFER_BLOCKS, map.height_blocks + 2 * BUFFER_BLOCKS};
}
// Added to a block before its place is asked for: the buffer begins at (-3, -3) of the map, which
// must become (0, 0).
constexpr Cell BUFFER_MARGIN{BUFFER_BLOCKS, BUFFER_BLOCKS};

void measure_camera_reach(Overworld& world) {
    const Ground ground = world;
    CameraReach& camera = world.changes.camera;
    const Grid cells = cells_of(*world.map), buffer = buffer_of(*world.map);

    // Both lists are cleared and sized for the current map, so no mark of an earlier measurement
    // remains.
    camera.walked.assign(cells.size(), 0);
    camera.blocks.assign(buffer.size(), 0);
    std::vector<Cell> open;
    const auto walk = [&](Cell cell) {
        std::uint8_t& mark = camera.walked[cells.place(cell)];
        // Marked when it is put on the list and not when it is taken off, so each cell is there at
        // most once and the loop ends.
        if (mark == 0) {
            mark = 1;
            open.push_back(cell);
        }
    };
    if (cell_in_bounds(ground, world.player.cell)) {
        walk(world.player.cell);
    }
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();

        const Cell first = block_of(cell - PLAYER_VIEW_CELL);
        // The last cell in view is one less than the view's size away; without that, a view ending
        // at a block's edge would count the next block as well.
        const Cell last = block_of(cell - PLAYER_VIEW_CELL + VIEW_CELLS - Cell{1, 1});
        for (Cell block = first; block.y <= last.y; ++block.y) {
            for (block.x = first.x; block.x <= last.x; ++block.x) {
                // Near the edge of the map the view can reach past the buffer, where there is
                // nothing to mark.
                if (in_hardware_buffer(*world.map, block)) {
                    camera.blocks[buffer.place(block + BUFFER_MARGIN)] = 1;
                }
            }
        }
        for_camera_steps(ground, cell, walk);
    }
}

} // namespace

Cell connection_origin_blocks(const Gen2WorldMap& map, const Gen2WorldMap& target,
                              const MapConnection& connection) {
    const int along_x = -block_of(connection.x_offset), along_y = -block_of(connection.y_offset);
    const Cell way = connection.direction;
    // A map 9 blocks high that lies upwards begins at row -9, so its last row, -1, touches row 0
    // here. Along the shared edge the offset counts with its sign turned. No known direction gives
    // (0, 0).
    return way == UP      ? Cell{along_x, -target.height_blocks}
           : way == DOWN  ? Cell{along_x, map.height_blocks}
           : way == LEFT  ? Cell{-target.width_blocks, along_y}
           : way == RIGHT ? Cell{map.width_blocks, along_y}
                          : Cell{};
}

std::vector<MapPlacement> placements_around(const GameData& data, const Gen2WorldMap& map,
                                            int hops) {
    struct Entry {
        MapPlacement place;
        int hops;
    };
    std::vector<MapPlacement> placed;
    std::deque<Entry> open{{{&map, {}}, 0}};
    // The limit is tested between maps and not between connections: with 23 placed, a map with
    // four new neighbours still brings the list to 27.
    while (!open.empty() && static_cast<int>(placed.size()) < PLACEMENT_LIMIT) {
        const Entry entry = open.front();
        open.pop_front();
        // A map at the last hop has been placed itself, but its own connections are not followed.
        if (entry.hops >= hops) {
            continue;
        }
        for (const MapConnection& connection : entry.place.map->connections) {
            const Gen2WorldMap* target =
                data.maps().world_map(connection.map.group, connection.map.number);
            const auto is_target = [&](const MapPlacement& other) { return other.map == target; };
            // Maps may lead back to each other. The first place found for a map stays, which is
            // the one with the fewest hops.
            if (!target || target == &map || std::any_of(placed.begin(), placed.end(), is_target)) {
                continue;
            }
            // Origins add up: a neighbour at (10, 0) of a map placed at (0, -9) lies at (10, -9).
            placed.push_back(
                {target, entry.place.origin +
                             connection_origin_blocks(*entry.place.map, *target, connection)});
            open.push_back({placed.back(), entry.hops + 1});
        }
    }
    return placed;
}

const std::vector<MapPlacement>& map_placements(Overworld& world) {
    // `placed` has to be cleared when the current map changes, or the neighbours of the old one
    // stay.
    if (!world.changes.placed) {
        world.changes.placements = placements_around(world.data, *world.map);
        world.changes.placed = true;
    }
    return world.changes.placements;
}

bool in_hardware_buffer(const Gen2WorldMap& map, Cell block) {
    return block.x >= -BUFFER_BLOCKS && block.y >= -BUFFER_BLOCKS &&
           block.x < map.width_blocks + BUFFER_BLOCKS &&
           block.y < map.height_blocks + BUFFER_BLOCKS;
}

ExpandedBlock expanded_block_at(Overworld& world, Cell block) {
    const Gen2WorldMap& map = *world.map;
    if (in_hardware_buffer(map, block)) {
        // Indoors, a block that the camera cannot reach is drawn as border, even if the map has
        // something else there.
        return {&map, camera_reaches(world, block)
                          ? drawn_block_for(world.data, map, block, world.changes.blocks)
                          : map.border_block};
    }
    for (const MapPlacement& placement : map_placements(world)) {
        const Cell place = block - placement.origin;
        if (place.x >= 0 && place.y >= 0 && place.x < placement.map->width_blocks &&
            place.y < placement.map->height_blocks) {
            return {placement.map, drawn_block_of(world.data, *placement.map,
                                                  placement.map->block_at(place.x, place.y))};
        }
    }
    return {&map, map.border_block};
}

bool camera_reaches(Overworld& world, Cell block) {
    if (world.map->is_outside() || !in_hardware_buffer(*world.map, block)) {
        return true;
    }
    // Called for what it does, not for its answer: the marks read below must be up to date.
    camera_reach_revision(world);
    return world.changes.camera.blocks[buffer_of(*world.map).place(block + BUFFER_MARGIN)] != 0;
}

int camera_reach_revision(Overworld& world) {
    CameraReach& camera = world.changes.camera;
    if (world.map->is_outside()) {
        return camera.revision;
    }
    const Cell cell = world.player.cell;
    // The map is compared first, because `walked` has the size of the map last measured and may
    // only be indexed for that one. A player on a cell not yet walked, as after a jump within the
    // map, starts a new measurement.
    if (camera.map != world.map || camera.block_revision != world.changes.revision ||
        (cell_in_bounds(world, cell) && !camera.walked[cells_of(*world.map).place(cell)])) {
        camera.map = world.map;
        camera.block_revision = world.changes.revision;
        ++camera.revision;
        measure_camera_reach(world);
    }
    return camera.revision;
}

} // namespace tavrel
