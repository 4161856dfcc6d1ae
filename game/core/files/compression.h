#pragma once

#include <optional>

#include "game/core/bytes.h"

namespace tavrel {

/// Zstandard frames, as the cache stores its byte files.
Bytes compress(ByteView bytes, int level = 3);

/// Nothing for a broken frame or one that would grow beyond the limit.
std::optional<Bytes> decompress(ByteView frame, std::size_t limit = std::size_t{1} << 30);

} // namespace tavrel
