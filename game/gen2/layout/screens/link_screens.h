#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"
#include "game/gen2/layout/sections.h"

/// Screens of the second generation that go with a cable, an infrared port, a printer or a train.
namespace tavrel::Gen2Layout {

/// Link rooms: a border, a screen of tile codes, and two strips for the cable.
inline constexpr int LINK_BORDER_TILES_QUENLOE = 70;
inline constexpr int LINK_BORDER_TILES_BELVAN_CORRITH = 9;
inline constexpr int LINK_TRADE_TILEMAP_BYTES = 360;
inline constexpr int LINK_TRADE_CABLE_ROWS_BYTES = 40;
inline constexpr SectionRow LINK_TRADE_ROWS[] = {
    // clang-format off
    {"screen",       SectionKind::MAP, LINK_TRADE_TILEMAP_BYTES},
    {"cable_top",    SectionKind::MAP, LINK_TRADE_CABLE_ROWS_BYTES},
    {"cable_bottom", SectionKind::MAP, LINK_TRADE_CABLE_ROWS_BYTES},
    // clang-format on
};
inline constexpr Section LINK_TRADE_SECTION = {SectionGap::NONE, LINK_TRADE_ROWS};
inline constexpr int LINK_TEXTBOX_TILES = 8;
inline constexpr int LINK_TEXTBOX_FIRST_TILE = 48;

/// Trade animation. Its maps use the codes of the cable's sheet.
inline constexpr Size TRADE_ANIM_VESKO_SIZE = {6, 8}; ///< the handheld, in cells
inline constexpr int TRADE_ANIM_VESKO_CELLS =
    TRADE_ANIM_VESKO_SIZE.width * TRADE_ANIM_VESKO_SIZE.height;
inline constexpr Size TRADE_ANIM_LINK_CABLE_SIZE = {12, 3};
inline constexpr int TRADE_ANIM_LINK_CABLE_CELLS =
    TRADE_ANIM_LINK_CABLE_SIZE.width * TRADE_ANIM_LINK_CABLE_SIZE.height;
inline constexpr int TRADE_ANIM_SHEET_FIRST_TILE = 49;
inline constexpr int TRADE_ANIM_SHEET_TILES = 49;
inline constexpr int TRADE_ANIM_RIGHT_ARROW_CODE = 237;
inline constexpr int TRADE_ANIM_LEFT_ARROW_CODE = 238;
inline constexpr SectionRow TRADE_ANIM_ROWS[] = {
    // clang-format off
    {"vesko_tilemap",      SectionKind::MAP,      TRADE_ANIM_VESKO_CELLS},
    {"link_cable_tilemap", SectionKind::MAP,      TRADE_ANIM_LINK_CABLE_CELLS},
    {"arrow_right",        SectionKind::TILES,    1},
    {"arrow_left",         SectionKind::TILES,    1},
    {"cable",              SectionKind::TILES,    2},
    {"bubble",             SectionKind::TILES,    4},
    {"vesko_cable",        SectionKind::LZ_TILES, TRADE_ANIM_SHEET_TILES},
    {"ball",               SectionKind::TILES,    6},
    {"poof",               SectionKind::TILES,    12},
    // clang-format on
};
inline constexpr Section TRADE_ANIM_SECTION = {SectionGap::NONE, TRADE_ANIM_ROWS};

/// Mystery gift: tables of items and decorations, and a background of one bit a pixel that is drawn
/// with the upper bit set.
inline constexpr int MYSTERY_GIFT_TABLE_ROWS = 37;
inline constexpr int MYSTERY_GIFT_BACKGROUND_BYTES = 120;
inline constexpr int MYSTERY_GIFT_GFX2_TILES = 14;
inline constexpr int MYSTERY_GIFT_PALETTE_COLORS = 4;

/// Diploma, of two pages.
inline constexpr int DIPLOMA_TILES = 112;
inline constexpr int DIPLOMA_TILEMAP_BYTES = 360;
inline constexpr SectionRow DIPLOMA_ROWS[] = {
    // clang-format off
    {"tiles", SectionKind::LZ_TILES, DIPLOMA_TILES},
    {"page1", SectionKind::MAP,      DIPLOMA_TILEMAP_BYTES},
    {"page2", SectionKind::MAP,      DIPLOMA_TILEMAP_BYTES},
    // clang-format on
};
inline constexpr Section DIPLOMA_SECTION = {SectionGap::NONE, DIPLOMA_ROWS};

inline constexpr int GLYVANE_PRINTER_GLYPH_TILES = 2; ///< of one bit a pixel

/// Train: a strip that repeats across the screen, and what passes before it.
inline constexpr int MAGNET_TRAIN_BG_COLUMNS = 2;
inline constexpr int MAGNET_TRAIN_BG_ROWS = 18;
inline constexpr int MAGNET_TRAIN_BG_BYTES = MAGNET_TRAIN_BG_COLUMNS * MAGNET_TRAIN_BG_ROWS;
inline constexpr int MAGNET_TRAIN_FG_COLUMNS = 20;
inline constexpr int MAGNET_TRAIN_FG_ROWS = 4;
inline constexpr int MAGNET_TRAIN_FG_BYTES = MAGNET_TRAIN_FG_COLUMNS * MAGNET_TRAIN_FG_ROWS;
inline constexpr int MAGNET_TRAIN_FG_ROW = 6; ///< of the screen, where it begins

} // namespace tavrel::Gen2Layout
