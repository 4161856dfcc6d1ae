#pragma once

#include <string>

#include "game/rom/rom_file.h"

namespace tavrel {

/// The header that every cartridge of the 32-bit handheld carries.
struct VkaHeader {
    static constexpr int TITLE = 0xA0, GAME_CODE = 0xAC, MAKER_CODE = 0xB0, VERSION = 0xBC,
                         COMPLEMENT = 0xBD;
    static constexpr int TITLE_LENGTH = 12, GAME_CODE_LENGTH = 4, MAKER_CODE_LENGTH = 2;

    std::string title, game_code, maker_code;
    int version = 0; ///< the revision of the cartridge
    int complement = 0;

    static VkaHeader parse(const RomFile& rom);

    /// What the complement should be.
    static int compute_complement(const RomFile& rom);

    /// One line for reports.
    std::string describe() const;
};

} // namespace tavrel
