#pragma once

#include <array>
#include <string_view>

/// The picture sheets of the second generation's pages, in tiles of two bits a pixel unless said
/// otherwise. "First tile" and "first code" tell where a page loads a sheet.
namespace tavrel::Gen2Layout {

/// Status pages: a divider, signs, and the mark of a shiny creature. Three palettes come first,
/// then a tint for each; the colours given are what every dump must hold.
inline constexpr int STATS_TILES = 17;
inline constexpr int STATS_FIRST_TILE = 49;
inline constexpr int STATS_SHINY_TILE = 14;
inline constexpr int STATS_PAGE_PALETTES = 3;
inline constexpr int STATS_PAGE_PALETTE_COLORS = 4;
inline constexpr int STATS_PAGE_TINTS_OFFSET = STATS_PAGE_PALETTES * STATS_PAGE_PALETTE_COLORS * 2;
inline constexpr std::array<std::array<int, 4>, 3> STATS_SCREEN_PAGE_PALETTES = {{
    {0x7FFF, 0x7E7F, 0x7DFF, 0x0000},
    {0x7FFF, 0x3BF5, 0x03F1, 0x0000},
    {0x7FFF, 0x7FF1, 0x7FF1, 0x0000},
}};
inline constexpr std::array STATS_SCREEN_PAGE_TINTS = {0x7E7F, 0x3BF5, 0x7FF1};

/// Trainer card. In some editions the player's picture is stored column by column.
inline constexpr int CARD_STATUS_TILES = 86;
inline constexpr int CARD_LEADER_TILES = 86;
inline constexpr int CARD_BADGE_TILES = 44;
inline constexpr int CARD_RIGHT_CORNER_TILES = 1;
inline constexpr int CARD_FRAME_TILES = 6;
inline constexpr int CARD_PIC_COLUMNS = 5;
inline constexpr int CARD_PIC_ROWS = 7;
inline constexpr int CARD_PIC_TILES = CARD_PIC_COLUMNS * CARD_PIC_ROWS;

/// Entries of the trainers' palettes that make the card's palettes.
inline constexpr std::array CARD_PALETTE_CLASSES = {0, 1, 3, 2, 4, 7, 6, 5};
inline constexpr int CARD_BADGE_PALETTE_COLORS = 4;

/// Creature index. The question mark is laid column by column.
inline constexpr int VELLDEX_TILES = 58;
inline constexpr int VELLDEX_DRUMMOCK_TILES = 55;
inline constexpr int VELLDEX_QUESTION_MARK_COLUMNS = 7;
inline constexpr int VELLDEX_QUESTION_MARK_TILES =
    VELLDEX_QUESTION_MARK_COLUMNS * VELLDEX_QUESTION_MARK_COLUMNS;
inline constexpr int GLYVANE_FONT_TILES = 27;
inline constexpr int GLYVANE_FONT_FIRST_TILE = 64;
inline constexpr int DEX_NEST_ICON_TILES = 1;

/// Footprints, one bit a pixel, 2 x 2 tiles each. The top halves of eight species lie in a row of
/// 16 tiles, their bottom halves in the next.
inline constexpr int FOOTPRINT_SPECIES = 251;
inline constexpr int FOOTPRINT_SLOTS = 256;
inline constexpr int FOOTPRINT_TILES = 4;
inline constexpr int FOOTPRINT_HALF_TILES = 2;
inline constexpr int FOOTPRINT_HALF_STRIDE = 16;

/// The tiles of a species' footprint: top left, top right, bottom left, bottom right.
constexpr std::array<int, FOOTPRINT_TILES> footprint_tiles(int species) {
    const int index = species - 1;
    const int top = index / 8 * 32 + index % 8 * FOOTPRINT_HALF_TILES;
    return {top, top + 1, top + FOOTPRINT_HALF_STRIDE, top + FOOTPRINT_HALF_STRIDE + 1};
}

/// Pack. The pictures of the pockets are stored in an order of their own.
inline constexpr int PACK_MENU_TILES = 80;
inline constexpr int PACK_FIRST_TILE = 80;
inline constexpr int PACK_POCKETS = 4;
inline constexpr int PACK_POCKET_TILES = 15;
inline constexpr int PACK_TILES = PACK_POCKETS * PACK_POCKET_TILES;
inline constexpr std::array<int, PACK_POCKETS> PACK_POCKET_PICTURES = {1, 3, 0, 2};
inline constexpr int PACK_NAME_COLUMNS = 5;
inline constexpr int PACK_NAME_ROWS = 3;
inline constexpr int PACK_NAME_CELLS = PACK_POCKETS * PACK_NAME_COLUMNS * PACK_NAME_ROWS;
inline constexpr int PACK_PALETTES = 6;
inline constexpr int PACK_PALETTE_COLORS = 4;

/// The stored picture that a pocket shows; pockets that do not exist show the nearest.
constexpr int pack_pocket_picture(int pocket) {
    const int held = pocket < 0 ? 0 : pocket < PACK_POCKETS ? pocket : PACK_POCKETS - 1;
    return PACK_POCKET_PICTURES[static_cast<std::size_t>(held)];
}

/// PC: the box selector and the mark of mail.
inline constexpr int PC_SELECT_TILES = 8;
inline constexpr int PC_MAIL_TILES = 4;
inline constexpr int PC_PALETTE_COLORS = 4;

inline constexpr int MAP_ENTRY_SIGN_TILES = 14; ///< the sign that shows a map's name
inline constexpr int TEXT_BG_PALETTE_COLORS = 4;

/// A new game: the player, who shrinks, stored column by column; the tile that fills the question
/// for boy or girl.
inline constexpr int INTRO_PLAYER_PIC_COLUMNS = 7;
inline constexpr int INTRO_PLAYER_PIC_ROWS = 7;
inline constexpr int INTRO_PLAYER_PIC_TILES = INTRO_PLAYER_PIC_COLUMNS * INTRO_PLAYER_PIC_ROWS;
inline constexpr int SHRINK_PIC_COLUMNS = 7;
inline constexpr int SHRINK_PIC_ROWS = 7;
inline constexpr int SHRINK_PIC_TILES = SHRINK_PIC_COLUMNS * SHRINK_PIC_ROWS;
inline constexpr auto SHRINK_PIC_NAMES = std::to_array<std::string_view>({"shrink_1", "shrink_2"});
inline constexpr int GENDER_SCREEN_TILES = 1;
inline constexpr int GENDER_SCREEN_FILL_INDEX = 1; ///< the shade of all its pixels
inline constexpr int GENDER_SCREEN_PALETTE_COLORS = 4;

/// The two bits of shell that fly off a hatching egg, a digit for the shade of each pixel.
inline constexpr int EGG_HATCH_TILES = 2;
inline constexpr auto EGG_HATCH_ROWS = std::to_array<std::string_view>({
    "00300000",
    "00033000",
    "00000300",
    "00000030",
    "00000300",
    "00033000",
    "00300000",
    "03000000",

    "00003330",
    "00331113",
    "03111113",
    "31111113",
    "31111133",
    "33111133",
    "03333330",
    "00333300",
});

} // namespace tavrel::Gen2Layout
