#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"

/// The surfing minigame and the printer of the third edition of the first generation. Sizes of maps
/// are in tiles.
namespace tavrel::Gen1Layout {

inline constexpr int SURFING_GFX_1_TILES = 80;
inline constexpr int SURFING_GFX_2_TILES = 256;
inline constexpr int SURFING_GFX_3_TILES = 144;
inline constexpr int SURFING_PRINT_GFX_TILES = 96;

/// Animated objects.
inline constexpr int SURFING_SPAWN_STATES = 13;
inline constexpr int SURFING_FRAMESETS = 28;
inline constexpr int SURFING_OAM_SETS = 36;
inline constexpr int SURFING_LY_SINE_BYTES = 32; ///< sways the picture line by line
inline constexpr int SURFING_SINE_WORDS = 32;

/// The sea: functions choose a slice of a pattern, patterns are made of blocks of tiles.
inline constexpr int SURFING_METATILES = 22;
inline constexpr int SURFING_METATILE_TILES = 4;
inline constexpr int SURFING_WAVE_PATTERNS = 30;
inline constexpr int SURFING_WAVE_PATTERN_SIZE = 8;
inline constexpr int SURFING_WAVE_FUNCTIONS = 124;
inline constexpr int SURFING_WAVE_STARTS = 8;
inline constexpr int SURFING_TEMPOS = 5; ///< two bytes each
inline constexpr int SURFING_STATIC_TILES = 14;
inline constexpr int SURFING_STATUS_BAR_TILES = 9;

/// Screens before and after, and texts that are written in tiles.
inline constexpr Size SURFING_BEACH_INTRO = {20, 12};
inline constexpr Size SURFING_TITLE_TILEMAP = {12, 6};
inline constexpr Size SURFING_BEACH_OUTRO = {20, 10};
inline constexpr int SURFING_USE_CONTROL_PAD_TILES = 15;
inline constexpr int SURFING_TO_SURF_RAD_TILES = 13;

struct SurfingText {
    std::string_view name;
    int tiles;
};
inline constexpr std::array<SurfingText, 4> SURFING_TEXT_TILES = {{
    {"hi_score", 9},
    {"hp_left", 7},
    {"radness", 7},
    {"total", 5},
}};
inline constexpr Size HIGH_SCORE_TILEMAP_1 = {8, 3};
inline constexpr Size HIGH_SCORE_TILEMAP_2 = {16, 6};

/// What the printer reports; the last text is for a device that is none.
inline constexpr int PRINTER_STRINGS = 9;
inline constexpr int PRINTER_STRING_MAX = 64;

} // namespace tavrel::Gen1Layout
