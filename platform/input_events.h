#pragma once

#include <vector>

#include "game/input/input_event.h"

class QEvent;

namespace tavrel {

/// What a window's event means to the program; nothing if it is none of a device. One touch event
/// of the system can tell of several fingers.
std::vector<InputEvent> inputs_of(const QEvent& event);

/// Whether it is a key's release that the keyboard only sends to press it again.
bool is_repeated_release(const QEvent& event);

} // namespace tavrel
