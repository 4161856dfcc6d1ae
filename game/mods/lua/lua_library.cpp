/*
 * Opens a chosen part of Lua's standard library and puts wrappers before functions whose work the
 * step hook cannot see. guard() replaces a library function with a closure that holds the original
 * as upvalue 1; the wrapper checks or swaps arguments and then goes through charged(), which runs
 * the original. The wrappers find the budget through LuaMachine::of(), so the machine must have
 * stored itself in the state before a script runs. push_script() serves both require() and
 * LuaMachine::run().
 */
#include "game/mods/lua/lua_library.h"

#include <algorithm>
#include <initializer_list>
#include <lua.hpp>
#include <string>
#include <string_view>

#include "game/core/text.h"
#include "game/mods/lua/lua_machine.h"
#include "game/mods/lua/lua_patterns.h"
#include "game/mods/lua/mod_files.h"

namespace tavrel {

namespace {

constexpr lua_Integer MAX_LIST = 1 << 20;

/// One of Lua's own functions. While it works it counts no steps, so each call is charged; none may
/// take long by itself.
int charged(lua_State* state) {
    // The original runs in this same call frame, on the same arguments. It therefore sees this
    // closure's upvalues and not its own, so only functions that need no upvalues can be guarded
    // this way.
    LuaMachine::of(state).charge();
    return lua_tocfunction(state, lua_upvalueindex(1))(state);
}

/// The same for those that read any number of texts: each may be a long one.
int charged_by_length(lua_State* state) {
    constexpr std::size_t SHORT = 1000, BYTES_PER_STEP = 50;
    LuaMachine& machine = LuaMachine::of(state);
    for (int i = lua_gettop(state); i > 0; --i) {
        if (lua_type(state, i) == LUA_TSTRING && lua_rawlen(state, i) > SHORT) {
            // A text of 5,000 bytes counts as 100 steps, one of 1,000 or fewer adds none. The
            // check follows at once, so the loop ends at the text that uses up the budget.
            machine.budget().count(static_cast<int>(lua_rawlen(state, i) / BYTES_PER_STEP));
            machine.charge();
        }
    }
    return charged(state);
}

// A table with a metatable may answer for places that it lacks, and claim any length. Functions
// that go through it see a stand-in, where each place is charged.

int place_of(lua_State* state) {
    LuaMachine::of(state).charge();
    lua_gettable(state, lua_upvalueindex(1));
    return 1;
}

int set_place(lua_State* state) {
    LuaMachine::of(state).charge();
    lua_settable(state, lua_upvalueindex(1));
    return 0;
}

int length_of(lua_State* state) {
    lua_pushinteger(state, luaL_len(state, lua_upvalueindex(1)));
    return 1;
}

// The three functions share the real table as their upvalue 1. The index must be absolute, because
// two new tables are pushed before it is read.
void push_stand_in(lua_State* state, int table) {
    constexpr luaL_Reg ACCESS[] = {
        {"__index", place_of}, {"__newindex", set_place}, {"__len", length_of}, {nullptr, nullptr}};
    lua_newtable(state);
    lua_newtable(state);
    lua_pushvalue(state, table);
    luaL_setfuncs(state, ACCESS, 1);
    lua_setmetatable(state, -2);
}

bool has_metatable(lua_State* state, int index) {
    if (!lua_istable(state, index) || lua_getmetatable(state, index) == 0) {
        return false;
    }
    lua_pop(state, 1);
    return true;
}

int with_table(lua_State* state) {
    if (has_metatable(state, 1)) {
        push_stand_in(state, 1);
        lua_replace(state, 1);
    }
    return charged(state);
}

/// move(from, first, last, to, into) answers where it has put them.
int move(lua_State* state) {
    lua_settop(state, 5);
    const int into = lua_isnil(state, 5) ? 1 : 5;
    lua_pushvalue(state, into);
    const lua_Integer first = luaL_checkinteger(state, 2), last = luaL_checkinteger(state, 3);
    // Plain tables are left to Lua's own loop while the range stays within MAX_LIST on both sides
    // of zero. Moving 1 to 2,000,000 is far, since 2,000,000 exceeds 1,048,576, so each place is
    // charged. With last <= first there is at most one place to move.
    const bool far = last > first && (first < -MAX_LIST || last > MAX_LIST);
    for (const int table : {1, 5}) {
        if (has_metatable(state, table) || (far && lua_istable(state, table))) {
            push_stand_in(state, table);
            lua_replace(state, table);
        }
    }
    charged(state);
    lua_settop(state, 6);
    return 1;
}

/// Asks the mod's own function, if there is one: that may be one of Lua's, too.
int is_less(lua_State* state) {
    LuaMachine::of(state).charge();
    if (lua_isnil(state, lua_upvalueindex(1))) {
        lua_pushboolean(state, lua_compare(state, 1, 2, LUA_OPLT));
    } else {
        lua_pushvalue(state, lua_upvalueindex(1));
        lua_insert(state, 1);
        lua_call(state, 2, 1);
    }
    return 1;
}

int sort(lua_State* state) {
    lua_settop(state, 2);
    // A wrong comparator has to fail here: once is_less() wraps it, Lua's sort sees a valid
    // function. The wrapper is passed even for nil, so that plain comparisons are charged as well.
    if (!lua_isnil(state, 2)) {
        luaL_checktype(state, 2, LUA_TFUNCTION);
    }
    lua_pushcclosure(state, is_less, 1);
    return with_table(state);
}

int repeat_text(lua_State* state) {
    // The count is limited, not the length: repeating a text without characters needs no memory
    // but would still loop that often. For other texts the size is held down by
    // LuaMachine::allocate().
    if (luaL_checkinteger(state, 2) > static_cast<lua_Integer>(LuaMachine::MAX_TEXT)) {
        return luaL_error(state, "this text gets too long");
    }
    return charged(state);
}

/// The handler is called once the call has ended, not inside of it: there it could not be stopped.
int call_with_handler(lua_State* state) {
    luaL_checktype(state, 2, LUA_TFUNCTION);
    // Swaps the function and its handler: xpcall(f, h, 7) turns f, h, 7 into h, f, 7. The handler
    // then lies below the protected call and is still there when it fails.
    lua_pushvalue(state, 1);
    lua_copy(state, 2, 1);
    lua_replace(state, 2);
    if (lua_pcall(state, lua_gettop(state) - 2, LUA_MULTRET, 0) == LUA_OK) {
        lua_pushboolean(state, 1);
        lua_replace(state, 1);
        return lua_gettop(state);
    }
    // The result code can be ignored: whether the handler answers or fails, one value is left, and
    // it is returned after false.
    lua_pcall(state, 1, 1, 0);
    lua_pushboolean(state, 0);
    lua_insert(state, 1);
    return 2;
}

/// Finalizers would run uncounted.
int set_metatable(lua_State* state) {
    if (lua_istable(state, 2)) {
        lua_pushliteral(state, "__gc");
        // A raw read, so that a metatable of the metatable is not asked. Lua marks an object for
        // finalization only if __gc is present when the metatable is set, so testing at this point
        // is enough.
        if (lua_rawget(state, 2) != LUA_TNIL) {
            return luaL_error(state, "__gc is not supported");
        }
    }
    lua_settop(state, 2);
    return charged(state);
}

int print(lua_State* state) {
    // A UTF-8 character takes at most 4 bytes, so 4,000 bytes are enough for the 1,000 characters
    // that are passed on. The loop stops converting arguments once that much is there.
    constexpr std::size_t MAX_CHARACTERS = 1000, MAX_BYTES = 4 * MAX_CHARACTERS;
    LuaMachine::of(state).charge();
    std::string line;
    for (int i = 1; i <= lua_gettop(state) && line.size() < MAX_BYTES; ++i) {
        std::size_t size = 0;
        const char* const text = luaL_tolstring(state, i, &size);
        line.append(i > 1 ? "\t" : "").append(text, std::min(size, MAX_BYTES));
        lua_pop(state, 1);
    }
    LuaMachine::of(state).print(first_characters(sound_text(line), MAX_CHARACTERS));
    return 0;
}

/// require("lamps.oil") runs lamps/oil.lua once and keeps what it returns.
int require(lua_State* state) {
    LuaMachine::of(state).charge();
    const std::string name = luaL_checkstring(state, 1);
    lua_pushvalue(state, lua_upvalueindex(1));
    if (lua_getfield(state, -1, name.c_str()) != LUA_TNIL) {
        return 1;
    }
    std::string path = name;
    std::ranges::replace(path, '.', '/');
    path += ".lua";
    const auto script = LuaMachine::of(state).files().read(path);
    if (!script) {
        return luaL_error(state, "there is no %s", path.c_str());
    }
    push_script(state, *script, path);
    lua_call(state, 0, 1);
    // A script that returns nothing is kept as true; a nil could not be stored, and the next
    // require() would run it again.
    if (lua_isnil(state, -1)) {
        lua_pushboolean(state, 1);
    }
    lua_pushvalue(state, -1);
    lua_setfield(state, lua_upvalueindex(1), name.c_str());
    return 1;
}

/// Puts something else before functions of the table on top; it finds them in its upvalue.
void guard(lua_State* state, lua_CFunction before, std::initializer_list<const char*> names) {
    for (const char* const name : names) {
        lua_getfield(state, -1, name);
        lua_pushcclosure(state, before, 1);
        lua_setfield(state, -2, name);
    }
}

void remove(lua_State* state, std::initializer_list<const char*> names) {
    for (const char* const name : names) {
        lua_pushnil(state);
        lua_setfield(state, -2, name);
    }
}

} // namespace

void push_script(lua_State* state, ByteView script, const std::string& path) {
    constexpr std::uint8_t BYTE_ORDER_MARK[] = {0xEF, 0xBB, 0xBF}; // some editors begin with it
    const ByteView start = script.first(std::min(script.size(), std::size(BYTE_ORDER_MARK)));
    if (std::ranges::equal(start, BYTE_ORDER_MARK)) {
        script = script.subspan(start.size());
    }
    // Hands the text over in pieces with a check before each. For 150,000 bytes the pieces are
    // 65,536, 65,536 and 18,928; a fourth call gives size 0, which tells Lua that the text has
    // ended.
    const lua_Reader next_piece = [](lua_State* reading, void* data, std::size_t* size) {
        constexpr std::size_t PIECE = 64 << 10;
        LuaMachine::of(reading).charge();
        auto& rest = *static_cast<ByteView*>(data);
        const ByteView piece = rest.first(std::min(rest.size(), PIECE));
        rest = rest.subspan(piece.size());
        *size = piece.size();
        return reinterpret_cast<const char*>(piece.data());
    };
    // The "t" admits source text alone, so precompiled chunks are refused. The "@" makes messages
    // name the path. An error is raised again for the caller, who must be inside a protected call.
    if (lua_load(state, next_piece, &script, ("@" + path).c_str(), "t") != LUA_OK) {
        lua_error(state);
    }
}

void open_library(lua_State* state) {
    // luaL_requiref() leaves the library's table on top, where guard() and remove() expect it.
    // Coroutines are not opened: hooks belong to one Lua thread, and LuaMachine sets them and
    // raises its errors on state_.
    luaL_requiref(state, LUA_GNAME, luaopen_base, 1);
    remove(state, {"collectgarbage", "dofile", "load", "loadfile"});
    guard(state, set_metatable, {"setmetatable"});
    guard(state, charged, {"next", "rawequal", "select", "tonumber", "tostring"});
    lua_pushcfunction(state, call_with_handler);
    lua_setfield(state, -2, "xpcall");
    lua_pushcfunction(state, print);
    lua_setfield(state, -2, "print");
    lua_newtable(state);
    lua_pushcclosure(state, require, 1);
    lua_setfield(state, -2, "require");

    luaL_requiref(state, LUA_TABLIBNAME, luaopen_table, 1);
    guard(state, with_table, {"insert", "remove", "concat", "unpack"});
    guard(state, sort, {"sort"});
    guard(state, move, {"move"});

    luaL_requiref(state, LUA_STRLIBNAME, luaopen_string, 1);
    remove(state, {"dump"});
    guard(state, repeat_text, {"rep"});
    guard(state, charged, {"byte", "lower", "packsize", "reverse", "unpack", "upper"});
    guard(state, charged_by_length, {"char", "format", "pack"});
    add_pattern_functions(state);
    // Any text will do here, because all strings share one metatable.
    lua_pushliteral(state, "");
    lua_getmetatable(state, -1); // sums with texts read them as numbers
    guard(state, charged,
          {"__add", "__sub", "__mul", "__mod", "__pow", "__div", "__idiv", "__unm"});

    luaL_requiref(state, LUA_MATHLIBNAME, luaopen_math, 1);
    guard(state, charged_by_length, {"max", "min"});
    luaL_requiref(state, LUA_UTF8LIBNAME, luaopen_utf8, 1);
    guard(state, charged, {"codepoint", "codes", "len", "offset"});
    guard(state, charged_by_length, {"char"});
    lua_settop(state, 0);
}

} // namespace tavrel
