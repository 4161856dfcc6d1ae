#pragma once

#include <array>
#include <string_view>

/// Texts of the second generation's menus and services, and where they lie.
///
/// Most are reached by stubs of five bytes: a command, the address (2), the bank, the end. Stubs of
/// one service lie one after another or at a known distance from the service's first byte.
namespace tavrel::Gen2Layout {

struct NamedDistance {
    std::string_view name;
    int distance;
};

inline constexpr int TEXT_FAR_STUB_BYTES = 5;

/// The professor's ratings of the index: threshold, sound (2), address of the stub (2). Thresholds
/// rise.
inline constexpr int HOLLICK_RATING_COUNT = 19;
inline constexpr int HOLLICK_RATING_SIZE = 5;
inline constexpr int HOLLICK_RATING_LAST_THRESHOLD = 255;
inline constexpr int HOLLICK_TEXT_STUB_SIZE = TEXT_FAR_STUB_BYTES;
inline constexpr int HOLLICK_TEXT_MAX_BYTES = 256; ///< of any text behind a stub

/// What is said around them, by stubs from the first rating's.
inline constexpr std::array<NamedDistance, 4> HOLLICK_TEXT_STUBS = {{
    {"ask", -3},
    {"level", -2},
    {"counts", -1},
    {"closed", 19},
}};

/// PC: the rows of its top menu, then lists that say which of them are shown: a count, row numbers
/// and the end byte.
inline constexpr auto VELLCENTER_PC_ROWS = std::to_array<std::string_view>(
    {"players_pc", "tobrixs_pc", "hollicks_pc", "hall_of_fame", "turn_off"});
inline constexpr int VELLCENTER_PC_ROW_MAX_BYTES = 24;
inline constexpr int VELLCENTER_PC_LISTS = 3;
inline constexpr int VELLCENTER_PC_LIST_END = 255;

/// The player's own PC is built the same way, but its lists mean the last two rows the other way
/// round: they count in the second order.
inline constexpr int VELLCENTER_PC_PLAYERS_AT = 360;
inline constexpr auto VELLCENTER_PC_PLAYERS_ROWS =
    std::to_array<std::string_view>({"withdraw_item", "deposit_item", "toss_item", "mail_box",
                                     "decoration", "turn_off", "log_off"});
inline constexpr auto VELLCENTER_PC_PLAYERS_ORDER =
    std::to_array<std::string_view>({"withdraw_item", "deposit_item", "toss_item", "mail_box",
                                     "decoration", "log_off", "turn_off"});
inline constexpr int VELLCENTER_PC_PLAYERS_LISTS = 2;

/// Stubs by bytes from the PC's first row.
inline constexpr std::array<NamedDistance, 16> VELLCENTER_PC_TEXT_AT = {{
    {"cant_use", 105},
    {"players_turn_on", 261},
    {"ask_what_do", 466},
    {"how_many_withdraw", 598},
    {"withdrew", 603},
    {"no_room_withdraw", 608},
    {"no_items", 717},
    {"how_many_deposit", 884},
    {"deposited", 889},
    {"no_room_deposit", 894},
    {"turn_on", 1069},
    {"whose", 1074},
    {"tobrixs_pc", 1079},
    {"players_pc", 1084},
    {"hollicks_pc", 1089},
    {"closed", 1094},
}};

/// Stubs by bytes from the first text of the marts.
inline constexpr std::array<NamedDistance, 33> MART_TEXT_AT = {{
    {"how_many", 0},
    {"final_price", 5},
    {"bitter_intro", 60},
    {"bitter_how_many", 65},
    {"bitter_final_price", 70},
    {"bitter_thanks", 75},
    {"bitter_pack_full", 80},
    {"bitter_no_money", 85},
    {"bitter_come_again", 90},
    {"bargain_intro", 95},
    {"bargain_final_price", 100},
    {"bargain_thanks", 105},
    {"bargain_pack_full", 110},
    {"bargain_sold_out", 115},
    {"bargain_no_money", 120},
    {"bargain_come_again", 125},
    {"pharmacy_intro", 130},
    {"pharmacy_how_many", 135},
    {"pharmacy_final_price", 140},
    {"pharmacy_thanks", 145},
    {"pharmacy_pack_full", 150},
    {"pharmacy_no_money", 155},
    {"pharmacy_come_again", 160},
    {"sell_how_many", 357},
    {"sell_price", 362},
    {"welcome", 373},
    {"thanks", 402},
    {"no_money", 407},
    {"pack_full", 412},
    {"cant_buy", 417},
    {"come_again", 422},
    {"ask_more", 427},
    {"bought", 432},
}};

/// Stubs one after another.
inline constexpr auto NAME_RATER_TEXT_ORDER = std::to_array<std::string_view>({
    "hello",
    "which_mon",
    "better_name",
    "what_name",
    "finished",
    "come_again",
    "perfect_name",
    "egg",
    "same_name",
    "named",
});

/// Start menu: what each row does, one text behind the other.
inline constexpr int MENU_DESCRIPTION_COUNT = 9;
inline constexpr int MENU_DESCRIPTION_MAX = 64; ///< no text reaches this length
inline constexpr auto MENU_DESCRIPTION_ORDER = std::to_array<std::string_view>(
    {"velldex", "mirelk", "pack", "vellgear", "player", "save", "option", "exit", "quit"});
inline constexpr int PACK_TEXT_MAX_BYTES = 256;

/// Slot machine: three runs of stubs.
inline constexpr auto SLOTS_BET_TEXT_ORDER =
    std::to_array<std::string_view>({"bet_how_many", "start", "not_enough_coins"});
inline constexpr auto SLOTS_PLAY_AGAIN_TEXT_ORDER =
    std::to_array<std::string_view>({"ran_out_of_coins", "play_again"});
inline constexpr auto SLOTS_RESULT_TEXT_ORDER =
    std::to_array<std::string_view>({"lined_up", "darn"});

} // namespace tavrel::Gen2Layout
