/*
 * Carries each event through the stages in turn, newest handler first. dispatch() first splits a
 * stick throw that crosses both thresholds, then lead() tells the listeners and asks the handlers.
 * A flag shared by slot and connection says whether a handler is still attached.
 */
#include "game/input/input_chain.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

Connection InputChain::attach(InputStage stage, Handler handler) {
    auto& slots = stages_[static_cast<int>(stage)];
    // Detached handlers are only marked dead; their slots are cleared out at the next attach to
    // the stage.
    std::erase_if(slots, [](const auto& slot) { return !*slot->alive; });
    auto alive = std::make_shared<bool>(true);
    slots.push_back(std::make_shared<Slot>(Slot{alive, std::move(handler)}));
    return Connection(std::move(alive));
}

bool InputChain::dispatch(const InputEvent& event) {
    const bool thrown_over = event.kind == InputKind::PAD_AXIS &&
                             std::min(event.before, event.value) <= -AXIS_PRESS &&
                             std::max(event.before, event.value) >= AXIS_PRESS;
    if (!thrown_over) {
        return lead(event);
    }
    // From -1 to 1 becomes -1 to 0 and then 0 to 1.
    InputEvent release = event, press = event;
    release.value = press.before = 0;
    const bool used = lead(release);
    // lead() stands first, so the press goes out even if the release was used.
    return lead(press) || used;
}

bool InputChain::lead(const InputEvent& event) {
    arrived(event);
    bool used = false;
    for (const auto& stage : stages_) {
        // A copy: handlers may attach and detach while they run.
        const auto slots = stage;
        for (auto slot = slots.rbegin(); slot != slots.rend(); ++slot) {
            // Checked right before the call, since an earlier handler may have detached this one.
            if (*(*slot)->alive && (*slot)->handler(event)) {
                used = true;
                if (!is_release(event)) {
                    return true;
                }
            }
        }
    }
    return used;
}

bool is_release(const InputEvent& event) {
    switch (event.kind) {
        case InputKind::KEY:
        case InputKind::PAD_BUTTON:
        case InputKind::TOUCH:
        case InputKind::MOUSE_BUTTON:
        case InputKind::ACTION:
        case InputKind::BACK:
            return !event.pressed;
        case InputKind::PAD_AXIS:
            return std::abs(event.value) < AXIS_PRESS && std::abs(event.before) >= AXIS_PRESS;
        default:
            return false;
    }
}

} // namespace tavrel
