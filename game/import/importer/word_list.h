#pragma once

#include "game/core/record.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen2Import {

/// Words of the dump as the manifest lists them: colours, addresses. Outside of it they are 0.
inline List word_list(const RomFile& rom, int offset, int count) {
    List words;
    for (int i = 0; i < count; ++i) {
        words.push_back(rom.u16le(std::int64_t{offset} + i * 2));
    }
    return words;
}

} // namespace tavrel::Gen2Import
