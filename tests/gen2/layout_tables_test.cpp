/*
 * Tests the fixed tables and naming functions of the layout, which need neither a dump nor a
 * profile. The tests compare known entries, then walk whole ranges to show that names, tiles and
 * spawns are unique and that lookups reverse each other. Sets do most of this work: a duplicate
 * makes the set smaller than the number of entries put in. Where editions differ, a flag chooses
 * between them, and both settings are tried.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <set>

#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/gen2/layout/texts/service_texts.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/layout/world/services.h"
#include "game/gen2/layout/world/tilesets.h"

namespace tavrel::Gen2Layout {
namespace {

TEST(Gen2LayoutTables, MachinesSkipTheItemsThatAreNone) {
    struct Case {
        int item, count, number;
    };
    // Machines start at item 191, but 195 and 220 are none and take no number, so 196 is 5 and 221
    // is 29. The count limits the result: item 250 is number 58 when there are 60 machines and 0
    // when there are 57.
    const Case cases[] = {
        {190, 57, 0},  {191, 57, 1}, {194, 57, 4},  {195, 57, 0},  {196, 57, 5},
        {219, 57, 28}, {220, 57, 0}, {221, 57, 29}, {242, 57, 50}, {243, 57, 51},
        {249, 57, 57}, {250, 57, 0}, {250, 60, 58}, {252, 60, 60}, {253, 60, 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(tmhm_number_for_item(c.item, c.count), c.number) << "item " << c.item;
    }
    // The way there and back must agree for every number, so both functions have to skip the same
    // items.
    for (int number = 1; number <= 60; ++number) {
        EXPECT_EQ(tmhm_number_for_item(item_for_tmhm_number(number, 60), 60), number);
    }
    // Numbers start at 1, and one past the count gives 0 as well, which stands for no item.
    EXPECT_EQ(item_for_tmhm_number(0, 57), 0);
    EXPECT_EQ(item_for_tmhm_number(58, 57), 0);
}

TEST(Gen2LayoutTables, EveryMapHasANameOfItsOwn) {
    for (const bool quenloe : {false, true}) {
        std::set<std::string> names;
        int maps = 0;
        // Goes one group past each end and tries number 0 too, so that a name given outside the
        // real maps would upset the totals.
        for (int group = 0; group <= MAP_GROUP_COUNT + 1; ++group) {
            for (int number = 0; number <= 100; ++number) {
                const std::string name = map_name(quenloe, group, number);
                if (!name.empty()) {
                    ++maps;
                    names.insert(name);
                }
            }
        }
        EXPECT_EQ(maps, quenloe ? 388 : 368);
        EXPECT_EQ(names.size(), static_cast<std::size_t>(maps));
    }
    // Map 85 of group 3 exists in one edition only. Group 27 and number 0 show that indices beyond
    // the tables give an empty name.
    EXPECT_NE(map_name(true, 3, 85), "");
    EXPECT_EQ(map_name(false, 3, 85), "");
    EXPECT_EQ(map_name(true, 27, 1), "");
    EXPECT_EQ(map_name(true, 1, 0), "");
}

TEST(Gen2LayoutTables, TilesetsAreFoundByNumberAndByName) {
    for (const bool quenloe : {false, true}) {
        const int count = quenloe ? 36 : 28;
        for (int number = 1; number <= count; ++number) {
            // Number to name and back also proves the names unique within an edition, since a
            // second use of a name would return the number of one of the two only.
            EXPECT_EQ(tileset_number(quenloe, tileset_name(quenloe, number)), number);
        }
        EXPECT_EQ(tileset_name(quenloe, 0), "");
        EXPECT_EQ(tileset_name(quenloe, count + 1), "");
    }
    // The same number can mean different tilesets, so a number is of no use without its edition.
    EXPECT_EQ(tileset_name(true, 21), "VELLCOM_CENTER");
    EXPECT_EQ(tileset_name(false, 21), "CAVE");
    EXPECT_EQ(tileset_number(false, "BATTLE_TOWER_INSIDE"), -1);

    // The tilesets with colours of their own, in the order in which these are stored.
    const char* special[] = {"VELLCOM_CENTER", "BATTLE_TOWER_INSIDE", "ICE_PATH",
                             "HOUSE",          "RADIO_TOWER",         "MANSION"};
    // The order is part of the test: the n-th number in the table must belong to the n-th stored
    // set of colours.
    for (std::size_t i = 0; i < SPECIAL_PALETTE_TILESETS.size(); ++i) {
        EXPECT_EQ(tileset_name(true, SPECIAL_PALETTE_TILESETS[i]), special[i]);
    }
}

TEST(Gen2LayoutTables, TradersSpeakByEditionAndSet) {
    // The second argument picks the moment of the trade and the third the set of the trader. For
    // set 2 the editions use different texts at completion.
    EXPECT_EQ(trade_text_name(true, 3, 2), "complete_4");
    EXPECT_EQ(trade_text_name(false, 3, 2), "complete_3");
    // A set out of range still gets a text, 7 that of the last and -1 that of the first, while a
    // moment out of range, such as 5 or -1, gets an empty name.
    EXPECT_EQ(trade_text_name(true, 4, 7), "after_3");
    EXPECT_EQ(trade_text_name(true, 0, -1), "intro_1");
    EXPECT_EQ(trade_text_name(true, 5, 0), "");
    EXPECT_EQ(trade_text_name(false, -1, 0), "");
}

TEST(Gen2LayoutTables, FootprintsShareNoTile) {
    // Footprints are two tiles wide and high on a sheet of 16 tiles a row, so eight fit side by
    // side. Species 9 begins the second band at tile 32, with its lower half 16 tiles on. Species
    // 251 has index 250 = 31 * 8 + 2, hence 31 * 32 + 2 * 2 = 996.
    EXPECT_EQ(footprint_tiles(9), (std::array{32, 33, 48, 49}));
    EXPECT_EQ(footprint_tiles(251), (std::array{996, 997, 1012, 1013}));
    std::set<int> tiles;
    for (int species = 1; species <= FOOTPRINT_SPECIES; ++species) {
        for (const int tile : footprint_tiles(species)) {
            EXPECT_LT(tile, FOOTPRINT_SLOTS * FOOTPRINT_TILES);
            tiles.insert(tile);
        }
    }
    EXPECT_EQ(tiles.size(), static_cast<std::size_t>(FOOTPRINT_SPECIES * FOOTPRINT_TILES));
}

TEST(Gen2LayoutTables, SectionsNameEveryEntryOnce) {
    struct Case {
        const char* what;
        const Section& section;
        int sheets, maps, palettes;
    };
    const Case cases[] = {
        {"opening", INTRO_SECTION, 14, 16, 5},
        {"opening of the first editions", BC_INTRO_SECTION, 7, 4, 0},
        {"trade", TRADE_ANIM_SECTION, 7, 2, 0},
        {"puzzle", GLYVANE_PUZZLE_SECTION, 6, 0, 0},
        {"slots", SLOTS_SECTION, 3, 2, 0},
        {"card flip", CARD_FLIP_SECTION, 5, 1, 0},
        {"link room", LINK_TRADE_SECTION, 0, 3, 0},
        {"diploma", DIPLOMA_SECTION, 1, 2, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::set<std::string_view> names;
        int sheets = 0, maps = 0, palettes = 0;
        for (const SectionRow& row : c.section.rows) {
            names.insert(row.name);
            // Both plain and compressed tiles count as sheets. Whatever is neither tiles nor
            // palettes counts as a map, so a new kind would land there.
            const bool tiles = row.kind == SectionKind::TILES || row.kind == SectionKind::LZ_TILES;
            (tiles ? sheets : row.kind == SectionKind::PALETTES ? palettes : maps) += 1;
            EXPECT_GT(row.size(), 0) << row.name;
        }
        EXPECT_EQ(names.size(), c.section.rows.size());
        EXPECT_EQ(sheets, c.sheets);
        EXPECT_EQ(maps, c.maps);
        EXPECT_EQ(palettes, c.palettes);
    }
}

TEST(Gen2LayoutTables, StubsOfOneServiceDoNotOverlap) {
    // The tables differ in length, and spans let one loop take both.
    for (const std::span<const NamedDistance> table :
         {std::span<const NamedDistance>(VELLCENTER_PC_TEXT_AT),
          std::span<const NamedDistance>(MART_TEXT_AT)}) {
        std::set<std::string_view> names;
        for (std::size_t i = 0; i < table.size(); ++i) {
            names.insert(table[i].name);
            if (i > 0) {
                // Entries must be sorted by distance, and each must leave room for the whole stub
                // before it.
                EXPECT_GE(table[i].distance, table[i - 1].distance + TEXT_FAR_STUB_BYTES)
                    << table[i].name;
            }
        }
        EXPECT_EQ(names.size(), table.size());
    }
}

TEST(Gen2LayoutTables, EveryFlypointLandsOnASpawnOfItsOwn) {
    std::set<int> spawns(FLYPOINT_SPAWNS.begin(), FLYPOINT_SPAWNS.end());
    EXPECT_EQ(spawns.size(), FLYPOINT_SPAWNS.size());
    // A set is sorted, so its first and last elements are the lowest and highest spawn, and
    // checking these two covers the rest.
    EXPECT_GE(*spawns.begin(), 0);
    EXPECT_LT(*spawns.rbegin(), SPAWN_COUNT);
}

TEST(Gen2LayoutTables, SineIsHalfAWave) {
    for (int i = 0; i < BATTLE_ANIM_SINE_SAMPLES; ++i) {
        EXPECT_EQ(BATTLE_ANIM_SINE_WAVE[static_cast<std::size_t>(i)],
                  std::lround(256 * std::sin(std::numbers::pi * i / BATTLE_ANIM_SINE_SAMPLES)));
    }
}

} // namespace
} // namespace tavrel::Gen2Layout
