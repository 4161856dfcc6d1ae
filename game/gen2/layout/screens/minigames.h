#pragma once

#include <array>
#include <string_view>

#include "game/gen2/layout/sections.h"

/// The second generation's minigames: letter puzzles, slot machines and card flip.
namespace tavrel::Gen2Layout {

/// Puzzle of the third edition. Its border lies apart; the pictures are square.
inline constexpr int GLYVANE_PUZZLE_BORDER_TILES = 8;
inline constexpr int GLYVANE_PUZZLE_PICTURE_TILES = 6; ///< side in tiles
inline constexpr SectionRow GLYVANE_PUZZLE_ROWS[] = {
    // clang-format off
    {"cursor",       SectionKind::TILES,    4},
    {"start_cancel", SectionKind::LZ_TILES, 19},
    {"solvarre",     SectionKind::LZ_TILES, 36},
    {"pterask",      SectionKind::LZ_TILES, 36},
    {"domelisk",     SectionKind::LZ_TILES, 36},
    {"spirrel",      SectionKind::LZ_TILES, 36},
    // clang-format on
};
inline constexpr Section GLYVANE_PUZZLE_SECTION = {SectionGap::ZEROS, GLYVANE_PUZZLE_ROWS};

/// The picture of each puzzle by its number.
inline constexpr auto GLYVANE_PUZZLE_PICTURES =
    std::to_array<std::string_view>({"domelisk", "spirrel", "pterask", "solvarre"});

/// Slot machine: three reels, each followed by its first symbols once more.
inline constexpr int SLOTS_REELS = 3;
inline constexpr int SLOTS_REEL_SIZE = 15;
inline constexpr int SLOTS_REEL_STRIP = 18;
inline constexpr int SLOTS_TILEMAP_COLUMNS = 20;
inline constexpr int SLOTS_TILEMAP_ROWS = 12;
inline constexpr int SLOTS_TILEMAP_BYTES = 240;
inline constexpr int SLOTS_PALETTES = 16;
inline constexpr SectionRow SLOTS_ROWS[] = {
    // clang-format off
    {"reels",   SectionKind::MAP,      SLOTS_REELS * SLOTS_REEL_STRIP},
    {"tilemap", SectionKind::MAP,      SLOTS_TILEMAP_BYTES},
    {"slots_1", SectionKind::LZ_TILES, 37},
    {"slots_2", SectionKind::LZ_TILES, 64},
    {"slots_3", SectionKind::LZ_TILES, 64},
    // clang-format on
};
inline constexpr Section SLOTS_SECTION = {SectionGap::ZEROS_AFTER_LZ, SLOTS_ROWS};

/// Card flip. The first column of its board holds the lights.
inline constexpr int CARD_FLIP_TILEMAP_COLUMNS = 11;
inline constexpr int CARD_FLIP_TILEMAP_ROWS = 12;
inline constexpr int CARD_FLIP_TILEMAP_BYTES = 132;
inline constexpr int CARD_FLIP_TILEMAP_AT_COLUMN = 9;
inline constexpr SectionRow CARD_FLIP_ROWS[] = {
    // clang-format off
    {"card_flip_3",   SectionKind::LZ_TILES, 7},
    {"card_flip_off", SectionKind::TILES,    1},
    {"card_flip_on",  SectionKind::TILES,    1},
    {"card_flip_1",   SectionKind::LZ_TILES, 62},
    {"card_flip_2",   SectionKind::LZ_TILES, 52},
    {"tilemap",       SectionKind::MAP,      CARD_FLIP_TILEMAP_BYTES},
    // clang-format on
};
inline constexpr Section CARD_FLIP_SECTION = {SectionGap::NONE, CARD_FLIP_ROWS};
inline constexpr int CARD_FLIP_LIGHT_OFF_TILE = 239;
inline constexpr int CARD_FLIP_LIGHT_ON_TILE = 245;
inline constexpr int CARD_FLIP_PALETTES = 9;
inline constexpr auto CARD_FLIP_TEXT_ORDER = std::to_array<std::string_view>({
    "play_with_three_coins",
    "not_enough_coins",
    "choose_a_card",
    "place_your_bet",
    "play_again",
    "shuffled",
    "yeah",
    "darn",
});

} // namespace tavrel::Gen2Layout
