/*
 * Tests the importer's layout checks on a made-up dump. SmallTables lays the tables one after
 * another, fills in the rows that the checks look at, and keeps a profile that says where each
 * table went. The first test gives expect_faults a list of single damages, each with the check
 * that must notice it and the exact message; it also sees that a dump without maps is refused. The
 * second changes what is expected instead. Many messages quote values from SmallTables, so a
 * change there has to be repeated in them.
 */
#include "game/gen3/importer/layout_checks.h"

#include <gtest/gtest.h>

#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/codecs/vka_header.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/species.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"
#include "tests/import/check_faults.h"

namespace tavrel::Gen3Import {
namespace {

using namespace Gen3Layout;

// Every description shares TEXT and every species shares LEARNSET. Both lie below 0x200, where the
// tables begin, and differ only in their low byte, so a fault can turn a pointer to one into a
// pointer to the other by writing a single byte.
constexpr int TEXT = 0x100, LEARNSET = 0x110;

/// Just the tables that the first twelve checks look at, all of them sound.
struct SmallTables {
    SketchedDump dump{0x20000};
    LayoutProfile layout = blank_profile(RomRegistry::THESSOL);

    // Knows capitals, blanks and question marks only; any other character would become a wrong
    // byte. It writes one byte more than the text has letters, for the end mark: with A at 0xBB,
    // "DNA" becomes 0xBE 0xC8 0xBB and the end.
    void put_text(int at, std::string_view text) {
        for (const char letter : text) {
            dump.put(at++, {letter == ' '   ? 0
                            : letter == '?' ? 0xAC
                                            : Gen3Text::UPPER_A + letter - 'A'});
        }
        dump.put(at, {Gen3Text::EOS});
    }

    SmallTables() {
        int free = 0x200;
        // Hands out the next free place and moves on by the size rounded up to a multiple of four,
        // so that tables of pointers stay aligned: 13 bytes take up 16.
        const auto take = [&free](LayoutNumber& place, int bytes) {
            place = free;
            free += (bytes + 3) / 4 * 4;
        };
        take(layout.species_names, SPECIES_COUNT * SPECIES_NAME_SIZE);
        take(layout.species_info, SPECIES_COUNT * SPECIES_INFO_SIZE);
        take(layout.species_to_national, SPECIES_COUNT * 2);
        take(layout.species_to_tolquay, SPECIES_COUNT * 2);
        take(layout.learnsets, SPECIES_COUNT * 4);
        take(layout.evolutions, SPECIES_COUNT * EVOS_PER_MON * EVOLUTION_SIZE);
        take(layout.moves, MOVES_COUNT * MOVE_SIZE);
        take(layout.move_names, MOVES_COUNT * MOVE_NAME_SIZE);
        take(layout.type_names, TYPE_COUNT * TYPE_NAME_SIZE);
        take(layout.type_effectiveness, 32);
        take(layout.ability_names, ABILITY_COUNT * ABILITY_NAME_SIZE);
        take(layout.ability_descriptions, ABILITY_COUNT * 4);
        // Has to be set before the next line, which sizes the table by it.
        layout.item_count = 4;
        take(layout.items, layout.item_count * ITEM_SIZE);
        // Dex entries are numbered from 1 to the count, so there is one row more for entry 0.
        take(layout.dex_entries, (NATIONAL_DEX_COUNT + 1) * layout.dex_entry_size);

        std::ranges::copy(std::string_view("KRTA"), dump.bytes.begin() + VkaHeader::GAME_CODE);
        put_text(TEXT, "TEXT");
        // The word 0x0221 holds the move in its low nine bits, 33 for Tackle, and the level above
        // them, 1. The word 0xFFFF ends the list.
        dump.put(LEARNSET, {0x21, 2, 0xFF, 0xFF});

        put_text(species_name_offset(layout, 1), "THORNABEL");
        put_text(species_name_offset(layout, 411), "TINKARRO");
        dump.put(species_info_offset(layout, 1), {45, 49, 49, 45, 65, 65, 12, 3, 45, 64});
        // Together the numbers cover 1 to 386 once each: 277 to 382 give 252 to 357, 383 to 410
        // give 359 to 386, and 411 gives the 358 left out between them.
        for (int species = 1; species < SPECIES_COUNT; ++species) {
            // 25 indexes are no species; of the others, the last two are out of order.
            const int number = species < 252        ? species
                               : species < 277      ? 0
                               : species == 411     ? 358
                               : species - 25 < 358 ? species - 25
                                                    : species - 24;
            // The dex tables start with species 1, hence the - 1, while the learnsets have a row
            // for species 0 as well.
            dump.put_word(layout.species_to_national + 2 * (species - 1), number);
            dump.point(layout.learnsets + 4 * species, LEARNSET);
        }
        dump.put_word(layout.species_to_tolquay, 203);
        // Index 276 is species 277, the first after the gap, and index 410 below is species 411,
        // the last one.
        dump.put_word(layout.species_to_tolquay + 2 * 276, 1);
        dump.put_word(layout.species_to_tolquay + 2 * 410, 151);
        // Three words: method 4, level 16, species 2. The check's message quotes them in this
        // order.
        dump.put(evolution_offset(layout, 1, 0), {4, 0, 16, 0, 2, 0});

        put_text(move_name_offset(layout, 1), "POUND");
        put_text(move_name_offset(layout, 354), "PSYCHO BOOST");
        dump.put(move_offset(layout, 1), {0, 40, 0, 100, 35});
        // The message of verify_moves quotes all five numbers of move 1 but leaves out the first
        // one, 204, of this move.
        dump.put(move_offset(layout, 354), {204, 140, 14, 90, 5});
        put_text(type_name_offset(layout, 0), "NORMAL");
        put_text(type_name_offset(layout, 9), "???");
        put_text(type_name_offset(layout, 17), "DARK");
        // Rows of three bytes: attacking type, defending type and multiplier in tenths, so 5 is a
        // half. The pair 0xFE 0xFE separates two parts of the table and 0xFF 0xFF ends it.
        dump.put(layout.type_effectiveness, {0, 5, 5, 0xFE, 0xFE, 0, 0, 7, 0, 0xFF, 0xFF, 0});

        put_text(ability_name_offset(layout, 1), "STENCH");
        put_text(ability_name_offset(layout, 77), "AIR LOCK");
        for (int ability = 0; ability < ABILITY_COUNT; ++ability) {
            dump.point(ability_description_pointer(layout, ability), TEXT);
        }
        put_text(item_offset(layout, 0), "????????");
        put_text(item_offset(layout, 1), "MASTER BALL");
        for (int item = 0; item < layout.item_count; ++item) {
            // An unused row may name item 0, but naming another item, such as 3, is a fault.
            dump.put_word(item_offset(layout, item) + ITEM_ID, item == 2 ? 0 : item); // 2 is unused
            dump.point(item_offset(layout, item) + ITEM_DESCRIPTION, TEXT);
        }
        for (int number = 1; number <= NATIONAL_DEX_COUNT; ++number) {
            dump.point(dex_entry_offset(layout, number) + DEX_ENTRY_DESCRIPTION, TEXT);
        }
        put_text(dex_entry_offset(layout, 1), "SEED");
        dump.put(dex_entry_offset(layout, 1) + DEX_ENTRY_HEIGHT, {7, 0, 69, 0});
        put_text(dex_entry_offset(layout, 386), "DNA");
        // The weight is a word with its low byte first: 96 + 2 * 256 = 608, as the message for
        // entry 386 shows.
        dump.put(dex_entry_offset(layout, 386) + DEX_ENTRY_HEIGHT, {17, 0, 96, 2});
    }
};

TEST(Gen3LayoutChecks, SayWhatTheyFind) {
    const SmallTables tables;
    const LayoutProfile& layout = tables.layout;
    // Each fault is a check, a place, the bytes written there and the message. Writing 0 at + 3
    // clears the top byte of a pointer, which then no longer leads into the cartridge at
    // 0x08000000. Moving a learnset pointer by 2 skips its only move, so the list starts on its
    // end. Naming number 3 for species 2 leaves 2 out and 3 twice. A multiplier of 10 means no
    // effect on damage, so such a row is no matchup.
    const CheckFault<LayoutProfile> faults[] = {
        {verify_header,
         VkaHeader::VERSION,
         {1},
         "Thessol claims to be KRTA revision 1, not KRTA revision 0."},
        {verify_species_names,
         species_name_offset(layout, 411),
         {0xBB, 0xFF},
         "SpeciesNames reads 'THORNABEL' and 'A'."},
        {verify_species_info,
         species_info_offset(layout, 1) + 9,
         {65},
         "Thornabel's species info reads [45, 49, 49, 45, 65, 65, 12, 3, 45, 65]."},
        {verify_dex_numbers,
         layout.species_to_tolquay + 2 * 276,
         {2},
         "Species 277 has dex numbers [252, 2]."},
        {verify_dex_numbers,
         layout.species_to_national + 2,
         {3},
         "The national dex table does not name 386 species once each."},
        {verify_moves,
         move_name_offset(layout, 1),
         {0xFF},
         "MoveNames reads '' and 'PSYCHO BOOST'."},
        {verify_moves,
         move_offset(layout, 354) + MOVE_PP,
         {6},
         "BattleMoves reads [0, 40, 0, 100, 35] and [140, 14, 90, 6]."},
        {verify_type_names,
         type_name_offset(layout, 17),
         {0xFF},
         "TypeNames reads [\"NORMAL\", \"???\", \"\"]."},
        {verify_matchups,
         layout.type_effectiveness,
         {0xFF},
         "TypeEffectiveness has a row that is not a matchup, or no end."},
        {verify_matchups,
         layout.type_effectiveness + 2,
         {10},
         "TypeEffectiveness has a row that is not a matchup, or no end."},
        {verify_learnsets,
         layout.learnsets + 4,
         {TEXT & 0xFF},
         "LevelUpLearnsets does not open Thornabel's list on Tackle."},
        {verify_learnsets,
         layout.learnsets + 4 * 7,
         {(LEARNSET & 0xFF) + 2},
         "Species 7's level-up list is empty or has no end."},
        {verify_evolutions,
         evolution_offset(layout, 1, 0),
         {5},
         "Thornabel's evolution reads [5, 16, 2]."},
        {verify_evolutions,
         evolution_offset(layout, 9, 4),
         {16},
         "Species 9's evolution 4 has method 16."},
        {verify_items, item_offset(layout, 1), {0xFF}, "Items opens on [\"????????\", \"\"]."},
        {verify_items, item_offset(layout, 2) + ITEM_ID, {3}, "Item 2's row names item 3."},
        {verify_items,
         item_offset(layout, 3) + ITEM_DESCRIPTION + 3,
         {0},
         "Item 3's description has no end."},
        {verify_abilities,
         ability_name_offset(layout, 77),
         {0xFF},
         "AbilityNames reads [\"STENCH\", \"\"]."},
        {verify_abilities,
         ability_description_pointer(layout, 0) + 3,
         {0},
         "Ability 0's description has no end."},
        {verify_dex_entries,
         dex_entry_offset(layout, 386) + DEX_ENTRY_HEIGHT,
         {18},
         "Dex entry 386 reads [\"DNA\", 18, 608]."},
        {verify_dex_entries,
         dex_entry_offset(layout, 4) + DEX_ENTRY_DESCRIPTION + 3,
         {0},
         "Dex entry 4 has a page with no end."},
    };
    expect_faults<LayoutProfile>(tables.dump.bytes, layout, faults);

    // SmallTables places no maps, so the very first group already fails, and the detail says how
    // far the check got.
    const Result world = verify_world(tables.dump.rom(layout.id), layout);
    EXPECT_EQ(world.message,
              "Map layouts, tilesets, events, script bytecode, script data, movement types, "
              "berries, object graphics, weather palettes or wild encounters did not decode.");
    EXPECT_EQ(world.detail, "map group 0");
}

TEST(Gen3LayoutChecks, TheFactsMaySayWhatIsExpected) {
    SmallTables tables;
    tables.put_text(species_name_offset(tables.layout, 1), "MOTE");
    // The name is changed in the dump and in the expectation alike, so its check passes. The
    // height is changed in the expectation only, 8 against the 7 in the dump, so that check must
    // fail. Together they show that both expectations come from here.
    tables.layout.texts = Record{{"first_species", "MOTE"}, {"first_measures", List{8, 69}}};
    // Made after the new name is written, so that the ROM contains it.
    const RomFile rom = tables.dump.rom(tables.layout.id);
    EXPECT_TRUE(verify_species_names(rom, tables.layout).ok);
    EXPECT_EQ(verify_dex_entries(rom, tables.layout).message,
              "Dex entry 1 reads [\"SEED\", 7, 69].");
}

} // namespace
} // namespace tavrel::Gen3Import
