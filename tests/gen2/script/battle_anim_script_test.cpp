/*
 * Runs short battle animation programs and compares the opcodes of each frame, the variable left
 * at the end and whether the script failed. Programs are plain bytes placed at address BASE, and
 * their jumps hold absolute addresses with the low byte first. Later tests cover programs that
 * would not end or leave their bytes, decoding without running, and the sound helpers.
 */
#include "game/gen2/script/battle_anim_script.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

using Script = Gen2BattleAnimScript;

constexpr int BASE = 0x4000;

/// The opcodes of every frame up to the end, frames with no command included.
std::vector<Bytes> play(Script& script) {
    // The limit of 100 frames keeps a script that does not finish from hanging the test. A frame
    // is added before the script advances, so a waiting frame shows up as an empty entry.
    std::vector<Bytes> frames;
    while (!script.finished() && frames.size() < 100) {
        Bytes& frame = frames.emplace_back();
        for (const Script::Command& command : script.advance_frame()) {
            frame.push_back(command.byte);
        }
    }
    return frames;
}

TEST(BattleAnimScript, RunsItsProgram) {
    struct Case {
        const char* what;
        Bytes program;
        int parameter;
        std::vector<Bytes> frames;
        int variable;
    };
    // A byte such as 0x02 waits: its own frame is followed by two empty ones. A loop's count is
    // the number of passes, while a countdown with parameter 2 jumps back twice and so makes
    // three. In the last case the call at 4004 is followed by another at 4009, which replaces the
    // remembered return: 400D returns to 400C, and the end there finishes the script without
    // reaching 0xFA at 4007.
    const Case cases[] = {
        {"the end", {0xFF}, 0, {{0xFF}}, 0},
        {"no wait still ends a frame", {0x00, 0xFF}, 0, {{0x00}, {0xFF}}, 0},
        {"a wait", {0x02, 0xFF}, 0, {{0x02}, {}, {}, {0xFF}}, 0},
        {"a loop",
         {0xFA, 0xFD, 3, 0x00, 0x40, 0xFF},
         0,
         {{0xFA, 0xFD, 0xFA, 0xFD, 0xFA, 0xFD, 0xFF}},
         3},
        {"a loop of one pass", {0xFA, 0xFD, 1, 0x00, 0x40, 0xFF}, 0, {{0xFA, 0xFD, 0xFF}}, 1},
        {"a countdown",
         {0xFA, 0xEF, 0x00, 0x40, 0xFF},
         2,
         {{0xFA, 0xEF, 0xFA, 0xEF, 0xFA, 0xEF, 0xFF}},
         3},
        {"a mask", {0xEE, 6, 0x05, 0x40, 0xFF, 0xFA, 0xFF}, 4, {{0xEE, 0xFA, 0xFF}}, 1},
        {"a mask without a bit", {0xEE, 6, 0x05, 0x40, 0xFF, 0xFA, 0xFF}, 8, {{0xEE, 0xFF}}, 0},
        {"a question to the parameter",
         {0xF8, 4, 0x05, 0x40, 0xFF, 0xFA, 0xFF},
         4,
         {{0xF8, 0xFA, 0xFF}},
         1},
        {"a variable that runs over",
         {0xF9, 255, 0xFA, 0xFB, 0, 0x00, 0x41},
         0,
         {
             {0xF9, 0xFA, 0xFB},
         },
         0},
        {"only one way back: the second return ends it",
         {0xFC, 0x04, 0x40, 0xFF, /*4004*/ 0xFE, 0x09, 0x40, 0xFA, 0xFF, /*4009*/ 0xFE, 0x0D, 0x40,
          0xFF, /*400D*/ 0xFF},
         0,
         {{0xFC, 0xFE, 0xFE, 0xFF, 0xFF}},
         0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Script script(c.program, BASE, BASE, c.parameter);
        EXPECT_EQ(play(script), c.frames);
        EXPECT_EQ(script.variable(), c.variable);
        // Just the program starting with 0xF9 fails: 255 plus one wraps to 0, the comparison
        // holds, and the jump goes to 0x4100, past its seven bytes.
        EXPECT_EQ(script.failed(), c.program[0] == 0xF9);
    }
}

TEST(BattleAnimScript, AsksHowTheBallWobbles) {
    // Asks once per frame, as the 0x00 ends the frame and the jump then leads back to the
    // question. The three given answers come in turn, and once they are used up the answer stays
    // 2.
    const Bytes program = {0xDB, 0x00, 0xFC, 0x00, 0x40};
    Script script(program, BASE, BASE, 0, {0, 0, 1});
    for (const int answer : {0, 0, 1, 2, 2}) {
        script.advance_frame();
        EXPECT_EQ(script.variable(), answer);
    }
}

TEST(BattleAnimScript, FailsInsteadOfHanging) {
    // A count of 0 loops without end, so the frame is cut off after 256 commands and the script
    // counts as failed and finished.
    const Bytes endless = {0xFA, 0xFD, 0, 0x00, 0x40};
    Script loop(endless, BASE, BASE);
    EXPECT_EQ(loop.advance_frame().size(), 256u);
    EXPECT_TRUE(loop.failed() && loop.finished());
    EXPECT_TRUE(loop.advance_frame().empty());

    // 0xD0 wants more operands than the three left, so the frame holds just the 0xFA before it.
    const Bytes cut = {0xFA, 0xD0, 1, 2, 3};
    Script truncated(cut, BASE, BASE);
    EXPECT_EQ(truncated.advance_frame().size(), 1u);
    EXPECT_TRUE(truncated.failed());

    // A start right behind the last byte, or below the base, fails at construction.
    EXPECT_TRUE(Script(cut, BASE, BASE + 5).failed());
    EXPECT_TRUE(Script(cut, BASE, 0).failed());
}

TEST(BattleAnimScript, DecodesACommand) {
    const Bytes program = {0xCF, 0xFC, 0x10, 0x45, 0xD5, 1, 2, 3, 4, 5};
    // A wait is a single byte that is its own operand: 0xCF waits 207.
    const Script::Command wait = Script::decode_command(program, BASE, BASE);
    EXPECT_TRUE(wait.ok && wait.name == Script::WAIT && wait.operands[0] == 207 && wait.size == 1);
    const Script::Command jump = Script::decode_command(program, BASE, BASE + 1);
    EXPECT_TRUE(jump.name == Script::JUMP && jump.size == 3 && jump.target == 0x4510);
    const Script::Command load = Script::decode_command(program, BASE, BASE + 4);
    EXPECT_TRUE(load.name == Script::GFX_5 && load.operands[4] == 5 && load.target == -1);
}

TEST(BattleAnimScript, PlacesAndStretchesSounds) {
    EXPECT_EQ(Script::sound_panning(1, false), 15);
    EXPECT_EQ(Script::sound_panning(1, true), 240);
    EXPECT_EQ(Script::sound_panning(6, false), 240);

    const Sound cry{.cry_length = 65535};
    // The length wraps at sixteen bits: 65535 + 192 gives 191, and 65535 + 64 gives 63.
    EXPECT_EQ(Script::cry_with_offsets(cry, 0).cry_length, 191);
    EXPECT_EQ(Script::cry_with_offsets(cry, 5).cry_length, 63);
    EXPECT_EQ(Script::cry_with_offsets(cry, 2).cry_length, 65535);
}

} // namespace
} // namespace tavrel
