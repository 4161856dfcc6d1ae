#pragma once

#include <optional>
#include <span>

#include "game/core/bytes.h"

namespace tavrel {

/// Zstandard frames, as the cache stores its byte files.
Bytes compress(ByteView bytes, int level = 3);

/// Nothing for a broken frame or one that would grow beyond the limit.
std::optional<Bytes> decompress(ByteView frame, std::size_t limit = std::size_t{1} << 30);

/// For content that goes to its own place, as a large picture's pixels do. False unless it is whole
/// and fills that.
bool decompress_into(std::span<std::uint8_t> room, ByteView frame);

} // namespace tavrel
