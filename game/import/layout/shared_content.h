#pragma once

#include <array>
#include <string_view>

/// What the content of both 8-bit generations calls by the same numbers and names. They are the
/// second generation's; the first one's importer puts them where its cartridges have others.
namespace tavrel::SharedContent {

/// Character codes from the first to the last, both included.
struct CodeRun {
    int first, last;
    constexpr bool contains(int code) const { return code >= first && code <= last; }
};

// Items: permissions say what must not be done with one, and its menus what happens when it is
// chosen.

inline constexpr int ITEM_ATTRIBUTE_CANT_SELECT = 64;
inline constexpr int ITEM_ATTRIBUTE_CANT_TOSS = 128;

inline constexpr int ITEM_POCKET_ITEM = 1;
inline constexpr int ITEM_POCKET_BALL = 3;

inline constexpr int ITEMMENU_NOUSE = 0;
inline constexpr int ITEMMENU_CURRENT = 4; ///< used at once
inline constexpr int ITEMMENU_PARTY = 5;   ///< on a party member
inline constexpr int ITEMMENU_CLOSE = 6;   ///< closes the menu first

// People and things on a map.

inline constexpr int OBJECTTYPE_SCRIPT = 0;
inline constexpr int OBJECTTYPE_ITEMBALL = 1;
inline constexpr int OBJECTTYPE_TRAINER = 2;

inline constexpr auto EMOTE_NAMES = std::to_array<std::string_view>({
    "shock",
    "question",
    "happy",
    "sad",
    "heart",
    "bolt",
    "sleep",
    "fish",
    "shadow",
    "rod",
    "boulder_dust",
    "grass_rustle",
});

// Texts.

/// Trades with people: what they say, in a row for each way of speaking.
inline constexpr int TRADE_TEXTS_PER_SET = 5;
inline constexpr auto TRADE_TEXT_ORDER = std::to_array<std::string_view>({
    // clang-format off
    "intro_1", "cancel_1", "wrong_1", "complete_1", "after_1",
    "intro_2", "cancel_2", "wrong_2", "complete_2", "after_2",
    "intro_3", "cancel_3", "wrong_3", "complete_3", "after_3",
    // clang-format on
});

/// What a printer may report, in cartridge order; the first text is empty.
inline constexpr auto PRINTER_STATUS_STRINGS = std::to_array<std::string_view>({
    "null",
    "checking_link",
    "transmitting",
    "printing",
    "error_1",
    "error_2",
    "error_3",
    "error_4",
});

} // namespace tavrel::SharedContent
