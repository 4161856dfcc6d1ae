#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/rows.h"
#include "game/import/layout/shared_content.h"

/// Items of the first generation. What they do stands in no dump: the tables here say it.
namespace tavrel::Gen1Layout {

/// Ordinary items from 1, then the floors of elevators, which share the list of names.
inline constexpr int ITEM_COUNT = 83;
inline constexpr int FLOOR_COUNT = 14;
inline constexpr int ITEM_NAME_COUNT = ITEM_COUNT + FLOOR_COUNT;
inline constexpr int ITEM_PRICE_SIZE = 3; ///< two decimal digits a byte, the highest first

/// Machines. A TM's price is a nibble, the high one first.
inline constexpr int HM_FIRST_ITEM = 196;
inline constexpr int HM_COUNT = 5;
inline constexpr int TM_FIRST_ITEM = 201;
inline constexpr int TM_COUNT = 50;
inline constexpr int MACHINE_PRICE_UNIT = 1000;

constexpr bool is_hm_item(int item) {
    return item >= HM_FIRST_ITEM && item < HM_FIRST_ITEM + HM_COUNT;
}
constexpr bool is_tm_item(int item) {
    return item >= TM_FIRST_ITEM && item < TM_FIRST_ITEM + TM_COUNT;
}

/// Machines are counted from 1, the TMs first, though their items come last. 0 for what is none.
constexpr int machine_number(int item) {
    return is_tm_item(item)   ? item - TM_FIRST_ITEM + 1
           : is_hm_item(item) ? item - HM_FIRST_ITEM + TM_COUNT + 1
                              : 0;
}
constexpr int machine_item(int number) {
    return number < 1 || number > TM_COUNT + HM_COUNT ? 0
           : number <= TM_COUNT                       ? number + TM_FIRST_ITEM - 1
                                                      : number - TM_COUNT + HM_FIRST_ITEM - 1;
}

/// The bag, and the lists of what can be used in it.
inline constexpr int BAG_ITEM_CAPACITY = 20;
inline constexpr int BAG_POCKET = SharedContent::ITEM_POCKET_ITEM; ///< the only one there is
inline constexpr int USABLE_ITEMS_END = 255;
inline constexpr int USABLE_ITEMS_MAX = ITEM_COUNT;

inline constexpr int ITEM_MASTER_BALL = 1;
inline constexpr int ITEM_ULTRA_BALL = 2;
inline constexpr int ITEM_GREAT_BALL = 3;
inline constexpr int ITEM_VELL_BALL = 4;
inline constexpr int ITEM_TOWN_MAP = 5;
inline constexpr int ITEM_BICYCLE = 6;
inline constexpr int ITEM_SAFARI_BALL = 8;
inline constexpr int ITEM_VELLDEX = 9;
inline constexpr int ITEM_MOON_STONE = 10;
inline constexpr int ITEM_FULL_RESTORE = 16;
inline constexpr int ITEM_POTION = 20;
inline constexpr int ITEM_ESCAPE_ROPE = 29;
inline constexpr int ITEM_CALCIUM = 39; ///< the last that pleases the walking companion when used
inline constexpr int ITEM_RARE_CANDY = 40;
inline constexpr int ITEM_CARD_KEY = 48;
inline constexpr int ITEM_VELL_DOLL = 51;
inline constexpr int ITEM_REVIVE = 53;
inline constexpr int ITEM_MAX_REVIVE = 54;
inline constexpr int ITEM_COIN = 59; ///< hidden coins are counted from it
inline constexpr int ITEM_FRESH_WATER = 60;
inline constexpr int ITEM_SODA_POP = 61;
inline constexpr int ITEM_LEMONADE = 62;
inline constexpr int ITEM_COIN_CASE = 69;
inline constexpr int ITEM_HOLLICKS_PARCEL = 70;
inline constexpr int ITEM_DOWSEL = 71;
inline constexpr int ITEM_VELL_FLUTE = 73;
inline constexpr int ITEM_EXP_ALL = 75;
inline constexpr int ITEM_OLD_ROD = 76;
inline constexpr int ITEM_GOOD_ROD = 77;
inline constexpr int ITEM_SUPER_ROD = 78;
inline constexpr int ITEM_PP_UP = 79;

inline constexpr std::array BALL_ITEMS = {ITEM_VELL_BALL, ITEM_GREAT_BALL, ITEM_ULTRA_BALL,
                                          ITEM_MASTER_BALL, ITEM_SAFARI_BALL};
inline constexpr std::array STONE_ITEMS = {10, 32, 33, 34, 47};

/// HP given back.
inline constexpr Keyed<int> ITEM_HEAL_AMOUNTS[] = {
    {ITEM_FULL_RESTORE, 999}, {17, 999},           {18, 200},           {19, 50}, {ITEM_POTION, 20},
    {ITEM_FRESH_WATER, 50},   {ITEM_SODA_POP, 60}, {ITEM_LEMONADE, 80},
};

/// Ailments cured, as bits of the status byte.
inline constexpr Keyed<int> ITEM_STATUS_MASKS[] = {
    {11, 8},   // poison
    {12, 16},  // burn
    {13, 32},  // freeze
    {14, 7},   // sleep
    {15, 64},  // paralysis
    {16, 127}, // all
    {52, 127}, // all
};

/// Stats raised for good, and for the battle.
inline constexpr Keyed<std::string_view> ITEM_VITAMINS[] = {
    {35, "hp"}, {36, "attack"}, {37, "defense"}, {38, "speed"}, {ITEM_CALCIUM, "special"},
};
inline constexpr Keyed<std::string_view> ITEM_X_STATS[] = {
    {65, "attack"},
    {66, "defense"},
    {67, "speed"},
    {68, "sp_attack"},
};

/// Other help in battle, as bits of the volatile status.
inline constexpr Keyed<int> ITEM_X_SUBSTATUSES[] = {
    {46, 1 << 15}, // sure aim
    {55, 1 << 7},  // mist
    {58, 1 << 8},  // focus
};

inline constexpr Keyed<int> ITEM_REPEL_STEPS[] = {{30, 100}, {56, 200}, {57, 250}};

/// PP restorers, and whether they serve all moves; those that fill up, and what the others give.
inline constexpr Keyed<bool> ITEM_PP_RESTORE[] = {{80, false}, {81, false}, {82, true}, {83, true}};
inline constexpr std::array ITEM_PP_RESTORE_MAX = {81, 83};
inline constexpr Keyed<int> ITEM_PP_RESTORE_STEPS[] = {{80, 10}, {82, 10}};

/// Of no use outside a battle.
inline constexpr std::array ITEM_BATTLE_ONLY = {1,  2,  3,  4,  8,  21, 22, 46,
                                                51, 55, 58, 65, 66, 67, 68};

/// What choosing an item does in the battle's menu: one of the ITEMMENU codes.
int item_battle_menu(int item);

/// How a ball rolls. The first roll is drawn again until it is no higher than `ceiling`; the other
/// two divide the health and the catch rate.
struct BallRoll {
    int ceiling, health, shake;
};
inline constexpr Keyed<BallRoll> BALL_ROLL[] = {
    {ITEM_VELL_BALL, {255, 12, 255}},
    {ITEM_GREAT_BALL, {200, 8, 200}},
    {ITEM_ULTRA_BALL, {150, 12, 150}},
};
inline constexpr BallRoll BALL_ROLL_OTHER = {150, 12, 150};

/// Help from an ailment: any, and sleep or ice.
inline constexpr std::array BALL_STATUS_SUBTRACT = {12, 25}; ///< from the roll
inline constexpr std::array BALL_STATUS_ADD = {5, 10};       ///< to the wobbles
inline constexpr std::array BALL_SHAKE_THRESHOLDS = {10, 30, 70};

} // namespace tavrel::Gen1Layout
