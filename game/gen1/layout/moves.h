#pragma once

#include <array>

#include "game/gen1/layout/rows.h"

/// Moves and types of the first generation, and how its moves become moves of the shared engine,
/// whose effects carry the second generation's numbers.
namespace tavrel::Gen1Layout {

/// Move record, from move 1: where each byte lies. The animation is the move's own number.
inline constexpr int MOVE_COUNT = 165;
inline constexpr int MOVE_DATA_SIZE = 6;
inline constexpr int MOVE_ANIMATION = 0;
inline constexpr int MOVE_EFFECT = 1;
inline constexpr int MOVE_POWER = 2;
inline constexpr int MOVE_TYPE = 3;
inline constexpr int MOVE_ACCURACY = 4;
inline constexpr int MOVE_PP = 5;

inline constexpr int TYPE_COUNT = 27;
inline constexpr int TYPE_UNUSED_FIRST = 9;
inline constexpr int TYPE_UNUSED_LAST = 19;
inline constexpr int TYPE_SPECIAL_FIRST = 20;
constexpr bool is_real_type(int type) {
    return type < TYPE_UNUSED_FIRST || type > TYPE_UNUSED_LAST;
}
constexpr bool is_special_type(int type) {
    return type >= TYPE_SPECIAL_FIRST;
}

/// Chart row: attacker, defender, multiplier in tenths.
inline constexpr int TYPE_EFFECT_SIZE = 3;
inline constexpr int TYPE_EFFECT_NEUTRAL = 10;
inline constexpr int TYPE_EFFECT_END = 255;

/// The shared effect of each effect byte.
inline constexpr std::array<int, 87> MOVE_EFFECTS = {
    // clang-format off
    0,  1,  2,  3,   4,  5,  6,  7,  8,  9,  //  0
    10, 11, 12, 13,  15, 16, 34, 17, 18, 19, // 10
    20, 21, 23, 24,  30, 25, 26, 27, 28, 29, // 20
    29, 31, 1,  2,   4,  5,  6,  31, 38, 39, // 30
    40, 41, 42, 155, 44, 45, 46, 47, 48, 49, // 40
    50, 51, 52, 53,  55, 56, 32, 57, 58, 59, // 50
    60, 61, 63, 64,  35, 65, 66, 67, 68, 69, // 60
    70, 71, 0,  0,   0,  0,  76, 77, 0,  79, // 70
    80, 81, 82, 83,  84, 85, 86,             // 80
    // clang-format on
};

/// Moves whose effect the byte does not tell.
inline constexpr Keyed<int> MOVE_EFFECT_BY_MOVE[] = {
    {49, 41},  // a fixed damage
    {68, 89},  // gives back what it took
    {69, 87},  // the level as damage
    {82, 41},  // a fixed damage
    {91, 155}, // away for a turn
    {92, 33},  // poison that grows
    {101, 87}, // the level as damage
    {149, 88}, // damage by chance
};

/// The damage of the two moves that always do the same.
inline constexpr Keyed<int> MOVE_POWER_BY_MOVE[] = {
    {49, 20},
    {82, 40},
};

/// Chance of a side effect in 256ths, by effect byte; others have none.
inline constexpr Keyed<int> SIDE_EFFECT_CHANCES[] = {
    {2, 52},  {4, 26},  {5, 26},  {6, 26},  {31, 26}, {33, 103}, {34, 77}, {35, 77},
    {36, 77}, {37, 77}, {68, 85}, {69, 85}, {70, 85}, {71, 85},  {76, 25}, {77, 52},
};

/// Effect bytes as the battle asks for them. After a move of the first list the last damage still
/// counts; neither list makes a raging target angrier.
inline constexpr std::array RESIDUAL_EFFECTS_1 = {24, 25, 28, 46, 47, 49, 56, 57,
                                                  64, 65, 66, 67, 79, 82, 84, 85};
inline constexpr std::array RESIDUAL_EFFECTS_2 = {1,  10, 11, 12, 13, 14, 15, 18, 19,
                                                  20, 21, 22, 23, 26, 32, 50, 51, 52,
                                                  53, 54, 55, 58, 59, 60, 61, 62, 63};

/// Moves that charge for a turn.
inline constexpr int CHARGE_EFFECT = 39;
inline constexpr int FLY_EFFECT = 43;

/// Poison, burn and seeds take the full HP shifted by this, and at least 1.
inline constexpr int RESIDUAL_SHIFT = 4;

/// The shared effect of a move, from its number and its effect byte. Unknown bytes are a plain hit.
constexpr int move_effect(int number, int effect) {
    const bool known = effect >= 0 && effect < static_cast<int>(MOVE_EFFECTS.size());
    return value_for(MOVE_EFFECT_BY_MOVE, number,
                     known ? MOVE_EFFECTS[static_cast<std::size_t>(effect)] : 0);
}

/// The power of a move, from its number and its power byte.
constexpr int move_power(int number, int power) {
    return value_for(MOVE_POWER_BY_MOVE, number, power);
}

} // namespace tavrel::Gen1Layout
