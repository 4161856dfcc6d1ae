#pragma once

#include <initializer_list>
#include <string_view>

#include "game/gen3/layout/pointers.h"
#include "game/rom/rom_file.h"

namespace tavrel {

/// A few bytes of a dump, for tests that need no cartridge.
struct SketchedDump {
    Bytes bytes;

    explicit SketchedDump(std::size_t size, std::uint8_t fill = 0) : bytes(size, fill) {}

    void put(int at, std::initializer_list<int> values) {
        for (const int value : values) {
            bytes.at(static_cast<std::size_t>(at++)) = static_cast<std::uint8_t>(value);
        }
    }
    void put_word(int at, int value) { put(at, {value, value >> 8}); }
    void put_address(int at, std::uint32_t address) {
        put_word(at, static_cast<int>(address & 0xFFFF));
        put_word(at + 2, static_cast<int>(address >> 16));
    }

    /// A pointer to another place in the dump.
    void point(int at, int target) {
        put_address(at, Gen3Layout::ROM_BASE + static_cast<std::uint32_t>(target));
    }

    RomFile rom(std::string_view id) const { return RomFile::from_bytes(bytes, std::string(id)); }
};

} // namespace tavrel
