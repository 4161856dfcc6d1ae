/*
 * Paints sprites into one picture of dots that can then be read row by row. The constructor does
 * all the work: it sends each part either to draw(), which handles whole tile rows, or to
 * draw_turned(), which looks up every pixel of the sprite's box. Both mark the rows that they
 * touch and write through put().
 */
#include "game/gen3/field/video/sprite_plane.h"

#include "game/core/handheld.h"
#include "game/gen3/field/video/tile_row.h"

namespace tavrel {

namespace {

constexpr int WRAP_X = 511, WRAP_Y = 255;

/// The tile of a sprite's image in which a pixel lies.
int tile_at(Size size, int x, int y) {
    return y / TILE * (size.width / TILE) + x / TILE;
}

/// The colour index of a pixel; 0 beside the sprite and beyond its image.
int index_at(const Gen3SpritePart& part, int x, int y) {
    if (x < 0 || y < 0 || x >= part.size.width || y >= part.size.height) {
        return 0;
    }
    return Gen3TileRow::index_at(part.tiles, tile_at(part.size, x, y), x % TILE, y % TILE);
}

} // namespace

Gen3SpritePlane::Gen3SpritePlane(Size size, std::span<const Gen3SpritePart> parts)
    : width_(size.width),
      height_(size.height),
      dots_(static_cast<std::size_t>(size.width) * static_cast<std::size_t>(size.height)),
      used_rows_(static_cast<std::size_t>(size.height)) {
    // From back to front, as put() compares no priorities: whatever is written last stays.
    for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
        if (part->matrix || part->double_size) {
            draw_turned(*part);
        } else {
            draw(*part);
        }
    }
}

void Gen3SpritePlane::put(const Gen3SpritePart& part, int x, int y, int index) {
    // Index 0 is transparent and keeps what lies behind. The callers have masked x and checked y,
    // so only the right edge is left to test. Palette 3 with index 5 is stored as 53.
    if (index != 0 && x < width_) {
        dots_[static_cast<std::size_t>(y) * static_cast<std::size_t>(width_) +
              static_cast<std::size_t>(x)] = {static_cast<std::uint8_t>(part.palette << 4 | index),
                                              static_cast<std::uint8_t>(part.priority), part.blend};
    }
}

void Gen3SpritePlane::draw(const Gen3SpritePart& part) {
    for (int row = 0; row < part.size.height; ++row) {
        // Places go round: with a y of 250, row 6 of the sprite lands on row 0 of the picture.
        const int y = (part.y + row) & WRAP_Y;
        if (y >= height_) {
            continue;
        }
        used_rows_[static_cast<std::size_t>(y)] = true;
        const int image_row = part.v_flip ? part.size.height - 1 - row : row;
        for (int column = 0; column < part.size.width; column += TILE) {
            // Mirroring takes two steps: here the order of the tiles, so that in a sprite 32 wide
            // column 0 takes image column 24, and below the pixels within each tile.
            const int image_column = part.h_flip ? part.size.width - TILE - column : column;
            const std::size_t at =
                Gen3TileRow::place(tile_at(part.size, image_column, image_row), image_row % TILE);
            // spread() reads four bytes, so a row that the image does not hold in full is left
            // out.
            if (at + Gen3TileRow::ROW_BYTES > part.tiles.size()) {
                continue;
            }
            std::uint64_t pixels = Gen3TileRow::spread(part.tiles.data() + at);
            pixels = part.h_flip ? Gen3TileRow::mirrored(pixels) : pixels;
            // The loop ends early once only transparent pixels are left.
            for (int x = part.x + column; pixels != 0; ++x, pixels >>= 8) {
                put(part, x & WRAP_X, y, static_cast<int>(pixels & 15));
            }
        }
    }
}

void Gen3SpritePlane::draw_turned(const Gen3SpritePart& part) {
    const Point half{part.size.width / 2, part.size.height / 2};
    // Half of the box, which is as large as the image or twice that.
    const Point middle = part.double_size ? Point{part.size.width, part.size.height} : half;
    for (int row = 0; row < 2 * middle.y; ++row) {
        const int y = (part.y + row) & WRAP_Y;
        if (y >= height_) {
            continue;
        }
        used_rows_[static_cast<std::size_t>(y)] = true;
        for (int column = 0; column < 2 * middle.x; ++column) {
            Point from{part.h_flip ? part.size.width - 1 - column : column,
                       part.v_flip ? part.size.height - 1 - row : row};
            if (part.matrix) {
                const Gen3SpriteMatrix& m = *part.matrix;
                const int x = column - middle.x, dy = row - middle.y;
                // The matrix leads from the box back to the image, in 256ths, and replaces the
                // flips. With an a of 512, one pixel to the right in the box is two in the image,
                // which so appears half as wide.
                from = {((m.a * x + m.b * dy) >> 8) + half.x, ((m.c * x + m.d * dy) >> 8) + half.y};
            }
            put(part, (part.x + column) & WRAP_X, y, index_at(part, from.x, from.y));
        }
    }
}

} // namespace tavrel
