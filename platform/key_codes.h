#pragma once

namespace tavrel {

/// The number of game/input/keys.h for a key as Linux numbers it (evdev); 0 for an unknown one.
int key_of_linux_code(int code);

/// The other way round; 0 for an unknown one.
int linux_code_of_key(int key);

/// The key that a US keyboard has for a Qt::Key, for events that name no physical key.
int key_of_qt_key(int qt_key);

} // namespace tavrel
