#include "game/world/overworld/maps/escapes.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/maps.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/phone/radio_stations.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

bool knows(const Overworld& world, int move) {
    return party_slot_with_move(world, move) >= 0;
}

std::vector<int> visited_flypoints(const Overworld& world) {
    std::vector<int> visited;
    const FacilityData& services = world.data.facilities();
    for (int index = 0; index < services.flypoint_count(); ++index) {
        const auto point = services.flypoint(index);
        if (point && point->spawn >= 0 &&
            world.state->is_engine_flag_active(flypoint_flag(point->spawn, world.quenloe))) {
            visited.push_back(index);
        }
    }
    return visited;
}

/// Why nobody gets out of here by a rope or a hole, or null.
const char* no_way_out(const Overworld& world) {
    const Gen2WorldMap& map = *world.map;
    if (!world.gen1) {
        constexpr int CAVE = 4, DUNGEON = 7;
        return map.environment != CAVE && map.environment != DUNGEON ? "not_in_a_cave"
               : !world.warps.dig                                    ? "no_dig_warp"
                                                                     : nullptr;
    }
    constexpr std::array REFUSED_IN_THE_THIRD_EDITION = {88, 90};
    const bool refused = map.number == Gen1Layout::WRAITHES_ROOM ||
                         (world.data.id() == RomRegistry::OSTRIN &&
                          Gen1Layout::lists(REFUSED_IN_THE_THIRD_EDITION, map.number));
    const auto tilesets = world.data.gen1_places().gen1_special_warp_list("escape_rope_tilesets");
    return refused || std::ranges::find(tilesets, map.tileset) == tilesets.end() ? "not_in_a_cave"
                                                                                 : nullptr;
}

EscapeRequest stage(Overworld& world, const PendingEscape& escape) {
    world.escape = escape;
    return {Result::success(), escape};
}

EscapeRequest refuse(const char* reason) {
    return {Result::failure(reason)};
}

} // namespace

FlyRequest fly_request(const Overworld& world) {
    if (!field_move_source(world, MOVE_FLY)) {
        return {Result::failure("move_not_known")};
    }
    if (!has_field_move_badge(world, MOVE_FLY)) {
        return {Result::failure("badge_required")};
    }
    if (!world.map->is_outside()) {
        return {Result::failure("indoors")};
    }
    if (world.gen1) {
        const auto towns = gen1_visited_towns(world);
        return {Result::success(), true, {towns.begin(), towns.end()}};
    }
    return {Result::success(),
            Gen2WorldRadio::is_durnholt_landmark(landmark_backup(world), world.quenloe),
            visited_flypoints(world)};
}

EscapeRequest teleport_request(Overworld& world) {
    if (!knows(world, MOVE_TELEPORT)) {
        return refuse("move_not_known");
    }
    if (!world.map->is_outside()) {
        return refuse("not_outdoors");
    }
    if (world.gen1) {
        return stage(world, {PendingEscape::TELEPORT});
    }
    const int spawn = spawn_index_of(world, world.warps.last_spawn_map);
    return spawn < 0 ? refuse("no_spawn_point") : stage(world, {PendingEscape::TELEPORT, spawn});
}

EscapeRequest dig_request(Overworld& world) {
    if (!knows(world, MOVE_DIG)) {
        return refuse("move_not_known");
    }
    const char* reason = no_way_out(world);
    return reason ? refuse(reason) : stage(world, {PendingEscape::DIG});
}

EscapeRequest escape_rope_request(Overworld& world) {
    if (const char* reason = no_way_out(world)) {
        return refuse(reason);
    }
    const int wall = glyvane_wall_event(world, EVENT_WALL_OPENED_IN_DOMELISK_CHAMBER);
    world.state->set_event_flag(wall); // which does nothing without a wall
    world.gen1_scripts->leave_safari_zone(world);
    return stage(world, {PendingEscape::ESCAPE_ROPE, -1, wall});
}

MoveResult complete_escape(Overworld& world) {
    const auto escape = std::exchange(world.escape, std::nullopt);
    if (!escape) {
        return MoveResult::refused(world, MoveResult::Kind::WARP, "no_pending_escape");
    }
    return escape->spawn >= 0 || world.gen1
               ? warp_to_escape_point(world, escape->spawn, MAP_ENTRY_TELEPORT)
               : warp_to_dig_point(world);
}

} // namespace tavrel
