#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "game/core/bytes.h"

namespace tavrel {

/// Red, green, blue and opacity from 0 to 1.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;
    bool operator==(const Color&) const = default;
};

inline constexpr Color WHITE{1, 1, 1, 1};
inline constexpr Color BLACK{0, 0, 0, 1};
inline constexpr Color MAGENTA{1, 0, 1, 1}; ///< marks a colour that could not be read

using Palette = std::vector<Color>;

/// One pixel as the window takes it, in this byte order.
struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Pixel&) const = default;
};

/// A colour as a pixel: each channel times 255, cut, held within a byte.
Pixel pixel_of(const Color& color);

/// The way back: pixel_of() gives this very pixel again.
Color color_of_pixel(Pixel pixel);

struct Size {
    int width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

struct Point {
    int x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

struct Rect {
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(Point p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
};

/// Shade indexes, one byte a pixel, row by row: what pages draw into.
struct PixelBuffer {
    int width = 0, height = 0;
    Bytes pixels;

    PixelBuffer() = default;
    PixelBuffer(int w, int h, std::uint8_t shade = 0);

    bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    /// 0 outside.
    std::uint8_t at(int x, int y) const {
        return contains(x, y) ? pixels[static_cast<std::size_t>(y) * width + x] : 0;
    }

    /// Nothing outside.
    void set(int x, int y, std::uint8_t shade) {
        if (contains(x, y)) {
            pixels[static_cast<std::size_t>(y) * width + x] = shade;
        }
    }

    /// Fills the part of the rectangle that lies inside.
    void fill(Rect area, std::uint8_t shade);

    /// Copies another buffer with its corner at (x, y); what does not fit is left out.
    void blit(const PixelBuffer& source, int x, int y);
    void blit(const PixelBuffer& source, Rect part, int x, int y);

    bool operator==(const PixelBuffer&) const = default;
};

/// Finished colours, one Pixel each, row by row.
struct Picture {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Picture() = default;
    Picture(int w, int h, Pixel fill = {});

    Size size() const { return {width, height}; }
    Pixel at(int x, int y) const {
        return x >= 0 && y >= 0 && x < width && y < height
                   ? pixels[static_cast<std::size_t>(y) * width + x]
                   : Pixel{};
    }
    bool operator==(const Picture&) const = default;
};

/// Pictures that are shown are shared and never changed: a new look is a new picture, so the
/// window can tell by the pointer what it must upload again.
using SharedPicture = std::shared_ptr<const Picture>;

inline SharedPicture share(Picture picture) {
    return std::make_shared<const Picture>(std::move(picture));
}

} // namespace tavrel
