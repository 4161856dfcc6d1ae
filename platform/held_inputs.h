#pragma once

#include <vector>

#include "game/input/input_chain.h"

namespace tavrel {

/// Remembers what devices hold down, so that the missing releases can be sent when the window loses
/// the focus or a pad goes.
class HeldInputs {
public:
    explicit HeldInputs(InputChain& chain);

    /// Releases all that keyboard, mouse, fingers and pads hold.
    void release_all();

    /// Releases what one pad holds.
    void release_pad(int device);

    /// Releases all fingers: the system has taken the touch over.
    void release_fingers();

private:
    void note(const InputEvent& event);
    void release(std::vector<InputEvent> events);
    void release_those(const std::function<bool(const InputEvent&)>& meant);

    InputChain& chain_;
    std::vector<InputEvent> held_; // the press of each, in order
    Connection connection_;
};

} // namespace tavrel
