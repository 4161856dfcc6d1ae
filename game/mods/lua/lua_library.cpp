#include "game/mods/lua/lua_library.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <lua.hpp>
#include <string>
#include <string_view>

#include "game/core/text.h"
#include "game/mods/lua/lua_machine.h"
#include "game/mods/lua/mod_files.h"

namespace tavrel {

namespace {

constexpr lua_Integer MAX_LIST = 1 << 20;
constexpr double MAX_MATCHING = 1e9;

int call_guarded(lua_State* state) {
    const int arguments = lua_gettop(state);
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    const auto start = std::chrono::steady_clock::now();
    lua_call(state, arguments, LUA_MULTRET);
    LuaMachine::of(state).spend(std::chrono::steady_clock::now() - start);
    return lua_gettop(state);
}

// The library counts no steps while it works, so whatever could keep it busy is refused before.

/// Functions that walk through a table: `__len` may claim any length, and so may a sparse one.
int with_table(lua_State* state) {
    if (lua_istable(state, 1) &&
        (luaL_getmetafield(state, 1, "__len") != LUA_TNIL || lua_rawlen(state, 1) > MAX_LIST)) {
        return luaL_error(state, "this table is too long");
    }
    return call_guarded(state);
}

int move(lua_State* state) {
    const lua_Integer from = luaL_checkinteger(state, 2), to = luaL_checkinteger(state, 3);
    if (to >= from && (from < -MAX_LIST || to > MAX_LIST)) {
        return luaL_error(state, "these are too many places");
    }
    return call_guarded(state);
}

int repeat_text(lua_State* state) {
    if (luaL_checkinteger(state, 2) > MAX_LIST) {
        return luaL_error(state, "this text gets too long");
    }
    return call_guarded(state);
}

/// How many parts of a pattern repeat.
int repeats_in(std::string_view pattern) {
    int repeats = 0;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '%') {
            ++i;
        } else if (pattern[i] == '[') {
            i = std::min(pattern.find(']', i + 2), pattern.size());
        } else if (pattern[i] == '*' || pattern[i] == '+' || pattern[i] == '-') {
            ++repeats;
        }
    }
    return repeats;
}

/// Each of them may multiply the work by the length of the text.
int with_pattern(lua_State* state) {
    std::size_t length = 0, size = 0;
    luaL_checklstring(state, 1, &length);
    const char* const pattern = luaL_checklstring(state, 2, &size);
    const int repeats = repeats_in({pattern, size});
    if (repeats > 1 && std::pow(static_cast<double>(length), repeats + 1) > MAX_MATCHING) {
        return luaL_error(state, "this pattern takes too long on so long a text");
    }
    return call_guarded(state);
}

/// Each further match is work of its own.
int all_matches(lua_State* state) {
    with_pattern(state);
    lua_settop(state, 1);
    lua_pushcclosure(state, call_guarded, 1);
    return 1;
}

/// Finalizers would run uncounted.
int set_metatable(lua_State* state) {
    if (lua_istable(state, 2)) {
        lua_pushliteral(state, "__gc");
        if (lua_rawget(state, 2) != LUA_TNIL) {
            return luaL_error(state, "__gc is not supported");
        }
    }
    lua_settop(state, 2);
    return call_guarded(state);
}

int print(lua_State* state) {
    std::string line;
    for (int i = 1; i <= lua_gettop(state); ++i) {
        std::size_t size = 0;
        const char* const text = luaL_tolstring(state, i, &size);
        line.append(i > 1 ? "\t" : "").append(text, size);
        lua_pop(state, 1);
    }
    LuaMachine::of(state).print(sound_text(first_characters(sound_text(line), 1000)));
    return 0;
}

/// require("lamps.oil") runs lamps/oil.lua once and keeps what it returns.
int require(lua_State* state) {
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
    if (luaL_loadbufferx(state, reinterpret_cast<const char*>(script->data()), script->size(),
                         ("@" + path).c_str(), "t") != LUA_OK) {
        return lua_error(state);
    }
    lua_call(state, 0, 1);
    if (lua_isnil(state, -1)) {
        lua_pushboolean(state, 1);
    }
    lua_pushvalue(state, -1);
    lua_setfield(state, lua_upvalueindex(1), name.c_str());
    return 1;
}

/// Puts a guard before a function of the table on top.
void guard(lua_State* state, const char* name, lua_CFunction before) {
    lua_getfield(state, -1, name);
    lua_pushcclosure(state, before, 1);
    lua_setfield(state, -2, name);
}

void remove(lua_State* state, std::initializer_list<const char*> names) {
    for (const char* const name : names) {
        lua_pushnil(state);
        lua_setfield(state, -2, name);
    }
}

} // namespace

void open_library(lua_State* state) {
    luaL_requiref(state, LUA_GNAME, luaopen_base, 1);
    remove(state, {"collectgarbage", "dofile", "load", "loadfile"});
    guard(state, "setmetatable", set_metatable);
    lua_pushcfunction(state, print);
    lua_setfield(state, -2, "print");
    lua_newtable(state);
    lua_pushcclosure(state, require, 1);
    lua_setfield(state, -2, "require");

    luaL_requiref(state, LUA_TABLIBNAME, luaopen_table, 1);
    for (const char* const name : {"insert", "remove", "sort", "concat", "unpack"}) {
        guard(state, name, with_table);
    }
    guard(state, "move", move);

    luaL_requiref(state, LUA_STRLIBNAME, luaopen_string, 1);
    remove(state, {"dump"});
    for (const char* const name : {"find", "match", "gsub"}) {
        guard(state, name, with_pattern);
    }
    guard(state, "gmatch", all_matches);
    guard(state, "rep", repeat_text);

    luaL_requiref(state, LUA_MATHLIBNAME, luaopen_math, 1);
    luaL_requiref(state, LUA_UTF8LIBNAME, luaopen_utf8, 1);
    lua_settop(state, 0);
}

} // namespace tavrel
