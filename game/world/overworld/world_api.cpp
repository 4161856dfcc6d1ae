/*
 * Builds a running world, either fresh on a map or from a snapshot, and writes one back into a
 * snapshot. Both ways of opening go through the same constructor, which sets up state, map,
 * player, objects and music; open_snapshot then lays the saved values over that setup in a fixed
 * order. Whatever snapshot() converts for storage, open_snapshot has to convert back, so the two
 * must be changed together.
 */
#include "game/world/overworld/world_api.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/people/saved_objects.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/roamers.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {

namespace {

// Checked before a world is built, so that a bad save gives null and not a half-restored world. A
// map without cells fails too, as no coordinate is below 0.
bool in_range(const Gen2WorldSnapshot& snapshot, const Gen2WorldMap& map) {
    using Clock = Gen2WorldClock;
    const auto below = [](int value, int limit) { return value >= 0 && value < limit; };
    return below(snapshot.player_cell.x, map.collision_width) &&
           below(snapshot.player_cell.y, map.collision_height) &&
           below(snapshot.player_facing, FACING_RIGHT + 1) && snapshot.movement_mode_valid &&
           below(snapshot.world_day, Clock::DAYS_PER_WEEK) &&
           below(snapshot.world_hour, Clock::HOURS_PER_DAY) &&
           below(snapshot.world_minute, Clock::MINUTES_PER_HOUR);
}

} // namespace

Gen2WorldAPI::Gen2WorldAPI(const GameData& data, const Gen2WorldMap& map, Cell start,
                           std::shared_ptr<Gen2WorldState> state, WorldParts parts)
    : world_(data) {
    world_.rules = std::move(parts.rules);
    // Missing mods or first-generation scripts leave what the world was built with; the companion
    // may really be absent, so its users test for null.
    world_.mods = parts.mods ? parts.mods : world_.mods;
    if (parts.gen1_scripts) {
        world_.gen1_scripts = std::move(parts.gen1_scripts);
    }
    world_.companion = std::move(parts.companion);
    if (world_.companion) {
        // Captures this, so the object must stay at one address for as long as the companion
        // lives. Both open functions create it on the heap.
        world_.companion->set_grass_reader([this](Cell cell) { return in_grass(world_, cell); });
    }
    world_.state = state ? std::move(state) : std::make_shared<Gen2WorldState>();
    world_.state->habits = &StateHabits::of(data);
    settle_roaming_mons(*world_.state);

    world_.map = &map;
    world_.tileset = data.tilesets().world_tileset(map.tileset);
    // The inner max keeps the upper bound from dropping below 0 on an empty map, since std::clamp
    // needs ordered bounds. On a map 20 cells wide, x 25 becomes 19.
    world_.player.cell = {std::clamp(start.x, 0, std::max(map.collision_width - 1, 0)),
                          std::clamp(start.y, 0, std::max(map.collision_height - 1, 0))};
    mark_town_visited(world_);
    arm_wild_encounter_cooldown(world_, false);
    init_map_name_sign(world_);
    world_.map_name_sign = -1; // nobody needs to be told where he wakes up
    load_objects(world_);
    apply_map_music(world_);
    follow_bc_ball_errand(data, *world_.state);
    // Connected last, so changes that the setup itself makes to the state do not run the handler
    // on a world still being built.
    world_.state_changed =
        world_.state->changed.connect([this] { on_world_state_changed(world_); });
}

std::unique_ptr<Gen2WorldAPI> Gen2WorldAPI::open(const GameData& data, MapId map, Cell start,
                                                 std::shared_ptr<Gen2WorldState> state,
                                                 WorldParts parts) {
    const Gen2WorldMap* target = usable_map(data, map);
    // The constructor is private, which std::make_unique could not reach.
    return target ? std::unique_ptr<Gen2WorldAPI>(
                        new Gen2WorldAPI(data, *target, start, std::move(state), std::move(parts)))
                  : nullptr;
}

std::unique_ptr<Gen2WorldAPI> Gen2WorldAPI::open_snapshot(const GameData& data,
                                                          const Gen2WorldSnapshot& snapshot,
                                                          WorldParts parts) {
    const Gen2WorldMap* map = usable_map(data, snapshot.map_id);
    if (!map || !in_range(snapshot, *map)) {
        return nullptr;
    }
    // The state is copied from the snapshot, and the constructor has already loaded objects and
    // music for a player in his starting mode. The lines below replace those results.
    std::unique_ptr<Gen2WorldAPI> api(
        new Gen2WorldAPI(data, *map, snapshot.player_cell,
                         std::make_shared<Gen2WorldState>(snapshot.world_state), std::move(parts)));
    Overworld& world = api->world_;
    reset_phone_receive_delay(*world.state);

    world.player.facing = snapshot.player_facing;
    world.player.mode = snapshot.movement_mode;
    world.player.sprite = snapshot.player_sprite_number;
    // These three calls come after facing, mode and sprite are restored, because the constructor
    // ran without them.
    calm_whirlpool_here(world);
    apply_map_setup_player_state(world);
    apply_map_music(world);
    world.time = {snapshot.world_day, snapshot.world_hour, snapshot.world_minute,
                  snapshot.world_cur_day};
    world.minute_began = saturate(snapshot.world_clock_stamp);
    world.daylight_saving = snapshot.dst_enabled;
    world.random.seed = snapshot.random_seed;
    world.frame_number = snapshot.frame_number;
    world.warps.last_spawn_map = snapshot.last_spawn_map;
    world.warps.dig = snapshot.dig_warp;
    world.warps.backup = snapshot.backup_warp;

    world.first.last_map = snapshot.gen1_last_map;
    world.first.last_blackout_map = snapshot.gen1_last_blackout_map;
    // The offset is taken over in the cavern tileset only; on other maps a saved value is dropped
    // and 0 is used.
    world.first.palette_offset =
        map->tileset == Gen1Layout::TILESET_CAVERN ? int{snapshot.gen1_map_pal_offset} : 0;
    world.first.fossil = snapshot.gen1_fossil;
    if (const auto& lift = snapshot.gen1_lift) {
        // The save counts warps from 1, the running world from 0: a saved 3 becomes 2 here, and
        // snapshot() adds the 1 again. Only the map's number is kept, so it is written back with
        // group 0.
        world.first.lift = {lift->warp - 1, lift->map.number};
    }
    if (snapshot.gen1_aftermath) {
        world.gen1_scripts->go_on_after(world, *snapshot.gen1_aftermath);
    }
    world.rival_name = snapshot.rival_name;
    if (world.companion && snapshot.gen1_zumbrel) {
        // A copy, because the waiting place may have to be removed and the snapshot is const.
        Gen1ZumbrelRecord companion = *snapshot.gen1_zumbrel;
        if (companion.waits && (companion.waits->map != snapshot.map_id ||
                                !cell_in_bounds(world, companion.waits->cell))) {
            companion.waits.reset(); // the player has been moved elsewhere
        }
        world.companion->restore(companion);
    }

    const int hour = world.time.hour; // some are only there at night
    set_object_time(world, hour, Gen2WorldClock::time_of_day_at(hour));
    restore_objects(world, snapshot.objects);
    if (snapshot.follow) {
        restore_follow(world, *snapshot.follow);
    }
    // Done last, since it takes the player away from the place restored above. In that case
    // spawn_after_champion is not carried over; otherwise it is kept for the next save.
    if (const int spawn = snapshot.continue_spawn_index(); spawn >= 0) {
        warp_to_escape_point(world, spawn, MAP_ENTRY_WARP);
    } else {
        world.spawn_after_champion = snapshot.spawn_after_champion;
    }
    return api;
}

Gen2WorldSnapshot Gen2WorldAPI::snapshot() const {
    const Overworld& world = world_;
    Gen2WorldSnapshot snapshot;
    snapshot.map_id = world.map->id();
    snapshot.player_cell = world.player.cell;
    snapshot.player_facing = world.player.facing;
    snapshot.movement_mode = world.player.mode;
    snapshot.player_sprite_number = world.player.sprite;
    snapshot.gen1_last_map = world.first.last_map;
    if (const auto* left = world.gen1_scripts->aftermath()) {
        snapshot.gen1_aftermath = *left;
    }
    // While the scripts name a place to save, it stands in for the player's real position, and the
    // aftermath noted just before is dropped. This must therefore follow the aftermath.
    if (const auto place = world.gen1_scripts->saved_place()) {
        snapshot.gen1_aftermath.reset();
        snapshot.map_id = place->map;
        snapshot.player_cell = place->cell;
        snapshot.player_facing = place->facing;
        snapshot.movement_mode = place->mode;
        snapshot.player_sprite_number = place->sprite;
        snapshot.gen1_last_map = place->last_map;
    }
    // Uses the snapshot's map, which the saved place may have changed, so it cannot move above
    // that block.
    snapshot.objects = saved_objects(world, snapshot.map_id);
    if (const auto& follow = world.follow) {
        snapshot.follow = {world.map->id(), follow->follower, follow->leader, follow->exact};
    }
    snapshot.world_day = world.time.day;
    snapshot.world_hour = world.time.hour;
    snapshot.world_minute = world.time.minute;
    snapshot.world_cur_day = world.time.cur_day;
    // Kept as a double in the save; open_snapshot brings it back through saturate.
    snapshot.world_clock_stamp = static_cast<double>(world.minute_began);
    snapshot.dst_enabled = world.daylight_saving;
    snapshot.random_seed = world.random.seed;
    snapshot.frame_number = world.frame_number;
    snapshot.last_spawn_map = world.warps.last_spawn_map;
    snapshot.dig_warp = world.warps.dig;
    snapshot.backup_warp = world.warps.backup;
    snapshot.spawn_after_champion = world.spawn_after_champion;
    snapshot.gen1_last_blackout_map = world.first.last_blackout_map;
    snapshot.gen1_map_pal_offset = world.first.palette_offset;
    snapshot.gen1_fossil = world.first.fossil;
    if (const auto& lift = world.first.lift) {
        snapshot.gen1_lift = WarpPoint{lift->warp + 1, {0, lift->map}};
    }
    snapshot.rival_name = world.rival_name;
    if (world.companion) {
        snapshot.gen1_zumbrel = world.companion->stored();
        // A waiting companion is stored with the world's current map, not the snapshot's. If a
        // saved place put the player on another map, open_snapshot sees the difference and drops
        // the waiting place.
        if (!world.companion->following()) {
            snapshot.gen1_zumbrel->waits = {world.map->id(), world.companion->cell(),
                                            world.companion->facing()};
        }
    }
    // A copy of the whole state, so play after this point does not alter the snapshot.
    snapshot.world_state = *world.state;
    return snapshot;
}

bool set_player_id(Overworld& world, int id) {
    // The number has to fit in 16 bits: 65535 is accepted, 65536 is refused and the old number
    // stays.
    if (id < 0 || id > 0xFFFF) {
        return false;
    }
    world.player.id = id;
    return true;
}

void set_player_gender(Overworld& world, bool female) {
    world.player.female = female && world.quenloe;
    // In other modes the sprite belongs to the mode and is left alone.
    if (world.player.mode == MovementMode::WALK) {
        world.player.sprite = walking_sprite(world);
    }
}

int walking_sprite(const Overworld& world) {
    return Gen2WorldSprite::player_normal_sprite(world.player.female);
}

} // namespace tavrel
