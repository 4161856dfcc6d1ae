/*
 * Moves the player to another map through a warp, by order of a script or over an edge. The
 * predicates say when a warp is due; try_warp(), apply_script_warp() and try_connection() then
 * find the target, return their refusals before they assign anything to the world, and hand over
 * to apply_map(). Since that call replaces the current map, whatever concerns the place left is
 * read before it: the MoveResult is begun by from() and completed by arrived() afterwards. Warp
 * numbers count from 1, indexes into a list of warps from 0.
 */
#include "game/world/overworld/maps/warps.h"

#include <algorithm>
#include <optional>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/ground_habits.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/field/collision.h"
#include "game/world/script/events/map_events.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;

/// A map, and the reason if it cannot be entered.
struct Target {
    const Gen2WorldMap* map = nullptr;
    // Looked up only once the map is found; null beside a map means "missing_tileset".
    const Gen2WorldTileset* tileset = nullptr;
    const char* reason = nullptr;
};
// When just the tileset is missing, the map is still filled in. try_warp() relies on this to look
// at the list of arrivals before it reports the tileset.
Target find_target(const Overworld& world, MapId id) {
    Target target{world.data.maps().world_map(id.group, id.number)};
    if (!target.map) {
        target.reason = "missing_map";
        return target;
    }
    target.tileset = world.data.tilesets().world_tileset(target.map->tileset);
    target.reason = target.tileset ? nullptr : "missing_tileset";
    return target;
}

// Where rooms keep the place, both maps must share a tileset that is not a dungeon's. Leaving such
// a room at (3, 7) then lands at (3, 7), even if the arrival warp lies at (5, 1).
Cell landing_cell(const Overworld& world, const Gen2WorldMap& target, const WarpEvent& arrival,
                  Cell left) {
    const bool alike = world.travel.alike_rooms_keep_the_place &&
                       target.tileset == world.map->tileset &&
                       !Gen2WorldCollision::gen1_is_dungeon_tileset(target.tileset);
    return alike ? left : arrival.cell;
}

// A player who already stands outside the map is not at its edge, hence the first test.
bool is_at_edge(const Overworld& world, Cell direction) {
    return cell_in_bounds(world, world.player.cell) &&
           !cell_in_bounds(world, world.player.cell + direction);
}

/// Whether the player can set foot on the next map as he gets about now.
bool can_land(const Overworld& world, const Target& target, Cell landing, Cell direction) {
    const Ground ground = world;
    // The code comes from the next map while the player still stands on this one, so permission()
    // must be given the target's tileset and not the current one.
    const int code = target.map->collision_at(landing.x, landing.y);
    return !edge_step_blocked(ground, world.player.cell, code, direction) &&
           player_may_enter(world, ground.habits.permission(code, target.tileset));
}

} // namespace

bool warp_opens(const Overworld& world, Cell cell) {
    return warp_at(world, cell) && world.travel.lets_warp(world, cell);
}

// Leaves directional warps to edge_warp_ready(), so that stepping onto a carpet does not carry the
// player off at once.
bool warp_pending(const Overworld& world, Cell cell) {
    return warp_opens(world, cell) &&
           !Gen2WorldCollision::is_directional_warp(gen2_code_at(world, cell));
}

// The direction of the carpet, that of the step and the player's facing must all agree. Whether
// the floor lets him through is not asked here but in try_warp().
bool edge_warp_ready(const Overworld& world, Cell direction) {
    const Player& player = world.player;
    const int code = gen2_code_at(world, player.cell);
    return Gen2WorldCollision::is_directional_warp(code) &&
           Gen2WorldCollision::directional_warp_direction(code) == direction &&
           facing_of(direction) == player.facing && warp_at(world, player.cell);
}

bool blocked_step_warps(const Overworld& world) {
    return world.travel.walls_push_into_warps && warp_at(world, world.player.cell) &&
           gen1_leaves_warp(world, world.player.cell);
}

MoveResult try_warp(Overworld& world, Cell cell, MapEntry entry) {
    if (!warp_opens(world, cell)) {
        return MoveResult::nothing();
    }
    // warp_opens() has shown that there is a warp, so the result of warp_at() can be dereferenced.
    // The scripts may put another warp in its place, and from here on that one counts.
    const WarpEvent warp = world.gen1_scripts->warp_taken(world, *warp_at(world, cell));
    const WarpTarget destination = world.travel.leads_to(world, warp);
    MoveResult result = MoveResult::from(world, Kind::WARP);
    const auto refuse = [&world](const char* reason) {
        return MoveResult::refused(world, Kind::WARP, reason);
    };
    if (destination.reason) {
        return refuse(destination.reason);
    }
    const Target target = find_target(world, destination.map);
    if (!target.map) {
        return refuse(target.reason);
    }
    const std::vector<WarpEvent>& arrivals = target.map->events.warps;
    // The size is taken as signed so that a negative index compares rightly. A map with two warps
    // accepts 0 and 1.
    if (destination.index < 0 || destination.index >= std::ssize(arrivals)) {
        return refuse("missing_destination");
    }
    if (target.reason) {
        return refuse(target.reason);
    }
    const WarpEvent& arrival = arrivals[destination.index];
    const int number = warp_index_at(world, cell), map_left = world.map->number;
    // Remembered only if the arrival warp itself leads back. Leaving by the third warp stores 3,
    // which backup_or_named() later turns into index 2. This must follow leads_to(), which reads
    // the old backup: written earlier, it would send a warp that leads back to itself.
    if (world.travel.warps_lead_back && arrival.destination == WarpEvent::BACK && number > 0) {
        world.warps.backup = WarpPoint{number, world.map->id()};
    }
    // Out of the cable club one comes back to its counter, whatever the door there leads to.
    const auto counter = world.gen1_scripts->saved_place();
    const bool returns = counter && counter->map == target.map->id();
    const Cell landing = returns ? counter->cell : landing_cell(world, *target.map, arrival, cell);
    // Kept from 0, so warp 3 is stored as 2; a number of 0 stays 0 instead of becoming -1.
    world.first.warped_from = {std::max(number - 1, 0), map_left};
    world.first.walk.standing_on_door = world.travel.doors_let_out;
    if (world.companion) {
        // Told before apply_map(), because the first argument needs the tileset of the map that is
        // left.
        world.companion->on_warp(Gen1Layout::is_outside_tileset(world.map->tileset),
                                 warp.map.number == Gen1Layout::WARP_TO_LAST_MAP,
                                 target.map->number, map_left, player_drawn_facing(world) * 4);
    }
    if (returns) {
        world.player.facing = counter->facing;
    }
    // The two warps are counted differently: from the third warp to the second, from_warp is 3 and
    // to_warp is 1.
    apply_map(world, *target.map, landing,
              {.custom_facing = returns,
               .from_warp = number,
               .entry = entry,
               .to_warp = destination.index});
    return result.arrived(world);
}

MoveResult apply_script_warp(Overworld& world, const events::ScriptWarp& warp) {
    if (const Result possible = validate_script_warp(world, warp.map, warp.cell); !possible.ok) {
        return MoveResult::refused(world, Kind::WARP, possible.reason);
    }
    MoveResult result = MoveResult::from(world, Kind::WARP);
    // A negative facing means that the script does not turn the player.
    const bool turned = warp.facing >= 0;
    if (turned) {
        world.player.facing = warp.facing;
    }
    // The map is dereferenced untested, which rests on validate_script_warp() having refused one
    // that does not exist.
    apply_map(world, *find_target(world, warp.map).map, warp.cell, {.custom_facing = turned});
    return result.arrived(world);
}

MoveResult try_connection(Overworld& world, Cell direction) {
    const auto refuse = [&world](const char* reason) {
        return MoveResult::refused(world, Kind::CONNECTION, reason);
    };
    // A direction without a facing is no step over an edge, so nothing happens.
    if (facing_of(direction) < 0) {
        return MoveResult::nothing();
    }
    if (!is_at_edge(world, direction)) {
        return refuse("not_at_edge");
    }
    const auto& connections = world.map->connections;
    const auto connection = std::ranges::find(connections, direction, &MapConnection::direction);
    if (connection == connections.end()) {
        return MoveResult::nothing();
    }
    const Target target = find_target(world, connection->map);
    if (target.reason) {
        return refuse(target.reason);
    }
    const Cell left = world.player.cell;
    const Cell landing = connection_landing(*target.map, *connection, left);
    // Must come before can_land(), which reads the collision at this cell. An offset may lead past
    // the side of a smaller neighbour: x 3 with offset -10 gives -7.
    if (landing.x < 0 || landing.y < 0 || landing.x >= target.map->collision_width ||
        landing.y >= target.map->collision_height) {
        return refuse("invalid_target_cell");
    }
    if (!can_land(world, target, landing, direction)) {
        return refuse("blocked_target_cell");
    }
    MoveResult result = MoveResult::from(world, Kind::CONNECTION);
    if (world.companion) {
        // The shift between the coordinates of the two maps. Going up from (5, 0) to (7, 35), the
        // step would have ended at (5, -1), so the shift is (2, 36).
        world.companion->on_connection(landing - (left + direction));
    }
    world.first.walk.connection_landing = true;
    apply_map(world, *target.map, landing, {.entry = MAP_ENTRY_CONNECTION});
    // Facing and step follow apply_map(), so that the step is begun on the new map with the player
    // already on its landing cell.
    world.player.facing = facing_of(direction);
    note_step(world, direction);
    start_player_step(world, direction, step_passes(world));
    return result.arrived(world);
}

Cell connection_landing(const Gen2WorldMap& target, const MapConnection& connection, Cell cell) {
    // The offset counts only along the shared edge; the other coordinate is pinned to the near
    // side of the next map. Any other direction gives (-1, -1), which try_connection() refuses as
    // out of bounds.
    const int x = cell.x + connection.x_offset, y = cell.y + connection.y_offset;
    const Cell direction = connection.direction;
    return direction == UP      ? Cell{x, target.collision_height - 1}
           : direction == DOWN  ? Cell{x, 0}
           : direction == LEFT  ? Cell{target.collision_width - 1, y}
           : direction == RIGHT ? Cell{0, y}
                                : Cell{-1, -1};
}

} // namespace tavrel
