#pragma once

namespace tavrel {

/// What ends a text and what ends most lists in the cartridges of both 8-bit generations.
inline constexpr int END_OF_TEXT = 0x50, END_OF_LIST = 0xFF;

} // namespace tavrel
