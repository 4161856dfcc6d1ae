/*
 * Composes third-generation cartridges and reads them back with the importer's own readers for
 * maps, encounters and scripts. Further tests look for layout tables that were left blank, compare
 * the encoding of a text byte by byte, and expect a text that cannot be written or an overlap of
 * tables to fail the composition.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/gen3/importer/world/encounter_reader.h"
#include "game/gen3/importer/world/map_reader.h"
#include "game/gen3/importer/world/script_reader.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

using namespace Gen3Import;

/// One edition of each kind: the program reads whatever happens on their maps.
TEST(Gen3Cartridge, MapsAndScriptsCanBeRead) {
    for (const char* id : {"pellisk", "hadrune", "thessol"}) {
        SCOPED_TRACE(id);
        ComposedCartridge cartridge = compose_gen3(id);
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        EditionFacts facts;
        // The facts of the cartridge must be added before for_id() runs, since it finds the layout
        // with their help.
        facts.add(id, cartridge.facts);
        const auto found = Gen3Layout::for_id(id, facts);
        ASSERT_TRUE(found.ok) << found.message;
        const Gen3Layout::LayoutProfile& layout = *found.profile;
        const RomFile rom = RomFile::from_bytes(std::move(cartridge.dump), id);

        Record maps;
        // read_map() is handed this list for each map, and read_scripts() then starts from what it
        // holds, so all maps must be read first.
        std::vector<int> beginnings;
        for (int group = 0; group < std::ssize(layout.map_group_sizes); ++group) {
            for (int number = 0; const int header : read_map_group(rom, layout, group)) {
                const auto map = read_map(rom, layout, group, number, header, beginnings);
                ASSERT_TRUE(map) << map_key(group, number);
                // The number advances here, after its last use for this map, so it follows the
                // order of the headers in the group.
                maps[map_key(group, number++)] = map->row;
            }
        }
        EXPECT_TRUE(read_encounters(rom, layout, maps));
        ScriptsRead scripts;
        LongStep reading = read_scripts(rom, layout, beginnings, scripts);
        // The reading proceeds in steps, and scripts is complete once go_on() returns false.
        while (reading.go_on()) {
        }
        EXPECT_TRUE(scripts.ok) << scripts.message;
        EXPECT_GT(scripts.instructions.size(), 100u);
    }
}

TEST(Gen3Cartridge, NoTableOfTheLayoutIsForgotten) {
    for (const char* id : {"pellisk", "wenthal", "thessol"}) {
        const ComposedCartridge cartridge = compose_gen3(id);
        Gen3Layout::LayoutProfile layout = Gen3Layout::blank_profile(id);
        for (const LayoutField& field : Gen3Layout::fields_of(layout)) {
            constexpr int LARGEST_COUNT = 1000, LOOKED_AT = 64;
            // Fields up to 1000 are taken for counts and skipped; larger ones are taken as offsets
            // into the dump, where the first 64 bytes must not all be zero.
            if (field.known > LARGEST_COUNT) {
                const auto table = cartridge.dump.begin() + field.known;
                EXPECT_TRUE(std::any_of(table, table + LOOKED_AT, [](int byte) { return byte; }))
                    << id << ": " << field.path;
            }
        }
    }
}

TEST(Gen3Cartridge, TextsHaveTheirOwnLetters) {
    Gen3Kit kit("falvik");
    // In order: "A", "b", the space, "1", "!" and the line break take one byte each, <PLAYER>
    // takes the two bytes FD 01, and FF ends the string.
    EXPECT_EQ(kit.string("Ab 1!\n<PLAYER>"),
              (Bytes{0xBB, 0xD6, 0x00, 0xA2, 0xAB, 0xFE, 0xFD, 0x01, 0xFF}));
    kit.string("50 $");
    // The call to string() does not fail by itself; the kit keeps the fault until compose().
    EXPECT_FALSE(kit.compose().ok);
}

/// Tables lie where every dump has them, so none may be longer than it is there.
TEST(Gen3Cartridge, TablesThatOverlapFailIt) {
    Gen3Kit kit("falvik");
    // These 441 * 4 = 1764 bytes run into the place of front_pics, and the message must name
    // front_coords.
    kit.place_table("front_coords", Bytes(441 * 4));
    kit.place_table("front_pics", Bytes(8));
    EXPECT_NE(kit.compose().message.find("table.front_coords"), std::string::npos);
}

} // namespace
} // namespace tavrel
