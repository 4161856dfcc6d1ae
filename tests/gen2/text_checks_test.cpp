/*
 * Tests the checks on spoken texts, menus and service tables, the reader that follows a text stub,
 * and the sheets that are only written as a set. Most cases lay wrong bytes over a kit dump and
 * compare the check's message word for word. Others keep the bytes and move an offset in a copied
 * profile, which shows how a check treats a table outside the cartridge or one an edition lacks.
 * The dump type finds its targets by following a stub to its text or by walking over strings, so
 * the cases do not depend on where the kit put them.
 */
#include <gtest/gtest.h>

#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

using namespace Gen2Layout;

/// What the kit's country says and keeps at home.
struct SpokenDump : KitDump {
    explicit SpokenDump(const char* id)
        : KitDump(id, {write_moves, write_items, write_species, write_names, write_texts,
                       write_services, write_home}) {}

    /// The first letter of the text behind a stub.
    int said(int stub) const {
        // A stub is the byte 0x16, an address with its low byte first, and a bank. A stub of 0x16,
        // 0x00, 0x44, 1 leads to 0x4400 in the dump, and the 1 added at the end steps over the 0
        // that opens the text, giving 0x4401.
        return RomFile::linear(rom().u8(stub + 3), rom().u16le(stub + 1)) + 1;
    }
    /// The start of a string some strings further on.
    int string(int at, int count) const {
        // Strings vary in length, so the only way to the later ones is past the end of each one
        // before. A count of 8 gives the start of the ninth string, and 0 gives the place itself.
        // The walk reads the unbroken bytes, before a case changes them.
        for (int i = 0; i < count; ++i) {
            at = static_cast<int>(Gen2Text::terminated_end(bytes, at, 255));
        }
        return at;
    }
};

constexpr std::uint8_t A = 0x80, END = 0x50, NO_COMMAND = 0x77;

TEST(TextChecks, EachFindsItsOwnFault) {
    const SpokenDump dump("quenloe");
    const LayoutProfile& at = *dump.layout;
    const int descriptions = at.menu_text.descriptions;
    // The pattern A, END, END cuts a text down to the single letter A: the first end closes the
    // string and the second closes the text. It still decodes, so the check has to notice the
    // wording. A 0 over a stub's first byte, or NO_COMMAND in place of a command, stops the
    // decoding itself. The 63 letters without an end leave no first string to read, hence 0 of 9.
    expect_faults(dump, {
                            {verify_menu_text, descriptions, Bytes(63, A),
                             "The start menu descriptions read 0 of 9 strings."},
                            {verify_menu_text,
                             descriptions,
                             {A},
                             "The first start menu description is \"Aho lives\nwhere\", "
                             "not \"Who lives\nwhere\"."},
                            {verify_menu_text,
                             dump.string(descriptions, 8),
                             {A},
                             "The last start menu description is \"Ahow what\nyou have\", "
                             "not \"Show what\nyou have\"."},
                            {verify_menu_text,
                             at.menu_text.no_mon,
                             {1},
                             "Pack text no_mon does not open with the text macro."},
                            {verify_menu_text,
                             at.menu_text.no_mon,
                             {0, END, NO_COMMAND},
                             "Pack text no_mon did not decode."},
                            {verify_menu_text,
                             at.menu_text.no_mon + 1,
                             {A},
                             "Pack text no_mon reads \"Ahere is nobody\nwith you yet.\"."},

                            {verify_mart_text,
                             at.mart_text + 357,
                             {0},
                             "The mart's sell_how_many text did not decode."},
                            {verify_mart_text,
                             dump.said(at.mart_text + 373),
                             {A, END, END},
                             "The mart's welcome text is \"A\", not the shop's own."},
                            {verify_name_rater_text,
                             at.name_rater_text + 45,
                             {0},
                             "The Name Rater's named text did not decode."},
                            {verify_name_rater_text,
                             dump.said(at.name_rater_text),
                             {A, END, END},
                             "The Name Rater's hello text is \"A\", not his own."},
                            {verify_move_deleter_text,
                             dump.said(at.move_deleter_text + 30),
                             {A, END, END},
                             "The move deleter's intro is \"A\", not his own."},
                            {verify_day_care_text,
                             at.day_care_compatibility_text,
                             {0},
                             "The Day-Care's brimming_with_energy text did not decode."},
                            {verify_day_care_text,
                             dump.said(at.day_care_text),
                             {A, END, END},
                             "The Day-Care man's intro is \"A\", not his own."},
                            {verify_special_text,
                             at.bug_contest_text + 64,
                             {0},
                             "The bug_contest run's third_score text did not decode."},
                            {verify_special_text,
                             dump.said(at.trade_take_care_text),
                             {A, END, END},
                             "The trade run opens on \"A\", not its own box."},

                            {verify_battle_text,
                             at.battle_text.start,
                             {NO_COMMAND},
                             "The battle texts did not walk onto their section's end."},
                        });

    // What the facts expect, and a section that is a byte too short.
    LayoutProfile other = at;
    // Without the expected texts the section still reads, but it can no longer be matched.
    other.texts = {};
    EXPECT_EQ(verify_battle_text(dump.rom(), other).message,
              "The battle texts are not the ones the order names.");
    // With the end one byte early the walk no longer lands on it. The reader must then return an
    // empty record, not the texts it had read so far.
    other.battle_text.end = other.battle_text.end - 1;
    EXPECT_TRUE(as_record(read_battle_text(dump.rom(), other)).empty());
    // Leaves 255 bytes up to the end of the dump, which the check has to find too few. The
    // expected texts come back on the next line, because this check runs on the same changed
    // profile.
    other.menu_text.blue_card = static_cast<int>(dump.bytes.size()) - 255;
    other.texts = at.texts;
    EXPECT_EQ(verify_menu_text(dump.rom(), other).message,
              "Pack text blue_card is outside the cartridge.");
}

TEST(TextReader, FollowsAStubOnce) {
    // Two banks, so an address in bank 1 is also its offset in the dump: $4400 lies at 0x4400.
    Bytes bytes(0x8000);
    const auto put = [&](int at, const Bytes& what) {
        std::ranges::copy(what, bytes.begin() + at);
    };
    put(0x100, {0x16, 0x00, 0x44, 1, END});        // to 0x4400
    put(0x110, {0x16, 0x00, 0x45, 1, END});        // to another stub
    put(0x120, {0x16, 0x01, 0x7F, 1, END});        // too near to the dump's end
    put(0x4400, {0, A, A, END, 0x08, NO_COMMAND}); // machine code ends it
    put(0x4500, {0x16, 0x00, 0x44, 1, END});
    put(0x7F01, {0, A, END, END});
    const RomFile rom = RomFile::from_bytes(bytes);
    EXPECT_EQ(read_hollick_text(rom, 0x100), "AA");
    // None of these may give a text. 0x110 leads to a second stub, which is not followed. 0x120
    // leads to 0x7F01, where a readable text stands but only 255 bytes remain. 0x101 is the middle
    // of a stub, -1 lies before the dump, and 0x7FFC has four bytes left where a stub with its end
    // takes five.
    for (const int stub : {0x110, 0x120, 0x101, -1, 0x7FFC}) {
        EXPECT_EQ(read_hollick_text(rom, stub), "") << stub;
    }
}

TEST(ServiceChecks, EachFindsItsOwnFault) {
    const SpokenDump dump("quenloe");
    const LayoutProfile& at = *dump.layout;
    // The names follow the decoration rows directly: 53 rows of six bytes make 318. That is why
    // row 53, counted from zero, is the first that an id may not name.
    const int names = at.decorations + 318, goods = at.mom_phone + 57;
    // The eggs come after 14 probabilities of two bytes each, 28 in all. The last one is at +26,
    // where 0xFE turns $FFFF into $FFFE, the 65534 of the message.
    const int eggs = at.odd_eggs, first_egg = eggs + 28;
    // Several tables must rise or hold no duplicates, so some cases use values that are fine on
    // their own. Hollick's rows take five bytes: a 9 at +5 repeats the threshold of row 0, the
    // last of 19 rows starts at +90, and his first text follows at +95. The second Glyvane wall
    // gets the seven bytes that spell the first one, end mark included. An egg probability of 0
    // fails because it lies below the one before it.
    expect_faults(
        dump,
        {
            {verify_hollick_ratings,
             at.hollick_ratings + 5,
             {9},
             "Hollick rating 1's threshold 9 does not follow 9."},
            {verify_hollick_ratings,
             at.hollick_ratings + 90,
             {254},
             "The last Hollick rating stops at 254, not 255."},
            {verify_hollick_ratings,
             at.hollick_ratings + 95,
             {0},
             "Hollick's ask text did not decode."},

            {verify_vellcenter_pc,
             dump.string(at.vellcenter_pc, 5),
             {6},
             "The Mirelk Center PC's menu tables did not read."},
            {verify_vellcenter_pc,
             dump.string(at.vellcenter_pc + 360, 7) + 1,
             {7},
             "The Mirelk Center PC's menu tables did not read."},
            {verify_vellcenter_pc,
             dump.string(at.vellcenter_pc, 4),
             {A},
             "The Mirelk Center PC's last row is \"AURN OFF\", not \"TURN OFF\"."},
            {verify_vellcenter_pc,
             at.vellcenter_pc + 1094,
             {0},
             "The Mirelk Center PC's closed text did not decode."},

            {verify_decorations, at.decorations + 6, {7}, "A decoration row carries type 7."},
            {verify_decorations,
             dump.string(names, 2),
             {0x7F, END},
             "A decoration name did not decode."},
            {verify_decorations,
             dump.string(names, 1),
             {A},
             "Decoration name 2 is \"AUT IT AWAY\", not \"PUT IT AWAY\"."},
            {verify_decorations,
             at.decoration_ids + 45,
             {0},
             "The decoration ids are outside the cartridge."},
            {verify_decorations, at.decoration_ids, {53}, "A decoration id names row 53."},
            {verify_decorations,
             at.decoration_ids + 1,
             {6},
             "Decoration id 6 is not a set-up row."},

            {verify_mom_phone,
             at.mom_phone + 22,
             {0},
             "Mom's script at +13 is not four writetexts."},
            {verify_mom_phone, goods + 48, Bytes(3, 0), "Mom's ladder does not climb."},
            {verify_mom_phone, goods + 6, {3}, "A momitem row carries kind 3."},

            {verify_glyvane_words,
             at.glyvane_words + 54,
             {63},
             "The Glyvane words did not decode."},
            {verify_glyvane_words,
             at.glyvane_words,
             {0},
             "The Glyvane word table does not open on form A twice."},
            {verify_glyvane_words,
             at.glyvane_words + 54,
             {65},
             "Glyvane word 0 is \"BNCHOR\", which is not its own letter."},
            {verify_glyvane_walls, at.glyvane_walls, {1}, "The Glyvane wall words did not decode."},
            {verify_glyvane_walls,
             at.glyvane_walls,
             {0},
             "The first Glyvane wall reads \"ASCAPE\", not \"ESCAPE\"."},
            {verify_glyvane_walls,
             at.glyvane_walls + 7,
             {8, 68, 4, 0, 46, 8, 0xFF},
             "Two Glyvane walls read \"ESCAPE\"."},

            {verify_odd_eggs, eggs + 2, {0, 0}, "Odd Egg 1's probability 0 does not rise."},
            {verify_odd_eggs, first_egg, {252}, "Odd Egg 0 names no species."},
            {verify_odd_eggs, first_egg + 31, {6}, "Odd Egg 0 is level 6, not 5."},
            {verify_odd_eggs, first_egg + 48, {A}, "Odd Egg 0 is nicknamed \"AGG\", not \"EGG\"."},
            {verify_odd_eggs,
             eggs + 26,
             {0xFE},
             "The Odd Egg probabilities close on 65534, not $ffff."},

            {verify_pack,
             at.pack.pocket_names + 59,
             {80},
             "Pack tilemap cell 59 is tile $50, past the sheet."},
            {verify_pack,
             at.pack.female_palettes + 47,
             {1},
             "Pack female_palettes colour 23 is $0100, expected $0000."},
            {verify_pc, at.pc.mail_gfx + 63, {1}, "PCMailGFX byte 63 is $01, expected $00."},
            {verify_pc, at.pc.orange_palette, {0}, "PC orange colour 0 is $0100, expected $01FF."},
            {verify_pc,
             at.pc.select_gfx,
             {0xFF},
             "PCSelectLZ decompresses to 0 bytes, expected 128."},
        });

    const RomFile rom = dump.rom();
    LayoutProfile moved = at;
    // The sheet stays where it is, so moving the tilemap forward by one makes the gap one smaller:
    // $134 in place of $135.
    moved.pack.pocket_names = moved.pack.pocket_names + 1;
    EXPECT_EQ(verify_pack(rom, moved).message,
              "The pack tilemap sits $134 before its sheet, expected $135.");
    moved.glyvane_words = -1;
    // The size of the dump is the first offset past its end, the smallest one that must be refused
    // for being too far.
    moved.odd_eggs = moved.glyvane_walls = moved.decorations = static_cast<int>(dump.bytes.size());
    EXPECT_FALSE(verify_glyvane_words(rom, moved).ok);
    EXPECT_EQ(verify_odd_eggs(rom, moved).message, "The Odd Egg table is outside the ROM.");
    EXPECT_EQ(verify_decorations(rom, moved).message,
              "The decoration attributes are outside the cartridge.");

    // The first two editions lack some of it.
    const LayoutProfile nothing;
    // An unset offset means to these checks that the edition does without the feature, so they
    // pass. The phone block and the mail below are required, and there the same empty profile is
    // refused.
    for (const auto& check : {verify_odd_eggs, verify_glyvane_walls, verify_map_entry_sign,
                              verify_pack, verify_pc, verify_menu_text}) {
        EXPECT_TRUE(check(rom, nothing).ok);
    }
    EXPECT_EQ(verify_mom_phone(rom, nothing).message,
              "Mom's phone block is outside the cartridge.");
    EXPECT_EQ(verify_mail(rom, nothing).message, "The cartridge has no mail block.");
}

TEST(ScreenChecks, MeasureTheDistanceToTheirNeighbours) {
    // A dump of zeros is enough, because these two checks look at the distances between offsets
    // and not at the bytes there.
    const RomFile rom = RomFile::from_bytes(Bytes(0x4000));
    LayoutProfile layout;
    EXPECT_EQ(verify_phone_icon(rom, layout).message, "The phone icon is outside the cartridge.");
    layout.font = 0x200;
    // 3364 is $D24, the exact distance from the font that the check wants. One byte more is
    // reported as $D25.
    layout.phone_icon = 0x200 + 3364;
    layout.map_entry_sign = 0x2000;
    // The sign takes 224 bytes and the arrow must begin right behind it: $2000 + $E0 = $20E0.
    // Moving the arrow on by one opens a gap, and the message gives both places.
    layout.up_arrow.offset = 0x2000 + 224;
    EXPECT_TRUE(verify_phone_icon(rom, layout).ok);
    EXPECT_TRUE(verify_map_entry_sign(rom, layout).ok);
    layout.phone_icon = layout.phone_icon + 1;
    layout.up_arrow.offset = layout.up_arrow.offset + 1;
    EXPECT_EQ(verify_phone_icon(rom, layout).message,
              "The phone icon sits $D25 past the font, expected $D24.");
    EXPECT_EQ(verify_map_entry_sign(rom, layout).message,
              "The map name sign ends at $20E0, expected the up arrow's $20E1.");
    // Leaves 223 bytes for a sign of 224, so it misses by a single byte. The message shows that
    // the range is tested before the distance to the arrow.
    layout.map_entry_sign = 0x4000 - 223;
    EXPECT_EQ(verify_map_entry_sign(rom, layout).message,
              "The map name sign is outside the cartridge.");
}

TEST(ServiceImport, SheetsThatBelongTogetherComeTogether) {
    SpokenDump dump("belvan");
    // Runs one step on a new job and cache and returns how many sheets it wrote. The dump is
    // captured by reference, so calls made after the changes below see the broken bytes, while
    // sheets from an earlier call cannot add to the count.
    const auto sheets = [&](ImportStep::Function* step) {
        Gen2Job job(dump.rom(), dump.layout, RomCache::in_memory());
        step(job);
        EXPECT_FALSE(job.failed());
        return job.sheets().size();
    };
    EXPECT_EQ(sheets(import_velldex_sheets), 3u);
    EXPECT_EQ(sheets(import_pc_sheets), 2u);
    // One graphic in each group now ends before it starts. All three sheets of the first step and
    // both of the second must then stay away, so that no set is stored in part, and the job must
    // still not count as failed.
    dump.bytes[static_cast<std::size_t>(dump.layout->velldex.question_mark)] = 0xFF;
    dump.bytes[static_cast<std::size_t>(dump.layout->pc.select_gfx)] = 0xFF;
    EXPECT_EQ(sheets(import_velldex_sheets), 0u);
    EXPECT_EQ(sheets(import_pc_sheets), 0u);
}

} // namespace
} // namespace tavrel::Gen2Import
