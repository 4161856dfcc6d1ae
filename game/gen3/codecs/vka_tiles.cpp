/*
 * Unpacks four-bit tiles into one picture of colour indexes; the data is read straight through,
 * while the place written to jumps from tile to tile.
 */
#include "game/gen3/codecs/vka_tiles.h"

namespace tavrel::VkaTiles {

PixelBuffer decode(ByteView data, int columns, int rows, std::int64_t offset) {
    const std::int64_t tiles = std::int64_t{columns} * rows;
    // Asked first, so that nothing can overflow.
    if (columns < 1 || rows < 1 || !fits(0, tiles, data.size()) ||
        !fits(offset, tiles * TILE_BYTES, data.size())) {
        return {};
    }
    PixelBuffer picture(columns * TILE_SIDE, rows * TILE_SIDE);
    const std::uint8_t* byte = data.data() + offset;
    for (std::int64_t tile = 0; tile < tiles; ++tile) {
        // With 2 columns the picture is 16 pixels wide, and tile 3 starts at 1 * 8 * 16 + 1 * 8 =
        // 136.
        const std::int64_t corner =
            tile / columns * TILE_SIDE * picture.width + tile % columns * TILE_SIDE;
        for (int y = 0; y < TILE_SIDE; ++y) {
            std::uint8_t* pixel = picture.pixels.data() + corner + std::int64_t{y} * picture.width;
            for (int x = 0; x < TILE_SIDE; x += 2, ++byte) {
                *pixel++ = *byte & 0x0F;
                *pixel++ = *byte >> 4;
            }
        }
    }
    return picture;
}

} // namespace tavrel::VkaTiles
