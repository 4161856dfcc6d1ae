/*
 * Supplies the two sets of walking rules, one for each generation, as tables of flags and
 * functions. WalkHabits::of picks one by the game data, and the code that moves the player calls
 * through it without asking for the generation. The first generation's functions keep their memory
 * in world.first.walk, while the second's judge by the player's present state.
 */
#include "game/world/overworld/player/walk_habits.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field_rules.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/field/collision.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

/// A direction that differs from the one in which the player last walked.
bool turns_from_rest(Overworld& world, Cell direction) {
    Gen1Walk& walk = world.first.walk;
    // With no last direction known, the present facing stands in for it, so pressing the way he
    // already looks does not count as a turn.
    if (walk.last_stop == NO_DIRECTION) {
        walk.last_stop = facing_direction(world);
    }
    walk.moving = direction;
    return walk.turn_armed && direction != walk.last_stop;
}

void turn_at_once(Overworld& world, int facing_before) {
    Gen1Walk& walk = world.first.walk;
    // The old facing is kept along with the frame, which lets gen1_turn_appears tell when the turn
    // is to be seen. Disarming turns_from_rest lets the next press in this direction step instead
    // of turning again.
    walk.turn_shown = facing_before;
    walk.turn_frame = world.frame_number;
    walk.turn_armed = false;
    if (world.companion) {
        world.companion->set_collision_counter(Gen1Companion::COLLISION_PASSES);
    }
}

// The pair of tiles compared is the one under the player and the one where the boulder would land,
// not the one under the boulder.
bool tile_takes_boulder(const Overworld& world, Cell landing) {
    const int tile = gen1_tile_drawn_at(world, landing);
    return collision_permission_at(world, landing) == Gen2WorldCollision::LAND_TILE &&
           !Gen2WorldCollision::gen1_pair_blocked(
               world.map->tileset, gen1_tile_drawn_at(world, world.player.cell), tile, false) &&
           tile != Gen1Layout::BOULDER_STAIRS_TILE && !object_at(world, landing);
}

bool yields_on_second_try(Overworld& world, const Gen2WorldObject& boulder, Cell direction) {
    Gen1Walk& walk = world.first.walk;
    // The first push only sets the flag and the second one looks at the ground. If the landing
    // cell refuses the boulder, the flag is cleared and two more pushes are needed.
    if (!std::exchange(walk.boulder_tried, true)) {
        return false;
    }
    if (!tile_takes_boulder(world, boulder.cell + direction)) {
        walk.boulder_tried = false;
        return false;
    }
    walk.dust_facing = world.player.facing;
    return true;
}

/// Whoever stands still and looks elsewhere.
bool turns_from_standstill(Overworld& world, Cell direction) {
    // Cells that move the player are left out, as is a turn already under way.
    return forced_movement(world).kind == Gen2WorldCollision::ForcedAction::NONE &&
           world.player.turning == 0 && facing_of(direction) != world.player.facing;
}

// The turn is a step without direction that takes 4 passes, so the player is busy meanwhile but
// stays on his cell.
void turn_in_a_step(Overworld& world, int /*facing_before*/) {
    start_player_step(world, NO_DIRECTION, STEP_PASSES_TURN, false, StepKind::TURN);
}

bool yields_where_people_walk(Overworld& world, const Gen2WorldObject& boulder, Cell direction) {
    // Both the edge of the boulder's own cell and the cell beyond must allow the move.
    return step_permission_allows(world, boulder.cell, direction) &&
           can_object_walk_to(world, boulder.cell + direction, boulder, direction);
}

constexpr WalkHabits FIRST_GENERATION = {
    .turns_first = turns_from_rest,
    .turn = turn_at_once,
    .bumps_turn = true,
    .steps_count_at_once = true,
    .hops_wait = true,
    .start_overrun = 1,
    .scripted_walks_warp = true,
    .boulder_yields = yields_on_second_try,
};

constexpr WalkHabits SECOND_GENERATION = {
    .turns_first = turns_from_standstill,
    .turn = turn_in_a_step,
    .bumps_turn = false,
    .steps_count_at_once = false,
    .hops_wait = false,
    .start_overrun = 0,
    .scripted_walks_warp = false,
    .boulder_yields = yields_where_people_walk,
};

} // namespace

const WalkHabits& WalkHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
