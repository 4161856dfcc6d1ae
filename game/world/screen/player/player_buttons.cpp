/*
 * Leads each button press to the one listener whose turn it is, by trying the candidates in a
 * fixed order and stopping at the first that applies. A press that gets as far as the map is
 * either acted on at once or kept in `stage.pressed.action`, from where act_on_pressed_button
 * takes it once no step is in progress. In the same shared state, `acted` holds the button the map
 * last acted on until that button is released. A result of true means the press is used up, which
 * includes presses swallowed because something blocks them.
 */
#include "game/world/screen/player/player_buttons.h"

#include <utility>

#include "game/battle/screen/battle_screen.h"
#include "game/input/vell_button.h"
#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/screen/map/fishing_line.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/player/player_habits.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_text.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

// Counts pages that only may take presses too, so a battle beneath one gets no input, even for a
// button the page would decline.
bool page_open(const WorldStage& stage) {
    return stage.overlays.first_that(OverlayTrait::TAKES_PRESSES) ||
           stage.overlays.first_that(OverlayTrait::MAY_TAKE_PRESSES);
}

/// A, START and SELECT on the map.
bool act(WorldStage& stage, Button button) {
    // Set before the action runs, so that whatever it opens can already see which button brought
    // it up; resets_at_once reads it for that.
    stage.pressed.acted = button;
    switch (button) {
        case Button::A:
            return interact(stage);
        case Button::START:
        case Button::SELECT:
            if (!start_menu_blocked(stage)) {
                open_player_menu(stage, button);
            }
            return true;
        default:
            return false;
    }
}

bool press_on_map(WorldStage& stage, Button button) {
    // Directions are noted ahead of the checks below, so they are kept even while a script is busy
    // or the other buttons are refused.
    if (VellButton::is_direction(button)) {
        stage.pressed.direction = button;
        return true;
    }
    if (player_buttons_refused(stage.world)) {
        return true;
    }
    if (button == Button::B) {
        return false;
    }
    if (script_busy(stage.world)) {
        return true;
    }
    // There is room for one waiting press: a second one before act_on_pressed_button runs replaces
    // the first.
    if (PlayerHabits::of(stage.data).buttons_wait_for_a_pass || stage.world.step.in_progress()) {
        stage.pressed.action = button;
        return true;
    }
    return act(stage, button);
}

bool lead_press(WorldStage& stage, Button button) {
    if (Gen2BattleScreen* battle = battle_with_input(stage)) {
        battle->handle_button(button);
        return true;
    }
    if (input_locked(stage)) {
        return true;
    }
    if (stage.gen1_shows.companion) {
        stage.gen1_shows.pressed |= VellButton::reads_on(button);
        return true;
    }
    if (HandheldScreen* page = stage.overlays.first_that(OverlayTrait::TAKES_PRESSES)) {
        page->handle_button(button);
        return true;
    }
    if (stage.message.shown) {
        if (VellButton::reads_on(button)) {
            read_map_text(stage);
        }
        return true;
    }
    if (HandheldScreen* page = stage.overlays.first_that(OverlayTrait::MAY_TAKE_PRESSES)) {
        const bool taken = page->handle_button(button);
        // A declined press goes on down the list only while a script asks something, so that it
        // can still answer the script. Otherwise it ends here as unwanted and never reaches the
        // map.
        if (taken || !script_asks(stage)) {
            return taken;
        }
    }
    if (stage.world.encounters.fishing->is_busy()) {
        if (VellButton::reads_on(button)) {
            pull_line(stage);
        }
        return true;
    }
    if (script_asks(stage)) {
        if (VellButton::reads_on(button)) {
            press_on_script(stage);
        }
        return true;
    }
    return press_on_map(stage, button);
}

} // namespace

Gen2BattleScreen* battle_with_input(const WorldStage& stage) {
    return page_open(stage)
               ? nullptr
               : static_cast<Gen2BattleScreen*>(stage.overlays.host(OverlaySlot::BATTLE));
}

bool press_button(WorldStage& stage, Button button, bool within_frame) {
    if (button == Button::NONE) {
        return false;
    }
    // Both calls come before the press is led anywhere, so they still meet the stage as it was
    // without it.
    remember_beginning(stage);
    record_press(stage, button, within_frame);
    return lead_press(stage, button);
}

void release_button(WorldStage& stage, Button button) {
    if (stage.pressed.acted == button) {
        stage.pressed.acted = Button::NONE;
    }
    if (HandheldScreen* page = stage.overlays.first_that(OverlayTrait::HEARS_RELEASES)) {
        page->release_button(button);
    }
}

void act_on_pressed_button(WorldStage& stage) {
    if (stage.world.step.in_progress()) {
        return;
    }
    // Taken out before the checks, so a press that is blocked now cannot fire later. During a step
    // the function has already returned above, which is why the press survives the step itself.
    const Button button = std::exchange(stage.pressed.action, Button::NONE);
    const bool dropped = button == Button::NONE || input_locked(stage) || page_open(stage) ||
                         stage.overlays.is_open(OverlaySlot::BATTLE) || script_busy(stage.world) ||
                         stage.world.encounters.fishing->is_busy() ||
                         player_buttons_refused(stage.world) || gen1_turned_this_pass(stage.world);
    if (!dropped) {
        act(stage, button);
    }
}

} // namespace tavrel
