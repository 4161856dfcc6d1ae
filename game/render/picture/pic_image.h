#pragma once

#include <array>
#include <optional>
#include <span>

#include "game/core/picture.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

/// The last step of all drawing: shades become colours.
///
/// Pages draw the handheld's way, into buffers of shade indexes, and turn them into a picture here.
/// Nothing fails: a buffer without its pixels gives a clear picture of its size, at least 1 x 1.
namespace Gen2PicImage {

/// The shade that sprites leave clear.
inline constexpr int TRANSPARENT_INDEX = 0;

/// A pixel for every shade a buffer can hold. Colours that a palette of fewer than four lacks are
/// magenta; shades beyond a palette take its last colour.
using ColorTable = std::array<Pixel, 256>;
ColorTable lookup(const Palette& palette, bool transparent_background = false);

/// The palette's colours as pictures show them, eight bits a channel.
Palette quantized(const Palette& palette, bool transparent_background = false);

/// The colours of what stands on a page: the first is the page's own, if it has any.
Palette on_page(Palette colors, const Palette& page);

Picture from_indices(const PixelBuffer& shades, const ColorTable& table);
Picture from_indices(const PixelBuffer& shades, const Palette& palette,
                     bool transparent_background = false);

/// A palette for each cell of 8 x 8 pixels. `slots` holds their numbers, one pixel a cell: cells
/// beyond it take the first palette, numbers beyond the palettes the last one.
Picture from_attributes(const PixelBuffer& shades, const PixelBuffer& slots,
                        std::span<const Palette> palettes);

/// Slots for from_attributes(): 0, then each box over those before it.
struct AttributeBox {
    Rect cells;
    int palette;
};
PixelBuffer attribute_boxes(std::span<const AttributeBox> boxes, Size cells);

/// Stamps a tile onto a picture; pixels of the shade `skip` stay as they were.
struct TileLook {
    bool flip_x = false, flip_y = false;
    int skip = -1;
};
void blit_tile(Picture& into, const TileStrip& strip, int tile, Point at, const ColorTable& table,
               const TileLook& look = {});

// Mirrored left to right: a picture, a buffer, or each tile of a buffer on its own place.

Picture x_flipped(const Picture& picture);
PixelBuffer x_flipped_indices(const PixelBuffer& shades);
PixelBuffer tile_flipped_indices(const PixelBuffer& shades);

/// The commonest colour among the pixels on a coarse grid: what the surroundings of a full-screen
/// picture are painted with. None if one of them is not opaque.
std::optional<Pixel> field_color(const Picture& picture, int stride = 4);

/// The colour of more than half of a line, if there is one.
std::optional<Pixel> line_color(const Picture& picture, int line);

} // namespace Gen2PicImage

} // namespace tavrel
