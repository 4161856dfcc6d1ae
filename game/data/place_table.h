#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"

namespace tavrel {

class GameTables;
enum class Section;

/// What a section keeps for places of the cartridge: scripts, texts, movements, menus. The section
/// names them by a text; here bank and address are one number.
class PlaceTable {
public:
    struct Entry {
        int bank = 0, address = 0;
        const Record* row = nullptr;
        ByteView bytes; ///< those of the row

        std::int64_t place() const { return place_of(bank, address); }
    };

    PlaceTable(const GameTables& tables, Section section) : tables_(tables), section_(section) {}

    /// An empty record and no bytes for a place that the section does not know.
    const Record& row(int bank, int address) const;
    ByteView bytes(int bank, int address) const;

    /// By bank and address.
    const std::vector<Entry>& entries() const;

private:
    static std::int64_t place_of(std::int64_t bank, int address) { return (bank << 32) + address; }
    const Entry* find(int bank, int address) const;
    void fill_slots() const;
    std::size_t slot_of(std::int64_t place) const;

    const GameTables& tables_;
    Section section_;
    mutable std::optional<std::vector<Entry>> entries_;
    mutable std::vector<std::uint32_t> slots_; ///< by hash: the place of an entry plus 1, or 0
};

} // namespace tavrel
