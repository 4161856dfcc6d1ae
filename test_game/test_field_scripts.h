#pragma once

#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "test_game/test_game.h"

namespace tavrel {

/// Puts a script on a field_cartridge(), a line for each command. The first lies at the place, each
/// further one a place later. `@` makes an address of a place:
///
///     add_field_text(cartridge, 5000, {0xBB, 0xFF});
///     add_field_script(cartridge, 100, {"lock", "message @5000", "waitmessage", "release",
///     "end"});
void add_field_script(TestGameBuilder& cartridge, int place, const std::vector<std::string>& lines);

// Bytes with their end mark.
void add_field_text(TestGameBuilder& cartridge, int place, const Bytes& text);
void add_field_movement(TestGameBuilder& cartridge, int place, const Bytes& movement);

} // namespace tavrel
