#pragma once

/// The sound chip's registers by the handheld's names.
namespace tavrel::registers {

inline constexpr int NR10 = 0xFF10, NR11 = 0xFF11, NR12 = 0xFF12, NR13 = 0xFF13, NR14 = 0xFF14;
inline constexpr int NR21 = 0xFF16, NR22 = 0xFF17, NR23 = 0xFF18, NR24 = 0xFF19;
inline constexpr int NR30 = 0xFF1A, NR31 = 0xFF1B, NR32 = 0xFF1C, NR33 = 0xFF1D, NR34 = 0xFF1E;
inline constexpr int NR41 = 0xFF20, NR42 = 0xFF21, NR43 = 0xFF22, NR44 = 0xFF23;
inline constexpr int NR50 = 0xFF24, NR51 = 0xFF25, NR52 = 0xFF26;

inline constexpr int WAVE_RAM = 0xFF30;
inline constexpr int WAVE_RAM_SIZE = 16;

/// First address of each voice's block of five registers.
inline constexpr int VOICE_BLOCKS[] = {0xFF10, 0xFF15, 0xFF1A, 0xFF1F};

} // namespace tavrel::registers
