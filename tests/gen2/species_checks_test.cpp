/*
 * Tests the readers of creature data and of the town map in both directions. First a good dump is
 * broken in one place at a time and the matching check must name the fault; then unbroken dumps
 * are imported, and the records and sheets are compared with what the kit wrote. The dump type
 * turns a species number into the offset of its growth, egg-move or dex entry, so that the cases
 * can aim at a byte inside it. Import steps work on a job with a cache in memory, which collects
 * their records, sheets and failures.
 */
#include "game/gen2/importer/creatures/species_reader.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

/// The kit's creatures and town map, with the places that the cases below break.
struct CountryDump : KitDump {
    explicit CountryDump(const char* id)
        : KitDump(id, {write_moves, write_items, write_species, write_town_map}) {}

    // Species count from one and the pointer tables from zero, hence the step back by one here and
    // in the two methods below. Passing 0 would look in front of the table.
    int growth(int species) const { return behind(layout->evos_attacks, species - 1); }
    int eggs(int species) const { return behind(layout->egg_move_pointers, species - 1); }
    // Reads the two-byte pointer of the species, which holds no bank, and places it in the first
    // of the entry banks. The result is right only for species whose entry lies in that bank, as
    // it does for species 1, the one used below.
    int entry(int species) const {
        return rom().near_pointer(layout->velldex.entry_pointers + (species - 1) * 2,
                                  layout->velldex.entry_banks[0]);
    }
};

TEST(CreatureChecks, EachFindsItsOwnFault) {
    const CountryDump dump("quenloe");
    const Gen2Layout::LayoutProfile& places = *dump.layout;
    const auto& map = places.town_map;
    // A growth entry lists evolutions up to a 0, then pairs of level and move up to another 0.
    // Species 1 starts 1, 16, 2, 0, so +4 is its first level. Evolutions of method 5 take four
    // bytes and the others three: for species 236, four short ones fill the 12 bytes of three long
    // ones, and the total rises from 122 to 123. In the dex, HEDGE PUP and its end take 10 bytes,
    // so its two numbers stand at +10 and +12 and page 1 at +14.
    expect_faults(
        dump,
        {
            {verify_evos_attacks,
             dump.growth(1),
             {6},
             "Species 1 has no readable evolution and learnset entry."},
            {verify_evos_attacks,
             places.evos_attacks + 2,
             {0, 0x80},
             "Species 2 has no readable evolution and learnset entry."},
            {verify_evos_attacks,
             dump.growth(1),
             {1, 16, 252},
             "Species 1 evolves into 252, which does not exist."},
            {verify_evos_attacks, dump.growth(1), {1, 101}, "Species 1 evolves at level 101."},
            {verify_evos_attacks,
             dump.growth(42),
             {4, 4},
             "Species 42 evolves on happiness trigger 4."},
            {verify_evos_attacks,
             dump.growth(236),
             {5, 20, 4},
             "Species 236 evolves on stat comparison 4."},
            {verify_evos_attacks, dump.growth(251), {0, 0}, "Species 251 learns no moves at all."},
            {verify_evos_attacks,
             dump.growth(251),
             {0, 101},
             "Species 251 learns a move at level 101."},
            {verify_evos_attacks,
             dump.growth(251),
             {0, 1, 252},
             "Species 251 learns move 252, which does not exist."},
            {verify_evos_attacks,
             dump.growth(251),
             {0, 9, 33, 5, 33, 0},
             "Species 251 learns at level 5 after level 9."},
            {verify_evos_attacks,
             dump.growth(251),
             {1, 9, 2, 0, 1, 33, 0},
             "Read 123 evolutions, expected 122."},
            {verify_evos_attacks,
             dump.growth(1),
             {1, 17},
             "Species 1 should evolve into species 2 at level 16."},
            {verify_evos_attacks,
             dump.growth(1) + 4,
             {1, 34},
             "Species 1 should open with move 33 at level 1, not move 34 at level 1."},
            {verify_evos_attacks,
             dump.growth(236),
             {2, 20, 3, 2, 20, 3, 2, 20, 3, 2, 20, 3},
             "Read 123 evolutions, expected 122."},

            {verify_egg_moves, dump.eggs(1), {252}, "Species 1 has no readable egg-move list."},
            {verify_egg_moves, dump.eggs(1) + 4, {255}, "Read 479 egg moves, expected 480."},
            {verify_egg_moves,
             dump.eggs(1),
             {114},
             "Thornabel egg moves are [114, 130, 219, 13, 80], expected [113, 130, 219, 13, 80]."},

            {verify_velldex,
             places.velldex.entry_pointers,
             {0, 0},
             "Velldex entry 1 does not read as an entry."},
            {verify_velldex, dump.entry(1), {0x50}, "Velldex entry 1 has no category."},
            {verify_velldex, dump.entry(1) + 14, {0x50}, "Velldex entry 1 has an empty page 1."},
            {verify_velldex,
             dump.entry(1) + 10,
             {205},
             "Velldex entry 1: expected HEDGE PUP 204 150, read HEDGE PUP 205 150."},
            {verify_velldex,
             places.velldex.order_new,
             {1},
             "Dex order table order_new: expected species 152 first, read 1."},
            {verify_velldex,
             places.velldex.order_alpha + 1,
             {63},
             "Dex order table order_alpha is not a permutation: 63."},

            {verify_town_map,
             map.vellgear_gfx,
             {0xE0},
             "The Vellgear graphic decompressed to 0 bytes, wanted 736."},
            {verify_town_map,
             map.quessaly + 100,
             {0xFF},
             "The quessaly map is 100 cells, wanted 360."},
            {verify_town_map, map.durnholt + 360, {0}, "The durnholt map is 0 cells, wanted 360."},
            {verify_town_map,
             map.durnholt + 9,
             {48},
             "The durnholt map names tile $30, past its 48 tiles."},
            {verify_town_map, map.durnholt + 361, {0, 0}, "Dex nest icon row 0 is blank."},
            {verify_town_map,
             map.durnholt + 363,
             {0x80, 1},
             "Dex nest icon row 1 is not symmetric."},
            {verify_town_map,
             map.durnholt + 377 + 10,
             {1},
             "Fly map label row 2 is not the border's own shape."},
            {verify_town_map, map.durnholt + 377 + 32, Bytes(16, 0),
             "The fly map label border is blank."},
            {verify_town_map,
             map.cards + 1,
             {50},
             "The Vellgear cards decoded to 0 tilemaps, wanted 3."},
            {verify_town_map,
             map.cards + 2,
             {126},
             "The radio card names tile $7E, past its sheets."},
            {verify_town_map, map.card_texts, {0, 0x50, 0x50}, "Vellgear text ellipse is empty."},
            {verify_town_map, map.card_texts, {0x77}, "The Vellgear texts did not decode."},
            {verify_town_map,
             map.palette_map + 2,
             {0x60},
             "Region palette map byte 2 is $60, past its 6 palettes."},
            {verify_town_map,
             map.palette_female + 16,
             {0, 0},
             "Region palette_female 2 opens on $0000, expected $53FC."},
            {verify_town_map,
             map.landmarks + 4,
             {0, 0},
             "Landmark 1 is at (0,0); only LANDMARK_SPECIAL is."},
            {verify_town_map,
             map.landmarks + 96 * 4,
             {0x80},
             "Landmark 0: expected NOWHERE, read AOWHERE."},
        });

    // A profile with nothing filled in. These three checks must refuse it by saying what is
    // missing before they read from an unset offset.
    Gen2Layout::LayoutProfile blank;
    EXPECT_EQ(verify_egg_moves(dump.rom(), blank).message,
              "No egg-move layout field egg_move_pointers.");
    EXPECT_EQ(verify_velldex(dump.rom(), blank).message, "No Velldex offsets for this game.");
    EXPECT_EQ(verify_town_map(dump.rom(), blank).message, "No region map on this cartridge.");
}

TEST(SpeciesImport, KeepsWhatTheDumpSays) {
    const CountryDump dump("belvan");
    // All three steps write to one job. They report failure through it, so a single look
    // afterwards covers them, and it must come before the records are used.
    Gen2Job job(dump.rom(), dump.layout, RomCache::in_memory());
    import_species(job);
    import_dex_orders(job);
    import_happiness_changes(job);
    ASSERT_FALSE(job.failed()) << job.outcome().message;

    const List& species = job.kept(RomCache::SPECIES);
    ASSERT_EQ(species.size(), 251u);
    // The list starts at index 0 with species 1, so the last record is species 251. In the same
    // way index 16 below is species 17.
    const Record& hare = as_record(species.back());
    EXPECT_EQ(text_of(hare, "name"), "ALMANACK");
    EXPECT_EQ(hare.at("types"), Value({22, 24}));
    EXPECT_EQ(text_of(record_of(hare, "dex"), "category"), "YESTERDAY");
    EXPECT_EQ(as_text(list_of(record_of(hare, "dex"), "pages").at(0)),
              "This hare has seen\nthe day after\ntomorrow.");
    const Record& wall = as_record(species.at(16));
    // Two ways lead to the same target, and both are kept in the order of the dump. The condition
    // is 0 for methods that carry no comparison.
    EXPECT_EQ(list_of(wall, "evolutions"),
              Value({{{"method", 3}, {"parameter", 255}, {"condition", 0}, {"target", 18}},
                     {{"method", 2}, {"parameter", 34}, {"condition", 0}, {"target", 18}}}));
    // This edition has six egg moves here, with 204 among them, where the check on the other dump
    // above expects five.
    EXPECT_EQ(as_record(species.at(0)).at("egg_moves"), Value({113, 130, 219, 204, 13, 80}));

    const auto changes = read_happiness_changes(dump.rom(), *dump.layout);
    ASSERT_EQ(changes.size(), 18u);
    // The changes are signed bytes: -4 is stored as 252 and must not come out as a large gain.
    EXPECT_EQ(changes[6], (std::vector{-4, -5, -9}));
    // Puts 4 over the very first byte, and 21 and 100 over the one at offset 7, each time in a
    // fresh copy. One wrong value must empty the whole result, so that no caller works with part
    // of a table.
    for (const int wrong : {4, 21, 100}) {
        Bytes broken = dump.bytes;
        broken[static_cast<std::size_t>(dump.layout->happiness_changes + (wrong == 4 ? 0 : 7))] =
            static_cast<std::uint8_t>(wrong);
        EXPECT_TRUE(
            read_happiness_changes(RomFile::from_bytes(std::move(broken)), *dump.layout).empty());
    }
}

TEST(TownMapImport, WritesRecordAndSheets) {
    for (const char* id : {"belvan", "quenloe"}) {
        const CountryDump dump(id);
        Gen2Job job(dump.rom(), dump.layout, RomCache::in_memory());
        import_town_map_sheets(job);
        EXPECT_EQ(job.sheets().size(), 4u);
        // The graphic unpacks to 736 bytes, the size the check above asks for. Two bytes make a
        // row of eight pixels at two bits each, which gives 368 rows of 8 indices.
        EXPECT_EQ(job.cache().read_indices(RomCache::tile("vellgear")).size(), 368u * 8);

        const Value value = read_town_map(job.rom, job.layout);
        const Record& map = as_record(value);
        // The second set of palettes exists in one edition only. In the other the key must be
        // absent, not present and empty.
        EXPECT_EQ(has(map, "palettes_female"), std::string_view(id) == "quenloe");
        EXPECT_EQ(list_of(record_of(map, "cards"), "clock").size(), 240u);
        EXPECT_EQ(text_of(record_of(map, "card_texts"), "ask_delete"), "Forget this\nnumber?");
        const Record& nowhere = as_record(list_of(map, "landmarks").at(0));
        // The landmark is stored at (0,0). Sprite positions on the Game Boy count from 8 pixels
        // left of the screen and 16 above it, so the reader subtracts both and arrives at -8 and
        // -16.
        EXPECT_EQ(int_of(nowhere, "x"), -8);
        EXPECT_EQ(int_of(nowhere, "y"), -16);
        // Seven codes for the seven letters of NOWHERE, so the string's end mark is not kept.
        EXPECT_EQ(list_of(nowhere, "codes").size(), 7u);
    }
    // Without the graphics none of the sheets is written.
    CountryDump dump("belvan");
    // 0xFF ends packed graphics at once, so this one unpacks to nothing. The byte has to change
    // before the job is made from the dump.
    dump.bytes[static_cast<std::size_t>(dump.layout->town_map.sprites)] = 0xFF;
    Gen2Job job(dump.rom(), dump.layout, RomCache::in_memory());
    import_town_map_sheets(job);
    EXPECT_TRUE(job.sheets().empty());
    // Leaving the sheets out is not a failure of the job, so an import can go on without them.
    EXPECT_FALSE(job.failed());
}

} // namespace
} // namespace tavrel::Gen2Import
