#pragma once

#include "cartridge_kit/data/test_game.h"

namespace tavrel {

/// A little of everything that screens draw from, for tests and pictures without a cartridge: both
/// fonts and eight frames, one creature (number 1) that moves, and one tileset (number 1) with
/// flowing water and a flower.
TestGameBuilder sample_game(std::string_view game_id = "quenloe");

} // namespace tavrel
