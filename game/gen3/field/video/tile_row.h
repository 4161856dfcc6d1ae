#pragma once

#include <cstddef>
#include <cstdint>

#include "game/gen3/codecs/vka_tiles.h"

/// Eight colour indexes of a tile's row as one number, the leftmost pixel in its lowest byte.
/// Drawing eight pixels at a time is what keeps a frame cheap.
namespace tavrel::Gen3TileRow {

using VkaTiles::TILE_BYTES;
inline constexpr int ROW_BYTES = 4;
inline constexpr std::uint64_t ONES = 0x0101010101010101;

/// Where the row of a tile begins among the bytes of many.
constexpr std::size_t place(int tile, int row) {
    return static_cast<std::size_t>(tile * TILE_BYTES + row * ROW_BYTES);
}

/// The colour index of a single pixel; 0 beyond the last tile.
constexpr int index_at(ByteView tiles, int tile, int x, int y) {
    const std::size_t at = place(tile, y) + static_cast<std::size_t>(x / 2);
    return at < tiles.size() ? tiles[at] >> x % 2 * 4 & 15 : 0;
}

/// From four bytes of four bits a pixel.
constexpr std::uint64_t spread(const std::uint8_t* bytes) {
    std::uint64_t row = bytes[0] | std::uint64_t{bytes[1]} << 8 | std::uint64_t{bytes[2]} << 16 |
                        std::uint64_t{bytes[3]} << 24;
    row = (row | row << 16) & 0x0000FFFF0000FFFF;
    row = (row | row << 8) & 0x00FF00FF00FF00FF;
    return (row | row << 4) & (ONES * 0x0F);
}

/// The same from right to left.
constexpr std::uint64_t mirrored(std::uint64_t row) {
    row = row >> 32 | row << 32;
    row = (row >> 16 & 0x0000FFFF0000FFFF) | (row & 0x0000FFFF0000FFFF) << 16;
    return (row >> 8 & 0x00FF00FF00FF00FF) | (row & 0x00FF00FF00FF00FF) << 8;
}

/// The palette's number above each index but 0, which stays 0: nothing.
constexpr std::uint64_t colored(std::uint64_t row, int palette) {
    const std::uint64_t drawn = (row + ONES * 0x7F) >> 7 & ONES;
    return row | drawn * static_cast<std::uint64_t>(palette << 4);
}

} // namespace tavrel::Gen3TileRow
