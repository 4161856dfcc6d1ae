#include "game/world/outside/stored_player.h"

#include <algorithm>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/rom/rom_registry.h"
#include "game/world/gen1/gen1_map_scripts.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/world_api.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {

namespace {

/// A door, and the room that one enters by it.
struct Door {
    const Gen2WorldMap& from;
    const WarpEvent& warp;
    const Gen2WorldMap& into;
};
using Wanted = bool (*)(const Door&);

bool is_any(const Door& /*door*/) {
    return true;
}

bool stands_outside(const Door& door) {
    return door.from.is_outside();
}

/// Whoever comes by it leaves by the way he came.
bool is_way_back(const Door& door) {
    const std::vector<WarpEvent>& arrivals = door.into.events.warps;
    const int arrival = door.warp.destination;
    return arrival >= 1 && arrival <= std::ssize(arrivals) &&
           arrivals[static_cast<std::size_t>(arrival - 1)].destination == WarpEvent::BACK;
}

/// The nearest doors of a kind on the way to a room, looked for from room to room as far as the
/// open sky. There are several where rooms look alike, as upstairs in the healing centres.
std::vector<WarpPoint> doors_towards(const GameData& data, const Gen2WorldMap& room,
                                     Wanted wanted) {
    std::vector<WarpPoint> found;
    std::vector<const Gen2WorldMap*> rooms{&room};
    for (std::size_t next = 0; next < rooms.size() && found.empty(); ++next) {
        const Gen2WorldMap& into = *rooms[next];
        for (const Gen2WorldMap& from : data.maps().world_maps()) {
            for (int number = 1; const WarpEvent& warp : from.events.warps) {
                if (warp.map == into.id() && wanted({from, warp, into})) {
                    found.push_back({number, from.id()});
                }
                if (warp.map == into.id() && !from.is_outside() &&
                    std::ranges::find(rooms, &from) == rooms.end()) {
                    rooms.push_back(&from);
                }
                ++number;
            }
        }
    }
    return found;
}

/// He remembers the doors by which he would have come, unless those that he remembers will do.
void remember_doors(Overworld& world) {
    const Gen2WorldMap& room = *world.map;
    if (room.is_outside()) {
        return;
    }
    if (world.travel.warps_lead_back) {
        const auto doors = doors_towards(world.data, room, is_way_back);
        if (!doors.empty() && std::ranges::find(doors, world.warps.backup) == doors.end()) {
            world.warps.backup = doors.front();
        }
    }
    if (world.travel.last_map_is_kept) {
        const auto outside = doors_towards(world.data, room, stands_outside);
        const auto nearest = doors_towards(world.data, room, is_any); // a lift goes back to it
        const MapId last{0, world.first.last_map};
        if (!outside.empty() &&
            std::ranges::find(outside, last, &WarpPoint::map) == outside.end()) {
            world.first.last_map = outside.front().map.number;
        }
        if (!nearest.empty()) {
            world.first.warped_from = {nearest.front().warp - 1, nearest.front().map.number};
        }
    }
}

} // namespace

void move_stored_player(const GameData& data, Gen2WorldSnapshot& saved, MapId map, Cell cell) {
    const bool leaves = std::exchange(saved.map_id, map) != map;
    if (leaves) {
        saved.gen1_lift.reset(); // every door would lead to its floor
        const int always_on_bike = engine_flag(ENGINE_ALWAYS_ON_BIKE, data.is_quenloe_profile());
        saved.world_state.clear_engine_flag(always_on_bike); // he could get off it nowhere
    }
    saved.player_cell = cell;
    saved.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_NONE;
    WorldParts parts;
    if (data.generation() == RomRegistry::GEN1) {
        parts.gen1_scripts = std::make_unique<Gen1MapScripts>();
    }
    const auto api = Gen2WorldAPI::open_snapshot(data, saved, std::move(parts));
    if (!api) {
        return; // something else is wrong with the save, and is told when that is stored
    }
    Overworld& world = api->world();
    if (leaves && !Gen1Layout::is_safari_map(map.number)) {
        world.gen1_scripts->leave_safari_zone(world);
    }
    remember_doors(world);
    apply_map(world, *world.map, cell);
    const auto companion = std::exchange(saved.gen1_zumbrel, {}); // only it knows itself
    saved = api->snapshot();
    saved.gen1_zumbrel = companion;
}

} // namespace tavrel
