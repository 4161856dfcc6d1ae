/*
 * Answers questions about named actions from two sources: the event at hand and the remembered
 * state of keys, pads and synthetic presses. Presses are judged from the event alone, whereas
 * releases also consult that state, so follow() has to take in an event before releases() is asked
 * about it. Actions are looked up by name, and one without bindings can still be pressed
 * synthetically.
 */
#include "game/input/action_map.h"

#include <algorithm>

#include "game/input/keys.h"

namespace tavrel {

namespace {

Binding key(int code) {
    return {BindingKind::KEY, code, 0};
}
Binding pad(PadButton button) {
    return {BindingKind::PAD_BUTTON, static_cast<int>(button), 0};
}
Binding axis(PadAxis axis, int sign) {
    return {BindingKind::PAD_AXIS, static_cast<int>(axis), sign};
}

// The sign turns the wanted direction positive: -0.9 with sign -1 becomes 0.9, while with sign 1
// it stays negative and cannot pass a positive threshold.
bool reaches(double value, int sign) {
    return value * sign >= AXIS_PRESS;
}

/// Whether the event comes from the input that the binding names.
bool concerns(const InputEvent& event, const Binding& binding) {
    switch (binding.kind) {
        case BindingKind::KEY:
            return event.kind == InputKind::KEY && event.code == binding.code;
        case BindingKind::PAD_BUTTON:
            return event.kind == InputKind::PAD_BUTTON && event.code == binding.code;
        case BindingKind::PAD_AXIS:
            // The direction is left to the callers, because a release may arrive with a value at
            // rest or on the other side.
            return event.kind == InputKind::PAD_AXIS && event.code == binding.code;
    }
    return false;
}

} // namespace

ActionMap::ActionMap() {
    using namespace interface_actions;
    bind(UP, {key(keys::UP), pad(PadButton::UP), axis(PadAxis::LEFT_Y, -1)});
    bind(DOWN, {key(keys::DOWN), pad(PadButton::DOWN), axis(PadAxis::LEFT_Y, 1)});
    bind(LEFT, {key(keys::LEFT), pad(PadButton::LEFT), axis(PadAxis::LEFT_X, -1)});
    bind(RIGHT, {key(keys::RIGHT), pad(PadButton::RIGHT), axis(PadAxis::LEFT_X, 1)});
    bind(ACCEPT, {key(keys::ENTER), key(keys::KEYPAD_ENTER), key(keys::SPACE)});
    bind(CANCEL, {key(keys::ESCAPE)});
    // An empty list still registers the action. Without this entry has() would be false and
    // synthetic presses of it would be ignored.
    bind(MENU, {});
    bind(PAGE_UP, {key(keys::PAGE_UP)});
    bind(PAGE_DOWN, {key(keys::PAGE_DOWN)});
}

void ActionMap::bind(std::string_view action, Bindings bindings) {
    actions_.insert_or_assign(std::string(action), std::move(bindings));
}

void ActionMap::remove(std::string_view action) {
    if (const auto found = actions_.find(action); found != actions_.end()) {
        actions_.erase(found);
    }
    // A synthetic press left behind would keep held() true for a removed action, and follow()
    // would no longer accept its release, since has() fails by then.
    if (const auto found = synthetic_.find(action); found != synthetic_.end()) {
        synthetic_.erase(found);
    }
}

const Bindings& ActionMap::bindings(std::string_view action) const {
    // Static, because the function returns a reference that must outlive the call.
    static const Bindings NONE;
    const auto found = actions_.find(action);
    return found == actions_.end() ? NONE : found->second;
}

bool ActionMap::presses(const InputEvent& event, std::string_view action, bool repeats) const {
    if (event.kind == InputKind::ACTION) {
        return event.pressed && event.action == action && has(action);
    }
    return std::ranges::any_of(bindings(action), [&](const Binding& binding) {
        if (!concerns(event, binding)) {
            return false;
        }
        if (binding.kind == BindingKind::PAD_AXIS) {
            // Only the event that crosses the threshold counts, so pushing a stick further out
            // does not press again. A jump from one side to the other in one event presses the new
            // direction and releases the old one.
            return reaches(event.value, binding.sign) && !reaches(event.before, binding.sign);
        }
        return event.pressed && (repeats || !event.repeat);
    });
}

bool ActionMap::releases(const InputEvent& event, std::string_view action) const {
    if (event.kind == InputKind::ACTION) {
        // By now follow() has dropped the synthetic press, so held() reports only what else holds
        // the action, such as a key that is still down.
        return !event.pressed && event.action == action && has(action) && !held(action);
    }
    return std::ranges::any_of(bindings(action),
                               [&](const Binding& binding) {
                                   if (!concerns(event, binding)) {
                                       return false;
                                   }
                                   return binding.kind == BindingKind::PAD_AXIS
                                              ? reaches(event.before, binding.sign) &&
                                                    !reaches(event.value, binding.sign)
                                              : !event.pressed;
                               }) &&
           !held(action);
}

bool ActionMap::holds(const Binding& binding) const {
    // Compares only the second half of each pair, the code, and passes over the device, so a
    // button held on any pad counts.
    const auto of_code = [&](const auto& held) { return held.second == binding.code; };
    switch (binding.kind) {
        case BindingKind::KEY:
            return keys_.contains(binding.code);
        case BindingKind::PAD_BUTTON:
            return std::ranges::any_of(pad_buttons_, of_code);
        case BindingKind::PAD_AXIS:
            return std::ranges::any_of(pad_axes_, [&](const auto& entry) {
                return of_code(entry.first) && reaches(entry.second, binding.sign);
            });
    }
    return false;
}

bool ActionMap::held(std::string_view action) const {
    return synthetic_.contains(action) ||
           std::ranges::any_of(bindings(action), [&](const Binding& b) { return holds(b); });
}

double ActionMap::strength(std::string_view action) const {
    // Starts at 1 for a synthetic press. The bindings below can raise the result but never lower
    // it.
    double strength = synthetic_.contains(action) ? 1 : 0;
    for (const Binding& binding : bindings(action)) {
        if (binding.kind != BindingKind::PAD_AXIS) {
            strength = holds(binding) ? 1 : strength;
            continue;
        }
        for (const auto& [axis, value] : pad_axes_) {
            // Looks at every pad and keeps the strongest push: if 0.7 and 0.9 both pass the
            // threshold, the result is 0.9. The absolute value makes left and up positive, and
            // anything beyond 1 is cut to 1.
            if (axis.second == binding.code && reaches(value, binding.sign)) {
                strength = std::max(strength, std::min(std::abs(value), 1.0));
            }
        }
    }
    return strength;
}

void ActionMap::follow(const InputEvent& event) {
    // The containers are sets, so a repeated press changes nothing, and letting go of something
    // that was never noted is harmless.
    const auto keep = [&](auto& held, const auto& what) {
        if (event.pressed) {
            held.insert(what);
        } else {
            held.erase(what);
        }
    };
    switch (event.kind) {
        case InputKind::KEY:
            keep(keys_, event.code);
            break;
        case InputKind::PAD_BUTTON:
            // The device is part of the entry, so releasing a button on one pad leaves the same
            // button held on another.
            keep(pad_buttons_, std::pair(event.device, event.code));
            break;
        case InputKind::PAD_AXIS:
            // Either direction is stored with its signed value, and holds() picks the side later.
            // An axis short of the threshold both ways is erased, which ends the hold.
            if (reaches(event.value, 1) || reaches(event.value, -1)) {
                pad_axes_[{event.device, event.code}] = event.value;
            } else {
                pad_axes_.erase({event.device, event.code});
            }
            break;
        case InputKind::ACTION:
            // A repeated press belongs to whatever holds the action already.
            if (!event.repeat && has(event.action)) {
                // Names without an entry in the map never get here, otherwise held() would report
                // them. Presses are not counted: after two synthetic presses of one action, a
                // single release ends both.
                keep(synthetic_, event.action);
            }
            break;
        default:
            break;
    }
}

} // namespace tavrel
