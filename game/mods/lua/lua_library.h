#pragma once

struct lua_State;

namespace tavrel {

/// Gives scripts the functions of Lua that reach nothing outside and always end: no loading of
/// code but by require(), which reads the mod's own files, and limits on what a single call of the
/// library may take.
void open_library(lua_State* state);

} // namespace tavrel
