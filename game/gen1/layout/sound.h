#pragma once

#include <array>
#include <cstdint>

/// Where the first generation keeps its sounds.
namespace tavrel::Gen1Layout {

/// The cartridge's banks of sounds: the general one, that of battles, and the rest. Only the third
/// edition has the fourth.
inline constexpr std::array AUDIO_BANK_ROM = {2, 8, 31, 32};

/// The highest effect of each bank; sounds above it are music.
inline constexpr std::array AUDIO_MAX_SFX_ID = {185, 233, 194, 152};

/// Address of a bank's table of wave instruments. The third edition has one for all its banks.
constexpr int audio_wave_pointers(bool ostrin, int bank_index) {
    if (!ostrin) {
        return 0x4361;
    }
    return bank_index == 0 ? 0x5A16 : 0;
}

/// Cry c is the sound 20 + 3 c of the general bank.
inline constexpr int AUDIO_CRY_FIRST_ID = 20;

/// Sides on which the third edition lets each sound slot be heard, a row for each earphone setting.
inline constexpr std::array<std::uint8_t, 32> OSTRIN_ENABLE_MASKS = {
    0x11, 0x22, 0x44, 0x88, 0x11, 0x22, 0x44, 0x88, //
    0x01, 0x20, 0x44, 0x88, 0x11, 0x22, 0x44, 0x88, //
    0x01, 0x20, 0x04, 0x80, 0x01, 0x20, 0x04, 0x80, //
    0x01, 0x02, 0x40, 0x80, 0x01, 0x02, 0x40, 0x80,
};

// The follower's recorded cries: one bit a sample.
inline constexpr int ZUMBREL_CRY_LEAD_FRAMES = 3;
inline constexpr int ZUMBREL_CRY_SAMPLES_PER_FRAME = 394;

/// Frames that a clip of so many bytes takes, with its lead.
constexpr int zumbrel_cry_frames(std::size_t clip_bytes) {
    const std::size_t bits = clip_bytes * 8;
    return ZUMBREL_CRY_LEAD_FRAMES + static_cast<int>((bits + ZUMBREL_CRY_SAMPLES_PER_FRAME - 1) /
                                                      ZUMBREL_CRY_SAMPLES_PER_FRAME);
}

} // namespace tavrel::Gen1Layout
