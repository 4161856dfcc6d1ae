/*
 * Turns a section keyed by text into a list sorted by bank and address, with a hash table over it
 * for quick lookups. All of it is built on the first call that needs it and then kept, so later
 * changes to the section do not show. The entries point at rows inside the game tables, which must
 * therefore outlive this object and keep those rows in place.
 */
#include "game/data/place_table.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <string_view>

#include "game/data/game_tables.h"

namespace tavrel {

namespace {

/// The place that a key such as "12:4A0F" names; address -1 for any other text.
PlaceTable::Entry entry_of(std::string_view key) {
    // "12:4A0F" gives the decimal bank 12 and the hexadecimal address 18959. from_chars() leaves
    // its target alone when it fails, so the address stays -1 for a key it cannot read, and
    // entries() drops that key.
    PlaceTable::Entry entry{-1, -1, nullptr, {}};
    const char* const end = key.data() + key.size();
    const auto colon = std::from_chars(key.data(), end, entry.bank);
    if (colon.ec == std::errc() && colon.ptr != end && *colon.ptr == ':') {
        std::from_chars(colon.ptr + 1, end, entry.address, 16);
    }
    return entry;
}

} // namespace

const std::vector<PlaceTable::Entry>& PlaceTable::entries() const {
    if (entries_) {
        return *entries_;
    }
    auto& entries = entries_.emplace();
    const Record& section = tables_.record(section_);
    entries.reserve(section.size());
    for (const auto& [key, value] : section) {
        Entry entry = entry_of(key);
        if (entry.address >= 0 && value.is_object()) {
            entry.row = &value.get_object();
            entry.bytes = tables_.bytes(section_, *entry.row);
            entries.push_back(entry);
        }
    }
    // Sorting must come before fill_slots(), which stores positions in this list. Entries for the
    // same place keep the section's order, and find() returns the first of them.
    std::ranges::stable_sort(entries, {}, &Entry::place);
    fill_slots();
    return entries;
}

void PlaceTable::fill_slots() const {
    // A power of two lets a mask wrap the index. 100 entries give bit_ceil(201) = 256 slots, and
    // an empty section gives one. Less than half is ever filled, so each search meets a 0 and
    // ends.
    slots_.assign(std::bit_ceil(entries_->size() * 2 + 1), 0);
    for (std::uint32_t index = 0; const Entry& entry : *entries_) {
        std::size_t slot = slot_of(entry.place());
        while (slots_[slot] != 0) {
            slot = (slot + 1) & (slots_.size() - 1);
        }
        // Positions are stored plus 1, which leaves 0 to mark a free slot.
        slots_[slot] = ++index;
    }
}

std::size_t PlaceTable::slot_of(std::int64_t place) const {
    constexpr std::uint64_t GOLDEN_RATIO = 0x9E3779B97F4A7C15;
    // The multiplication spreads neighbouring places apart. The shift takes the upper half of the
    // product, where the bits are mixed best.
    return (static_cast<std::uint64_t>(place) * GOLDEN_RATIO >> 32) & (slots_.size() - 1);
}

const PlaceTable::Entry* PlaceTable::find(int bank, int address) const {
    // This call must come first: it fills slots_, and slot_of() needs its size.
    const std::vector<Entry>& all = entries();
    const std::int64_t place = place_of(bank, address);
    for (std::size_t slot = slot_of(place); slots_[slot] != 0;
         slot = (slot + 1) & (slots_.size() - 1)) {
        if (const Entry& entry = all[slots_[slot] - 1]; entry.place() == place) {
            return &entry;
        }
    }
    return nullptr;
}

const Record& PlaceTable::row(int bank, int address) const {
    const Entry* entry = find(bank, address);
    return entry ? *entry->row : *no_row();
}

ByteView PlaceTable::bytes(int bank, int address) const {
    const Entry* entry = find(bank, address);
    return entry ? entry->bytes : ByteView{};
}

} // namespace tavrel
