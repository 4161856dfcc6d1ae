/*
 * Turns a stored address into a checked dump offset: 0x08000100 gives 256, while 0x08000102 fails
 * an alignment of 4.
 */
#include "game/gen3/layout/pointers.h"

namespace tavrel::Gen3Layout {

int read_pointer(const RomFile& rom, std::int64_t at, std::int64_t length, int alignment) {
    const int offset = rom_offset(rom.u32le(at));
    return offset % alignment == 0 && rom.in_bounds(offset, length) ? offset : -1;
}

} // namespace tavrel::Gen3Layout
