/*
 * Checks how written scripts, texts, movements, menus and trainers become the bytes that the game
 * runs, and how mistakes are told. The helpers take a source through read_lines, declare_events
 * and assemble_scripts in this order, because events must have their numbers before a script uses
 * them; placed() then fills in addresses as a cartridge would. Results are compared with fixed
 * bytes or handed to the game's own decoders, so that writer and reader must agree. Commands are
 * tried in two numberings, QUENLOE and FIRST_TWO, in which some opcodes differ.
 */
#include "cartridge_kit/script/script_assembler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/gen2/script/movement.h"
#include "game/gen2/script/world_script.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {
namespace {

using testing::HasSubstr;

// The place that placed() assumes for a block: a label at offset 8 has the address $4008 in bank
// 5.
constexpr int BANK = 5, BASE = 0x4000;

ScriptNames names() {
    // Events declared in a source are numbered from 100 on; the trainer's record further below
    // begins with that number.
    ScriptNames names(100);
    names.add("item", "OLD_ROD", 58);
    names.add("item", "COIN", 59);
    names.add("class", "SAILOR", 40);
    names.add("person", "guard", 3);
    names.add_map("harbour", 24, 7);
    return names;
}

AssembledScripts assemble(std::string_view source,
                          ScriptNumbering numbering = ScriptNumbering::QUENLOE) {
    const std::vector<SourceLine> lines = read_lines(source);
    // A fresh set of names for each call keeps the events of one source from being known in the
    // next.
    ScriptNames known = names();
    declare_events(lines, known);
    AssembledScripts scripts = assemble_scripts("town", lines, known, numbering);
    // The two ways of telling success must not contradict each other: there is a message exactly
    // when something went wrong.
    EXPECT_EQ(scripts.ok, scripts.message.empty());
    return scripts;
}

/// The block as it stands in a cartridge, at the start of a bank.
Bytes placed(const KitBlock& block) {
    Bytes bytes = block.bytes;
    for (const KitBlock::Fixup& fixup : block.fixups) {
        const auto label = block.labels.find(fixup.label);
        // A label that is not in this block gets the address 0. That is enough for sources that
        // stand alone; references to other files are tested with a real kit.
        const std::size_t address = label == block.labels.end() ? 0 : BASE + label->second;
        // A bank takes one byte and an address two, low byte first: $4008 is written as 08 40. The
        // cast keeps the low byte here, and the high byte follows below.
        bytes[fixup.at] =
            static_cast<std::uint8_t>(fixup.part == KitBlock::Part::BANK ? BANK : address);
        if (fixup.part != KitBlock::Part::BANK) {
            bytes[fixup.at + 1] = static_cast<std::uint8_t>(address >> 8);
        }
    }
    return bytes;
}

Bytes bytes_of_script(const std::string& lines,
                      ScriptNumbering numbering = ScriptNumbering::QUENLOE) {
    // The script's own line comes first, so s has the address $4000 and the offsets in the
    // expected bytes count from its first command.
    const AssembledScripts scripts = assemble("script s\n" + lines, numbering);
    EXPECT_EQ(scripts.message, "");
    return placed(scripts.block);
}

TEST(ScriptAssembler, WritesCommands) {
    struct Case {
        // The same source in both numberings. In these cases the low opcodes agree, while end is
        // 145 in one and 144 in the other.
        const char* source;
        Bytes quenloe, first_two;
    };
    // A script that runs off its end gets an end of its own, as after closetext, but none follows
    // sjump. Money is written in decimal digits, 123456 as 12 34 56. An if jumps over its body
    // when the condition fails: the test takes 5 bytes and bye 3, so it leads to $4008. With else,
    // the first branch closes with a jump over the second, here to $4009.
    const Case cases[] = {
        {" end", {145}, {144}},
        {" faceplayer\n opentext\n closetext", {107, 71, 73, 145}, {106, 71, 73, 144}},
        {" givemoney 0 123456\n end",
         {34, 0, 0x12, 0x34, 0x56, 145},
         {34, 0, 0x12, 0x34, 0x56, 144}},
        {" givevell 7, 5, 0\n end", {45, 7, 5, 0, 0, 145}, {45, 7, 5, 0, 0, 144}},
        {" givevell_named 7 5 0 n n\n end\nstring n\n A",
         {45, 7, 5, 0, 1, 0x0A, 0x40, 0x0A, 0x40, 145, 0x80, 0x50},
         {45, 7, 5, 0, 1, 0x0A, 0x40, 0x0A, 0x40, 144, 0x80, 0x50}},
        {" warp harbour 5 6\n end", {60, 24, 7, 5, 6, 145}, {60, 24, 7, 5, 6, 144}},
        {" warp 3/1 5 6\n end", {60, 3, 1, 5, 6, 145}, {60, 3, 1, 5, 6, 144}},
        {" readmem $D073\n end", {25, 0x73, 0xD0, 145}, {25, 0x73, 0xD0, 144}},
        {" turnobject guard left\n end", {118, 3, 2, 145}, {117, 3, 2, 144}},
        {" again:\n sjump again", {3, 0x00, 0x40}, {3, 0x00, 0x40}},
        {" farscall s\n end", {1, 5, 0x00, 0x40, 145}, {1, 5, 0x00, 0x40, 144}},
        {" if has COIN\n  bye\n end",
         {33, 59, 8, 0x08, 0x40, 84, 73, 145, 145},
         {33, 59, 8, 0x08, 0x40, 83, 73, 144, 144}},
        {" unless value is 2\n  wildon\n else\n  wildoff\n",
         {6, 2, 0x08, 0x40, 55, 3, 0x09, 0x40, 56, 145},
         {6, 2, 0x08, 0x40, 55, 3, 0x09, 0x40, 56, 144}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.source);
        EXPECT_EQ(bytes_of_script(c.source), c.quenloe);
        EXPECT_EQ(bytes_of_script(c.source, ScriptNumbering::FIRST_TWO), c.first_two);
    }
}

// The assembler's table and the decoder's were written apart: each command must come back as
// itself.
TEST(ScriptAssembler, AgreesWithTheDecoder) {
    for (const bool quenloe : {true, false}) {
        const auto numbering = quenloe ? ScriptNumbering::QUENLOE : ScriptNumbering::FIRST_TWO;
        int commands = 0;
        for (int opcode = 0; opcode < 256; ++opcode) {
            // An opcode that the decoder does not know has an empty name, and then the assembler
            // must not know it either.
            const std::string name(Gen2WorldScript::command_name(opcode, quenloe));
            const KitCommand* command = find_command(name, numbering);
            ASSERT_EQ(command == nullptr, name.empty()) << name;
            if (!command) {
                continue;
            }
            ++commands;
            std::string line = " " + name;
            Bytes numbers;
            for (const std::string_view kind : {command->operands}) {
                // Builds a line with a harmless value for each operand, so that any command can be
                // assembled without knowing what it does. Words that name no kind of operand are
                // passed over.
                for (const std::string& word : split_text(kind, ' ')) {
                    const OperandKind* operand = find_operand_kind(word);
                    if (!operand) {
                        continue;
                    }
                    // These operands are addresses, so a number will not do. They get the label of
                    // a block of the fitting kind, all of which are added to the source below.
                    const bool refers =
                        operand->form == OperandKind::ADDRESS || operand->form == OperandKind::FAR;
                    line += !refers ? operand->form == OperandKind::MAP ? " 9/9" : " 9"
                            : word == "text" || word == "far_text" ? " t"
                            : word == "string"                     ? " n"
                            : word == "movement"                   ? " v"
                            : word == "menu"                       ? " m"
                                                                   : " s";
                }
            }
            // The script stands first and the text t right behind it, which makes the offset of t
            // the length of the script.
            const std::string source =
                "script s\n" + line +
                "\ntext t\n A\nstring n\n A\nmovement v\n step up\nmenu m\n A\n";
            const AssembledScripts scripts = assemble(source, numbering);
            ASSERT_EQ(scripts.message, "") << source;
            const ScriptCommand decoded =
                Gen2WorldScript::command_at(scripts.block.bytes, 0, quenloe);
            EXPECT_EQ(decoded.name, name);
            const std::size_t end =
                std::min(scripts.block.labels.at("town.t"), scripts.block.bytes.size());
            // The script holds the one command and, where the game would run on after it, the end
            // that the assembler adds as one more byte. If the two tables disagree about the
            // operands, the lengths differ.
            EXPECT_EQ(decoded.width + (Gen2WorldScript::continues_after(opcode, quenloe) ? 1 : 0),
                      static_cast<int>(end))
                << name;
        }
        // Without the counts the test would also pass if both tables had lost the same commands.
        EXPECT_EQ(commands, quenloe ? 170 : 162);
    }
}

TEST(ScriptAssembler, WritesWhatStandsBelowACommand) {
    // Texts, menu entries and steps stand indented below their command and need no names; the
    // assembler stores them behind the script and points to them. Within a text the second line, a
    // third line and a new paragraph after an empty line each get a different break.
    const AssembledScripts scripts = assemble(R"(
script fisher
    say
        Hello, <PLAYER>!
        One
        Two

        Three
        <SFX_ITEM>
    choose
        YES
        MAYBE
    move me
        step up 2
        wait 3
)");
    ASSERT_EQ(scripts.message, "");
    const Bytes bytes = placed(scripts.block);
    const ScriptReferences found = Gen2WorldScript::scan_references(bytes, BANK);
    ASSERT_EQ(found.texts.size(), 1u);
    // Turns an address in the bank back into a position in the block.
    const auto at = [&](int address) {
        return ByteView(bytes).subspan(static_cast<std::size_t>(address - BASE));
    };
    EXPECT_EQ(Gen2TextStream::decode(at(found.texts[0].address)).text,
              "Hello, <PLAYER>!\nOne\uE001Two\uE000Three\uE004\uE101");
    ASSERT_EQ(found.movements.size(), 1u);
    // "step up 2" is written as two single steps of 13, while "wait 3" is one byte; 71 ends the
    // movement.
    const Bytes steps = {13, 13, 64, 71};
    EXPECT_TRUE(std::ranges::equal(at(found.movements[0].address).first(4), steps));

    // The command for the text takes an opcode and a two-byte address, so the menu's command
    // begins at 3.
    const ScriptCommand menu = Gen2WorldScript::command_at(bytes, 3);
    ASSERT_EQ(menu.name, "loadmenu");
    // The header holds the frame as top, left, bottom and right. Two entries of two rows each and
    // the border fill rows 0 to 5. In the data, 2 is the number of entries, each of which ends
    // with $50.
    const Bytes header = {0x40, 0, 0, 5, 7}, data = {0x80, 2, 0x98, 0x84, 0x92, 0x50, 0x8C, 0x80};
    EXPECT_TRUE(std::ranges::equal(at(menu.address).first(5), header));
    EXPECT_EQ(at(menu.address)[7], 1);
    // Bytes 5 and 6 of the header are the address of the data, low byte first.
    const int data_address = at(menu.address)[5] | at(menu.address)[6] << 8;
    EXPECT_TRUE(std::ranges::equal(at(data_address).first(8), data));
}

TEST(ScriptAssembler, FitsTheFrameOfAMenu) {
    // The place is given as column 4, row 2, but stored with the row first. $12 stands for one row
    // of two columns, which are 4 apart, so the right edge is 4 + 2 * 4 = 12. The header is 8
    // bytes long, hence the data at $4008, and the entries begin at offset 17, which is $4011.
    const AssembledScripts scripts = assemble("menu m at 4 2 columns 2 wrap\n AB\n C");
    ASSERT_EQ(scripts.message, "");
    EXPECT_EQ(placed(scripts.block),
              (Bytes{0x40, 2,    4,    5, 12, 0x08, 0x40, 1,    0xA0, 0x12, 4,
                     BANK, 0x11, 0x40, 0, 0,  0,    0x80, 0x81, 0x50, 0x82, 0x50}));
}

TEST(ScriptAssembler, PutsScriptsIntoACartridge) {
    const std::vector<SourceLine> lines = read_lines(R"(
events
    beat_finn
trainer finn SAILOR 2 beat_finn
    before
        Hey!
    beaten
        Ouch!
    after
        farscall harbour.bell
        jumptext legend
text legend elsewhere
    Long ago
)");
    const std::vector<SourceLine> harbour = read_lines("script bell\n waitsfx");
    Gen2Kit kit("belvan");
    kit.names = names();
    // The events must be in the kit's names before place_scripts() reads the lines that use them.
    declare_events(lines, kit.names);
    kit.place_scripts("town", lines, Place::at(BankedAddress{BANK, BASE}));
    kit.place_scripts("harbour", harbour, Place::at(BankedAddress{9, 0x4321}));
    const ComposedCartridge cartridge = kit.compose();
    ASSERT_TRUE(cartridge.ok) << cartridge.message;
    const RomFile rom = RomFile::from_bytes(cartridge.dump, cartridge.id);

    const int start = RomFile::linear(BANK, BASE);
    // Event 100 in two bytes, class 40 and number 2, then the addresses of the texts before and
    // after the fight, two empty bytes, and the address of the script that follows. The record is
    // 12 bytes long, so that script is at $400C.
    const Bytes record = {100, 0, 40, 2, 0x18, 0x40, 0x1E, 0x40, 0, 0, 0x0C, 0x40}, // the trainer
        after = {1, 9, 0x21, 0x43, 82, 0x13, 0x40, 0x16};
    EXPECT_EQ(rom.slice(start, 12), record);
    // The call carries bank 9 and $4321, where bell lies. The jump leads to $4013, seven bytes
    // into the script, where $16 begins the stub of the text that lies elsewhere.
    EXPECT_EQ(rom.slice(start + 12, 8), after);
    // The text itself begins at $4018 with a byte of its own, so the letters start at $4019.
    EXPECT_EQ(Gen2Text::decode(rom.bytes(), start + 0x19, 4), "Hey!");

    TextContext context;
    // The decoder meets the stub and asks this function for the bytes in the other bank.
    context.far = [&](BankedAddress at) { return rom.view(RomFile::linear(at), 100); };
    EXPECT_EQ(Gen2TextStream::decode(rom.bytes(), start + 0x13, context).text, "Long ago");
}

TEST(ScriptAssembler, TellsTheWriterWhatIsWrong) {
    struct Case {
        const char *source, *message;
    };
    // Messages name the file and, where a single line is to blame, its number. A label of the
    // wrong kind is told apart from a missing one, and the width of a text line is counted in
    // letters: "Nineteen letters ha" has 19 and is too wide.
    const Case cases[] = {
        {"script a\n sya\n", "town:2: there is no command \"sya\""},
        {"script a\n give ROD 1\n", "town:2: there is no item \"ROD\""},
        {"script a\n give OLD_ROD\n", "town:2: a byte is missing"},
        {"script a\n give OLD_ROD 1 2\n", "town:2: \"2\" is too much"},
        {"script a\n give OLD_ROD 300\n", "town:2: \"300\" is too large"},
        {"script a\n remember b\n", "there is no event \"b\""},
        {"script a\n talk b\n", "town:2: there is no text \"b\" in this file"},
        {"script a\n talk a\n", "\"a\" is a script, but a text is needed"},
        {"script a\n end\nscript a\n end\n", "town:3: \"a\" is there already"},
        {"script a\n else\n", "there is no \"if\" above"},
        {"script a\n end\n  end\n", "nothing can stand below"},
        {"script a\n talk\n  Nineteen letters ha\n", "town:3: this line is 19 letters wide"},
        {"script a\n talk\n  100% sure\n", "cannot hold \"100% sure\""},
        {"script a\n move me\n  step\n", "town:3: write it as \"step left\""},
        {"script a\n choose\n  A very very long one\n", "does not fit"},
        {"story a\n end\n", "a block begins with"},
        {"trainer a SAILOR\n", "a trainer's line"},
        {"script a\n ,\n", "there is no command"},
        {"data a\n banana 3\n", "\"banana\" is no kind"},
    };
    for (const Case& c : cases) {
        const AssembledScripts scripts = assemble(c.source);
        EXPECT_FALSE(scripts.ok);
        EXPECT_THAT(scripts.message, HasSubstr(c.message));
    }
    // The command has to be refused in this numbering, not written with a number that means
    // something else.
    EXPECT_FALSE(assemble("script a\n checksave\n", ScriptNumbering::FIRST_TWO).ok);
}

// The writers' page is the first thing that anyone tries out.
TEST(ScriptAssembler, UnderstandsItsOwnManual) {
    const auto page = read_text_file("cartridge_kit/script/writing_scripts.md");
    ASSERT_TRUE(page);
    std::string source;
    for (const std::string& line : split_text(*page, '\n')) {
        // Examples on the page are indented by four spaces. Other lines become empty ones and are
        // not dropped, so a line number in a message is also the line on the page.
        source += line.starts_with("    ") ? line.substr(4) + "\n" : "\n";
    }
    const AssembledScripts scripts = assemble(source);
    EXPECT_EQ(scripts.message, "");
    // A page without indented lines would assemble without a message too, so a fair number of
    // labels must have come out of it.
    EXPECT_GT(scripts.block.labels.size(), 10u);
}

} // namespace
} // namespace tavrel
