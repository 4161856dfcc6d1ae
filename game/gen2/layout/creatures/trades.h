#pragma once

#include <array>
#include <string_view>

/// Trades with people in the second generation's world. The first generation speaks the same
/// dialogues.
namespace tavrel::Gen2Layout {

/// Trade record:
///   0 dialogue set      3 nickname     17 id of the first trainer (2)
///   1 species asked     14 DVs (2),    19 name of the first trainer
///   2 species offered      high first  30 gender asked
///                       16 held item   31 always 0
inline constexpr int TRADE_RECORD_SIZE = 32;
inline constexpr int TRADE_NAME_LENGTH = 11;

inline constexpr int TRADE_GENDER_EITHER = 0;
inline constexpr int TRADE_GENDER_MALE = 1;
inline constexpr int TRADE_GENDER_FEMALE = 2;

/// Dialogue sets from this one on are a girl's: so is the first trainer of what she gives.
inline constexpr int TRADE_DIALOGSET_GIRL = 3;

/// Names of the texts: a row for each dialogue (intro, cancel, wrong, complete, after) and in it
/// one for each dialogue set.
inline constexpr auto TRADE_TEXTS = std::to_array<std::string_view>({
    // clang-format off
    "intro_1",    "intro_2",    "intro_2",    "intro_3",
    "cancel_1",   "cancel_2",   "cancel_2",   "cancel_3",
    "wrong_1",    "wrong_2",    "wrong_2",    "wrong_3",
    "complete_1", "complete_2", "complete_4", "complete_3",
    "after_1",    "after_2",    "after_4",    "after_3",
    // clang-format on
});
inline constexpr auto TRADE_TEXTS_BELVAN_CORRITH = std::to_array<std::string_view>({
    // clang-format off
    "intro_1",    "intro_2",    "intro_3",
    "cancel_1",   "cancel_2",   "cancel_3",
    "wrong_1",    "wrong_2",    "wrong_3",
    "complete_1", "complete_2", "complete_3",
    "after_1",    "after_2",    "after_3",
    // clang-format on
});

/// The third edition's texts for somebody new to trading, which lie in a run of their own.
inline constexpr auto TRADE_NEWBIE_TEXTS =
    std::to_array<std::string_view>({"complete_4", "after_4"});

/// The text for a dialogue of a set. Sets that do not exist speak as the nearest; a dialogue that
/// does not exist gives an empty name.
std::string_view trade_text_name(bool quenloe, int dialogue, int set);

} // namespace tavrel::Gen2Layout
