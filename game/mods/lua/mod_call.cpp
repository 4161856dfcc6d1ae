/*
 * Lets scripts call the game's things. push_handle wraps a ModHandle in a userdata whose
 * metatable, built once for each ModApi and state, carries a closure for each ModMethod. Such a
 * closure runs call_method, which checks the handle, locks its thing and passes a ModCall to the
 * method's function; that reads arguments from the Lua stack and pushes answers onto it. Methods
 * named register_ or patch_ are also reported to the machine, under a place made from their
 * arguments. The handle sits at stack index 1, so argument n is at n + 1.
 */
#include "game/mods/lua/mod_call.h"

#include <algorithm>
#include <lua.hpp>
#include <new>

#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/data/reading.h"
#include "game/mods/lua/lua_values.h"

namespace tavrel {

namespace {

/// Marks the metatables of handles: only ours hold this key.
const char HANDLE = 0;

/// The handle under an index, or null for anything else.
ModHandle* handle_at(lua_State* state, int index) {
    if (lua_type(state, index) != LUA_TUSERDATA || lua_getmetatable(state, index) == 0) {
        return nullptr;
    }
    // A raw read by the address of HANDLE, so no metamethod of a foreign metatable runs and other
    // userdata is not cast to ModHandle.
    const bool ours = lua_rawgetp(state, -1, &HANDLE) == LUA_TBOOLEAN;
    lua_pop(state, 2);
    return ours ? static_cast<ModHandle*>(lua_touserdata(state, index)) : nullptr;
}

/// What is registered or patched stays with the program.
bool keeps_arguments(const ModMethod& method) {
    const std::string_view name = method.name;
    return name.starts_with("register_") || name.starts_with("patch_");
}

/// Where it stays: the last argument says what, those before it where. What comes without a place,
/// or with one that is no text, is added to the rest.
std::string place_kept(lua_State* state, const ModMethod& method, std::size_t count) {
    constexpr std::size_t LONGEST = 100'000; // a list may hold one long text a thousand times
    const int last = lua_gettop(state);
    std::string place = method.name;
    for (int i = 2; i < last && lua_isstring(state, i) != 0; ++i) {
        std::size_t size = 0;
        // Pushes a copy that stays until the pop below: text remains valid while it is appended,
        // and a number argument is not turned into a text in place.
        const char* const text = luaL_tolstring(state, i, &size);
        // The length keeps places apart: "a", "bc" gives /1:a/2:bc, but "ab", "c" gives /2:ab/1:c,
        // even where a name holds a slash.
        place += '/' + std::to_string(size) + ':';
        if (place.size() + size > LONGEST) {
            luaL_error(state, "%s: a name is too long", method.name);
        }
        place.append(text, size);
        lua_pop(state, 1);
        if (i + 1 == last) {
            return place;
        }
    }
    return method.name + std::to_string(count);
}

int call_method(lua_State* state) {
    LuaMachine& machine = LuaMachine::of(state);
    machine.charge();
    const auto& method = *static_cast<const ModMethod*>(lua_touserdata(state, lua_upvalueindex(1)));
    const auto* const api = static_cast<const ModApi*>(lua_touserdata(state, lua_upvalueindex(2)));
    const ModHandle* const handle = handle_at(state, 1);
    // A script can take a method from one handle and call it on another kind; without the api
    // check self() would cast to the wrong type.
    if (handle == nullptr || handle->api != api) {
        return luaL_error(state, "call %s:%s with a colon", api->name, method.name);
    }
    // Held until the method returns, so the thing outlives the call even if the method drops its
    // last other owner.
    const std::shared_ptr<void> thing = handle->thing.lock();
    if (!thing) {
        return luaL_error(state, "this %s is gone", api->name);
    }
    ModCall call(state, thing.get());
    if (!keeps_arguments(method)) {
        method.call(call);
        return call.answers();
    }
    machine.check_kept();
    const std::size_t before = machine.taken_out;
    const std::string place = place_kept(state, method, before);
    method.call(call);
    // Charged are the place and what the method added to taken_out: a place of 20 bytes and a rise
    // from 500 to 1700 make 1220.
    machine.keep(place, place.size() + machine.taken_out - before);
    return call.answers();
}

int is_alive(lua_State* state) {
    const ModHandle* const handle = handle_at(state, 1);
    lua_pushboolean(state, handle != nullptr && !handle->thing.expired());
    return 1;
}

int release_handle(lua_State* state) {
    // Lua frees just the userdata's memory; the weak pointer inside has to be destroyed here.
    static_cast<ModHandle*>(lua_touserdata(state, 1))->~ModHandle();
    return 0;
}

// Each push makes a new userdata, so without this two handles to one thing would compare as
// different.
int same_thing(lua_State* state) {
    const ModHandle *const a = handle_at(state, 1), *const b = handle_at(state, 2);
    lua_pushboolean(state, a && b && a->api == b->api && a->thing.lock() == b->thing.lock());
    return 1;
}

// Leaves the metatable on top of the stack. Registry key and closures use the addresses of api and
// its methods, so those tables must outlive the state.
void push_metatable(lua_State* state, const ModApi& api) {
    if (lua_rawgetp(state, LUA_REGISTRYINDEX, &api) == LUA_TTABLE) {
        return;
    }
    lua_pop(state, 1);
    lua_newtable(state);
    lua_pushboolean(state, 1);
    lua_rawsetp(state, -2, &HANDLE);
    // Scripts get this text from getmetatable and cannot reach __gc, which would destroy a handle
    // twice if called by hand.
    lua_pushliteral(state, "locked");
    lua_setfield(state, -2, "__metatable");
    lua_pushstring(state, api.name);
    lua_setfield(state, -2, "__name");
    lua_pushcfunction(state, release_handle);
    lua_setfield(state, -2, "__gc");
    lua_pushcfunction(state, same_thing);
    lua_setfield(state, -2, "__eq");

    lua_newtable(state);
    lua_pushcfunction(state, is_alive);
    lua_setfield(state, -2, "alive");
    for (const ModTopic& topic : api.topics) {
        for (const ModMethod& method : topic.methods) {
            lua_pushlightuserdata(state, const_cast<ModMethod*>(&method));
            lua_pushlightuserdata(state, const_cast<ModApi*>(&api));
            lua_pushcclosure(state, call_method, 2);
            lua_setfield(state, -2, method.name);
        }
    }
    lua_setfield(state, -2, "__index");

    lua_pushvalue(state, -1);
    lua_rawsetp(state, LUA_REGISTRYINDEX, &api);
}

} // namespace

void push_handle(lua_State* state, const ModHandle& handle) {
    if (handle.thing.expired()) {
        return lua_pushnil(state);
    }
    push_metatable(state, *handle.api);
    // The metatable is complete before the handle is constructed: Lua marks an object for
    // finalizing only if __gc is there when the metatable is set.
    new (lua_newuserdatauv(state, sizeof(ModHandle), 0)) ModHandle(handle);
    lua_insert(state, -2);
    lua_setmetatable(state, -2);
}

bool ModCall::has(int argument) const {
    return !lua_isnoneornil(state_, argument + 1);
}

Value ModCall::value(int argument) const {
    return has(argument) ? to_value(state_, argument + 1) : nullptr;
}

std::string ModCall::bytes(int argument) const {
    const int type = lua_type(state_, argument + 1);
    if (type != LUA_TSTRING && type != LUA_TNUMBER) {
        return {};
    }
    lua_pushvalue(state_, argument + 1); // Lua would turn the argument itself into a text
    std::size_t size = 0;
    const char* const text = lua_tolstring(state_, -1, &size);
    std::string copy(text, size);
    lua_pop(state_, 1);
    machine().taken_out += size;
    return copy;
}

std::string ModCall::text(int argument) const {
    return sound_text(bytes(argument));
}

std::int64_t ModCall::whole(int argument, std::int64_t fallback) const {
    return as_int(value(argument), fallback);
}

int ModCall::number(int argument, int fallback) const {
    return as_small_int(value(argument), fallback);
}

bool ModCall::flag(int argument, bool fallback) const {
    // Lua's truth applies: 0 and an empty text are true, and the fallback serves only for nil or a
    // missing argument.
    return has(argument) ? lua_toboolean(state_, argument + 1) != 0 : fallback;
}

Record ModCall::record(int argument) const {
    return as_record(value(argument));
}

List ModCall::list(int argument) const {
    return as_list(value(argument));
}

Cell ModCall::cell(int argument) const {
    return cell_of(list(argument));
}

ModObject ModCall::object(int argument) const {
    const int type = lua_type(state_, argument + 1);
    if (type != LUA_TFUNCTION && type != LUA_TTABLE) {
        return {};
    }
    lua_pushvalue(state_, argument + 1);
    return ModObject::take(machine());
}

void ModCall::answer(const ModValue& value) {
    push_value(state_, value);
    ++answers_;
}

void ModCall::answer_bytes(std::string_view bytes) {
    lua_pushlstring(state_, bytes.data(), bytes.size());
    ++answers_;
}

void ModCall::fail(const std::string& message) const {
    // Passed through "%s", so that a percent sign in the message is not read as a format.
    luaL_error(state_, "%s", message.c_str());
    std::abort(); // it does not return
}

} // namespace tavrel
