/*
 * Turns the wild encounter tables of a dump into one section of records and refuses the dump when
 * something does not fit. read_encounters runs five readers in order over the same section and
 * throws it away at the first refusal. The layout says where a table lies and how many rows it
 * has; map and roaming tables are also walked to their end mark, which must agree with that count.
 * Map tables, fishing and roaming maps are held against known entries as well. wild_slot and
 * check_map are the common tests for levels, species and map numbers.
 */
#include "game/gen2/importer/world/encounter_reader.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen2/layout/world/encounters.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

using Places = LayoutProfile::WildEncounters;

// The default 0:0 is no real map, since check_map wants a number of at least 1, so it can stand
// for a missing anchor.
struct MapNumber {
    int group = 0, number = 0;
    bool operator==(const MapNumber&) const = default;
};

std::string key_of(MapNumber map) {
    return format_text("%d:%d", map.group, map.number);
}

/// The maps by which a table is recognised.
struct Ends {
    MapNumber first, last;
    bool operator==(const Ends&) const = default;
};

// One row drives read_map_table for one table: the member pointers pick its offset and count out
// of the layout, and grass picks the record format. Tables may name the same part, as the two
// grass tables do, and are then merged by read_map_tables.
struct MapTable {
    const char* name;
    LayoutNumber Places::*place;
    LayoutNumber Places::*count;
    const char* part;   ///< of the section
    const char* region; ///< null for swarms
    bool grass;
    // Which pair counts is decided by the edition in check_ends. An empty pair is allowed as long
    // as the table has no rows there, because a count of 0 returns before the anchors are
    // compared.
    Ends first_two, third;
};

// clang-format off
constexpr MapTable MAP_TABLES[] = {
    {"grass_quessaly", &Places::grass_quessaly, &Places::grass_quessaly_count,
     "grass", "quessaly", true,  {{3, 2}, {19, 2}},  {{3, 2}, {19, 2}}},
    {"water_quessaly", &Places::water_quessaly, &Places::water_quessaly_count,
     "water", "quessaly", false, {{3, 22}, {15, 1}}, {{3, 22}, {19, 2}}},
    {"grass_durnholt", &Places::grass_durnholt, &Places::grass_durnholt_count,
     "grass", "durnholt", true,  {{3, 75}, {19, 1}}, {{3, 84}, {19, 1}}},
    {"water_durnholt", &Places::water_durnholt, &Places::water_durnholt_count,
     "water", "durnholt", false, {{7, 12}, {15, 2}}, {{3, 83}, {6, 8}}},
    {"swarm_grass", &Places::swarm_grass, &Places::swarm_grass_count,
     "swarm_grass", nullptr, true,  {{10, 2}, {3, 49}}, {{3, 78}, {10, 2}}},
    {"swarm_water", &Places::swarm_water, &Places::swarm_water_count,
     "swarm_water", nullptr, false, {{3, 49}, {3, 49}}, {}},
};
// clang-format on

constexpr Ends ROAM_MAP_ENDS = {{24, 3}, {5, 9}};

// What every edition has in its waters.
constexpr std::size_t SHORE_GROUP = 0, ALIASED_GROUP = 10, ALIAS_GROUP = 12;
// Compared as a whole record in check_fishing, so the keys have to be those that read_rod writes.
const Record SHORE_OLD_ROD = {{"level", 10}, {"species", 129}, {"threshold", 179}};
constexpr int SHORE_GOOD_ROD_THRESHOLD = 89;
const Record FIRST_TIME_GROUP = {{"day", Record{{"level", 20}, {"species", 222}}},
                                 {"night", Record{{"level", 20}, {"species", 120}}}};

/// Reads some slots from `at` on.
Result read_slots(const RomFile& rom, int at, int count, const MapTable& table,
                  const std::string& map, List& slots) {
    // Slots are two bytes, level first: 5 and 16 become level 5, species 16. An empty record from
    // wild_slot means that one of them is out of range.
    for (int i = 0; i < count; ++i, at += 2) {
        Record slot = wild_slot(rom.u8(at), rom.u8(at + 1));
        if (slot.empty()) {
            return Result::refusal(
                format_text("Invalid %s slot %d on map %s.", table.name, i, map.c_str()));
        }
        slots.push_back(std::move(slot));
    }
    return {};
}

// A row begins with the map's two bytes. In water, one rate at byte 2 and the slots from byte 3
// follow; in grass, a rate for each time of day and then a block of slots for each. The slots are
// therefore a flat list for water and a list of lists for grass.
Result read_row(const RomFile& rom, int at, const MapTable& table, const std::string& map,
                Record& row) {
    constexpr int RATES = 2;
    row = {{"map", map}, {"rate", rom.u8(at + RATES)}};
    List slots;
    Result result;
    if (table.grass) {
        List rates;
        for (int time = 0; time < WILD_TIME_COUNT && result.ok; ++time) {
            constexpr int FIRST_SLOT = RATES + WILD_TIME_COUNT;
            rates.push_back(rom.u8(at + RATES + time));
            slots.push_back(List());
            result = read_slots(rom, at + FIRST_SLOT + time * WILD_GRASS_SLOT_COUNT * 2,
                                WILD_GRASS_SLOT_COUNT, table, map, slots.back().as_array());
        }
        row["rates"] = std::move(rates);
    } else {
        result = read_slots(rom, at + RATES + 1, WILD_WATER_SLOT_COUNT, table, map, slots);
    }
    row["slots"] = std::move(slots);
    if (table.region) {
        row["region"] = table.region;
    }
    return result;
}

Result check_ends(const LayoutProfile& layout, const MapTable& table, const Ends& ends) {
    const Ends& known = layout.id == RomRegistry::QUENLOE ? table.third : table.first_two;
    // Ends() is the mark of an anchor that was not given. It is refused, not skipped, so rows
    // cannot pass unrecognised.
    if (known == Ends()) {
        return Result::refusal(format_text("Wild encounter anchor is missing for %s.", table.name));
    }
    return known == ends ? Result()
                         : Result::refusal(format_text(
                               "Wild encounter table %s has unexpected map anchors.", table.name));
}

Result read_map_table(const RomFile& rom, const LayoutProfile& layout, const MapTable& table,
                      Record& rows) {
    const int size = table.grass ? WILD_GRASS_RECORD_SIZE : WILD_WATER_RECORD_SIZE;
    const int count = layout.wild_encounters.*table.count;
    int at = layout.wild_encounters.*table.place;
    if (count == 0) {
        // A table without rows may have no place at all, or a place where the end mark stands at
        // once.
        return at < 0 || (rom.in_bounds(at) && rom.u8(at) == WILD_TABLE_END)
                   ? Result()
                   : Result::refusal(format_text("Empty wild encounter table %s is not terminated.",
                                                 table.name));
    }
    if (at < 0 || count < 0) {
        return Result::refusal(
            format_text("Wild encounter layout is incomplete for %s.", table.name));
    }
    Ends ends;
    for (; rom.in_bounds(at) && rom.u8(at) != WILD_TABLE_END; at += size) {
        const MapNumber map{rom.u8(at), rom.u8(at + 1)};
        const std::string key = key_of(map);
        // Tested before the row is read, so a table whose end mark is missed stops after count
        // rows instead of running on through the dump.
        if (static_cast<int>(rows.size()) == count) {
            return Result::refusal(
                format_text("Wild encounter table %s exceeds its verified count.", table.name));
        }
        if (!rom.in_bounds(at, size)) {
            return Result::refusal(
                format_text("Wild encounter record %s is outside the ROM.", table.name));
        }
        if (Result known = check_map(layout, map.group, map.number, table.name); !known) {
            return known;
        }
        // Without this test the assignment below would silently replace the earlier row, and the
        // table would seem one row short.
        if (has(rows, key)) {
            return Result::refusal(
                format_text("Wild encounter table %s repeats map %s.", table.name, key.c_str()));
        }
        Record row;
        if (Result read = read_row(rom, at, table, key, row); !read) {
            return read;
        }
        // Has to run before the row is stored: rows is empty for the first map alone.
        ends.first = rows.empty() ? map : ends.first;
        ends.last = map;
        rows[key] = std::move(row);
    }
    // The loop ends at an end mark or at the end of the dump; this tells the two apart.
    if (!rom.in_bounds(at)) {
        return Result::refusal(format_text("Wild encounter table %s has no sentinel.", table.name));
    }
    if (static_cast<int>(rows.size()) != count) {
        return Result::refusal(format_text("Wild encounter table %s has %zu records, expected %d.",
                                           table.name, rows.size(), count));
    }
    return check_ends(layout, table, ends);
}

Result read_map_tables(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    for (const MapTable& table : MAP_TABLES) {
        Record rows;
        if (Result read = read_map_table(rom, layout, table, rows); !read) {
            return read;
        }
        // emplace returns the record already there when another table has made the part, so both
        // regions end up in one.
        Record& part = section.emplace(table.part, Record()).first->value().as_object();
        for (auto& [map, row] : rows) {
            // Repeats within a table are caught earlier; this catches a map such as 3:2 listed for
            // both regions, where emplace would keep the first.
            if (!part.emplace(map, std::move(row)).second) {
                return Result::refusal(format_text("Duplicate %s encounter map %s.", table.name,
                                                   std::string(map).c_str()));
            }
        }
    }
    return {};
}

/// Reads what a rod catches. `at` then stands behind the table.
Result read_rod(const RomFile& rom, int& at, int group, int rod, List& entries) {
    const auto fault = [&](const char* what) {
        return Result::refusal(format_text("Fishing group %d rod %d %s", group, rod, what));
    };
    // Below any byte, so that a first threshold of 0 passes.
    int previous = -1;
    while (entries.size() < FISH_MAX_ENTRIES) {
        constexpr int ENTRY_SIZE = 3;
        if (!rom.in_bounds(at, ENTRY_SIZE)) {
            return fault("is outside the ROM.");
        }
        const int threshold = rom.u8(at), species = rom.u8(at + 1), level = rom.u8(at + 2);
        at += ENTRY_SIZE;
        if (threshold <= previous) {
            return fault("has unsorted thresholds.");
        }
        // Species 0 marks an entry that depends on the time of day, and the third byte is then a
        // group number: 179, 0, 0 becomes threshold 179, time group 0.
        if (species == 0) {
            if (level >= FISH_TIME_GROUP_COUNT) {
                return fault("has an invalid time group.");
            }
            entries.push_back(Record{{"threshold", threshold}, {"time_group", level}});
        } else {
            Record entry = wild_slot(level, species);
            if (entry.empty()) {
                return fault("has an invalid slot.");
            }
            entry["threshold"] = threshold;
            entries.push_back(std::move(entry));
        }
        // The end entry is a catch like the others and is already stored, so a list that is read
        // without fault has at least one entry. check_fishing relies on that.
        if (threshold == FISH_TABLE_END) {
            return {};
        }
        previous = threshold;
    }
    return fault("has no sentinel.");
}

/// The groups that change with the time of day. They have no place of their own: they follow
/// whatever lies last of the other tables.
Result read_time_groups(const RomFile& rom, int at, List& groups) {
    if (!rom.in_bounds(at, FISH_TIME_GROUP_COUNT * FISH_TIME_GROUP_SIZE)) {
        return Result::refusal("Fishing time-group data is outside the ROM.");
    }
    for (int group = 0; group < FISH_TIME_GROUP_COUNT; ++group, at += FISH_TIME_GROUP_SIZE) {
        // Species comes before level here, the other way round from the map slots: 222, 20, 120,
        // 20 is species 222 at level 20 by day and 120 at level 20 by night.
        Record day = wild_slot(rom.u8(at + 1), rom.u8(at));
        Record night = wild_slot(rom.u8(at + 3), rom.u8(at + 2));
        if (day.empty() || night.empty()) {
            return Result::refusal(
                format_text("Fishing time group %d has an invalid slot.", group));
        }
        groups.push_back(Record{{"day", std::move(day)}, {"night", std::move(night)}});
    }
    return {};
}

// Recognises the fishing data by entries that are known. It indexes without bounds checks, so it
// may run only after read_fishing has filled the groups, rods and time groups completely.
Result check_fishing(const List& groups, const List& time_groups) {
    // The return types are spelled out because a lambda would otherwise return copies.
    const auto rods = [&](std::size_t group) -> const List& {
        return list_of(as_record(groups[group]), "rods");
    };
    const auto first_catch = [&](std::size_t rod) -> const Record& {
        return as_record(as_list(rods(SHORE_GROUP)[rod])[0]);
    };
    constexpr std::size_t OLD = 0, GOOD = 1;
    if (first_catch(OLD) != SHORE_OLD_ROD) {
        return Result::refusal("Fishing table has an unexpected Shore Old anchor.");
    }
    if (int_of(first_catch(GOOD), "threshold") != SHORE_GOOD_ROD_THRESHOLD) {
        return Result::refusal("Fishing table has an unexpected Shore Good anchor.");
    }
    if (time_groups[0] != FIRST_TIME_GROUP) {
        return Result::refusal("Fishing table has an unexpected time-group anchor.");
    }
    // Compares contents, not pointers, and leaves the chance of the two groups aside.
    if (rods(ALIAS_GROUP) != rods(ALIASED_GROUP)) {
        return Result::refusal("Fishing table has an unexpected final group alias.");
    }
    return {};
}

Result read_fishing(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    const int table = layout.wild_encounters.fish_groups;
    if (table < 0 || layout.wild_encounters.fish_group_count != FISH_GROUP_COUNT) {
        return Result::refusal("Fishing group layout is incomplete.");
    }
    const int bank = RomFile::bank_of(table);
    // Starts behind the group table and moves up to the farthest end of a rod table. If rod tables
    // end at 900, 960 and 930, the time groups are read from 960; the maximum is needed because
    // tables may be shared or out of order.
    int end = table + FISH_GROUP_COUNT * FISH_GROUP_RECORD_SIZE;
    List groups, time_groups;
    for (int group = 0; group < FISH_GROUP_COUNT; ++group) {
        const int at = table + group * FISH_GROUP_RECORD_SIZE;
        if (!rom.in_bounds(at, FISH_GROUP_RECORD_SIZE)) {
            return Result::refusal(format_text("Fishing group %d is outside the ROM.", group));
        }
        if (rom.u8(at) == 0) {
            return Result::refusal(format_text("Fishing group %d has an invalid chance.", group));
        }
        List rods;
        for (int rod = 0; rod < FISH_ROD_COUNT; ++rod) {
            const int address = rom.u16le(at + 1 + rod * 2);
            if (!RomFile::is_banked(address)) {
                return Result::refusal(
                    format_text("Fishing group %d has an invalid rod pointer.", group));
            }
            int place = RomFile::linear(bank, address);
            List entries;
            if (Result read = read_rod(rom, place, group, rod, entries); !read) {
                return read;
            }
            end = std::max(end, place);
            rods.push_back(std::move(entries));
        }
        groups.push_back(Record{{"chance", rom.u8(at)}, {"rods", std::move(rods)}});
    }
    if (Result read = read_time_groups(rom, end, time_groups); !read) {
        return read;
    }
    // Has to look at the lists before they are moved into the section. On a refusal the section is
    // filled all the same, and read_encounters drops it.
    Result known = check_fishing(groups, time_groups);
    section["fishing"] =
        Record{{"groups", std::move(groups)}, {"time_groups", std::move(time_groups)}};
    return known;
}

/// The map at `at`, which then stands behind it.
Result read_roam_map(const RomFile& rom, const LayoutProfile& layout, int& at, Record& map) {
    // Serves the map at the head of a row and its neighbours alike. The caller has made sure that
    // the two bytes are in the dump.
    map = {{"map_group", rom.u8(at)}, {"map_number", rom.u8(at + 1)}};
    at += 2;
    return check_map(layout, rom.u8(at - 2), rom.u8(at - 1), "roam_maps");
}

Result read_roam_maps(const RomFile& rom, const LayoutProfile& layout, List& maps) {
    int at = layout.wild_encounters.roam_maps;
    if (at < 0 || layout.wild_encounters.roam_map_count != ROAM_MAP_COUNT) {
        return Result::refusal("Roaming map layout is incomplete.");
    }
    Ends ends;
    for (int row = 0; row < ROAM_MAP_COUNT; ++row) {
        // A row is two bytes of map, the neighbour count, two bytes per neighbour and a closing 0,
        // so with 2 neighbours it takes 3 + 4 + 1 = 8 bytes.
        constexpr int HEAD_SIZE = 3, MAX_NEIGHBOURS = 4;
        if (!rom.in_bounds(at, HEAD_SIZE) || rom.u8(at) == ROAM_TABLE_END) {
            return Result::refusal("Roaming map table ended before its verified count.");
        }
        ends.last = {rom.u8(at), rom.u8(at + 1)};
        ends.first = row == 0 ? ends.last : ends.first;
        Record map;
        if (Result known = read_roam_map(rom, layout, at, map); !known) {
            return known;
        }
        const int neighbours = rom.u8(at++);
        if (neighbours < 1 || neighbours > MAX_NEIGHBOURS) {
            return Result::refusal(
                format_text("Roaming map %d has an invalid connection count.", row));
        }
        List connections;
        for (int i = 0; i < neighbours; ++i) {
            if (!rom.in_bounds(at, 2)) {
                return Result::refusal(format_text("Roaming map %d is outside the ROM.", row));
            }
            Record neighbour;
            if (Result known = read_roam_map(rom, layout, at, neighbour); !known) {
                return known;
            }
            connections.push_back(std::move(neighbour));
        }
        if (!rom.in_bounds(at) || rom.u8(at++) != 0) {
            return Result::refusal(format_text("Roaming map %d has no row terminator.", row));
        }
        map["connections"] = std::move(connections);
        maps.push_back(std::move(map));
    }
    // After the full count the end mark must stand right here, otherwise the table is longer than
    // the layout says.
    if (!rom.in_bounds(at) || rom.u8(at) != ROAM_TABLE_END) {
        return Result::refusal("Roaming map table has no sentinel.");
    }
    return ends == ROAM_MAP_ENDS ? Result()
                                 : Result::refusal("Roaming map table has unexpected anchors.");
}

/// Who roams. No table of the dump says it: the routine that sets them off does.
Result read_roaming(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    List maps, mons;
    if (Result read = read_roam_maps(rom, layout, maps); !read) {
        return read;
    }
    if (layout.wild_encounters.roaming.empty()) {
        return Result::refusal("Roaming Mirelk definitions are missing.");
    }
    // These values come from the layout, but pass the same tests as those of the dump. wild_slot
    // serves as a range test here, and its record is not kept.
    for (const RoamingMon& mon : layout.wild_encounters.roaming) {
        if (wild_slot(mon.level, mon.species).empty()) {
            return Result::refusal("Roaming Mirelk definition has invalid battle values.");
        }
        if (Result known = check_map(layout, mon.map_group, mon.map_number, "roaming"); !known) {
            return known;
        }
        mons.push_back(Record{{"species", mon.species},
                              {"level", mon.level},
                              {"map_group", mon.map_group},
                              {"map_number", mon.map_number}});
    }
    section["roaming"] = Record{{"maps", std::move(maps)}, {"mons", std::move(mons)}};
    return {};
}

} // namespace

EncountersRead read_encounters(const RomFile& rom, const LayoutProfile& layout) {
    if (!is_characterised(layout.id)) {
        return {Result::refusal(format_text("No wild encounter layout for %s.", rom.id().c_str())),
                {}};
    }
    EncountersRead read;
    for (const auto& reader :
         {read_map_tables, read_fishing, read_roaming, read_treemons, read_bug_contest}) {
        // An empty section goes back with a refusal, so no caller sees half of the data.
        if (Result result = reader(rom, layout, read.section); !result) {
            return {std::move(result), {}};
        }
    }
    return read;
}

// Both ranges start at 1 and include their maximum; anything else gives an empty record, which the
// callers take as the sign to refuse.
Record wild_slot(int level, int species) {
    const bool can_be =
        level >= 1 && level <= MAX_LEVEL && species >= 1 && species <= SPECIES_COUNT;
    return can_be ? Record{{"level", level}, {"species", species}} : Record();
}

// Map numbers count from 1: a group of 12 maps takes 1 to 12, and 0 or 13 is refused. table is
// used for the message alone.
Result check_map(const LayoutProfile& layout, int group, int number, const char* table) {
    return number >= 1 && number <= map_group_count(layout, group)
               ? Result()
               : Result::refusal(format_text("Wild encounter table %s names invalid map %d/%d.",
                                             table, group, number));
}

} // namespace tavrel::Gen2Import
