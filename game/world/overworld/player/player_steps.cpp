/*
 * Runs the player's steps pass by pass. The player's cell already holds the end of the last queued
 * step, so a step is only a countdown in world.step. Starting or queueing a step fills that
 * record, and advance_player_step_pass counts it down; the last pass lands the player and takes
 * the next step from the queue, or runs the tail once the queue is empty. Passes that last longer
 * gather their extra frames in overrun_frames, which take_pass_overrun_frames empties.
 */
#include "game/world/overworld/player/player_steps.h"

#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen2/script/movement.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/walk_habits.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {

namespace {

constexpr int CONNECTION_OVERRUN_FRAMES = 5;

Cell sign_of(Cell way) {
    const auto sign = [](int value) { return value < 0 ? -1 : value > 0 ? 1 : 0; };
    return {sign(way.x), sign(way.y)};
}

void face(Overworld& world, Cell direction) {
    world.player.facing = facing_of(direction, world.player.facing);
}

void begin_step(Overworld& world, const QueuedStep& next) {
    PlayerStep& step = world.step;
    step.kind = next.kind;
    step.sliding = next.sliding || is_sliding(next.kind);
    step.jumping = next.jumping;
    step.direction = next.direction;
    step.total = step.remaining = std::max(next.passes, 0);
    step.began = next.direction != NO_DIRECTION;
    step.companion_told = !step.began;
    if (world.companion && step.began) {
        world.companion->set_collision_counter(0);
    }
}

/// What a step changes before it is taken.
void begin_queued(Overworld& world, const QueuedStep& next) {
    face(world, next.facing);
    if (next.change == StepChange::SHOW || next.change == StepChange::HIDE) {
        world.player_object->deleted = next.change == StepChange::HIDE;
    }
}

/// True if the walk led out of a house, and now goes on with the step from its door. A pause on a
/// doormat leads nowhere.
bool warp_under_scripted_walk(Overworld& world) {
    if (!world.walking.scripted_walks_warp || !world.step.scripted ||
        world.step.direction == NO_DIRECTION) {
        return false;
    }
    const StepQueue queue = world.step.queue; // the change of map clears it
    // Tried at the cell where this step ended, since player.cell already lies at the end of the
    // queue.
    if (!try_warp(world, reached_cell(world)).ok) {
        return false;
    }
    // After the warp, player.cell is where the player arrived. Each saved step is added to it
    // again as it is queued, so that it stays at the end of the queue; the first step that would
    // leave the map drops itself and the rest.
    for (const QueuedStep& next : queue) { // there it goes on, but not over the edge
        const Cell to = world.player.cell + next.direction;
        if (!cell_in_bounds(world, to)) {
            break;
        }
        world.player.cell = to;
        world.step.queue.push_back(next);
    }
    if (world.step.queue.empty()) {
        return gen1_step_out_of_door(world);
    }
    world.step.scripted = true;
    return false;
}

/// Whom a whirlpool, a current or a script has brought onto land stands there on foot.
void come_ashore(Overworld& world) {
    if (world.player.mode != MovementMode::SURF ||
        collision_permission_at(world, world.player.cell) != Gen2WorldCollision::LAND_TILE) {
        return;
    }
    apply_map_setup_player_state(world);
    apply_map_music(world);
    world.step.song_due = true;
    if (world.companion) {
        world.companion->on_surf_ended();
    }
}

void start_next_step(Overworld& world) {
    if (warp_under_scripted_walk(world)) {
        return;
    }
    PlayerStep& step = world.step;
    // Entries with neither passes nor direction, such as a mere change of facing, take effect at
    // once and the loop goes on to the next.
    while (!step.queue.empty()) {
        const QueuedStep next = step.queue.front();
        step.queue.pop_front();
        begin_queued(world, next);
        if (next.passes > 0 || next.direction != NO_DIRECTION) {
            begin_step(world, next);
            return;
        }
    }
    step.scripted = false;
    step.kind = StepKind::NONE;
    come_ashore(world);
    // Taken out before it is called, so that the tail may start steps or set another tail without
    // losing them.
    if (const auto tail = std::exchange(step.tail, nullptr)) {
        tail();
    }
}

// Called on the first pass of a step, and again halfway through a jump; companion_told keeps the
// second call from telling the companion twice. With a start_overrun of 1 and objects on the map,
// a hop of 16 passes gains 2 frames on its first pass, 1 on its ninth, and 1 on the pass after
// landing.
void start_moving(Overworld& world, bool first_pass) {
    PlayerStep& step = world.step;
    if (step.direction == NO_DIRECTION) {
        return;
    }
    if (world.companion && !std::exchange(step.companion_told, true)) {
        world.companion->on_player_step(sign_of(step.direction), step.jumping,
                                        world.player.mode != MovementMode::WALK);
    }
    if (world.companion || !world.objects.empty()) {
        step.overrun_frames += world.walking.start_overrun;
    }
    if (first_pass && step.jumping) {
        step.overrun_frames += world.walking.start_overrun;
    }
}

void land(Overworld& world) {
    PlayerStep& step = world.step;
    Gen1Walk& walk = world.first.walk;
    step.landed_frame = world.frame_number;
    if (world.companion) {
        world.companion->on_player_step_landed();
    }
    // Read before start_next_step, which may overwrite jumping with that of the next step.
    walk.hop_landed = step.jumping;
    if (std::exchange(walk.connection_landing, false) && world.companion) {
        step.overrun_frames += CONNECTION_OVERRUN_FRAMES;
        world.companion->schedule_after_map_load(companion_view(world));
    }
    start_next_step(world);
    // The spin outlasts the single step and ends once no scripted step follows; the facing it has
    // reached then becomes the player's own.
    if (walk.spinning && !(step.scripted && step.in_progress())) {
        walk.spinning = false;
        world.player.facing = walk.spin_facing;
    }
}

} // namespace

void start_player_step(Overworld& world, Cell direction, int passes, bool jumping, StepKind kind) {
    world.step.queue.clear();
    world.step.scripted = false;
    begin_step(world, {.direction = direction, .passes = passes, .jumping = jumping, .kind = kind});
}

void queue_player_step(Overworld& world, Cell direction, int passes, bool jumping, Cell facing,
                       StepKind kind) {
    queue_player_step(world, {direction, passes, jumping, facing, kind});
}

void queue_player_step(Overworld& world, QueuedStep next) {
    PlayerStep& step = world.step;
    next.passes = std::max(next.passes, 0);
    next.sliding = step.slides;
    if (step.in_progress() || !step.queue.empty()) {
        step.queue.push_back(next);
        step.scripted = true;
        return;
    }
    // Nothing is under way, so the step begins now. One with neither passes nor direction changes
    // only facing or visibility and leaves scripted as it was.
    begin_queued(world, next);
    if (next.passes > 0 || next.direction != NO_DIRECTION) {
        step.scripted = true;
        begin_step(world, next);
    }
}

// Takes the way still queued off the final cell. At (7, 4) with two steps of (1, 0) queued, the
// step under way ends at (5, 4).
Cell reached_cell(const Overworld& world) {
    return world.player.cell - sum_of(world.step.queue);
}

void clear_player_step(Overworld& world) {
    const PlayerStep& old = world.step;
    PlayerStep fresh;
    // These four outlive the step; the queue and the tail go, and the tail is not run.
    fresh.landed_frame = old.landed_frame;
    fresh.slides = old.slides;
    fresh.fixed_facing = old.fixed_facing;
    fresh.overrun_frames = old.overrun_frames;
    world.step = std::move(fresh);
}

bool advance_player_step_pass(Overworld& world) {
    PlayerStep& step = world.step;
    Gen1Walk& walk = world.first.walk;
    // Asked before the check for a step, because the player may already stand still in the pass
    // after a hop.
    if (std::exchange(walk.hop_landed, false)) {
        step.overrun_frames += world.walking.start_overrun;
    }
    if (!step.in_progress()) {
        return false;
    }
    if (walk.spinning) {
        walk.spin_facing = Gen1Layout::SPINNER_NEXT_FACING[walk.spin_facing];
    }
    if (is_spinning(step.kind)) {
        step.spin_frame = Gen2WorldMovement::spin_advance(step.spin_frame);
    }
    if (!step.sliding) {
        step.walk_counter = (step.walk_counter + 1) % PlayerStep::WALK_COUNTS;
    }
    // Compared before the countdown: a step of 8 passes has its first pass at 8 and lands in the
    // pass that brings 1 down to 0.
    const bool first_pass = step.remaining == step.total;
    if (first_pass || (step.jumping && step.remaining * 2 == step.total)) {
        start_moving(world, first_pass);
    }
    if (--step.remaining == 0) {
        land(world);
    }
    return true;
}

int take_pass_overrun_frames(Overworld& world) {
    return std::exchange(world.step.overrun_frames, 0) +
           (world.companion ? world.companion->take_movement_overrun() : 0);
}

bool gen1_step_out_of_door(Overworld& world) {
    // The exchange uses up standing_on_door whatever the tile turns out to be, so one arrival
    // gives at most one step.
    if (!std::exchange(world.first.walk.standing_on_door, false) ||
        !Gen2WorldCollision::gen1_is_door_tile(world.map->tileset,
                                               collision_code_at(world, world.player.cell))) {
        return false;
    }
    if (cell_in_bounds(world, world.player.cell + DOWN)) {
        world.player.cell += DOWN;
        queue_player_step(world, DOWN, STEP_PASSES_WALK, false, DOWN);
    } else {
        queue_player_step(world, NO_DIRECTION, 0, false, DOWN);
    }
    return true;
}

std::optional<Gen1Spinner> gen1_spinner(const Overworld& world) {
    if (!world.first.walk.spinning) {
        return {};
    }
    // The queue loses one entry as each step begins, so its parity flips: 3 waiting steps give
    // true, then 2 give false.
    return Gen1Spinner{world.map->tileset, world.step.queue.size() % 2 == 1};
}

bool gen1_turn_appears(const Overworld& world) {
    const Gen1Walk& walk = world.first.walk;
    // A turn noted in frame 100 appears in frame 102, and in no other frame.
    return walk.turn_shown >= 0 &&
           world.frame_number == walk.turn_frame + FRAMES_PER_OVERWORLD_PASS;
}

bool gen1_turned_this_pass(const Overworld& world) {
    return world.first.walk.turn_shown >= 0 && world.first.walk.turn_frame == world.frame_number;
}

} // namespace tavrel
