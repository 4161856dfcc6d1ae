#pragma once

#include <array>
#include <span>
#include <string_view>

#include "game/core/picture.h"
#include "game/gen1/layout/rows.h"

/// The first generation's cable club: its receptionist, its rooms, its cups and its trades. Boxes
/// and places are in tiles, times are frames.
namespace tavrel::Gen1Layout {

/// Receptionist.
inline constexpr int CABLE_CLUB_PREPARING_FRAMES = 60;
inline constexpr int CABLE_CLUB_TIMEOUT_FRAMES = 90;
inline constexpr int CABLE_CLUB_CONNECTED_FRAMES = 51;
inline constexpr int CABLE_CLUB_CLOSE_FRAMES = 3;
inline constexpr int CABLE_CLUB_SAVE_FRAMES = 30;
inline constexpr int CABLE_CLUB_RUN_FRAMES = 80; ///< from a script's request to the room
inline constexpr int CABLE_CLUB_EXCHANGE_FRAMES = 66;
inline constexpr int CABLE_CLUB_STRING_MAX = 48;

/// Menu. The third edition has a row more.
inline constexpr Rect LINK_MENU_BOX = {5, 5, 13, 6};
inline constexpr Rect LINK_MENU_BOX_OSTRIN = {5, 3, 13, 8};
inline constexpr int LINK_MENU_TRADE = 0;
inline constexpr int LINK_MENU_COLOSSEUM = 1;
inline constexpr int LINK_MENU_COLOSSEUM2 = 2;
inline constexpr int LINK_MENU_HOLD_FRAMES = 40;
inline constexpr int LINK_MENU_CANCEL_FRAMES = 6;
inline constexpr int LINK_MENU_WAIT_FRAMES = 50;
inline constexpr int LINK_MENU_WARP_FRAMES = 40;

/// Special warps: the one of a new game, then these, two for each room.
inline constexpr int SPECIAL_WARP_SIZE = 8;
inline constexpr auto CABLE_CLUB_WARP_ROWS = std::to_array<std::string_view>(
    {"trade_center", "trade_center_friend", "colosseum", "colosseum_friend"});

inline constexpr int LINK_STATE_NONE = 0;
inline constexpr int LINK_STATE_IN_CABLE_CLUB = 1;
inline constexpr int LINK_STATE_START_TRADE = 2;
inline constexpr int LINK_STATE_START_BATTLE = 3;
inline constexpr int LINK_STATE_BATTLING = 4;
inline constexpr int LINK_STATE_TRADING = 50;

/// Cups of the second colosseum, which only the third edition has.
inline constexpr int CUP_COUNT = 3;
inline constexpr int CUP_HANDSHAKE_FRAMES = 72;
inline constexpr int CUP_MENU_OPEN_FRAMES = 20;
inline constexpr int CUP_MENU_HOLD_FRAMES = 60;
inline constexpr Rect CUP_MENU_BOX = {8, 0, 10, 8};
inline constexpr Point CUP_MENU_ROWS_AT = {10, 2};
inline constexpr Rect CUP_VIEW_BOX = {0, 0, 5, 4};
inline constexpr Point CUP_VIEW_AT = {1, 2};
inline constexpr Rect CUP_RULES_BOX = {0, 10, 18, 6};
inline constexpr Point CUP_RULES_AT = {1, 12};

/// Who may enter: three creatures of different species, none of them this one. The small cup also
/// looks at their size (feet times 100 plus inches) and refuses whoever has evolved.
inline constexpr int CUP_PARTY_SIZE = 3;
inline constexpr int CUP_QUIBB = 151;
inline constexpr int CUP_PETIT = 2;
inline constexpr int CUP_PETIT_MAX_INCHES = 80;
inline constexpr int CUP_PETIT_MAX_WEIGHT = 440;

struct CupLevels {
    int minimum, maximum, total;
};
inline constexpr std::array<CupLevels, CUP_COUNT> CUP_LEVELS = {{
    {50, 55, 155},
    {15, 20, 50},
    {25, 30, 80},
}};

/// The texts with which a cup refuses a party.
struct CupRefusals {
    std::string_view minimum, maximum, total;
};
inline constexpr std::array<CupRefusals, CUP_COUNT> CUP_REFUSALS = {{
    {"min_l50", "max_l55", "total_l155"},
    {"min_l15", "max_l20", "total_l50"},
    {"min_l25", "max_l30", "total_l80"},
}};

/// Why a cup refuses the levels of a party; empty if it does not. The first member out of bounds
/// decides, the sum comes last.
std::string_view cup_level_refusal(int cup, std::span<const int> levels);

/// Battles: how long a message stays, since nobody presses a button.
inline constexpr int LINK_BATTLE_TEXT_FRAMES = 65;

/// Versus screen. Balls stand in the sprite table's coordinates, the player's row first.
inline constexpr Rect VERSUS_BOX = {3, 4, 12, 7};
inline constexpr Point VERSUS_PLAYER_AT = {4, 5};
inline constexpr Point VERSUS_ENEMY_AT = {4, 10};
inline constexpr Point VERSUS_VS_AT = {9, 8};
inline constexpr Point VERSUS_RESULT_AT = {6, 8};
inline constexpr int VERSUS_BALL_X = 80;
inline constexpr int VERSUS_BALL_STEP = 8;
inline constexpr std::array VERSUS_BALL_Y = {64, 104};
inline constexpr int VERSUS_FRAMES = 150;
inline constexpr int VERSUS_RESULT_FRAMES = 200;

/// Results, by bytes from the first.
struct LinkResultString {
    std::string_view name;
    int at;
};
inline constexpr std::array<LinkResultString, 3> LINK_RESULT_STRINGS_AT = {{
    {"win", 0},
    {"lose", 8},
    {"draw", 17},
}};

/// Trades: two strings by bytes from the room's first text, and how long each step takes.
inline constexpr int TRADE_COMPLETED_AT = 5;
inline constexpr int TRADE_CANCELED_AT = 22;
inline constexpr int TRADE_WAITING_FRAMES = 50;
inline constexpr int TRADE_CENTER_DELAY_FRAMES = 100;
inline constexpr int TRADE_CANCELED_FRAMES = 100;
inline constexpr int TRADE_COMPLETED_LEAD_FRAMES = 40;
inline constexpr int TRADE_COMPLETED_FRAMES = 50;

/// Trade movie. Its maps are lists of tiles of its own sheet.
inline constexpr int TRADE_GFX_TILES = 49;
inline constexpr int TRADE_BALL_TILES = 4;
inline constexpr Keyed<std::string_view> TRADE_TILEMAPS[] = {{6, "vesko"}, {7, "link_cable"}};
inline constexpr int TRADE_INFO_TEXT_LINES = 4;
inline constexpr int TRADE_INFO_TEXT_MAX = 32;
inline constexpr int TRADE_INFO_RULE = 122; ///< the code with which it opens

} // namespace tavrel::Gen1Layout
