#pragma once

namespace tavrel {

class Random;

/// How likely a move is to hit, out of 256.
namespace Gen2Accuracy {

inline constexpr int ALWAYS_HITS = 255;

struct Aim {
    int accuracy = ALWAYS_HITS; ///< the move's, 0 to 255
    int accuracy_stage = 0, evasion_stage = 0;
    bool foresight = false; ///< the target has been identified
    bool gen1 = false;
};
int chance(const Aim& aim);

/// Even a sure move of the first generation misses once in 256.
bool rolls_hit(Random& random, int chance, bool gen1 = false);

} // namespace Gen2Accuracy

} // namespace tavrel
