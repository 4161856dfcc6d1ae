#pragma once

#include <string_view>

/// Physical keys by their place, named as on a US keyboard: the usage numbers of USB keyboards. No
/// layout and no system changes them, so settings store them as they stand.
namespace tavrel::keys {

inline constexpr int NONE = 0;
inline constexpr int A = 4, B = 5, C = 6, D = 7, E = 8, F = 9, G = 10, H = 11, I = 12, J = 13;
inline constexpr int K = 14, L = 15, M = 16, N = 17, O = 18, P = 19, Q = 20, R = 21, S = 22;
inline constexpr int T = 23, U = 24, V = 25, W = 26, X = 27, Y = 28, Z = 29;
inline constexpr int DIGIT_1 = 30, DIGIT_2 = 31, DIGIT_3 = 32, DIGIT_4 = 33, DIGIT_5 = 34;
inline constexpr int DIGIT_6 = 35, DIGIT_7 = 36, DIGIT_8 = 37, DIGIT_9 = 38, DIGIT_0 = 39;
inline constexpr int ENTER = 40, ESCAPE = 41, BACKSPACE = 42, TAB = 43, SPACE = 44;
inline constexpr int F1 = 58, F2 = 59, F3 = 60, F4 = 61, F5 = 62, F6 = 63;
inline constexpr int F7 = 64, F8 = 65, F9 = 66, F10 = 67, F11 = 68, F12 = 69;
inline constexpr int INSERT = 73, HOME = 74, PAGE_UP = 75, DELETE = 76, END = 77, PAGE_DOWN = 78;
inline constexpr int RIGHT = 79, LEFT = 80, DOWN = 81, UP = 82;
inline constexpr int KEYPAD_ENTER = 88;
inline constexpr int LEFT_CONTROL = 224, LEFT_SHIFT = 225, LEFT_ALT = 226, LEFT_META = 227;
inline constexpr int RIGHT_CONTROL = 228, RIGHT_SHIFT = 229, RIGHT_ALT = 230, RIGHT_META = 231;

/// The key's own name ("Page Up", "W"), whatever a layout prints on it; "" for an unknown number.
std::string_view name(int key);

/// The key of that name, in letters of any size; NONE for an unknown one.
int named(std::string_view name);

} // namespace tavrel::keys
