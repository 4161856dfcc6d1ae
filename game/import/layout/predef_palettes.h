#pragma once

/// The second generation's table of palettes that several screens share.
namespace tavrel::Gen2Layout {

struct LayoutProfile;

inline constexpr int PREDEF_PALETTE_COLORS = 4;
inline constexpr int PREDEF_PALETTE_SIZE = 8;

inline constexpr int PREDEFPAL_MERCADON = 16; ///< the big city, and the screen of moves
inline constexpr int PREDEFPAL_BLACKOUT = 26;
inline constexpr int PREDEFPAL_DIPLOMA = 27;
inline constexpr int PREDEFPAL_TRADE_TUBE = 28;
inline constexpr int PREDEFPAL_GLYVANE_PUZZLE = 76;

/// Where a palette lies, or -1 without the table.
int predef_palette_offset(const LayoutProfile& layout, int index);

} // namespace tavrel::Gen2Layout
