/*
 * Paints a small bird from ovals and lines in four shades, and finds out which tiles of a picture
 * change from look to look. draw_bird() makes one look at a time; animate() compares looks with
 * the still picture tile by tile and keeps only the tiles that differ. Tiles are compared by
 * number, so all looks need the size of the still picture.
 */
#include "cartridge_kit/art/creature.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {

constexpr int TILE = 8, SIDE = 40;
constexpr std::uint8_t WHITE_SHADE = 0, LIGHT = 1, DARK = 2, INK = 3;

/// An ellipse with a line around it.
void oval(PixelBuffer& into, double x, double y, double across, double down, std::uint8_t fill,
          std::uint8_t line = INK) {
    // Taking 1.1 pixels off both radii gives the inner oval, and what lies between the two is the
    // line. An oval with a radius of 1.1 or less is all line.
    const auto inside = [&](double dx, double dy, double shrink) {
        const double a = dx / (across - shrink), b = dy / (down - shrink);
        return across > shrink && down > shrink && a * a + b * b <= 1;
    };
    for (int py = 0; py < into.height; ++py) {
        for (int px = 0; px < into.width; ++px) {
            const double dx = px + 0.5 - x, dy = py + 0.5 - y;
            if (inside(dx, dy, 0)) {
                into.set(px, py, inside(dx, dy, 1.1) ? fill : line);
            }
        }
    }
}

void line(PixelBuffer& into, Point from, Point to) {
    // At least 1, so that a line to its own start does not divide by zero. From {20, 7} to {18, 1}
    // there are 6 steps, and step 3 lands on {19, 4}.
    const int steps = std::max({std::abs(to.x - from.x), std::abs(to.y - from.y), 1});
    for (int i = 0; i <= steps; ++i) {
        into.set(from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps, INK);
    }
}

// Tiles count down the columns: with 5 rows, tile 7 is in column 1 and row 2, at the pixel 8, 16.
PixelBuffer tile_of(const PixelBuffer& picture, int number) {
    const int rows = picture.height / TILE;
    PixelBuffer tile(TILE, TILE);
    tile.blit(picture, {number / rows * TILE, number % rows * TILE, TILE, TILE}, 0, 0);
    return tile;
}

} // namespace

PixelBuffer draw_bird(std::string_view look) {
    const bool calling = look == "calling", asleep = look == "asleep";
    PixelBuffer bird(SIDE, SIDE);
    // Tail, feet, body with its belly, wing, tuft, and the face last.
    oval(bird, 35, 25, 5, 3, DARK);
    oval(bird, 15, 37.5, 4, 2.5, LIGHT);
    oval(bird, 24, 37.5, 4, 2.5, LIGHT);
    oval(bird, 20, 22, 16, 15.5, LIGHT);
    oval(bird, 15, 27, 9, 8, WHITE_SHADE, LIGHT);
    oval(bird, 29, calling ? 17 : 25, 5, calling ? 8 : 7, DARK);
    line(bird, {20, 7}, {18, 1});
    line(bird, {21, 7}, {22, 0});
    line(bird, {22, 7}, {26, 2});
    for (const int eye : {10, 21}) {
        if (asleep) {
            line(bird, {eye - 2, 17}, {eye + 2, 17});
            continue;
        }
        oval(bird, eye + 0.5, 16, 2.8, 3.4, INK);
        bird.set(eye - 1, 14, WHITE_SHADE);
        bird.set(eye - 1, 15, WHITE_SHADE);
    }
    oval(bird, 15, calling ? 23 : 21.5, 3.6, calling ? 3.6 : 2, calling ? INK : DARK);
    return bird;
}

AnimatedPicture animate(const PixelBuffer& still, const std::vector<PixelBuffer>& looks) {
    const int rows = still.height / TILE, count = still.width / TILE * rows;
    AnimatedPicture animated{PixelBuffer(still.width, still.height), {}};
    // Counts on through all looks, so each changed tile gets its own place among the extra ones.
    int next = 0;
    for (const PixelBuffer& look : looks) {
        // A picture of 40 x 40 has 25 tiles, so its mask takes 4 bytes and its first extra tile
        // has the number 25. Behind the mask stands one tile number for each set bit, in rising
        // order.
        Bytes mask(static_cast<std::size_t>(count + 7) / 8), tiles;
        for (int i = 0; i < count; ++i) {
            const PixelBuffer tile = tile_of(look, i);
            if (tile != tile_of(still, i)) {
                mask[static_cast<std::size_t>(i) / 8] |= static_cast<std::uint8_t>(1 << i % 8);
                tiles.push_back(static_cast<std::uint8_t>(count + next));
                animated.extra_tiles.blit(tile, next / rows * TILE, next % rows * TILE);
                ++next;
            }
        }
        mask.insert(mask.end(), tiles.begin(), tiles.end());
        animated.frames.push_back(std::move(mask));
    }
    return animated;
}

} // namespace tavrel
