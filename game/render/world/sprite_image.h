#pragma once

#include "game/core/picture.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

/// Shades of overworld sprites, put together from a strip of their tiles. Shade 0 is clear. What
/// the strip lacks stays clear.
namespace SpriteImage {

/// One frame of 16 x 16 pixels.
PixelBuffer frame(const Gen2WorldSprite& sprite, const TileStrip& tiles, int facing = FACING_DOWN,
                  int frame = 0);

/// A doll of 32 x 32 pixels, in one of Gen2WorldSprite's shapes.
PixelBuffer big_doll(const TileStrip& tiles, int shape);

} // namespace SpriteImage

} // namespace tavrel
