#pragma once

#include <array>
#include <utility>
#include <vector>

/// People and things on the first generation's maps, and the icons of its party menu.
namespace tavrel::Gen1Layout {

/// Sprite record, numbered from 1: address of the graphics (2), bytes of one half, bank.
inline constexpr int SPRITE_RECORD_SIZE = 4;
inline constexpr int SPRITE_COUNT_TARSEL_MIRAVO = 72;
inline constexpr int SPRITE_COUNT_OSTRIN = 82;

/// Sprites from here on stand still and have a single half.
inline constexpr int SPRITE_STILL_FIRST_TARSEL_MIRAVO = 61;
inline constexpr int SPRITE_STILL_FIRST_OSTRIN = 71;
inline constexpr int SPRITE_WALKING_TILES = 12; ///< of one half
inline constexpr int SPRITE_STILL_TILES = 4;

/// The bicycle lies directly before the player and takes the number behind the last.
inline constexpr int SPRITE_BIKE_BYTES = 384;

/// Icons are loaded as the menu does it: address of the graphics (2), tiles, bank, place in video
/// memory (2). An icon's second frame stands at a fixed distance from its first.
inline constexpr int MON_ICON_HEADER_SIZE = 6;
inline constexpr int MON_ICON_HEADER_COUNT_TARSEL_MIRAVO = 28;
inline constexpr int MON_ICON_HEADER_COUNT_OSTRIN = 30;
inline constexpr int MON_ICON_VRAM_AT = 0x8000;
inline constexpr int MON_ICON_VRAM_TILES = 128;
inline constexpr int MON_ICON_FRAME_OFFSET = 64;
inline constexpr int MON_ICON_FRAME_TILES = 4;
inline constexpr int MON_ICON_NYBBLES = 16; ///< icons; two species share a byte, the odd one high

inline constexpr int MON_ICON_BALL = 1;
inline constexpr int MON_ICON_SPIRAL = 2;
inline constexpr std::array MON_ICON_SHAKING = {MON_ICON_BALL, MON_ICON_SPIRAL};

/// The tiles of a frame that an icon uses: all four, or two that are mirrored.
std::vector<int> mon_icon_tiles_read(int icon);

/// For a quarter of an icon, 0 to 3: the tile, and whether it is mirrored.
std::pair<int, bool> mon_icon_quadrant(int icon, int quadrant);

} // namespace tavrel::Gen1Layout
