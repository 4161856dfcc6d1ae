#pragma once

#include <cstdint>

#include "game/core/bytes.h"

/// Expands the compressed streams of third-generation cartridges: pictures, palettes and tiles.
namespace tavrel::VkaLz {

inline constexpr int TYPE = 0x10; ///< the first byte of a stream; three bytes of size follow
inline constexpr int MAX_OUTPUT = 32768;

/// The stream that starts at the offset, or nothing if it is broken anywhere or longer than the
/// limit. Its last copy is always made whole, so there may be up to 17 bytes more than it declares.
Bytes decompress(ByteView data, std::int64_t offset, std::size_t limit = MAX_OUTPUT);

} // namespace tavrel::VkaLz
