#include "game/world/overworld/player/bicycle.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field_rules.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/rules/field/collision.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

BikeResult refuse(const char* reason) {
    return {Result::failure(reason)};
}

BikeResult done(Overworld& world, BikeResult::Kind kind) {
    apply_map_music(world);
    return {Result::success(), kind, world.state->values().map_music, world.player.sprite};
}

BikeResult mount(Overworld& world) {
    world.player.mode = MovementMode::BIKE;
    world.player.sprite = bike_sprite(world);
    return done(world, BikeResult::ON);
}

BikeResult dismount(Overworld& world) {
    walk_on_foot(world);
    if (world.companion) {
        world.companion->set_spawn(SPAWN_ON_PLAYER);
    }
    return done(world, BikeResult::OFF);
}

} // namespace

BikeResult bike_request(Overworld& world) {
    const MovementMode mode = world.player.mode;
    if (world.gen1) {
        return always_on_bike(world)        ? refuse("cannot_get_off")
               : mode == MovementMode::SURF ? refuse("cannot_use_bike")
               : mode == MovementMode::BIKE ? dismount(world)
               : can_ride_bike_here(world)  ? mount(world)
                                            : refuse("no_cycling_here");
    }
    if (!can_ride_bike_here(world) || mode == MovementMode::SURF) {
        return refuse("cannot_use_bike");
    }
    if (mode == MovementMode::WALK) {
        return mount(world);
    }
    return always_on_bike(world)
               ? BikeResult{Result::success(), BikeResult::CANT_GET_OFF, 0, world.player.sprite}
               : dismount(world);
}

bool always_on_bike(const Overworld& world) {
    return world.state->is_engine_flag_active(engine_flag(ENGINE_ALWAYS_ON_BIKE, world.quenloe));
}

bool can_ride_bike_here(const Overworld& world) {
    const Gen2WorldMap& map = *world.map;
    if (world.gen1) {
        const auto tilesets =
            world.data.gen1_places().gen1_special_warp_list("bike_riding_tilesets");
        return Gen1Layout::lists(Gen1Layout::BIKE_ALLOWED_MAPS, map.number) ||
               std::ranges::find(tilesets, map.tileset) != tilesets.end();
    }
    constexpr int CAVE = 4, GATE = 6;
    return (map.is_outside() || map.environment == CAVE || map.environment == GATE) &&
           collision_permission_at(world, world.player.cell) == Gen2WorldCollision::LAND_TILE;
}

int bike_sprite(const Overworld& world) {
    return world.gen1 ? Gen1Layout::bike_sprite(world.data.id())
                      : Gen2WorldSprite::player_bike_sprite(world.player.female);
}

} // namespace tavrel
