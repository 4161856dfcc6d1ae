/*
 * Checks what SpriteTables and read_movement_types() take from a dump and what they refuse. A test
 * writes pointers, counts and sizes into a SketchedDump, turns it into a RomFile and reads it
 * under a blank layout. SpriteTables keeps state between calls, so tests that ask one reader more
 * than once depend on the order of their calls.
 */
#include <gtest/gtest.h>

#include "game/gen3/importer/world/object_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace Gen3Layout;

constexpr int TABLE = 0, OTHER_TABLE = 256, SEQUENCE = 64, DATA = 1024;

TEST(SpriteTables, SequencesEndWhereTheyShould) {
    // The length includes the closing word: 0x0000FFFF as the second word gives 2, and the 7
    // behind it is left out. Both jumps stand at index 2, where a high half of 2 is accepted and
    // one of 3 refused.
    const struct {
        const char* what;
        std::vector<std::uint32_t> words;
        std::size_t length; ///< 0: refused
    } cases[] = {
        {"an end", {0x00100003, 0x0000FFFF, 7}, 2},
        {"a jump back", {1, 2, 0x0002FFFE}, 3},
        {"a jump ahead", {1, 2, 0x0003FFFE}, 0},
        {"a word with a high byte", {0x01000001, 0xFFFF}, 0},
        {"no end within 64 words", {}, 0},
    };
    const LayoutProfile layout = blank_profile("falvik");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Unwritten bytes are zero, so the table ends after its one pointer. The 64 words from 64
        // to 320 fit into the dump, so the empty case fails for want of an end, not of bytes.
        SketchedDump dump(512);
        dump.point(TABLE, SEQUENCE);
        for (std::size_t i = 0; i < c.words.size(); ++i) {
            dump.put_address(SEQUENCE + 4 * static_cast<int>(i), c.words[i]);
        }
        const RomFile rom = dump.rom("falvik");
        const auto anims = SpriteTables(rom, layout).read_anims(TABLE);
        ASSERT_EQ(anims.size(), c.length > 0 ? 1U : 0U);
        EXPECT_EQ(c.length > 0 ? anims[0].size() : 0, c.length);
    }
}

TEST(SpriteTables, TogetherHaveAnEnd) {
    // 62,500 pointers lead to one sequence of 64 words, together exactly 4,000,000. The first call
    // uses that up, so the same reader then gives nothing even for the single entry at END - 4.
    constexpr int LONGEST = 64, ENTRIES = 4'000'000 / LONGEST, END = 4 * ENTRIES;
    SketchedDump dump(END + 4 + 4 * LONGEST);
    for (int entry = 0; entry < ENTRIES; ++entry) {
        dump.point(4 * entry, END + 4);
    }
    dump.put_address(END + 4 * LONGEST, 0xFFFF);
    const LayoutProfile layout = blank_profile("falvik");
    const RomFile rom = dump.rom("falvik");
    SpriteTables tables(rom, layout);
    EXPECT_EQ(tables.anims(0).size(), ENTRIES) << "one may be as long as all";
    EXPECT_TRUE(tables.anims(END - 4).empty());
}

TEST(SpriteTables, ImagesAreReadOnForWhoNeedsMore) {
    SketchedDump dump(2048);
    for (int i = 0; i < 4; ++i) {
        dump.point(TABLE + 8 * i, DATA + i);
        dump.put_word(TABLE + 8 * i + 4, i < 3 ? 32 : 0);
    }
    dump.point(OTHER_TABLE, DATA);
    dump.put_word(OTHER_TABLE + 4, 64);
    const LayoutProfile layout = blank_profile("falvik");
    const RomFile rom = dump.rom("falvik");
    SpriteTables tables(rom, layout);
    // The second argument is the highest image number wanted: 0 gives one image, 1 reads on to
    // two, and 9 stops at the fourth entry, whose size is 0.
    EXPECT_EQ(tables.images(TABLE, 0).size(), 1U);
    EXPECT_EQ(tables.images(TABLE, 1).size(), 2U);
    EXPECT_EQ(tables.images(TABLE, 9).size(), 3U) << "an image without a size ends the table";
    EXPECT_EQ(tables.image_bytes().at(DATA).size(), 32U);
    tables.images(OTHER_TABLE, 0);
    EXPECT_EQ(tables.image_bytes().at(DATA).size(), 64U) << "of two runs the longer one";
}

TEST(SpriteTables, PartsLieCloserTogetherInLaterEditions) {
    for (const char* id : {"falvik", "thessol"}) {
        SCOPED_TRACE(id);
        SketchedDump dump(512);
        dump.put(TABLE, {1});
        dump.point(TABLE + 4, SEQUENCE);
        // With two bytes to a coordinate, x is 0xFFFE = -2 and y is 0x0002 = 2. With one byte
        // each, they are 0xFE = -2 and 0xFF = -1.
        dump.put(SEQUENCE, {0xFE, 0xFF, 2, 0, 0x15, 0x80});
        const LayoutProfile layout = blank_profile(id);
        const RomFile rom = dump.rom(id);
        SpriteTables tables(rom, layout);
        ASSERT_TRUE(tables.keep_subsprites(TABLE));
        Record members;
        tables.store(members);
        const Value& part = members["subsprite_tables"].at("0").at(0).at(0);
        const bool is_wide = layout.group == Gen3Group::FP;
        EXPECT_EQ(part.at("x"), -2);
        EXPECT_EQ(part.at("y"), is_wide ? 2 : -1);
        EXPECT_EQ(part.at("tile_offset"), is_wide ? 1 : 0);

        dump.put(TABLE + 8, {1});
        const RomFile broken = dump.rom(id);
        EXPECT_FALSE(SpriteTables(broken, layout).keep_subsprites(TABLE)) << "parts, but no list";
    }
}

TEST(ObjectReader, MovementTypesHaveTheirBounds) {
    LayoutProfile layout = blank_profile("falvik");
    layout.movement_types = 0;
    SketchedDump dump(2 * static_cast<std::size_t>(layout.movement_type_count));
    dump.put(5, {1});
    // The facings lie behind the bytes for ranged, one of each per type, so type 5 has its facing
    // at movement_type_count + 5.
    dump.put(layout.movement_type_count + 5, {4});
    Record members;
    ASSERT_TRUE(read_movement_types(dump.rom("falvik"), layout, members).ok);
    EXPECT_EQ(list_of(members, "movement_types")[5], (Record{{"ranged", true}, {"facing", 4}}));
    dump.put(layout.movement_type_count + 5, {5});
    EXPECT_FALSE(read_movement_types(dump.rom("falvik"), layout, members).ok);
}

} // namespace
} // namespace tavrel::Gen3Import
