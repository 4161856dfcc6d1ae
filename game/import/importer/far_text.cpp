/*
 * Reads texts out of a dump, at an offset or through a stub.
 */
#include "game/import/importer/far_text.h"

#include "game/import/layout/service_texts.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

std::string read_shown_text(const RomFile& rom, std::int64_t offset) {
    const DecodedText text =
        Gen2TextStream::decode(rom.view(offset, Gen2Layout::HOLLICK_TEXT_MAX_BYTES));
    return text.ok ? text.text : std::string();
}

std::string read_far_text(const RomFile& rom, std::int64_t stub) {
    if (!rom.in_bounds(stub, Gen2Layout::TEXT_FAR_STUB_BYTES) ||
        rom.u8(stub) != Gen2TextStream::TX_FAR) {
        return {};
    }
    // Behind the command come the address, low byte first, and the bank: 00 40 05 leads to $4000
    // in bank 5.
    return read_shown_text(rom, RomFile::linear(rom.u8(stub + 3), rom.u16le(stub + 1)));
}

} // namespace tavrel::Gen2Import
