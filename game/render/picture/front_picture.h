#pragma once

#include <span>

#include "game/data/graphics/picture_data.h"

namespace tavrel {

class GameData;

/// Where a creature's front picture stands: on the floor of a box of 7 x 7 tiles, which are
/// numbered column by column. Tile (column, row) is number 7 * column + row.
namespace Gen2PicImage {

inline constexpr int FRONTPIC_TILES = 7;

/// Where one stands that is narrower than the box.
enum class Stance { SECOND_COLUMN, MIDDLE };
Stance stance_of(const GameData& data);

/// Empty tile columns left of a picture of that many columns.
int frontpic_pad_columns(int width_tiles, Stance stance, bool mirrored = false);

/// Empty tile rows above it.
int frontpic_pad_rows(int height_tiles);

/// The corner of a picture within the box.
Point frontpic_origin(const PixelBuffer& picture, Stance stance, bool mirrored = false);
Point frontpic_origin(const GameData& data, const PixelBuffer& picture, bool mirrored = false);

/// The picture alone in its box.
PixelBuffer frontpic_box(const GameData& data, const PixelBuffer& picture, bool mirrored = false);

/// The picture in its box, followed on the right by the columns of the animation's further tiles:
/// what animation_box_indices() takes tiles from. Mirrored, each tile is turned round on its place.
PixelBuffer frontpic_strip(const GameData& data, const PictureRef& picture,
                           const PictureRef& animation = {}, bool mirrored = false);

/// A box of `side` x `side` tiles, each the numbered tile of the strip, which is as high as the
/// box. Empty if the list has another length or the strip nothing in it.
PixelBuffer animation_box_indices(std::span<const std::uint8_t> box, const PixelBuffer& strip,
                                  int side = FRONTPIC_TILES);

/// A first-generation back picture: it is small and shown twice as large, in the same box.
PixelBuffer gen1_doubled(const PixelBuffer& picture);

/// A first-generation front picture as its 49 tiles in one row, as the video memory wants them.
PixelBuffer gen1_front_strip(const GameData& data, int species, bool flipped = false);

} // namespace Gen2PicImage

} // namespace tavrel
