/*
 * Catches a new binding in two steps and edits the list it belongs to. capture() starts listening,
 * the first usable press is kept in pending_, and its release lets finish() add it or refuse it
 * with a reason in prompt_. The lists are those in the options themselves, so an edit is visible
 * there at once, while writing them to disk is left to the caller.
 */
#include "game/launcher/settings/binding_editor.h"

#include <algorithm>
#include <cmath>

#include "game/core/text.h"
#include "game/input/input_actions.h"
#include "game/input/vell_button.h"

namespace tavrel {

BindingEditor::BindingEditor(Gen2Options& options, const InputLabels& labels, Control control,
                             std::vector<Control> all)
    : options_(options), labels_(labels), control_(std::move(control)), all_(std::move(all)) {
    // A mod's control gets a list of its own here, filled from its defaults. Without it list()
    // would create an empty one, which bindings_of() takes for unbound instead of falling back to
    // the defaults.
    if (control_.button == Button::NONE) {
        options_.mod_controls.try_emplace(control_.mod_action, control_.defaults);
    }
}

Bindings& BindingEditor::list() const {
    return control_.button != Button::NONE ? options_.controls[control_.button]
                                           : options_.mod_controls[control_.mod_action];
}

bool BindingEditor::can_remove() const {
    // A mod's control may lose its last binding. A handheld button with two can lose one, with one
    // it can't.
    return control_.button == Button::NONE || list().size() > 1;
}

void BindingEditor::remove(int index) {
    if (can_remove() && index >= 0 && index < std::ssize(list())) {
        list().erase(list().begin() + index);
    }
}

bool BindingEditor::can_add() const {
    return std::ssize(list()) < VellInputActions::MAX_BINDINGS;
}

void BindingEditor::capture() {
    if (can_add()) {
        capturing_ = true;
        pending_.reset();
        prompt_ = "Tap a key or a controller button. Hold one to cancel.";
    }
}

bool BindingEditor::handle_event(const InputEvent& event) {
    const DeviceKind device = VellInputDevice::kind_of(event);
    if (!capturing_ || VellInputDevice::is_pointer(device)) {
        return false;
    }
    if (event.kind == InputKind::ACTION || event.repeat) {
        return true;
    }
    if (pending_) {
        // A lost release drops only the held input: capturing_ stays on, so the next press is
        // still caught.
        if (is_release(event) && event.lost) { // by who turns to another program
            pending_.reset();
        } else if (is_release(event)) {
            finish();
        }
        return true;
    }
    const std::optional<Binding> binding = VellInputActions::from_event(event);
    if (binding && (event.pressed || event.kind == InputKind::PAD_AXIS)) {
        pending_ = binding;
        pending_pad_ = event.device;
    }
    return true;
}

bool BindingEditor::is_release(const InputEvent& event) const {
    if (event.device != pending_pad_) {
        return false;
    }
    // A stick has no release event: it counts as let go once the same axis is back under
    // AXIS_PRESS, on either side of zero.
    if (event.kind == InputKind::PAD_AXIS) {
        return pending_->kind == BindingKind::PAD_AXIS && pending_->code == event.code &&
               std::abs(event.value) < AXIS_PRESS;
    }
    return !event.pressed && VellInputActions::from_event(event) == pending_;
}

void BindingEditor::give_up() {
    capturing_ = false;
    pending_.reset();
}

void BindingEditor::finish() {
    const Binding binding = *std::exchange(pending_, std::nullopt);
    capturing_ = false;
    prompt_.clear();
    if (std::ranges::find(list(), binding) != list().end()) {
        prompt_ = labels_.describe(binding) + " is already on " + control_.title + ".";
        return;
    }
    std::vector<std::string> others;
    for (const Button button :
         VellInputActions::conflicts(options_.controls, binding, control_.button)) {
        others.emplace_back(VellButton::label(button));
    }
    // What is one of the eight buttons is nothing else.
    if (control_.button == Button::NONE && !others.empty()) {
        prompt_ = labels_.describe(binding) + " stays with " + join_texts(others, ", ") + " alone.";
        return;
    }
    if (!others.empty()) {
        prompt_ = "Also on " + join_texts(others, ", ") + ".";
    }
    // A shared input is reported here only when a handheld button is edited and the other control
    // is a mod's. Two mods' controls may share one without a word.
    std::vector<std::string> losers;
    for (const Control& other : all_) {
        const Bindings& bindings = bindings_of(options_, other);
        if (other.button == Button::NONE && control_.button != Button::NONE &&
            std::ranges::find(bindings, binding) != bindings.end()) {
            losers.push_back(other.title);
        }
    }
    if (!losers.empty()) {
        prompt_ += (prompt_.empty() ? "" : " ") + ("Taken from " + join_texts(losers, ", ") + ".");
    }
    list().push_back(binding);
}

} // namespace tavrel
