#pragma once

#include <cstdint>

#include "game/rom/rom_file.h"

/// The cartridge stores addresses of 32 bits. Those of the cartridge itself lie in a window that is
/// twice as long as a dump.
namespace tavrel::Gen3Layout {

inline constexpr std::uint32_t ROM_BASE = 0x08000000, ROM_WINDOW = 0x02000000;
inline constexpr int POINTER_SIZE = 4;

/// The offset in the dump that an address names, or -1 if it lies outside of the window.
constexpr int rom_offset(std::uint32_t address) {
    return address - ROM_BASE < ROM_WINDOW ? static_cast<int>(address - ROM_BASE) : -1;
}

/// The place that the pointer at an offset names, or -1 unless it is a multiple of the alignment
/// with so many bytes of the dump behind it.
int read_pointer(const RomFile& rom, std::int64_t at, std::int64_t length, int alignment = 4);

} // namespace tavrel::Gen3Layout
