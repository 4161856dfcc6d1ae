#pragma once

#include <cstdint>

#include "game/core/bytes.h"
#include "game/data/game_data.h"

namespace tavrel {

/// The front picture of a creature as the handheld's sprites want it: 64 x 64 pixels in tiles. What
/// depends on the creature itself, a letter or spots, follows its personality.
Bytes gen3_helper_picture(const GameData& game, int species, std::uint32_t personality);

} // namespace tavrel
