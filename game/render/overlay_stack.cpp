/*
 * Keeps overlays in a list from bottom to top and passes frames, buttons and drawing on to them. A
 * screen may open or close overlays while it is being called, so the loops in advance_frame() and
 * handle_button() use no iterator or entry after such a call. close() takes the entry out at once
 * but hands the screen itself to deferred_, and it clears pressed_, so release_button() finds no
 * closed screen there.
 */
#include "game/render/overlay_stack.h"

#include <algorithm>
#include <limits>

namespace tavrel {

OverlayStack::~OverlayStack() {
    // The screen that they lie over goes too, so they must not outlive this.
    while (!entries_.empty()) {
        // Popped before it is destroyed, so the list is already without it when the destructors
        // run. The connections are declared after the screen and therefore go before it.
        const Entry top = std::move(entries_.back());
        entries_.pop_back();
    }
}

void OverlayStack::add(std::unique_ptr<HandheldScreen> overlay, int place) {
    entries_.push_back({std::move(overlay), {place, opened_++}, {}});
}

void OverlayStack::keep(const HandheldScreen& overlay, Connection connection) {
    if (const Entry* entry = find(&overlay)) {
        entries_[static_cast<std::size_t>(entry - entries_.data())].connections.push_back(
            std::move(connection));
    }
}

void OverlayStack::close(const HandheldScreen& overlay) {
    const Entry* found = find(&overlay);
    if (!found) {
        return;
    }
    const auto entry = entries_.begin() + (found - entries_.data());
    std::replace(pressed_.begin(), pressed_.end(), entry->screen.get(),
                 static_cast<HandheldScreen*>(nullptr));
    // Moved out first, as erase() would destroy the screen, perhaps in the middle of one of its
    // own calls.
    std::unique_ptr<HandheldScreen> screen = std::move(entry->screen);
    entries_.erase(entry);
    deferred_.destroy_later(std::move(screen));
}

void OverlayStack::advance_frame() {
    // Each pass looks for the lowest turn above the last one stepped, since a step may change
    // entries_. With turns (0, 0), (0, 1) and (-1, 2) the third goes first; one that it opens with
    // place -2 waits for the next frame.
    std::pair<int, std::uint64_t> turn{std::numeric_limits<int>::min(), 0};
    for (bool first = true;; first = false) {
        const Entry* next = nullptr;
        for (const Entry& entry : entries_) {
            const bool to_come = first ? entry.turn >= turn : entry.turn > turn;
            if (to_come && (!next || entry.turn < next->turn)) {
                next = &entry;
            }
        }
        if (!next) {
            return;
        }
        turn = next->turn;
        next->screen->advance_frame();
    }
}

bool OverlayStack::handle_button(Button button) {
    for (HandheldScreen* screen : from_the_top()) {
        if (is_open(screen) && screen->handle_button(button)) {
            // The press may have closed it.
            pressed_[static_cast<std::size_t>(button)] = is_open(screen) ? screen : nullptr;
            return true;
        }
    }
    return false;
}

bool OverlayStack::release_button(Button button) {
    HandheldScreen* screen = std::exchange(pressed_[static_cast<std::size_t>(button)], nullptr);
    if (screen) {
        screen->release_button(button);
    }
    return screen;
}

void OverlayStack::show(ScreenHost& host) const {
    for (const Entry& entry : entries_) {
        entry.screen->show(host);
    }
}

const OverlayStack::Entry* OverlayStack::find(const HandheldScreen* overlay) const {
    const auto entry = std::find_if(entries_.begin(), entries_.end(), [overlay](const Entry& open) {
        return open.screen.get() == overlay;
    });
    return entry == entries_.end() ? nullptr : &*entry;
}

std::vector<HandheldScreen*> OverlayStack::from_the_top() const {
    std::vector<HandheldScreen*> screens;
    for (auto entry = entries_.rbegin(); entry != entries_.rend(); ++entry) {
        screens.push_back(entry->screen.get());
    }
    return screens;
}

} // namespace tavrel
