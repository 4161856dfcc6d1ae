#pragma once

#include <array>

#include "game/import/codecs/vell_tiles.h"
#include "game/import/layout/shared_content.h"

/// Tiles, the font and the frames of text boxes in the second generation.
namespace tavrel::Gen2Layout {

/// Bytes of a tile of 8 x 8 pixels with two bits or one bit each.
inline constexpr int TILE_BYTES_2BPP = VellTiles::TILE_BYTES;
inline constexpr int TILE_BYTES_1BPP = VellTiles::TILE_1BPP_BYTES;

/// The font, one bit a pixel.
inline constexpr int FONT_TILES = 128;
inline constexpr int FONT_FIRST_CODE = 128;
inline constexpr int FONT_DIGIT_ZERO_CODE = 246;
inline constexpr std::array<SharedContent::CodeRun, 3> FONT_INK_RUNS = {
    {{128, 153}, {160, 185}, {246, 255}}};
inline constexpr std::array<SharedContent::CodeRun, 3> FONT_BLANK_RUNS = {
    {{186, 191}, {198, 207}, {215, 222}}};

/// The sheet of the text box, two bits a pixel; codes from the first loaded to the last carry ink.
inline constexpr int FONT_EXTRA_TILES = 32;
inline constexpr int FONT_EXTRA_FIRST_CODE = 96;
inline constexpr int FONT_EXTRA_LOADED_FIRST = 99;
inline constexpr int FONT_EXTRA_LOADED_LAST = 120;

/// Frames to choose from. The one in force takes the codes from the first on, in this order.
inline constexpr int FRAME_COUNT = 8;
inline constexpr int FRAME_TILES = 6;
inline constexpr int FRAME_FIRST_CODE = 121;
inline constexpr int FRAME_TOP_LEFT = 0;
inline constexpr int FRAME_HORIZONTAL = 1; ///< top and bottom
inline constexpr int FRAME_TOP_RIGHT = 2;
inline constexpr int FRAME_VERTICAL = 3; ///< both sides
inline constexpr int FRAME_BOTTOM_LEFT = 4;
inline constexpr int FRAME_BOTTOM_RIGHT = 5;

} // namespace tavrel::Gen2Layout
