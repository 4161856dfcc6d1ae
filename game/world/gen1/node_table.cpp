/*
 * Gathers the rows of all topics into one array indexed by operation, from which handlers are then
 * looked up directly.
 */
#include "game/world/gen1/node_table.h"

#include <array>

namespace tavrel {

NodeHandler handler_of(NodeOp op) {
    using namespace node_table;
    // Built on the first call and kept; a later row for the same operation replaces an earlier
    // one.
    static const auto handlers = [] {
        std::array<NodeHandler, NODE_OPS> all{};
        for (const std::span<const NodeRow> topic :
             {texts(), names(), flags(), values(), belongings(), gifts(), maps(), objects(),
              battles(), menus(), pages(), services(), safari(), trash_cans(), companion()}) {
            for (const NodeRow& row : topic) {
                all[static_cast<std::size_t>(row.op)] = row.add;
            }
        }
        return all;
    }();
    return handlers[static_cast<std::size_t>(op)];
}

} // namespace tavrel
