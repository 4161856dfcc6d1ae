/*
 * Lists what can be bound and finds, words and resets its bindings. A control carries no current
 * bindings, only its key into the options and a mod's defaults, so bindings_of() has to be asked
 * again after a change.
 */
#include "game/launcher/settings/control_list.h"

#include "game/core/text.h"
#include "game/input/input_actions.h"
#include "game/input/vell_button.h"

namespace tavrel {

std::vector<Control> list_controls(const ModHooks& mods) {
    std::vector<Control> controls;
    for (const Button button : ALL_BUTTONS) {
        controls.push_back({.button = button, .title = std::string(VellButton::label(button))});
    }
    for (const Value& registered : mods.actions()) {
        const Record& row = as_record(registered);
        controls.push_back({.mod_action = text_of(row, "name"),
                            .title = text_of(row, "label"),
                            .defaults = VellInputActions::sanitize_list(list_of(row, "default"))});
    }
    return controls;
}

const Bindings& bindings_of(const Gen2Options& options, const Control& control) {
    // Static, because a reference to it is returned for a button that has no entry.
    static const Bindings NONE;
    if (control.button != Button::NONE) {
        const auto found = options.controls.find(control.button);
        return found == options.controls.end() ? NONE : found->second;
    }
    // An entry wins even when it is empty, which means unbound. Without one the reference points
    // into the control itself, so it lives no longer than that control.
    const auto found = options.mod_controls.find(control.mod_action);
    return found == options.mod_controls.end() ? control.defaults : found->second;
}

std::string describe_bindings(const InputLabels& labels, const Bindings& bindings) {
    std::vector<std::string> keys, pads;
    for (const Binding& binding : bindings) {
        (device_of(binding) == DeviceKind::KEYBOARD ? keys : pads)
            .push_back(labels.describe(binding));
    }
    // A group without bindings is left out, so pads alone give "Pad: ..." with no gap before it.
    std::vector<std::string> groups;
    if (!keys.empty()) {
        groups.push_back(join_texts(keys, ", "));
    }
    if (!pads.empty()) {
        groups.push_back("Pad: " + join_texts(pads, ", "));
    }
    return groups.empty() ? "Unbound" : join_texts(groups, "   ");
}

void reset_controls(Gen2Options& options) {
    options.controls = VellInputActions::defaults();
    // With no entries left, bindings_of() falls back to the defaults that each mod registered.
    options.mod_controls.clear();
    // The names of the mods' buttons are no setting.
    std::vector<VellTouchLayout::ModButton> named = std::move(options.touch_layout.mod_buttons);
    options.touch_layout = {};
    options.touch_layout.mod_buttons = std::move(named);
}

} // namespace tavrel
