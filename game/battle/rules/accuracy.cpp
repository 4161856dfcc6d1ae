/*
 * Turns a move's accuracy and both battlers' stages into a chance, then rolls one byte against it.
 * The result of chance() is what rolls_hit() takes.
 */
#include "game/battle/rules/accuracy.h"

#include <algorithm>

#include "game/core/random.h"
#include "game/growth/stats.h"

namespace tavrel::Gen2Accuracy {

namespace {

constexpr Gen2Stats::StageMultiplier MULTIPLIERS[] = {
    {33, 100},  {36, 100},  {43, 100}, {50, 100},  {60, 100}, {75, 100}, {1, 1},
    {133, 100}, {166, 100}, {2, 1},    {233, 100}, {133, 50}, {3, 1},
};

int apply_stage(int value, int stage, bool like_stats) {
    stage = std::clamp(stage, Gen2Stats::MIN_STAGE, Gen2Stats::MAX_STAGE);
    const auto [numerator, denominator] =
        like_stats ? Gen2Stats::stage_multiplier(stage) : MULTIPLIERS[stage - Gen2Stats::MIN_STAGE];
    // The floor of 1 catches products that round down to nothing: 2 * 33 / 100 gives 0 and becomes
    // 1.
    return std::max(value * numerator / denominator, 1);
}

} // namespace

int chance(const Aim& aim) {
    const int accuracy = std::clamp(aim.accuracy, 0, ALWAYS_HITS);
    if (aim.foresight && aim.evasion_stage >= aim.accuracy_stage) {
        return accuracy;
    }
    // Not capped yet: 200 at 133/100 is 266, and the evasion stage scales that before the final
    // cap.
    const int aimed = apply_stage(accuracy, aim.accuracy_stage, aim.staged_like_stats);
    return std::min(apply_stage(aimed, -aim.evasion_stage, aim.staged_like_stats), ALWAYS_HITS);
}

bool rolls_hit(Random& random, int chance, bool sure_can_miss) {
    // A sure hit that cannot miss draws no byte.
    return (!sure_can_miss && chance >= ALWAYS_HITS) || random.byte() < chance;
}

} // namespace tavrel::Gen2Accuracy
