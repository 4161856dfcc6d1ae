#pragma once

#include <array>

/// Where the second generation's wild creatures come from: grass, water, rods, trees, rocks and the
/// roaming ones.
namespace tavrel::Gen2Layout {

/// Both kinds of tables end with this byte where a map group would stand.
inline constexpr int WILD_TABLE_END = 255;

/// Grass: map group, map number, a rate for each time of day, then seven slots of level and species
/// for each of them. Water: map group, map number, rate, three slots.
inline constexpr int WILD_GRASS_RECORD_SIZE = 47;
inline constexpr int WILD_WATER_RECORD_SIZE = 9;
inline constexpr int WILD_GRASS_SLOT_COUNT = 7;
inline constexpr int WILD_WATER_SLOT_COUNT = 3;
inline constexpr int WILD_TIME_COUNT = 3; ///< morning, day, night

/// Cumulative chances of the slots in percent. They are met with a byte plus one; bytes of 100 and
/// more are drawn again.
inline constexpr std::array<int, WILD_GRASS_SLOT_COUNT> WILD_GRASS_PROBABILITIES = {30, 60, 80, 90,
                                                                                    95, 99, 100};
inline constexpr std::array<int, WILD_WATER_SLOT_COUNT> WILD_WATER_PROBABILITIES = {60, 90, 100};

/// On water a byte is drawn for extra levels: as many as there are thresholds not above it.
inline constexpr std::array WILD_SURF_LEVEL_THRESHOLDS = {89, 165, 216, 242};

/// Fishing group: chance of a bite, then the address of a table for each rod. The tables hold
/// threshold, species and level; with species 0 the level is the number of a time group.
inline constexpr int FISH_GROUP_COUNT = 13;
inline constexpr int FISH_GROUP_RECORD_SIZE = 7;
inline constexpr int FISH_ROD_COUNT = 3; ///< old, good, super
inline constexpr int FISH_MAX_ENTRIES = 8;
inline constexpr int FISH_TABLE_END = 255; ///< threshold of a table's last entry

/// Day species, day level, night species, night level. They follow the last rod table.
inline constexpr int FISH_TIME_GROUP_COUNT = 22;
inline constexpr int FISH_TIME_GROUP_SIZE = 4;

/// Roaming: map group, map number, a count of 1 to 4 neighbours, their groups and numbers, a 0.
inline constexpr int ROAM_MAP_COUNT = 16;
inline constexpr int ROAM_TABLE_END = 255;

/// Trees and rocks: map group, map number, set number. A set is a common list, then a rare one, of
/// percentage, species and level; every table and list ends with the same byte.
inline constexpr int TREEMON_MAP_RECORD_SIZE = 3;
inline constexpr int TREEMON_TABLE_END = 255;
inline constexpr int TREEMON_MAX_ROWS = 16;

/// Species that may sleep when they fall from a tree, one list for each time of day.
inline constexpr int ASLEEP_TREEMON_TABLE_END = 255;
inline constexpr int ASLEEP_TREEMON_MAX_ROWS = 16;

} // namespace tavrel::Gen2Layout
