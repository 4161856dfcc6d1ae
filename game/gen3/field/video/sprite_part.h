#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/gen3/field/video/affine_anim.h"

namespace tavrel {

/// One sprite as the handheld draws it. Places wrap at 512 and 256.
struct Gen3SpritePart {
    int x = 0, y = 0;
    Size size;
    ByteView tiles;   ///< four bits a pixel, tiles row after row across the width
    int priority = 0; ///< 0 is in front of everything
    int palette = 0;  ///< the slot among the sprites' palettes
    bool h_flip = false, v_flip = false;
    std::optional<Gen3SpriteMatrix> matrix;
    bool double_size = false; ///< its box is twice as large, so that it can be turned
    bool blend = false;       ///< half transparent
};

/// A sprite on its way into the list, which is sorted by the key, then by how far down it stands.
struct Gen3SpriteEntry {
    Gen3SpritePart part;
    int subpriority = 0;
    bool invisible = false; ///< takes part in the sorting only

    int key() const { return part.priority * 256 + subpriority; }
};

/// A picture that a field effect puts on the screen. Its owner moves it and takes it away.
struct Gen3PictureSprite {
    int sprite_slot = -1; ///< without one it is not drawn and holds no slot; all else goes on
    Point position;       ///< its centre on the screen
    Size size;
    ByteView tiles;
    int priority = 0, subpriority = 0, palette = 0;
    bool h_flip = false, v_flip = false;
    std::optional<Gen3SpriteMatrix> matrix;
    bool double_size = false, invisible = false;
};

/// A layer in front of the map, with the windows that say what shows where. The registers are the
/// handheld's.
struct Gen3Overlay {
    std::vector<std::uint16_t> map; ///< 32 x 32 words
    ByteView tiles;
    Point scroll;
    int win0h = 0, win0v = 0, win1h = 0, win1v = 0;
    int winin = 0, winout = 0;
};

} // namespace tavrel
