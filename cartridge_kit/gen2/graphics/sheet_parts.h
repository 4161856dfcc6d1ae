#pragma once

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/tile_sheets.h"

namespace tavrel {

/// One of our tile sheets by its name in country/tiles.txt. A missing one fails the cartridge.
const PixelBuffer& tile_strip(KitCartridge& kit, const TileSheets& sheets, std::string_view name);

/// The parts of write_sheets() that take more than tiles: the trainer card with its portraits and
/// badges, and what creatures leave on soft ground.
void write_trainer_card(Gen2Kit& kit, const TileSheets& sheets);
void write_footprints(Gen2Kit& kit);

} // namespace tavrel
