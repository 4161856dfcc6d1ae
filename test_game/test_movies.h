#pragma once

#include "test_game/test_game.h"

namespace tavrel {

/// A cartridge of the first generation with all that its openings, titles, credits and trades show.
/// No such cartridge can be imported yet: tiles carry their number in letters (AA, AB, ... AZ, BA),
/// creatures and people look as in our country.
TestGameBuilder movie_cartridge(std::string_view edition);

} // namespace tavrel
