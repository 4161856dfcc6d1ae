#pragma once

#include <array>

/// How the overworld's colours fade, and the times of day that choose them.
///
/// A palette order maps each shade to the one that is shown, two bits a shade, the lightest in the
/// lowest bits.
namespace tavrel::Gen2WorldPalette {

inline constexpr int FADE_IDENTITY = 228; ///< every shade as it is
inline constexpr std::array FADE_OUT_ORDERS = {228, 144, 64, 0};
inline constexpr std::array FADE_IN_ORDERS = {0, 64, 144, 228};
inline constexpr std::array FADE_TO_BLACK_ORDERS = {228, 249, 254, 255};
inline constexpr std::array FADE_FROM_BLACK_ORDERS = {255, 254, 249, 228};
inline constexpr int FADE_STEP_FRAMES = 2, BATTLE_TOWER_FADE_STEP_FRAMES = 7;
inline constexpr int POISON_FLASH_FRAMES = 4;

inline constexpr int TIME_MORNING = 0, TIME_DAY = 1, TIME_NIGHT = 2, TIME_DARK = 3;

} // namespace tavrel::Gen2WorldPalette
