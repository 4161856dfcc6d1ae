#pragma once

#include <array>
#include <string_view>

/// The town map of the second generation, its landmarks, and the device that shows it beside radio,
/// phone and clock.
namespace tavrel::Gen2Layout {

/// Landmark: x, y, address of the name (2). They are counted as sprites are: take this much off for
/// pixels of the map.
inline constexpr int LANDMARK_COUNT = 96;
inline constexpr int LANDMARK_COUNT_BELVAN_CORRITH = 95;
inline constexpr int LANDMARK_RECORD_SIZE = 4;
inline constexpr int LANDMARK_OAM_X = 8;
inline constexpr int LANDMARK_OAM_Y = 16;
inline constexpr int LANDMARK_NAME_BYTES = 18; ///< the longest name

/// Sheets and the tiles from which they are placed.
inline constexpr int TOWN_MAP_TILES = 48;
inline constexpr int TOWN_MAP_FIRST_TILE = 0;
inline constexpr int VELLGEAR_TILES = 46;
inline constexpr int VELLGEAR_FIRST_TILE = 48;
inline constexpr int VELLGEAR_SPRITE_TILES = 9;
inline constexpr int FAST_SHIP_TILES = 8;
inline constexpr int FLY_MAP_LABEL_TILES = 6;
inline constexpr int FLY_MAP_LABEL_FIRST_TILE = 48;

/// A region fills the screen with tile codes.
inline constexpr int TOWN_MAP_REGION_CELLS = 360;
inline constexpr int TOWN_MAP_REGION_TERMINATOR = 255;
inline constexpr int TOWN_MAP_REGION_BYTES = TOWN_MAP_REGION_CELLS + 1;

/// A nibble per tile, the low one first; its low three bits are the palette. Tiles from the limit
/// on take palette 0.
inline constexpr int TOWN_MAP_PALETTE_MAP_BYTES = 48;
inline constexpr int TOWN_MAP_PALETTE_MAP_LIMIT = 2 * TOWN_MAP_PALETTE_MAP_BYTES;
inline constexpr int TOWN_MAP_PALETTES = 6;
inline constexpr int TOWN_MAP_PALETTE_COLORS = 4;
inline constexpr int TOWN_MAP_PALETTE_FIRST_COLOR = 21500; ///< with which each of them opens

/// Cards of the device: pairs of a tile code and how often it repeats.
inline constexpr auto VELLGEAR_CARD_ORDER =
    std::to_array<std::string_view>({"radio", "phone", "clock"});
inline constexpr int VELLGEAR_CARD_TERMINATOR = 255;
inline constexpr int VELLGEAR_CARD_COLUMNS = 20;
inline constexpr int VELLGEAR_CARD_ROWS = 12;
inline constexpr int VELLGEAR_CARD_CELLS = VELLGEAR_CARD_COLUMNS * VELLGEAR_CARD_ROWS;
inline constexpr int VELLGEAR_CARD_TILEMAP_BYTES = 305; ///< all three as stored

inline constexpr auto VELLGEAR_TEXT_NAMES = std::to_array<std::string_view>(
    {"ellipse", "out_of_service", "ask_who", "press_button", "ask_delete"});
inline constexpr int VELLGEAR_TEXT_MAX_BYTES = 64;

} // namespace tavrel::Gen2Layout
