#pragma once

struct lua_State;

namespace tavrel {

/// Puts find, match, gmatch and gsub into the table on top of the stack. They do what the manual of
/// Lua says, but a search that never ends is stopped like a loop: Lua's own can't be.
void add_pattern_functions(lua_State* state);

} // namespace tavrel
