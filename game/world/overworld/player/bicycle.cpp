/*
 * Puts the player on the bicycle or takes him off, and answers where it may be ridden. The two
 * generations differ in their rules, so each has a constant table of functions, and the public
 * functions, apart from always_on_bike, only pick the table and call through it. Getting on and
 * getting off are shared: mode and sprite change first, then the music of the map is applied and
 * reported. A refusal changes nothing.
 */
#include "game/world/overworld/player/bicycle.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/records/map_environment.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/rows.h"
#include "game/rom/rom_registry.h"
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

// Comes after mode and sprite are set, as the result carries the sprite. The music is read from
// the state only once apply_map_music has run.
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

// The first generation

BikeResult get_on_or_off(Overworld& world) {
    const MovementMode mode = world.player.mode;
    // The order decides. On a road for riders only, the first answer holds whatever the player's
    // mode. The place is asked last, so a rider may get off where he could not get on.
    return always_on_bike(world)        ? refuse(refusals::CANNOT_GET_OFF)
           : mode == MovementMode::SURF ? refuse("cannot_use_bike")
           : mode == MovementMode::BIKE ? dismount(world)
           : can_ride_bike_here(world)  ? mount(world)
                                        : refuse(refusals::NO_CYCLING_HERE);
}

bool tileset_can_be_ridden(const Overworld& world) {
    const auto tilesets = world.data.gen1_places().gen1_special_warp_list("bike_riding_tilesets");
    // Either the number of the map or its tileset is enough; the cell under the player does not
    // count.
    return Gen1Layout::lists(Gen1Layout::BIKE_ALLOWED_MAPS, world.map->number) ||
           Gen1Layout::lists(tilesets, world.map->tileset);
}

int edition_sprite(const Overworld& world) {
    return Gen1Layout::bike_sprite(world.data.id());
}

// The second generation

BikeResult get_on_or_try_to_get_off(Overworld& world) {
    const MovementMode mode = world.player.mode;
    // Unlike in the first generation the place comes first, so a rider is refused here too and
    // stays on where riding is not allowed.
    if (!can_ride_bike_here(world) || mode == MovementMode::SURF) {
        return refuse("cannot_use_bike");
    }
    if (mode == MovementMode::WALK) {
        return mount(world);
    }
    // Not being able to get off is a success with a kind of its own, not a refusal. Its music is
    // 0, since none was applied.
    return always_on_bike(world)
               ? BikeResult{Result::success(), BikeResult::CANT_GET_OFF, 0, world.player.sprite}
               : dismount(world);
}

bool ground_can_be_ridden(const Overworld& world) {
    using namespace MapEnvironment;
    const Gen2WorldMap& map = *world.map;
    // Both the kind of map and the ground under the player must fit.
    return (map.is_outside() || map.environment == CAVE || map.environment == GATE) &&
           collision_permission_at(world, world.player.cell) == Gen2WorldCollision::LAND_TILE;
}

// Milder than ground_can_be_ridden: only the kind of map counts. Somebody may thus ride onto a
// cell on which he could not have got on.
bool map_takes_riders(const Overworld& world) {
    using namespace MapEnvironment;
    const int environment = world.map->environment;
    return environment != INDOOR && environment != ENVIRONMENT_5 && environment != DUNGEON;
}

int sprite_by_gender(const Overworld& world) {
    return Gen2WorldSprite::player_bike_sprite(world.player.female);
}

// What differs between the generations. All four have to be set, as they are called without a
// test.
struct Bicycle {
    BikeResult (*use)(Overworld& world);
    bool (*can_be_ridden)(const Overworld& world);
    bool (*is_kept)(const Overworld& world); ///< by who comes onto a map
    int (*sprite)(const Overworld& world);
};

// Here the same test serves for getting on and for staying on.
constexpr Bicycle FIRST_GENERATION = {
    .use = get_on_or_off,
    .can_be_ridden = tileset_can_be_ridden,
    .is_kept = tileset_can_be_ridden,
    .sprite = edition_sprite,
};

constexpr Bicycle SECOND_GENERATION = {
    .use = get_on_or_try_to_get_off,
    .can_be_ridden = ground_can_be_ridden,
    .is_kept = map_takes_riders,
    .sprite = sprite_by_gender,
};

// Whatever is not the first generation gets the rules of the second. The tables are constants, so
// the reference stays valid.
const Bicycle& bicycle_of(const Overworld& world) {
    return world.data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

BikeResult bike_request(Overworld& world) {
    return bicycle_of(world).use(world);
}

bool always_on_bike(const Overworld& world) {
    return world.state->is_engine_flag_active(engine_flag(ENGINE_ALWAYS_ON_BIKE, world.quenloe));
}

bool can_ride_bike_here(const Overworld& world) {
    return bicycle_of(world).can_be_ridden(world);
}

bool stays_on_bike(const Overworld& world) {
    return bicycle_of(world).is_kept(world);
}

int bike_sprite(const Overworld& world) {
    return bicycle_of(world).sprite(world);
}

} // namespace tavrel
