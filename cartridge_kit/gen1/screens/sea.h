#pragma once

#include "cartridge_kit/gen1/gen1_kit.h"

namespace tavrel {

/// The waves of the surfing game, as the routines that bring them slice by slice, and the tiles
/// that the game knows water by.
struct Sea {
    enum Tile { SKY = 0, RISING = 6, FALLING = 7, BODY = 8, WATER = 11, FACE = 18, CREST = 20 };

    /// The blocks of tiles, what they make, the routines and where waves begin, under their places
    /// in the layout. All of it stays in one bank.
    static KitBlock tables();
};

} // namespace tavrel
