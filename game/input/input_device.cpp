/*
 * Sorts events by the kind of device they come from. kind_of() names the source, and evidence_of()
 * narrows that to input that shows the device is really in use.
 */
#include "game/input/input_device.h"

#include <cmath>

namespace tavrel::VellInputDevice {

DeviceKind kind_for_hardware(bool has_pad, bool has_touch) {
    // With both a pad and a touchscreen, the pad wins.
    if (has_pad) {
        return DeviceKind::GAMEPAD;
    }
    return has_touch ? DeviceKind::TOUCH : DeviceKind::KEYBOARD;
}

DeviceKind kind_of(const InputEvent& event) {
    switch (event.kind) {
        case InputKind::KEY:
            return DeviceKind::KEYBOARD;
        case InputKind::PAD_BUTTON:
        case InputKind::PAD_AXIS:
            return DeviceKind::GAMEPAD;
        case InputKind::TOUCH:
        case InputKind::TOUCH_MOVE:
            return DeviceKind::TOUCH;
        case InputKind::MOUSE_BUTTON:
        case InputKind::MOUSE_MOVE:
        case InputKind::MOUSE_WHEEL:
            // A mouse event made from a touch counts as touch, so a tap does not look like a
            // mouse.
            return event.from_touch ? DeviceKind::TOUCH : DeviceKind::MOUSE;
        default:
            return DeviceKind::NONE;
    }
}

DeviceKind evidence_of(const InputEvent& event, bool handheld) {
    const DeviceKind kind = kind_of(event);
    if (handheld && (kind == DeviceKind::KEYBOARD || kind == DeviceKind::MOUSE)) {
        return DeviceKind::NONE;
    }
    // A mouse that merely moves and a stick near its rest are no evidence of use; a click, the
    // wheel or a thrown stick is.
    if (event.kind == InputKind::MOUSE_MOVE ||
        (event.kind == InputKind::PAD_AXIS && std::abs(event.value) < AXIS_PRESS)) {
        return DeviceKind::NONE;
    }
    return kind;
}

std::string_view label(DeviceKind kind) {
    switch (kind) {
        case DeviceKind::KEYBOARD:
            return "Keyboard";
        case DeviceKind::MOUSE:
            return "Mouse";
        case DeviceKind::TOUCH:
            return "Touchscreen";
        case DeviceKind::GAMEPAD:
            return "Controller";
        default:
            return "";
    }
}

} // namespace tavrel::VellInputDevice
