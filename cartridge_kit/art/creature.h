#pragma once

#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"

namespace tavrel {

/// A small round bird of the kit's own, 40 x 40 pixels: "still", "asleep" or "calling".
PixelBuffer draw_bird(std::string_view look);

/// A picture and its other looks, as the third second-generation edition stores them.
struct AnimatedPicture {
    PixelBuffer extra_tiles;   ///< column by column below the picture's own size
    std::vector<Bytes> frames; ///< which tiles each look replaces, and by what
};
AnimatedPicture animate(const PixelBuffer& still, const std::vector<PixelBuffer>& looks);

} // namespace tavrel
