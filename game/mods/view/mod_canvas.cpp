#include "game/mods/view/mod_canvas.h"

#include <algorithm>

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
    return {left, top, end(area.x, area.width, picture.width) - left,
            end(area.y, area.height, picture.height) - top};
}

} // namespace

void ModCanvas::blend(const Picture& source, Point at) {
    const Rect area = within(picture, {at.x, at.y, source.width, source.height});
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) {
            Pixel& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
            pixel = over(pixel, source.at(x - at.x, y - at.y));
        }
    }
}

void ModCanvas::fill(Rect wanted, Pixel color) {
    const Rect area = within(picture, wanted);
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) {
            Pixel& pixel = picture.pixels[static_cast<std::size_t>(y) * picture.width + x];
            pixel = over(pixel, color);
        }
    }
}

} // namespace tavrel
