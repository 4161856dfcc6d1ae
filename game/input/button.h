#pragma once

namespace tavrel {

/// The handheld's eight buttons, with the codes that stored data and mods know.
enum class Button { NONE, UP, DOWN, LEFT, RIGHT, A, B, START, SELECT };

inline constexpr Button ALL_BUTTONS[] = {Button::UP, Button::DOWN, Button::LEFT,  Button::RIGHT,
                                         Button::A,  Button::B,    Button::START, Button::SELECT};

} // namespace tavrel
