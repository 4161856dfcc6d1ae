#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"
#include "game/gen2/layout/sections.h"

/// From power-on to the title and at the very end: legal notice, studio screen, opening movies,
/// title and credits of the second generation.
namespace tavrel::Gen2Layout {

/// Legal notice: a string of tile codes, three lines long.
inline constexpr int COPYRIGHT_FIRST_CODE = 96;
inline constexpr int COPYRIGHT_PALETTE_COLORS = 4;
inline constexpr int COPYRIGHT_STRING_TERMINATOR = 80;
inline constexpr int COPYRIGHT_STRING_NEXT = 78; ///< begins the next line
inline constexpr int COPYRIGHT_STRING_MAX = 64;
inline constexpr int COPYRIGHT_STRING_ROWS = 3;
inline constexpr Point COPYRIGHT_AT = {2, 7}; ///< the first cell

/// Studio screen: a sheet of one bit a pixel with the studio's words and its logo.
inline constexpr int PRESENTS_GFX_TILES = 28;
inline constexpr int PRESENTS_WORD_TILES = 13;
inline constexpr int PRESENTS_LOGO_TILES = 15; ///< the first is blank
inline constexpr int PRESENTS_SECOND_WORD_FIRST = 7;
inline constexpr int PRESENTS_SECOND_WORD_TILES = 6;
inline constexpr int PRESENTS_SECOND_WORD_CLEAR_ROWS = 2; ///< blank pixel rows at its top

/// Stars and sparkles.
inline constexpr int PRESENTS_STARS_TILES = 5;
inline constexpr int PRESENTS_STAR_TILES = 2;
inline constexpr int PRESENTS_SPARKLE_TILES = 3;

/// The shape-shifter. Each step of its fade puts another colour into one slot.
inline constexpr int PRESENTS_MORVIP_COLUMNS = 16;
inline constexpr int PRESENTS_MORVIP_TILES = PRESENTS_MORVIP_COLUMNS * PRESENTS_MORVIP_COLUMNS;
inline constexpr int PRESENTS_MORVIP_PALETTE_COLORS = 4;
inline constexpr int PRESENTS_MORVIP_FADE_COLORS = 16; ///< directly before the sheet
inline constexpr int PRESENTS_MORVIP_FADE_COLOR = 2;   ///< the slot
inline constexpr int PRESENTS_OBJECT_PALETTE_COLORS = 4;

/// Title of the third edition.
inline constexpr int TITLE_HALDRITH_TILES = 256;
inline constexpr int TITLE_LOGO_TILES = 156;
inline constexpr int TITLE_QUENLOE_TILES = 60;
inline constexpr int TITLE_PALETTES = 16;
inline constexpr int TITLE_PALETTE_COLORS = 4;

/// Title of the first two: the logo in two parts, and a bird, stored directly behind its trail.
inline constexpr int TITLE_LOGO_BOTTOM_TILES = 112;
inline constexpr int TITLE_LOGO_TOP_TILES = 60;
inline constexpr int TITLE_TRAIL_DRAWN_TILES = 4; ///< the only ones with ink
inline constexpr int TITLE_BG_PALETTES = 5;
inline constexpr int TITLE_OB_PALETTES = 2;
inline constexpr int TITLE_TILEMAP_TERMINATOR = 255;
inline constexpr int TITLE_TILEMAP_MAX = 1024;
inline constexpr int TITLE_TILEMAP_COLUMNS = 32;

/// Opening movie of the third edition.
inline constexpr int INTRO_MAP_COLUMNS = 32;
inline constexpr int INTRO_MAP_ROWS = 32;
inline constexpr int INTRO_MAP_BYTES = INTRO_MAP_COLUMNS * INTRO_MAP_ROWS;
inline constexpr int INTRO_PALETTES = 16;
inline constexpr int INTRO_PALETTE_COLORS = 4;
inline constexpr int INTRO_ENTRY_ALIGN = 16;

inline constexpr SectionRow INTRO_ROWS[] = {
    // clang-format off
    {"haldrith_run",              SectionKind::LZ_TILES, 192},
    {"zibbet_blupwen",            SectionKind::LZ_TILES, 128},
    {"background",                SectionKind::LZ_TILES, 128},
    {"background_map",            SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"background_attr",           SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"background_palette",        SectionKind::PALETTES, INTRO_PALETTES},
    {"glyvanes",                  SectionKind::LZ_TILES, 128},
    {"pulse",                     SectionKind::LZ_TILES, 16},
    {"glyvane_a_map",             SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvane_a_attr",            SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvane_hi_map",            SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvane_hi_attr",           SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvanes_map",              SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvanes_attr",             SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"glyvanes_palette",          SectionKind::PALETTES, INTRO_PALETTES},
    {"quenloe_glyvanes",          SectionKind::LZ_TILES, 32},
    {"quenloe_glyvanes_map",      SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"quenloe_glyvanes_attr",     SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"quenloe_glyvanes_palette",  SectionKind::PALETTES, INTRO_PALETTES},
    {"haldrith_close",            SectionKind::LZ_TILES, 256},
    {"haldrith_close_map",        SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_close_attr",       SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_close_palette",    SectionKind::PALETTES, INTRO_PALETTES},
    {"haldrith_jump",             SectionKind::LZ_TILES, 128},
    {"haldrith_back",             SectionKind::LZ_TILES, 128},
    {"haldrith_jump_map",         SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_jump_attr",        SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_back_map",         SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_back_attr",        SectionKind::LZ_MAP,   INTRO_MAP_BYTES},
    {"haldrith_palette",          SectionKind::PALETTES, INTRO_PALETTES},
    {"glyvane_back",              SectionKind::LZ_TILES, 48},
    {"grass_1",                   SectionKind::TILES,    4},
    {"grass_2",                   SectionKind::TILES,    4},
    {"grass_3",                   SectionKind::TILES,    4},
    {"grass_4",                   SectionKind::TILES,    1},
    // clang-format on
};
inline constexpr Section INTRO_SECTION = {SectionGap::LENGTH_TO_16, INTRO_ROWS};

/// Palettes of the movie that lie elsewhere.
inline constexpr int INTRO_FADE_PALETTES = 8;
inline constexpr int INTRO_GLYVANE_PALETTES = 2;

inline constexpr int INTRO_GRASS_FIRST_TILE = 9;
inline constexpr std::string_view INTRO_GRASS_BLANK = "grass_4";

/// Opening movie of the first two editions.
inline constexpr SectionRow BC_INTRO_ROWS[] = {
    // clang-format off
    {"water1",        SectionKind::LZ_TILES, 128},
    {"water_tilemap", SectionKind::MAP,      512},
    {"water_meta",    SectionKind::MAP,      272},
    {"water2",        SectionKind::LZ_TILES, 128},
    {"grass1",        SectionKind::LZ_TILES, 48},
    {"grass_tilemap", SectionKind::MAP,      256},
    {"grass_meta",    SectionKind::MAP,      112},
    {"grass2",        SectionKind::LZ_TILES, 144},
    {"fire1",         SectionKind::LZ_TILES, 128},
    {"fire2",         SectionKind::LZ_TILES, 80},
    {"fire3",         SectionKind::LZ_TILES, 100},
    // clang-format on
};
inline constexpr Section BC_INTRO_SECTION = {SectionGap::LENGTH_TO_16, BC_INTRO_ROWS};

/// Its maps name blocks of 2 x 2 tiles.
inline constexpr int BC_INTRO_META_BYTES = 4;
inline constexpr int BC_INTRO_META_COLUMNS = 16;
inline constexpr int BC_INTRO_WATER_FIRST_ROW = 15; ///< of blocks, where the water scene begins

/// Palettes of the movie that lie elsewhere, and those in its own table of predefined ones.
inline constexpr int BC_INTRO_FLUNDREL_PALETTES = 2;
inline constexpr int BC_INTRO_CLAMRIT_GONDRAVE_PALETTES = 3;
inline constexpr int BC_INTRO_PREDEF_SIZE = 8;

struct NamedPalette {
    std::string_view name;
    int index;
};
inline constexpr std::array<NamedPalette, 4> BC_INTRO_PREDEF = {{
    {"bawlinet_zumbrel_bg", 56},
    {"bawlinet_zumbrel_ob", 57},
    {"starters_transition", 58},
    {"pack", 60},
}};
inline constexpr int BC_INTRO_PREDEF_KESTRUNE_LOGO_OB = 77; ///< of the studio screen's objects

/// Credits: a script of commands. Any lower byte is the number of a string, and the byte behind it
/// the line on which that is shown.
inline constexpr int CREDITS_THEEND = 249; ///< the closing words
inline constexpr int CREDITS_WAIT2 = 250;  ///< ticks
inline constexpr int CREDITS_MUSIC = 251;
inline constexpr int CREDITS_CLEAR = 252; ///< takes the picture away; every script opens with it
inline constexpr int CREDITS_SCENE = 253; ///< scene
inline constexpr int CREDITS_WAIT = 254;  ///< ticks, while the picture comes in by thirds
inline constexpr int CREDITS_END = 255;
inline constexpr std::array CREDITS_OPERAND_COMMANDS = {CREDITS_WAIT, CREDITS_WAIT2, CREDITS_SCENE};
inline constexpr int CREDITS_SCRIPT_MAX_BYTES = 1024;
inline constexpr int CREDITS_STRING_MAX_BYTES = 64;

/// Their border, four moving creatures and closing words. The frames of a scene follow each other.
inline constexpr int CREDITS_BORDER_TILES = 9;
inline constexpr int CREDITS_BORDER_FIRST_CODE = 32;
inline constexpr int CREDITS_SCENES = 4;
inline constexpr int CREDITS_SCENE_FRAMES = 4;
inline constexpr int CREDITS_MON_FRAME_TILES = 16;
inline constexpr int CREDITS_THE_END_TILES = 16;
inline constexpr int CREDITS_THE_END_COLUMNS = 8;
inline constexpr int CREDITS_THE_END_FIRST_CODE = 64;
inline constexpr int CREDITS_PALETTE_COLORS = 4;
inline constexpr int CREDITS_PALETTE_LAST_COLOR = 7399; ///< of each scene's first palette

} // namespace tavrel::Gen2Layout
