/*
 * Decides what a direction does to the player, whether he pressed it or the ground forces it, and
 * carries it out. A press may end as a mere turn; otherwise one chain of cases is gone through,
 * from a ringing phone over forced ground and the map's edge to obstacles and the plain step. The
 * player's cell changes at once and the step that shows it is started afterwards, so a result is
 * begun before the change and completed after. A ledge hop may be spread over two calls, with
 * ledge_pending holding its direction in between.
 */
#include "game/world/overworld/player/player_moves.h"

#include <cstdlib>
#include <string>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/ground/boulders.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/player/walk_habits.h"
#include "game/world/overworld/view.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;
using Gen2WorldCollision::ForcedAction;

constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;

// Exactly one cell along one axis: (0,-1) gives 1 and passes, (0,0) gives 0 and (1,1) gives 2.
constexpr bool is_unit(Cell direction) {
    return std::abs(direction.x) + std::abs(direction.y) == 1;
}

MoveResult refused(const Overworld& world, std::string reason) {
    return MoveResult::refused(world, Kind::MOVE, std::move(reason));
}

/// A step against something, which ends a slide too. It is heard unless the press is one that a
/// carpet waits for.
MoveResult bumped(Overworld& world, Cell direction, const std::string& reason) {
    // Clears `turning`, without which standing_on_ice no longer holds: the player may choose his
    // way again.
    stand_in_place(world);
    if (world.walking.bumps_turn) {
        world.player.facing = facing_of(direction);
    }
    MoveResult result = refused(world, reason);
    const int code = gen2_code_at(world, world.player.cell);
    // On the water the carpet is not asked about, and each bump is heard.
    result.bump = world.player.mode == MovementMode::SURF ||
                  Gen2WorldCollision::directional_warp_direction(code) != direction;
    return result;
}

/// The companion stands in the way and does not give way yet.
bool companion_blocks(Overworld& world, Cell direction) {
    // The companion is only asked to give way if it really stands in front; on the water it never
    // blocks.
    return world.companion && world.player.mode != MovementMode::SURF &&
           world.companion->stands_in_front(world.player.cell, direction) &&
           world.companion->blocks_step(world.player.b_held);
}

/// The player is where he goes; his step there follows.
void go_to(Overworld& world, Cell there, Cell direction, int follower_passes) {
    // The old cell is kept, because the followers are told which cell the player has left.
    const Cell left = std::exchange(world.player.cell, there);
    world.player.facing = facing_of(direction);
    advance_followers(world, PLAYER, left, follower_passes);
    note_step(world, direction);
}

// The hop covers two cells: from (4,6) downwards it lands on (4,8), which must lie on the map.
bool hop_lands(const Overworld& world, Cell direction) {
    const Cell cell = world.player.cell;
    return world.player.mode != MovementMode::SURF && allows_hop_at(world, cell, direction) &&
           cell_in_bounds(world, cell + direction * 2);
}

MoveResult try_ledge_hop(Overworld& world, Cell direction) {
    if (!hop_lands(world, direction)) {
        return MoveResult::nothing();
    }
    MoveResult hop = MoveResult::from(world, Kind::LEDGE_HOP);
    go_to(world, world.player.cell + direction * 2, direction, STEP_PASSES_WALK);
    // One step of double length, so that the way shown matches the two cells he has moved.
    start_player_step(world, direction * 2, STEP_PASSES_HOP, true, StepKind::JUMP_STEP);
    return hop.arrived(world);
}

/// Something stands in the way of a step: it may give way, or be hopped over.
MoveResult blocked_move(Overworld& world, Cell direction, Cell there) {
    // The boulder is tried before any hop. If one moves, no hop is left waiting.
    const auto boulder = try_push_boulder(world, direction, there);
    // Where hops wait, this press is refused and only stores the direction;
    // advance_forced_movement does the hop later.
    if (world.walking.hops_wait && !boulder && hop_lands(world, direction)) {
        world.first.walk.ledge_pending = direction;
        MoveResult result = refused(world, "ledge");
        result.ledge = true;
        return result;
    }
    if (MoveResult hop = try_ledge_hop(world, direction); hop.ok) {
        return hop;
    }
    // A push is a refused move too: the player stays where he is, and the result tells which
    // boulder went where.
    if (boulder) {
        MoveResult result = refused(world, "blocked");
        result.boulder = boulder;
        return result;
    }
    return bumped(world, direction, "blocked");
}

/// A whirlpool throws the player back, turning round and round.
MoveResult forced_turn(Overworld& world) {
    // Facing right at (5,5), he is thrown back to (4,5). If that lies off the map he only turns on
    // the spot.
    const Cell back = -direction_of(world.player.facing), landing = world.player.cell + back;
    const bool moves = cell_in_bounds(world, landing);
    MoveResult turn = MoveResult::from(world, Kind::FORCED_TURN);
    if (moves) {
        const Cell left = std::exchange(world.player.cell, landing);
        advance_followers(world, PLAYER, left);
    }
    world.player.facing = facing_of(back);
    world.step.spin_frame = world.player.facing * 16;
    // A step without direction, which only takes time. The queue plays in the order of the calls:
    // a spin, the way back if there is one, and another spin.
    const auto spin = [&world, back] {
        queue_player_step(world, NO_DIRECTION, FORCED_TURN_SLEEP_PASSES, false, back,
                          StepKind::STEP_DIG);
    };
    spin();
    if (moves) {
        queue_player_step(world, back, STEP_PASSES_WALK, false, NO_DIRECTION, StepKind::TURN_IN);
    }
    spin();
    // Has to add up to what was queued above: two spins, and the walk only if he moves.
    turn.passes = 2 * FORCED_TURN_SLEEP_PASSES + (moves ? STEP_PASSES_WALK : 0);
    return turn.arrived(world);
}

/// Onto any cell, whatever stands there.
MoveResult forced_step(Overworld& world, Cell direction) {
    MoveResult step = MoveResult::from(world, Kind::FORCED_MOVE);
    count_committed_step(world);
    go_to(world, world.player.cell + direction, direction, STEP_PASSES_WALK);
    start_player_step(world, direction, STEP_PASSES_WALK);
    return step.arrived(world);
}

/// What a step is called on the water and off it; ashore the player walks.
Kind step_kind(Overworld& world, Cell there) {
    // More than a question: going ashore changes mode, sprite and music. It must only be called
    // once the step is certain.
    if (world.player.mode != MovementMode::SURF) {
        return Kind::MOVE;
    }
    if (collision_permission_at(world, there) != Gen2WorldCollision::LAND_TILE) {
        return Kind::WATER_MOVE;
    }
    walk_on_foot(world);
    apply_map_music(world);
    if (world.companion) {
        world.companion->on_surf_ended();
    }
    return Kind::EXIT_WATER;
}

} // namespace

MoveResult player_input_move(Overworld& world, Cell direction) {
    if (!is_unit(direction)) {
        return refused(world, "invalid_direction");
    }
    // The player's cell is already the end of the running step, so another one would start from a
    // place he has not reached on the screen.
    if (world.step.in_progress()) {
        return refused(world, "step_in_progress");
    }
    // Asked before the move, as a press at a ledge may set ledge_pending and so change the answer.
    const bool forced = forced_movement(world).kind != ForcedAction::NONE;
    if (world.walking.turns_first(world, direction)) {
        // Fetched before the facing is overwritten, since the turn needs what was shown until now.
        const int shown = player_drawn_facing(world);
        world.player.facing = facing_of(direction);
        note_step(world, direction);
        world.walking.turn(world, shown);
        return MoveResult::from(world, Kind::TURN).arrived(world);
    }
    MoveResult result = move_result(world, direction);
    // The warp at the edge comes second: it is only tried when the move was refused and the ground
    // did not force him.
    if (!result.ok && !forced && edge_warp_ready(world, direction)) {
        stand_in_place(world);
        return MoveResult::from(world, Kind::EDGE_WARP).arrived(world);
    }
    return result;
}

MoveResult move_result(Overworld& world, Cell direction) {
    if (phone_ring_active(world)) {
        stand_in_place(world);
        return refused(world, "phone_ring_active");
    }
    if (!is_unit(direction)) {
        return refused(world, "invalid_direction");
    }
    const int code = gen2_code_at(world, world.player.cell);
    const ForcedAction forced = Gen2WorldCollision::forced_action(code);
    if (forced.kind == ForcedAction::FORCE_TURN) {
        return forced_turn(world);
    }
    // The ground overrules the press. The edge is tested with the new direction, so a forced way
    // can lead onto another map too.
    if (forced.kind == ForcedAction::WALK) {
        direction = forced.direction;
    }
    const Cell there = world.player.cell + direction;
    if (!cell_in_bounds(world, there)) {
        const MoveResult connection = try_connection(world, direction);
        // A connection that did not apply counts as the plain edge of the map; one that refused
        // keeps its own reason.
        return connection.ok
                   ? connection
                   : bumped(world, direction, connection.none() ? "map_edge" : connection.reason);
    }
    // Stands before the questions about companion and obstacles, so neither can stop a forced
    // step.
    if (forced.kind == ForcedAction::WALK) {
        return forced_step(world, direction);
    }
    if (companion_blocks(world, direction)) {
        return bumped(world, direction, "blocked");
    }
    if (!can_walk_to(world, there, direction)) {
        return blocked_move(world, direction, there);
    }
    // step_kind runs before step_passes: who has just come ashore is walking by then, and may
    // already run.
    MoveResult step = MoveResult::from(world, step_kind(world, there));
    // The ground he leaves counts, not the one he enters. The first step onto ice is an ordinary
    // one, while the step off it still slides, at the fast pace whatever his mode.
    const bool slides = Gen2WorldCollision::is_ice(code);
    const int passes = slides ? STEP_PASSES_FAST : step_passes(world);
    count_committed_step(world);
    go_to(world, there, direction, passes);
    start_player_step(world, direction, passes, false,
                      slides ? StepKind::FAST_SLIDE_STEP : StepKind::STEP);
    return step.arrived(world);
}

// For callers who want the hop at once: a hop left waiting is carried out in the same call.
MoveResult move_action(Overworld& world, Cell direction) {
    MoveResult result = move_result(world, direction);
    return result.ledge ? advance_forced_movement(world) : result;
}

void note_standing_still(Overworld& world) {
    stand_in_place(world);
    if (world.companion) {
        world.companion->set_collision_counter(0);
    }
    Gen1Walk& walk = world.first.walk;
    walk.turn_armed = true;
    // Without this test a second call in a row would overwrite last_stop with NO_DIRECTION.
    if (walk.moving != NO_DIRECTION) {
        walk.last_stop = std::exchange(walk.moving, NO_DIRECTION);
    }
}

// A waiting hop comes before whatever the ground would do.
ForcedAction forced_movement(const Overworld& world) {
    const Cell ledge = world.first.walk.ledge_pending;
    return ledge != NO_DIRECTION
               ? ForcedAction{ForcedAction::LEDGE, ledge}
               : Gen2WorldCollision::forced_action(gen2_code_at(world, world.player.cell));
}

MoveResult advance_forced_movement(Overworld& world) {
    const ForcedAction forced = forced_movement(world);
    switch (forced.kind) {
        case ForcedAction::FORCE_TURN:
            return forced_turn(world);
        case ForcedAction::WALK:
            // Through move_result, so that a ringing phone, the map's edge and connections are
            // still respected.
            return move_result(world, forced.direction);
        case ForcedAction::LEDGE: {
            // Cleared before the try, so a hop that fails does not come up again in each later
            // call.
            world.first.walk.ledge_pending = NO_DIRECTION;
            MoveResult hop = try_ledge_hop(world, forced.direction);
            hop.sound_played = true;
            return hop;
        }
        default:
            return MoveResult::nothing();
    }
}

// Only who is under way slides; who has come to a stop on the ice has 0 in `turning`.
bool standing_on_ice(const Overworld& world) {
    return world.player.turning != 0 &&
           Gen2WorldCollision::is_ice(gen2_code_at(world, world.player.cell));
}

Cell effective_input_direction(const Overworld& world, Cell held) {
    // `turning` is 128 plus the facing, and 128 is a multiple of 4, so the lowest two bits are the
    // facing: 130 gives 2. The held direction is ignored while he slides.
    return standing_on_ice(world) ? direction_of(world.player.turning & 3) : held;
}

bool player_buttons_refused(const Overworld& world) {
    return standing_on_ice(world) || forced_movement(world).kind != ForcedAction::NONE;
}

int step_passes(const Overworld& world) {
    const Player& player = world.player;
    // The bicycle is always fast, and running counts only on foot; on the water run_held changes
    // nothing.
    const bool fast =
        player.mode == MovementMode::BIKE || (player.mode == MovementMode::WALK && player.run_held);
    return fast ? STEP_PASSES_FAST : STEP_PASSES_WALK;
}

void note_step(Overworld& world, Cell direction) {
    // The 128 keeps a facing of 0 apart from standing still.
    world.player.turning = Player::TURNING + facing_of(direction);
    // Each new step or turn allows another try at a boulder.
    world.first.walk.boulder_tried = false;
}

void stand_in_place(Overworld& world) {
    world.player.turning = 0;
}

// Leaves the music alone; both who get off the bicycle and who come ashore have it applied
// afterwards.
void walk_on_foot(Overworld& world) {
    world.player.mode = MovementMode::WALK;
    world.player.sprite = Gen2WorldSprite::player_normal_sprite(world.player.female);
}

} // namespace tavrel
