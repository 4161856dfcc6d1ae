/*
 * Breaks bytes in the wild encounter tables of a composed dump, expects the check to name the
 * fault, then reads sound tables back through a whole import. WildDump supplies the offsets: some
 * come straight from the layout, others by following pointers that stand in the dump. The fault
 * rows go to verify_encounters, the second test looks at the section and message of
 * read_encounters, and the last one hands check and step to imported() and questions the resulting
 * EncounterData. The values expected of belvan and corrith are the same, while quenloe differs in
 * some.
 */
#include <gtest/gtest.h>

#include "game/data/world/encounter_data.h"
#include "game/gen2/importer/world/encounter_reader.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

/// Who lives where in our country.
struct WildDump : KitDump {
    // The base is built before the members, so the layout is there when at binds to a part of it.
    explicit WildDump(const char* id)
        : KitDump(id, {write_moves, write_items, write_species, write_trainers, write_places,
                       write_encounters}),
          at(layout->wild_encounters) {}

    /// What a fishing group catches with a rod.
    int rod(int group, int rod) const {
        // A group takes 7 bytes: a chance, then three rod pointers of two bytes. Group 1, rod 2
        // therefore has its pointer at 7 + 1 + 4 = 12. The pointer carries no bank, so the bank of
        // the group table is used, and the rod lists have to lie in that same bank.
        return rom().near_pointer(at.fish_groups + group * 7 + 1 + rod * 2,
                                  RomFile::bank_of(at.fish_groups));
    }

    // A reference into the layout, not a copy: an edit made through layout shows here too, but
    // giving the dump another layout object would leave this on the old one.
    const Gen2Layout::LayoutProfile::WildEncounters& at;
};

TEST(EncounterChecks, EachTableFindsItsOwnFault) {
    const WildDump dump("belvan");
    const auto& at = dump.at;
    // Rod entries take 3 bytes: threshold, species, level. A species of 0 turns the third byte
    // into the number of a time group, so below {0, 22} fails as a group, while {0, 21} is a valid
    // one and fails only at the anchor.
    const int shore = dump.rod(0, 0), pond = dump.rod(1, 2);
    // Pointer entry 1 leads to what the messages call contestant 0. Two bytes open the record and
    // each placing takes three more, so placing 1 begins at 2 + 3 = 5.
    const int contestant = dump.behind(at.bug_contestants, 1);
    const auto check = verify_encounters;
    // A row gives the check, the offset, the bytes to put there and the message due. A grass
    // record has 47 bytes: 2 for the map, 3 rates, and 3 times of day with 7 slots of 2 bytes. The
    // third time starts at 2 + 3 + 28 = 33 and its slot 3 lies 6 further, level first, so 101 and
    // 252 are one above the highest level and species. With 61 records, the end mark is at 61 *
    // 47. Map {2, 1} is a valid one, so only the anchor can catch it.
    expect_faults(
        dump,
        {
            {check,
             at.grass_quessaly,
             {27},
             "Wild encounter table grass_quessaly names invalid map 27/2."},
            {check,
             at.grass_quessaly,
             {2, 1},
             "Wild encounter table grass_quessaly has unexpected map anchors."},
            {check,
             at.grass_quessaly + 47,
             {3, 2},
             "Wild encounter table grass_quessaly repeats map 3:2."},
            {check, at.grass_quessaly + 33 + 6, {101}, "Invalid grass_quessaly slot 3 on map 3:2."},
            {check, at.grass_quessaly + 33 + 7, {252}, "Invalid grass_quessaly slot 3 on map 3:2."},
            {check,
             at.grass_quessaly + 60 * 47,
             {255},
             "Wild encounter table grass_quessaly has 60 records, expected 61."},
            {check,
             at.grass_quessaly + 61 * 47,
             {1},
             "Wild encounter table grass_quessaly exceeds its verified count."},
            {check, at.grass_durnholt + 47, {3, 2}, "Duplicate grass_durnholt encounter map 3:2."},
            {check, at.water_quessaly + 3, {0}, "Invalid water_quessaly slot 0 on map 3:22."},
            {check,
             at.swarm_water,
             {3, 48},
             "Wild encounter table swarm_water has unexpected map anchors."},

            {check, at.fish_groups + 7, {0}, "Fishing group 1 has an invalid chance."},
            {check, at.fish_groups + 9, {0x3F}, "Fishing group 1 has an invalid rod pointer."},
            {check, pond + 3, {50}, "Fishing group 1 rod 2 has unsorted thresholds."},
            {check, shore + 2, {9}, "Fishing table has an unexpected Shore Old anchor."},
            {check, shore + 1, {0, 22}, "Fishing group 0 rod 0 has an invalid time group."},
            {check, shore + 1, {0, 21}, "Fishing table has an unexpected Shore Old anchor."},
            {check, dump.rod(0, 1), {88}, "Fishing table has an unexpected Shore Good anchor."},

            {check, at.roam_maps + 2, {5}, "Roaming map 0 has an invalid connection count."},
            {check, at.roam_maps + 7, {1}, "Roaming map 0 has no row terminator."},
            {check, at.roam_maps, {24, 4}, "Roaming map table has unexpected anchors."},
            {check,
             at.roam_maps + 15 * 8,
             {255},
             "Roaming map table ended before its verified count."},
            {check, at.roam_maps + 16 * 8, {0}, "Roaming map table has no sentinel."},

            {check, at.tree_maps + 2, {2}, "Treemon map table has unexpected anchors."},
            {check,
             at.tree_maps + 34 * 3,
             {1},
             "Treemon tree map table exceeds its verified count."},
            {check, at.rock_maps, {255}, "Treemon rock map table has 0 rows, expected 4."},
            {check, at.rock_maps + 2, {1}, "Rock treemon map table has unexpected anchors."},
            {check, dump.behind(at.treemon_sets, 0), {255}, "Treemon set 0 has an empty table."},
            {check,
             dump.behind(at.treemon_sets, 0),
             {101},
             "Treemon set 0 has an invalid percentage."},
            {check, at.treemon_sets + 1, {0x80}, "Treemon set 0 has an invalid pointer."},

            {check,
             at.bug_contest_mons + 4,
             {255},
             "ContestMons row 1 ends the table in the wrong place."},
            {check, at.bug_contest_mons + 6, {19}, "ContestMons row 1 is out of range."},
            {check,
             at.bug_contest_mons + 2,
             {8},
             "ContestMons first row does not match the source."},
            {check,
             at.bug_contestants + 3,
             {0x80},
             "BugContestantPointers entry 1 is not a banked pointer."},
            {check, contestant + 5, {0}, "Bug contestant 0 placing 1 is out of range."},
            {check, contestant + 3, {0}, "Bug contestant first record does not match the source."},
        });

    // The sleepers are the third edition's.
    const WildDump third("quenloe");
    // The value 255 ends such a list, so as its first byte it leaves the list empty.
    expect_faults(
        third, {{check, third.at.asleep_treemons.day, {255}, "Asleep treemon list day is empty."},
                {check,
                 third.at.asleep_treemons.nite,
                 {252},
                 "Asleep treemon list nite names an invalid species."}});
}

TEST(EncounterReader, TakesTablesThatAreEmptyOrShared) {
    // Not const, since the swarm offset is moved further down.
    WildDump dump("quenloe");
    // No swarm ever comes by water there, and rocks hide no rare ones.
    const Record section = read_encounters(dump.rom(), *dump.layout).section;
    EXPECT_TRUE(record_of(section, "swarm_water").empty());
    EXPECT_TRUE(
        list_of(as_record(list_of(record_of(section, "treemons"), "sets").at(7)), "rare").empty());

    // An offset may say where the empty table lies; then it must be empty.
    dump.layout->wild_encounters.swarm_water = dump.at.swarm_grass;
    // The offset now points at a table with records, so a map stands where the end mark of an
    // empty table is due.
    EXPECT_EQ(read_encounters(dump.rom(), *dump.layout).message,
              "Empty wild encounter table swarm_water is not terminated.");
    // The layout is blank here, so the edition named in the message can only come from the ROM.
    EXPECT_EQ(read_encounters(dump.rom(), Gen2Layout::LayoutProfile()).message,
              "No wild encounter layout for quenloe.");
}

TEST(EncounterImport, ReadsBackWhatTheCountryTells) {
    constexpr LayoutCheck CHECKS[] = {{"verify_encounters", verify_encounters}};
    constexpr ImportStep STEPS[] = {{"import_encounters", import_encounters}};
    using enum WildMethod;
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        // id is a plain pointer, and == on it would compare addresses instead of text.
        const bool third = std::string_view(id) == "quenloe";
        // The dump is a temporary that is gone after this statement, so the game has to stand on
        // its imported data alone.
        const TestGame game = WildDump(id).imported({CHECKS, STEPS, {}});

        const EncounterData& encounters = game->encounters();
        const WildTable& road = encounters.wild_table(GRASS, {24, 3});
        EXPECT_EQ(road.rates, (std::vector{25, 25, 30}));
        EXPECT_EQ(road.region, "quessaly");
        // Index 2 is the third time of day, the one that begins at byte 33 of a record.
        EXPECT_EQ(road.slots_at(2).size(), 7u);
        EXPECT_EQ(road.slots_at(2).at(0), (WildMon{3, 12}));
        EXPECT_EQ(encounters.wild_table(SURF, {24, 4}).slots_at(0),
                  (std::vector<WildMon>{{8, 24}, {7, 129}, {9, 120}}));
        // Of these, 61 are in grass_quessaly, which leaves 30 for grass_durnholt, as no map may
        // stand in both.
        EXPECT_EQ(encounters.wild_maps(GRASS).size(), 91u);
        EXPECT_EQ(encounters.wild_maps(SWARM_GRASS).size(), third ? 2u : 4u);

        const FishingGroup& shore = encounters.fishing_group(1);
        EXPECT_EQ(shore.rods[0].at(0).mon, (WildMon{10, 129}));
        EXPECT_EQ(shore.rods[0].at(0).threshold, 179);
        // This entry names no catch of its own but time group 1, which then yields species 120 at
        // level 20 by day and species 29 at level 22 by night.
        EXPECT_EQ(shore.rods[1].at(3).time_group, 1);
        EXPECT_EQ(encounters.fishing_time_group(1).day, (WildMon{20, 120}));
        EXPECT_EQ(encounters.fishing_time_group(1).night, (WildMon{22, 29}));

        EXPECT_EQ(encounters.roaming_mons().size(), third ? 2u : 3u);
        EXPECT_EQ(encounters.treemon_set_for_map({24, 3}), third ? 4 : 1);
        EXPECT_EQ(encounters.asleep_treemons(2),
                  third ? std::vector({12, 10, 42, 14, 23}) : std::vector<int>());
        const ContestBug bug = encounters.contest_bugs().at(1);
        EXPECT_EQ(bug.species, 14);
        EXPECT_EQ(bug.max_level, 18);
        const BugContestant& rival = encounters.bug_contestants().at(1);
        EXPECT_EQ(rival.trainer_class, 22);
        EXPECT_EQ(rival.showings.at(2).score, 237);
    }
}

} // namespace
} // namespace tavrel::Gen2Import
