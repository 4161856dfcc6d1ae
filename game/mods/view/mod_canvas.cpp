#include "game/mods/view/mod_canvas.h"

#include <algorithm>
#include <array>

namespace tavrel {

namespace {

std::uint8_t mixed(int under, int over, int opacity) {
    return static_cast<std::uint8_t>((over * opacity + under * (255 - opacity) + 127) / 255);
}

Pixel over(Pixel under, Pixel top) {
    return {mixed(under.r, top.r, top.a), mixed(under.g, top.g, top.a),
            mixed(under.b, top.b, top.a), std::max(under.a, top.a)};
}

/// The part of an area that lies within a picture.
Rect within(const Picture& picture, Rect area) {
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
    const Rect area = within(picture, {at.x, at.y, source.width, source.height});
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) {
            Pixel& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
            const Pixel top = source.at(x - at.x, y - at.y);
            pixel = top.a == 255 ? top : over(pixel, top);
        }
    }
}

void ModCanvas::fill(Rect wanted, Pixel color) {
    constexpr std::int64_t SMALL = 500;
    const Rect area = within(picture, wanted);
    const auto change = [&](const auto& changed) {
        for (int y = area.y; y < area.y + area.height; ++y) {
            const auto row = picture.pixels.begin() + std::ptrdiff_t{y} * picture.width + area.x;
            std::transform(row, row + area.width, row, changed);
        }
    };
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
