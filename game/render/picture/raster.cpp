/*
 * Shifts the lines of a picture by offsets that are first brought into the range of the map. The
 * two scrolling functions let the picture come in again where the map begins anew, while spread()
 * takes offsets as moves in either direction and cuts off what leaves its wider frame. All three
 * put their offsets through the same check before reading them.
 */
#include "game/render/picture/raster.h"

#include <algorithm>
#include <cstdint>

#include "game/core/wrapped.h"

namespace tavrel::VellRaster {

namespace {

bool scrolls(const Picture& picture, std::span<const int> offsets, int map_size) {
    return picture.width > 0 && picture.height > 0 && map_size > 0 &&
           offsets.size() >= static_cast<std::size_t>(picture.height);
}

} // namespace

Picture scroll(Picture picture, std::span<const int> offsets, int map_width) {
    if (!scrolls(picture, offsets, map_width)) {
        return picture;
    }
    Picture scrolled(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        const int offset = wrapped(offsets[static_cast<std::size_t>(y)], map_width);
        const auto from = picture.pixels.begin() + std::ptrdiff_t{y} * picture.width;
        const auto to = scrolled.pixels.begin() + std::ptrdiff_t{y} * picture.width;
        // With 160 columns on a map of 256, an offset of 10 copies 150 pixels here and leaves the
        // last ten clear. An offset of 200 copies none here, and the first 104 pixels come in
        // again from column 56.
        std::copy(from + std::min(offset, picture.width), from + picture.width, to);
        const int again = map_width - offset; // where the map begins anew
        if (offset > 0 && again < picture.width) {
            std::copy_n(from, picture.width - again, to + again);
        }
    }
    return scrolled;
}

Picture scroll_rows(Picture picture, std::span<const int> offsets, int map_height) {
    if (!scrolls(picture, offsets, map_height)) {
        return picture;
    }
    Picture scrolled(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        const int shown =
            wrapped(std::int64_t{y} + offsets[static_cast<std::size_t>(y)], map_height);
        if (shown < picture.height) {
            std::copy_n(picture.pixels.begin() + std::ptrdiff_t{shown} * picture.width,
                        picture.width, scrolled.pixels.begin() + std::ptrdiff_t{y} * picture.width);
        }
    }
    return scrolled;
}

Picture spread(const Picture& picture, std::span<const int> columns, std::span<const int> lines,
               int map_size, int margin) {
    const auto shift = [&](std::span<const int> offsets, int line) {
        const int offset = scrolls(picture, offsets, map_size)
                               ? wrapped(offsets[static_cast<std::size_t>(line)], map_size)
                               : 0;
        // On a map of 256 an offset of 250 counts as -6.
        return offset > map_size / 2 ? offset - map_size : offset;
    };
    Picture whole(picture.width + 2 * margin, picture.height + 2 * margin);
    for (int y = 0; y < whole.height && picture.height > 0; ++y) {
        // Lines in the margin have no offsets of their own and borrow those of the picture's
        // nearest line.
        const int line = std::clamp(y - margin, 0, picture.height - 1);
        const int shown = y - margin + shift(lines, line);
        const int left = margin - shift(columns, line); // where the line begins
        // With a margin of 8 and a shift of 10 the line begins at -2, so its first two pixels are
        // cut off.
        const int from = std::max(0, -left), to = std::min(picture.width, whole.width - left);
        if (shown >= 0 && shown < picture.height && from < to) {
            const auto pixels = picture.pixels.begin() + std::ptrdiff_t{shown} * picture.width;
            std::copy(pixels + from, pixels + to,
                      whole.pixels.begin() + std::ptrdiff_t{y} * whole.width + left + from);
        }
    }
    return whole;
}

} // namespace tavrel::VellRaster
