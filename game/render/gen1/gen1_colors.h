#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"

namespace tavrel {

/// Colours for what Gen1Lcd has drawn in shades. A screen has up to four palettes; missing ones are
/// grey.
namespace Gen1Colors {

/// The palettes of a scene, from the cartridge's record of its opening. Other screens take them
/// too.
std::vector<Palette> of_scene(const Record& opening, std::string_view scene);

/// Which palette each cell of the screen takes: rectangles over each other, each with numbers for
/// its inside, its edge and what lies outside.
PixelBuffer regions(const List& rectangles);

/// `slots` names the palettes of cells, or of pixels if it is as large as the shades.
Picture picture(const PixelBuffer& shades, const PixelBuffer& slots,
                std::span<const Palette> palettes);

} // namespace Gen1Colors

} // namespace tavrel
