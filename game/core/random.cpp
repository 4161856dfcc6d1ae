/*
 * Steps a 64-bit state for each draw and scales the result to a range; the scripted source replays
 * its list through next() instead.
 */
#include "game/core/random.h"

#include <algorithm>

namespace tavrel {

void Random::reseed(std::uint64_t seed) {
    state_ = 0;
    draw();
    state_ += seed;
    draw();
}

// PCG-XSH-RR: small, fast and the same on every machine.
std::uint32_t Random::draw() {
    const std::uint64_t old = state_;
    state_ = old * 6364136223846793005ULL + 1442695040888963407ULL;
    const auto mixed = static_cast<std::uint32_t>(((old >> 18) ^ old) >> 27);
    const auto turn = static_cast<std::uint32_t>(old >> 59);
    // The mask keeps the shift below 32 when `turn` is 0.
    return (mixed >> turn) | (mixed << ((32 - turn) & 31));
}

int Random::between(int low, int high) {
    // Drawn before the check, so that an empty range takes its number too.
    const std::uint32_t number = draw();
    if (high <= low) {
        return low;
    }
    const auto count = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low + 1);
    // For 1 to 6, a draw of 2^31 gives 1 + 3 = 4.
    return static_cast<int>(low + static_cast<std::int64_t>((number * count) >> 32));
}

std::int64_t ScriptedRandom::next() {
    ++draws_;
    if (numbers_.empty()) {
        return 0;
    }
    const std::int64_t number = numbers_.front();
    if (numbers_.size() > 1) {
        numbers_.pop_front();
    }
    return number;
}

int ScriptedRandom::between(int low, int high) {
    // A reversed range gives `low`; std::clamp needs ordered bounds.
    return static_cast<int>(std::clamp<std::int64_t>(next(), low, std::max(low, high)));
}

} // namespace tavrel
