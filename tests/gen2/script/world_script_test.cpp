/*
 * Checks how world scripts are decoded in two numberings, chosen by a flag: one for Quenloe and
 * one for the first two editions. Single commands are decoded to records and cut short at every
 * length, numbers are translated between the editions, and a whole script is scanned for the
 * addresses it refers to. Further tests settle which commands end a run and read small tables
 * whose limits and end marks decide between success and a named reason.
 */
#include "game/gen2/script/world_script.h"

#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/gen2/script/script_opcodes.h"

namespace tavrel {
namespace {

using namespace Gen2WorldScript;

// Names for the edition flag, so that calls below do not show a bare true or false.
constexpr bool QUENLOE = true, FIRST_TWO = false;

// Compares each command with its exact JSON, so names, values and the order of the fields all
// count. The same byte can mean different commands: 82 is farjumptext with a bank in Quenloe, four
// bytes wide, and jumptext with three bytes in the others.
TEST(WorldScript, DecodesBothNumberings) {
    struct Case {
        Bytes bytes;
        bool quenloe;
        const char* record;
    };
    // Addresses have their low byte first, so 0x00, 0x40 is 16384, but amount_bytes keeps the
    // bytes as they stand. The width of givevell depends on its trainer byte: 5 with zero, 9 with
    // one, as two addresses follow.
    const Case cases[] = {
        {{6, 2, 0x00, 0x40}, FIRST_TWO, R"("name":"ifequal","width":4,"value":2,"address":16384)"},
        {{6, 2, 0x00, 0x40}, QUENLOE, R"("name":"ifequal","width":4,"value":2,"address":16384)"},
        {{0x22, 0, 0x00, 0x30, 0x00},
         QUENLOE,
         R"("name":"givemoney","width":5,"account":0,"amount_bytes":[0,48,0])"},
        {{45, 7, 5, 0, 0},
         QUENLOE,
         R"("name":"givevell","width":5,"mirelk":7,"level":5,"item":0,"trainer":0)"},
        {{45, 7, 5, 9, 1, 0x10, 0x40, 0x20, 0x40},
         FIRST_TWO,
         R"("name":"givevell","width":9,"mirelk":7,"level":5,"item":9,"trainer":1,"nickname_address":16400,"ot_name_address":16416)"},
        {{82, 3, 0x00, 0x41},
         QUENLOE,
         R"("name":"farjumptext","width":4,"bank":3,"address":16640)"},
        {{82, 0x00, 0x41}, FIRST_TWO, R"("name":"jumptext","width":3,"address":16640)"},
        {{85}, QUENLOE, R"("name":"promptbutton","width":1)"},
        {{85, 25}, FIRST_TWO, R"("name":"vellpic","width":2,"mirelk":25)"},
        {{116, 255}, QUENLOE, R"("name":"loademote","width":2,"value":255)"},
        {{145, 1}, FIRST_TWO, R"("name":"reloadend","width":2,"value":1)"},
        {{158, 2, 9}, FIRST_TWO, R"("name":"swarm","width":3,"map_group":2,"map_number":9)"},
        {{160, 1, 2, 9},
         QUENLOE,
         R"("name":"swarm","width":4,"flag":1,"map_group":2,"map_number":9)"},
        {{160}, FIRST_TWO, R"("name":"credits","width":1)"},
        {{159, 4, 5}, QUENLOE, R"("name":"verbosegiveitemvar","width":3,"item":4,"variable":5)"},
        {{161, 3, 2, 9, 5, 6},
         FIRST_TWO,
         R"("name":"warpfacing","width":6,"facing":3,"map_group":2,"map_number":9,"x":5,"y":6)"},
        {{169}, QUENLOE, R"("name":"checksave","width":1)"},
    };
    for (const Case& c : cases) {
        const ScriptCommand command = command_at(c.bytes, 0, c.quenloe);
        EXPECT_EQ(write_json(command.to_record(), JsonKeys::KEEP, JsonShape::ONE_LINE),
                  R"({"ok":true,"offset":0,"opcode":)" + std::to_string(c.bytes[0]) + "," +
                      c.record + "}");
        // Starts at one byte because an opcode must be present here; a missing one has a reason of
        // its own, tested below.
        for (std::size_t length = 1; length < c.bytes.size(); ++length) {
            const ScriptCommand cut = command_at(ByteView(c.bytes).first(length), 0, c.quenloe);
            EXPECT_EQ(cut.reason, "truncated_operands");
            // A cut command still reports the width it needs. For givevell that is 5 until the
            // trainer byte, the fifth, can be read, and from then on the full width.
            EXPECT_EQ(cut.width, length < 5 && c.bytes[0] == GIVEVELL ? 5 : command.width);
        }
    }
}

TEST(WorldScript, RefusesWhatIsNoCommand) {
    EXPECT_EQ(command_at(Bytes{1}, 1).reason, "truncated_opcode");
    EXPECT_EQ(command_at(Bytes{1}, -1).reason, "truncated_opcode");
    for (int opcode = 0; opcode < 256; ++opcode) {
        // Nine bytes are as many as the widest command above takes, so a known opcode does not
        // fail for lack of operands.
        const Bytes bytes(9, static_cast<std::uint8_t>(opcode));
        for (const bool quenloe : {QUENLOE, FIRST_TWO}) {
            // Known opcodes run without holes from 0 to 169 in Quenloe and to 161 in the first
            // two.
            const bool known = opcode < (quenloe ? 170 : 162);
            const ScriptCommand command = command_at(bytes, 0, quenloe);
            EXPECT_EQ(command.ok, known) << opcode;
            EXPECT_EQ(command.reason, known ? "" : "unsupported_command");
            EXPECT_EQ(command.name.empty(), !known);
        }
    }
}

TEST(WorldScript, KnowsTheNumbersOfBothEditions) {
    struct Case {
        int first, quenloe;
    };
    // The numbers drift apart where Quenloe has commands the others lack: 157 becomes 158, but 158
    // becomes 160, because verbosegiveitemvar takes 159. raw_opcode and source_opcode must undo
    // each other, and both numbers must carry the same name.
    for (const Case& c : {Case{81, 81},
                          {BELVAN_END, END},
                          {BELVAN_FACEPLAYER, FACEPLAYER},
                          {157, 158},
                          {158, 160},
                          {161, 163}}) {
        EXPECT_EQ(raw_opcode(c.first, QUENLOE), c.quenloe);
        EXPECT_EQ(source_opcode(c.quenloe, QUENLOE), c.first);
        EXPECT_EQ(command_name(c.quenloe, QUENLOE), command_name(c.first, FIRST_TWO));
        EXPECT_EQ(raw_opcode(c.first, FIRST_TWO), c.first);
    }
    // Here the translation runs the other way: a number of the first two becomes Quenloe's, and
    // Quenloe's own stay as they are. -1 marks an index with no counterpart, as for 110.
    for (const auto& [first, quenloe] :
         {std::pair{46, 46}, {47, 48}, {108, 166}, {110, -1}, {111, 168}, {112, 113}}) {
        EXPECT_EQ(special_index(first, FIRST_TWO), quenloe);
        EXPECT_EQ(special_index(first, QUENLOE), first);
    }
    // Without the flag these functions answer as for Quenloe, so callers working with the first
    // two must pass it: END is terminal by default but not under FIRST_TWO.
    EXPECT_TRUE(is_terminal(END) && is_terminal(ENDCALLBACK) &&
                is_terminal(BELVAN_ENDCALLBACK, FIRST_TWO));
    EXPECT_FALSE(is_terminal(END, FIRST_TWO));
    EXPECT_TRUE(is_text_jump(JUMPTEXTFACEPLAYER, FIRST_TWO) && !is_text_jump(JUMPTEXTFACEPLAYER));
    EXPECT_TRUE(is_text_pointer_command(JUMPTEXTFACEPLAYER) &&
                !is_text_pointer_command(WAITBUTTON));
    EXPECT_TRUE(is_waitbutton(BELVAN_WAITBUTTON, FIRST_TWO) && is_promptbutton(PROMPTBUTTON));
}

// Tries every byte in both editions against the names that end a run. Comparing names keeps the
// list valid for both numberings. A number without a command is not on it and is therefore
// expected to go on.
TEST(WorldScript, StopsWhereTheRunEnds) {
    const std::string_view last[] = {"sjump",
                                     "farsjump",
                                     "memjump",
                                     "jumpstd",
                                     "jumptextfaceplayer",
                                     "farjumptext",
                                     "jumptext",
                                     "scripttalkafter",
                                     "stopandsjump",
                                     "endcallback",
                                     "end",
                                     "reloadend",
                                     "endall",
                                     "describedecoration",
                                     "fruittree",
                                     "halloffame",
                                     "credits"};
    for (int opcode = 0; opcode < 256; ++opcode) {
        for (const bool quenloe : {QUENLOE, FIRST_TWO}) {
            EXPECT_EQ(continues_after(opcode, quenloe),
                      !std::ranges::count(last, command_name(opcode, quenloe)))
                << opcode;
        }
    }
}

TEST(WorldScript, ListsWhatARunRefersTo) {
    using Places = std::vector<BankedAddress>;
    // Each target has its own address, so a reference sorted into the wrong list shows at once.
    // The text at 0x4300 is written twice on purpose, and the last WRITETEXT stands behind SJUMP,
    // where the run is over.
    const Bytes script = {
        IFTRUE,    0x00, 0x41,                  //
        FARSCALL,  7,    0x00, 0x42,            //
        WRITETEXT, 0x00, 0x43,                  //
        100,       0x01, 0x43, 0x02,      0x43, // winlosstext
        105,       2,    0x00, 0x44,            // applymovement
        125,       0x00, 0x45,                  // writecmdqueue
        149,       0x00, 0x46,                  // elevator
        121,       9,    0x00, 0x4B,            // changemapblocks
        CALLASM,   9,    0x00, 0x47,      LOADMENU, 0x00, 0x48, WRITETEXT, 0x00, 0x43, //
        SJUMP,     0x00, 0x49, WRITETEXT, 0x00,     0x4A,
    };
    // 5 is the bank the script lies in. Addresses without a bank get it, while FARSCALL and
    // changemapblocks bring their own, 7 and 9.
    const ScriptReferences found = scan_references(script, 5);
    EXPECT_EQ(found.scripts, (Places{{5, 0x4100}, {7, 0x4200}, {5, 0x4900}}));
    // Repeated references are kept, in the order of the script, and 0x4A00 is absent because the
    // scan stops at SJUMP. The addresses of CALLASM and LOADMENU appear in no list.
    EXPECT_EQ(found.texts, (Places{{5, 0x4300}, {5, 0x4301}, {5, 0x4302}, {5, 0x4300}}));
    EXPECT_EQ(found.movements, (Places{{5, 0x4400}}));
    EXPECT_EQ(found.command_queues, (Places{{5, 0x4500}}));
    EXPECT_EQ(found.elevators, (Places{{5, 0x4600}}));
    EXPECT_EQ(found.data, (Places{{9, 0x4B00}}));

    // The bank is written in decimal and the address as four upper-case hex digits, so 31 becomes
    // 001F.
    EXPECT_EQ(pointer_key(3, 16384), "3:4000");
    EXPECT_EQ(pointer_key({12, 31}), "12:001F");
}

TEST(WorldScript, ReadsSmallTables) {
    // An entry needs five bytes; a first byte of zero means there is no queue. Otherwise the
    // address follows it, low byte first.
    EXPECT_EQ(decode_command_queue_entry(Bytes{2, 0, 0x40, 0}).reason, "short_command_queue_entry");
    EXPECT_EQ(decode_command_queue_entry(Bytes{0, 0, 0x40, 0, 0}).reason, "null_command_queue");
    EXPECT_EQ(decode_command_queue_entry(Bytes{2, 1, 0x40, 0, 0}).address, 0x4001);

    // Sixteen rows of four bytes are the most a table may have. With its end byte 255 that makes
    // 65 bytes; a seventeenth row is reported as a missing end even though 255 follows it.
    Bytes stones;
    for (int i = 0; i < 16; ++i) {
        stones.insert(stones.end(), {3, 4, 0x01, 0x40});
    }
    EXPECT_EQ(decode_stone_table(stones).reason, "unterminated_stone_table");
    stones.push_back(255);
    const StoneTable table = decode_stone_table(stones);
    EXPECT_TRUE(table.ok);
    EXPECT_EQ(table.bytes, 65);
    EXPECT_EQ(table.rows.back(), (StoneRow{3, 4, 0x4001}));
    stones.insert(stones.end() - 1, {3, 4, 1, 1});
    EXPECT_EQ(decode_stone_table(stones).reason, "unterminated_stone_table");
    // A table of nothing but its end is valid and takes one byte, while three bytes are neither a
    // row nor an end.
    EXPECT_EQ(decode_stone_table(Bytes{255}).bytes, 1);
    EXPECT_FALSE(decode_stone_table(Bytes{3, 4, 1}).ok);

    struct Case {
        Bytes bytes;
        const char* reason;
    };
    // A list is a count, rows of four bytes and a closing 255. The count is judged first, so a
    // lone 17 is unsupported and not short. In the fifth case the count promises two floors but
    // 255 stands where the second should begin, which makes the list short despite having enough
    // bytes.
    const Case lifts[] = {
        {{}, "short_elevator_list"},
        {{0, 255}, "unsupported_elevator_count"},
        {{17}, "unsupported_elevator_count"},
        {{1, 3, 1, 2}, "short_elevator_list"},
        {{2, 3, 1, 2, 5, 255, 1, 1, 1}, "short_elevator_list"},
        {{1, 3, 1, 2, 5}, "unterminated_elevator_list"},
        {{1, 3, 1, 2, 5, 255}, ""},
    };
    for (const Case& c : lifts) {
        EXPECT_EQ(decode_elevator_floors(c.bytes).reason, c.reason);
    }
    // Takes the last row of the cases, the valid one, by its index, so rows added before it must
    // shift the 6. Its size is one count byte, four for the floor and the end: 6.
    const ElevatorFloors lift = decode_elevator_floors(lifts[6].bytes);
    EXPECT_EQ(lift.bytes, 6);
    EXPECT_EQ(lift.floors, (std::vector<ElevatorFloor>{{3, 1, 2, 5}}));
}

} // namespace
} // namespace tavrel
