/*
 * Runs short scripts on a small test cartridge without a field around them and checks the
 * variables, the state and the requests that they leave. A script is started once and then driven
 * by tick, one call for each frame; a tick runs on until a command waits, ends the script or
 * fails. Results are read from the event data and the request list, which the context shares with
 * the test.
 */
#include "game/gen3/field/scripts/script_context.h"

#include <gtest/gtest.h>

#include "test_game/test_field.h"
#include "test_game/test_field_scripts.h"

namespace tavrel {
namespace {

using State = Gen3ScriptContext::State;

// Each line of a script takes one number, counted from these, so @103 is the fourth line of the
// script at 100. The gaps keep the scripts from running into each other.
constexpr int START = 100, CALLED = 200, STANDARD = 300;

/// A script on a cartridge, with another that it can call and one standard script.
class Running {
public:
    explicit Running(const std::vector<std::string>& lines,
                     const std::vector<std::string>& called = {"return"})
        : game(cartridge_with(lines, called).build()) {
        script.start(START);
    }

    // It is static because it runs while the first member is still being initialized. The list of
    // standard scripts has a single entry, so number 0 is found and number 9 is missing.
    static TestGameBuilder cartridge_with(const std::vector<std::string>& lines,
                                          const std::vector<std::string>& called) {
        TestGameBuilder cartridge = field_cartridge("thessol", {});
        add_field_script(cartridge, START, lines);
        add_field_script(cartridge, CALLED, called);
        add_field_script(cartridge, STANDARD, {"addvar 0x4001 10", "return"});
        cartridge.record(RomCache::WORLD_SCRIPTS)["standard"] = List{STANDARD};
        return cartridge;
    }

    // The order matters: members are initialized as they are declared, and the script is built
    // from the three before it.
    TestGame game;
    Gen3EventData events{"thessol"};
    Gen3Requests requests;
    Gen3ScriptContext script{game->gen3_field(), events, requests};
};

TEST(Gen3ScriptContext, ComputesAndJumps) {
    struct Case {
        const char* what;
        std::vector<std::string> lines;
        int result; ///< in variable 0x4001
    };
    // Variables begin at 0. The condition of goto_if is 1 for equal, 2 for greater and 5 for not
    // equal. In the first case addvar adds the number 0x4002 itself and not the 7 in that
    // variable, whereas subvar looks it up: 9 - 7 = 2. The local 0x1FF equals 255 because its low
    // byte is 0xFF. The standard script adds 10, so coming back from it gives 10 + 1 = 11.
    const Case cases[] = {
        {"a sum takes the number itself",
         {"setvar 0x4002 7", "addvar 0x4001 0x4002", "end"},
         0x4002},
        {"a difference looks into the variable",
         {"setvar 0x4002 7", "setvar 0x4001 9", "subvar 0x4001 0x4002", "end"},
         2},
        {"a copy of a number is the number", {"copyvar 0x4001 5", "end"}, 5},
        {"equal",
         {"compare_var_to_value 0x4001 0", "goto_if 1 @103", "end", "setvar 0x4001 1", "end"},
         1},
        {"not greater",
         {"compare_var_to_value 0x4001 1", "goto_if 2 @103", "end", "setvar 0x4001 1", "end"},
         0},
        {"a flag that is clear is not equal",
         {"checkflag 40", "goto_if 5 @103", "end", "setvar 0x4001 1", "end"},
         1},
        {"locals compare by their low bytes",
         {"loadword 0 0x1FF", "compare_local_to_value 0 255", "goto_if 1 @104", "end",
          "setvar 0x4001 1", "end"},
         1},
        {"a call comes back", {"call @300", "addvar 0x4001 1", "end"}, 11},
        {"a standard script is called by its number", {"callstd 0", "addvar 0x4001 1", "end"}, 11},
        {"one that is missing is passed over", {"gotostd 9", "addvar 0x4001 1", "end"}, 1},
        {"a jump out of the cartridge ends the script", {"goto 0x02000000", "setvar 0x4001 1"}, 0},
        {"nobody called", {"return", "setvar 0x4001 1"}, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Running run(c.lines);
        run.script.tick();
        EXPECT_EQ(run.script.state(), State::STOPPED);
        EXPECT_EQ(run.events.var_get(0x4001), c.result);
        EXPECT_TRUE(run.requests.empty());
    }
}

TEST(Gen3ScriptContext, KeepsNineteenCalls) {
    // It calls itself until the variable is 25; each return counts back up.
    Running run({"call @200", "end"}, {"addvar 0x4001 1", "compare_var_to_value 0x4001 25",
                                       "call_if 0 @200", "addvar 0x4002 1", "return"});
    run.script.tick();
    EXPECT_EQ(run.script.state(), State::STOPPED);
    EXPECT_EQ(run.events.var_get(0x4002), 19);
}

TEST(Gen3ScriptContext, Waits) {
    Running run({"delay 2", "setvar 0x4001 1", "waitstate", "setvar 0x4001 2", "waitmessage",
                 "setvar 0x4001 3", "warp 0 0 0 0 0", "setvar 0x4001 4", "end"});
    // Plays one frame, telling the script whether what it waits for is done, and gives back how
    // far it has come.
    const auto tick = [&](bool done = false) {
        run.script.tick(done);
        return run.events.var_get(0x4001);
    };
    EXPECT_EQ(tick(), 0);
    EXPECT_EQ(tick(), 0);
    EXPECT_EQ(tick(), 0) << "goes on one frame after the delay";
    EXPECT_EQ(tick(), 1);
    ASSERT_EQ(run.requests.size(), 1u);
    EXPECT_EQ(run.requests[0].kind, Gen3Request::Kind::WAITSTATE);
    // The request names the waiting instruction itself, the third line.
    EXPECT_EQ(run.requests[0].script, START + 2);
    // Being told that something is done does not end a waitstate; that takes resume.
    EXPECT_EQ(tick(true), 1);
    run.script.resume();
    EXPECT_EQ(tick(), 2);
    EXPECT_EQ(tick(), 2);
    EXPECT_EQ(tick(true), 2);
    EXPECT_EQ(tick(), 3) << "the frame after what it waited for";
    EXPECT_EQ(run.script.state(), State::RUNNING) << "what follows a warp comes later";
    EXPECT_EQ(tick(), 4);
}

TEST(Gen3ScriptContext, StopsAtWhatItCannotDo) {
    struct Case {
        std::vector<std::string> lines;
        std::string_view reason;
        int script;
    };
    // The number is that of the instruction that failed: nop passes, so the failure lies one
    // further, even where no instruction follows. The last script jumps to itself without waiting,
    // and the budget is what makes the tick return.
    const Case cases[] = {
        {{"nop", "special 5", "end"}, "unsupported_command", START + 1},
        {{"nop"}, "missing_instruction", START + 1},
        {{"loadword 4 1"}, "unsupported_command", START},
        {{"goto_if 6 @100"}, "unsupported_command", START},
        {{"random 0x4001"}, "unsupported_command", START},
        {{"goto @100"}, "instruction_budget", START},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.lines.back());
        Running run(c.lines);
        run.script.tick();
        EXPECT_EQ(run.script.state(), State::FAULT);
        ASSERT_EQ(run.requests.size(), 1u);
        EXPECT_EQ(run.requests[0].kind, Gen3Request::Kind::SCRIPT_ERROR);
        EXPECT_EQ(run.requests[0].name, c.reason);
        EXPECT_EQ(run.requests[0].script, c.script);
    }
}

TEST(Gen3ScriptContext, HandsOverWhatConcernsTheField) {
    Running run({"loadword 0 @7", "message 0", "random 3", "end"});
    std::vector<Gen3Instruction> commands;
    run.script.tick(false, [&](const Gen3Instruction& command) { commands.push_back(command); });
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].command, Gen3Command::MESSAGE);
    // The operand 0 of message stands for the address in local 0, and @7 is written as the
    // cartridge address 0x08000007.
    EXPECT_EQ(commands[0].operands[0], 0x08000007u) << "the text that was loaded before";
    // The one draw has moved the generator on, so random is carried out by the context itself and
    // not handed over.
    EXPECT_EQ(run.events.random.value, 24691u);
}

TEST(Gen3ScriptContext, ChoosesAScriptOfTheMap) {
    Running run({"setvar 0x4001 1", "end"});
    Gen3Map map;
    // A condition is a variable, the value it must have and the script to start. The second table
    // of type 2 would match at once, since 0x4005 is still 0, but it is not looked at.
    map.scripts = {{.type = 2, .conditions = {{0x4005, 3, CALLED}}},
                   {.type = 2, .conditions = {{0x4005, 0, START}}},
                   {.type = 5, .script = START}};
    EXPECT_FALSE(run.script.start_map_script(map, 2)) << "only the first table counts";
    EXPECT_FALSE(run.script.start_map_script(map, 3));
    run.events.var_set(0x4005, 3);
    EXPECT_TRUE(run.script.start_map_script(map, 2));
    // This start replaces the script chosen just before, which would have returned without setting
    // anything.
    EXPECT_TRUE(run.script.start_map_script(map, 5));
    run.script.tick();
    EXPECT_EQ(run.events.var_get(0x4001), 1);
}

} // namespace
} // namespace tavrel
