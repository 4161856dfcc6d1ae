#include "game/gen3/importer/world/encounter_reader.h"

#include <array>
#include <span>

#include "game/gen3/importer/world/map_reader.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/layout/species.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int HEADER_SIZE = 20, TABLE_SIZE = 8, SLOT_SIZE = 4;
constexpr int NO_MAP = 255; ///< group and number of the row that ends the table
constexpr int HIGHEST_RATE = 100, HIGHEST_LEVEL = 100;

// How likely each slot of a table is, in percent.
constexpr int LAND_CHANCES[] = {20, 20, 10, 10, 10, 10, 5, 5, 4, 4, 1, 1};
constexpr int WATER_CHANCES[] = {60, 30, 5, 4, 1};
constexpr int FISHING_CHANCES[] = {70, 30, 60, 20, 20, 40, 40, 15, 4, 1};

/// A way to meet creatures. Each rod has a part of the one fishing table.
struct Method {
    const char* key;
    int pointer; ///< where a map's row has the pointer to the table
    std::span<const int> chances;
    std::size_t first, count;
};
constexpr Method METHODS[] = {
    {"land", 4, LAND_CHANCES, 0, 12},        {"water", 8, WATER_CHANCES, 0, 5},
    {"rock_smash", 12, WATER_CHANCES, 0, 5}, {"old_rod", 16, FISHING_CHANCES, 0, 2},
    {"good_rod", 16, FISHING_CHANCES, 2, 3}, {"super_rod", 16, FISHING_CHANCES, 5, 5},
};

/// Empty if the map has no such table, nothing if the table is broken.
std::optional<Record> read_table(const RomFile& rom, const LayoutProfile& layout, int map,
                                 const Method& method) {
    if (rom.u32le(map + method.pointer) == 0) {
        return Record();
    }
    const int table = read_pointer(rom, map + method.pointer, TABLE_SIZE);
    const int slots =
        table < 0 ? -1 : read_pointer(rom, table + 4, std::ssize(method.chances) * SLOT_SIZE);
    if (slots < 0 || rom.u8(table) > HIGHEST_RATE) {
        return std::nullopt;
    }
    List rows;
    for (std::size_t slot = method.first; slot < method.first + method.count; ++slot) {
        const int at = slots + static_cast<int>(slot) * SLOT_SIZE;
        const int lowest = rom.u8(at), highest = rom.u8(at + 1);
        const int species = national_number(rom, layout, rom.u16le(at + 2));
        if (lowest < 1 || lowest > HIGHEST_LEVEL || highest < 1 || highest > HIGHEST_LEVEL ||
            species < 1 || species > NATIONAL_DEX_COUNT) {
            return std::nullopt;
        }
        rows.push_back(Record{{"slot", slot},
                              {"min_level", lowest},
                              {"max_level", highest},
                              {"species", species},
                              {"chance", method.chances[slot]}});
    }
    return Record{{"rate", rom.u8(table)}, {"slots", std::move(rows)}};
}

} // namespace

std::optional<Record> read_encounters(const RomFile& rom, const LayoutProfile& layout,
                                      const Record& maps) {
    const int count = layout.wild_header_count;
    const std::int64_t end = layout.wild_headers + std::int64_t{count} * HEADER_SIZE;
    if (count < 0 || !rom.in_bounds(layout.wild_headers, (count + std::int64_t{1}) * HEADER_SIZE) ||
        rom.u8(end) != NO_MAP || rom.u8(end + 1) != NO_MAP) {
        return std::nullopt;
    }
    std::array<Record, std::size(METHODS)> encounters;
    Record variants; ///< how many rows of each map have come so far
    for (int at = layout.wild_headers; at < end; at += HEADER_SIZE) {
        const std::string map = map_key(rom.u8(at), rom.u8(at + 1));
        if (!has(maps, map)) {
            return std::nullopt;
        }
        const auto variant = static_cast<std::size_t>(int_of(variants, map));
        variants[map] = variant + 1;
        for (std::size_t i = 0; i < encounters.size(); ++i) {
            std::optional<Record> table = read_table(rom, layout, at, METHODS[i]);
            if (!table) {
                return std::nullopt;
            }
            if (table->empty() && !has(encounters[i], map)) {
                continue;
            }
            Value& tables = encounters[i][map];
            List& list = tables.is_array() ? tables.get_array() : tables.emplace_array();
            list.resize(variant, Record()); // earlier rows had none of this kind
            list.push_back(std::move(*table));
        }
    }
    Record result;
    for (std::size_t i = 0; i < encounters.size(); ++i) {
        result[METHODS[i].key] = std::move(encounters[i]);
    }
    return result;
}

} // namespace tavrel::Gen3Import
