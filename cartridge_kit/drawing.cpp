#include "cartridge_kit/drawing.h"

namespace tavrel {

PixelBuffer draw(std::initializer_list<std::string_view> rows) {
    constexpr std::string_view SHADES = " .o#";
    std::size_t width = 0;
    for (const std::string_view row : rows) {
        width = std::max(width, row.size());
    }
    PixelBuffer picture(static_cast<int>(width), static_cast<int>(rows.size()));
    for (int y = 0; const std::string_view row : rows) {
        for (int x = 0; const char pixel : row) {
            const std::size_t shade = SHADES.find(pixel);
            picture.set(x++, y, shade < SHADES.size() ? static_cast<std::uint8_t>(shade) : 0);
        }
        ++y;
    }
    return picture;
}

} // namespace tavrel
