#pragma once

#include <functional>
#include <string_view>

#include "game/core/picture.h"

namespace tavrel {

/// The kit's own alphabet in cells of 8 x 8, for cartridges and tests: a character, or one behind
/// an apostrophe. What has no drawing is blank.
PixelBuffer draw_letter(std::string_view text);

/// Codes side by side, each as its character set reads it.
PixelBuffer draw_letters(int first_code, int count,
                         const std::function<std::string_view(int)>& text_of_code);

/// Frames for text boxes, each as its six pieces: upper left corner, horizontal edge, upper right
/// corner, vertical edge and the lower corners.
PixelBuffer draw_frames(int count);

} // namespace tavrel
