#pragma once

#include <array>
#include <string_view>

/// The battle tower and the odd eggs, which only the third edition has. Both hand out creatures
/// that are stored ready made.
namespace tavrel::Gen2Layout {

/// A party member as a battery save keeps it, and its nickname.
inline constexpr int NICKNAMED_MON_BYTES = 48 + 11;

/// Trainers: a name and a class.
inline constexpr int BATTLETOWER_NUM_UNIQUE_TRAINERS = 70;
inline constexpr int BATTLETOWER_TRAINER_NAME_BYTES = 10;
inline constexpr int BATTLETOWER_TRAINER_ROW_BYTES = 11;

/// Creatures, by groups of levels.
inline constexpr int BATTLETOWER_LEVEL_GROUPS = 10;
inline constexpr int BATTLETOWER_NUM_UNIQUE_MON = 21; ///< in each group
inline constexpr int BATTLETOWER_MON_BYTES = NICKNAMED_MON_BYTES;

/// What trainers say: one text of each kind, first for the men, then for the women.
inline constexpr int BATTLETOWER_MALE_TEXTS = 25;
inline constexpr int BATTLETOWER_FEMALE_TEXTS = 15;
inline constexpr auto BATTLETOWER_TEXT_KINDS =
    std::to_array<std::string_view>({"greeting", "loss", "win"});

/// Menus: the levels to choose from with a row to cancel, and the challenge. The second byte of the
/// latter is its row count; its texts follow.
inline constexpr int BATTLETOWER_LEVEL_ROWS = 11;
inline constexpr int BATTLETOWER_LEVEL_ROW_BYTES = 8;
inline constexpr int BATTLETOWER_CHALLENGE_MENU_ROWS = 3;
inline constexpr auto BATTLETOWER_MENU_TEXT_ORDER = std::to_array<std::string_view>(
    {"what_level", "party_mon_tops_this_level", "uber_restriction", "cancel_challenge"});

inline constexpr int BATTLETOWER_PARTY_LENGTH = 3;
inline constexpr int BATTLETOWER_STREAK_LENGTH = 7;

/// Odd eggs: cumulative chances, strictly rising to the total, then the creatures.
inline constexpr int ODD_EGG_COUNT = 14;
inline constexpr int ODD_EGG_PROBABILITY_BYTES = 2;
inline constexpr int ODD_EGG_PROBABILITY_TOTAL = 65535;
inline constexpr int ODD_EGG_MONS_OFFSET = ODD_EGG_COUNT * ODD_EGG_PROBABILITY_BYTES;
inline constexpr int ODD_EGG_LEVEL = 5;
inline constexpr std::string_view ODD_EGG_OT_NAME = "ODD"; ///< its first trainer

} // namespace tavrel::Gen2Layout
