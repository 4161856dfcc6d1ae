/*
 * Composes the layers of a frame into one picture on the processor. flatten() fills the picture
 * with the background and draws the layers in order, each over the result of those before. For
 * each layer draw() takes the area from seen(), turns it into ranges of whole pixels within the
 * target, then either blends complete rows or samples the layer's picture pixel by pixel.
 */
#include "game/core/screen_frame.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace tavrel {

namespace {

/// The whole pixels whose centres lie inside.
struct Span {
    // Half open: `from` is drawn, `to` is not.
    int from = 0, to = 0;
};

// Pixel n has its centre at n + 0.5, so the bounds 0.5 and 2.5 give 0 and 2: pixels 0 and 1. Areas
// that share an edge neither overlap nor leave a gap. Clamping comes first so that far-off
// coordinates fit an int.
Span pixels_between(double from, double to, int limit) {
    const double last = limit;
    return {static_cast<int>(std::ceil(std::clamp(from, 0.0, last) - 0.5)),
            static_cast<int>(std::ceil(std::clamp(to, 0.0, last) - 0.5))};
}

// Weighted mean divided by 255 and rounded, using shifts in place of the division. 200 over 100 at
// alpha 128 sums to 38427 and gives 150. Alpha 0 returns `below` and 255 returns `above` exactly,
// which blend_row() relies on for its shortcuts.
std::uint8_t mix(int below, int above, int alpha) {
    const int sum = above * alpha + below * (255 - alpha) + 127;
    return static_cast<std::uint8_t>((sum + (sum >> 8) + 1) >> 8);
}

// Opacity counts in 256ths: 128 turns an alpha of 255 into 127. The result keeps the greater
// alpha, so an opaque background stays opaque.
void blend(Pixel& below, Pixel above, int opacity) {
    const int alpha = opacity == 256 ? above.a : (above.a * opacity) >> 8;
    below.r = mix(below.r, above.r, alpha);
    below.g = mix(below.g, above.g, alpha);
    below.b = mix(below.b, above.b, alpha);
    below.a = static_cast<std::uint8_t>(std::max<int>(below.a, alpha));
}

/// A row that needs no scaling. Most of a page is either fully opaque or fully clear, so eight
/// pixels at a time are tested before any is mixed.
void blend_row(Pixel* below, const Pixel* above, int count, int opacity) {
    // The alpha bytes of two pixels read as one little-endian word; this needs a Pixel of four
    // bytes with alpha last.
    constexpr std::uint64_t ALPHAS = 0xFF000000FF000000ULL;
    int i = 0;
    // Below full opacity even opaque pixels must be mixed, so all of them go to the last loop.
    for (; opacity == 256 && i + 8 <= count; i += 8) {
        std::uint64_t pairs[4];
        std::memcpy(pairs, above + i, sizeof pairs);
        const std::uint64_t all = pairs[0] & pairs[1] & pairs[2] & pairs[3] & ALPHAS;
        if (all == ALPHAS) {
            std::memcpy(below + i, above + i, sizeof pairs);
        } else if (((pairs[0] | pairs[1] | pairs[2] | pairs[3]) & ALPHAS) != 0) {
            // Reached only by blocks with some alpha; a wholly clear block leaves the target as it
            // is.
            for (int k = 0; k < 8; ++k) {
                blend(below[i + k], above[i + k], opacity);
            }
        }
    }
    // Also takes what is left after the blocks: of 20 pixels, the last 4.
    for (; i < count; ++i) {
        blend(below[i], above[i], opacity);
    }
}

// Weighs the four pixels whose centres surround the point. At x = 2.25 `left` is 1 and `dx` 0.75,
// so column 1 counts a quarter and column 2 the rest. Beyond the outermost centres the clamp
// repeats the edge pixel.
Pixel sample_smooth(const Picture& picture, double x, double y) {
    const double left = std::floor(x - 0.5), top = std::floor(y - 0.5);
    const double dx = x - 0.5 - left, dy = y - 0.5 - top;
    double sum[4] = {0, 0, 0, 0};
    // Bit 0 of `corner` picks the column, bit 1 the row.
    for (int corner = 0; corner < 4; ++corner) {
        const int column = std::clamp(static_cast<int>(left) + (corner & 1), 0, picture.width - 1);
        const int row = std::clamp(static_cast<int>(top) + (corner >> 1), 0, picture.height - 1);
        const double share = ((corner & 1) ? dx : 1 - dx) * ((corner >> 1) ? dy : 1 - dy);
        const Pixel p = picture.at(column, row);
        sum[0] += share * p.r;
        sum[1] += share * p.g;
        sum[2] += share * p.b;
        sum[3] += share * p.a;
    }
    const auto byte = [](double v) { return static_cast<std::uint8_t>(v + 0.5); };
    return {byte(sum[0]), byte(sum[1]), byte(sum[2]), byte(sum[3])};
}

void draw(Picture& target, const Layer& layer) {
    // Written as !(> 0) so that not-a-number is turned away too.
    if (!layer.picture || layer.picture->pixels.empty() || !(layer.scale > 0) ||
        !(layer.opacity > 0)) {
        return;
    }
    const Picture& picture = *layer.picture;
    const int opacity = static_cast<int>(std::min(layer.opacity, 1.0) * 256);
    const RectF area = layer.seen();
    if (area.empty()) {
        return;
    }
    const Span across = pixels_between(area.x, area.x + area.width, target.width);
    const Span down = pixels_between(area.y, area.y + area.height, target.height);
    // Pixels then map one to one, and smooth sampling would hit the centres exactly, so `smooth`
    // need not be looked at.
    const bool plain =
        layer.scale == 1 && layer.x == std::floor(layer.x) && layer.y == std::floor(layer.y);
    for (int y = down.from; y < down.to; ++y) {
        Pixel* row = target.pixels.data() + static_cast<std::size_t>(y) * target.width;
        // The centre of the target row, in rows of the picture: at scale 3 and y = 0, target rows
        // 0 to 2 all fall in row 0.
        const double source_y = (y + 0.5 - layer.y) / layer.scale;
        if (plain) {
            // Skips the columns cut off at the left: with x = -5 and drawing from 0, it starts at
            // column 5.
            const auto from = static_cast<std::size_t>(source_y) * picture.width +
                              static_cast<std::size_t>(across.from - static_cast<int>(layer.x));
            blend_row(row + across.from, picture.pixels.data() + from, across.to - across.from,
                      opacity);
            continue;
        }
        for (int x = across.from; x < across.to; ++x) {
            const double source_x = (x + 0.5 - layer.x) / layer.scale;
            // The min() guards the far edge, where rounding in the division could reach the width
            // or height.
            const Pixel above =
                layer.smooth ? sample_smooth(picture, source_x, source_y)
                             : picture.at(std::min(static_cast<int>(source_x), picture.width - 1),
                                          std::min(static_cast<int>(source_y), picture.height - 1));
            blend(row[x], above, opacity);
        }
    }
}

} // namespace

// Rectangles that lie apart give a negative size, which empty() accepts: 0 to 10 against 15 to 20
// gives a width of -5.
RectF overlap(const RectF& a, const RectF& b) {
    const double left = std::max(a.x, b.x), top = std::max(a.y, b.y);
    return {left, top, std::min(a.x + a.width, b.x + b.width) - left,
            std::min(a.y + a.height, b.y + b.height) - top};
}

Layer Layer::solid(const Color& color, const RectF& area) {
    return solid(share(Picture(1, 1, pixel_of(color))), area);
}

// Expects a picture of one pixel. It is scaled to a square of the longer side and the clip cuts
// that to shape: an area of 40 by 10 is a square of 40 cut to a height of 10.
Layer Layer::solid(SharedPicture pixel, const RectF& area) {
    Layer layer;
    layer.picture = std::move(pixel);
    layer.x = area.x;
    layer.y = area.y;
    layer.scale = std::max({area.width, area.height, 0.0});
    layer.clip = area;
    return layer;
}

// Reads the picture's size, so there must be one; draw() checks that before calling.
RectF Layer::seen() const {
    const RectF whole{x, y, picture->width * scale, picture->height * scale};
    return clip.empty() ? whole : overlap(whole, clip);
}

Picture flatten(const ScreenFrame& frame) {
    Picture target(frame.width, frame.height, frame.background);
    for (const Layer& layer : frame.layers) {
        draw(target, layer);
    }
    return target;
}

} // namespace tavrel
