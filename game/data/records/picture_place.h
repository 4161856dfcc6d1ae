#pragma once

#include "game/core/picture.h"

namespace tavrel {

/// How much of a third-generation picture is drawn on, and how far it hangs down.
struct PicturePlace {
    Size size;
    int y_offset = 0;
    bool operator==(const PicturePlace&) const = default;
};

} // namespace tavrel
