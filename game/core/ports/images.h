#pragma once

#include <optional>

#include "game/core/bytes.h"
#include "game/core/picture.h"

namespace tavrel {

/// Picture files of the user and of mods.
class Images {
public:
    virtual ~Images() = default;

    /// The picture in a PNG, WebP or JPEG file, upright. Nothing for another format, a broken file
    /// or a side longer than the limit; that is read from the file's head before anything grows.
    virtual std::optional<Picture> decode(ByteView file, int max_side) const = 0;

    /// A PNG file; empty for an empty picture.
    virtual Bytes encode_png(const Picture& picture) const = 0;
};

} // namespace tavrel
