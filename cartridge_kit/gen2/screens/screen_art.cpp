/*
 * Finds drawings by name and turns them into pixels for the screen writers. Sketches come from
 * three books and are scaled on request, while small tiles and the font are ready as strips. Shade
 * 0 counts as a hole when pictures are put together, and solid() closes the holes that lie inside
 * an outline.
 */
#include "cartridge_kit/gen2/screens/screen_art.h"

#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "game/core/handheld.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

constexpr int FIRST_LETTER = 128;

} // namespace

// The kit is kept by reference and must outlive this object. The font is kept by value, since the
// sheets it comes from are read for this line alone.
ScreenArt::ScreenArt(KitCartridge& kit)
    : kit_(kit),
      screens_(kit, "screens.sketch.txt"),
      creatures_(kit, "creatures.sketch.txt"),
      letters_(kit, "letters.sketch.txt"),
      sheets_(read_tile_sheets(kit, "screen_tiles.txt")),
      font_(tile_strip(kit, read_tile_sheets(kit, "tiles.txt"), "font")) {}

const Sketch& ScreenArt::sketch(std::string_view name) const {
    // Static, because a reference to it is returned. The books are searched in order, so a name in
    // the screens' book hides the same name in the others.
    static const Sketch NONE;
    for (const SketchBook* book : {&screens_, &creatures_, &letters_}) {
        if (const Sketch* found = book->find(name)) {
            return *found;
        }
    }
    kit_.complain("Nobody has drawn " + std::string(name) + ".");
    return NONE;
}

const PixelBuffer& ScreenArt::tiles(std::string_view name) const {
    return tile_strip(kit_, sheets_, name);
}

PixelBuffer ScreenArt::picture(std::string_view name, Size size, int move) const {
    const Sketch& drawn = sketch(name);
    const auto moves = static_cast<int>(drawn.frames.size());
    // Moves count from 1 and go round: with three frames, move 4 is frame 0 again. A sketch
    // without frames stands still for any move.
    return move > 0 && moves > 0
               ? drawn.fitted(size, drawn.frames[static_cast<std::size_t>((move - 1) % moves)])
               : drawn.fitted(size);
}

void ScreenArt::write(PixelBuffer& picture, int x, int y, std::string_view text, int shade) const {
    for (const int code : Gen2Text::encode(text)) {
        // Codes below the first letter draw nothing but still take up a tile. Code 130 is found 16
        // pixels into the strip.
        for (int pixel = 0; code >= FIRST_LETTER && pixel < TILE * TILE; ++pixel) {
            if (font_.at((code - FIRST_LETTER) * TILE + pixel % TILE, pixel / TILE) != 0) {
                picture.set(x + pixel % TILE, y + pixel / TILE, static_cast<std::uint8_t>(shade));
            }
        }
        x += TILE;
    }
}

PixelBuffer ScreenArt::creature_word(std::string_view word, Size size) const {
    // Starting at 1, like the minimum for the width below, keeps the divisions from meeting zero.
    double width = 0, height = 1;
    for (const char& c : word) {
        const Rect box = sketch({&c, 1}).bounds();
        width += box.width;
        height = std::max<double>(height, box.height);
    }
    // The tighter side decides. Letters 50 wide and 20 high together, in 120 by 40, get zoom 2 and
    // start at x = 10.
    const double zoom = std::min(size.width / std::max(width, 1.0), size.height / height);
    PixelBuffer picture(size.width, size.height);
    for (double x = (size.width - width * zoom) / 2; const char& c : word) {
        const Sketch& letter = sketch({&c, 1});
        const Rect box = letter.bounds();
        overlay(
            picture,
            letter.seen(
                size, View().moved(-box.x, -box.y - box.height).zoomed(zoom).moved(x, size.height)),
            0, 0);
        x += box.width * zoom;
    }
    return picture;
}

void overlay(PixelBuffer& picture, const PixelBuffer& above, int x, int y) {
    for (int row = 0; row < above.height; ++row) {
        for (int column = 0; column < above.width; ++column) {
            if (const std::uint8_t shade = above.at(column, row)) {
                picture.set(x + column, y + row, shade);
            }
        }
    }
}

PixelBuffer solid(PixelBuffer picture) {
    // OUTSIDE must be a shade that the picture itself never has. It also marks a pixel as visited,
    // so none is queued twice and the loop ends.
    constexpr std::uint8_t LIGHT = 1, OUTSIDE = 4;
    std::vector<Point> open;
    // The fill starts from a ring just beyond the edges and so gets in wherever the border is
    // empty. It does not step diagonally, so outlines that touch only at corners still hold.
    for (int x = -1; x <= picture.width; ++x) {
        open.insert(open.end(), {{x, -1}, {x, picture.height}});
    }
    for (int y = 0; y < picture.height; ++y) {
        open.insert(open.end(), {{-1, y}, {picture.width, y}});
    }
    while (!open.empty()) {
        const Point at = open.back();
        open.pop_back();
        for (const auto& [x, y] : {Point{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const Point next{at.x + x, at.y + y};
            if (picture.contains(next.x, next.y) && picture.at(next.x, next.y) == 0) {
                picture.set(next.x, next.y, OUTSIDE);
                open.push_back(next);
            }
        }
    }
    for (std::uint8_t& shade : picture.pixels) {
        // What the fill reached turns back to 0; an enclosed 0 becomes 1, and darker shades stay.
        shade = shade == OUTSIDE ? 0 : std::max(shade, LIGHT);
    }
    return picture;
}

} // namespace tavrel
