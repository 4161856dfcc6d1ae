/*
 * Translates between key numbers and names. Two tables without holes cover 4 to 115 and 224 to
 * 231; name() finds an entry by subtracting the table's first number, and named() searches by
 * calling name() on each number in turn. As no two names are alike, named() leads back to the
 * number that name() was given.
 */
#include "game/input/keys.h"

#include <array>

#include "game/core/text.h"

namespace tavrel::keys {

namespace {

// Position in NAMES plus this is the key's number: F1 is 58 and stands at 54. An entry added or
// dropped in the middle would shift all that follow.
constexpr int FIRST = 4;
constexpr int FIRST_MODIFIER = LEFT_CONTROL;

// clang-format off
constexpr std::string_view NAMES[] = {
    "A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M",
    "N", "O", "P", "Q", "R", "S", "T", "U", "V", "W", "X", "Y", "Z",
    "1", "2", "3", "4", "5", "6", "7", "8", "9", "0",
    "Enter", "Escape", "Backspace", "Tab", "Space", "-", "=", "[", "]", "\\", "#", ";", "'", "`",
    ",", ".", "/", "Caps Lock",
    "F1", "F2", "F3", "F4", "F5", "F6", "F7", "F8", "F9", "F10", "F11", "F12",
    "Print Screen", "Scroll Lock", "Pause", "Insert", "Home", "Page Up", "Delete", "End",
    "Page Down", "Right", "Left", "Down", "Up", "Num Lock",
    "Keypad /", "Keypad *", "Keypad -", "Keypad +", "Keypad Enter",
    "Keypad 1", "Keypad 2", "Keypad 3", "Keypad 4", "Keypad 5", "Keypad 6", "Keypad 7", "Keypad 8",
    "Keypad 9", "Keypad 0", "Keypad .", "<", "Menu", "Power", "Keypad =",
    "F13", "F14", "F15", "F16", "F17", "F18", "F19", "F20", "F21", "F22", "F23", "F24",
};

// In the order of the constants from LEFT_CONTROL on: RIGHT_CONTROL, 228 - 224 = 4, is "Right
// Ctrl".
constexpr std::string_view MODIFIERS[] = {
    "Left Ctrl", "Left Shift", "Left Alt", "Left Meta",
    "Right Ctrl", "Right Shift", "Right Alt", "Right Meta",
};
// clang-format on

static_assert(NAMES[KEYPAD_ENTER - FIRST] == "Keypad Enter" && NAMES[UP - FIRST] == "Up");

} // namespace

std::string_view name(int key) {
    if (key >= FIRST && key < FIRST + static_cast<int>(std::size(NAMES))) {
        return NAMES[key - FIRST];
    }
    if (key >= FIRST_MODIFIER && key < FIRST_MODIFIER + static_cast<int>(std::size(MODIFIERS))) {
        return MODIFIERS[key - FIRST_MODIFIER];
    }
    return "";
}

int named(std::string_view wanted) {
    for (int key = FIRST; key <= RIGHT_META; ++key) {
        // Numbers 116 to 223 have no name. Without the first test an empty `wanted` would match
        // 116 instead of giving NONE.
        if (!name(key).empty() && lower_case(name(key)) == lower_case(wanted)) {
            return key;
        }
    }
    return NONE;
}

} // namespace tavrel::keys
