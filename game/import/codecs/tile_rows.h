#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>

#include "game/core/bytes.h"

/// The shape of a tile without its shades, for checks that know a graphic by what is drawn in it
/// and what is left blank.
namespace tavrel {

/// A byte for each of the eight rows; a set bit is a pixel that is not of the lightest shade, the
/// leftmost in the highest bit.
using TileRows = std::array<std::uint8_t, 8>;

/// The tile at an offset, of one or two bits a pixel. What the data lacks reads as blank.
inline TileRows tile_rows(ByteView data, std::int64_t offset, int bits) {
    const auto byte = [&](std::int64_t at) {
        return fits(at, 1, data.size()) ? data[static_cast<std::size_t>(at)] : std::uint8_t{0};
    };
    TileRows rows{};
    for (std::uint8_t& row : rows) {
        row = bits == 1 ? byte(offset) : static_cast<std::uint8_t>(byte(offset) | byte(offset + 1));
        offset += bits;
    }
    return rows;
}

inline int lit_pixels(const TileRows& rows) {
    int lit = 0;
    for (const std::uint8_t row : rows) {
        lit += std::popcount(row);
    }
    return lit;
}

inline bool is_blank(const TileRows& rows) {
    return std::ranges::count(rows, 0) == std::ssize(rows);
}

} // namespace tavrel
