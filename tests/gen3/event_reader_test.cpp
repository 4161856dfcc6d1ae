/*
 * Builds tiny dumps byte by byte and checks how a map's events and its script table are read from
 * them. one_of_each lays out a header and four lists, and the tests patch copies of it and read
 * them under several editions, because the edition decides what some bytes mean. A map is accepted
 * or refused as a whole: one unsound event leaves no result. Script addresses that were found come
 * back through a separate vector.
 */
#include "game/gen3/importer/world/event_reader.h"

#include <gtest/gtest.h>

#include "game/gen3/layout/layout_fields.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace RomRegistry;

// The lists are, in order, objects, warps, coords and backgrounds. Their counts and pointers in
// the header follow the same order.
constexpr int SCRIPT = 0x101, LISTS[] = {0x40, 0x60, 0x80, 0xA0};

/// One event of each kind; the people's script lies at an odd place.
SketchedDump one_of_each() {
    SketchedDump dump(0x200);
    // The header is four counts of one byte and four pointers from offset 4, 20 bytes in all. That
    // is why a zeroed dump of 20 bytes can be read below and one of 19 cannot.
    dump.put(0, {1, 1, 1, 1});
    for (int i = 0; i < 4; ++i) {
        dump.point(4 + 4 * i, LISTS[i]);
    }
    // Words have their low byte first: 0xFE 0xFF is x = -2. In 0x21 the low half is the range in
    // x, 1, and the high half the range in y, 2. The script pointer follows at 16 and the flag at
    // 20.
    dump.put(LISTS[0], {7, 9, 0, 0, 0xFE, 0xFF, 3, 0, 3, 11, 0x21, 0, 1, 0, 4, 0});
    dump.point(LISTS[0] + 16, SCRIPT);
    dump.put_word(LISTS[0] + 20, 0x123);
    // The last two bytes are the destination. 127, 127 is accepted here while 126, 127 is refused
    // further down, so it is a special value and not an ordinary map.
    dump.put(LISTS[1], {4, 0, 5, 0, 1, 2, 127, 127});
    dump.put(LISTS[2], {0xFF, 0xFF, 2, 0, 3, 0, 0x34, 0x12, 5, 0});
    dump.put(LISTS[3], {0xFF, 0xFF, 1, 0, 0, 8, 0, 0, 6, 0, 0, 0});
    return dump;
}

std::optional<Record> events_of(const SketchedDump& dump, std::string_view id,
                                std::vector<int>* scripts = nullptr) {
    // read_events wants a vector to fill, so callers that do not care about scripts get this one.
    std::vector<int> unused;
    return read_events(dump.rom(id), Gen3Layout::blank_profile(id), 0, scripts ? *scripts : unused);
}

// Looks at the first event of a kind. -200 means that the map was refused and -100 that the event
// has no such number; neither is expected anywhere, so a failure shows which it was.
std::int64_t number_in(const std::optional<Record>& events, const char* kind, const char* key) {
    return events ? int_of(as_record(value_at(list_of(*events, kind), 0)), key, -100) : -200;
}

TEST(Gen3Events, AreReadByTheRulesOfTheirEdition) {
    const SketchedDump dump = one_of_each();
    std::vector<int> scripts;
    const auto events = events_of(dump, FALVIK, &scripts);
    ASSERT_TRUE(events);
    const Record person{{"local_id", 7},
                        {"graphics_id", 9},
                        {"kind", 0},
                        {"x", -2},
                        {"y", 3},
                        {"elevation", 3},
                        {"movement_type", 11},
                        {"movement_range_x", 1},
                        {"movement_range_y", 2},
                        {"trainer_type", 1},
                        {"trainer_sight_or_berry_tree_id", 4},
                        {"script_offset", SCRIPT},
                        {"flag", 0x123}};
    EXPECT_EQ(value_at(list_of(*events, "objects"), 0), Value(person));
    EXPECT_EQ(scripts, std::vector{SCRIPT}); // the others have none
    // The same bytes 0xFF 0xFF are signed for Falvik's coords but unsigned for its backgrounds,
    // and unsigned for Hadrune's coords below.
    EXPECT_EQ(number_in(events, "coords", "x"), -1);
    EXPECT_EQ(number_in(events, "coords", "variable"), 0x1234);
    EXPECT_EQ(number_in(events, "backgrounds", "x"), 65535);
    EXPECT_EQ(number_in(events, "backgrounds", "secret_base_id"), 6);

    SketchedDump hawe = dump;
    // Byte 5 is the kind, and 6 makes this a hidden item. Of the last two bytes Hadrune takes 9 as
    // the id and 0x83 without its top bit, 3, as the quantity; Thessol reads both as the single id
    // 0x8309.
    hawe.put(LISTS[3] + 5, {6, 0, 0, 13, 0, 9, 0x83});
    const auto others = events_of(hawe, HADRUNE);
    EXPECT_EQ(number_in(others, "coords", "x"), 65535);
    EXPECT_EQ(number_in(others, "backgrounds", "hidden_item_id"), 9);
    EXPECT_EQ(number_in(others, "backgrounds", "quantity"), 3);
    EXPECT_EQ(number_in(events_of(hawe, THESSOL), "backgrounds", "hidden_item_id"), 0x8309);

    EXPECT_EQ(events_of(SketchedDump(20), FALVIK)->size(), 4U); // whose lists are never looked at
}

TEST(Gen3Events, ABrokenEventRefusesItsMap) {
    struct Case {
        const char* what;
        std::string_view id;
        int at;
        std::initializer_list<int> bytes;
        bool sound;
    };
    // Each case overwrites the bytes at `at`. Offset 18 is the third byte of the script pointer,
    // so a 1 there moves the script by 0x10000, far past the 0x200 bytes of the dump. Offset 8 is
    // the low byte of the warps' pointer, and 200 objects of 24 bytes need 4800.
    const Case cases[] = {
        {"an object of another kind", FALVIK, LISTS[0] + 2, {1}, false},
        {"a clone outside of Hadrune", FALVIK, LISTS[0] + 2, {255}, false},
        {"a clone of somebody in 0:1", HADRUNE, LISTS[0] + 12, {1, 0, 0, 0}, true},
        {"a script outside of the dump", FALVIK, LISTS[0] + 18, {1}, false},
        {"a warp to nowhere", FALVIK, LISTS[1] + 6, {255, 255}, true},
        {"a warp to no map", FALVIK, LISTS[1] + 6, {126, 127}, false},
        {"a warp to a map", FALVIK, LISTS[1] + 6, {53, 0}, true},
        {"a secret base where there are none", HADRUNE, LISTS[3] + 8, {6, 0, 0, 0}, false},
        {"a list at an odd place", FALVIK, 8, {0x61}, false},
        {"more than the dump holds", FALVIK, 0, {200}, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SketchedDump dump = one_of_each();
        // Hadrune refuses the secret base that one_of_each contains, so it is cleared first, or
        // every Hadrune case would fail for that reason. The case's own bytes go in last and may
        // put it back.
        dump.put(LISTS[3] + 8, {c.id == HADRUNE ? 0 : 6});
        if (c.at == LISTS[0] + 12) {
            // The target bytes of a clone matter only when the object's kind is 255.
            dump.put(LISTS[0] + 2, {255});
        }
        dump.put(c.at, c.bytes);
        EXPECT_EQ(events_of(dump, c.id).has_value(), c.sound);
    }
    EXPECT_FALSE(events_of(SketchedDump(19), FALVIK));
}

TEST(Gen3Events, MapScriptsEndWhereTheirListDoes) {
    SketchedDump dump(0x100);
    // A row is a type and a pointer, five bytes without padding, so rows start at 1 and 6 and the
    // zero at 11 ends the list. Type 2 points to a table of conditions instead, which ends at a
    // zero variable.
    dump.put(1, {3});
    dump.point(2, 0xFF);
    dump.put(6, {2});
    dump.point(7, 0x20);
    dump.put(0x20, {0x12, 0x40, 1, 0});
    dump.point(0x24, 0x33);
    // Holds the dump by reference, so later calls see the patches made in between.
    const auto read = [&](std::string_view id, int offset) {
        std::vector<int> scripts;
        const auto rows =
            read_map_scripts(dump.rom(id), Gen3Layout::blank_profile(id), offset, scripts);
        return rows ? std::optional(std::pair(*rows, scripts)) : std::nullopt;
    };
    const auto rows = read(FALVIK, 1);
    ASSERT_TRUE(rows);
    const List expected{
        Record{{"type", 3}, {"script_offset", 0xFF}},
        Record{{"type", 2},
               {"table_offset", 0x20},
               {"conditions",
                List{Record{{"variable", 0x4012}, {"value", 1}, {"script_offset", 0x33}}}}}};
    EXPECT_EQ(rows->first, expected);
    EXPECT_EQ(rows->second, (std::vector{0xFF, 0x33}));

    // Both pointers now lead to offset 0. The rows are still accepted, but no script is reported
    // for them.
    dump.point(2, 0);
    dump.point(0x24, 0);
    EXPECT_TRUE(read(FALVIK, 1)->second.empty()) << "the dump's first byte is no script";

    EXPECT_TRUE(read(FALVIK, 0)->first.empty());
    EXPECT_TRUE(read(FALVIK, 0xFF)->first.empty()); // its end is the dump's last byte
    // Type 7 is known to Thessol but not to Falvik, where it refuses the whole list.
    dump.put(6, {7});
    EXPECT_FALSE(read(FALVIK, 1));
    EXPECT_TRUE(read(THESSOL, 1));
    // A 1 in the last byte opens a row whose pointer would lie beyond the dump.
    dump.put(0xFF, {1});
    EXPECT_FALSE(read(FALVIK, 0xFF));
}

} // namespace
} // namespace tavrel::Gen3Import
