#pragma once

#include <array>

/// How the second generation stores music, effects, cries and instruments.
namespace tavrel::Gen2Layout {

/// A bank and an address.
inline constexpr int AUDIO_POINTER_SIZE = 3;
inline constexpr int AUDIO_CRY_COUNT = 68;

/// A record is kept from the start of its bank, so that its own addresses hold.
inline constexpr int AUDIO_MAX_RECORD_BYTES = 16384;

inline constexpr int AUDIO_WAVE_SAMPLE_COUNT = 10;
inline constexpr int AUDIO_WAVE_SAMPLE_BYTES = 16;
inline constexpr int AUDIO_DRUMKIT_COUNT = 6;
inline constexpr int AUDIO_DRUMKIT_SAMPLE_COUNT = 13;
inline constexpr int AUDIO_DRUMKIT_BYTES = 372;

/// How each creature cries, from species 1: cry (2), pitch (2), length (2).
inline constexpr int MON_CRY_COUNT = 255;
inline constexpr int MON_CRY_ROW_SIZE = 6;

/// Rows by which the table is recognised.
struct MonCryPin {
    int row, cry, pitch, length;
};
inline constexpr std::array<MonCryPin, 5> MON_CRY_PINS = {{
    {1, 15, 128, 129},
    {2, 15, 32, 256},
    {3, 15, 0, 320},
    {251, 55, 330, 273},
    {252, 0, 0, 0},
}};

} // namespace tavrel::Gen2Layout
