#pragma once

#include <array>
#include <cstdint>

#include "game/import/layout/shared_content.h"

/// The font, the text box and the battle's signs of the first generation. Rows given here are what
/// every dump must hold.
namespace tavrel::Gen1Layout {

using SharedContent::CodeRun;

/// The font, one bit a pixel.
inline constexpr int FONT_TILES = 128;
inline constexpr int FONT_FIRST_CODE = 128;
inline constexpr std::array<CodeRun, 2> FONT_INK_RUNS = {{{128, 191}, {224, 255}}};
inline constexpr std::array<CodeRun, 1> FONT_BLANK_RUNS = {{{192, 223}}};

/// The sheet of the text box, two bits a pixel. The six pieces of the frame have the order of the
/// second generation.
inline constexpr int FONT_EXTRA_TILES = 32;
inline constexpr int FONT_EXTRA_FIRST_CODE = 96;
inline constexpr int SPACE_CODE = 127; ///< its only blank tile
inline constexpr int FRAME_FIRST_CODE = 121;
inline constexpr int FRAME_LAST_CODE = 126;
inline constexpr int FRAME_VERTICAL_CODE = 124;
inline constexpr int FRAME_VERTICAL_ROW = 40; ///< each row of that piece

/// Battle: bars and marks, and the edges of the panels, which have one bit a pixel.
inline constexpr int BATTLE_FONT_TILES = 30;
inline constexpr int BATTLE_FONT_FIRST_CODE = 98;
inline constexpr int BATTLE_HUD_1_TILES = 3;
inline constexpr int BATTLE_HUD_1_FIRST_CODE = 109;
inline constexpr int BATTLE_HUD_2_TILES = 6;
inline constexpr int BATTLE_HUD_2_FIRST_CODE = 115;
inline constexpr int STATS_P_TILES = 1;
inline constexpr int STATS_P_CODE = 114;

/// Rows of lit pixels, whatever their shade: the empty bar and the edge below a panel.
inline constexpr int HP_BAR_EMPTY_CODE = 99;
inline constexpr std::array<std::uint8_t, 8> HP_BAR_EMPTY_ROWS = {0, 0, 255, 0, 0, 255, 0, 0};
inline constexpr int HUD_BOTTOM_CODE = 118;
inline constexpr std::array<std::uint8_t, 8> HUD_BOTTOM_ROWS = {0, 0, 0, 255, 255, 0, 0, 0};

/// A creature that has made itself small, and the row of its tile where it begins.
inline constexpr std::array<std::uint8_t, 5> MINIMIZED_MON_ROWS = {
    0b00011000, 0b00111100, 0b01111110, 0b00111100, 0b00100100};
inline constexpr int MINIMIZED_MON_TOP = 2;

} // namespace tavrel::Gen1Layout
