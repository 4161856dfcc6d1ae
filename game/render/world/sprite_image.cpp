/*
 * Puts sprites and dolls together from 8 x 8 tiles, as shades without colours. Both entry points
 * start with an empty buffer, work out for each place which tile belongs there and whether it is
 * mirrored, and leave the copying to draw_tile.
 */
#include "game/render/world/sprite_image.h"

#include "game/core/handheld.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int FRAME_TILES = 4;

// The tile is drawn into a buffer of its own first, so that it can be mirrored before it is
// placed.
void draw_tile(PixelBuffer& into, const TileStrip& strip, int tile, bool mirrored, Point at) {
    PixelBuffer shades(TILE, TILE);
    strip.draw(tile, shades, {});
    into.blit(mirrored ? Gen2PicImage::x_flipped_indices(shades) : shades, at.x, at.y);
}

/// A cell of a doll: the tile, or nothing.
struct DollCell {
    int tile = -1;
    bool mirrored = false;
};

/// Four rows of four. Each half of a row shows the other one mirrored, or the picture is whole but
/// for two corners.
DollCell doll_cell(int shape, int column, int row) {
    // The right half reads the left one's tiles backwards: row 1, column 3 gives 2 + 0 = 2, the
    // tile of column 0, mirrored. Eight tiles are enough this way.
    if (shape == Gen2WorldSprite::BIG_SHAPE_SYMMETRIC) {
        const bool right = column >= 2;
        return {2 * row + (right ? 3 - column : column), right};
    }
    constexpr DollCell WHOLE[4][4] = {{{0}, {1}, {2}, {3}},
                                      {{4}, {5}, {6}, {2, true}},
                                      {{}, {7}, {8}, {9}},
                                      {{}, {10}, {11}, {4, true}}};
    return WHOLE[row][column];
}

} // namespace

PixelBuffer SpriteImage::frame(const Gen2WorldSprite& sprite, const TileStrip& tiles, int facing,
                               int frame) {
    PixelBuffer shades(2 * TILE, 2 * TILE);
    const int first = sprite.frame_tile_offset(facing, frame);
    // An incomplete frame is not drawn in part: with 12 tiles a frame starting at 8 fits, while
    // one starting at 10 stays clear.
    if (first + FRAME_TILES > std::min(sprite.tiles, tiles.tiles)) {
        return shades;
    }
    for (int quarter = 0; quarter < FRAME_TILES; ++quarter) {
        const auto [tile, mirrored] =
            sprite.icon_is_half ? Gen1Layout::mon_icon_quadrant(sprite.icon_number, quarter)
                                : std::pair(quarter, false);
        draw_tile(shades, tiles, first + tile, mirrored, {quarter % 2 * TILE, quarter / 2 * TILE});
    }
    // Mirroring comes last and turns the whole frame, so quarters also change sides.
    return Gen2WorldSprite::frame_is_mirrored(facing, frame)
               ? Gen2PicImage::x_flipped_indices(shades)
               : shades;
}

PixelBuffer SpriteImage::big_doll(const TileStrip& tiles, int shape) {
    PixelBuffer shades(4 * TILE, 4 * TILE);
    for (int cell = 0; shape != Gen2WorldSprite::BIG_SHAPE_NONE && cell < 16; ++cell) {
        const auto [tile, mirrored] = doll_cell(shape, cell % 4, cell / 4);
        // Empty cells carry tile -1 and are sorted out here, together with tiles that the strip is
        // too short for.
        if (tiles.holds(tile)) {
            draw_tile(shades, tiles, tile, mirrored, {cell % 4 * TILE, cell / 4 * TILE});
        }
    }
    return shades;
}

} // namespace tavrel
