#pragma once

#include "test_game/test_game.h"

namespace tavrel {

/// Gives a cartridge so many songs, effects and cries, which are silent but can be told apart: for
/// tests that ask what is played. The first generation always has all that it can number.
void add_sounds(TestGameBuilder& cartridge, int songs = 128, int effects = 255, int cries = 251);

} // namespace tavrel
