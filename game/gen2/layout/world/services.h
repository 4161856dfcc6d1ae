#pragma once

#include <array>

#include "game/core/picture.h"

/// What the second generation's world offers besides its maps: marts, fruit trees, places to arrive
/// at, the phone, decorations and mom's purchases.
namespace tavrel::Gen2Layout {

/// A mart list is a count, that many items and the terminator. The lists with prices of their own
/// hold an item and a price (2) in each row.
inline constexpr int MART_COUNT = 34;
inline constexpr int MART_POINTER_SIZE = 2;
inline constexpr int MART_RECORD_MAX_ITEMS = 16;
inline constexpr int MART_TERMINATOR = 255;

/// One item per tree. Seven trees in a row, from this row on, give the nuts that balls are made of,
/// in some order.
inline constexpr int FRUIT_TREE_COUNT = 30;
inline constexpr int FRUIT_TREE_FIRST_NUTRELLE = 16;
inline constexpr std::array FRUIT_TREE_NUTRELLES = {85, 89, 92, 93, 97, 99, 101};

/// Where the player may appear: map group, map number, x, y. Four terminators follow the last.
inline constexpr int SPAWN_COUNT = 28;
inline constexpr int SPAWN_RECORD_SIZE = 4;
inline constexpr int SPAWN_TERMINATOR = 255;
inline constexpr int SPAWN_HOME = 0; ///< when no other is known
inline constexpr std::array<Point, SPAWN_COUNT> SPAWN_COORDINATES = {{
    {3, 3},   {5, 3},   {5, 6},   {23, 26}, {13, 26}, {19, 22}, {11, 2},
    {9, 6},   {5, 6},   {9, 30},  {29, 10}, {19, 28}, {11, 12}, {9, 6},
    {13, 6},  {29, 4},  {31, 26}, {11, 74}, {15, 10}, {23, 44}, {15, 28},
    {13, 22}, {23, 28}, {15, 14}, {21, 29}, {21, 30}, {23, 20}, {6, 2},
}};

/// Where flying leads: landmark and spawn number. The first region's points come last.
inline constexpr int FLYPOINT_COUNT = 24;
inline constexpr int FLYPOINT_RECORD_SIZE = 2;
inline constexpr int FLYPOINT_TERMINATOR = 255;
inline constexpr int DURNHOLT_FLYPOINT = 12; ///< the first of them
inline constexpr std::array<int, FLYPOINT_COUNT> FLYPOINT_SPAWNS = {
    14, 15, 16, 18, 20, 22, 21, 19, 23, 24, 25, 26, 2, 3, 4, 5, 7, 6, 8, 10, 9, 11, 12, 13};

/// Phone contact:
///   0 trainer class, 0 for none         4 time and 5 script (far) when the player calls
///   1 trainer number, or name number    8 time and 9 script (far) when the contact calls
///   2 map group and 3 map number of the contact's home
inline constexpr int PHONE_CONTACT_COUNT = 38;
inline constexpr int PHONE_CONTACT_SIZE = 12;

/// Special call: address of the condition (2), contact, script (far).
inline constexpr int SPECIAL_PHONE_CALL_COUNT = 8;
inline constexpr int SPECIAL_PHONE_CALL_SIZE = 6;
inline constexpr int PHONE_NON_TRAINER_NAME_POINTER_SIZE = 2;
inline constexpr int PHONE_CALL_TEXT_MAX_BYTES = 32;

/// Decoration: kind, name number, action, event flag (2), sprite. The names follow the table; the
/// list of ids ends with 255.
inline constexpr int DECORATION_COUNT = 53;
inline constexpr int DECORATION_ATTRIBUTE_SIZE = 6;
inline constexpr int DECORATION_NAMES_AT = DECORATION_COUNT * DECORATION_ATTRIBUTE_SIZE;
inline constexpr int DECORATION_NAME_COUNT = 26;
inline constexpr int DECORATION_NAME_MAX_BYTES = 18;
inline constexpr int DECORATION_ID_COUNT = 45;

/// What mom buys from the player's savings: balance that sets it off (3), cost (3), kind, item;
/// both sums most significant byte first. Places are counted from the script that reports an item.
inline constexpr int MOM_DOLL_SCRIPT_AT = 13;
inline constexpr int MOM_ITEMS_AT = 57;
inline constexpr int MOM_ITEM_SIZE = 8;
inline constexpr int MOM_ITEMS_1_COUNT = 5;
inline constexpr int MOM_ITEMS_2_COUNT = 10;
inline constexpr int MOM_MONEY = 2300; ///< savings between two purchases from the second list

} // namespace tavrel::Gen2Layout
