#pragma once

#include "game/core/picture.h"
#include "game/render/world/fades.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;

namespace workbench {

/// A whole map with all who stand on it. The tiles are those of its tileset, roofs included, as
/// they are at the moment.
Picture draw_map(const GameData& data, const Gen2WorldMap& map, ByteView tiles,
                 int time = Gen2WorldPalette::TIME_DAY);

} // namespace workbench

} // namespace tavrel
