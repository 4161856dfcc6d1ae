/*
 * Turns tiles of one or two bits a pixel into buffers with one shade a byte, and back again.
 * Strips and pictures start as blank buffers, into which a table writes eight pixels at a time. A
 * size out of range gives an empty buffer, and the loops take their bounds from the buffer, so
 * they then do nothing. Atlases are laid out by new_atlas(), filled slot by slot by blit_pic() and
 * described by atlas_record().
 */
#include "game/import/codecs/vell_tiles.h"

#include <array>
#include <bit>
#include <cstring>

namespace tavrel::VellTiles {

namespace {

/// More than the largest dump holds; a broken size must not fill the memory.
constexpr std::int64_t MAX_TILES = 1 << 16;

/// The eight bits of a byte as eight bytes of 0 or 1, the highest bit first.
constexpr auto SPREAD = [] {
    std::array<std::uint64_t, 256> table{};
    for (int value = 0; value < 256; ++value) {
        std::array<std::uint8_t, 8> pixels{};
        for (int x = 0; x < 8; ++x) {
            pixels[static_cast<std::size_t>(x)] = value >> (7 - x) & 1;
        }
        // Casting the array keeps the leftmost pixel first in memory whatever the byte order of
        // the machine, so rows can be written with one memcpy.
        table[static_cast<std::size_t>(value)] = std::bit_cast<std::uint64_t>(pixels);
    }
    return table;
}();

void decode_2bpp(const std::uint8_t* tile, std::uint8_t* out, int width) {
    for (int row = 0; row < TILE_HEIGHT; ++row, tile += 2, out += width) {
        // The first byte holds the low bits, the second the high ones: 0x80 and 0xC0 give the
        // shades 3, 2, 0 and so on. Each spread byte is 0 or 1, so the shift cannot carry into the
        // next pixel.
        const std::uint64_t pixels = SPREAD[tile[0]] | SPREAD[tile[1]] << 1;
        std::memcpy(out, &pixels, sizeof pixels);
    }
}

void decode_1bpp(const std::uint8_t* tile, std::uint8_t* out, int width) {
    for (int row = 0; row < TILE_HEIGHT; ++row, ++tile, out += width) {
        // Multiplying turns every 1 into INK and leaves the zeros.
        const std::uint64_t pixels = SPREAD[*tile] * INK;
        std::memcpy(out, &pixels, sizeof pixels);
    }
}

/// A blank buffer of so many tiles, or an empty one if that is no sensible size.
PixelBuffer blank(std::int64_t columns, std::int64_t rows) {
    // Dividing the limit avoids a product that could overflow. The checks also come before the
    // casts to int, which larger counts might not survive.
    return columns > 0 && rows > 0 && columns <= MAX_TILES && rows <= MAX_TILES / columns
               ? PixelBuffer(static_cast<int>(columns) * TILE_WIDTH,
                             static_cast<int>(rows) * TILE_HEIGHT)
               : PixelBuffer();
}

template <typename Decode>
PixelBuffer strip_of(ByteView data, std::int64_t offset, int count, int tile_bytes, Decode decode) {
    PixelBuffer strip = blank(count, 1);
    // Stops at the first tile that is not wholly in the data; the rest of the strip stays blank.
    for (int tile = 0; tile < strip.width / TILE_WIDTH && fits(offset, tile_bytes, data.size());
         ++tile, offset += tile_bytes) {
        decode(data.data() + offset, strip.pixels.data() + tile * TILE_WIDTH, strip.width);
    }
    return strip;
}

} // namespace

PixelBuffer decode_tile(ByteView data, std::int64_t offset) {
    return decode_2bpp_strip(data, offset, 1);
}

PixelBuffer decode_2bpp_strip(ByteView data, std::int64_t offset, int count) {
    return strip_of(data, offset, count, TILE_BYTES, decode_2bpp);
}

PixelBuffer decode_1bpp_strip(ByteView data, std::int64_t offset, int count) {
    return strip_of(data, offset, count, TILE_1BPP_BYTES, decode_1bpp);
}

PixelBuffer decode_strip(ByteView data, std::int64_t offset, int count, int bits) {
    return bits == 1 ? decode_1bpp_strip(data, offset, count)
                     : decode_2bpp_strip(data, offset, count);
}

PixelBuffer decode_pic(ByteView data, int columns, int rows) {
    PixelBuffer pic = blank(columns, rows);
    const std::size_t tiles = pic.pixels.size() / TILE_PIXELS;
    // All or nothing: with too little data the whole picture stays blank, but keeps its size.
    if (data.size() < tiles * TILE_BYTES) {
        return pic;
    }
    const std::uint8_t* tile = data.data();
    for (int x = 0; x < pic.width; x += TILE_WIDTH) {
        // Tiles run down each column, so the second one lies below the first and not beside it.
        for (int y = 0; y < pic.height; y += TILE_HEIGHT, tile += TILE_BYTES) {
            decode_2bpp(tile, pic.pixels.data() + static_cast<std::ptrdiff_t>(y) * pic.width + x,
                        pic.width);
        }
    }
    return pic;
}

PixelBuffer strip_tile(const PixelBuffer& strip, int tile) {
    if (tile < 0 || tile >= strip.width / TILE_WIDTH || strip.height < TILE_HEIGHT) {
        return {};
    }
    PixelBuffer cut(TILE_WIDTH, TILE_HEIGHT);
    cut.blit(strip, {tile * TILE_WIDTH, 0, TILE_WIDTH, TILE_HEIGHT}, 0, 0);
    return cut;
}

Atlas new_atlas(int cell_tiles, int cells) {
    // Rounds up, so a last row that is only partly used still gets its place; the sum is taken in
    // 64 bits so that it cannot overflow.
    const std::int64_t rows = (std::int64_t{cells} + ATLAS_COLUMNS - 1) / ATLAS_COLUMNS;
    Atlas atlas;
    atlas.pixels = blank(std::int64_t{ATLAS_COLUMNS} * cell_tiles, rows * cell_tiles);
    atlas.cell = atlas.pixels.width / ATLAS_COLUMNS;
    return atlas;
}

void blit_pic(const PixelBuffer& pic, Atlas& atlas, int slot) {
    const std::int64_t y = std::int64_t{slot / ATLAS_COLUMNS} * atlas.cell;
    // A small negative slot divides to row 0 and would pass the test of `y`, hence the test of its
    // own. An empty atlas takes no slot at all.
    if (slot < 0 || y >= atlas.pixels.height) {
        return;
    }
    atlas.pixels.blit(pic, {0, 0, atlas.cell, atlas.cell}, slot % ATLAS_COLUMNS * atlas.cell,
                      static_cast<int>(y));
    // Counts drawings and not slots: the same slot drawn twice counts twice.
    ++atlas.decoded;
}

Record atlas_record(const Atlas& atlas) {
    return {{"width", atlas.pixels.width},
            {"height", atlas.pixels.height},
            {"cell", atlas.cell},
            {"columns", ATLAS_COLUMNS},
            {"decoded", atlas.decoded}};
}

Bytes encode_tiles(const PixelBuffer& picture, TileOrder order, int bits) {
    const int columns = picture.width / TILE_WIDTH, rows = picture.height / TILE_HEIGHT;
    Bytes bytes;
    // Pixels beyond the last whole tile are left out. Without a column or a row the loop never
    // runs, so nothing is divided by zero.
    for (int tile = 0; tile < columns * rows; ++tile) {
        // With 3 columns and 2 rows, tile 3 is column 0 of row 1 in row order, but column 1 of row
        // 1 in column order.
        const int column = order == TileOrder::ROWS ? tile % columns : tile / rows;
        const int row = order == TileOrder::ROWS ? tile / columns : tile % rows;
        for (int y = 0; y < TILE_HEIGHT; ++y) {
            int low = 0, high = 0;
            for (int x = 0; x < TILE_WIDTH; ++x) {
                const int shade = picture.at(column * TILE_WIDTH + x, row * TILE_HEIGHT + y);
                low = low << 1 | (shade & 1);
                high = high << 1 | (shade >> 1 & 1);
            }
            if (bits == 1) {
                // One bit can only tell blank from drawn, so shades 1, 2 and 3 all set it.
                bytes.push_back(static_cast<std::uint8_t>(low | high));
            } else {
                bytes.push_back(static_cast<std::uint8_t>(low));
                bytes.push_back(static_cast<std::uint8_t>(high));
            }
        }
    }
    return bytes;
}

} // namespace tavrel::VellTiles
