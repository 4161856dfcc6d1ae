#pragma once

#include <string>

#include "game/core/bytes.h"

struct lua_State;

namespace tavrel {

/// Gives scripts the functions of Lua that reach nothing outside and always end: no loading of
/// code but by require(), which reads the mod's own files, and limits on what a single call of the
/// library may take.
void open_library(lua_State* state);

/// Makes a function of a script's text. Reading a long one takes time, which the mod is charged
/// for.
void push_script(lua_State* state, ByteView script, const std::string& path);

} // namespace tavrel
