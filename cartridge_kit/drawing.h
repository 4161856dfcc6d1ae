#pragma once

#include <initializer_list>
#include <string_view>

#include "game/core/picture.h"

namespace tavrel {

/// A picture drawn with letters, one a pixel: ' ' is the lightest shade, then '.', 'o' and '#'.
PixelBuffer draw(std::initializer_list<std::string_view> rows);

/// Draws a row of pixels as our country's files tell it: '.' is the lightest shade, then '-', '+'
/// and '#'. False, with nothing drawn, if it holds anything else.
bool draw_row(PixelBuffer& picture, int x, int y, std::string_view pixels);

/// The same picture turned about an axis.
PixelBuffer mirrored(const PixelBuffer& picture);
PixelBuffer upside_down(const PixelBuffer& picture);

/// Writes capitals of 3 x 5 pixels into a picture, each with a pixel of room behind it. Larger ones
/// are twice as big.
void draw_letters(PixelBuffer& picture, int x, int y, std::string_view text, int shade,
                  int scale = 1);

} // namespace tavrel
