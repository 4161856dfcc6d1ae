#pragma once

#include <string>
#include <vector>

#include "game/core/mod_hooks.h"
#include "game/input/input_labels.h"
#include "game/options/options.h"

namespace tavrel {

/// Something that keys and pads can be bound to: a handheld button, or a mod's control by the name
/// of its action.
struct Control {
    Button button = Button::NONE;
    std::string mod_action;
    std::string title;
    Bindings defaults; ///< of a mod's control, until the user has a list for it
};

/// The eight buttons, then what mods have registered.
std::vector<Control> list_controls(const ModHooks& mods);

/// What presses a control now.
const Bindings& bindings_of(const Gen2Options& options, const Control& control);

/// "Up, W   Pad: D-pad up, Left stick up": keys first.
std::string describe_bindings(const InputLabels& labels, const Bindings& bindings);

/// Puts all bindings and the on-screen buttons back to where they were at first. Whether these are
/// shown stays as it is.
void reset_controls(Gen2Options& options);

} // namespace tavrel
