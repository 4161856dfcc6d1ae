/*
 * Builds a tiny cartridge dump by hand and checks what read_map makes of it: the decoded record,
 * and the scripts and texts its hooks and events lead to. SmallMap lays down the record,
 * attributes and blocks, and a test may put hooks and events over the zeros before it calls
 * read(). The row comes back in the MapRead, but the references end up in found, which is filled
 * only once read() has run.
 */
#include "game/gen2/importer/world/map_reader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel::Gen2Import {
namespace {

using testing::ElementsAre;

constexpr int TABLE = 0x4000, RECORDS = 0x4010, ATTRIBUTES = 0x4020, BLOCKS = 0x4040,
              HOOKS = 0x4050, EVENTS = 0x4080;

/// One map of two blocks, alone in its edition. Bank 1, so that a place in the dump is its address.
struct SmallMap {
    Bytes bytes = Bytes(0x8000);
    Gen2Layout::LayoutProfile layout;
    WorldPayloads found;

    SmallMap() {
        layout.map_group_pointers = TABLE;
        layout.map_group_counts = {1};
        // 0x35 carries two values, phone_flag 3 in its high half and palette 5 in its low half.
        // Addresses are stored low byte first, so 0x20, 0x40 leads to ATTRIBUTES.
        put(RECORDS, {1, 0, 2, 0x20, 0x40, 7, 9, 0x35, 4});
        put(ATTRIBUTES, {1, 1, 2, 1, 0x40, 0x40, 1, 0x50, 0x40, 0x80, 0x40, 0});
        put(BLOCKS, {0, 1});
    }
    void put(int at, const Bytes& data) { std::ranges::copy(data, bytes.begin() + at); }

    MapRead read() {
        static constexpr std::uint8_t CODES[] = {1, 2, 3, 4, 5, 6, 7, 8};
        TilesetRead tileset;
        tileset.block_count = 2;
        tileset.collision = CODES;
        const RomFile rom = RomFile::from_bytes(bytes, "belvan");
        ReferenceCollector collector(rom, found);
        return read_map(rom, layout, 1, RECORDS, 1, {&tileset, 1}, &collector);
    }
};

std::vector<std::string> keys_of(const PayloadMap& map) {
    std::vector<std::string> keys;
    for (const auto& [key, bytes] : map.entries()) {
        keys.push_back(key);
    }
    return keys;
}

// The map is two blocks wide and one high, and a block covers two by two cells. The collision list
// thus has two rows of four, where block 1 gives 5, 6 above and 7, 8 below.
TEST(MapReader, UnderstandsARecord) {
    const MapRead map = SmallMap().read();
    ASSERT_TRUE(map.ok) << map.message;
    EXPECT_EQ(int_of(map.row, "phone_flag"), 3);
    EXPECT_EQ(int_of(map.row, "palette"), 5);
    EXPECT_EQ(int_of(map.row, "fish_group"), 4);
    // Block 0 has no ground, whatever its codes say.
    EXPECT_EQ(list_of(map.row, "collision"), List({-1, -1, 5, 6, -1, -1, 7, 8}));
    EXPECT_TRUE(list_of(map.row, "connections").empty());
}

TEST(MapReader, FollowsHooksThenEvents) {
    constexpr std::uint8_t END = 144, NO_HOUR = 255;
    constexpr int ITEM_BALL = 1, TRAINER = 2;
    SmallMap small;
    // y stands before x, and both are stored 4 too high: 2 and 1 are read as y -2 and x -3. The
    // low half of 0x21 is the x radius, and the high half of 0x90 | kind is palette 9. 255 and
    // 0xFFFF are read as -1.
    const auto person = [](int kind, std::uint8_t script, std::uint8_t script_high = 0x50) {
        return Bytes{
            3, 2,      1,           6,    0x21, NO_HOUR, 8, static_cast<std::uint8_t>(0x90 | kind),
            5, script, script_high, 0xFF, 0xFF};
    };
    Bytes events = {0, 0, 0};
    const auto add = [&](const Bytes& data) {
        events.insert(events.end(), data.begin(), data.end());
    };
    add({1, 0, 1, 3, 0, 0x20, 0x50, 0, 0});             // a step
    // Kind 5 leads to four bytes at 0x5040, which in turn hold the script's address 0x5050.
    add({2, 0, 0, 0, 0x30, 0x50, 1, 1, 5, 0x40, 0x50}); // a sign, and one that asks for an event
    add({4});
    add(person(0, 0x60));
    add(person(ITEM_BALL, 0x70));
    add(person(TRAINER, 0x80));
    add(person(TRAINER, 0x00, 0x80)); // nobody is there
    small.put(EVENTS, events);
    small.put(HOOKS, {1, 0x00, 0x50, 0, 0, 1, 2, 0x10, 0x50});
    // Fills up to 0x5080, so that a script starting in here ends at once. The next line writes
    // over a part of it and has to come later.
    small.put(0x5000, Bytes(0x80, END));
    small.put(0x5040, {7, 0, 0x50, 0x50});
    // Twelve bytes stand in front of the after_script, which therefore starts at 0x5080 + 12 =
    // 0x508C.
    small.put(0x5080, {0xFF, 0xFF, 25, 2, 0x00, 0x51, 0x10, 0x51, 0, 0, 0, 0, END});
    small.put(0x5100, {0, 0x57});
    small.put(0x5110, {0, 0x57});

    const MapRead map = small.read();
    ASSERT_TRUE(map.ok) << map.message;
    EXPECT_THAT(keys_of(small.found.scripts),
                ElementsAre("1:5000", "1:5010", "1:5020", "1:5030", "1:5040", "1:5050", "1:5060",
                            "1:5070", "1:508C"));
    EXPECT_THAT(small.found.unsearched, testing::UnorderedElementsAre("1:5040", "1:5070"));
    EXPECT_THAT(keys_of(small.found.text), ElementsAre("1:5100", "1:5110"));

    const List& people = list_of(record_of(map.row, "events"), "objects");
    EXPECT_EQ(people.at(0), Value({{"sprite", 3},
                                   {"x", -3},
                                   {"y", -2},
                                   {"movement", 6},
                                   {"x_radius", 1},
                                   {"y_radius", 2},
                                   {"hour_1", -1},
                                   {"hour_2", 8},
                                   {"palette", 9},
                                   {"object_type", 0},
                                   {"sight_range", 5},
                                   {"script", 0x5060},
                                   {"event_flag", -1}}));
    const Record& trainer = record_of(as_record(people.at(2)), "trainer");
    EXPECT_EQ(int_of(trainer, "event_flag"), -1);
    EXPECT_EQ(int_of(trainer, "trainer_id"), 2);
    EXPECT_EQ(int_of(trainer, "after_script"), 0x508C);
    // Address 0x8000 is past the end of the bank, so there is no trainer data to read, yet the
    // person is still listed.
    EXPECT_FALSE(has(as_record(people.at(3)), "trainer"));
}

} // namespace
} // namespace tavrel::Gen2Import
