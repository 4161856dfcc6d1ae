#pragma once

#include "game/core/picture.h"

namespace tavrel {

class GameData;

/// The player as others see him or her: a front picture in shades. The first generation has no
/// colours for it.
struct PlayerPortrait {
    PixelBuffer shades;
    Palette colors;
};
PlayerPortrait player_portrait(const GameData& data, bool female);

} // namespace tavrel
