#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/input/input_event.h"

namespace tavrel {

/// Who may use an event, in this order.
enum class InputStage {
    RUNTIME, ///< the input runtime: sees everything first, holds back what nobody may see
    FOCUS,   ///< the control that has the focus, and the launcher's navigation
    SCREEN,  ///< the running screen: what no one else has used
};

/// The way of every input event, from a device or injected, through three stages. The first handler
/// that uses a press ends its way. A release that is used goes on all the same, so that whoever saw
/// the press learns of its end, wherever the focus is by then. A stick thrown from one side to the
/// other in a single event comes as two: it is let go, then pressed.
class InputChain {
public:
    /// Whether it used the event.
    using Handler = std::function<bool(const InputEvent&)>;

    /// Every event before its first stage, used or not: who keeps track of what is held listens.
    Signal<const InputEvent&> arrived;

    /// Adds a handler for as long as the connection lives. Within a stage the newest goes first.
    [[nodiscard]] Connection attach(InputStage stage, Handler handler);

    /// Leads an event through the stages before it returns; whether anyone used it. Handlers may
    /// dispatch, attach and detach meanwhile.
    bool dispatch(const InputEvent& event);

private:
    bool lead(const InputEvent& event);

    struct Slot {
        std::shared_ptr<bool> alive;
        Handler handler;
    };
    std::vector<std::shared_ptr<Slot>> stages_[3];
};

/// Whether the event ends a press: a key, button, finger, stick or action let go.
bool is_release(const InputEvent& event);

} // namespace tavrel
