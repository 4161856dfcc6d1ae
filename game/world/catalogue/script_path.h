#pragma once

#include "game/gen1/nodes/script_node.h"
#include "game/world/catalogue/condition.h"

namespace tavrel {

/// A test above a node, and whether the node stands where it holds. Where a flag was noted down
/// earlier, `flag` is that note.
struct PathStep {
    const ScriptNode* node;
    bool then;
    const ScriptNode* flag = nullptr;
};
using ScriptPath = std::vector<PathStep>;

/// Of a node's flag, which may be the engine's.
Condition flag_condition(const ScriptNode& node, int flag);

/// What a step of a path says. That an item is missing only matters to those who are sent back.
void add_known(Conditions& known, const PathStep& step, bool missing_items);

/// The cells to which tests above a node hold the player; none if he may stand elsewhere.
std::vector<Cell> cells_of(const ScriptPath& path);

} // namespace tavrel
