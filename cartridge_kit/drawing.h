#pragma once

#include <initializer_list>
#include <string_view>

#include "game/core/picture.h"

namespace tavrel {

/// A picture drawn with letters, one a pixel: ' ' is the lightest shade, then '.', 'o' and '#'.
PixelBuffer draw(std::initializer_list<std::string_view> rows);

} // namespace tavrel
