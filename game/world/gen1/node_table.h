#pragma once

#include <span>

#include "game/gen1/nodes/node_op.h"
#include "game/world/gen1/resolution.h"

namespace tavrel {

/// What an operation adds to a script. False if it cannot be done.
using NodeHandler = bool (*)(Resolution& to, const ScriptNode& node);

struct NodeRow {
    NodeOp op;
    NodeHandler add;
};

/// Every operation, by topic.
namespace node_table {

std::span<const NodeRow> texts();
std::span<const NodeRow> names();
std::span<const NodeRow> flags();
std::span<const NodeRow> values(); ///< bytes, chance, what is remembered between scripts
std::span<const NodeRow> belongings();
std::span<const NodeRow> gifts();
std::span<const NodeRow> maps();
std::span<const NodeRow> objects();
std::span<const NodeRow> battles();
std::span<const NodeRow> menus();
std::span<const NodeRow> pages();
std::span<const NodeRow> services();
std::span<const NodeRow> safari();
std::span<const NodeRow> trash_cans();
std::span<const NodeRow> companion();

} // namespace node_table

/// Never null. What the import could not read is refused.
NodeHandler handler_of(NodeOp op);

} // namespace tavrel
