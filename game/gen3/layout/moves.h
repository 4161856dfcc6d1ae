#pragma once

#include "game/gen3/layout/layout_profile.h"

/// Moves, types, abilities and items of the third generation.
namespace tavrel::Gen3Layout {

inline constexpr int MOVES_COUNT = 355; ///< from 0, which is none
inline constexpr int MOVE_NAME_SIZE = 13, MOVE_SIZE = 12;
inline constexpr int MOVE_EFFECT = 0, MOVE_POWER = 1, MOVE_TYPE = 2, MOVE_ACCURACY = 3, MOVE_PP = 4,
                     MOVE_EFFECT_CHANCE = 5, MOVE_TARGET = 6;
inline constexpr int MOVE_PRIORITY = 7; ///< signed
inline constexpr int MOVE_FLAGS = 8;

inline constexpr int TYPE_COUNT = 18, TYPE_NAME_SIZE = 7;
inline constexpr int TYPE_MYSTERY = 9;
inline constexpr bool is_special_type(int type) {
    return type > TYPE_MYSTERY && type < TYPE_COUNT;
}

/// Rows of attacker, defender and multiplier in tenths. What follows the marker, Foresight cancels.
inline constexpr int MATCHUP_SIZE = 3;
inline constexpr int MATCHUP_FORESIGHT = 0xFE, MATCHUP_END = 0xFF;
inline constexpr int MATCHUP_MULTIPLIERS[] = {0, 5, 20};

inline constexpr int ABILITY_COUNT = 78, ABILITY_NAME_SIZE = 13; ///< from 0, which is none

inline constexpr int ITEM_SIZE = 44, ITEM_NAME_SIZE = 14;
inline constexpr int ITEM_ID = 14; ///< a word: the row's own number, or 0 if it is unused
inline constexpr int ITEM_PRICE = 16, ITEM_HOLD_EFFECT = 18, ITEM_HOLD_EFFECT_PARAM = 19,
                     ITEM_DESCRIPTION = 20, ITEM_IMPORTANCE = 24, ITEM_REGISTRABILITY = 25,
                     ITEM_POCKET = 26, ITEM_TYPE = 27, ITEM_BATTLE_USAGE = 32,
                     ITEM_SECONDARY_ID = 40;

/// The longest text behind a pointer, with its end.
inline constexpr int TEXT_LIMIT = 1024;

inline int move_offset(const LayoutProfile& layout, int move) {
    return layout.moves + move * MOVE_SIZE;
}
inline int move_name_offset(const LayoutProfile& layout, int move) {
    return layout.move_names + move * MOVE_NAME_SIZE;
}
inline int type_name_offset(const LayoutProfile& layout, int type) {
    return layout.type_names + type * TYPE_NAME_SIZE;
}
inline int ability_name_offset(const LayoutProfile& layout, int ability) {
    return layout.ability_names + ability * ABILITY_NAME_SIZE;
}
/// Where the pointer to the description lies.
inline int ability_description_pointer(const LayoutProfile& layout, int ability) {
    return layout.ability_descriptions + ability * 4;
}
inline int item_offset(const LayoutProfile& layout, int item) {
    return layout.items + item * ITEM_SIZE;
}

} // namespace tavrel::Gen3Layout
