#pragma once

#include "game/core/picture.h"
#include "game/data/graphics/fades.h"

namespace tavrel {

class GameData;
class Gen2WorldAnimation;
struct Gen2WorldMap;

namespace workbench {

/// A whole map with all who stand on it at this time; the animation moves its water.
Picture draw_map(const GameData& data, const Gen2WorldMap& map,
                 int time = Gen2WorldPalette::TIME_DAY,
                 const Gen2WorldAnimation* animation = nullptr);

} // namespace workbench

} // namespace tavrel
