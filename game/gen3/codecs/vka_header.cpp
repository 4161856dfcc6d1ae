/*
 * Reads the fixed fields of the cartridge header and works out its check byte; parse() only stores
 * the complement it finds, so comparing it with compute_complement() is up to the caller.
 */
#include "game/gen3/codecs/vka_header.h"

#include <numeric>

#include "game/core/text.h"
#include "game/rom/rom_header.h"

namespace tavrel {

VkaHeader VkaHeader::parse(const RomFile& rom) {
    VkaHeader header;
    header.title = printable_text(rom.view(TITLE, TITLE_LENGTH));
    header.game_code = printable_text(rom.view(GAME_CODE, GAME_CODE_LENGTH));
    header.maker_code = printable_text(rom.view(MAKER_CODE, MAKER_CODE_LENGTH));
    header.version = rom.u8(VERSION);
    header.complement = rom.u8(COMPLEMENT);
    return header;
}

int VkaHeader::compute_complement(const RomFile& rom) {
    const ByteView covered = rom.view(TITLE, COMPLEMENT - TITLE);
    // Covers 0xA0 to 0xBC. If those bytes add up to 0x10, the sum is 0x29 and the result 0xD7.
    return -(std::accumulate(covered.begin(), covered.end(), 0x19)) & 0xFF;
}

std::string VkaHeader::describe() const {
    return format_text("%s  code=%s  maker=%s  ver=%d", title.c_str(), game_code.c_str(),
                       maker_code.c_str(), version);
}

} // namespace tavrel
