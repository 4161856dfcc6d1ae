#pragma once

#include <cstdint>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"

namespace tavrel {

/// Pictures of a set in one buffer: sixteen square cells a row, one picture at the top left of
/// each.
struct Atlas {
    PixelBuffer pixels;
    int cell = 0;    ///< side of a cell in pixels
    int decoded = 0; ///< pictures placed so far
};

/// The handhelds' tiles, eight by eight pixels of two bits (or of one), as shade indexes: 0 is the
/// first colour of a palette, 3 its last. One decoded picture serves every palette.
///
/// Decoding never fails. Bytes that the data lacks give index 0; sizes below zero, or beyond all
/// that a cartridge could hold, give an empty buffer.
namespace VellTiles {

inline constexpr int TILE_WIDTH = 8, TILE_HEIGHT = 8, TILE_PIXELS = 64;
inline constexpr int TILE_BYTES = 16;     ///< two bits a pixel
inline constexpr int TILE_1BPP_BYTES = 8; ///< one bit a pixel
inline constexpr int INK = 3;             ///< what a set bit of a one-bit tile becomes
inline constexpr int ATLAS_COLUMNS = 16;

/// One tile of two bits a pixel.
PixelBuffer decode_tile(ByteView data, std::int64_t offset);

/// Tiles side by side in one row. Those from the first incomplete one on stay 0.
PixelBuffer decode_2bpp_strip(ByteView data, std::int64_t offset, int count);
PixelBuffer decode_1bpp_strip(ByteView data, std::int64_t offset, int count);
PixelBuffer decode_strip(ByteView data, std::int64_t offset, int count, int bits);

/// A picture whose tiles are stored column by column. With too little data all of it stays 0.
PixelBuffer decode_pic(ByteView data, int columns, int rows);

/// One tile out of a strip; empty for a number that the strip lacks.
PixelBuffer strip_tile(const PixelBuffer& strip, int tile);

Atlas new_atlas(int cell_tiles, int cells);

/// Puts a picture into the cell of a slot; what does not fit the cell is cut off.
void blit_pic(const PixelBuffer& pic, Atlas& atlas, int slot);

/// What the cache's manifest says of an atlas.
Record atlas_record(const Atlas& atlas);

// The way back, for whoever composes a cartridge.

enum class TileOrder { ROWS, COLUMNS };

/// The tiles of a picture, whose sides are multiples of eight. A strip is a picture of one row;
/// decode_pic() reads tiles in the order of COLUMNS.
Bytes encode_tiles(const PixelBuffer& picture, TileOrder order = TileOrder::ROWS, int bits = 2);

} // namespace VellTiles

} // namespace tavrel
