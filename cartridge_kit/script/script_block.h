#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/core/bytes.h"

namespace tavrel {

/// Bytes that still have to find their place in a cartridge: where they name things by label, two
/// bytes stand open for an address or one for a bank.
struct ScriptBlock {
    enum class Part { ADDRESS, BANK };
    struct Fixup {
        std::size_t at;
        Part part;
        std::string label;
    };

    Bytes bytes;
    std::map<std::string, std::size_t> labels;
    std::vector<Fixup> fixups;

    void add(std::int64_t byte) { bytes.push_back(static_cast<std::uint8_t>(byte)); }
    void add_word(std::int64_t word) {
        add(word & 0xFF);
        add(word >> 8);
    }
    void add(const Bytes& more) { bytes.insert(bytes.end(), more.begin(), more.end()); }
    void add_address(std::string label) {
        fixups.push_back({bytes.size(), Part::ADDRESS, std::move(label)});
        add_word(0);
    }
    void add_bank(std::string label) {
        fixups.push_back({bytes.size(), Part::BANK, std::move(label)});
        add(0);
    }
};

} // namespace tavrel
