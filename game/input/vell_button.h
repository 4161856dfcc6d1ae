#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"
#include "game/input/button.h"

namespace tavrel {

class ActionMap;
struct InputEvent;

/// What belongs to each of the eight buttons, and how events read as buttons.
///
/// An event may concern several buttons, as bindings may be shared; the lowest code wins.
namespace VellButton {

inline constexpr std::array DIRECTIONS = {Button::UP, Button::DOWN, Button::LEFT, Button::RIGHT};

/// The input action that presses the button; empty for none.
std::string_view action(Button button);
Button from_action(std::string_view name);

/// The interface's action for a direction; empty for other buttons.
std::string_view interface_action(Button button);

std::string_view label(Button button);

constexpr bool is_direction(Button button) {
    return button >= Button::UP && button <= Button::RIGHT;
}

/// The buttons that turn the page of a text.
constexpr bool reads_on(Button button) {
    return button == Button::A || button == Button::B;
}

/// One step on a grid, x to the right and y downward; (0, 0) for what is no direction.
Point vector(Button button);
Button from_vector(Point vector);

/// The button that an event presses. The keyboard's own repeats never count.
Button pressed_in(const ActionMap& actions, const InputEvent& event);

/// The direction that an event presses by its button or by the interface's own action, repeats of
/// the keyboard included: for menus and the launcher.
Button direction_in(const ActionMap& actions, const InputEvent& event);

/// The button that an event lets go, when nothing else holds it.
Button released_in(const ActionMap& actions, const InputEvent& event);

/// Whether any device or a synthetic press holds the button now.
bool held(const ActionMap& actions, Button button);

} // namespace VellButton

} // namespace tavrel
