/*
 * Converts colours to byte pixels and back, and sizes, fills and copies the buffers of shades.
 * Both conversions go through channel(), so the way back can test its result against the way
 * there. Negative sides become 0 in the stored size as in area(), so the pixel count matches the
 * width and height that fill() and blit() calculate with.
 */
#include "game/core/picture.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {

std::uint8_t channel(float value) {
    // NaN must go before the cut to a byte, as clamp would let it through. 0.5 gives 127.
    return static_cast<std::uint8_t>(std::clamp(std::isnan(value) ? 0.0F : value, 0.0F, 1.0F) *
                                     255.0F);
}

std::size_t area(int width, int height) {
    // Widened before multiplying, so that large sides do not overflow an int.
    return static_cast<std::size_t>(std::max(width, 0)) *
           static_cast<std::size_t>(std::max(height, 0));
}

} // namespace

Pixel pixel_of(const Color& color) {
    return {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
}

Color color_of_pixel(Pixel pixel) {
    const auto value = [](std::uint8_t byte) {
        const float v = static_cast<float>(byte) / 255.0F;
        return channel(v) == byte ? v : std::nextafter(v, 1.0F); // the cut may fall short by one
    };
    return {value(pixel.r), value(pixel.g), value(pixel.b), value(pixel.a)};
}

PixelBuffer::PixelBuffer(int w, int h, std::uint8_t shade)
    : width(std::max(w, 0)), height(std::max(h, 0)), pixels(area(w, h), shade) {}

void PixelBuffer::fill(Rect area, std::uint8_t shade) {
    const int left = std::max(area.x, 0), right = std::min(area.x + area.width, width);
    const int top = std::max(area.y, 0), bottom = std::min(area.y + area.height, height);
    // Without the test of the columns, a rectangle wholly beside the buffer would start outside
    // its row.
    for (int y = top; y < bottom && left < right; ++y) {
        std::fill_n(pixels.begin() + static_cast<std::ptrdiff_t>(y) * width + left, right - left,
                    shade);
    }
}

void PixelBuffer::blit(const PixelBuffer& source, int x, int y) {
    blit(source, {0, 0, source.width, source.height}, x, y);
}

void PixelBuffer::blit(const PixelBuffer& source, Rect part, int x, int y) {
    // First what lies inside the source, then what lies inside this buffer.
    const int cut_left = std::max({0, -part.x, -x}), cut_top = std::max({0, -part.y, -y});
    // Counted from the uncut corner, hence less the cut: 8 columns put at x = -3 into a width of
    // 10 leave min(8, 8, 13) - 3 = 5.
    const int columns = std::min({part.width, source.width - part.x, width - x}) - cut_left;
    const int rows = std::min({part.height, source.height - part.y, height - y}) - cut_top;
    for (int row = 0; row < rows && columns > 0; ++row) {
        const auto from = source.pixels.begin() +
                          (static_cast<std::ptrdiff_t>(part.y + cut_top + row) * source.width +
                           part.x + cut_left);
        std::copy_n(from, columns,
                    pixels.begin() +
                        (static_cast<std::ptrdiff_t>(y + cut_top + row) * width + x + cut_left));
    }
}

Picture::Picture(int w, int h, Pixel fill)
    : width(std::max(w, 0)), height(std::max(h, 0)), pixels(area(w, h), fill) {}

} // namespace tavrel
