#pragma once

#include <string>
#include <vector>

#include "game/core/signal.h"

namespace tavrel {

/// What the platform knows of the input devices at hand.
class InputHardware {
public:
    virtual ~InputHardware() = default;

    /// What the current keyboard layout prints on a key of game/input/keys.h; "" if it is not
    /// known: keys::name() stands in then.
    virtual std::string key_label(int key) const = 0;

    /// The connected pads' names in the order in which they came.
    virtual std::vector<std::string> pad_names() const = 0;

    /// Whether one of them is known to carry the handheld maker's letters.
    virtual bool pads_have_makers_letters() const { return false; }

    virtual bool has_touchscreen() const = 0;

    /// Whether this is a phone or tablet.
    virtual bool is_handheld() const = 0;

    /// A pad came or went.
    Signal<> pads_changed;

    /// The keyboard may have other labels now.
    Signal<> keys_changed;
};

} // namespace tavrel
