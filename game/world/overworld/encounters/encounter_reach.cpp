/*
 * Works out which cells the player can walk to and, among them, where wild creatures may be shown.
 * Both public functions go through reach_from_player, which keeps its marks in
 * world.encounters.reach and walks the map again only when they may no longer hold. The marks lie
 * row by row, in the order place_of gives.
 */
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// One step further, over ledges too.
template <typename Visit>
void for_reach_steps(const Ground& ground, Cell cell, Visit visit) {
    for (const Cell direction : {UP, DOWN, LEFT, RIGHT}) {
        if (!ground.habits.lets_go(ground, cell, direction)) {
            continue;
        }
        // The cell two away is tried only when the plain step fails. The ledge cell between is
        // passed over and gets no mark from this hop.
        const Cell next = cell + direction, far = next + direction;
        if (standable_at(ground, next) && !reach_step_blocked(ground, cell, direction)) {
            visit(next);
        } else if (allows_hop_at(ground, cell, direction) && standable_at(ground, far)) {
            visit(far);
        }
    }
}

// With a collision width of 20, the cell x 3, y 2 has the place 2 * 20 + 3 = 43.
std::size_t place_of(const Gen2WorldMap& map, Cell cell) {
    return static_cast<std::size_t>(cell.y) * map.collision_width + cell.x;
}

/// A step away from where the walk began, and back again: the same cells can be reached.
bool still_holds(const Overworld& world) {
    const EncounterState::Reach& reach = world.encounters.reach;
    const Cell cell = world.player.cell;
    // Must come before the marks are read: those of another map may have another size, and changed
    // blocks may open or close ways.
    if (reach.map != world.map || reach.block_revision != world.changes.revision) {
        return false;
    }
    if (cell == reach.origin) {
        return true;
    }
    // A mark says the origin leads here; one step back says this cell leads to the origin, so both
    // reach the same cells. After a hop down a ledge there may be no such step, and the walk is
    // done again.
    bool back = false;
    if (cell_in_bounds(world, cell) && reach.cells[place_of(*world.map, cell)] != 0) {
        for_reach_steps(world, cell, [&](Cell next) { back = back || next == reach.origin; });
    }
    return back;
}

const EncounterState::Reach& reach_from_player(Overworld& world) {
    EncounterState::Reach& reach = world.encounters.reach;
    // Asked before the origin is overwritten, since it compares the two. The origin then moves
    // along even if the marks stay, so that the next step is again measured from one cell away.
    const bool same = still_holds(world);
    reach.origin = world.player.cell;
    if (same) {
        return reach;
    }
    const Ground ground = world;
    const Gen2WorldMap& map = *world.map;
    reach.map = &map;
    reach.block_revision = world.changes.revision;
    ++reach.revision;
    reach.cells.assign(static_cast<std::size_t>(map.collision_width) * map.collision_height, 0);

    std::vector<Cell> open;
    // Marks a cell at the moment it is put on the list, so none is put there twice and the loop
    // below comes to an end.
    const auto walk = [&](Cell cell) {
        if (std::exchange(reach.cells[place_of(map, cell)], 1) == 0) {
            open.push_back(cell);
        }
    };
    // If the player's own cell is not standable, nothing is marked and no cell is shown.
    if (standable_at(ground, reach.origin)) {
        walk(reach.origin);
    }
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();
        for_reach_steps(ground, cell, walk);
    }
    return reach;
}

} // namespace

VisibleEncounterCells visible_encounter_cells(Overworld& world) {
    VisibleEncounterCells visible;
    if (world.state->values().wild_encounters_off) {
        return visible;
    }
    const EncounterState::Reach& reach = reach_from_player(world);
    std::size_t place = 0;
    for (Cell cell; cell.y < world.map->collision_height; ++cell.y) {
        for (cell.x = 0; cell.x < world.map->collision_width; ++cell.x) {
            // The place must move on for every cell, skipped ones too, or it would part from x and
            // y; so it stands in the first condition.
            if (reach.cells[place++] == 0 || !can_encounter_wild_mon_at(world, cell) ||
                (!world.wild.live_on_warps && warp_pending(world, cell))) {
                continue;
            }
            if (const auto terrain = terrain_at(world, cell)) {
                (terrain == EncounterMethod::SURF ? visible.surf : visible.grass).push_back(cell);
            }
        }
    }
    return visible;
}

// May itself walk the map. The number stays the same as long as the old marks hold.
int encounter_reach_revision(Overworld& world) {
    return reach_from_player(world).revision;
}

} // namespace tavrel
