/*
 * Reads two kinds of wild encounters from the dump, stopping at the first refused step.
 * read_treemons takes the tree and rock map tables, then the sets, compares the map rows with
 * known ones and ends with the lists of sleepers. read_bug_contest takes creatures, then
 * contestants, and compares the first and last of each. The comparisons count on the steps before
 * them having succeeded. Both store what was read even after a refused step, so callers must go by
 * the returned Result.
 */
#include "game/core/text.h"
#include "game/gen2/importer/world/encounter_reader.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/world/encounters.h"
#include "game/rom/rom_registry.h"

// Who falls out of trees and from under rocks, and the bug contest.

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// check_tree_maps compares whole records, so the rows read and the rows known must both be built
// here to have the same keys.
Record tree_map(int group, int number, int set) {
    return {{"map_group", group}, {"map_number", number}, {"set", set}};
}

/// What is known of the maps with trees and rocks.
struct TreeAnchors {
    Record first_tree, last_tree;
    List rocks;
};
const TreeAnchors FIRST_TWO = {
    tree_map(24, 1, 1),
    tree_map(3, 44, 1),
    {tree_map(22, 3, 3), tree_map(22, 1, 3), tree_map(3, 70, 3), tree_map(3, 32, 3)}};
const TreeAnchors THIRD = {
    tree_map(24, 1, 4),
    tree_map(3, 52, 6),
    {tree_map(22, 3, 7), tree_map(22, 1, 7), tree_map(3, 78, 7), tree_map(3, 40, 7)}};

// What is known of the contest. The last creature takes whatever chance is left.
constexpr int LAST_MON = 255;

Record contest_mon(int percent, int species, int min_level, int max_level) {
    return {{"percent", percent},
            {"species", species},
            {"min_level", min_level},
            {"max_level", max_level}};
}
const Record FIRST_CONTEST_MON = contest_mon(20, 10, 7, 18);
const Record LAST_CONTEST_MON = contest_mon(LAST_MON, 49, 30, 40);

Record placing(int species, int score) {
    return {{"species", species}, {"score", score}};
}
const List FIRST_PLACINGS = {placing(14, 300), placing(11, 285), placing(10, 226)};
// Placings keep the order of the dump, which need not be that of the scores: here 259 follows 254.
// Sorting them would make check_contest refuse.
const List LAST_PLACINGS = {placing(48, 267), placing(46, 254), placing(14, 259)};

// Walks records of group, number and set until the end byte stands where a group would. End byte
// and count must agree: with a count of 2, both a third record and an end after one record are
// refused.
Result read_tree_maps(const RomFile& rom, const LayoutProfile& layout, const char* kind, int at,
                      int count, List& maps) {
    const std::string table = std::string(kind) + "_maps";
    if (at < 0 || count < 1) {
        return Result::refusal(format_text("Treemon %s map layout is incomplete.", kind));
    }
    // One byte is enough to see the end, which may be the last byte of the ROM. Room for a full
    // record is checked only once there is one.
    for (; rom.in_bounds(at) && rom.u8(at) != TREEMON_TABLE_END; at += TREEMON_MAP_RECORD_SIZE) {
        if (static_cast<int>(maps.size()) == count) {
            return Result::refusal(
                format_text("Treemon %s map table exceeds its verified count.", kind));
        }
        if (!rom.in_bounds(at, TREEMON_MAP_RECORD_SIZE)) {
            return Result::refusal(format_text("Treemon %s map record is outside the ROM.", kind));
        }
        const int group = rom.u8(at), number = rom.u8(at + 1);
        if (Result known = check_map(layout, group, number, table.c_str()); !known) {
            return known;
        }
        maps.push_back(tree_map(group, number, rom.u8(at + 2)));
    }
    if (!rom.in_bounds(at)) {
        return Result::refusal(format_text("Treemon %s map table has no sentinel.", kind));
    }
    return static_cast<int>(maps.size()) == count
               ? Result()
               : Result::refusal(format_text("Treemon %s map table has %zu rows, expected %d.",
                                             kind, maps.size(), count));
}

/// Reads a list of a set. `at` then stands behind its end.
Result read_tree_list(const RomFile& rom, int& at, int set, List& rows) {
    const auto fault = [set](const char* what) {
        return Result::refusal(format_text("Treemon set %d %s", set, what));
    };
    // The end byte takes a pass of its own, so a list can have at most TREEMON_MAX_ROWS - 1 rows.
    for (int place = 0; place < TREEMON_MAX_ROWS; ++place) {
        constexpr int ROW_SIZE = 3, MAX_PERCENT = 100;
        if (!rom.in_bounds(at)) {
            return fault("is outside the ROM.");
        }
        const int percent = rom.u8(at);
        if (percent == TREEMON_TABLE_END) {
            // Steps over the end byte, as read_tree_sets reads a second list from where the first
            // one stopped.
            ++at;
            return rows.empty() ? fault("has an empty table.") : Result();
        }
        if (!rom.in_bounds(at, ROW_SIZE)) {
            return fault("row is outside the ROM.");
        }
        if (percent < 1 || percent > MAX_PERCENT) {
            return fault("has an invalid percentage.");
        }
        // The dump has percent, species, level, while wild_slot takes the level first. It refuses
        // a pair by giving back an empty record.
        Record row = wild_slot(rom.u8(at + 2), rom.u8(at + 1));
        if (row.empty()) {
            return fault("has an invalid slot.");
        }
        row["percent"] = percent;
        rows.push_back(std::move(row));
        at += ROW_SIZE;
    }
    return fault("has no sentinel.");
}

Result read_tree_sets(const RomFile& rom, const LayoutProfile& layout, List& sets) {
    const int table = layout.wild_encounters.treemon_sets;
    for (int set = 0; set < layout.wild_encounters.treemon_set_count; ++set) {
        const int pointer = table + set * 2;
        if (!rom.in_bounds(pointer, 2)) {
            return Result::refusal(format_text("Treemon set pointer %d is outside the ROM.", set));
        }
        if (!RomFile::is_banked(rom.u16le(pointer))) {
            return Result::refusal(format_text("Treemon set %d has an invalid pointer.", set));
        }
        // The pointer names no bank, so it is taken as an address in the bank of the table.
        int at = RomFile::linear(RomFile::bank_of(table), rom.u16le(pointer));
        List common, rare;
        if (Result read = read_tree_list(rom, at, set, common); !read) {
            return read;
        }
        // Anything that stops the second list counts as the set having no rare one. Rows taken
        // before the fault would stay behind, so they are dropped.
        if (!read_tree_list(rom, at, set, rare)) {
            rare.clear(); // rocks have none
        }
        sets.push_back(Record{{"common", std::move(common)}, {"rare", std::move(rare)}});
    }
    return {};
}

// Takes the ends of trees unchecked, so it may only run after read_tree_maps has succeeded, which
// guarantees at least one row.
Result check_tree_maps(const LayoutProfile& layout, const List& trees, const List& rocks) {
    const TreeAnchors& known = layout.id == RomRegistry::QUENLOE ? THIRD : FIRST_TWO;
    if (trees.front() != known.first_tree || trees.back() != known.last_tree) {
        return Result::refusal("Treemon map table has unexpected anchors.");
    }
    return rocks == known.rocks ? Result()
                                : Result::refusal("Rock treemon map table has unexpected anchors.");
}

// Fills in one species list for each time of day that the layout places. A layout with three
// negative offsets passes with no lists at all.
Result read_asleep(const RomFile& rom, const LayoutProfile& layout, Record& lists) {
    const auto& places = layout.wild_encounters.asleep_treemons;
    for (const auto& [time, list] :
         {std::pair("morn", &places.morn), {"day", &places.day}, {"nite", &places.nite}}) {
        int at = *list;
        if (at < 0) {
            continue;
        }
        List species;
        // A list ends at its end byte or when it is full, so one of ASLEEP_TREEMON_MAX_ROWS
        // species needs no end byte, unlike those of read_tree_list.
        for (; species.size() < ASLEEP_TREEMON_MAX_ROWS; ++at) {
            if (!rom.in_bounds(at)) {
                return Result::refusal(
                    format_text("Asleep treemon list %s is outside the ROM.", time));
            }
            if (rom.u8(at) == ASLEEP_TREEMON_TABLE_END) {
                break;
            }
            if (rom.u8(at) < 1 || rom.u8(at) > SPECIES_COUNT) {
                return Result::refusal(
                    format_text("Asleep treemon list %s names an invalid species.", time));
            }
            species.push_back(rom.u8(at));
        }
        if (species.empty()) {
            return Result::refusal(format_text("Asleep treemon list %s is empty.", time));
        }
        lists[time] = std::move(species);
    }
    return {};
}

// Rows hold percent, species, lowest and highest level. No end byte is looked for; the row whose
// percent is LAST_MON closes the table.
Result read_contest_mons(const RomFile& rom, const LayoutProfile& layout, List& mons) {
    constexpr int ROW_SIZE = 4;
    const int count = layout.wild_encounters.bug_contest_mon_count;
    for (int row = 0; row < count; ++row) {
        const int at = layout.wild_encounters.bug_contest_mons + row * ROW_SIZE;
        if (!rom.in_bounds(at, ROW_SIZE)) {
            return Result::refusal(format_text("ContestMons row %d is outside the ROM.", row));
        }
        // This must hold both ways: with a count of 10, row 9 has to carry 255 and rows 0 to 8
        // must not.
        if ((rom.u8(at) == LAST_MON) != (row == count - 1)) {
            return Result::refusal(
                format_text("ContestMons row %d ends the table in the wrong place.", row));
        }
        const int species = rom.u8(at + 1), lowest = rom.u8(at + 2), highest = rom.u8(at + 3);
        // wild_slot serves only to check species and lowest level here. The highest is held
        // against the lowest and MAX_LEVEL: 30 to 40 passes, 40 to 30 does not.
        if (wild_slot(lowest, species).empty() || highest < lowest || highest > MAX_LEVEL) {
            return Result::refusal(format_text("ContestMons row %d is out of range.", row));
        }
        mons.push_back(contest_mon(rom.u8(at), species, lowest, highest));
    }
    return {};
}

// A record has the class, the trainer and three placings of three bytes, 2 + 3 * 3 = 11 in all.
// One check of RECORD_SIZE therefore covers every read from it.
Result read_contestants(const RomFile& rom, const LayoutProfile& layout, List& contestants) {
    constexpr int RECORD_SIZE = 11, PLACINGS = 3, PLACING_SIZE = 3, FIRST_PLACING = 2;
    const int table = layout.wild_encounters.bug_contestants;
    for (int number = 0; number < layout.wild_encounters.bug_contestant_count; ++number) {
        const int entry = number + 1; // the first one is the player's
        // With entry 0 skipped, contestant 0 takes the pointer at table + 2.
        const int pointer = table + entry * 2;
        if (!rom.in_bounds(pointer, 2)) {
            return Result::refusal(
                format_text("BugContestantPointers entry %d is outside the ROM.", entry));
        }
        if (!RomFile::is_banked(rom.u16le(pointer))) {
            return Result::refusal(
                format_text("BugContestantPointers entry %d is not a banked pointer.", entry));
        }
        const int at = RomFile::linear(RomFile::bank_of(table), rom.u16le(pointer));
        if (!rom.in_bounds(at, RECORD_SIZE)) {
            return Result::refusal(format_text("Bug contestant %d is outside the ROM.", number));
        }
        List placings;
        for (int i = 0; i < PLACINGS; ++i) {
            // Placing 1 starts at at + 5: the species there, the score in the two bytes from at +
            // 6, low byte first.
            const int result = at + FIRST_PLACING + i * PLACING_SIZE;
            if (rom.u8(result) < 1 || rom.u8(result) > SPECIES_COUNT) {
                return Result::refusal(
                    format_text("Bug contestant %d placing %d is out of range.", number, i));
            }
            placings.push_back(placing(rom.u8(result), rom.u16le(result + 1)));
        }
        contestants.push_back(Record{{"trainer_class", rom.u8(at)},
                                     {"trainer", rom.u8(at + 1)},
                                     {"placings", std::move(placings)}});
    }
    return {};
}

/// Whether both ends of a list are what every edition has there.
Result check_contest(const List& mons, const List& contestants) {
    // Both loops take front and back, so neither list may be empty; read_bug_contest sees to that
    // by demanding counts of at least 1.
    for (const auto& [which, mon, known] : {std::tuple("first", &mons.front(), &FIRST_CONTEST_MON),
                                            {"last", &mons.back(), &LAST_CONTEST_MON}}) {
        if (*mon != *known) {
            return Result::refusal(
                format_text("ContestMons %s row does not match the source.", which));
        }
    }
    for (const auto& [which, contestant, known] :
         {std::tuple("first", &contestants.front(), &FIRST_PLACINGS),
          {"last", &contestants.back(), &LAST_PLACINGS}}) {
        // Class and trainer are not compared, only the species and scores in their order.
        if (list_of(as_record(*contestant), "placings") != *known) {
            return Result::refusal(
                format_text("Bug contestant %s record does not match the source.", which));
        }
    }
    return {};
}

} // namespace

Result read_treemons(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    const auto& places = layout.wild_encounters;
    if (places.treemon_sets < 0 || places.treemon_set_count < 1) {
        return Result::refusal("Treemon set layout is incomplete.");
    }
    List trees, rocks, sets;
    Record asleep;
    Result result =
        read_tree_maps(rom, layout, "tree", places.tree_maps, places.tree_map_count, trees);
    if (result.ok) {
        result =
            read_tree_maps(rom, layout, "rock", places.rock_maps, places.rock_map_count, rocks);
    }
    if (result.ok) {
        result = read_tree_sets(rom, layout, sets);
    }
    if (result.ok) {
        result = check_tree_maps(layout, trees, rocks);
    }
    if (result.ok) {
        result = read_asleep(rom, layout, asleep);
    }
    // Without lists of sleepers, "asleep" is an empty record, not a missing key.
    section["treemons"] = Record{{"tree_maps", std::move(trees)},
                                 {"rock_maps", std::move(rocks)},
                                 {"sets", std::move(sets)},
                                 {"asleep", std::move(asleep)}};
    return result;
}

Result read_bug_contest(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    const auto& places = layout.wild_encounters;
    // The readers below test neither for absent offsets nor for counts of zero, so that has to
    // happen first.
    if (places.bug_contest_mons < 0 || places.bug_contest_mon_count < 1 ||
        places.bug_contestants < 0 || places.bug_contestant_count < 1) {
        return Result::refusal("Bug Contest layout is incomplete.");
    }
    List mons, contestants;
    Result result = read_contest_mons(rom, layout, mons);
    if (result.ok) {
        result = read_contestants(rom, layout, contestants);
    }
    if (result.ok) {
        result = check_contest(mons, contestants);
    }
    section["bug_contest"] =
        Record{{"mons", std::move(mons)}, {"contestants", std::move(contestants)}};
    return result;
}

} // namespace tavrel::Gen2Import
