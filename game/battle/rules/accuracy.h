#pragma once

namespace tavrel {

class Random;

/// How likely a move is to hit, out of 256.
namespace Gen2Accuracy {

inline constexpr int ALWAYS_HITS = 255;

struct Aim {
    int accuracy = ALWAYS_HITS; ///< the move's, 0 to 255
    int accuracy_stage = 0, evasion_stage = 0;
    bool foresight = false;         ///< the target has been identified
    bool staged_like_stats = false; ///< otherwise by fractions of its own
};
int chance(const Aim& aim);

/// Where even a sure move can miss, it does so once in 256.
bool rolls_hit(Random& random, int chance, bool sure_can_miss = false);

} // namespace Gen2Accuracy

} // namespace tavrel
