/*
 * Keeps a list of the inputs that are held down and, on demand, sends the releases that did not
 * come. note() follows the events that the chain reports and updates held_; the release methods
 * choose from that list and give copies to release(), which turns them into releases and
 * dispatches them into the same chain.
 */
#include "platform/held_inputs.h"

#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

bool same_input(const InputEvent& a, const InputEvent& b) {
    return a.kind == b.kind && a.code == b.code && a.device == b.device;
}

bool of_pad(const InputEvent& event) {
    return event.kind == InputKind::PAD_BUTTON || event.kind == InputKind::PAD_AXIS;
}

} // namespace

HeldInputs::HeldInputs(InputChain& chain)
    : chain_(chain),
      connection_(chain.arrived.connect([this](const InputEvent& event) { note(event); })) {}

void HeldInputs::note(const InputEvent& event) {
    bool down = event.pressed;
    switch (event.kind) {
        case InputKind::PAD_AXIS:
            down = event.value != 0;
            break;
        case InputKind::KEY:
        case InputKind::PAD_BUTTON:
        case InputKind::MOUSE_BUTTON:
        case InputKind::TOUCH:
            break;
        default:
            return; // whoever sent a synthetic press releases it
    }
    // The old entry goes first, so a repeated key or a new axis value replaces it instead of
    // standing there twice.
    std::erase_if(held_, [&](const InputEvent& held) { return same_input(held, event); });
    if (down) {
        held_.push_back(event);
    }
}

void HeldInputs::release_all() {
    release(std::exchange(held_, {}));
}

void HeldInputs::release_pad(int device) {
    release_those(
        [device](const InputEvent& event) { return of_pad(event) && event.device == device; });
}

void HeldInputs::release_fingers() {
    release_those([](const InputEvent& event) { return event.kind == InputKind::TOUCH; });
}

void HeldInputs::release_those(const std::function<bool(const InputEvent&)>& meant) {
    std::vector<InputEvent> events;
    // Copied, not removed: an entry chosen here leaves held_ only when note() hears of its
    // release.
    std::ranges::copy_if(held_, std::back_inserter(events), meant);
    release(std::move(events));
}

void HeldInputs::release(std::vector<InputEvent> events) {
    for (InputEvent& event : events) {
        event.pressed = event.repeat = false;
        event.lost = true;
        // An axis held at 0.7 goes out with before 0.7 and value 0, which note() counts as up.
        event.before = std::exchange(event.value, 0);
        chain_.dispatch(event);
    }
}

} // namespace tavrel
