/*
 * Drives a running game as a screen: the constructor ties the stage to the mods, the input and the
 * second screen, and the destructor unties it again. In each frame the host goes first, then
 * either the open reset question or the world, so that the world stands still while the player is
 * asked. Button presses take the same fork. Raw input is offered to one taker after another until
 * one accepts it, with the zoom in front.
 */
#include "game/world/screen/world_screen.h"

#include <cmath>
#include <utility>

#include "game/battle/screen/battle_screen.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_views.h"
#include "game/core/sound/sound_port.h"
#include "game/input/debug_keys.h"
#include "game/input/input_event.h"
#include "game/input/input_gate.h"
#include "game/input/input_mods.h"
#include "game/input/keys.h"
#include "game/options/options.h"
#include "game/options/options_store.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/developer_keys.h"
#include "game/world/screen/player/player_buttons.h"
#include "game/world/screen/player/player_habits.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/player/reset_question.h"
#include "game/world/screen/world_frame.h"
#include "game/world/screen/world_mods.h"
#include "services/game_runtime.h"

namespace tavrel {

namespace {

// Lies outside the steps -1, 0 and 1, so that handle_zoom can tell it from them.
constexpr int RESET = 99;

/// Steps nearer that a key asks for; 0 for what is no zoom, RESET for the size that fits. What is
/// printed on it counts: + and - lie elsewhere on every other keyboard, and = shares its key with
/// +.
int zoom_of(const InputEvent& event) {
    if (event.kind != InputKind::KEY || !event.pressed || event.repeat) {
        return 0;
    }
    const std::string_view key = keys::name(event.code);
    if (key == "0" || key == "Keypad 0") {
        return RESET;
    }
    // A printed sign decides alone, and the key's name counts only without one: the key named "-"
    // gives 0 when its sign is an underscore, but -1 when the event brings no sign.
    if (event.sign != 0) {
        return event.sign == U'+' || event.sign == U'=' ? 1 : event.sign == U'-' ? -1 : 0;
    }
    return key == "=" || key == "Keypad +" ? 1 : key == "-" || key == "Keypad -" ? -1 : 0;
}

} // namespace

Gen2WorldScreen::Gen2WorldScreen(std::unique_ptr<WorldStage> stage)
    : HandheldScreen(stage->services.options), stage_(std::move(stage)) {
    host().set_zoom_step(stage_->services.options.zoom_step);
    stage_->services.mods.of<WorldMods>().enter_world(*stage_);
    renew_world_renderer(*stage_);
    // Only marks the view. Several changes between two frames thus lead to one renewal, in
    // advance_frame.
    view_changed_ = stage_->services.mods.views().view_changed.connect(
        [this](const std::string& /*view*/) { view_outdated_ = true; });
    enter_world(*stage_);
    // The gate is kept under this screen's address and its function uses the stage, so the
    // destructor must clear it under the same address.
    stage_->services.input.set_repeat_gate(
        this, [this](Button direction) { return direction_repeats(*stage_, direction); },
        PlayerHabits::of(stage_->data).repeat_delay_frames);
    if (Gen2GameRuntime* session = stage_->services.session) {
        session->set_second_screen_world(&stage_->data, stage_->api.get(), stage_->save());
    }
}

// The members still live while this body runs, so the stage can be used here. The second screen
// holds bare pointers into it and has to lose them before it goes.
Gen2WorldScreen::~Gen2WorldScreen() {
    stage_->services.mods.of<WorldMods>().leave_world();
    stage_->services.input.clear_repeat_gate(this);
    stage_->services.sound.stop_all();
    if (Gen2GameRuntime* session = stage_->services.session) {
        session->set_second_screen_world(nullptr, nullptr, nullptr);
    }
}

void Gen2WorldScreen::advance_frame() {
    // The mark is cleared before the work begins, so that a change that comes meanwhile is kept
    // for the next frame.
    if (std::exchange(view_outdated_, false)) {
        host().play_view_cover([this] { renew_world_renderer(*stage_); });
    }
    host().advance_frame();
    if (HandheldScreen* question = reset_question(*stage_)) {
        question->advance_frame();
    } else {
        advance_world_frame(*stage_);
    }
}

void Gen2WorldScreen::show_between(double share) {
    if (!reset_question(*stage_)) {
        scroll_smoothly(*stage_, share);
    }
}

bool Gen2WorldScreen::handle_button(Button button) {
    HandheldScreen* question = reset_question(*stage_);
    return question ? question->handle_button(button) : press_button(*stage_, button);
}

void Gen2WorldScreen::release_button(Button button) {
    // The namespace is needed, since the bare name would find this method. Unlike a press, a
    // release reaches the stage even while a question is open, so that a button held since before
    // does not stay down there.
    tavrel::release_button(*stage_, button);
}

bool Gen2WorldScreen::handle_input(const InputEvent& event) {
    const bool free = objects_may_move(*stage_);
    if (!free) {
        stage_->services.mods.of<InputMods>().let_go(event);
    }
    Gen2BattleScreen* const battle = battle_with_input(*stage_);
    // The first that accepts the event ends the chain. When the objects may not move, only the
    // developer's keys and a battle can take it.
    return (free && handle_zoom(event)) ||
           (VellDebugKeys::enabled() && press_developer_key(*stage_, event)) ||
           (battle && battle->handle_input(event)) ||
           (free && (stage_->services.mods.of<InputMods>().handle_input(event) ||
                     mod_takes_input(stage_->mod_view, event)));
}

/// A notch is a step. Touch pads send less at a time, and much of it.
int Gen2WorldScreen::wheel_steps(double turned) {
    constexpr double NOTCH = 1 - 1e-6; // parts of it may add up to a hair less
    wheel_ += turned;
    // Three turns of 0.4 give 0, 0 and 1; the remaining 0.2 is dropped. A single turn of 3 is also
    // one step.
    return std::abs(wheel_) < NOTCH ? 0 : std::exchange(wheel_, 0) > 0 ? 1 : -1;
}

bool Gen2WorldScreen::handle_zoom(const InputEvent& event) {
    const int steps =
        event.kind == InputKind::MOUSE_WHEEL ? wheel_steps(event.value) : zoom_of(event);
    // Turning down the event leaves it to the takers that follow in handle_input. The wheel has
    // been counted by then, even where the map cannot be zoomed.
    if (steps == 0 || stage_->mod_view.native() || !host().expanded()) {
        return false;
    }
    if (steps == RESET) {
        host().reset_zoom();
    } else {
        host().step_zoom(steps);
    }
    Gen2Options& options = stage_->services.options;
    if (std::exchange(options.zoom_step, host().zoom_step()) != options.zoom_step) {
        stage_->services.settings.save();
    }
    return true;
}

bool Gen2WorldScreen::claim_soft_reset() {
    return ask_before_reset(*stage_);
}

bool Gen2WorldScreen::claim_closing(const std::function<void()>& close) {
    return ask_before_closing(*stage_, close);
}

std::string Gen2WorldScreen::readout() const {
    return developer_readout(*stage_);
}

void Gen2WorldScreen::show(ScreenHost& host) {
    // The world is shown first, so that the overlays come to lie over it.
    show_world(*stage_, host);
    stage_->overlays.show(host);
}

} // namespace tavrel
