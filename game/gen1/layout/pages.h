#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"

/// Pages of the first generation: creature index, PC menus, town map and trainer card. "Code" tells
/// where a page loads a sheet.
namespace tavrel::Gen1Layout {

/// Ratings of the index: how many must be owned, address of the text (2). Each row asks for ten
/// more than the one before; the last goes one beyond the last species.
inline constexpr int DEX_RATING_ROWS = 16;
inline constexpr int DEX_RATING_ROW_SIZE = 3;
inline constexpr int DEX_RATING_STEP = 10;
inline constexpr int DEX_COMPLETION_TEXT_AT = -5; ///< the text before them, from the first row

/// Creature index.
inline constexpr int VELLDEX_TILES = 18;
inline constexpr int VELLDEX_FIRST_CODE = 96;
inline constexpr int VELLDEX_BALL_CODE = 114;
inline constexpr int BALL_TILES = 4; ///< of the balls that count a party
inline constexpr auto VELLDEX_SIDE_ROWS =
    std::to_array<std::string_view>({"DATA", "CRY", "AREA", "QUIT"});
inline constexpr auto VELLDEX_SIDE_ROWS_OSTRIN =
    std::to_array<std::string_view>({"DATA", "CRY", "AREA", "PRNT", "QUIT"});

struct VelldexColumns {
    int rule, seen, own, menu;
};
inline constexpr VelldexColumns VELLDEX_COLUMN = {8, 2, 5, 10};
inline constexpr VelldexColumns VELLDEX_COLUMN_OSTRIN = {6, 1, 4, 8};

/// Storage system: the rows keep their actions, though one edition has a row more.
struct PcRow {
    int action;
    std::string_view label;
};
inline constexpr std::array<PcRow, 5> TOBRIXS_PC_ROWS = {{
    {0, "WITHDRAW <MRLK>"},
    {1, "DEPOSIT <MRLK>"},
    {2, "RELEASE <MRLK>"},
    {3, "CHANGE BOX"},
    {4, "SEE YA!"},
}};
inline constexpr std::array<PcRow, 6> TOBRIXS_PC_ROWS_OSTRIN = {{
    {0, "WITHDRAW <MRLK>"},
    {1, "DEPOSIT <MRLK>"},
    {2, "RELEASE <MRLK>"},
    {3, "CHANGE BOX"},
    {5, "PRINT BOX"},
    {4, "SEE YA!"},
}};

/// Town map: runs of one byte, the tile in the high nibble, its count in the low one. 0 ends them
/// early.
inline constexpr int WORLD_MAP_TILES = 16;
inline constexpr int WORLD_MAP_FIRST_CODE = 96;
inline constexpr int WORLD_MAP_CELLS = 360;
inline constexpr int TOWN_MAP_CURSOR_TILES = 4;
inline constexpr int TOWN_MAP_NEST_TILES = 1;
inline constexpr int TOWN_MAP_ARROW_TILES = 1;
inline constexpr int TOWN_MAP_ORDER_COUNT = 47; ///< maps that its cursor visits

/// Places on it: cell (x in the low nibble, y in the high one), address of the name (2). Indoors
/// rows open with the last map for which they hold.
inline constexpr int EXTERNAL_MAP_ENTRY_SIZE = 3;
inline constexpr int INTERNAL_MAP_ENTRY_SIZE = 4;
inline constexpr Point TOWN_MAP_ICON_CENTRE = {20, 13}; ///< from the cell's pixel
inline constexpr Point TOWN_MAP_NEST_ORIGIN = {4, 5};   ///< taken off for a nest
inline constexpr int TOWN_MAP_SKIP_COORDS = 25;         ///< the cell that shows no nest
inline constexpr int TOWN_MAP_BLINK_FRAMES = 25;
inline constexpr int TOWN_MAP_FLY_DELAY = 15; ///< frames without the arrow after a press

/// Where flying leads: map, unused, address of a record (2) with the cell (y, x) in it.
inline constexpr int FLY_WARP_COUNT = 13;
inline constexpr int FLY_WARP_ROW_SIZE = 4;
inline constexpr int FLY_WARP_RECORD_AT = 2;

/// Holes in the floor: map and warp up to 255, then a record for each with its cell at byte 2.
inline constexpr int DUNGEON_WARP_ROW_SIZE = 2;
inline constexpr int DUNGEON_WARP_DATA_SIZE = 6;

/// Trainer card. The last tile of the box also fills the card, and a colon comes from the text box.
inline constexpr int TRAINER_CARD_BOX_TILES = 9;
inline constexpr int TRAINER_CARD_BOX_CODE = 119;
inline constexpr int TRAINER_CARD_FILL_CODE = 215;
inline constexpr int TRAINER_CARD_NAME_TILES = 23;
inline constexpr int TRAINER_CARD_NAME_CODE = 96;
inline constexpr int TRAINER_CARD_CIRCLE_CODE = 118;
inline constexpr int TRAINER_CARD_COLON_TILE = 13;
inline constexpr int TRAINER_CARD_COLON_CODE = 214;
inline constexpr int BADGE_NUMBER_TILES = 8;
inline constexpr int BADGE_NUMBER_CODE = 216;

/// Faces, four tiles each: a leader, then the badge that takes the leader's place.
inline constexpr int BADGE_FACE_TILES = 64;
inline constexpr int BADGE_FACE_CODE = 32;
inline constexpr int BADGE_FACE_STRIDE = 8;
inline constexpr int BADGE_FACE_BADGE_AT = 4;

/// Diploma: four texts, the player's name, and a border of the card's tiles; in the third edition
/// of its own sheet, whose edges take two tiles in turn.
inline constexpr int DIPLOMA_STRINGS = 4;
inline constexpr int DIPLOMA_STRING_MAX = 80;
inline constexpr std::array<Point, DIPLOMA_STRINGS> DIPLOMA_STRINGS_AT = {
    {{5, 2}, {3, 4}, {2, 6}, {9, 16}}};
inline constexpr Point DIPLOMA_NAME_AT = {10, 4};
inline constexpr int DIPLOMA_BOX_TILES = 118; ///< the code at which the card's box is loaded
inline constexpr int DIPLOMA_CIRCLE_TILE = 22;
inline constexpr int DIPLOMA_CIRCLE_CODE = 112;
struct DiplomaBorder {
    int top_left, top, top_right, left, right, bottom_left, bottom, bottom_right;
};
inline constexpr DiplomaBorder DIPLOMA_BORDER = {120, 121, 122, 123, 119, 124, 118, 125};
inline constexpr int DIPLOMA_PLAYER_SHIFT = 33; ///< pixels right of the player's place on the title
inline constexpr int DIPLOMA_OBP0 = 144;
inline constexpr int DIPLOMA_GFX_TILES = 127;
inline constexpr std::array DIPLOMA_OSTRIN_TOP = {2, 1};
inline constexpr std::array DIPLOMA_OSTRIN_SIDE = {4, 3};

} // namespace tavrel::Gen1Layout
