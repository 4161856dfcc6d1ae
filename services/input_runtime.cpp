/*
 * Takes input events before the screen does, tracks the device in hand and keeps bindings and
 * touch controls in line with the settings. Each arriving event updates the action map; the first
 * stage then lets the gate hold it back, answers back requests and notes the device. What no stage
 * has used reaches the app through lead_to(), as a button if it is bound to one. The touch
 * controls follow from touch mode and device together, so a change of either ends in
 * refresh_touch_controls().
 */
#include "services/input_runtime.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/input/input_actions.h"
#include "game/input/input_labels.h"
#include "game/input/vell_button.h"

namespace tavrel {

namespace {

/// Whether an event presses or lets go one of the buttons, the keyboard's own repeats included.
bool is_of_button(const ActionMap& actions, const InputEvent& event) {
    return std::ranges::any_of(ALL_BUTTONS, [&](Button button) {
        const std::string_view action = VellButton::action(button);
        return actions.presses(event, action, true) || actions.releases(event, action);
    });
}

} // namespace

Gen2InputRuntime::Gen2InputRuntime(InputChain& chain, InputHardware& hardware,
                                   Gen2OptionsStore& settings, ModHooks& mods, Log& log)
    : chain_(chain),
      settings_(settings),
      options_(settings.current()),
      mods_(mods),
      log_(log),
      gate_(chain, actions_),
      touch_(chain, options_.touch_layout),
      handheld_(hardware.is_handheld()),
      device_(VellInputDevice::kind_for_hardware(!hardware.pad_names().empty(),
                                                 hardware.has_touchscreen())) {
    apply_options();
    // Follows the arrival and not a stage, so that the map also learns of events that a stage uses
    // up.
    follow_ = chain.arrived.connect([this](const InputEvent& event) { actions_.follow(event); });
    first_stage_ = chain.attach(InputStage::RUNTIME,
                                [this](const InputEvent& event) { return handle_event(event); });
    pads_ = hardware.pads_changed.connect([this] {
        // With a layout chosen by the user, plugging in another pad changes no label.
        if (options_.pad_layout == InputLabels::PAD_LAYOUT_AUTO) {
            scheme_changed();
        }
    });
    keys_ = hardware.keys_changed.connect([this] { scheme_changed(); });
}

void Gen2InputRuntime::apply_options() {
    VellInputActions::install(actions_, options_.controls);
    // Installed after the settings' own bindings, into the same map.
    install_mod_actions();
    scheme_changed();
    refresh_touch_controls();
}

void Gen2InputRuntime::install_mod_actions() {
    const VellInputActions::ModActions result =
        VellInputActions::install_mod_actions(actions_, mods_.actions(), options_.mod_controls);
    for (const Value& control : result.refused) {
        const Record& row = as_record(control);
        log_.warning("input", format_text("Mod %s: the control %s has the name of another one.",
                                          text_of(row, "id").c_str(), text_of(row, "key").c_str()));
    }
    // Built anew on every call, so that the buttons of mods that are gone vanish and none appears
    // twice.
    options_.touch_layout.mod_buttons.clear();
    for (const Value& control : result.installed) {
        const Record& row = as_record(control);
        options_.touch_layout.mod_buttons.push_back({text_of(row, "name"), text_of(row, "label")});
    }
    // Sent although the visibility is the same: the buttons may differ, and Gen2GameFrame lays the
    // pad out again on this signal.
    touch_.touch_controls_changed(touch_.touch_controls_shown());
}

bool Gen2InputRuntime::handle_event(const InputEvent& event) {
    // Comes first, so that an event held back neither asks to go back nor changes the device.
    if (gate_.holds_back(event)) {
        return true;
    }
    if (event.kind == InputKind::BACK) {
        // Only the first press asks; releases and repeats are used up in silence, so that no
        // screen sees them.
        if (event.pressed && !event.repeat) {
            back_requested();
        }
        return true;
    }
    const DeviceKind evidence = VellInputDevice::evidence_of(event, handheld_);
    if (evidence != DeviceKind::NONE) {
        use_device(evidence);
    }
    return false;
}

Connection Gen2InputRuntime::lead_to(App& app) {
    return chain_.attach(InputStage::SCREEN, [this, &app](const InputEvent& event) {
        // Repeats of a held key count as the button's too, or they would reach the screen as plain
        // input.
        if (!is_of_button(actions_, event)) {
            return app.handle_input(event);
        }
        // The release goes first, in case one event lets go of one button and presses another. A
        // release alone is not reported as used.
        if (const Button released = VellButton::released_in(actions_, event);
            released != Button::NONE) {
            app.release_button(released);
        }
        const Button pressed = VellButton::pressed_in(actions_, event);
        return pressed != Button::NONE && app.handle_button(pressed);
    });
}

void Gen2InputRuntime::use_device(DeviceKind device) {
    if (device_ != device) {
        device_ = device;
        device_changed(device);
        refresh_touch_controls();
    }
}

void Gen2InputRuntime::refresh_touch_controls() {
    touch_.show(options_.touch_mode == Gen2Options::TOUCH_ALWAYS ||
                (options_.touch_mode == Gen2Options::TOUCH_AUTO && device_ == DeviceKind::TOUCH));
}

bool Gen2InputRuntime::reveal_touch_controls() {
    if (options_.touch_mode != Gen2Options::TOUCH_NEVER) {
        return false;
    }
    // Automatic, not always: the controls go away again when the user takes up another device. For
    // the same reason touch has to become the device now.
    options_.touch_mode = Gen2Options::TOUCH_AUTO;
    // A failed write is only logged; the controls still come back for this run.
    if (!settings_.save()) {
        log_.warning("input", "The settings could not be written.");
    }
    use_device(DeviceKind::TOUCH);
    // Needed when touch was the device already, since use_device() then does nothing.
    refresh_touch_controls();
    return true;
}

} // namespace tavrel
