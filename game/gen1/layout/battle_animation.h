#pragma once

#include <array>

/// Battle animations of the first generation: how they are stored, and the numbers of those that
/// the program plays itself.
namespace tavrel::Gen1Layout {

inline constexpr int ANIM_BANK = 30; ///< holds all of them
inline constexpr int ANIM_COUNT_TARSEL_MIRAVO = 203;
inline constexpr int ANIM_COUNT_OSTRIN = 202;
inline constexpr int SUBANIM_COUNT = 86;
inline constexpr int FRAME_BLOCK_COUNT = 122;
inline constexpr int BASE_COORD_COUNT = 177;

/// Animation: rows up to the end byte. From the first special effect on a row is effect and sound;
/// below it is tileset with delay, sound, subanimation.
inline constexpr int ANIM_END = 255;
inline constexpr int ANIM_FIRST_SE_ID = 192;
inline constexpr int ANIM_SE_SIZE = 2;
inline constexpr int ANIM_SUBANIM_SIZE = 3;
inline constexpr int ANIM_TILESET_SHIFT = 6;
inline constexpr int ANIM_DELAY_MASK = 63;

/// Subanimation: type and row count in one byte, then frame block, base coordinate and mode.
inline constexpr int SUBANIM_TYPE_SHIFT = 5;
inline constexpr int SUBANIM_COUNT_MASK = 31;
inline constexpr int SUBANIM_ROW_SIZE = 3;
inline constexpr int SUBANIMTYPE_COUNT = 6;
inline constexpr int SUBANIMTYPE_NORMAL = 0;
inline constexpr int SUBANIMTYPE_HVFLIP = 1;
inline constexpr int SUBANIMTYPE_HFLIP = 2;
inline constexpr int SUBANIMTYPE_COORDFLIP = 3;
inline constexpr int SUBANIMTYPE_REVERSE = 4;
inline constexpr int SUBANIMTYPE_ENEMY = 5;

/// What becomes of a frame block. Modes 0 and 1 clear all sprites after the delay and start over.
inline constexpr int FRAMEBLOCKMODE_COUNT = 5;
inline constexpr int FRAMEBLOCKMODE_KEEP_NO_DELAY = 2; ///< stays, and the next comes at once
inline constexpr int FRAMEBLOCKMODE_KEEP = 3; ///< stays, and the next comes after the delay
inline constexpr int FRAMEBLOCKMODE_HOLD = 4; ///< stays until the next takes its sprites

/// Frame block: a count, then y, x, tile and attributes of each sprite.
inline constexpr int FRAME_BLOCK_SPRITE_SIZE = 4;
inline constexpr int ANIM_BASE_TILE = 49; ///< added to the tile
inline constexpr int BASE_COORD_SIZE = 2; ///< y, x

/// A mirrored sprite stands at these less its own place; mirrored sideways only, it also drops.
inline constexpr int ANIM_FLIP_Y = 136;
inline constexpr int ANIM_FLIP_X = 168;
inline constexpr int ANIM_HFLIP_DROP = 40;

inline constexpr int SPECIAL_EFFECT_ROW_SIZE = 3; ///< the effect comes first

/// How falling things sway. The low bits of the counter wrap at the second number and turn the top
/// bit over.
inline constexpr int FALLING_DELTA_BYTES = 128;
inline constexpr int FALLING_DELTA_TABLE = 9;

inline constexpr int ANIM_TILESET_COUNT = 3;
inline constexpr int ANIM_TILESET_ROW_SIZE = 4;
inline constexpr int ANIM_TILESET_TILES = 0;   ///< how many
inline constexpr int ANIM_TILESET_POINTER = 1; ///< where (2)

/// Sound of a move, from move 1: id, pitch, tempo. Two moves use the creature's cry instead.
inline constexpr int MOVE_SOUND_SIZE = 3;
inline constexpr int MOVE_SOUND_NONE = 255;
inline constexpr std::array CRY_MOVES = {45, 46};

/// Object palettes while an animation plays, four shades to a byte.
inline constexpr int ANIM_OBP0 = 240;
inline constexpr int ANIM_OBP1 = 108;

/// Animations by name. Pairs are for the player and for the enemy.
inline constexpr int ANIM_ID_SHOWPIC = 166;         ///< out of the ball again
inline constexpr int ANIM_ID_STATUS_AFFECTED = 167; ///< back from a charge that failed
inline constexpr int ANIM_ID_ENEMY_HUD_SHAKE = 169; ///< an ailment on the enemy's turn
inline constexpr int ANIM_ID_TRADE_DROP = 170;
inline constexpr int ANIM_ID_TRADE_SHAKE = 171;
inline constexpr int ANIM_ID_TRADE_TILT = 172;
inline constexpr int ANIM_ID_TRADE_POOF = 173;
inline constexpr std::array ANIM_ID_XSTATITEM = {174, 175}; ///< an item's help, or a charge
inline constexpr int ANIM_ID_BURN_PSN = 186;
inline constexpr std::array ANIM_ID_SLP = {188, 189};
inline constexpr std::array ANIM_ID_CONF = {190, 191};
inline constexpr int ANIM_ID_SLIDE_DOWN = 192; ///< into the ground
inline constexpr int ANIM_ID_TOSS = 193;
inline constexpr int ANIM_ID_SHAKE = 194;
inline constexpr int ANIM_ID_POOF = 195;
inline constexpr int ANIM_ID_BLOCKBALL = 196;
inline constexpr int ANIM_ID_GREATTOSS = 197;
inline constexpr int ANIM_ID_ULTRATOSS = 198;    ///< any ball but the first two
inline constexpr int ANIM_ID_SHAKE_SCREEN = 199; ///< poison on the player's turn
inline constexpr int ANIM_ID_HIDEPIC = 200;      ///< into the ball

} // namespace tavrel::Gen1Layout
