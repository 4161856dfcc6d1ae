/*
 * Runs small Lua scripts in the machine that a mod gets, and checks what they can reach, that they
 * come to an end, and how values and handles pass between C++ and Lua. Most tests write scripts
 * into a temporary mods folder, let the fixture build a machine over it, run main.lua and then
 * call into the object or function it returned. Errors and printed text come back through
 * callbacks, which the fixture keeps as strings for the checks. A small API with a bell, defined
 * further down, stands for a program object that scripts may hold.
 */
#include "game/mods/lua/lua_machine.h"

#include <gtest/gtest.h>

#include <atomic>
#include <ctime>
#include <lua.hpp>

#include "game/core/random.h"
#include "game/mods/lua/mod_call.h"
#include "game/mods/lua/mod_files.h"
#include "mod_folder.h"

namespace tavrel {
namespace {

// The callbacks of a machine point back into the fixture, so a machine has to be gone before the
// fixture is. Every machine here is a local of its test, which sees to that.
struct Scripts : testing::Test {
    ModFolder folder;
    VellModManifest manifest{.directory = folder.mods / "lamp", .id = "lamp"};
    ModFiles files;
    // Each holds the last message only. An error is kept as operation, colon and message, as in
    // "light: ...".
    std::string failed, printed;

    // The files are opened first, because the machine gets its scripts through them. Each call
    // opens them anew.
    LuaMachine machine() {
        files.open(manifest);
        return LuaMachine("lamp", files,
                          {[this](const std::string& operation, const std::string& message) {
                               failed = operation + ": " + message;
                           },
                           [this](const std::string& text) { printed = text; }});
    }
};

TEST_F(Scripts, ReachNothingOutside) {
    folder.write("lamp/main.lua", R"(
        local oil = require("parts.oil")
        print(oil.price, io, os, debug, load, dofile, string.dump, coroutine)
        return { try = function(self, name) return (pcall(require, name)) end }
    )");
    folder.write("lamp/parts/oil.lua", "return { price = 3 }");
    folder.write("other.lua", "return 1");
    // The link lies inside the mod's folder but points out of it, so looking at the name alone
    // would let it pass.
    std::filesystem::create_symlink(folder.mods / "other.lua", folder.mods / "lamp/link.lua");
    LuaMachine lamp = machine();
    // Seven names print as nil, among them string.dump: the table string is there, that one
    // function is not.
    const ModObject object = lamp.run("main.lua");
    EXPECT_EQ(printed, "3\tnil\tnil\tnil\tnil\tnil\tnil\tnil");
    // One name climbs out of the folder, one is the link, one has no file. For each, require has
    // to raise an error that pcall in the script can catch.
    for (const char* const name : {"../other", "link", "missing"}) {
        EXPECT_EQ(object.ask("try", {name}), false) << name;
    }
    // Shows that the refusals above come from the names, and not from a try function that answers
    // false to everything.
    EXPECT_EQ(object.ask("try", {"parts.oil"}), true);
    // Compiled Lua chunks begin with these four bytes. Such a file is refused even though it lies
    // in the mod's own folder.
    folder.write("lamp/code.lua", "\x1bLua");
    EXPECT_FALSE(lamp.run("code.lua"));
}

TEST_F(Scripts, AlwaysEnd) {
    struct Case {
        const char *what, *script;
    };
    std::string calls;
    // Adds four bytes at a time and stops just below the limit, at MAX_BYTES - 1 at most, so the
    // file is about as long as a script may be.
    while (calls.size() < ModFiles::MAX_BYTES - 4) {
        calls += "f() ";
    }
    folder.write("lamp/long.lua", calls);
    // The scripts fall into a few kinds: loops, memory that grows, values that cannot be handed
    // back, code that runs from handlers, finalizers and closing variables, and single library
    // calls that work for long. The last matter because Lua's count hook does not fire inside a C
    // function, so a limit on instructions alone would not end them.
    for (
        const Case& c : std::initializer_list<Case>{
            {"a loop", "while true do end"},
            {"a loop behind pcall", "while true do pcall(function() while true do end end) end"},
            {"a great text", "local t = {} while true do t[#t + 1] = ('x'):rep(1000000) .. #t end"},
            {"a text that grows", "local s = '' while true do s = s .. 'more oil' end"},
            {"a text of nothing", "return (''):rep(1 << 60)"},
            {"a slow pattern", "return (('a'):rep(3000)):find(('a*'):rep(20) .. 'b')"},
            {"slow patterns", "while true do (('a'):rep(900)):gmatch('a*a*b')() end"},
            {"a long way", "return table.move({}, 1, 1 << 60, 2)"},
            {"a table that lies",
             "table.insert(setmetatable({}, {__len = function() return 1 << 50 "
             "end}), 1, 1)"},
            {"a finalizer", "setmetatable({}, {__gc = function() while true do end end})"},
            {"calls without end", "local function f() return f() + 1 end f()"},
            {"a circle", "local t = {} t.t = t return t"},
            {"one long text many times",
             "local t, s = {}, ('x'):rep(1000000) for i = 1, 1000 do t[i] = s end return t"},
            {"a handler of errors", "xpcall(error, function() while true do end end)"},
            {"what closes",
             "local x <close> = setmetatable({}, {__close = function() while true do "
             "end end}) while true do end"},
            {"long texts that are compared",
             "local a, b = ('a'):rep(8000000), ('a'):rep(8000000) .. 'b' "
             "while true do local _ = a < b end"},
            {"a text that is a number",
             "local n = ('1'):rep(8000000) while true do tonumber(n) end"},
            {"a sum with a text", "local n = ('1'):rep(8000000) while true do local _ = n + 1 end"},
            {"many long texts that are numbers",
             "local n, t = (' '):rep(8000000) .. '1', {} for i = 1, 100000 do t[i] = n end "
             "return math.max(table.unpack(t))"},
            {"characters that are counted",
             "local s = ('a'):rep(8000000) while true do utf8.len(s) end"},
            {"a long format", "local f = ('b'):rep(8000000) while true do string.packsize(f) end"},
            {"an empty pattern", "return (('x'):rep(16000000)):gsub('', pcall)"},
            {"a long set", "return (('x'):rep(1000000)):find('[' .. ('y'):rep(8000000) .. ']')"},
            {"a search", "return (('a'):rep(1000000)):find('a*b')"},
            {"a table that has everything",
             "return table.concat(setmetatable({}, {__index = function() return '' end}), '', 1, "
             "1 << 50)"},
            {"tables behind tables",
             "local t = {} for _ = 1, 1900 do t = setmetatable({}, {__index = t}) end "
             "while true do table.unpack(t, 1, 100000) end"},
            {"a long text that is sorted",
             "local s, t = ('a'):rep(1000000), {} for i = 1, 100000 do t[i] = s end table.sort(t)"},
            {"a function of Lua's that sorts",
             "local t = {} for i = 1, 300000 do t[i] = i * 7919 % 300007 end "
             "while true do table.sort(t, math.ult) end"},
            {"long keys",
             "local t, s = {}, ('a'):rep(8000000) while true do local _ = t[s .. 'b'] end"},
            {"loops to a text",
             "local n = ('1'):rep(8000000) while true do for _ = 1, n do break end end"},
            {"long words for nothing",
             "return (('a'):rep(1000)):gsub('(b*)', ('%1'):rep(4000000))"},
            {"files that are not there", "while true do pcall(require, 'nothing') end"},
            {"a long script", "while true do pcall(require, 'long') end"},
        }) {
        SCOPED_TRACE(c.what);
        // Loading only defines the function; the script's body runs at the call below. Running
        // main.lua therefore has to succeed, and the call has to fail.
        folder.write("lamp/main.lua", std::string("return function() ") + c.script + " end");
        LuaMachine lamp = machine();
        const ModObject function = lamp.run("main.lua");
        // A body that does not parse would also give null later on and look like a script that was
        // ended in time.
        ASSERT_TRUE(function.is_function()) << failed;
        // Otherwise a message from before the call could satisfy the last check.
        failed.clear();
        // Counts processor time, so other programs that keep the computer busy do not make a
        // script late.
        const std::clock_t start = std::clock();
        EXPECT_TRUE(function.call("light").is_null());
        EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC) << "too late";
        EXPECT_TRUE(failed.starts_with("light: ")) << failed;
    }
}

// The counter goes up before the endless loop starts, so quick can tell how many slow calls were
// begun. After MAX_OVERRUNS - 1 of them the machine still answers; the next one uses up its
// patience, and even the harmless function gives null.
TEST_F(Scripts, AreLeftAloneOnceTheyNeverEnd) {
    folder.write("lamp/main.lua",
                 "count = 0 return { slow = function() count = count + 1 "
                 "while true do end end, quick = function() return count end }");
    LuaMachine lamp = machine();
    const ModObject object = lamp.run("main.lua");
    for (int i = 1; i < LuaMachine::MAX_OVERRUNS; ++i) {
        object.ask("slow");
        EXPECT_EQ(object.ask("quick"), i);
    }
    object.ask("slow");
    EXPECT_TRUE(object.ask("quick").is_null());
}

TEST_F(Scripts, AreToldOfWhileOneOfThemHangs) {
    // Atomic, because the watch sets it while the loop in "slow" reads it on the thread of the
    // test.
    std::atomic<bool> told = false;
    std::vector<std::string> all;
    const auto budget = std::make_shared<ModBudget>();
    // The callback refers to the two locals above. The budget is declared after them and so is
    // destroyed before them.
    budget->watch = std::make_unique<ModWatch>(
        [&](const std::string& mod, bool hangs) {
            all.push_back(mod + (hangs ? " hangs" : " is back"));
            told = true;
        },
        std::chrono::milliseconds(20));
    // The fixture's own way to a machine takes no budget, so files and machine are set up by hand
    // here.
    files.open(manifest);
    LuaMachine lamp("lamp", files, {[](auto&, auto&) {}, [](auto&) {}}, budget);
    // Is over long before the 20 milliseconds are, and so must leave nothing in the list.
    lamp.protect("quick", [](lua_State*) {});
    // Spins until the watch has spoken, so the report has to come while the call still runs. If it
    // came only afterwards, the test would hang here.
    lamp.protect("slow", [&](lua_State*) {
        while (!told) {
            std::this_thread::yield();
        }
    });
    // Both entries have to be there as soon as protect returns, in this order and without any for
    // the quick call.
    EXPECT_EQ(all, (std::vector<std::string>{"lamp hangs", "lamp is back"}));
}

/// Our search functions against Lua's own, in a machine that is not shut in.
TEST_F(Scripts, SearchAsLuaDoes) {
    // Runs unchanged in both machines. Every call goes through pcall and its results are joined
    // into one text; a failure becomes "an error", so the two have to fail alike but need not use
    // the same words.
    constexpr const char* SCRIPT = R"(
        local function tell(f, ...)
            local answer = table.pack(pcall(f, ...))
            for i = 1, answer.n do answer[i] = tostring(answer[i]) end
            return answer[1] == "true" and table.concat(answer, "|") or "an error"
        end
        local function all(text, pattern)
            local found = {}
            for a, b in text:gmatch(pattern) do
                found[#found + 1] = tostring(a) .. "," .. tostring(b)
            end
            return table.concat(found, ";")
        end
        return function(text, pattern)
            return table.concat({
                tell(text.find, text, pattern), tell(text.find, text, pattern, -3),
                tell(text.find, text, pattern, 2, true), tell(text.match, text, pattern, 2),
                tell(text.gsub, text, pattern, "<%0%1>"), tell(text.gsub, text, pattern, "%2", 1),
                tell(text.gsub, text, pattern, {a = "x", b = false, ["1"] = 5}),
                tell(text.gsub, text, pattern, text.upper), tell(all, text, pattern)}, "\n")
        end)";
    folder.write("lamp/main.lua", SCRIPT);
    LuaMachine lamp = machine();
    const ModObject ours = lamp.run("main.lua");
    // The deleter closes the state on every way out, also when the assertion below leaves the test
    // early.
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), lua_close);
    luaL_openlibs(lua.get());
    // Leaves the function that the script returns on top of the stack, where the loop finds it
    // each time.
    ASSERT_EQ(luaL_dostring(lua.get(), SCRIPT), LUA_OK);

    // Whole items stand beside broken ones such as a lone "%" or "[", so many of the patterns put
    // together from them are malformed and errors are compared, too.
    constexpr const char* PIECES[] = {
        "a",      "b", "1",  " ",  ".",  "%a", "%D", "%s", "*",    "+",     "-",     "?",
        "(",      ")", "()", "^",  "$",  "%1", "%(", "[",  "[^a]", "[a-b]", "[]%d]", "%b()",
        "%f[%w]", "%", "%b", "-]", "%l", "%U", "%p", "%x", "%g",   "%c"};
    Random random(1);
    // Works for a string_view, where a piece is a character, and for the array, where it is a
    // string. A count of zero gives an empty text or pattern.
    const auto some = [&](int most, const auto& pieces) {
        std::string text;
        for (int count = random.between(0, most); count > 0; --count) {
            text += pieces[random.between(0, static_cast<int>(std::size(pieces)) - 1)];
        }
        return text;
    };
    for (int i = 0; i < 5000; ++i) {
        const std::string text = some(10, std::string_view("aaB1 ()\t")), pattern = some(6, PIECES);
        // The call uses up the function it is given, so a copy is pushed and the original stays
        // for the next round.
        lua_pushvalue(lua.get(), -1);
        lua_pushstring(lua.get(), text.c_str());
        lua_pushstring(lua.get(), pattern.c_str());
        // An unprotected call is enough, because the script catches the errors of the searches
        // itself.
        lua_call(lua.get(), 2, 1);
        EXPECT_EQ(as_text(ours.call("search", {text, pattern})), lua_tostring(lua.get(), -1))
            << "\"" << text << "\" and \"" << pattern << "\"";
        // Only now, since the text that lua_tostring points to lasts no longer than its value on
        // the stack. Afterwards just the function is left.
        lua_pop(lua.get(), 1);
    }
}

// The list goes from 3,1 to 9,3,1,2 and is sorted to 1,2,3,9. Moving the first two to place 5
// gives 1,2,3,9,1,2; removing place 4 answers 9 and leaves 1,2,3,1,2. Having a metatable must not
// hinder any of it.
TEST_F(Scripts, FindTheFunctionsOfLuaAsTheyKnowThem) {
    folder.write("lamp/main.lua", R"(
        local List = {}
        List.__index = List
        local list = setmetatable({3, 1}, List)
        table.insert(list, 2)
        table.insert(list, 1, 9)
        table.sort(list)
        local moved = table.move(list, 1, 2, 5) == list
        print(table.remove(list, 4), table.concat(list, ",", 1, 3), moved, table.unpack(list, 4, 5))
        print(xpcall(function(a) return a, 2 end, print, 1))
        print(xpcall(error, function(words) return words .. "!" end, "oil"))
    )");
    std::vector<std::string> lines;
    files.open(manifest);
    // Errors and prints go into one list, so an unexpected error shows up as a line too many.
    LuaMachine lamp(
        "lamp", files,
        {[&](const std::string&, const std::string& message) { lines.push_back(message); },
         [&](const std::string& text) { lines.push_back(text); }});
    lamp.run("main.lua");
    EXPECT_EQ(lines,
              (std::vector<std::string>{"9\t1,2,3\ttrue\t1\t2", "true\t1\t2", "false\toil!"}));
}

TEST_F(Scripts, HearWhyTheirAnswerIsNoList) {
    // Nothing and an empty list both mean no rows and no complaint, while named fields or a text
    // are told to the author. The last case packs 1001 numbers, of which 1000 are kept; the field
    // n that table.pack adds does not make it something other than a list.
    const struct {
        const char* answer;
        std::size_t rows;
        const char* told;
    } cases[] = {
        {"{{a = 1}, {a = 2}}", 2, ""},
        {"{}", 0, ""},
        {"nil", 0, ""},
        {"{a = 1}", 0, "rows: it has to answer a list of rows, {{...}} for one"},
        {"'a'", 0, "rows: it has to answer a list of rows, {{...}} for one"},
        {"table.pack(('a'):rep(1001):byte(1, -1))", 1000, "rows: only the first 1000 rows count"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answer);
        folder.write("lamp/main.lua",
                     std::string("return {rows = function() return ") + c.answer + " end}");
        LuaMachine lamp = machine();
        const ModObject object = lamp.run("main.lua");
        // An empty message is expected in some cases, so what the case before has left must go.
        failed.clear();
        EXPECT_EQ(object.ask_list("rows").size(), c.rows);
        EXPECT_EQ(failed, c.told);
    }
}

struct Bell {
    int rings = 0;
};
/// Rings for a while, for one mod or for all.
void toll(ModCall& call) {
    // Lives until the function returns. While it is held, the waiting below is not charged to the
    // mod.
    std::optional<ModBudget::Free> free;
    if (call.flag(1)) {
        free.emplace(call.machine().budget());
    }
    // Burns a fifth of a second of processor time; sleeping would not use any.
    const std::clock_t end = std::clock() + CLOCKS_PER_SEC / 5;
    while (std::clock() < end) {
    }
    call.answer(true);
}
// Without an argument ring counts one, and it answers the total so far.
constexpr ModMethod BELL_METHODS[] = {
    {"toll", "(for_all) -> flag", "", toll},
    {"ring", "(times) -> number", "",
     [](ModCall& call) { call.answer(call.self<Bell>().rings += call.number(1, 1)); }}};
constexpr ModTopic BELL_TOPICS[] = {{"", BELL_METHODS}};
constexpr ModApi BELL{"bell", "", BELL_TOPICS};

// Lua code can keep a handle in a variable for longer than the object behind it lives. The handle
// must not keep the object alive, and using it afterwards has to end in an error with a reason.
TEST_F(Scripts, HoldHandlesThatGoDead) {
    folder.write("lamp/main.lua", R"(
        local kept
        return {
            take = function(self, bell) kept = bell return bell:ring(2) + bell:ring() end,
            ring = function() return kept:ring() end,
            alive = function() return kept:alive() end,
            is_kept = function(self, bell) return bell == kept end,
            cheat = function() return kept.ring({}) end,
            data = function(self, value) return value end,
        }
    )");
    LuaMachine lamp = machine();
    ModObject object = lamp.run("main.lua");
    auto bell = std::make_shared<Bell>();
    // ring(2) answers 2 and the ring after it 3, which makes 5.
    EXPECT_EQ(object.ask("take", {ModHandle{&BELL, bell}}), 5);
    // A second handle to the same bell equals the one that was kept, so scripts can compare
    // objects.
    EXPECT_EQ(object.ask("is_kept", {ModHandle{&BELL, bell}}), true);
    // Here ring gets a plain table in place of a bell.
    EXPECT_TRUE(object.ask("cheat").is_null());
    // Drops the last owner. The script still holds its handle, but that does not count as one.
    bell.reset();
    EXPECT_EQ(object.ask("alive"), false);
    EXPECT_TRUE(object.ask("ring").is_null());
    EXPECT_TRUE(failed.ends_with("this bell is gone")) << failed;

    // Goes to Lua and back. The key "5" has to stay a text, mixed numbers and texts have to stay
    // in order, and 2.0 must not turn into an integer.
    const Record data{{"5", "five"}, {"list", {1, 2.5, "three"}}, {"real", 2.0}, {"empty", List()}};
    const Record back = as_record(object.ask("data", {data}));
    EXPECT_EQ(back.at("5"), "five");
    EXPECT_EQ(back.at("list"), data.at("list"));
    EXPECT_TRUE(back.at("real").is_double());
    EXPECT_EQ(object.missing({"take", "lower"}), std::vector<std::string>{"lower"});
}

TEST_F(Scripts, PayForWhatTheProgramDoesForThem) {
    folder.write("lamp/main.lua", R"(
        return function(bell, for_all)
            bell:toll(for_all)
            return bell:ring()
        end)");
    LuaMachine lamp = machine();
    const ModObject function = lamp.run("main.lua");
    const auto bell = std::make_shared<Bell>();
    // The same toll, once at nobody's expense and once at the mod's own. Only the second uses up
    // the time of the call.
    EXPECT_EQ(function.call("toll", {ModHandle{&BELL, bell}, true}), 1);
    EXPECT_TRUE(function.call("toll", {ModHandle{&BELL, bell}, false}).is_null());
    EXPECT_EQ(failed, "toll: main.lua:4: it takes too long");
}

} // namespace
} // namespace tavrel
