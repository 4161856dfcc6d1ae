/*
 * Drives a world the way a player does: a written route becomes held directions, the world is run
 * frame by frame, and what each landing brings goes into a story. walk() holds a direction until
 * the player's cell changes, then rest() runs empty frames until steps, scripts and forced
 * movement are over. frame() makes a pass at the overworld's interval and answers what a script
 * waits for. pass() starts and advances moves, keeping the current one in step_ until land() takes
 * it.
 */
#include "tests/world/walker.h"

#include <charconv>
#include <utility>

#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

constexpr int PATIENCE = 40; ///< frames against a wall

Cell direction_of(char letter) {
    return letter == 'u' ? UP : letter == 'd' ? DOWN : letter == 'l' ? LEFT : RIGHT;
}

std::string name_of(MapId map) {
    return std::to_string(map.group) + "/" + std::to_string(map.number);
}

} // namespace

WorldWalker::WorldWalker(Overworld& world, std::uint64_t seed) : world_(world), random_(seed) {
    // Scripts and schedules draw from the same seeded sequence as the object steps and encounters
    // below. The world keeps pointers into this object, so the walker has to outlive their use.
    world.random.script = world.random.schedule = &random_;
}

void WorldWalker::walk(std::string_view way) {
    while (!way.empty()) {
        const Cell direction = direction_of(way[0]);
        int cells = 1;
        const char* const end = way.data() + way.size();
        // Without digits, from_chars leaves cells at 1 and stops right behind the letter: "u3 r"
        // gives three cells up, then one to the right.
        const char* const next = std::from_chars(way.data() + 1, end, cells).ptr;
        way.remove_prefix(next - way.data());
        way.remove_prefix(std::min(way.find_first_not_of(' '), way.size()));

        const MapId map = map_id(world_);
        for (; cells > 0; --cells) {
            const Cell from = world_.player.cell;
            for (int wait = 0; wait < PATIENCE && world_.player.cell == from; ++wait) {
                frame(direction);
            }
            rest();
            // Looked at only after rest(), when scripts and warps have had their say. Leaving here
            // drops the remaining route too, not just this leg.
            if (world_.player.cell == from || map_id(world_) != map) {
                return;
            }
        }
    }
}

void WorldWalker::rest() {
    for (int wait = 0; wait < 5000 && busy(); ++wait) {
        frame();
    }
}

bool WorldWalker::busy() const {
    return world_.step.in_progress() || step_ || script_busy(world_) ||
           scripted_movement_in_progress(world_) ||
           forced_movement(world_) != Gen2WorldCollision::ForcedAction{};
}

void WorldWalker::frame(Cell held) {
    if (frames_++ % FRAMES_PER_OVERWORLD_PASS == 0) {
        pass(held);
    }
    // At most one of these is answered in a frame, and a running wait goes before input and
    // requests.
    if (pending_script_wait(world_)) {
        advance_script_wait_frame(world_);
    } else if (pending_script_input(world_)) {
        run_event_queue(world_, true);
    } else if (const RuntimeRequest* request = pending_runtime_request(world_)) {
        complete_runtime_request(world_, form_of(*request).usual(*request));
    }
}

void WorldWalker::pass(Cell held) {
    if (!script_busy(world_) && !world_.step.in_progress()) {
        MoveResult move = advance_forced_movement(world_);
        if (!move.ok && !world_.step.in_progress()) {
            const Cell direction = effective_input_direction(world_, held);
            if (direction == NO_DIRECTION) {
                note_standing_still(world_);
            } else {
                move = player_input_move(world_, direction);
            }
        }
        // A turn changes no cell, so it is not kept in step_ and never lands: no warp, script or
        // encounter follows from it.
        if (move.ok && move.kind != MoveResult::Kind::TURN &&
            move.kind != MoveResult::Kind::FORCED_TURN) {
            step_ = move;
        }
    }
    advance_player_step_pass(world_);
    if (step_ && !world_.step.in_progress()) {
        land(*std::exchange(step_, {}));
    }
    if (!script_stops_the_map(world_)) {
        advance_object_steps_pass(world_, &random_);
    }
    advance_scripted_steps_pass(world_);
}

// The order decides what a step may cause: being seen comes first, then warps, then scripts. Each
// of them ends the landing, so only a step without such an event is counted and can meet
// something.
void WorldWalker::land(const MoveResult& move) {
    using Kind = MoveResult::Kind;
    if (move.kind == Kind::CONNECTION) {
        arrive("over the edge to ");
        run_event_queue(world_); // what the map does when somebody enters
    } else if (move.kind == Kind::LEDGE_HOP) {
        story_.emplace_back("hop");
    }
    if (!dispatch_sight_events(world_).empty()) {
        story_.emplace_back("seen");
        return;
    }
    if (move.kind == Kind::EDGE_WARP || warp_pending(world_, world_.player.cell)) {
        if (try_warp(world_, world_.player.cell).ok) {
            arrive("warp ");
            dispatch_script_events(world_, false);
        }
        return;
    }
    if (!dispatch_script_events(world_).empty()) {
        return;
    }
    count_step(world_);
    if (const auto encounter = encounter_request(world_, random_)) {
        story_.push_back("met " + std::to_string(encounter->species));
    }
}

void WorldWalker::arrive(const char* how) {
    story_.push_back(how + name_of(map_id(world_)));
}

std::vector<std::string> WorldWalker::take_story() {
    return std::exchange(story_, {});
}

} // namespace tavrel
