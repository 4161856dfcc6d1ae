#pragma once

#include "game/growth/battle_mon.h"

namespace tavrel {

/// Whether a thrown ball catches, in the cartridges' own arithmetic.
namespace CatchRules {

// Balls that rules name, as the second generation numbers them.

inline constexpr int MASTER_BALL = 1, FRIEND_BALL = 164, PARK_BALL = 177;
inline constexpr int FRIEND_BALL_HAPPINESS = 200;

bool is_ball(const GameData& data, int item);

struct Throw {
    int ball = 0;
    int battle_type = 0;
    const BattleMon* thrower = nullptr; ///< the player's battler; null: none
    int safari_catch_rate = -1;         ///< -1: not in the safari zone
    bool ghost = false;                 ///< nobody knows what it is, and it dodges
};

struct Outcome {
    bool caught = false;
    int catch_rate = 0;
    int wobbles = 0; ///< 0 to 3
    bool dodged = false;
    bool operator==(const Outcome&) const = default;
};

Outcome capture_outcome(const BattleMon& target, const Throw& thrown, Random& random);

/// Second generation: the rate out of 255 that a random byte must not exceed.
int final_catch_rate(const BattleMon& target, const Throw& thrown);

} // namespace CatchRules

} // namespace tavrel
