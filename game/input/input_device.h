#pragma once

#include <string_view>

#include "game/input/input_event.h"

namespace tavrel {

enum class DeviceKind { NONE, KEYBOARD, MOUSE, TOUCH, GAMEPAD };

/// Which kind of device the user has in hand, as events prove it.
namespace VellInputDevice {

/// What to expect before the first event.
DeviceKind kind_for_hardware(bool has_pad, bool has_touch);

/// The kind that produced an event; NONE for what the program sent itself.
DeviceKind kind_of(const InputEvent& event);

/// The kind that an event proves to be in use. Mouse motion and a stick near its rest prove
/// nothing, nor do keys and mice on a handheld device, where the system makes them up.
DeviceKind evidence_of(const InputEvent& event, bool handheld);

std::string_view label(DeviceKind kind);

/// Mouse and touch.
constexpr bool is_pointer(DeviceKind kind) {
    return kind == DeviceKind::MOUSE || kind == DeviceKind::TOUCH;
}

} // namespace VellInputDevice

} // namespace tavrel
