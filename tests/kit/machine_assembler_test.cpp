/*
 * Checks that lines of assembly become the right machine code and that faulty lines are named with
 * their reason. The helper assemble() turns a text into a block, in which jumps inside the file
 * are already settled. Addresses that depend on where blocks lie are filled in by
 * KitCartridge::compose(), so the tests for them place the block first and look at the dump or at
 * the message of the cartridge.
 */
#include "cartridge_kit/machine_code/machine_assembler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/kit_cartridge.h"

namespace tavrel {
namespace {

using testing::HasSubstr;

// Names that a source may use for numbers. A label of the same name is refused, since it could no
// longer be told which of the two is meant.
const MachineNumbers NUMBERS = {{"event_flags", 0xD747}, {"joy_held", 0xFFB4}, {"OLD_ROD", 0x4C}};

MachineCode assemble(std::string_view source) {
    return assemble_machine_code("harbour", read_lines(source), NUMBERS);
}

TEST(MachineAssembler, WritesWhatTheProcessorReads) {
    struct Case {
        const char* line;
        Bytes bytes;
    };
    // Values of two bytes stand with the low byte first, so event_flags + 2 = $D749 becomes 49 D7.
    // Negative numbers wrap within a byte, -2 to $FE. With ldh the high byte $FF is implied, and
    // of $FFB4 just B4 is written.
    const Case cases[] = {
        {"ld bc, $1234", {0x01, 0x34, 0x12}},
        {"dec b", {0x05}},
        {"ld b, 255", {0x06, 0xFF}},
        {"ld c, -1", {0x0E, 0xFF}},
        {"rrca", {0x0F}},
        {"ld de, event_flags", {0x11, 0x47, 0xD7}},
        {"inc de", {0x13}},
        {"add hl, de", {0x19}},
        {"ld hl, event_flags + 2", {0x21, 0x49, 0xD7}},
        {"ld [hl+], a", {0x22}},
        {"inc h", {0x24}},
        {"ld a, [hl+]", {0x2A}},
        {"dec l", {0x2D}},
        {"dec [hl]", {0x35}},
        {"ld [hl], 7", {0x36, 0x07}},
        {"inc a", {0x3C}},
        {"ld a, OLD_ROD", {0x3E, 0x4C}},
        {"ld b, l", {0x45}},
        {"ld d, h", {0x54}},
        {"ld h, [hl]", {0x66}},
        {"ld l, a", {0x6F}},
        {"ld [hl], a", {0x77}},
        {"ld a, b", {0x78}},
        {"ld a, [hl]", {0x7E}},
        {"add a, a", {0x87}},
        {"adc a, b", {0x88}},
        {"and a", {0xA7}},
        {"xor a", {0xAF}},
        {"cp c", {0xB9}},
        {"pop bc", {0xC1}},
        {"add a, 3", {0xC6, 0x03}},
        {"ret", {0xC9}},
        {"ret nz", {0xC0}},
        {"ret c", {0xD8}},
        {"sub 2", {0xD6, 0x02}},
        {"ldh [joy_held], a", {0xE0, 0xB4}},
        {"push hl", {0xE5}},
        {"and $0F", {0xE6, 0x0F}},
        {"ld [event_flags], a", {0xEA, 0x47, 0xD7}},
        {"ldh a, [$FFB4]", {0xF0, 0xB4}},
        {"pop af", {0xF1}},
        {"push af", {0xF5}},
        {"or 1", {0xF6, 0x01}},
        {"ld a, [event_flags]", {0xFA, 0x47, 0xD7}},
        {"cp 9", {0xFE, 0x09}},
        {"jp nc, $0150", {0xD2, 0x50, 0x01}},
        {"call z, $0150", {0xCC, 0x50, 0x01}},
        {"swap a", {0xCB, 0x37}},
        {"srl a", {0xCB, 0x3F}},
        {"bit 3, a", {0xCB, 0x5F}},
        {"res 7, [hl]", {0xCB, 0xBE}},
        {"set 5, [hl]", {0xCB, 0xEE}},
        {"byte 12, $FF, -2", {0x0C, 0xFF, 0xFE}},
        {"word 1, event_flags", {0x01, 0x00, 0x47, 0xD7}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.line);
        const MachineCode code = assemble(c.line);
        // Success leaves the message empty, and comparing the text itself shows the reason when a
        // line is refused.
        EXPECT_EQ(code.message, "");
        EXPECT_EQ(code.block.bytes, c.bytes);
    }
}

TEST(MachineAssembler, LeadsToLabelsInTheFileAndBeyond) {
    const MachineCode code = assemble(
        "fisher:\n"
        "    ld a, [event_flags + 5]\n"
        "    bit 3, a\n"
        "    jr nz, met // further below\n"
        "    ld b, bank(texts.hello)\n"
        "    ld hl, texts.hello + 1\n"
        "    call home.print\n"
        "    jr fisher\n"
        "met:\n"
        "    jp fisher\n"
        "table:\n"
        "    word met\n");
    ASSERT_EQ(code.message, "");

    KitCartridge kit("tarsel");
    kit.place("home.print", Bytes{0xC9}, Place::at(0x2000));
    kit.place("texts.hello", Bytes{0x50}, Place::at(0x1C010));
    // $18100 is $4100 in bank 6, while texts.hello at $1C010 is $4010 in bank 7. The plain address
    // in bank 7 is accepted in code that also asks for bank(texts.hello); home.print lies in the
    // first bank, which is in reach from everywhere.
    kit.place("harbour", code.block, Place::at(0x18100));
    const ComposedCartridge cartridge = kit.compose();
    ASSERT_EQ(cartridge.message, "");
    // Relative jumps count from the end of the instruction. The jr nz ends at $4107 and met is
    // $4111, which gives $0A; jr fisher ends at $4111 and goes 17 bytes back to $4100, which gives
    // $EF.
    const Bytes expected = {
        0xFA, 0x4C, 0xD7, // 4100
        0xCB, 0x5F,       // 4103
        0x20, 0x0A,       // 4105
        0x06, 0x07,       // 4107
        0x21, 0x11, 0x40, // 4109
        0xCD, 0x00, 0x20, // 410C
        0x18, 0xEF,       // 410F
        0xC3, 0x00, 0x41, // 4111
        0x11, 0x41,       // 4114
    };
    EXPECT_EQ(Bytes(cartridge.dump.begin() + 0x18100,
                    cartridge.dump.begin() + 0x18100 + static_cast<int>(expected.size())),
              expected);
}

TEST(MachineAssembler, CodeCannotBeReachedInAnotherBank) {
    KitCartridge kit("tarsel");
    kit.place("far.away", Bytes{0xC9}, Place::in_bank(3));
    // The block assembles without complaint, as the assembler cannot know where far.away will lie.
    // It is compose() that finds two different banks and no bank(far.away) in the code.
    kit.place("harbour", assemble("ld hl, far.away\ncall far.away").block, Place::in_bank(4));
    EXPECT_EQ(kit.compose().message,
              "harbour in bank 4 points to far.away in bank 3, but says no bank.");
}

TEST(MachineAssembler, NamesTheLineAndWhatIsWrong) {
    struct Case {
        const char* source;
        const char* message;
    };
    const Case cases[] = {
        {"\nld [hl], [hl]", "harbour, line 2: the processor knows no \"ld [hl], [hl]\"."},
        {"ld b, [event_flags]", "knows no"},
        {"bit 8, a", "knows no"},
        {"ret nz, z", "knows no"},
        {"ld a, 256", "\"256\" does not fit here"},
        {"ldh a, [$D000]", "does not fit here"},
        {"ld a, somewhere", "there is no number \"somewhere\""},
        {"ld hl, somewhere", "there is no \"somewhere\" in this file"},
        {"ld hl, event_flags + x", "a number must stand behind the sign"},
        {"a:\na:", "line 2: \"a\" is there already"},
        {"event_flags:", "is there already"},
        {"jr texts.hello", "there is no \"texts.hello\" in this file"},
        {"byte", "a value must follow"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.source);
        const MachineCode code = assemble(c.source);
        EXPECT_FALSE(code.ok);
        EXPECT_THAT(code.message, HasSubstr(c.message));
    }
    // 127 nops and the two bytes of the jr itself make a way back of 129 bytes, one more than the
    // 128 that a signed byte can hold.
    std::string far = "start:\n";
    for (int i = 0; i < 127; ++i) {
        far += "nop\n";
    }
    EXPECT_THAT(assemble(far + "jr start").message, HasSubstr("too far away"));
}

} // namespace
} // namespace tavrel
