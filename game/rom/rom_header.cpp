/*
 * Copies header fields from fixed offsets and computes both checksums anew, for callers to compare
 * with the stored ones. Parsing does not fail on a short dump: numbers outside it read as 0.
 */
#include "game/rom/rom_header.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

std::string printable_text(ByteView bytes) {
    const auto end =
        std::ranges::find_if(bytes, [](std::uint8_t byte) { return byte < 0x20 || byte > 0x7E; });
    return {bytes.begin(), end};
}

RomHeader RomHeader::parse(const RomFile& rom) {
    RomHeader header;
    // A range that is partly outside the dump gives an empty view, so the title is then empty, not
    // cut short.
    header.title = printable_text(rom.view(TITLE_START, TITLE_END - TITLE_START));
    header.new_licensee = printable_text(rom.view(NEW_LICENSEE, 2));
    header.cvk_flag = rom.u8(CVK_FLAG);
    header.svk_flag = rom.u8(SVK_FLAG);
    header.cart_type = rom.u8(CART_TYPE);
    header.rom_size_code = rom.u8(ROM_SIZE_CODE);
    header.ram_size_code = rom.u8(RAM_SIZE_CODE);
    header.destination = rom.u8(DESTINATION);
    header.old_licensee = rom.u8(OLD_LICENSEE);
    header.version = rom.u8(VERSION);
    header.header_checksum = rom.u8(HEADER_CHECKSUM);
    header.global_checksum = rom.u8(GLOBAL_CHECKSUM) << 8 | rom.u8(GLOBAL_CHECKSUM + 1);
    return header;
}

int RomHeader::compute_header_checksum(const RomFile& rom) {
    int sum = 0;
    for (int offset = TITLE_START; offset <= VERSION; ++offset) {
        // Each byte takes away its value and one more. Over 25 zero bytes the sum is -25, of which
        // the mask leaves 0xE7.
        sum -= rom.u8(offset) + 1;
    }
    return sum & 0xFF;
}

int RomHeader::compute_global_checksum(const RomFile& rom) {
    std::uint32_t sum = 0;
    for (const std::uint8_t byte : rom.bytes()) {
        sum += byte;
    }
    // The checksum does not cover its own two bytes, so they are taken out again after the whole
    // dump was summed.
    sum -= static_cast<std::uint32_t>(rom.u8(GLOBAL_CHECKSUM) + rom.u8(GLOBAL_CHECKSUM + 1));
    return static_cast<int>(sum & 0xFFFF);
}

std::int64_t RomHeader::declared_rom_size() const {
    // The largest cartridge has code 8; anything far above is no size, and no shift either.
    return rom_size_code >= 0 && rom_size_code < 32 ? std::int64_t{32768} << rom_size_code : 0;
}

bool RomHeader::is_color_game() const {
    return cvk_flag == CVK_COMPATIBLE || cvk_flag == CVK_ONLY;
}

std::string RomHeader::describe() const {
    return format_text("%s  cvk=$%02X  cart=$%02X  rom=%lld KiB  ver=%d", title.c_str(), cvk_flag,
                       cart_type, static_cast<long long>(declared_rom_size() / 1024), version);
}

} // namespace tavrel
