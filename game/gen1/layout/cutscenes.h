#pragma once

#include <array>

#include "game/core/picture.h"
#include "game/gen1/layout/rows.h"

/// New game, openings, titles and credits of the first generation. "First code" tells where a page
/// loads a sheet; sizes of maps are in tiles.
namespace tavrel::Gen1Layout {

/// The first special warp begins a new game: map, then a record with the cell (y, x) in it,
/// tileset.
inline constexpr int NEW_GAME_WARP_RECORD_AT = 1;
inline constexpr int NEW_GAME_WARP_TILESET_AT = 7;

/// Names to choose from, for the player and for the rival.
inline constexpr int INTRO_NAME_ROWS = 4;
inline constexpr int INTRO_NAME_MAX = 16;

/// Letters to write names with: two tables at this distance, lower case first, each followed by the
/// label that changes the case. The last cell ends the name.
inline constexpr int ALPHABET_ROWS = 5;
inline constexpr int ALPHABET_COLUMNS = 9;
inline constexpr int ALPHABET_LABEL_LENGTH = 11;
inline constexpr int ALPHABET_STRIDE = 56;
inline constexpr int ALPHABET_UPPER = 0; ///< how the imported tables are numbered
inline constexpr int ALPHABET_LOWER = 1;
inline constexpr int CHAR_ED = 240;

/// The professor's speech, and the species that it shows. The first two editions give it another
/// cry.
inline constexpr int MUSIC_ROUTES2 = 239;
inline constexpr int INTRO_SPECIES_DURNHOLT = 33;
inline constexpr int INTRO_CRY_DURNHOLT = 30;
inline constexpr int INTRO_SPECIES_OSTRIN = 25;

/// A stored sprite: y, x, tile, attributes.
inline constexpr int OAM_ROW_SIZE = 4;

/// Tile lists: address (2) and one byte more. Some are pictures of the opening.
inline constexpr int TILE_ID_LIST_ROW_SIZE = 3;
inline constexpr int INTRO_TILEMAP_FIRST = 3;
inline constexpr int INTRO_TILEMAPS = 3;

/// Splash of all editions: a logo, a shooting star, and small stars in waves. One address more than
/// there are waves marks the end of the last.
inline constexpr int SPLASH_LOGO_TILES = 20;
inline constexpr int SPLASH_STAR_TILES = 1;
inline constexpr int SPLASH_LOGO_OAM_SPRITES = 16;
inline constexpr int SPLASH_SHOOTING_STAR_SPRITES = 4;
inline constexpr int SPLASH_SMALL_STAR_WAVES = 4;
inline constexpr int SPLASH_SMALL_STAR_WAVE_SPRITES = 4;

/// Fight of the first two editions: moves of one fighter, pairs of signed y and x up to the end
/// byte.
inline constexpr int INTRO_BACK_MON_TILES = 96;
inline constexpr int INTRO_FRONT_MON_POSES = 3;
inline constexpr int INTRO_FRONT_MON_POSE_TILES = 36;
inline constexpr int INTRO_KESSARAN_ANIMS = 7;
inline constexpr int INTRO_ANIMATION_END = 80;

/// Titles. The edition's word has one bit a pixel.
inline constexpr int TITLE_LOGO_TILES_TARSEL_MIRAVO = 112;
inline constexpr int TITLE_LOGO_TILES_OSTRIN = 115;
inline constexpr int TITLE_PLAYER_TILES = 35;
inline constexpr std::array TITLE_VERSION_TILES = {10, 8}; ///< first edition, second
inline constexpr int TITLE_VERSION_TEXT_MAX = 16;
inline constexpr int TITLE_MONS = 16; ///< internal indexes that take turns

/// Movie of the third edition.
inline constexpr int OSTRIN_INTRO_GFX_1_TILES = 128;
inline constexpr int OSTRIN_INTRO_GFX_2_TILES = 255;
inline constexpr int OSTRIN_INTRO_CLOUD_TILES = 8;
inline constexpr std::array<Size, 3> OSTRIN_INTRO_TILEMAPS = {{{20, 6}, {4, 3}, {2, 2}}};
inline constexpr int OSTRIN_INTRO_SPEED_BARS = 8; ///< rows of three bytes
inline constexpr int OSTRIN_INTRO_SPAWN_STATES = 11;
inline constexpr int OSTRIN_INTRO_FRAMESETS = 11;
inline constexpr int OSTRIN_INTRO_OAM_SETS = 20;
inline constexpr int OSTRIN_INTRO_SINE_BYTES = 32; ///< signed
inline constexpr int OSTRIN_INTRO_SINE_WORDS = 32;
inline constexpr int OSTRIN_INTRO_PAL_END = 255;

/// Title of the third edition, with a mascot that blinks.
inline constexpr int TITLE_ZUMBREL_BG_TILES = 64;
inline constexpr int TITLE_ZUMBREL_OB_TILES = 12;
inline constexpr int TITLE_LOGO_CORNER_TILES = 3;
inline constexpr Size TITLE_LOGO_TILEMAP = {16, 7};
inline constexpr Size TITLE_BUBBLE_TILEMAP = {7, 4};
inline constexpr Size TITLE_ZUMBREL_TILEMAP = {12, 9};
inline constexpr int TITLE_EYES_SPRITES = 8;

/// Frames of an animated object: what bytes mean in place of a frame, as the row commands of the
/// shared player of such objects, and the bits of the duration.
inline constexpr int ANIM_FRAME_END = 255;
inline constexpr int ANIM_FRAME_RESTART = 254;
inline constexpr int ANIM_FRAME_REPEAT = 253;
inline constexpr int ANIM_FRAME_DELETE = 252;
inline constexpr Keyed<int> ANIM_FRAME_ROWS[] = {
    {ANIM_FRAME_END, -1},
    {ANIM_FRAME_RESTART, -2},
    {ANIM_FRAME_REPEAT, -3},
    {ANIM_FRAME_DELETE, -4},
};
inline constexpr int ANIM_FRAME_DURATION_MASK = 63;

/// Credits: a list of bytes. Four of them begin a page, with a fade, a creature or both; lower ones
/// are numbers of strings.
inline constexpr int CREDITS_THE_END = 250;
inline constexpr int CREDITS_COPYRIGHT = 251;
inline constexpr int CREDITS_TEXT = 252;
inline constexpr int CREDITS_TEXT_FADE = 253;
inline constexpr int CREDITS_TEXT_MON = 254;
inline constexpr int CREDITS_TEXT_FADE_MON = 255;
inline constexpr int CREDITS_STRINGS_TARSEL_MIRAVO = 64;
inline constexpr int CREDITS_STRINGS_OSTRIN = 86;
inline constexpr int CREDITS_STRING_MAX = 32;
inline constexpr int CREDITS_CENTRE_COLUMN = 9; ///< a string opens with its distance from it
inline constexpr int CREDITS_THE_END_TILES = 10;
inline constexpr int CREDITS_TILES_FIRST_CODE = 96;

inline constexpr int COPYRIGHT_TILES_TARSEL_MIRAVO = 28;
inline constexpr int COPYRIGHT_TILES_OSTRIN = 30;
inline constexpr int COPYRIGHT_ROWS = 3;

} // namespace tavrel::Gen1Layout
