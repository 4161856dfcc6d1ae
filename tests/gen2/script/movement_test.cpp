/*
 * Decodes movement streams into commands and checks the fields of each, the reasons given for bad
 * streams, and two helpers for spinning and earthquakes. A stream is a run of opcodes, some with
 * an operand byte, closed by STEP_END.
 */
#include "game/gen2/script/movement.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

using namespace Gen2WorldMovement;

TEST(Movement, DecodesEveryCommand) {
    struct Case {
        Bytes bytes;
        const char* kind;
        int direction, length, value;
    };
    // For turns and steps the low two bits are the direction: 13 is a step in direction 1. Sleeps
    // from 62 to 69 carry their length in the opcode, less 61, while 70 takes it from the next
    // byte, zero included.
    const Case cases[] = {
        {{0}, "turn_head", 0, 0, 0},
        {{7}, "turn_step", 3, 0, 0},
        {{13}, "step", 1, 0, 0},
        {{55}, "fast_jump_step", 3, 0, 0},
        {{56}, "remove_sliding", 0, 0, 0},
        {{61}, "hide_object", 0, 0, 0},
        {{62}, "step_sleep", 0, 1, 0},
        {{69}, "step_sleep", 0, 8, 0},
        {{70, 0}, "step_sleep", 0, 0, 0},
        {{70, 99}, "step_sleep", 0, 99, 0},
        {{72, 5}, "step_wait_end", 0, 0, 5},
        {{73}, "remove_object", 0, 0, 0},
        {{79, 5}, "step_dig", 0, 0, 5},
        {{84}, "show_emote", 0, 0, 0},
        {{88, 5}, "return_dig", 0, 0, 5},
        {{89}, "skyfall_top", 0, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.bytes[0]));
        Bytes bytes = c.bytes;
        bytes.push_back(STEP_END);
        const DecodedMovement movement = decode(bytes);
        ASSERT_TRUE(movement.ok);
        // The byte count includes STEP_END, whereas the command's width below does not.
        EXPECT_EQ(movement.bytes, static_cast<int>(bytes.size()));
        ASSERT_EQ(movement.commands.size(), 1u);
        const MovementCommand& command = movement.commands[0];
        EXPECT_EQ(command.kind, c.kind);
        EXPECT_EQ(command.direction, c.direction);
        EXPECT_EQ(command.length, c.length);
        EXPECT_EQ(command.value, c.value);
        EXPECT_EQ(command.width, static_cast<int>(c.bytes.size()));
    }
    // Decoding stops at the first end, so the unknown 90 behind it does no harm.
    EXPECT_EQ(decode(Bytes{STEP_END, 90}).bytes, 1);
}

TEST(Movement, SaysWhatIsWrong) {
    EXPECT_EQ(decode({}).reason, "missing_movement");
    const DecodedMovement cut = decode(Bytes{12, 85});
    EXPECT_EQ(cut.reason, "truncated_movement_operands");
    // The offset is that of the opcode lacking its operand, and the good command before it is
    // dropped too.
    EXPECT_EQ(cut.offset, 1);
    EXPECT_TRUE(cut.commands.empty());
    const DecodedMovement unknown = decode(Bytes{12, 12, 12, 90});
    EXPECT_EQ(unknown.reason, "unsupported_movement_command");
    EXPECT_EQ(unknown.offset, 3);
    EXPECT_EQ(unknown.opcode, 90);
    EXPECT_EQ(decode(Bytes{12}).reason, "movement_terminator_missing");

    // 127 commands and the end still pass. One more hits the limit, and there the 128 decoded
    // commands are kept.
    Bytes full(127, 12);
    full.push_back(STEP_END);
    EXPECT_TRUE(decode(full).ok);
    full.insert(full.begin(), 12);
    EXPECT_EQ(decode(full).reason, "movement_command_limit");
    EXPECT_EQ(decode(full).commands.size(), 128u);
}

TEST(Movement, Spins) {
    std::vector<int> facings;
    // Sixteen advances make a full turn, four for each facing, so pass 17 shows the first facing
    // again.
    for (int pass = 0, spin = 0; pass < 17; ++pass, spin = spin_advance(spin)) {
        facings.push_back(spin_facing(spin));
    }
    EXPECT_EQ(facings, (std::vector{0, 0, 0, 0, 3, 3, 3, 3, 1, 1, 1, 1, 2, 2, 2, 2, 0}));
    EXPECT_EQ(earthquake_stream(100), (Bytes{85, 100, 70, 36, 71}));
}

} // namespace
} // namespace tavrel
