#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "game/core/deferred_calls.h"
#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"

namespace tavrel {

/// What lies over a screen: menus, pages, battles, each a screen of its own.
///
/// The screen that opens them owns the stack, steps it at the end of its own frame, offers it every
/// button first and shows it after its own layers. An overlay may be closed, and others opened,
/// from anywhere, also from inside its own signals and steps:
///
///     auto& menu = overlays.open(std::make_unique<StartMenu>(services));
///     overlays.listen(menu, menu.closed, [this, &menu] { overlays.close(menu); });
class OverlayStack {
public:
    explicit OverlayStack(DeferredCalls& deferred) : deferred_(deferred) {}
    ~OverlayStack();

    /// Lays an overlay over all others. Each frame steps the overlays in the order in which they
    /// were opened; where a screen steps its overlays in an order of its own, it gives each kind
    /// its `place` in that order.
    template <typename T>
    T& open(std::unique_ptr<T> overlay, int place = 0) {
        T& opened = *overlay;
        add(std::move(overlay), place);
        return opened;
    }

    /// Listens to one of its signals for as long as it is open.
    template <typename... Args>
    void listen(const HandheldScreen& overlay, Signal<Args...>& signal,
                std::type_identity_t<std::function<void(Args...)>> listener) {
        keep(overlay, signal.connect(std::move(listener)));
    }

    /// Takes it away at once: it is heard, stepped and shown no more. It is destroyed when the
    /// outermost frame has ended. Nothing happens if it is not open.
    void close(const HandheldScreen& overlay);

    /// Steps each overlay exactly once. One that is opened meanwhile has its first frame now,
    /// unless its turn has passed.
    void advance_frame();

    /// From the top down, until one uses the press.
    bool handle_button(Button button);

    /// Goes to the overlay that used the press; false if none did.
    bool release_button(Button button);

    void show(ScreenHost& host) const;

    bool empty() const { return entries_.empty(); }
    bool is_open(const HandheldScreen* overlay) const { return find(overlay) != nullptr; }
    HandheldScreen* top() const { return empty() ? nullptr : entries_.back().screen.get(); }

private:
    struct Entry {
        std::unique_ptr<HandheldScreen> screen;
        std::pair<int, std::uint64_t> turn; ///< its place, then when it was opened
        std::vector<Connection> connections;
    };

    void add(std::unique_ptr<HandheldScreen> overlay, int place);
    void keep(const HandheldScreen& overlay, Connection connection);
    const Entry* find(const HandheldScreen* overlay) const;

    /// The open overlays from the top down, for loops in which some may go.
    std::vector<HandheldScreen*> from_the_top() const;

    DeferredCalls& deferred_;
    std::vector<Entry> entries_; ///< from the bottom up
    std::uint64_t opened_ = 0;

    /// Who used the press of each button.
    std::array<HandheldScreen*, static_cast<std::size_t>(Button::SELECT) + 1> pressed_{};
};

} // namespace tavrel
