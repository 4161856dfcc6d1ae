/*
 * Turns buffers of shade indexes into coloured pictures, and mirrors, stamps and samples such
 * buffers and pictures. A palette first becomes a table with an entry for each value of a byte, so
 * that the loops over pixels can look colours up without a range check. from_indices() uses one
 * table for the whole buffer, from_attributes() chooses one for each cell, and blit_tile() takes a
 * table ready made. The last two functions go the other way and read a single colour out of a
 * finished picture.
 */
#include "game/render/picture/pic_image.h"

#include <algorithm>
#include <boost/iterator/transform_iterator.hpp>

#include "game/import/codecs/vell_palette.h"

namespace tavrel::Gen2PicImage {

namespace {

constexpr int CELL = 8;

bool holds_pixels(const PixelBuffer& shades) {
    // Dividing instead of multiplying keeps large sizes from overflowing, and the test of the
    // width comes first to keep 0 out of the division. At 160 x 144, 23039 pixels make only 143
    // full lines and fail.
    return shades.width > 0 && shades.height > 0 &&
           shades.pixels.size() / static_cast<std::size_t>(shades.width) >=
               static_cast<std::size_t>(shades.height);
}

Picture clear_picture(const PixelBuffer& shades) {
    return Picture(std::max(shades.width, 1), std::max(shades.height, 1));
}

/// The whole buffer with each run of `run` pixels turned round; a shorter run at a row's end is
/// left 0.
PixelBuffer flipped_runs(const PixelBuffer& shades, int run) {
    PixelBuffer flipped(shades.width, shades.height);
    if (!holds_pixels(shades)) {
        return shades;
    }
    for (int y = 0; y < shades.height; ++y) {
        const auto row = static_cast<std::ptrdiff_t>(y) * shades.width;
        for (int x = 0; x + run <= shades.width; x += run) {
            const auto from = shades.pixels.begin() + row + x;
            std::reverse_copy(from, from + run, flipped.pixels.begin() + row + x);
        }
    }
    return flipped;
}

} // namespace

ColorTable lookup(const Palette& palette, bool transparent_background) {
    const std::size_t known = std::min<std::size_t>(palette.size(), 256);
    const std::size_t entries = std::max<std::size_t>(known, VellPalette::COLORS_PER_PIC);
    ColorTable table;
    for (std::size_t i = 0; i < entries; ++i) {
        table[i] = pixel_of(i < known ? palette[i] : MAGENTA);
    }
    // A palette of two colours fills entries 0 and 1, magenta fills 2 and 3, and entries 4 to 255
    // repeat entry 3, so they are magenta too.
    std::fill(table.begin() + static_cast<std::ptrdiff_t>(entries), table.end(),
              table[entries - 1]);
    if (transparent_background) {
        table[TRANSPARENT_INDEX].a = 0;
    }
    return table;
}

// Going through lookup() gives the same colours that from_indices() draws. In a palette of more
// than 256 colours the later ones repeat entry 255.
Palette quantized(const Palette& palette, bool transparent_background) {
    const ColorTable table = lookup(palette, transparent_background);
    Palette colors;
    for (std::size_t i = 0; i < palette.size(); ++i) {
        colors.push_back(color_of_pixel(table[std::min<std::size_t>(i, table.size() - 1)]));
    }
    return colors;
}

Palette on_page(Palette colors, const Palette& page) {
    if (!colors.empty() && !page.empty()) {
        colors.front() = page.front();
    }
    return colors;
}

Picture from_indices(const PixelBuffer& shades, const ColorTable& table) {
    if (!holds_pixels(shades)) {
        return clear_picture(shades);
    }
    // Returning a reference lets the standard library treat the transformed iterator as a
    // random-access one, so assign() can measure the range beforehand.
    const auto color_of = [&](std::uint8_t shade) -> const Pixel& { return table[shade]; };
    const auto colors = boost::make_transform_iterator(shades.pixels.begin(), color_of);
    Picture picture;
    picture.width = shades.width;
    picture.height = shades.height;
    picture.pixels.assign(colors, colors + static_cast<std::ptrdiff_t>(shades.width) *
                                               shades.height); // each is written once
    return picture;
}

Picture from_indices(const PixelBuffer& shades, const Palette& palette,
                     bool transparent_background) {
    return from_indices(shades, lookup(palette, transparent_background));
}

Picture from_attributes(const PixelBuffer& shades, const PixelBuffer& slots,
                        std::span<const Palette> palettes) {
    if (palettes.empty() || !holds_pixels(shades)) {
        return clear_picture(shades);
    }
    std::vector<ColorTable> tables;
    for (const Palette& palette : palettes) {
        // The tables are made once ahead of the loops, because each cell is visited again on every
        // one of its lines.
        tables.push_back(lookup(palette));
    }
    Picture picture(shades.width, shades.height);
    for (int y = 0; y < shades.height; ++y) {
        const auto row = static_cast<std::size_t>(y) * shades.width;
        for (int left = 0; left < shades.width; left += CELL) {
            const std::size_t slot = slots.at(left / CELL, y / CELL);
            const ColorTable& table = tables[std::min(slot, tables.size() - 1)];
            // At a width of 20 the last cell covers columns 16 to 19 only.
            const int right = std::min(left + CELL, shades.width);
            for (std::size_t i = row + left; i < row + right; ++i) {
                picture.pixels[i] = table[shades.pixels[i]];
            }
        }
    }
    return picture;
}

PixelBuffer attribute_boxes(std::span<const AttributeBox> boxes, Size cells) {
    PixelBuffer slots(cells.width, cells.height);
    for (const AttributeBox& box : boxes) {
        // A slot is one byte, so palette numbers must lie within 0 to 255; 256 would come out as
        // 0.
        slots.fill(box.cells, static_cast<std::uint8_t>(box.palette));
    }
    return slots;
}

void blit_tile(Picture& into, const TileStrip& strip, int tile, Point at, const ColorTable& table,
               const TileLook& look) {
    if (!strip.holds(tile)) {
        return;
    }
    // These bounds are counted in the tile's own pixels: at x = -3 columns 3 to 7 remain, at x =
    // 156 in a width of 160 columns 0 to 3. For a tile wholly outside the lower bound is not below
    // the upper one, and nothing is drawn.
    const int left = std::max(0, -at.x), right = std::min(CELL, into.width - at.x);
    const int top = std::max(0, -at.y), bottom = std::min(CELL, into.height - at.y);
    for (int y = top; y < bottom; ++y) {
        // Flipping changes only where a shade is read, so the clipping holds for flipped tiles as
        // well.
        const ByteView row = strip.row(tile, look.flip_y ? CELL - 1 - y : y);
        Pixel* const to =
            into.pixels.data() + static_cast<std::ptrdiff_t>(at.y + y) * into.width + at.x;
        for (int x = left; x < right; ++x) {
            const int shade = row[static_cast<std::size_t>(look.flip_x ? CELL - 1 - x : x)];
            // Shades run from 0 to 255, so the default skip of -1 leaves none out. The table's
            // pixel replaces the old one whole, even a clear one, without blending.
            if (shade != look.skip) {
                to[x] = table[static_cast<std::size_t>(shade)];
            }
        }
    }
}

Picture x_flipped(const Picture& picture) {
    Picture flipped = picture;
    for (int y = 0; y < picture.height; ++y) {
        const auto row = flipped.pixels.begin() + static_cast<std::ptrdiff_t>(y) * picture.width;
        std::reverse(row, row + picture.width);
    }
    return flipped;
}

PixelBuffer x_flipped_indices(const PixelBuffer& shades) {
    // With a run as long as the row, no remainder is left over.
    return flipped_runs(shades, shades.width);
}

PixelBuffer tile_flipped_indices(const PixelBuffer& shades) {
    return flipped_runs(shades, CELL);
}

std::optional<Pixel> field_color(const Picture& picture, int stride) {
    struct Count {
        Pixel color;
        int times;
    };
    std::vector<Count> counts;
    std::optional<Pixel> commonest;
    int most = 0;
    // A stride of 0 would keep the loops from ever moving on.
    const int step = std::max(stride, 1);
    for (int y = 0; y < picture.height; y += step) {
        for (int x = 0; x < picture.width; x += step) {
            const Pixel pixel = picture.at(x, y);
            if (pixel.a < 255) {
                return std::nullopt;
            }
            auto count = std::ranges::find(counts, pixel, &Count::color);
            if (count == counts.end()) {
                // The insertion may move the vector's storage, so the iterator it returns must
                // replace the old one.
                count = counts.insert(count, {pixel, 0});
            }
            if (++count->times > most) { // on a tie the colour that came so far first stays
                most = count->times;
                commonest = pixel;
            }
        }
    }
    return commonest;
}

// The line must lie within the picture, as it is not checked here.
std::optional<Pixel> line_color(const Picture& picture, int line) {
    const auto from = picture.pixels.begin() + static_cast<std::ptrdiff_t>(line) * picture.width;
    const auto to = from + picture.width;
    // Each pixel takes away one of another colour: of a majority some are left.
    Pixel left;
    int lead = 0;
    for (auto pixel = from; pixel != to; ++pixel) {
        left = lead == 0 ? *pixel : left;
        lead += *pixel == left ? 1 : -1;
    }
    // What is left over is only a candidate and has to be counted. In a line of the colours A, B,
    // C the last one is left with one pixel of three and is refused; so are a colour on exactly
    // half the line and an empty line.
    return 2 * std::count(from, to, left) > picture.width ? std::optional(left) : std::nullopt;
}

} // namespace tavrel::Gen2PicImage
