#pragma once

#include <map>
#include <string>

namespace tavrel {

/// What the user's current keyboard layout prints on each key of game/input/keys.h. Keys that print
/// nothing are left out; so are all where no window system tells its layout.
std::map<int, std::string> read_key_labels();

} // namespace tavrel
