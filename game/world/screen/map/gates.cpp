/*
 * Answers, from the state of the stage and the world, who may act at this moment. The questions
 * build on each other, from what covers the map up to whether it is wholly at rest, and differ in
 * which states they let pass.
 */
#include "game/world/screen/map/gates.h"

#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/boulders.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/screen/step_habits.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

bool screens_up(const WorldStage& stage) {
    return stage.map_fade.running() || stage.fight.transition ||
           stage.overlays.is_open(OverlaySlot::START_MENU) || stage.overlays.map_covered() ||
           stage.effects.holds_map();
}

// The change to a menu counts here but not in screens_up, so start_menu_blocked does not ask about
// it.
bool overlay_open(const WorldStage& stage) {
    return stage.transition.active() || screens_up(stage);
}

// While somebody patrols, only the player's own movement counts, or the patrol would keep him
// waiting.
bool scripted_walk_goes_on(const WorldStage& stage) {
    return stage.world.gen1_scripts->somebody_patrols()
               ? player_movement_running(stage.world)
               : scripted_movement_in_progress(stage.world);
}

bool scripted_walk_holds_player(const WorldStage& stage) {
    return StepHabits::of(stage.data).scripted_walks_hold_player &&
           (scripted_walk_goes_on(stage) || stage.world.gen1_scripts->leads_player());
}

bool map_is_changing(const WorldStage& stage) {
    return script_busy(stage.world) || scripted_walk_holds_player(stage) ||
           boulder_on_its_way(stage.world);
}

bool start_menu_blocked(const WorldStage& stage) {
    return screens_up(stage) || stage.message.shown || stage.approach.active() ||
           map_is_changing(stage) || phone_ring_active(stage.world) ||
           stage.world.encounters.fishing->is_busy();
}

// Asks whether the script stops the map, not whether one is busy: people may walk on beside a
// script that leaves the map going.
bool objects_may_move(const WorldStage& stage) {
    // A flash that holds a text is part of the text: nobody may walk into it.
    return !overlay_open(stage) && !stage.message.shown && !stage.poison_flash.after &&
           !stage.approach.active() && !script_stops_the_map(stage.world) &&
           !phone_ring_active(stage.world) && !stage.world.encounters.fishing->is_busy();
}

// Messages and open screens are not named here, as they need the presses themselves.
bool input_locked(const WorldStage& stage) {
    return stage.map_fade.running() || stage.fight.transition || stage.transition.active() ||
           stage.poison_flash.after || stage.approach.active() || !stage.tail.empty() ||
           phone_ring_active(stage.world) || stage.effects.holds_map();
}

// Stricter than objects_may_move: the tail must be empty, the text box gone, and no script busy,
// even one that lets the map go on.
bool map_at_rest(const WorldStage& stage) {
    return !overlay_open(stage) && !stage.message.shown && stage.tail.empty() &&
           !stage.poison_flash.after && !stage.approach.active() && !stage.text_box.visible &&
           !phone_ring_active(stage.world) && !stage.world.encounters.fishing->is_busy() &&
           !script_busy(stage.world);
}

// A script that still waits for something else is not ready for its answer.
bool script_asks(const WorldStage& stage) {
    return pending_script_input(stage.world) && !pending_script_wait(stage.world);
}

} // namespace tavrel
