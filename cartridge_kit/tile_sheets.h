#pragma once

#include <map>
#include <string>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/picture.h"

namespace tavrel {

/// The tiles that a file of our country shows side by side, as one strip for each name. Its own
/// words at the top tell how they are drawn.
using TileSheets = std::map<std::string, PixelBuffer, std::less<>>;

TileSheets read_tile_sheets(KitCartridge& kit, const std::string& file);

} // namespace tavrel
