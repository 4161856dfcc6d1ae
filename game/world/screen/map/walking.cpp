/*
 * Turns the held, tapped or replayed direction into a step of the player and works through what
 * the finished step brings about. Steps the player asks for come through move_player, those the
 * ground forces on him through follow_the_ground, and both hand a successful move to begin_step.
 * That parks the move in stage.step.move while the world's step is still running, or calls
 * complete_step at once when there is nothing to wait for. complete_step tries its outcomes in a
 * fixed order and returns at the first that takes over. No new step is begun while one is in
 * progress.
 */
#include "game/world/screen/map/walking.h"

#include "game/core/mod_hooks.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/input/input_gate.h"
#include "game/input/vell_button.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/player/step.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/journeys.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/step_habits.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/party_summary.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;

void mark_moved(WorldStage& stage) {
    stage.redraw = stage.pass.moved = true;
}

/// Whether it leads away through the warp under the player.
bool answer_blocked_move(WorldStage& stage, const MoveResult& move) {
    if (move.boulder) {
        play_effect(stage, Gen2Sfx::SFX_STRENGTH);
        if (StepHabits::of(stage.data).boulders_raise_dust) {
            stage.effects.start_boulder_dust(move.boulder->index,
                                             facing_of(move.boulder->to - move.boulder->from),
                                             STEP_PASSES_BOULDER_PUSH);
        }
        mark_moved(stage);
        return false;
    }
    // Asked before the bump sound, so a blocked step that warps leaves without one. The true goes
    // back through move_player, which then reports that something began although the player never
    // left his cell.
    if (blocked_step_warps(stage.world)) {
        leave_map(stage);
        return true;
    }
    if (move.ledge) {
        play_effect(stage, Gen2Sfx::SFX_JUMP_OVER_LEDGE);
    } else if (move.bump && !stage.services.sound.effect_playing()) {
        // The bump waits until no other effect plays, so pushing on against a wall does not start
        // it anew on each pass.
        play_effect(stage, Gen2Sfx::SFX_BUMP);
    }
    return false;
}

void begin_step(WorldStage& stage, const MoveResult& move) {
    if (move.kind == Kind::LEDGE_HOP && !move.sound_played) {
        play_effect(stage, Gen2Sfx::SFX_JUMP_OVER_LEDGE);
        stage.effects.start_jump_shadow(EffectSprite::PLAYER, stage.world.player.facing,
                                        STEP_PASSES_HOP);
    }
    if (move.kind == Kind::EXIT_WATER) {
        play_map_music(stage);
    }
    // The neighbouring map is shown and furnished before the step is stored or completed, so
    // everything complete_step asks about the map already meets the new one.
    if (move.kind == Kind::CONNECTION) {
        show_neighbouring_map(stage);
        fade_to_map_music(stage);
        furnish_map(stage);
    }
    mark_moved(stage);
    // A move without a running step has no landing to wait for, so its consequences follow within
    // this call.
    if (stage.world.step.in_progress()) {
        stage.step.move = move;
    } else {
        complete_step(stage, move);
    }
}

bool turned(const MoveResult& move) {
    return move.kind == Kind::TURN || move.kind == Kind::FORCED_TURN;
}

bool may_begin_step(const WorldStage& stage) {
    return objects_may_move(stage) && !script_asks(stage) && !stage.world.step.in_progress() &&
           !scripted_walk_holds_player(stage);
}

/// The player stands where a warp takes him away.
bool lands_on_warp(const WorldStage& stage, const MoveResult& move) {
    // An edge warp counts without a look at the cell. The moves that end on an ordinary cell ask
    // whether a warp is pending there, and the rest, such as CONNECTION, never count as landing on
    // one.
    switch (move.kind) {
        case Kind::EDGE_WARP:
            return true;
        case Kind::MOVE:
        case Kind::LEDGE_HOP:
        case Kind::WATER_MOVE:
        case Kind::EXIT_WATER:
        case Kind::FORCED_MOVE:
            return warp_pending(stage.world, stage.world.player.cell);
        default:
            return false;
    }
}

} // namespace

void follow_held_direction(WorldStage& stage) {
    const InputGate& input = stage.services.input;
    const InputTape& tape = stage.tape;
    // While a tape replays, its direction and its run flag replace the real buttons, and b_held
    // stays false. A tap that was released between two passes only counts when nothing is held.
    Button held = tape.replaying ? tape.now.held : input.held_direction();
    if (held == Button::NONE) {
        held = stage.pressed.direction;
    }
    Player& player = stage.world.player;
    player.b_held = !tape.replaying && input.held(Button::B);
    player.run_held = tape.replaying
                          ? tape.now.run
                          : player.b_held && stage.services.mods.of<WorldMods>().runs_while_held();
    // Recorded before the check below, so passes in which no step may begin are on record as well.
    // What is kept is the held direction, not the effective one worked out further down.
    record_held(stage, held, player.run_held);
    if (!may_begin_step(stage)) {
        return;
    }
    stage.world.gen1_scripts->note_free_player();
    const Point way = VellButton::vector(held);
    const Cell direction = effective_input_direction(stage.world, {way.x, way.y});
    if (direction != NO_DIRECTION) {
        move_player(stage, direction);
    } else {
        note_standing_still(stage.world);
    }
}

void follow_the_ground(WorldStage& stage) {
    // script_busy is asked in addition to may_begin_step. A forced turn only marks the picture as
    // changed; it never reaches begin_step and so completes no step.
    if (may_begin_step(stage) && !script_busy(stage.world)) {
        if (const MoveResult move = advance_forced_movement(stage.world); move.ok) {
            if (turned(move)) {
                mark_moved(stage);
            } else {
                begin_step(stage, move);
            }
        }
    }
}

bool move_player(WorldStage& stage, Cell direction) {
    // Other callers can come here without may_begin_step, so the checks for a free player are made
    // here too, together with the empty tail.
    if (!objects_may_move(stage) || !stage.tail.empty() || script_busy(stage.world) ||
        stage.world.step.in_progress()) {
        return false;
    }
    // Kept from before the attempt, because a refused move can still turn the player and then
    // needs a redraw.
    const int facing = stage.world.player.facing;
    const MoveResult move = player_input_move(stage.world, direction);
    if (!move.ok) {
        stage.redraw |= stage.world.player.facing != facing; // he may look at what stops him
        return answer_blocked_move(stage, move);
    }
    if (turned(move)) {
        // Set on each turn, also to false, so a forced turn clears what an earlier turn left
        // behind.
        stage.step.turn_meets_wild =
            move.kind == Kind::TURN && StepHabits::of(stage.data).turning_meets_creatures;
        mark_moved(stage);
        return true;
    }
    begin_step(stage, move);
    return true;
}

// The order matters: each early return keeps the later outcomes from happening on the same step.
void complete_step(WorldStage& stage, const MoveResult& move) {
    Overworld& world = stage.world;
    const StepHabits& habits = StepHabits::of(stage.data);
    // Comes before every return, so with this habit a step that ends on a warp counts for the day
    // care too.
    if (habits.guests_grow_on_warps) {
        spend_day_care_steps(stage);
    }
    if (world.party && world.party->count() > 0) {
        companion_step(world, stage.encounter_random);
    }
    if (world.gen1_scripts->safari_ends_with_step(world)) {
        hide_place_sign(stage);
        after_map_settled(stage, true);
        return;
    }
    // Where warps do not come first, being seen wins over the warp the player has landed on, and
    // the warp is not taken in this call.
    if (!habits.warps_come_first && show_sight_events(stage)) {
        return;
    }
    if (lands_on_warp(stage, move)) {
        leave_map(stage, standing_on_pit(world));
        return;
    }
    if (gen1_dungeon_hole_at(world, world.player.cell)) {
        leave_map(stage, true);
        return;
    }
    // The flag is false only for a ledge hop under habits that do not count leaps; any other move
    // that gets this far passes true.
    after_map_settled(stage, habits.leaps_count || move.kind != Kind::LEDGE_HOP);
}

} // namespace tavrel
