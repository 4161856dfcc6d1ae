#pragma once

#include <QAbstractNativeEventFilter>
#include <functional>
#include <future>
#include <map>
#include <string>

#include "game/core/signal.h"

namespace tavrel {

/// What the user's keyboard layout prints on each key of game/input/keys.h.
///
/// An X server knows it. Under Wayland, too, there is nearly always one, but it may have to start
/// first: so it is asked on another thread, and only once somebody wants a label.
class KeyLabels : public QAbstractNativeEventFilter {
public:
    struct Layout {
        std::map<int, std::string> labels; ///< without the keys that print nothing
        int keyboard_events = 0;           ///< the number of those that tell of another layout

        bool operator==(const Layout&) const = default;
    };

    /// `read` may take its time.
    explicit KeyLabels(std::function<Layout()> read = read_layout);

    /// "" if the key prints nothing, or nobody knows yet.
    std::string label_of(int key) const;

    /// Once in each tick.
    void tick();

    /// The user may have chosen another layout.
    void forget();

    /// Whoever shows labels asks for them anew.
    Signal<> changed;

    /// Asks the X server; nothing where there is none.
    static Layout read_layout();

protected:
    bool nativeEventFilter(const QByteArray& kind, void* event, qintptr* answer) override;

private:
    const std::function<Layout()> read_;
    Layout layout_;
    std::future<Layout> next_;
    bool outdated_ = true;
    mutable bool wanted_ = false; // while outdated
};

} // namespace tavrel
