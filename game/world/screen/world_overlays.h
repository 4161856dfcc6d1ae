#pragma once

#include <array>
#include <memory>

#include "game/render/overlay_stack.h"
#include "game/world/screen/overlay_slots.h"

namespace tavrel {

/// The screens over the overworld, by their slots.
///
///     auto& prompt = stage.overlays.open(OverlaySlot::NICKNAME, std::make_unique<Prompt>(...));
///     stage.overlays.listen(OverlaySlot::NICKNAME, prompt.closed, [&stage] {
///         stage.overlays.close(OverlaySlot::NICKNAME);
///         ...
///     });
///
/// Close a screen first, then go on with what it was opened for: that may fill the slot again.
class WorldOverlays {
public:
    explicit WorldOverlays(DeferredCalls& deferred) : stack_(deferred) {}

    /// Over all others. Ask before whether the slot is empty: what lay in it is closed.
    template <typename T>
    T& open(OverlaySlot slot, std::unique_ptr<T> screen) {
        close(slot);
        T& opened = stack_.open(std::move(screen), row_of(slot).turn);
        at(slot) = &opened;
        return opened;
    }

    /// Listens to a signal of the slot's screen for as long as it is open.
    template <typename... Args>
    void listen(OverlaySlot slot, Signal<Args...>& signal,
                std::type_identity_t<std::function<void(Args...)>> listener) {
        if (const HandheldScreen* screen = host(slot)) {
            stack_.listen(*screen, signal, std::move(listener));
        }
    }

    /// At once. The screen is destroyed when the frame has ended.
    void close(OverlaySlot slot);

    HandheldScreen* host(OverlaySlot slot) const { return hosts_[static_cast<std::size_t>(slot)]; }
    bool is_open(OverlaySlot slot) const { return host(slot); }

    /// The first open one that has the trait, or null.
    HandheldScreen* first_that(OverlayTrait::Kind trait) const;
    bool map_covered() const;

    void advance_frame() { stack_.advance_frame(); }
    void show(ScreenHost& host) const { stack_.show(host); }

private:
    static const OverlaySlotRow& row_of(OverlaySlot slot) {
        return OVERLAY_SLOTS[static_cast<std::size_t>(slot)];
    }
    HandheldScreen*& at(OverlaySlot slot) { return hosts_[static_cast<std::size_t>(slot)]; }

    OverlayStack stack_;
    std::array<HandheldScreen*, OVERLAY_SLOTS.size()> hosts_{};
};

} // namespace tavrel
