/*
 * Keeps the registered pads in order and the shown flag, and signals only when a call really
 * changed one of them. A pad that claims twice keeps its first place, and an empty action is
 * dropped before dispatch.
 */
#include "game/input/touch_controls.h"

#include <algorithm>

namespace tavrel {

void TouchControls::show(bool shown) {
    if (shown_ != shown) {
        shown_ = shown;
        touch_controls_changed(shown_);
    }
}

void TouchControls::claim_touch_pad(const Gen2TouchPad& pad) {
    if (std::ranges::find(pads_, &pad) == pads_.end()) {
        pads_.push_back(&pad);
        touch_controls_changed(shown_);
    }
}

void TouchControls::release_touch_pad(const Gen2TouchPad& pad) {
    if (std::erase(pads_, &pad) > 0) {
        touch_controls_changed(shown_);
    }
}

void TouchControls::send_action(std::string_view action, bool pressed) {
    if (!action.empty()) {
        chain_.dispatch(InputEvent::of_action(std::string(action), pressed));
    }
}

} // namespace tavrel
