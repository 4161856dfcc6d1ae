#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_tables.h"

namespace tavrel {

/// What a section keeps for places of the cartridge: scripts, texts, movements, menus. The section
/// names them by a text; here bank and address are one number.
class PlaceTable {
public:
    struct Entry {
        int bank = 0, address = 0;
        const Record* row = nullptr;
        ByteView bytes; ///< those of the row
    };

    PlaceTable(const GameTables& tables, Section section) : tables_(tables), section_(section) {}

    /// An empty record and no bytes for a place that the section does not know.
    const Record& row(int bank, int address) const;
    ByteView bytes(int bank, int address) const;

    /// In no order.
    const std::unordered_map<std::uint32_t, Entry>& entries() const;

private:
    const Entry* find(int bank, int address) const;

    const GameTables& tables_;
    Section section_;
    mutable std::optional<std::unordered_map<std::uint32_t, Entry>> entries_;
};

} // namespace tavrel
