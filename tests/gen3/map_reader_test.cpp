/*
 * Draws small dumps byte by byte and checks what the map and encounter readers make of them.
 * small_map and wild_rows each lay out one sound dump. The tests compare the records read from it,
 * then spoil a few bytes in a fresh one and expect no answer at all, since one bad part refuses
 * the whole. The same bytes can mean different things by edition, which is why read takes an id.
 */
#include "game/gen3/importer/world/map_reader.h"

#include <gtest/gtest.h>

#include "game/gen3/importer/world/encounter_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace RomRegistry;

constexpr int HEADER = 0, LAYOUT = 0x20, EVENTS = 0x40, LINKS = 0x60, LINK = 0x68, BORDER = 0x80,
              BLOCKS = 0x90, TILESET = 0xA0;

/// A map of three by two cells with a neighbour.
SketchedDump small_map() {
    SketchedDump dump(0x100);
    dump.point(HEADER, LAYOUT);
    dump.point(HEADER + 4, EVENTS);
    dump.point(HEADER + 12, LINKS);
    // Words are little-endian, so 0x34, 1 is music 0x134. Falvik reads the 7 at byte 25 as its
    // escape rope, and Hadrune reads the 0xFE at byte 26 as the signed floor -2.
    dump.put(HEADER + 16, {0x34, 1, 5, 0, 88, 1, 2, 3, 1, 7, 0xFE, 9});
    dump.put(LAYOUT, {3, 0, 0, 0, 2, 0, 0, 0});
    dump.point(LAYOUT + 8, BORDER);
    dump.point(LAYOUT + 12, BLOCKS);
    dump.point(LAYOUT + 16, TILESET);
    dump.point(LAYOUT + 20, TILESET);
    // Hadrune takes the size of the border from these two bytes and gets height 3. Falvik pays
    // them no heed and answers 2.
    dump.put(LAYOUT + 24, {1, 3});
    dump.put(LINKS, {1, 0, 0, 0});
    dump.point(LINKS + 4, LINK);
    // Direction 3, the signed word 0xFFFFFFFE for offset -2, then group 0 and number 4.
    dump.put(LINK, {3, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0xFF, 0, 4});
    return dump;
}

std::optional<MapRead> read(const SketchedDump& dump, std::string_view id) {
    std::vector<int> scripts;
    return read_map(dump.rom(id), Gen3Layout::blank_profile(id), 0, 3, HEADER, scripts);
}

TEST(Gen3Maps, AreReadByTheRulesOfTheirEdition) {
    const SketchedDump dump = small_map();
    const auto map = read(dump, FALVIK);
    ASSERT_TRUE(map);
    EXPECT_EQ(int_of(map->row, "music"), 0x134);
    EXPECT_EQ(int_of(map->row, "width"), 3);
    EXPECT_EQ(int_of(map->row, "border_height"), 2);
    EXPECT_EQ(int_of(map->row, "escape_rope"), 7);
    EXPECT_EQ(map->layout.blocks.size(), 12U);
    EXPECT_EQ(list_of(map->row, "connections"),
              (List{Record{{"direction", 3}, {"offset", -2}, {"group", 0}, {"number", 4}}}));

    const auto others = read(dump, HADRUNE);
    ASSERT_TRUE(others);
    EXPECT_EQ(int_of(others->row, "border_height"), 3);
    EXPECT_EQ(int_of(others->row, "floor_number"), -2);
    EXPECT_TRUE(flag_of(others->row, "allow_cycling"));
    EXPECT_TRUE(flag_of(others->row, "show_map_name"));
    // The same header bytes allow cycling in Hadrune but not in Thessol.
    EXPECT_FALSE(flag_of(read(dump, THESSOL)->row, "allow_cycling", true));
}

TEST(Gen3Maps, ABrokenPartRefusesTheMap) {
    struct Case {
        const char* what;
        int at;
        std::initializer_list<int> bytes;
        bool sound = false;
    };
    // A null pointer means no connections, but a list that is there must not be empty. Width 255
    // asks for 255 * 2 * 2 = 1020 bytes in a dump of 256. LAYOUT + 19 is the top byte of a tileset
    // pointer, and clearing it leaves 0xA0, which is no cartridge address. The map scripts'
    // pointer, 0x08000100, lands exactly on the end of the dump.
    const Case cases[] = {
        {"no connections", HEADER + 12, {0, 0, 0, 0}, true},
        {"none in a list", LINKS, {0}},
        {"a seventh direction", LINK, {7}},
        {"a neighbour that is no map", LINK + 8, {0, 54}},
        {"no width", LAYOUT, {0}},
        {"far too high", LAYOUT + 4, {0, 0x80}},
        {"more cells than the dump has", LAYOUT, {255}},
        {"an odd place for blocks", LAYOUT + 12, {BLOCKS + 1}},
        {"no tileset", LAYOUT + 19, {0}},
        {"map scripts outside", HEADER + 8, {0, 1, 0, 8}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SketchedDump dump = small_map();
        dump.put(c.at, c.bytes);
        EXPECT_EQ(read(dump, FALVIK).has_value(), c.sound);
    }
    SketchedDump narrow = small_map();
    // A border width of 0 counts only in an edition that reads it, so Hadrune is asked.
    narrow.put(LAYOUT + 24, {0});
    EXPECT_FALSE(read(narrow, HADRUNE));
}

constexpr int ROWS = 0, LAND = 0x50, WATER = 0x58, SLOTS = 0x60, NUMBERS = 0x100;

/// The first of two rows of map 0:1 has land and water, the second water and fish.
SketchedDump wild_rows() {
    SketchedDump dump(0x200);
    // A row takes 20 bytes: group and number, then pointers to land at byte 4, water at 8 and fish
    // at 16. The second row therefore starts at 20 and the end row at 40.
    dump.put(ROWS, {0, 1});
    dump.point(ROWS + 4, LAND);
    dump.point(ROWS + 8, WATER);
    dump.put(ROWS + 20, {0, 1});
    dump.point(ROWS + 28, WATER);
    dump.point(ROWS + 36, WATER);
    dump.put(ROWS + 40, {255, 255});
    dump.put(LAND, {21});
    dump.point(LAND + 4, SLOTS);
    dump.put(WATER, {4});
    dump.point(WATER + 4, SLOTS);
    for (int slot = 0; slot < 12; ++slot) {
        dump.put(SLOTS + 4 * slot, {9, 5, 2, 0}); // no order between the levels is asked for
    }
    // The table starts with species 1, so species 2 has its number at NUMBERS + 2. Species 3 has
    // none, which a broken case below relies on.
    dump.put_word(NUMBERS + 2, 25);
    return dump;
}

std::optional<Record> read_wild(const SketchedDump& dump) {
    Gen3Layout::LayoutProfile layout = Gen3Layout::blank_profile(FALVIK);
    layout.wild_headers = ROWS;
    // The count leaves out the end row, which must still follow.
    layout.wild_header_count = 2;
    layout.species_to_national = NUMBERS;
    return read_encounters(dump.rom(FALVIK), layout, Record{{"0:1", Record()}});
}

TEST(Gen3Encounters, HaveAVariantForEachRowOfTheirMap) {
    const auto wild = read_wild(wild_rows());
    ASSERT_TRUE(wild);
    // The return type is spelled out because a deduced one would copy the list, and good below
    // would then refer into a copy that is gone.
    const auto variants = [&](const char* method) -> const List& {
        return list_of(record_of(*wild, method), "0:1");
    };
    ASSERT_EQ(variants("land").size(), 2U);
    EXPECT_EQ(int_of(as_record(variants("land")[0]), "rate"), 21);
    // A row without land still gets an empty record, which keeps a variant's index equal to its
    // row. A method that no row has, such as rock_smash, stays empty altogether.
    EXPECT_EQ(variants("land")[1], Value(Record()));
    EXPECT_EQ(variants("water")[0], variants("water")[1]);
    EXPECT_EQ(variants("old_rod")[0], Value(Record()));
    const List& good = list_of(as_record(variants("good_rod")[1]), "slots");
    ASSERT_EQ(good.size(), 3U);
    EXPECT_EQ(
        good[0],
        Value(Record{
            {"slot", 2}, {"min_level", 9}, {"max_level", 5}, {"species", 25}, {"chance", 60}}));
    EXPECT_TRUE(record_of(*wild, "rock_smash").empty());
}

TEST(Gen3Encounters, ABrokenRowRefusesAll) {
    struct Case {
        const char* what;
        int at, byte;
    };
    const Case cases[] = {
        {"a map that was not read", ROWS + 1, 2},
        {"no end", ROWS + 41, 0},
        {"a rate above 100", LAND, 101},
        {"level 0", SLOTS, 0},
        {"level 101", SLOTS + 1, 101},
        {"a species without a number", SLOTS + 2, 3},
        {"slots at an odd place", LAND + 4, 0x61},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SketchedDump dump = wild_rows();
        dump.put(c.at, {c.byte});
        EXPECT_FALSE(read_wild(dump));
    }
}

} // namespace
} // namespace tavrel::Gen3Import
