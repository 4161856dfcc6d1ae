
/*
 * Proves that each layout check accepts a sound dump and refuses one with a single wrong byte, in
 * the exact words expected. SmallDump builds a miniature cartridge of 64 KiB together with the
 * profile that says where its tables lie, and the tests hand both to the checks. The table-driven
 * test looks checks up by name and breaks a copy of the dump for each case, so cases do not
 * influence each other. The remaining tests cover expected texts that come from facts, the detail
 * of a refusal, and the order in which verify_dump works through its checks.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/texts/text_entry.h"
#include "game/import/job/import_plan.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {
namespace {

/// A dump that holds just the tables which the checks below look at, all of them sound.
struct SmallDump {
    // Four banks of 0x4000 bytes, all zero at first. Several checks count on these zeros, such as
    // the black that ends a palette or the tail of a trade record.
    Bytes bytes = Bytes(0x10000);
    Gen2Layout::LayoutProfile layout;

    // Copies without a bounds check, so the data must end before 0x10000.
    void put(int at, ByteView data) { std::ranges::copy(data, bytes.begin() + at); }
    void word(int at, int value) {
        // Low byte first, as the Game Boy stores words: 0x5040 becomes 40 50.
        bytes[static_cast<std::size_t>(at)] = static_cast<std::uint8_t>(value);
        bytes[static_cast<std::size_t>(at) + 1] = static_cast<std::uint8_t>(value >> 8);
    }
    /// Returns the place after the text and its terminator.
    int text(int at, std::string_view text) {
        Bytes codes = Gen2Text::encode(text);
        codes.push_back(Gen2Text::TERMINATOR);
        put(at, codes);
        return at + static_cast<int>(codes.size());
    }
    // Packs the names back to back, each as long as its text, so a reader must count terminators
    // to reach a given one. Numbers not in the known list become "A", which keeps the count right
    // at little cost.
    void names(int at, int count, std::initializer_list<std::pair<int, const char*>> known) {
        for (int number = 1; number <= count; ++number) {
            const char* name = "A";
            for (const auto& [which, what] : known) {
                name = which == number ? what : name;
            }
            at = text(at, name);
        }
    }
    // Fills only what is needed of a keyboard: the letters of the first row, and the commands in
    // the last. Letters take every second byte, so 9 columns span 17 bytes and 10 columns span 19.
    void keys(int at, int rows, int row_bytes, int columns, int letter, ByteView commands) {
        for (int i = 0; i < columns; ++i) {
            bytes[static_cast<std::size_t>(at + i * 2)] = static_cast<std::uint8_t>(letter + i);
        }
        put(at + (rows - 1) * row_bytes, commands);
    }

    SmallDump() {
        layout.species_names = 0x1000;
        text(0x1000, "THORNABEL");
        // Species names have a fixed width of 10 bytes, so entry 251 lies 250 * 10 = 2500 bytes
        // in. THORNABEL and its terminator fill the first entry exactly.
        text(0x1000 + 2500, "THYRWEN");
        layout.base_stats = 0x2000;
        layout.move_data = 0x6000;
        layout.palettes = 0x4000;
        for (int i = 1; i <= 251; ++i) {
            // Base stats and moves both open with their own number, counted from 1 in rows of 32
            // and 7 bytes. Entry 2 of the stats is therefore at 0x2020.
            bytes[static_cast<std::size_t>(0x2000 + (i - 1) * 32)] = static_cast<std::uint8_t>(i);
            bytes[static_cast<std::size_t>(0x6000 + (i - 1) * 7)] = static_cast<std::uint8_t>(i);
            // Palettes are indexed by the species number itself, with an unused place for 0. The
            // fourth colour is 0x7FFF, the highest with bit 15 clear, so a single 0xFF at 0x400F
            // turns palette 1's last colour into $FFFF.
            word(0x4000 + i * 8 + 6, 0x7FFF);
        }
        layout.move_names = 0x5000;
        names(0x5000, 251, {{1, "POUND"}, {251, "BEAT UP"}});
        layout.item_names = 0x7000;
        names(0x7000, 255, {{1, "MASTER BALL"}, {4, "GREAT BALL"}});
        layout.item_attributes = 0x7800;
        // Byte 5 of rows 0 and 4, each 7 bytes long, holds the pocket. The second one is at 4 * 7
        // + 5 = 33, the byte that a case below breaks.
        bytes[0x7805] = bytes[0x7800 + 4 * 7 + 5] = 3;
        layout.item_status_actions = 0x7F00;
        layout.item_healing_hp = 0x7F80;
        // The terminators of the two healing tables, the second one after 31 rows of three bytes.
        bytes[0x7F03] = bytes[0x7F80 + 31 * 3] = 0xFF;
        layout.world_trades = 0x8000;
        layout.world_trade_count = 1;
        // The two species of the only trade, at both ends of the valid range 1 to 251. The rest of
        // its 32 bytes stays zero, including the last one at 0x801F.
        put(0x8001, Bytes{1, 251});
        layout.type_names = 0x9000;
        // Type names are reached through near pointers, which count in the bank of their table.
        // 0x9000 is in bank 2, so 0x5040 leads to 0x8000 + 0x1040 = 0x9040, where NORMAL is
        // written.
        word(0x9000, 0x5040);
        word(0x9000 + 27 * 2, 0x5050);
        text(0x9040, "NORMAL");
        text(0x9050, "DARK");

        layout.trainer_classes = 2;
        layout.trainer_attributes = 0x9100;
        // Bytes 2 to 6 of class 1, whose AI word reads $03D3 and whose flags read $0044. Class 2
        // begins 7 bytes later at 0x9107 and stays zero, so a 4 at 0x910B reads as $0400.
        put(0x9102, Bytes{25, 0xD3, 0x03, 0x44, 0x00});
        layout.trainer_dvs = 0x9200;
        layout.trainer_dvs_last = 0x1234;
        // Two bytes for each class, read with the high byte first, unlike the words above: 12 34
        // is $1234 and must agree with trainer_dvs_last.
        put(0x9200, Bytes{0x9A, 0x77, 0x12, 0x34});
        layout.trainer_encounter_music = 0x9300;
        // Indexed by class with an entry for 0, so class 1 has 55 and class 2 has 59.
        put(0x9300, Bytes{10, 55, 59});

        layout.gender_screen = {LayoutNumber(0x9400), LayoutNumber(0x9410)};
        for (int row = 0; row < 8; ++row) {
            // A tile row is two bit planes. FF in the first and 00 in the second give all eight
            // pixels index 1.
            word(0x9400 + row * 2, 0x00FF);
        }
        put(0x9410, Bytes{0xFF, 0x7F, 0xC9, 0x7F, 0x61, 0x7D, 0, 0});
        layout.text_bg_palette.offset = 0x9420;
        put(0x9420, Bytes{0xFF, 0x7F, 0x68, 0x72, 0xA5, 0x40, 0, 0});

        using namespace Gen2Layout;
        layout.name_input_chars = 0x9600;
        int at = 0x9600;
        for (int table = 0; table < 4; ++table) {
            const int rows = NAME_INPUT_TABLE_ROWS[static_cast<std::size_t>(table)];
            keys(at, rows, 17, 9, table < 2 ? 0xA0 : 0x80,
                 table < 2 ? NAME_INPUT_COMMAND_LOWER : NAME_INPUT_COMMAND_UPPER);
            at += rows * 17;
        }
        // The entry markers are tiles of one byte per row. The first has its line in rows 3 and 4,
        // the second in rows 6 and 7, and the check wants the other rows empty.
        put(0x9600 + 382 + 3, Bytes{127, 127});
        put(0x9600 + 390 + 6, Bytes{127, 127});
        layout.mail = {LayoutNumber(0xA000), LayoutNumber(0xA100), LayoutNumber(0xA200),
                       LayoutNumber(0xA800), LayoutNumber(0xA900)};
        put(0xA000, Bytes{158, 181, 182, 183, 184, 185, 186, 187, 188, 189, 255});
        keys(0xA100, 6, 19, 10, 0x80, MAIL_INPUT_COMMAND_UPPER);
        // The second mail keyboard follows the first after 6 rows of 19 bytes, which is 114.
        keys(0xA100 + 114, 6, 19, 10, 0xA0, MAIL_INPUT_COMMAND_LOWER);
        bytes[0xA204] = 255;
        put(0xA200 + 1352, Bytes(8, 39));
        const int first_colours[] = {0x2FF4, 0x7E8F, 0x7E38, 0x473F, 0x7F53,
                                     0x727F, 0x5E33, 0x7F47, 0x57F5, 0x7F47};
        for (int i = 0; i < 10; ++i) {
            // Only the first of four colours is set. The last stays 0, which is the black that the
            // check asks for at the end of each palette.
            word(0xA800 + i * 8, first_colours[i]);
        }
        layout.intro_text = {LayoutNumber(0xB000), LayoutNumber(0xB040), LayoutNumber(0xB080),
                             LayoutNumber(0xB0C0), LayoutNumber(0xB100), LayoutNumber(0xB140),
                             LayoutNumber(ABSENT)};
        // The texts start one byte after their place, because the zero before them is the text
        // macro that the check wants to see first.
        text(0xB001, "Hello! You");
        text(0xB041, "This world is");
        text(0xB081, "People and");
        text(0xB0C1, "But we");
        text(0xB101, "Now, what");
        // Here the words start two bytes in, with another zero code between the macro and the
        // comma.
        text(0xB142, ", are you");
        layout.string_buffer_pointers = 0xC000;
        // The sixth and seventh addresses need only lie in WRAM, and 0xDFFF is its last byte. A
        // high byte of 0xE0 thus takes the seventh just outside.
        const int buffers[] = {0xD026, 0xD039, 0xD04C, 0xD013, 0xD000, 0xC100, 0xDFFF};
        for (int i = 0; i < 7; ++i) {
            word(0xC000 + i * 2, buffers[i]);
        }
    }
};

const LayoutCheck& check_named(std::string_view name) {
    // The list is asked for twice and its iterators are compared, so layout_checks() has to return
    // the same list at each call.
    const auto found = std::ranges::find(layout_checks(), name, &LayoutCheck::name);
    EXPECT_NE(found, layout_checks().end()) << name;
    return *found;
}

TEST(LayoutChecks, EachFindsItsOwnFault) {
    struct Case {
        const char* check;
        int at; ///< the byte to break
        int value;
        const char* message;
    };
    // Each case changes one byte, and the message shows what the check then read. A new case needs
    // a byte that its check looks at and a value that differs from the sound one.
    const Case cases[] = {
        {"verify_species_names", 0x1000, 0x80,
         "Species name table: expected THORNABEL, read AHORNABEL."},
        {"verify_species_names", 0x1000 + 2501, 0x50,
         "Species name table: expected THYRWEN, read T."},
        {"verify_base_stats", 0x2020, 9, "Base stats entry 2 claims to be 9."},
        {"verify_palettes", 0x400F, 0xFF, "Palette 1 has bit 15 set ($FFFF); not colour data."},
        {"verify_move_names", 0x5000, 0x80, "Move name table: expected POUND, read AOUND."},
        {"verify_move_data", 0x6007, 3, "Move entry 2 claims to be 3."},
        {"verify_move_data", 0x6003, 28, "Move 1 has type $1C, past the end of the type table."},
        {"verify_item_names", 0x7000, 0x80,
         "Item name table: expected MASTER BALL, read AASTER BALL."},
        {"verify_item_metadata", 0x7800 + 33, 1, "Vell Ball is not in the cartridge ball pocket."},
        {"verify_item_metadata", 0x7F03, 1, "Status-healing item table has no terminator."},
        {"verify_item_metadata", 0x7F80 + 93, 1, "HP-healing item table has no terminator."},
        {"verify_world_trades", 0x8002, 252, "NPC trade 0 has an invalid species."},
        {"verify_world_trades", 0x801F, 1, "NPC trade 0 has an invalid record tail."},
        {"verify_type_names", 0x9050, 0x80, "Type table: expected DARK, read AARK."},
        {"verify_trainer_attributes", 0x910B, 4,
         "Trainer attributes 2: AI move weights $0400 use undefined bits."},
        {"verify_trainer_attributes", 0x910C, 8,
         "Trainer attributes 2: item/switch flags $0008 use undefined bits."},
        {"verify_trainer_attributes", 0x9100, 1,
         "Trainer class 1's attributes do not match what is known of it."},
        {"verify_trainer_dvs", 0x9203, 0, "Trainer class 2's DVs: expected $1234, read $1200."},
        {"verify_trainer_encounter_music", 0x9302, 13,
         "Trainer class 2's encounter music $0D is no encounter track."},
        {"verify_trainer_encounter_music", 0x9301, 10,
         "Trainer class 1's encounter music does not match what is known of it."},
        {"verify_gender_screen", 0x9412, 0, "Gender screen colour 1 is $7F00, expected $7FC9."},
        {"verify_gender_screen", 0x9403, 1, "Gender screen tile row 1 is not a solid index 1."},
        {"verify_text_bg_palette", 0x9427, 1, "Text palette colour 3 is $0100, expected $0000."},
        {"verify_name_input_chars", 0x9602, 0, "Name input table 0 letter 1 is $00, expected $A1."},
        {"verify_name_input_chars", 0x9600 + 187 + 4 * 17, 0,
         "Name input table 2 has no command row."},
        {"verify_name_input_chars", 0x9600 + 390 + 5, 127,
         "Name entry marker at $9786 row 5 is $7F, expected $00."},
        {"verify_mail", 0xA001, 0, "MailItems entry 1 is $00, expected $B5."},
        {"verify_mail", 0xA00A, 0, "MailItems does not end in -1."},
        {"verify_mail", 0xA100 + 114, 0, "Mail input table 1 letter 0 is $00, expected $A0."},
        {"verify_mail", 0xA200 + 1359, 0, "Mail graphics tile at $A748 is not its own."},
        {"verify_mail", 0xA80F, 1, "Mail palette 1 does not end in black."},
        {"verify_intro_text", 0xB000, 1, "Intro text hollick_1 does not open with the text macro."},
        {"verify_intro_text", 0xB142, 0x80,
         "Intro text hollick_7 reads \"A are you\", not \", are you\"."},
        {"verify_string_buffer_pointers", 0xC00D, 0xE0,
         "String buffer 6 points at $E0FF, which is not WRAM."},
        {"verify_string_buffer_pointers", 0xC002, 0x3A,
         "String buffer entry 1 is $D03A, expected $D039."},
    };
    const SmallDump sound;
    const RomFile sound_rom = RomFile::from_bytes(sound.bytes);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.message);
        const LayoutCheck& check = check_named(c.check);
        // The unbroken dump must pass first. Otherwise a refusal below could come from SmallDump
        // and not from the broken byte.
        EXPECT_EQ(check.run(sound_rom, sound.layout).message, "");
        Bytes broken = sound.bytes;
        broken[static_cast<std::size_t>(c.at)] = static_cast<std::uint8_t>(c.value);
        const Result result = check.run(RomFile::from_bytes(std::move(broken)), sound.layout);
        EXPECT_FALSE(result.ok);
        EXPECT_EQ(result.message, c.message);

        // Without its table a check refuses, unless there are editions that lack the thing.
        const bool may_lack =
            check.run == verify_gender_screen || check.run == verify_text_bg_palette;
        // An empty profile with a dump of 256 bytes also shows that a check copes with absent
        // places before it reads anything.
        EXPECT_EQ(check.run(RomFile::from_bytes(Bytes(0x100)), {}).ok, may_lack);
    }
}

TEST(LayoutChecks, ExpectTheTextsOfTheFacts) {
    SmallDump dump;
    // A fact replaces the text that a check expects by default. The name of the last species has
    // no fact here, so THYRWEN still counts. Only as much is read as the expected text is long:
    // nine letters of "This world is" give "This worl".
    dump.layout.texts = {{"first_species", "FLUFF"}, {"intro_text.hollick_2", "Our world"}};
    dump.text(0x1000, "FLUFF");
    const RomFile rom = RomFile::from_bytes(dump.bytes);
    EXPECT_TRUE(verify_species_names(rom, dump.layout).ok);
    EXPECT_EQ(verify_intro_text(rom, dump.layout).message,
              "Intro text hollick_2 reads \"This worl\", not \"Our world\".");

    // One code may stand for a whole word.
    dump.layout.texts["intro_text.hollick_2"] = "#MON live";
    dump.layout.words.series = "OLé";
    // The question mark merely holds a place of one byte, which the next line overwrites with the
    // code 0x54. The words after "live" do not matter to the comparison.
    dump.text(dump.layout.intro_text.hollick_2 + 1, "?MON live all over");
    dump.bytes[static_cast<std::size_t>(dump.layout.intro_text.hollick_2) + 1] = 0x54;
    EXPECT_EQ(
        verify_intro_text(RomFile::from_bytes(dump.bytes).speaking(dump.layout.words), dump.layout)
            .message,
        "");
}

TEST(LayoutChecks, NameTheFactsThatTheyWentBy) {
    SmallDump dump;
    // The detail has to name the text's path even though the profile has no such text, so that a
    // reader learns which fact would change the outcome.
    dump.text(0x1000, "FLUFF"); // and no fact says so
    const LayoutCheck check = check_named("verify_species_names");
    const Result result =
        verify_dump(RomFile::from_bytes(dump.bytes), dump.layout, std::span(&check, 1));
    EXPECT_EQ(result.message, "Species name table: expected THORNABEL, read FLUFF.");
    EXPECT_THAT(result.detail, testing::HasSubstr("layout.species_names"));
    EXPECT_THAT(result.detail, testing::HasSubstr("texts.first_species"));
}

TEST(LayoutChecks, StopAtTheFirstFailure) {
    const LayoutCheck good = {"good", [](const RomFile&, const Gen2Layout::LayoutProfile&) {
                                  return Result::success("A text of its own.");
                              }};
    const LayoutCheck bad = {"bad", [](const RomFile&, const Gen2Layout::LayoutProfile&) {
                                 return Result::refusal("Bad.");
                             }};
    const LayoutCheck worse = {"worse", [](const RomFile&, const Gen2Layout::LayoutProfile&) {
                                   return Result::refusal("Worse.");
                               }};
    const RomFile rom = RomFile::from_bytes({}, "tarsel");
    // Naming the template argument lets the calls pass {} for the profile and a std::array for the
    // span, neither of which could be deduced.
    const auto verify = verify_dump<Gen2Layout::LayoutProfile>;
    // The success before it does not end the run, and the refusal after it is not reached.
    EXPECT_EQ(verify(rom, {}, std::array{good, bad, worse}).message, "Bad.");
    // When all pass, the answer is verify_dump's own and not the text of a single check.
    EXPECT_EQ(verify(rom, {}, std::array{good, good}).message, "Layout verified.");
}

} // namespace
} // namespace tavrel::Gen2Import
