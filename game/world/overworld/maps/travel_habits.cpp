/*
 * Tells the generations apart when the player goes from map to map. TravelHabits::of() picks one
 * of three constant tables, and the function pointers in a table lead to the helpers above it, so
 * whoever holds the world can ask `world.travel` without testing the edition himself. A reason
 * that is not null, in a WarpTarget or from no_way_out, is a refusal. The tables last as long as
 * the program, so a reference to one may be kept.
 */
#include "game/world/overworld/maps/travel_habits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/rows.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/radio_stations.h"
#include "game/world/rules/field/collision.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// Goes by the tile that is drawn, not by a collision code. One of the three tests is enough: a
// warp tile, a door tile, or a cell that gen1_leaves_warp() accepts.
bool tile_lets_warp(const Overworld& world, Cell cell) {
    const int tile = gen1_tile_drawn_at(world, cell), tileset = world.map->tileset;
    return Gen2WorldCollision::gen1_is_warp_tile(tileset, tile) ||
           Gen2WorldCollision::gen1_is_door_tile(tileset, tile) || gen1_leaves_warp(world, cell);
}

// For a warp to the last map only the number is replaced; the group stays that of the warp. The
// destination is passed on as it stands, since it already counts from 0 here, unlike in
// backup_or_named(). Whether the map exists is left to try_warp().
WarpTarget last_map_or_named(const Overworld& world, const WarpEvent& warp) {
    const bool back = warp.map.number == Gen1Layout::WARP_TO_LAST_MAP;
    return {back ? MapId{warp.map.group, world.first.last_map} : warp.map, warp.destination};
}

const char* rope_holds_in_tileset(const Overworld& world) {
    const Gen2WorldMap& map = *world.map;
    // A map on the refused list is refused even if its tileset would allow a rope, so both lists
    // must agree before null is returned.
    const bool refused =
        Gen1Layout::lists(Gen1Layout::escape_refused_maps(world.data.id()), map.number);
    const auto tilesets = world.data.gen1_places().gen1_special_warp_list("escape_rope_tilesets");
    return refused || !Gen1Layout::lists(tilesets, map.tileset) ? "not_in_a_cave" : nullptr;
}

FlyRequest visited_towns(const Overworld& world) {
    const auto towns = gen1_visited_towns(world);
    return {Result::success(), true, {towns.begin(), towns.end()}};
}

bool code_lets_warp(const Overworld& world, Cell cell) {
    return Gen2WorldCollision::is_warp_tile(collision_code_at(world, cell));
}

// Destinations and the backup warp count from 1, a WarpTarget from 0: destination 3 becomes index
// 2. The map that the warp names must exist even when the warp leads back and the backup supplies
// the map.
WarpTarget backup_or_named(const Overworld& world, const WarpEvent& warp) {
    if (!world.data.maps().world_map(warp.map.group, warp.map.number)) {
        return {.reason = "missing_map"};
    }
    if (warp.destination != WarpEvent::BACK) {
        return {warp.map, warp.destination - 1};
    }
    const auto& backup = world.warps.backup;
    return backup ? WarpTarget{backup->map, backup->warp - 1}
                  : WarpTarget{.reason = "no_backup_warp"};
}

const char* rope_holds_in_caves(const Overworld& world) {
    using namespace MapEnvironment;
    // The environment is judged first, so "no_dig_warp" is heard only in a cave or dungeon that
    // was reached without a dig warp being remembered.
    const int environment = world.map->environment;
    return environment != CAVE && environment != DUNGEON ? "not_in_a_cave"
           : !world.warps.dig                            ? "no_dig_warp"
                                                         : nullptr;
}

FlyRequest visited_flypoints(const Overworld& world) {
    FlyRequest request{Result::success(),
                       Gen2WorldRadio::is_durnholt_landmark(landmark_backup(world), world.quenloe),
                       {}};
    const FacilityData& services = world.data.facilities();
    for (int index = 0; index < services.flypoint_count(); ++index) {
        const auto point = services.flypoint(index);
        // The order matters: the point may be missing, and a negative spawn has no flag to ask
        // for. The flag goes by the spawn, but what is listed is the index of the flypoint.
        if (point && point->spawn >= 0 &&
            world.state->is_engine_flag_active(flypoint_flag(point->spawn, world.quenloe))) {
            request.visited.push_back(index);
        }
    }
    return request;
}

constexpr TravelHabits FIRST_GENERATION = {
    .lets_warp = tile_lets_warp,
    .leads_to = last_map_or_named,
    .warps_lead_back = false,
    .walls_push_into_warps = true,
    .doors_let_out = true,
    .alike_rooms_keep_the_place = true,

    .last_map_is_kept = true,
    .maps_have_reload_flags = false,
    .strength_ends_with_maps = false,
    .towns_open_on_arrival = true,
    .riding_roads_mount = false,

    .no_way_out = rope_holds_in_tileset,
    .places_to_fly = visited_towns,
    .one_refuge = true,

    .signs_greet = false,
    .songs_follow_story = false,
};

constexpr TravelHabits SECOND_GENERATION = {
    .lets_warp = code_lets_warp,
    .leads_to = backup_or_named,
    .warps_lead_back = true,
    .walls_push_into_warps = false,
    .doors_let_out = false,
    .alike_rooms_keep_the_place = false,

    .last_map_is_kept = false,
    .maps_have_reload_flags = true,
    .strength_ends_with_maps = true,
    .towns_open_on_arrival = false,
    .riding_roads_mount = true,

    .no_way_out = rope_holds_in_caves,
    .places_to_fly = visited_flypoints,
    .one_refuge = false,

    .signs_greet = false,
    .songs_follow_story = true,
};

// A copy made at compile time: whatever changes in SECOND_GENERATION changes here too, except
// signs_greet.
constexpr TravelHabits QUENLOE = [] {
    TravelHabits habits = SECOND_GENERATION;
    habits.signs_greet = true;
    return habits;
}();

} // namespace

const TravelHabits& TravelHabits::of(const GameData& data) {
    // The generation is asked first, so the profile counts only outside the first one. Whatever is
    // neither gets the table of the second.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
