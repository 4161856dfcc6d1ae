/*
 * Tests the checks that tell whether a layout fits its dump. They must all pass on the three
 * cartridges of the kit, and each row of a large table names a check, a place in the "tarsel"
 * dump, the bytes that spoil it and the message that must come back. The functions of these rows
 * are gathered in a set whose size is compared with the list of checks, so a new check needs a row
 * here. A separate test covers texts that begin too late.
 */
#include "game/gen1/importer/layout_checks.h"

#include <gmock/gmock.h>

#include <set>

#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/job/import_plan.h"
#include "tests/gen1/kit_dump.h"
#include "tests/import/check_faults.h"

namespace tavrel::Gen1Import {
namespace {

using Gen1Layout::banked, Gen1Layout::LayoutProfile;

// Goes through all checks for each edition, since a check may hold for one and fail for another.
TEST(Gen1LayoutChecks, AcceptTheKitsCartridges) {
    for (const char* id : {"tarsel", "miravo", "ostrin"}) {
        // The dump is composed once for an id and then shared, so it costs little to ask for it
        // again.
        const KitDump& dump = KitDump::of(id);
        for (const LayoutCheck& check : layout_checks()) {
            // Compares the message and not just the result, so a failure shows at once what the
            // check found.
            EXPECT_EQ(check.run(dump.rom(), *dump.layout).message, "") << id << ": " << check.name;
        }
    }
}

/// Whatever lies before a text, it says something of its place only if it is a letter.
TEST(Gen1LayoutChecks, WonderAtTextsThatBeginBehindTheirFirstLetter) {
    // Only the one place is set, so the rest of the empty layout adds no findings.
    LayoutProfile layout;
    layout.waiting_string = 1;
    constexpr std::uint8_t BOX = 0, W = 0x96, A = 0xA0, END = 0x50;
    // The text starts at offset 1 in both rounds and only the byte before it changes: a 0 or the
    // end of another text is no letter, so nothing is reported.
    for (const std::uint8_t before : {BOX, END}) {
        EXPECT_THAT(broken_words(RomFile::from_bytes({before, W, A, END}, "tarsel"), layout),
                    testing::IsEmpty());
    }
    // Now a letter stands before offset 1, and the finding names the layout's field.
    EXPECT_THAT(broken_words(RomFile::from_bytes({W, A, A, END}, "tarsel"), layout),
                testing::ElementsAre("layout.waiting_string begins in the middle of a text"));
}

// The offsets count rows. Species names take ten bytes, so + 152 * 10 is the name of index 153,
// and 0x80, 0x50 make it 'A'. Glyphs of the font take eight bytes and open on code $80, so + 64 *
// 8 is $C0. Tiles of the text box take sixteen, and + 31 * 16 is code $7F. BaseStats rows take 28,
// so + 28 + 12 lies in the row of species 2.
TEST(Gen1LayoutChecks, TellWhatIsWrong) {
    const KitDump& dump = KitDump::of("tarsel");
    const LayoutProfile& layout = *dump.layout;
    // The unchanged ROM, from which rows take pointers and slices; it has to live as long as the
    // lambda that refers to it.
    const RomFile rom = dump.rom();
    /// The address that stands in a table, for another row to lead there as well.
    const auto word = [&rom](int at) { return rom.slice(at, 2); };
    // A gate takes four bytes, so two gates lie before the third.
    const int third_gate = layout.gym_gate_coords + 8;
    // A row changes only a few bytes, and the message mostly quotes them: 9 in the third row of
    // the moves is reported as animation 9. Where a pointer is replaced by that of another row,
    // the same name turns up twice, as 'NORMAL' does for the types. The messages are matched as a
    // whole, so a change of wording in a check has to be made here too.
    const CheckFault<LayoutProfile> faults[] = {
        {verify_species_names,
         layout.species_names + 152 * 10,
         {0x80, 0x50},
         "Species names read 'A' and 'ALMANACK'."},
        {verify_base_stats,
         layout.base_stats + 1,
         {46},
         "BaseStats row 1 reads [46, 49, 49, 45, 65]."},
        {verify_base_stats,
         layout.quibb_base_stats,
         {1},
         "Quibb's BaseStats row does not carry dex number 151."},
        {verify_move_names, layout.move_names, {0x80}, "Move names read 'AHUMP' and 'FLOUNDER'."},
        {verify_move_data, layout.moves + 2 * 6, {9}, "Moves row 3 names animation 9."},
        {verify_type_names, layout.type_names + 26 * 2, word(layout.type_names),
         "Type names read 'NORMAL' and 'NORMAL'."},
        {verify_type_effects, layout.type_effects, {20}, "TypeEffects opens on [20, 20, 20]."},
        {verify_item_names, layout.item_names, {0x80}, "Item names open on 'AROWN BALL'."},
        {verify_item_attributes, layout.key_item_flags, {0x0F}, "KeyItemFlags opens on $0F."},
        {verify_item_attributes,
         layout.usable_items_close + 2,
         {255},
         "usable_items_close holds 2 rows."},
        {verify_tmhm_moves,
         layout.tmhm_moves + 54,
         {1},
         "TechnicalMachines reads 5 and 1 at its ends."},
        {verify_dex_order, layout.dex_order, {3}, "VelldexOrder opens on dex number 3."},
        {verify_dex_entries, layout.dex_entries, word(layout.dex_entries + 2),
         "The first Velldex entry is categorised 'HEDGE'."},
        {verify_trainer_names, layout.trainer_names, {0x80}, "Trainer names open on 'AUPIL'."},
        {verify_trainer_parties,
         banked(RomFile::bank_of(layout.trainer_parties), rom.u16le(layout.trainer_parties)),
         {12},
         "Youngster's first party reads [[12, 19], [12, 23]]."},
        {verify_trainer_ai,
         layout.trainer_ai_pointers + 1,
         {0, 0},
         "Trainer class 1's AI routine is not named."},
        {verify_trainer_music,
         layout.female_trainer_list,
         {204},
         "FemaleTrainerList does not open on Lass."},
        {verify_trainer_music,
         banked(31, 0x4000 + 3 * 249),
         {64},
         "Trainer music 249 does not head a three-channel piece."},
        {verify_palettes,
         layout.mon_palettes + 1,
         {16},
         "Thornabel's MonsterPalettes row names palette 16."},
        {verify_wild_constants, layout.wild_chances + 5, {9}, "Wild slot 2 wins on 140, not 140."},
        {verify_wild_constants,
         layout.good_rod + 3,
         {1},
         "GoodRodMons row 1 reads level 10, index 1."},
        {verify_pic_pointers,
         layout.base_stats + 10,
         {0x11},
         "Species 1's front pic does not open on its own size."},
        {verify_pic_pointers,
         layout.base_stats + 28 + 12,
         {0x80},
         "Species 2 has no reachable front pic pointer."},
        {verify_font, layout.font, Bytes(8), "FontGraphics: code $80 (A) has no glyph."},
        {verify_font,
         layout.font + 64 * 8,
         {1},
         "FontGraphics: code $C0 has a glyph but no character."},
        {verify_text_box, layout.text_box + 31 * 16, {1}, "TextBoxGraphics: code $7F is drawn."},
        {verify_battle_tiles,
         layout.minimized_mon_sprite + 1,
         {0},
         "MinimizedMonSprite: row 1 is $00."},
        {verify_battle_anims,
         layout.base_coords,
         {0},
         "FrameBlockBaseCoords: row 0 is not BASECOORD_00."},
        {verify_facility_text,
         layout.mart_greeting,
         {254},
         "VellmartGreetingText does not decode."},
        {verify_dex_ratings,
         layout.dex_ratings + 15 * 3,
         {160},
         "DexRatingsTable row 15 reads 160."},
        {verify_credits, layout.credits_order, {100}, "CreditsOrder names string 100 of 64."},
        {verify_opening,
         layout.pal_packet_title,
         {80},
         "pal_packet_title does not open on PAL_SET."},
        {verify_opening,
         layout.blk_packet_battle + 1,
         {4},
         "blk_packet_battle does not hold 5 ATTR_BLK rows."},
        {verify_slots, layout.slots_wheels + 36, {8}, "SlotMachineWheel2 does not open on SLOTS7."},
        {verify_overworld_coords,
         layout.lummoth_flute_coords + 6,
         {255},
         "Lummoth flute list 0 holds 3 cells."},
        {verify_field_moves,
         layout.cut_tree_blocks + 3,
         {1},
         "CutTreeBlockSwaps row $33 reads $33, $01."},
        {verify_field_moves,
         layout.pc_met_tobrix + 4,
         {0x4F},
         "DisplayPCMainMenu reads event 1361, not EVENT_MET_TOBRIX."},
        {verify_intro,
         layout.intro_alphabet + 56 + 44,
         {0x80},
         "the alphabet at +$38 does not end on <ED>."},
        {verify_intro,
         layout.new_game_warp + 16,
         {240},
         "trade_center_friend's special warp names map 240."},
        {verify_gym_gates, third_gate, {10}, "PyrrholmGymGateCoords contains an invalid gate."},
    };
    // The bytes belong to the shared dump and are const, so a fault cannot stay behind for another
    // test.
    expect_faults<LayoutProfile>(dump.bytes, layout, faults);

    // Only the third edition has a beach and a companion; the world has a test of its own.
    std::set<LayoutCheck::Function*> tried{verify_surfing, verify_walks_to_nurse, verify_world};
    // Several rows may try the same check, such as verify_base_stats or verify_font; the set
    // counts each function once.
    for (const auto& fault : faults) {
        tried.insert(fault.check);
    }
    // The sizes agree only as long as each tried function is listed in layout_checks() and no two
    // checks there share one.
    EXPECT_EQ(tried.size(), layout_checks().size()) << "a check lacks its fault";
}

} // namespace
} // namespace tavrel::Gen1Import
