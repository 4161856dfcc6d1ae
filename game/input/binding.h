#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/input/button.h"

namespace tavrel {

enum class BindingKind { KEY, PAD_BUTTON, PAD_AXIS };

/// One input that presses a button: a physical key, a pad's button or a pad's axis pushed one way.
/// Pad bindings answer to every connected pad.
struct Binding {
    BindingKind kind = BindingKind::KEY;
    int code = 0; ///< of game/input/keys.h, a PadButton or a PadAxis
    int sign = 0; ///< axes only: -1 or 1

    bool operator==(const Binding&) const = default;
};

using Bindings = std::vector<Binding>;

/// What presses each of the eight buttons.
using ControlScheme = std::map<Button, Bindings>;

/// What presses the controls of mods, by action name. A listed control without bindings is one that
/// the user has unbound.
using ModControls = std::map<std::string, Bindings>;

} // namespace tavrel
