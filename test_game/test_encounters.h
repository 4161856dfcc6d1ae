#pragma once

#include <vector>

#include "game/data/world/encounter_data.h"
#include "test_game/test_game.h"

namespace tavrel {

/// Who lives in the grass of a map, one creature for each slot; the last one takes the slots that
/// are left. At every hour the same. A rate of 255 nearly always meets somebody.
void add_grass(TestGameBuilder& cartridge, MapId map, const std::vector<WildMon>& creatures,
               int rate = 255);

} // namespace tavrel
