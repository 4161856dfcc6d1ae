#pragma once

namespace tavrel {

struct InputEvent;

/// The controls that mods bring. This class itself stands in where there are none.
class InputMods {
public:
    virtual ~InputMods() = default;

    /// Whether the event was one of them.
    virtual bool handle_input(const InputEvent&) { return false; }

    /// The same where no control may be pressed: whoever was told of a press hears of its end. The
    /// event is still everybody's.
    virtual void let_go(const InputEvent&) {}
};

} // namespace tavrel
