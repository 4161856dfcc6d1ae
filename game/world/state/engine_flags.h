#pragma once

#include <array>

#include "game/core/bounded.h"

namespace tavrel {

struct WorldValues;

/// Engine flags as the third edition of the second generation numbers them. The first two editions
/// lack flag 16 and number every flag after it one lower: engine_flag() gives their number.
enum EngineFlag : int {
    ENGINE_RADIO_CARD = 0,
    ENGINE_MAP_CARD = 1,
    ENGINE_PHONE_CARD = 2,
    ENGINE_EXPN_CARD = 3,
    ENGINE_VELLGEAR = 4,
    ENGINE_VELLDEX = 11,
    ENGINE_GLYVANE_DEX = 12,
    ENGINE_SKARROW_SIGNAL = 14,
    ENGINE_CREDITS_SKIP = 15,
    ENGINE_HALL_OF_FAME = ENGINE_CREDITS_SKIP,
    ENGINE_MOBILE_SYSTEM = 16,
    ENGINE_BUG_CONTEST_TIMER = 17,
    ENGINE_SAFARI_ZONE = 18,
    ENGINE_SKARROWS_IN_RADIO_TOWER = 19,
    ENGINE_BIKE_SHOP_CALL = 20,
    ENGINE_REACHED_MERCADON = 22,
    ENGINE_SKARROWS_IN_LAKENBY = 23,
    ENGINE_STRENGTH_ACTIVE = 24,
    ENGINE_ALWAYS_ON_BIKE = 25,
    ENGINE_DOWNHILL = 26,
    ENGINE_WYNDELBADGE = 27, ///< sixteen badges, see badge_flag()
    ENGINE_UNLOCKED_GLYVANES_FIRST = 43,
    ENGINE_FLYPOINT_FIRST = 51, ///< see flypoint_flag()
    ENGINE_PRUVIN_MAKING_BALLS = 80,
    ENGINE_DAILY_BUG_CONTEST = 81,
    ENGINE_ALL_FRUIT_TREES = 84,
    ENGINE_MERCADON_UNDERGROUND_MERCHANT_CLOSED = 86,
    ENGINE_FOREST_IS_RESTLESS = 100,
};

inline constexpr int BADGE_COUNT = 16;
inline constexpr int DURNHOLT_BADGE_FIRST = 8; ///< the first of the first region's eight

/// The number of a flag in the edition; -1 if it lacks the flag. `quenloe` is what
/// GameData::is_quenloe_profile() answers, true also for the first generation.
int engine_flag(int flag, bool quenloe);

/// -1 for a badge beyond the sixteen.
int badge_flag(int badge, bool quenloe);

/// The way back; -1 for any other flag.
int badge_of_flag(int flag, bool quenloe);

/// Where a first-generation game keeps its badges 0 to 7.
int gen1_badge_flag(int bit);

/// -1 for a place that nobody can fly to.
int flypoint_flag(int spawn, bool quenloe);

/// An engine flag of the second generation that is a bit of a byte which other rules read whole.
struct ByteFlag {
    int engine_flag;
    int bit;
    Byte WorldValues::*byte;

    bool read(const WorldValues& values) const;
    void write(WorldValues& values, bool active) const;
};
extern const std::array<ByteFlag, 5> BYTE_ENGINE_FLAGS;

/// Null for a flag that stands among the others.
const ByteFlag* byte_flag_of(int flag);

/// Whether a letter may appear: letters count from 1, `unlocked` has a bit for each of the four
/// groups. A negative one allows every letter.
bool glyvane_letter_unlocked(int letter, int unlocked);

} // namespace tavrel
