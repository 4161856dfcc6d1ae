#include "game/data/place_table.h"

#include <charconv>
#include <string_view>

namespace tavrel {

namespace {

constexpr int MAX_BANK = 0xFFFF, MAX_ADDRESS = 0xFFFF;

std::optional<std::uint32_t> number_of(int bank, int address) {
    if (bank < 0 || bank > MAX_BANK || address < 0 || address > MAX_ADDRESS) {
        return std::nullopt;
    }
    return static_cast<std::uint32_t>(bank) << 16 | static_cast<std::uint32_t>(address);
}

/// The place that a key such as "12:4A0F" names; -1 for any other text.
PlaceTable::Entry place_of(std::string_view key) {
    PlaceTable::Entry place{-1, -1, nullptr, {}};
    const char* const end = key.data() + key.size();
    const auto colon = std::from_chars(key.data(), end, place.bank);
    if (colon.ec == std::errc() && colon.ptr != end && *colon.ptr == ':') {
        std::from_chars(colon.ptr + 1, end, place.address, 16);
    }
    return place;
}

} // namespace

const std::unordered_map<std::uint32_t, PlaceTable::Entry>& PlaceTable::entries() const {
    if (entries_) {
        return *entries_;
    }
    auto& entries = entries_.emplace();
    const Record& section = tables_.record(section_);
    entries.reserve(section.size());
    for (const auto& [key, value] : section) {
        Entry entry = place_of(key);
        if (const auto number = number_of(entry.bank, entry.address); number && value.is_object()) {
            entry.row = &value.get_object();
            entry.bytes = tables_.bytes(section_, *entry.row);
            entries.emplace(*number, entry);
        }
    }
    return entries;
}

const PlaceTable::Entry* PlaceTable::find(int bank, int address) const {
    const auto number = number_of(bank, address);
    if (!number) {
        return nullptr;
    }
    const auto found = entries().find(*number);
    return found == entries().end() ? nullptr : &found->second;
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
