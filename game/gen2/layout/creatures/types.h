#pragma once

#include <array>

/// Types of creatures and moves, and the chart of what is effective against what.
namespace tavrel::Gen2Layout {

inline constexpr int TYPE_NORMAL = 0;
inline constexpr int TYPE_FIGHTING = 1;
inline constexpr int TYPE_FLYING = 2;
inline constexpr int TYPE_POISON = 3;
inline constexpr int TYPE_GROUND = 4;
inline constexpr int TYPE_ROCK = 5;
inline constexpr int TYPE_BIRD = 6; ///< nothing has it
inline constexpr int TYPE_BUG = 7;
inline constexpr int TYPE_GHOST = 8;
inline constexpr int TYPE_STEEL = 9;
inline constexpr int TYPE_UNUSED_START = 10;
inline constexpr int TYPE_UNUSED_END = 20; ///< the first number in use again
inline constexpr int TYPE_FIRE = 20;
inline constexpr int TYPE_WATER = 21;
inline constexpr int TYPE_GRASS = 22;
inline constexpr int TYPE_ELECTRIC = 23;
inline constexpr int TYPE_PSYCHIC = 24;
inline constexpr int TYPE_ICE = 25;
inline constexpr int TYPE_DRAGON = 26;
inline constexpr int TYPE_DARK = 27;

inline constexpr int TYPE_COUNT = 28;
inline constexpr int TYPE_POINTER_SIZE = 2;
inline constexpr int PHYSICAL_TYPES_END = 9; ///< the last physical type of the chart
inline constexpr int SPECIAL_TYPES_START = 20;

/// Chart row: attacker, defender, multiplier in tenths. A pair that no row names is neutral.
inline constexpr int MATCHUP_ENTRY_SIZE = 3;
inline constexpr int MATCHUP_ATTACKER = 0;
inline constexpr int MATCHUP_DEFENDER = 1;
inline constexpr int MATCHUP_MULTIPLIER = 2;

inline constexpr int MATCHUP_NO_EFFECT = 0;
inline constexpr int MATCHUP_NOT_VERY_EFFECTIVE = 5;
inline constexpr int MATCHUP_EFFECTIVE = 10;
inline constexpr int MATCHUP_SUPER_EFFECTIVE = 20;
inline constexpr std::array MATCHUP_MULTIPLIERS = {MATCHUP_NO_EFFECT, MATCHUP_NOT_VERY_EFFECTIVE,
                                                   MATCHUP_SUPER_EFFECTIVE}; ///< that rows may hold

/// Rows behind the first of these bytes lose their effect on a target that has been identified.
inline constexpr int MATCHUP_END_FORESIGHT = 254;
inline constexpr int MATCHUP_END = 255;
inline constexpr int MATCHUP_COUNT = 108;
inline constexpr int FORESIGHT_MATCHUP_COUNT = 2;
inline constexpr int MAX_MATCHUPS = 256; ///< where a reader gives up

} // namespace tavrel::Gen2Layout
