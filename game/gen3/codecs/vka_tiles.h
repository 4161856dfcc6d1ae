#pragma once

#include <cstdint>

#include "game/core/bytes.h"
#include "game/core/picture.h"

/// The 32-bit handheld's tiles: eight by eight pixels of four bits, the left one of a pair lowest.
namespace tavrel::VkaTiles {

inline constexpr int TILE_BYTES = 32, TILE_SIDE = 8;

/// A picture whose tiles are stored row by row, as colour indexes from 0 to 15. Empty if it has no
/// size or the data does not hold all of it.
PixelBuffer decode(ByteView data, int columns, int rows, std::int64_t offset = 0);

} // namespace tavrel::VkaTiles
