#pragma once

#include "game/core/record.h"
#include "game/mods/lua/mod_object.h"

struct lua_State;

namespace tavrel {

/// Data on its way into a script and back, always as a copy. Call these where Lua may raise.
///
/// Records and lists are tables, lists from 1. Keys that are whole numbers are numbers there. On
/// the way back functions and handles are left out, and broken texts are mended.
void push_value(lua_State* state, const Value& value);
void push_value(lua_State* state, const ModValue& value);
Value to_value(lua_State* state, int index);

/// The first rows of a list; an empty one for what is no table.
List to_list(lua_State* state, int index, std::size_t most);

} // namespace tavrel
