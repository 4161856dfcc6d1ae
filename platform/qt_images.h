#pragma once

#include "game/core/ports/images.h"

class QImage;

namespace tavrel {

/// Works without a window, and in any number.
class QtImages : public Images {
public:
    std::optional<Picture> decode(ByteView file, int max_side) const override;
    Bytes encode_png(const Picture& picture) const override;
};

Picture picture_of(const QImage& image);

} // namespace tavrel
