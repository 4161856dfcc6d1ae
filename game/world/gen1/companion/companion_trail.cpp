/*
 * Queues the player's steps for the companion to repeat. The newest one is held back, which keeps
 * it a step behind.
 */
#include "game/world/gen1/companion/companion_trail.h"

#include <cstdlib>

#include "game/world/gen1/companion/companion_body.h"

namespace tavrel {

void CompanionTrail::add(Cell direction, bool hop) {
    constexpr int MOST = 16;
    // Directions without a facing are dropped, and so are steps beyond the sixteenth.
    if (const int facing = facing_of(direction); facing >= 0 && size() < MOST) {
        steps_.push_back({facing, hop});
    }
}

void CompanionTrail::lead(Cell from, Cell to) {
    clear();
    if (from != to) {
        const Cell way = to - from;
        // More than one cell along the chosen axis counts as a hop.
        steps_.push_back(
            {companion_facing(from, to, FACING_DOWN), std::abs(way.y != 0 ? way.y : way.x) > 1});
    }
}

std::optional<CompanionTrail::Step> CompanionTrail::next() {
    // With one step left, taking it would put the companion onto the player.
    if (size() < 2) {
        return {};
    }
    const Step step = steps_.front();
    steps_.pop_front();
    return step;
}

std::optional<CompanionTrail::Step> CompanionTrail::newest() const {
    return steps_.empty() ? std::nullopt : std::optional(steps_.back());
}

} // namespace tavrel
