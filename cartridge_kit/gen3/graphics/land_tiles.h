#pragma once

#include <string_view>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/land/scenery.h"

namespace tavrel {

/// The land of the 8-bit handhelds in more colours.

/// A tile of four shades, of which neighbours melt into each other. With `clear`, the ground is
/// left out.
PixelBuffer softened(const LandTile& tile, bool clear = false);

/// The colours of land/colours.txt for a time and place: four palettes, each for two kinds of land.
Bytes land_palettes(Gen3Kit& kit, std::string_view place);

/// Which of them a kind of land takes.
int land_palette_of(int kind);

/// A figure of three by five pixels with room to read it.
PixelBuffer digit_tile(int number);

} // namespace tavrel
