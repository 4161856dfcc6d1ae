/*
 * Draws pictures and plain colours onto a canvas whose pixels may each stand for a square of side
 * by side script pixels. Callers give places in script coordinates; blend, blend_own and fill
 * convert them to squares, clip to the picture and then mix pixel by pixel. blend also shrinks its
 * source to the canvas's coarseness first, while blend_own expects one that already matches.
 */
#include "game/mods/view/mod_canvas.h"

#include <algorithm>
#include <array>

#include "game/core/wrapped.h"

namespace tavrel {

namespace {

std::uint8_t mixed(int under, int over, int opacity) {
    // The weights add up to 255, so the result stays within a byte; 127 rounds to the nearest
    // value. Opacity 0 returns under exactly, and 255 returns over.
    return static_cast<std::uint8_t>((over * opacity + under * (255 - opacity) + 127) / 255);
}

Pixel over(Pixel under, Pixel top) {
    return {mixed(under.r, top.r, top.a), mixed(under.g, top.g, top.a),
            mixed(under.b, top.b, top.a), std::max(under.a, top.a)};
}

/// In which of the squares in a row a place lies.
std::int64_t square_at(std::int64_t place, int side) {
    // Taking off the remainder first rounds down for negative places too: with side 4, place -1
    // lies in square -1, where plain division would give 0.
    return (place - wrapped(place, side)) / side;
}

Rect in_squares(const Rect& area, int side) {
    // Both edges are rounded, not the size, so adjoining areas still meet without gap or overlap.
    // With side 4, x 3 and width 5 cover squares 0 and 1, while x 5 and width 2 cover none. The
    // 64-bit sums keep x + width from overflowing.
    const std::int64_t left = square_at(area.x, side), top = square_at(area.y, side),
                       right = square_at(std::int64_t{area.x} + area.width, side),
                       bottom = square_at(std::int64_t{area.y} + area.height, side);
    return {static_cast<int>(left), static_cast<int>(top), static_cast<int>(right - left),
            static_cast<int>(bottom - top)};
}

/// Each square of a picture whose corner lies at a point becomes one pixel, their mean.
Picture shrunk(const Picture& source, Point at, int side) {
    // How far into its first square the picture starts. With side 4, at.x 3 and width 5, the
    // result is two pixels wide: the first takes column 0, the second columns 1 to 4.
    const int left = wrapped(at.x, side), top = wrapped(at.y, side);
    Picture small((left + source.width + side - 1) / side, (top + source.height + side - 1) / side);
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            const int right = std::min((x + 1) * side - left, source.width),
                      bottom = std::min((y + 1) * side - top, source.height);
            int red = 0, green = 0, blue = 0, opacity = 0;
            for (int line = std::max(y * side - top, 0); line < bottom; ++line) {
                for (int column = std::max(x * side - left, 0); column < right; ++column) {
                    const Pixel pixel = source.at(column, line);
                    // Colours are weighted by opacity, so clear pixels do not tint the mean.
                    red += pixel.r * pixel.a;
                    green += pixel.g * pixel.a;
                    blue += pixel.b * pixel.a;
                    opacity += pixel.a;
                }
            }
            // A wholly clear square is skipped, which also avoids dividing by zero.
            if (opacity > 0) {
                const auto mean = [](int sum, int of) {
                    return static_cast<std::uint8_t>(sum / of);
                };
                small.pixels[static_cast<std::size_t>(y) * small.width + x] = {
                    mean(red, opacity), mean(green, opacity), mean(blue, opacity),
                    mean(opacity, side * side)};
            }
        }
    }
    return small;
}

/// The part of an area that lies within a picture.
Rect within(const Picture& picture, Rect area) {
    // Start and end are clamped separately: x -5 with width 8 leaves 0 to 3, and an area wholly
    // outside gets width 0.
    const int left = std::clamp(area.x, 0, picture.width),
              top = std::clamp(area.y, 0, picture.height);
    const auto end = [](int start, int length, int limit) {
        return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{start} + length, 0, limit));
    };
    return {left, top, std::max(end(area.x, area.width, picture.width) - left, 0),
            std::max(end(area.y, area.height, picture.height) - top, 0)};
}

} // namespace

void ModCanvas::blend(const Picture& source, Point at) {
    // The point is passed on unconverted, since blend_own turns it into squares itself.
    blend_own(built_in.side > 1 ? shrunk(source, at, built_in.side) : source, at);
}

void ModCanvas::blend_own(const Picture& source, Point at) {
    at = {static_cast<int>(square_at(at.x, built_in.side)),
          static_cast<int>(square_at(at.y, built_in.side))};
    const Rect area = within(picture, {at.x, at.y, source.width, source.height});
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) {
            Pixel& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
            const Pixel top = source.at(x - at.x, y - at.y);
            // The shortcut gives what over would give for an opaque pixel, without the arithmetic.
            pixel = top.a == 255 ? top : over(pixel, top);
        }
    }
}

void ModCanvas::fill(Rect wanted, Pixel color) {
    constexpr std::int64_t SMALL = 500;
    const Rect area = within(picture, in_squares(wanted, built_in.side));
    const auto change = [&](const auto& changed) {
        for (int y = area.y; y < area.y + area.height; ++y) {
            const auto row = picture.pixels.begin() + std::ptrdiff_t{y} * picture.width + area.x;
            std::transform(row, row + area.width, row, changed);
        }
    };
    // For small areas, filling three tables of 256 entries would cost more than it saves. Both
    // ways give the same pixels.
    if (std::int64_t{area.width} * area.height < SMALL) {
        return change([color](Pixel pixel) { return over(pixel, color); });
    }
    // Renderers fill a whole window several times, so it is known before what becomes of each
    // shade.
    std::array<std::uint8_t, 256> red, green, blue;
    for (int shade = 0; shade < 256; ++shade) {
        red[shade] = mixed(shade, color.r, color.a);
        green[shade] = mixed(shade, color.g, color.a);
        blue[shade] = mixed(shade, color.b, color.a);
    }
    change([&](Pixel pixel) {
        return Pixel{red[pixel.r], green[pixel.g], blue[pixel.b], std::max(pixel.a, color.a)};
    });
}

} // namespace tavrel
