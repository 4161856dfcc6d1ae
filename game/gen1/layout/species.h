#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/rows.h"

/// Species of the first generation: names, base stats, index entries, evolutions, cries, pictures.
///
/// The cartridges number species twice: by their own internal index, and in the order of the
/// creature index. One table leads from the first to the second.
namespace tavrel::Gen1Layout {

inline constexpr int SPECIES_COUNT = 151; ///< in index order, from 1
inline constexpr int INDEX_COUNT = 190;   ///< internal indexes, from 1; some are no species
inline constexpr int NAME_LENGTH = 10;    ///< bytes of a species name, by internal index
inline constexpr int POINTER_SIZE = 2;    ///< an address in the bank of its table

/// Base stats, in index order: where each byte lies.
inline constexpr int BASE_STATS_SIZE = 28;
inline constexpr int BASE_DEX_NO = 0;
inline constexpr int BASE_HP = 1;
inline constexpr int BASE_ATTACK = 2;
inline constexpr int BASE_DEFENSE = 3;
inline constexpr int BASE_SPEED = 4;
inline constexpr int BASE_SPECIAL = 5;
inline constexpr int BASE_TYPE_1 = 6;
inline constexpr int BASE_TYPE_2 = 7;
inline constexpr int BASE_CATCH_RATE = 8;
inline constexpr int BASE_EXP = 9;
inline constexpr int BASE_PIC_SIZE = 10;  ///< of the front picture in tiles: width high, height low
inline constexpr int BASE_FRONT_PIC = 11; ///< address (2)
inline constexpr int BASE_BACK_PIC = 13;  ///< address (2)
inline constexpr int BASE_MOVES = 15;     ///< 0 for an empty slot
inline constexpr int BASE_MOVE_COUNT = 4;
inline constexpr int BASE_GROWTH_RATE = 19;
inline constexpr int BASE_TMHM = 20; ///< a bit per machine
inline constexpr int BASE_TMHM_BYTES = 7;

/// Index entry: category text, feet, inches, weight (2), and a text command. When that is the far
/// one, address (2) and bank of the description follow.
inline constexpr int DEX_CATEGORY_MAX = 16;
inline constexpr int DEX_TEXT_FAR = 23;

/// Evolutions: rows that open with a method and end with the internal index of the target. Any
/// other first byte ends them.
inline constexpr int EVOLVE_LEVEL = 1; ///< method, level, target
inline constexpr int EVOLVE_ITEM = 2;  ///< method, item, level, target
inline constexpr int EVOLVE_TRADE = 3; ///< method, level, target
inline constexpr Keyed<int> EVOLVE_SIZES[] = {
    {EVOLVE_LEVEL, 3},
    {EVOLVE_ITEM, 4},
    {EVOLVE_TRADE, 3},
};

inline constexpr int CRY_SIZE = 3; ///< by internal index

/// Banks of pictures by internal index: the first whose threshold lies above it, else the last.
inline constexpr std::array PIC_BANK_THRESHOLDS = {31, 74, 116, 153};
inline constexpr std::array PIC_BANKS = {9, 10, 11, 12, 13};
inline constexpr int PIC_INDEX_QUIBB = 21; ///< in some editions has a bank of its own
inline constexpr int PIC_INDEX_FOSSIL_DOMELISKAR = 182;
inline constexpr int PIC_BANK_FOSSIL_DOMELISKAR = 11; ///< whatever the thresholds say

/// Pictures under internal indexes that are no species, and their sides in tiles.
inline constexpr Keyed<std::string_view> SPECIAL_PICS[] = {
    {182, "fossil_domeliskar"},
    {183, "fossil_pterask"},
    {184, "ghost"},
};
inline constexpr std::array SPECIAL_PIC_TILES = {6, 7, 6};

} // namespace tavrel::Gen1Layout
