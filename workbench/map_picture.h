#pragma once

#include "game/data/game_data.h"
#include "game/render/world/fades.h"

namespace tavrel::workbench {

/// A whole map with all who stand on it. The tiles are those of its tileset, roofs included, as
/// they are at the moment.
Picture draw_map(const GameData& data, const Gen2WorldMap& map, ByteView tiles,
                 int time = Gen2WorldPalette::TIME_DAY);

} // namespace tavrel::workbench
