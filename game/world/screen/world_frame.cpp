/*
 * Advances the map by one frame. Fades, texts, effects and waits go on in every frame, while
 * people and the player move only in the frames on which a pass is due, as counted in stage.pass.
 * Within a frame the order is presentation, movement, mods, waits and then smooth scrolling, and
 * later parts rely on what earlier ones have done. A step of the player is kept in stage.step
 * until he stands, and only then do its consequences follow. Whatever changes the picture sets
 * stage.redraw.
 */
#include "game/world/screen/world_frame.h"

#include <algorithm>
#include <utility>

#include "game/core/mod_hooks.h"
#include "game/data/records/gen2_world_map.h"
#include "game/options/options.h"
#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/events/command_queues.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/maps/gen1_maps.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/screen/battles/approaching_trainer.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/map/field_tail.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/journeys.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/map/poison.h"
#include "game/world/screen/map/walking.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/player/player_buttons.h"
#include "game/world/screen/scripts/gen1_shows.h"
#include "game/world/screen/scripts/house_radio.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/scripts/script_text.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/step_habits.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/screen/world_time.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// Both flags are only ever raised here. `moved` lasts until the next pass begins, and
// scroll_smoothly() reads it in the frames between.
void mark_if(WorldStage& stage, bool moved) {
    stage.redraw |= moved;
    stage.pass.moved |= moved;
}

void show_if_any(WorldStage& stage, const ScriptResults& results) {
    if (!results.empty()) {
        show_script_results(stage, results);
    }
}

// Counts down first and then compares: from a delay of 2 the first frame leaves 1 and does
// nothing, the second reaches 0 and begins a pass. `moved` is cleared only then, so that the
// frames between two passes still know of the last one.
void begin_pass_if_due(MapPasses& pass) {
    pass.now = --pass.delay <= 0;
    if (pass.now) {
        pass.delay = FRAMES_PER_OVERWORLD_PASS;
        pass.moved = false;
    }
}

void advance_presentation(WorldStage& stage) {
    if (!stage.script_fade.holds_text()) {
        stage.text_box.advance_frame();
    }
    ++stage.world.frame_number;
    // Taped presses go in before the movement pass, which can thus act on them in the same frame.
    for (const Button button : next_taped_presses(stage)) {
        press_button(stage, button, true);
    }
    advance_play_time(stage);
    advance_day(stage);
    advance_map_fade(stage);
    advance_script_fade(stage);
    stage.transition.advance_frame();
    advance_poison_flash(stage);
    advance_battle_transition(stage);
    stage.redraw |= stage.effects.advance_frame();
    advance_place_sign(stage);
    if (stage.pass.now) {
        stage.redraw |= stage.effects.advance_pass();
    }
    if (stage.animation.advance_frame()) {
        stage.redraw = true;
        tell_of_moved_tiles(stage.mod_view);
    }
    stage.redraw |= gen1_turn_appears(stage.world);
    show_spinner_arrows(stage);
}

/// What happens to a player who stands: a warp under him, somebody who sees him, a call.
void look_around(WorldStage& stage) {
    Overworld& world = stage.world;
    if (world.step.in_progress() || !objects_may_move(stage) || script_busy(world) ||
        scripted_movement_in_progress(world)) {
        return;
    }
    // At most one of these happens in a pass. A warp comes first, and time events get their turn
    // only if show_sight_events() returns false.
    if (const std::string_view warp = take_warp_check(world); !warp.empty()) {
        leave_map(stage, warp == "fall");
    } else if (!show_sight_events(stage)) {
        run_time_events(stage);
    }
}

// Ends the player's step once he stands, and if the step has been told to wait, once the map is at
// rest too. Until then everything stays noted in stage.step for a later call. Each note is
// exchanged for an empty one as it is used, so nothing happens twice.
void land_if_standing(WorldStage& stage) {
    const Overworld& world = stage.world;
    if (world.step.in_progress() || (stage.step.waits && !map_at_rest(stage))) {
        return;
    }
    if (std::exchange(stage.world.step.song_due, false)) {
        fade_to_map_music(stage);
    }
    const bool waited = std::exchange(stage.step.waits, false);
    if (const auto landed = std::exchange(stage.step.move, {})) {
        // A step to cell (5, 4) waited for a mod's text, and the player now stands at (9, 2): what
        // awaited him at (5, 4) no longer concerns him, and the step is dropped.
        const bool carried_off =
            waited && (world.map->id() != landed->to_map || world.player.cell != landed->to_cell);
        if (!carried_off) {
            complete_step(stage, *landed);
        }
    }
    // Asked again, as completing the step may have begun another. The note of the turn is then
    // left for the next landing.
    if (!stage.world.step.in_progress() && std::exchange(stage.step.turn_meets_wild, false)) {
        meet_wild_on_turn(stage);
    }
}

/// Texts, gifts and battles of mods don't wait for the end of a step: who holds a direction never
/// stands. What the step leads to comes after them, or it would be lost.
void let_mods_act(WorldStage& stage) {
    // The step waits only if the mods themselves disturbed a map that was at rest. A wait set
    // earlier is kept.
    const bool walks_at_rest = stage.step.move && map_at_rest(stage);
    stage.services.mods.of<WorldMods>().advance_world();
    stage.step.waits |= walks_at_rest && stage.step.move && !map_at_rest(stage);
}

void advance_movement_pass(WorldStage& stage) {
    Overworld& world = stage.world;
    // A step held back from an earlier pass is finished before anything new is looked for or
    // begun.
    if (stage.step.waits) {
        land_if_standing(stage);
    }
    if (objects_may_move(stage)) {
        show_if_any(stage, run_command_queues(world));
    }
    look_around(stage);
    act_on_pressed_button(stage);
    follow_the_ground(stage);
    follow_held_direction(stage);
    if (!overlay_open(stage) && !world.encounters.fishing->is_busy() &&
        !gen1_turned_this_pass(world)) {
        // It goes with a player whom a script leads on while something is said.
        const bool stands = !objects_may_move(stage) && !player_movement_running(world);
        // The companion moves before the player's own step is advanced below.
        mark_if(stage, advance_companion_pass(world, &stage.object_random, stands));
    }
    const bool stepped = advance_player_step_pass(world);
    if (stepped) {
        follow_the_map(stage); // a scripted walk leads through doors
    }
    mark_if(stage, stepped);
    land_if_standing(stage);
    // When a step ends in this pass, the input is looked at once more, so that the next step can
    // begin without a pass of standing still in between.
    if (StepHabits::of(stage.data).steps_join && stepped && !world.step.in_progress()) {
        act_on_pressed_button(stage);
        follow_held_direction(stage);
    }
    // Forgotten at the end of a pass and not of every frame, so a short tap between two passes is
    // still there for the next.
    stage.pressed.direction = Button::NONE;
}

void advance_people_pass(WorldStage& stage) {
    Overworld& world = stage.world;
    // Only the steps that objects take by themselves depend on this; scripted steps below go on
    // while the others are held.
    if (objects_may_move(stage)) {
        mark_if(stage, advance_object_steps_pass(world, &stage.object_random));
    }
    // Whoever patrols stands still behind a menu like anybody else.
    if (!world.gen1_scripts->somebody_patrols() || !overlay_open(stage)) {
        mark_if(stage, advance_scripted_steps_pass(world));
    }
    for (const GrassRustle& rustle : take_grass_rustles(world)) {
        stage.effects.start_grass_rustle(rustle.object_index, rustle.passes);
    }
}

void look_around_when_settled(WorldStage& stage) {
    const Overworld& world = stage.world;
    if (!StepHabits::of(stage.data).scripts_follow_people || !objects_may_move(stage)) {
        return; // who has come to rest meanwhile is noticed afterwards
    }
    if (world.gen1_scripts->somebody_patrols() && world.step.in_progress() &&
        !player_movement_running(world)) {
        return; // a player who passes by lands first
    }
    // The sum changes with every scripted step that ends. Going from 3 to 2 counts as settled, and
    // so does going from 1 to NOBODY_MOVED, while the same value twice does not. The returns above
    // leave the old sum, so a change meanwhile shows up later.
    const int steps = scripted_movement_in_progress(world)
                          ? object_steps_remaining(world) + player_steps_remaining(world)
                          : MapPasses::NOBODY_MOVED;
    const bool settled = std::exchange(stage.pass.scripted_steps, steps) != steps;
    if ((settled || gen1_map_load_pending(world)) && !script_busy(world) &&
        !stage.map_fade.running()) {
        show_sight_events(stage);
    }
}

void advance_script_wait(WorldStage& stage) {
    const pending::Wait* wait = pending_script_wait(stage.world);
    if (!wait) {
        return;
    }
    advance_gen1_shows(stage);
    // While sounds are still queued, the wait for a sound is not advanced at all; it would
    // otherwise find nothing playing and end too early.
    const bool silent_so_far =
        wait->what == pending::Wait::For::SOUND && !stage.sounds.sounds.empty();
    if (!silent_so_far) { // what has not begun yet has not ended either
        const ScriptResults results = advance_script_wait_frame(stage.world);
        close_text_once_heard(stage);
        show_if_any(stage, results);
        // The wait is looked up anew, since advancing it may have ended it and `wait` must not be
        // used any more.
        stage.redraw |= !pending_script_wait(stage.world); // the script may have hidden somebody
    }
}

void advance_waits(WorldStage& stage) {
    advance_tail(stage);
    advance_hang_up(stage);
    advance_script_wait(stage);
    look_around_when_settled(stage);
    advance_sounds(stage);
    go_on_after_printed_text(stage);
    open_menu_of_printed_question(stage);
    advance_house_radio(stage);
    advance_map_text(stage);
    advance_trainer_approach(stage);
    advance_phone_ring(stage);
    advance_sound_wait(stage);
    // Storing comes after this frame's scripts, texts and sounds have gone on, and the question
    // about another window after that.
    keep_what_scripts_did(stage);
    ask_about_another_window(stage);
}

} // namespace

void scroll_smoothly(WorldStage& stage, double share) {
    if (!stage.pass.moved) {
        return; // whoever is held in the middle of a step stands quite still
    }
    // If a pass has two frames, its first gives 0 and its second 1, hence fractions of 0 and 0.5
    // plus the part for `share`. An overrun of 3 makes the delay 5, and 2 - 5 is clamped to 0, so
    // the picture waits at the beginning of the pass.
    const double spent = std::clamp(FRAMES_PER_OVERWORLD_PASS - stage.pass.delay, 0, 1) + share;
    const double fraction =
        stage.services.options.smooth_scroll ? spent / FRAMES_PER_OVERWORLD_PASS : 0;
    if (std::exchange(stage.world.pass_fraction, fraction) != fraction) {
        stage.redraw = true;
    }
}

void advance_world_frame(WorldStage& stage) {
    // Comes first, because the presentation already asks whether a pass is due.
    begin_pass_if_due(stage.pass);
    advance_presentation(stage);
    if (stage.pass.now) {
        advance_movement_pass(stage);
        // Added to the delay that begin_pass_if_due() has just set: an overrun of 3 puts off the
        // next pass by three frames.
        stage.pass.delay += take_pass_overrun_frames(stage.world);
        advance_people_pass(stage);
    }
    mark_if(stage, advance_emotes_frame(stage.world));
    let_mods_act(stage);
    advance_waits(stage);
    scroll_smoothly(stage);           // by now all have moved who will
    if (!stage.transition.active()) { // what is fading, or covered, stands still
        stage.overlays.advance_frame();
    }
}

} // namespace tavrel
