#pragma once

#include <cstdint>
#include <string>

#include "game/rom/rom_file.h"

namespace tavrel {

/// The printable characters up to the first byte that is none.
std::string printable_text(ByteView bytes);

/// The header that every cartridge of the 8-bit handhelds carries. It serves reports only: a dump
/// is known by its digest, and nothing depends on what stands here.
struct RomHeader {
    static constexpr int TITLE_START = 0x134, TITLE_END = 0x143; ///< the end is exclusive
    static constexpr int CVK_FLAG = 0x143, NEW_LICENSEE = 0x144, SVK_FLAG = 0x146,
                         CART_TYPE = 0x147, ROM_SIZE_CODE = 0x148, RAM_SIZE_CODE = 0x149,
                         DESTINATION = 0x14A, OLD_LICENSEE = 0x14B, VERSION = 0x14C,
                         HEADER_CHECKSUM = 0x14D, GLOBAL_CHECKSUM = 0x14E;
    static constexpr int CVK_COMPATIBLE = 0x80, CVK_ONLY = 0xC0;

    std::string title, new_licensee;
    int cvk_flag = 0, svk_flag = 0, cart_type = 0, rom_size_code = 0, ram_size_code = 0;
    int destination = 0, old_licensee = 0, version = 0, header_checksum = 0;
    int global_checksum = 0; ///< the one word that is stored high byte first

    static RomHeader parse(const RomFile& rom);
    static int compute_header_checksum(const RomFile& rom);
    static int compute_global_checksum(const RomFile& rom);

    /// 0 for a code that no cartridge can have.
    std::int64_t declared_rom_size() const;
    bool is_color_game() const;

    /// One line for reports.
    std::string describe() const;
};

} // namespace tavrel
