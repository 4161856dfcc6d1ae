#pragma once

#include <array>

#include "game/core/bytes.h"
#include "game/core/picture.h"

namespace tavrel {

/// How the wide handheld keeps pictures: in up to sixteen colours, of which the first is clear.

using WidePalette = std::array<Color, 16>;

/// Two bytes for each colour.
Bytes wide_colours(const WidePalette& colours);

/// Tiles of 32 bytes, row by row.
Bytes wide_tiles(const PixelBuffer& picture);

/// A packed block.
Bytes wide_pack(ByteView bytes);

/// What our files draw in four shades, in more of them: what lies outside is clear, and shades melt
/// into each other. painted_palette() has the colours for it.
PixelBuffer painted(const PixelBuffer& four_shades);
WidePalette painted_palette(const Color& light, const Color& dark);

/// A colour between two, `share` of 1 being the second.
Color mixed(const Color& first, const Color& second, float share);

} // namespace tavrel
