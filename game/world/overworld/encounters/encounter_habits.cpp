/*
 * Supplies the tables of rules that the encounter code reads through world.wild, one for each kind
 * of game. Tests that need the world are plain functions whose addresses stand in a table beside
 * the simple switches. EncounterHabits::of picks among three constant tables with static lifetime,
 * so the reference it hands out stays valid.
 */
#include "game/world/overworld/encounters/encounter_habits.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/map_environment.h"
#include "game/gen1/layout/field/wild.h"
#include "game/gen1/layout/tilesets.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/field/collision.h"
#include "game/world/state/steps.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

bool lives_at_rate(const Overworld& world, Cell cell) {
    return gen1_encounter_rate_at(world, cell) > 0;
}

bool shows_water(const Overworld& world, Cell cell) {
    return gen1_tile_drawn_at(world, cell) == Gen1Layout::WATER_TILE;
}

// Ice is refused first, in caves too. In a cave or dungeon every other cell counts, walls as well;
// terrain_at later turns those away. Elsewhere the collision code alone decides.
bool lives_by_code(const Overworld& world, Cell cell) {
    using namespace MapEnvironment;
    const int code = gen2_code_at(world, cell), environment = world.map->environment;
    return !Gen2WorldCollision::is_ice(code) && (environment == CAVE || environment == DUNGEON ||
                                                 Gen2WorldCollision::gates_encounter(code));
}

bool holds_water(const Overworld& world, Cell cell) {
    return collision_permission_at(world, cell) == Gen2WorldCollision::WATER_TILE;
}

constexpr EncounterHabits FIRST_GENERATION = {
    .lives_at = lives_at_rate,
    .is_water = shows_water,
    .live_on_warps = true,

    .chances_bend = false,
    .swarms_come = false,
    .contests_are_held = false,
    .some_sleep = false,

    .meetings_spend_repels = true,
    .quiet_steps = Gen1Layout::WILD_ENCOUNTER_COOLDOWN_STEPS,
    .new_maps_are_quiet = false,
    .new_maps_soothe = true,
};

constexpr EncounterHabits SECOND_GENERATION = {
    .lives_at = lives_by_code,
    .is_water = holds_water,
    .live_on_warps = false,

    .chances_bend = true,
    .swarms_come = true,
    .contests_are_held = true,
    .some_sleep = true,

    .meetings_spend_repels = false,
    .quiet_steps = WILD_ENCOUNTER_COOLDOWN_STEPS,
    .new_maps_are_quiet = true,
    .new_maps_soothe = false,
};

// Starts as a copy, so a later change to SECOND_GENERATION reaches this table too, except for
// some_sleep.
constexpr EncounterHabits QUENLOE = [] {
    EncounterHabits habits = SECOND_GENERATION;
    habits.some_sleep = false;
    return habits;
}();

} // namespace

// The generation is asked before the profile, so first-generation data gets its own table whatever
// its profile says.
const EncounterHabits& EncounterHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
