#pragma once

#include <string_view>

#include "game/gen1/layout/rows.h"

/// Colours of the first generation, as its television adapter shows them.
namespace tavrel::Gen1Layout {

inline constexpr int SUPER_PALETTE_COLORS = 4;
inline constexpr int SUPER_PALETTE_BYTES = 8;
inline constexpr int SUPER_PALETTE_COUNT_TARSEL_MIRAVO = 37;
inline constexpr int SUPER_PALETTE_COUNT_OSTRIN = 40;

inline constexpr int PAL_ROUTE = 0;  ///< maps that are no town
inline constexpr int PAL_BRISBY = 1; ///< the first town; the others follow
inline constexpr int PAL_TOWNMAP = 12;
inline constexpr int PAL_QUIBBMON = 16;
inline constexpr int PAL_REDMON = 18;
inline constexpr int PAL_BROWNMON = 21;
inline constexpr int PAL_YELLOWMON = 24;
inline constexpr int PAL_GRAYMON = 25;
inline constexpr int PAL_BLACK = 30;
inline constexpr int PAL_BADGE = 34;
inline constexpr int PAL_CAVE = 35;

inline constexpr Keyed<std::string_view> HP_BAR_PALETTES[] = {
    {31, "hp_green"},
    {32, "hp_yellow"},
    {33, "hp_red"},
};

/// Lit pixels of an HP bar that make it green; yellow begins where the second generation's does.
inline constexpr int HP_GREEN_PIXELS = 27;

/// A palette-set packet names four palettes by words.
inline constexpr int PAL_SET_COMMAND = 81;
inline constexpr int PAL_SET_ROW = 1; ///< the byte of the first
inline constexpr int PAL_SET_PALETTES = 4;

/// An attribute-block packet gives palettes to parts of the screen.
inline constexpr int ATTR_BLK_COUNT_AT = 1;
inline constexpr int ATTR_BLK_MAX_SETS = 18;
inline constexpr int ATTR_BLK_ROWS_AT = 2;
inline constexpr int ATTR_BLK_ROW_SIZE = 6;
inline constexpr int OPENING_ATTR_BLK_ROWS = 3;
inline constexpr int SLOTS_ATTR_BLK_ROWS = 5;
inline constexpr int BATTLE_ATTR_BLK_ROWS = 5;

/// Attributes for the colour model: a length in units, less one, and rows; the second part lies
/// where the address says.
inline constexpr int BG_MAP_ATTRIBUTES_DMA_UNIT = 16;
inline constexpr int BG_MAP_ATTRIBUTES_OFFSET_AT = 3;
inline constexpr int BG_MAP_ATTRIBUTES_ROWS_AT = 16;

} // namespace tavrel::Gen1Layout
