#pragma once

#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/input/input_chain.h"
#include "game/input/touch_layout.h"

namespace tavrel {

class Gen2TouchPad;

/// What all on-screen pads share: whether they are shown, whose turn it is, the live layout, and
/// the way of their presses into the game.
///
/// The pad that registered last is the active one, so that one opened over another takes its place
/// until it is gone.
class TouchControls {
public:
    TouchControls(InputChain& chain, VellTouchLayout& layout) : chain_(chain), layout_(layout) {}

    VellTouchLayout& touch_layout() const { return layout_; }

    bool touch_controls_shown() const { return shown_; }
    void show(bool shown);

    /// Whether pads are shown, told whenever that, the active pad or the mods' buttons change.
    Signal<bool> touch_controls_changed;

    void claim_touch_pad(const Gen2TouchPad& pad);
    void release_touch_pad(const Gen2TouchPad& pad);
    const Gen2TouchPad* active_touch_pad() const { return pads_.empty() ? nullptr : pads_.back(); }

    /// Presses or lets go an action as if a device had done it.
    void send_action(std::string_view action, bool pressed);

private:
    InputChain& chain_;
    VellTouchLayout& layout_;
    bool shown_ = false;
    std::vector<const Gen2TouchPad*> pads_; ///< oldest first
};

} // namespace tavrel
