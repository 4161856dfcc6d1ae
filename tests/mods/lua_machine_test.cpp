#include "game/mods/lua/lua_machine.h"

#include <gtest/gtest.h>

#include "game/mods/lua/mod_call.h"
#include "game/mods/lua/mod_files.h"
#include "mod_folder.h"

namespace tavrel {
namespace {

struct Scripts : testing::Test {
    ModFolder folder;
    VellModManifest manifest{.directory = folder.mods / "lamp", .id = "lamp"};
    ModFiles files;
    std::string failed, printed;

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
    std::filesystem::create_symlink(folder.mods / "other.lua", folder.mods / "lamp/link.lua");
    LuaMachine lamp = machine();
    const ModObject object = lamp.run("main.lua");
    EXPECT_EQ(printed, "3\tnil\tnil\tnil\tnil\tnil\tnil\tnil");
    for (const char* const name : {"../other", "link", "missing"}) {
        EXPECT_EQ(object.ask("try", {name}), false) << name;
    }
    EXPECT_EQ(object.ask("try", {"parts.oil"}), true);
    folder.write("lamp/code.lua", "\x1bLua");
    EXPECT_FALSE(lamp.run("code.lua"));
}

TEST_F(Scripts, AlwaysEnd) {
    struct Case {
        const char *what, *script;
    };
    for (const Case& c : std::initializer_list<Case>{
             {"a loop", "while true do end"},
             {"a loop behind pcall", "while true do pcall(function() while true do end end) end"},
             {"a great text",
              "local t = {} while true do t[#t + 1] = ('x'):rep(1000000) .. #t end"},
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
         }) {
        SCOPED_TRACE(c.what);
        folder.write("lamp/main.lua", std::string("return function() ") + c.script + " end");
        LuaMachine lamp = machine();
        const ModObject function = lamp.run("main.lua");
        ASSERT_TRUE(function.is_function()) << failed;
        failed.clear();
        EXPECT_TRUE(function.call("light").is_null());
        EXPECT_TRUE(failed.starts_with("light: ")) << failed;
    }
}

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

struct Bell {
    int rings = 0;
};
constexpr ModMethod BELL_METHODS[] = {
    {"ring", "(times) -> number", "",
     [](ModCall& call) { call.answer(call.self<Bell>().rings += call.number(1, 1)); }}};
constexpr ModTopic BELL_TOPICS[] = {{"", BELL_METHODS}};
constexpr ModApi BELL{"bell", "", BELL_TOPICS};

TEST_F(Scripts, HoldHandlesThatGoDead) {
    folder.write("lamp/main.lua", R"(
        local kept
        return {
            take = function(self, bell) kept = bell return bell:ring(2) + bell:ring() end,
            ring = function() return kept:ring() end,
            alive = function() return kept:alive() end,
            cheat = function() return kept.ring({}) end,
            data = function(self, value) return value end,
        }
    )");
    LuaMachine lamp = machine();
    ModObject object = lamp.run("main.lua");
    auto bell = std::make_shared<Bell>();
    EXPECT_EQ(object.ask("take", {ModHandle{&BELL, bell}}), 5);
    EXPECT_TRUE(object.ask("cheat").is_null());
    bell.reset();
    EXPECT_EQ(object.ask("alive"), false);
    EXPECT_TRUE(object.ask("ring").is_null());
    EXPECT_TRUE(failed.ends_with("this bell is gone")) << failed;

    const Record data{{"5", "five"}, {"list", {1, 2.5, "three"}}, {"real", 2.0}, {"empty", List()}};
    const Record back = as_record(object.ask("data", {data}));
    EXPECT_EQ(back.at("5"), "five");
    EXPECT_EQ(back.at("list"), data.at("list"));
    EXPECT_TRUE(back.at("real").is_double());
    EXPECT_EQ(object.missing({"take", "lower"}), std::vector<std::string>{"lower"});
}

} // namespace
} // namespace tavrel
