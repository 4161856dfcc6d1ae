/*
 * Carries the player from one map to another and settles how he gets about where he lands. The
 * spawn and dig warps first look up their destination and refuse while nothing has been touched
 * yet; only then do they end running games and hand over to apply_map. That function works in two
 * halves: as long as world.map is the old map it notes escape points and clears what belonged
 * there, then it switches the pointer and builds up the new map from the player's cell outwards.
 * The escape points kept in world.warps are written on the way indoors and read again by the dig
 * warp and by whiteout_spawn.
 */
#include "game/world/overworld/maps/map_entry.h"

#include <algorithm>
#include <utility>

#include "game/core/log.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/gen1_maps.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/field/collision.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/progress.h"
#include "game/world/state/roamers.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;

// Gates count as indoors, so walking from an open map into a gate already renews the escape
// points.
constexpr bool is_indoor(int environment) {
    using namespace MapEnvironment;
    return environment == INDOOR || environment == CAVE || environment == GATE ||
           environment == DUNGEON;
}

/// Under the open sky, but entered from inside: nobody digs his way back there.
constexpr MapId OUTDOOR_MAPS_INSIDE_INDOOR_ONES[] = {{15, 10}, {15, 12}};

// A tileset of 0 or less is never a healing centre, whatever number the lookup gives for the two
// names.
bool is_healing_centre(const Overworld& world, int tileset) {
    const auto number = [&world](const char* name) {
        return Gen2Layout::tileset_number(world.quenloe, name);
    };
    return tileset > 0 && (tileset == number("VELLCENTER") || tileset == number("VELLCOM_CENTER"));
}

/// Whoever goes inside remembers the way out.
void record_escape_points(Overworld& world, const Gen2WorldMap& target, int from_warp) {
    // Still the map being left, because apply_map calls this before it replaces world.map.
    const MapId left = world.map->id();
    // Only a step from an open map to an indoor one counts. Going on from a cave into a deeper
    // cave, or back out, keeps the points noted at the first entrance.
    if (!MapEnvironment::is_open(world.map->environment) || !is_indoor(target.environment)) {
        return;
    }
    // Without a warp, as when warp_to_spawn brings the player here, from_warp is 0 and the older
    // dig point stays. It also stays when one of the listed maps is left.
    if (from_warp > 0 && std::ranges::find(OUTDOOR_MAPS_INSIDE_INDOOR_ONES, left) ==
                             std::end(OUTDOOR_MAPS_INSIDE_INDOOR_ONES)) {
        world.warps.dig = WarpPoint{from_warp, left};
    }
    // What is remembered is the map outside the centre, not the centre itself; whiteout_spawn
    // later looks for the spawn point of that map.
    if (is_healing_centre(world, target.tileset)) {
        world.warps.last_spawn_map = left;
    }
}

/// The first generation's marks that end with a map.
void forget_marks(Gen1State& first) {
    first.map_load_pending = 0;
    // Means no warp. apply_map writes the real one after this, so the two must not change places.
    first.destination_warp = -1;
    first.warps_dropped = 0;
    first.gym_leader = first.companion_script_active = first.pushed_boulder = false;
    first.walk.last_boulder = first.walk.dust_facing = -1;
    first.walk.ledge_pending = NO_DIRECTION;
}

/// What belongs to the map alone, or to this visit.
void forget_map(Overworld& world, const Gen2WorldMap& target) {
    world.gen1_scripts->leave_map(world, target.id());
    forget_marks(world.first);
    // The tileset tested is the old map's. Passing from one inner room to another therefore keeps
    // the number of the last outside map.
    if (world.travel.last_map_is_kept && Gen1Layout::is_outside_tileset(world.map->tileset)) {
        world.first.last_map = world.map->number;
    }
    if (world.field.caves_fade) {
        gen1_apply_palette_offset(world, target);
    }
    stand_in_place(world);
    forget_map_changes(world);
    world.object_overrides = {};
    stop_object_follow(world);

    Gen2WorldState& state = *world.state;
    if (world.travel.maps_have_reload_flags) {
        reset_map_reload_flags(state);
    }
    arm_wild_encounter_cooldown(world, false);
    if (world.travel.strength_ends_with_maps) {
        reset_bike_flags(state, world.quenloe);
    }
    clear_flash_if_outdoors(state, target.environment);
    world.command_queues = {};
    world.step.fixed_facing = world.step.slides = false;
}

// The order decides: a road that forces riding comes before water, and water before the question
// whether the bicycle may stay. Whoever arrives surfing on a land cell walks, and so does a rider
// where stays_on_bike is false; a walker stays a walker.
MovementMode mode_here(const Overworld& world) {
    const MovementMode mode = world.player.mode;
    if (world.travel.riding_roads_mount && always_on_bike(world)) {
        return MovementMode::BIKE;
    }
    if (collision_permission_at(world, world.player.cell) == Gen2WorldCollision::WATER_TILE) {
        return MovementMode::SURF;
    }
    const bool gets_off = mode == MovementMode::BIKE && !stays_on_bike(world);
    return mode == MovementMode::SURF || gets_off ? MovementMode::WALK : mode;
}

// Mode and sprite change together here, so that the player is not drawn on foot while he rides or
// surfs. Going on foot is left to walk_on_foot.
void get_about(Overworld& world, MovementMode mode) {
    if (mode == MovementMode::WALK) {
        walk_on_foot(world);
        return;
    }
    world.player.mode = mode;
    world.player.sprite = mode == MovementMode::BIKE ? bike_sprite(world) : world.field.surf_sprite;
}

/// Some cells of the first generation put the player on the bicycle or, on the islands' lowest
/// floors, into the current.
void gen1_force_bike_or_surf(Overworld& world) {
    using namespace Gen1Layout;
    const Cell cell = world.player.cell;
    const int map = world.map->number;
    // Nothing is forced where the player is already bound to the bicycle, or on a cell that the
    // table of places does not list.
    if (always_on_bike(world) ||
        !world.data.gen1_places().gen1_forces_ride(map, {cell.x, cell.y})) {
        return;
    }
    // The script of the upper floor is set for each cell that forces a ride, that of the lower
    // floor only if the player is not on the upper one.
    world.gen1_scripts->set_map_script(world, BRINMERE_ISLANDS_B3F, BRINMERE_MOVE_OBJECT);
    if (map != BRINMERE_ISLANDS_B3F) {
        world.gen1_scripts->set_map_script(world, BRINMERE_ISLANDS_B4F, BRINMERE_MOVE_OBJECT);
    }
    if (map == BRINMERE_ISLANDS_B3F || map == BRINMERE_ISLANDS_B4F) {
        get_about(world, MovementMode::SURF);
        return;
    }
    world.state->set_engine_flag(engine_flag(ENGINE_ALWAYS_ON_BIKE, world.quenloe));
    get_about(world, MovementMode::BIKE);
}

/// An escape ends whatever game the player was in the middle of.
void leave_games(Overworld& world) {
    // The contest is dealt with before warp_to_spawn_point clears the flag of its timer. The
    // pending mark is only ever raised here; take_contest_abort lowers it.
    if (abort_bug_contest(world)) {
        world.warps.contest_abort_pending = true;
    }
    warp_to_spawn_point(world);
}

} // namespace

// The tileset is checked here because apply_map stores the pointer it looks up without testing it.
const Gen2WorldMap* usable_map(const GameData& data, MapId id) {
    const Gen2WorldMap* map = data.maps().world_map(id.group, id.number);
    return map && data.tilesets().world_tileset(map->tileset) ? map : nullptr;
}

void trace_map(const Overworld& world, const Gen2WorldMap& map, Cell cell) {
    if (world.log) {
        world.log->trace("map", format_text("group %d map %d, tileset %d, cell (%d, %d)", map.group,
                                            map.number, map.tileset, cell.x, cell.y));
    }
}

// The order matters. Everything before world.map is assigned reads the old map; everything after
// it reads the new one, and the player's cell must be set before his mode, his mode before the
// music.
void apply_map(Overworld& world, const Gen2WorldMap& target, Cell cell, const Arrival& how) {
    trace_map(world, target, cell);
    record_escape_points(world, target, how.from_warp);
    forget_map(world, target);
    // Has to follow forget_map, which resets this to -1.
    world.first.destination_warp = how.to_warp; // which the map's own script may ask for at once

    world.map = &target;
    world.tileset = world.data.tilesets().world_tileset(target.tileset);
    world.changes.placements.clear();
    world.changes.placed = false;
    world.connected = {};
    ++world.changes.revision;
    // A cell outside the map is pulled to its edge: with a width of 20, x = 25 becomes 19 and x =
    // -1 becomes 0. The inner max keeps the upper bound from falling below 0 on a map without
    // width, which clamp does not allow.
    world.player.cell = {std::clamp(cell.x, 0, std::max(target.collision_width - 1, 0)),
                         std::clamp(cell.y, 0, std::max(target.collision_height - 1, 0))};
    mark_town_visited(world);
    if (!how.custom_facing &&
        Gen2WorldCollision::faces_down_on_spawn(gen2_code_at(world, world.player.cell))) {
        world.player.facing = FACING_DOWN;
    }
    // Reads the cell set above. The forced ride of the first generation comes afterwards and so
    // has the last word on the mode.
    apply_map_setup_player_state(world);
    gen1_force_bike_or_surf(world);
    clear_player_step(world);
    load_objects(world);
    advance_roaming(world, world.random.schedule, how.entry);
    // Waits until the mode is settled, since surfing and cycling have songs of their own.
    apply_map_music(world);
    init_map_name_sign(world);

    // The callbacks are only put in line here, whereas reload_current_map may run some at once.
    queue_map_callbacks(world);
    world.scripts.scene_pending = true;
    world.scripts.scene_ran = false;
    world.scripts.masks_pending = true;
    // Walking over a connection is no fresh arrival for the companion: his step counter runs on.
    if (world.companion && how.entry != MAP_ENTRY_CONNECTION) {
        world.companion->reset_step_counter();
        world.companion->schedule_after_map_load(companion_view(world));
    }
}

void apply_map_setup_player_state(Overworld& world) {
    if (const MovementMode mode = mode_here(world); mode != world.player.mode) {
        get_about(world, mode);
    }
}

void mark_town_visited(Overworld& world) {
    // The map's number doubles as the town's place among the flags: map 3 sets the flag at base +
    // 3. Numbers from FIRST_ROUTE_MAP on are no towns and must not reach that sum.
    if (world.travel.towns_open_on_arrival && world.map->number < Gen1Layout::FIRST_ROUTE_MAP) {
        world.state->set_engine_flag(Gen1Layout::engine_flag_base("town_visited") +
                                     world.map->number);
    }
}

// The first spawn point on the map wins. An index without a record is passed over but still
// counted, so the result can be handed to warp_to_spawn as it is.
int spawn_index_of(const Overworld& world, MapId map) {
    const FacilityData& services = world.data.facilities();
    for (int index = 0; index < services.spawn_point_count(); ++index) {
        const auto spawn = services.spawn_point(index);
        if (spawn && MapId{spawn->map_group, spawn->map_number} == map) {
            return index;
        }
    }
    return -1;
}

int whiteout_spawn(const Overworld& world) {
    constexpr int HOME = 0;
    // A map without a spawn point gives -1, and max(-1, 0) leads home; an index such as 4 stays 4.
    return std::max(spawn_index_of(world, world.warps.last_spawn_map), HOME);
}

MoveResult warp_to_spawn(Overworld& world, int spawn, MapEntry entry) {
    const auto place = world.data.facilities().spawn_point(spawn);
    if (!place) {
        return MoveResult::refused(world, Kind::SPAWN_WARP, "missing_spawn");
    }
    const Gen2WorldMap* map = usable_map(world.data, {place->map_group, place->map_number});
    if (!map) {
        return MoveResult::refused(world, Kind::SPAWN_WARP, "missing_map");
    }
    // Begun before the map changes and completed by arrived() after it. Both refusals lie above,
    // so a refused warp ends no game.
    MoveResult result = MoveResult::from(world, Kind::SPAWN_WARP);
    leave_games(world);
    apply_map(world, *map, {place->x, place->y}, {.entry = entry});
    return result.arrived(world);
}

// With a single refuge the spawn index is ignored and the town of the last blackout map is used
// instead.
MoveResult warp_to_escape_point(Overworld& world, int spawn, MapEntry entry) {
    return world.travel.one_refuge ? gen1_fly_to(world, world.first.last_blackout_map, entry)
                                   : warp_to_spawn(world, spawn, entry);
}

MoveResult warp_to_dig_point(Overworld& world) {
    const auto refuse = [&world](const char* reason) {
        return MoveResult::refused(world, Kind::DIG_WARP, reason);
    };
    if (!world.warps.dig) {
        return refuse("no_dig_warp");
    }
    const WarpPoint point = *world.warps.dig;
    const Gen2WorldMap* map = usable_map(world.data, point.map);
    if (!map) {
        return refuse("missing_map");
    }
    const std::vector<WarpEvent>& warps = map->events.warps;
    // Warps count from 1: on a map with three of them 1 to 3 are valid, 0 and 4 are refused, and
    // warp 3 is read at index 2.
    if (point.warp < 1 || point.warp > std::ssize(warps)) {
        return refuse("missing_destination");
    }
    MoveResult result = MoveResult::from(world, Kind::DIG_WARP);
    leave_games(world);
    // No from_warp is given, so this arrival cannot overwrite the dig point, which is not cleared
    // here either.
    apply_map(world, *map, warps[point.warp - 1].cell, {.entry = MAP_ENTRY_DOOR});
    return result.arrived(world);
}

// Moves nobody; it only clears the two flags, and the callers do the travelling.
void warp_to_spawn_point(Overworld& world) {
    for (const int flag : {ENGINE_SAFARI_ZONE, ENGINE_BUG_CONTEST_TIMER}) {
        world.state->clear_engine_flag(engine_flag(flag, world.quenloe));
    }
}

// Marks the contest as done for the day but leaves its timer flag set; in an escape
// warp_to_spawn_point clears that one next.
bool abort_bug_contest(Overworld& world) {
    const bool running = bug_contest_active(*world.state, world.quenloe);
    if (running) {
        world.state->set_engine_flag(engine_flag(ENGINE_DAILY_BUG_CONTEST, world.quenloe));
    }
    return running;
}

bool take_contest_abort(Overworld& world) {
    // Reads and clears in one go, so a second call gives false until another escape ends a
    // contest.
    return std::exchange(world.warps.contest_abort_pending, false);
}

} // namespace tavrel
