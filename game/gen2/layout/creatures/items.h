#pragma once

#include <array>

/// Items of the second generation, and the numbering of the machines among them.
namespace tavrel::Gen2Layout {

inline constexpr int ITEM_COUNT = 255; ///< numbered from 1
inline constexpr int ITEM_BYTE_MAX = 255;

/// Letters, in the order of their papers.
inline constexpr std::array MAIL_ITEMS = {158, 181, 182, 183, 184, 185, 186, 187, 188, 189};

/// The ball that an event hands out.
inline constexpr int BC_BALL_ITEM = 115;

/// Attributes: price (2), held effect, then the bytes named here. The field menu stands in the high
/// nibble of the help byte, the battle menu in the low one.
inline constexpr int ITEM_ATTRIBUTE_SIZE = 7;
inline constexpr int ITEM_ATTRIBUTE_PARAM = 3; ///< 255 for none
inline constexpr int ITEM_ATTRIBUTE_PERMISSIONS = 4;
inline constexpr int ITEM_ATTRIBUTE_POCKET = 5;
inline constexpr int ITEM_ATTRIBUTE_HELP = 6;

/// What medicine heals stands in two tables of three-byte rows: the item, then behind a byte that
/// nobody reads the conditions that it cures, or the hit points that it gives (2).
inline constexpr int ITEM_HEALING_ROW_SIZE = 3;
inline constexpr int ITEM_HEALING_END = 255;
inline constexpr int MAX_ITEM_HEALING_ROWS = 32; ///< where a reader gives up

/// Machines: numbers 1 to 50 are TMs, then come the HMs, and in the third edition three more.
inline constexpr int TMHM_TM_COUNT = 50;
inline constexpr int TMHM_HM_COUNT = 7;
inline constexpr int ITEM_TM01 = 191;
inline constexpr int ITEM_HM01 = 243;

/// Items among the TMs that are none; they lie between the two that their names give.
inline constexpr int ITEM_DUMMY_TM04_05 = 195;
inline constexpr int ITEM_DUMMY_TM28_29 = 220;

/// The machine that an item is, from 1 to `count` (the length of the cartridge's machine list), or
/// 0.
constexpr int tmhm_number_for_item(int item, int count) {
    if (item < ITEM_TM01 || item == ITEM_DUMMY_TM04_05 || item == ITEM_DUMMY_TM28_29) {
        return 0;
    }
    const int number = item - ITEM_TM01 + 1 - (item > ITEM_DUMMY_TM04_05 ? 1 : 0) -
                       (item > ITEM_DUMMY_TM28_29 ? 1 : 0);
    return number <= count ? number : 0;
}

/// The item that a machine is, or 0 for a number outside 1 to `count`.
constexpr int item_for_tmhm_number(int number, int count) {
    if (number < 1 || number > count) {
        return 0;
    }
    return number + ITEM_TM01 - 1 + (number > 4 ? 1 : 0) + (number > 28 ? 1 : 0);
}

} // namespace tavrel::Gen2Layout
