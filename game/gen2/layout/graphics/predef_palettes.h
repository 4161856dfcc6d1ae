#pragma once

#include "game/gen2/layout/layout_profile.h"

/// The second generation's table of palettes that several screens share.
namespace tavrel::Gen2Layout {

inline constexpr int PREDEF_PALETTE_COLORS = 4;
inline constexpr int PREDEF_PALETTE_SIZE = 8;

inline constexpr int PREDEFPAL_MERCADON = 16; ///< the big city, and the screen of moves
inline constexpr int PREDEFPAL_BLACKOUT = 26;
inline constexpr int PREDEFPAL_DIPLOMA = 27;
inline constexpr int PREDEFPAL_TRADE_TUBE = 28;
inline constexpr int PREDEFPAL_GLYVANE_PUZZLE = 76;

/// Where a palette lies; ABSENT without the table.
inline int predef_palette_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.predef_pals, index, PREDEF_PALETTE_SIZE);
}

} // namespace tavrel::Gen2Layout
