/*
 * Places front pictures in a square box and lays their tiles out for the screens. The pad
 * functions decide where a smaller picture stands, frontpic_origin() turns that into pixels, and
 * the box and strip functions blit there. Tiles are numbered down the columns throughout, by way
 * of tile_corner().
 */
#include "game/render/picture/front_picture.h"

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2PicImage {

namespace {

constexpr int BOX = FRONTPIC_TILES * TILE;

/// The corner, in pixels, of a tile in columns of `side` tiles.
Point tile_corner(int tile, int side) {
    // With a side of 7, tile 9 lies in column 1, row 2.
    return {tile / side * TILE, tile % side * TILE};
}

} // namespace

Stance stance_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? Stance::MIDDLE : Stance::SECOND_COLUMN;
}

int frontpic_pad_columns(int width_tiles, Stance stance, bool mirrored) {
    if (width_tiles <= 0 || width_tiles >= FRONTPIC_TILES) {
        return 0;
    }
    // An odd column left over goes to the left: in a box of 7, a width of 4 gets (7 + 1 - 4) / 2 =
    // 2 columns there and 1 on the right. Mirrored, it gets 1 on the left.
    const int left = stance == Stance::MIDDLE ? (FRONTPIC_TILES + 1 - width_tiles) / 2 : 1;
    return mirrored ? FRONTPIC_TILES - width_tiles - left : left;
}

// All the space goes above, so the picture stands on the bottom of the box.
int frontpic_pad_rows(int height_tiles) {
    return height_tiles > 0 && height_tiles < FRONTPIC_TILES ? FRONTPIC_TILES - height_tiles : 0;
}

Point frontpic_origin(const PixelBuffer& picture, Stance stance, bool mirrored) {
    return {frontpic_pad_columns(picture.width / TILE, stance, mirrored) * TILE,
            frontpic_pad_rows(picture.height / TILE) * TILE};
}

Point frontpic_origin(const GameData& data, const PixelBuffer& picture, bool mirrored) {
    return frontpic_origin(picture, stance_of(data), mirrored);
}

// `mirrored` only moves the picture; the caller turns its pixels beforehand, as gen1_front_strip()
// does.
PixelBuffer frontpic_box(const GameData& data, const PixelBuffer& picture, bool mirrored) {
    const Point at = frontpic_origin(data, picture, mirrored);
    PixelBuffer box(BOX, BOX);
    box.blit(picture, at.x, at.y);
    return box;
}

PixelBuffer frontpic_strip(const GameData& data, const PictureRef& picture,
                           const PictureRef& animation, bool mirrored) {
    const PixelBuffer extra = animation ? data.pictures().picture_pixels(animation) : PixelBuffer();
    const int rows = extra.height / TILE, tiles = extra.width / TILE * rows;
    // Rounded up: 10 tiles in a box of 7 need two columns, and no tiles need none.
    const int extra_columns = (tiles + FRONTPIC_TILES - 1) / FRONTPIC_TILES;

    PixelBuffer strip(BOX + extra_columns * TILE, BOX);
    if (picture) {
        const PixelBuffer still = data.pictures().picture_pixels(picture);
        const Point at = frontpic_origin(data, still);
        // Cut off at the box, so that a larger picture cannot run into the animation's columns.
        strip.blit(still, {0, 0, BOX - at.x, BOX - at.y}, at.x, at.y);
    }
    for (int i = 0; i < tiles; ++i) {
        const Point from = tile_corner(i, rows);
        // The animation's tiles are numbered on from the box's last, and regrouped from columns of
        // `rows` tiles to columns of the box's height.
        const Point to = tile_corner(FRONTPIC_TILES * FRONTPIC_TILES + i, FRONTPIC_TILES);
        strip.blit(extra, {from.x, from.y, TILE, TILE}, to.x, to.y);
    }
    return mirrored ? tile_flipped_indices(strip) : strip;
}

PixelBuffer animation_box_indices(std::span<const std::uint8_t> box, const PixelBuffer& strip,
                                  int side) {
    // `box` must hold one tile number for each cell; otherwise the result is empty.
    if (side <= 0 || box.size() != static_cast<std::size_t>(side) * side || strip.pixels.empty()) {
        return {};
    }
    PixelBuffer shown(side * TILE, side * TILE);
    for (int cell = 0; cell < side * side; ++cell) {
        const Point from = tile_corner(box[static_cast<std::size_t>(cell)], side);
        const Point to = tile_corner(cell, side);
        shown.blit(strip, {from.x, from.y, TILE, TILE}, to.x, to.y);
    }
    return shown;
}

PixelBuffer gen1_doubled(const PixelBuffer& picture) {
    PixelBuffer box(BOX, BOX);
    for (int y = 0; y < BOX; ++y) {
        for (int x = 0; x < BOX; ++x) {
            box.set(x, y, picture.at(x / 2, y / 2));
        }
    }
    return box;
}

PixelBuffer gen1_front_strip(const GameData& data, int species, bool flipped) {
    PixelBuffer row(FRONTPIC_TILES * FRONTPIC_TILES * TILE, TILE);
    const PictureRef picture = data.pictures().species_pic(species);
    if (!picture) {
        // A species without a picture gets a blank row of the usual size.
        return row;
    }
    PixelBuffer pixels = data.pictures().picture_pixels(picture);
    if (flipped) {
        pixels = x_flipped_indices(pixels);
    }
    const PixelBuffer box = frontpic_box(data, pixels, flipped);
    for (int tile = 0; tile < FRONTPIC_TILES * FRONTPIC_TILES; ++tile) {
        const Point from = tile_corner(tile, FRONTPIC_TILES);
        row.blit(box, {from.x, from.y, TILE, TILE}, tile * TILE, 0);
    }
    return row;
}

} // namespace tavrel::Gen2PicImage
