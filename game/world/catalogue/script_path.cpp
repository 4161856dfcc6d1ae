/*
 * Turns the tests above a script node into conditions and cells. add_known takes one step, adds to
 * the caller's set and stays silent where the outcome of a test leaves open which flag or item
 * decided it. cells_of looks at a whole path and heeds only tests that hold.
 */
#include "game/world/catalogue/script_path.h"

#include <optional>

#include "game/world/state/engine_flags.h"

namespace tavrel {

using Kind = Condition::Kind;

Condition flag_condition(const ScriptNode& node, int flag) {
    return {node.get(Node::ENGINE) ? Kind::ENGINE : Kind::EVENT, flag};
}

void add_known(Conditions& known, const PathStep& step, bool missing_items) {
    // A noted flag speaks for the step, so the node's own operation is not looked at.
    if (step.flag) {
        const Condition set = flag_condition(*step.flag, step.flag->get(Node::FLAG));
        return add_once(known, step.then ? set : !set);
    }
    const ScriptNode& node = *step.node;
    const auto say = [&](Condition condition) {
        add_once(known, step.then ? condition : !condition);
    };
    switch (node.op) {
        case NodeOp::BRANCH: {
            // With further flags beside FLAG, a failed branch does not tell which of them failed,
            // so it says nothing. FLAG 5, ALL [6] and CLEAR [7] give 5, 6 and not 7 where the
            // branch holds; FLAG 5 alone gives not 5 where it fails.
            const bool several = node.has(Node::ALL) || node.has(Node::CLEAR);
            if (node.has(Node::SNAPSHOT) || node.has(Node::INDEX_SOURCE) ||
                node.has(Node::EITHER) || (several && !step.then)) {
                return;
            }
            say(flag_condition(node, node.get(Node::FLAG)));
            for (const Value& flag : node.get(Node::ALL)) {
                say(flag_condition(node, as_small_int(flag)));
            }
            for (const Value& flag : node.get(Node::CLEAR)) {
                say(!flag_condition(node, as_small_int(flag)));
            }
            return;
        }
        case NodeOp::HAS_ITEM:
            if (step.then || missing_items) {
                say({Kind::ITEM, node.get(Node::ITEM)});
            }
            return;
        case NodeOp::BADGE:
            return say({Kind::ENGINE, gen1_badge_flag(node.get(Node::BADGE))});
        case NodeOp::GUARD_DRINK:
            // Where the test holds, no single drink can be named; where it fails, each one is
            // known to be missing.
            if (!step.then && missing_items) {
                for (const Value& drink : node.get(Node::ITEMS)) {
                    say({Kind::ITEM, as_small_int(drink)});
                }
            }
            return;
        default:
            return;
    }
}

std::vector<Cell> cells_of(const ScriptPath& path) {
    std::vector<Cell> cells;
    std::optional<int> x, y;
    for (const PathStep& step : path) {
        if (!step.then) {
            continue;
        }
        // Axis 0 is y. Exactly 5 on axis 0 and 3 on axis 1 give the cell (3, 5); one axis alone
        // gives none.
        if (step.node->op == NodeOp::PLAYER_COORD && step.node->get(Node::TEST) == "exactly") {
            (step.node->get(Node::AXIS) == 0 ? y : x) = step.node->get(Node::VALUE);
        } else if (step.node->op == NodeOp::PLAYER_IN_ARRAY) {
            for (const Value& cell : step.node->get(Node::CELLS)) {
                cells.push_back(
                    {small_int_of(as_record(cell), "x"), small_int_of(as_record(cell), "y")});
            }
        }
    }
    if (x && y) {
        cells.push_back({*x, *y});
    }
    return cells;
}

} // namespace tavrel
