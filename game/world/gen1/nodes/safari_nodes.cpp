/*
 * Resolves the safari nodes: ball and step counts, and admission for those who cannot pay the full
 * price. The number of balls passes through to.run.safari_balls, which the admission sets and a
 * later ball node without a count of its own reads.
 */
#include <algorithm>
#include <string>

#include "game/gen1/layout/facilities.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/safari.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

/// Whoever cannot pay gives all that he has for some balls.
void admit_for_little(Resolution& to) {
    // The balls depend on the money, so they are worked out before it is set to 0.
    to.run.safari_balls = safari_low_cost_balls(to.run.money);
    to.run.money = 0;
    to.steps.push_back(step::Money{0});
    to.steps.push_back(safari_text(to, "low_cost_1"));
    to.steps.push_back(step::MoneyBox{});
    to.steps.push_back(safari_text(to, "low_cost_2"));
}

/// Whoever asks often enough gets one for nothing. The visits are counted above the steps.
void admit_for_asking(Resolution& to) {
    // A value of 0x0302 means visit 3. It is read before the SafariVisit step queued below has
    // run.
    const int visit = to.state().values().safari_steps >> 8;
    // Later visits repeat the last line.
    to.steps.push_back(
        safari_text(to, "nag_" + std::to_string(std::min(visit, SAFARI_NAG_LINES - 1))));
    to.steps.push_back(step::SafariVisit{});
    // The gift comes on exactly this visit, not on later ones.
    if (visit == SAFARI_NAG_GIFT_VISIT) {
        to.steps.push_back(safari_text(to, "one_ball"));
        to.run.safari_balls = SAFARI_NAG_BALLS;
    }
}

constexpr NodeRow SAFARI_NODES[] = {
    {NodeOp::SAFARI_BALLS,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::SafariBalls{node.has(Node::COUNT) ? node.get(Node::COUNT)
                                                                    : to.run.safari_balls});
         return true;
     }},
    {NodeOp::SAFARI_STEPS,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(step::SafariSteps{node.get(Node::STEPS)});
         return true;
     }},
    {NodeOp::SAFARI_ADMISSION,
     [](Resolution& to, const ScriptNode& node) {
         // Cleared first, so that a visit without a gift ends with 0 balls and takes the side for
         // false.
         to.run.safari_balls = 0;
         node.get(Node::KIND) == "low_cost" ? admit_for_little(to) : admit_for_asking(to);
         to.steps.push_back(step::SafariAdmission{to.run.safari_balls});
         return take_side(to, node, to.run.safari_balls > 0);
     }},
};

} // namespace

std::span<const NodeRow> node_table::safari() {
    return SAFARI_NODES;
}

} // namespace tavrel
