/*
 * Holds a translated script as a tree of shared nodes, and reads and writes its stored form.
 * from_record and nodes_from call each other to go down through the arms, as to_record and to_list
 * do on the way back. In a record, arms and plain fields lie side by side, and the names in
 * ARM_NAMES help to tell them apart. Searches and visits enter only the arms that SEARCHED_ARMS
 * covers, while the counting of answers goes through all of them.
 */
#include "game/gen1/nodes/script_node.h"

#include <algorithm>
#include <array>

#include "game/gen1/layout/script/routines.h"

namespace tavrel {
namespace {

// In the order of Arm
constexpr auto ARM_NAMES = std::to_array<std::string_view>(
    {"then", "else", "yes", "no", "ok", "full", "done", "got", "other", "trash", "first_lock",
     "second_lock", "reset", "question"});
// The searched arms must stay at the front of Arm, in the order of the layout's branch keys. The
// assertion below stops the build if the names drift apart.
constexpr std::size_t SEARCHED_ARMS = Gen1Layout::SCRIPT_BRANCH_KEYS.size();
static_assert(std::ranges::equal(Gen1Layout::SCRIPT_BRANCH_KEYS,
                                 std::span(ARM_NAMES).first<SEARCHED_ARMS>()));

} // namespace

NodePtr ScriptNode::from_record(const Record& row) {
    NodePtr node = make_node(node_op_named(text_of(row, "op")).value_or(NodeOp::UNKNOWN));
    for (const auto& [key, value] : row) {
        const auto arm = std::ranges::find(ARM_NAMES, std::string_view(key));
        // An arm needs both a known name and a list. A field that merely shares such a name, with
        // a number or a text in it, stays a field.
        if (arm != ARM_NAMES.end() && value.is_array()) {
            node->set_arm(static_cast<Arm>(arm - ARM_NAMES.begin()), nodes_from(value.as_array()));
        } else if (key != "op") {
            node->fields_.emplace(key, value);
        }
    }
    return node;
}

Record ScriptNode::to_record() const {
    Record row{{"op", name_of(op)}};
    for (const auto& [key, value] : fields_) {
        row.emplace(key, value);
    }
    for (const auto& [name, nodes] : arms_) {
        row[ARM_NAMES[static_cast<std::size_t>(name)]] = to_list(nodes);
    }
    return row;
}

const NodeList* ScriptNode::arm(Arm name) const {
    const auto found = std::ranges::find(arms_, name, &std::pair<Arm, NodeList>::first);
    return found == arms_.end() ? nullptr : &found->second;
}

void ScriptNode::set_arm(Arm name, NodeList nodes) {
    const auto found = std::ranges::find(arms_, name, &std::pair<Arm, NodeList>::first);
    if (found == arms_.end()) {
        arms_.emplace_back(name, std::move(nodes));
    } else {
        found->second = std::move(nodes);
    }
}

NodePtr make_node(NodeOp op, std::initializer_list<Node::Filled> fields) {
    NodePtr node = std::make_shared<ScriptNode>(op);
    for (const Node::Filled& field : fields) {
        node->set(field);
    }
    return node;
}

NodePtr make_test(NodeOp op, std::initializer_list<Node::Filled> fields, NodeList then,
                  NodeList otherwise) {
    NodePtr node = make_node(op, fields);
    node->set_arm(Arm::THEN, std::move(then));
    node->set_arm(Arm::ELSE, std::move(otherwise));
    return node;
}

List to_list(const NodeList& nodes) {
    List rows;
    rows.reserve(nodes.size());
    for (const NodePtr& node : nodes) {
        rows.push_back(node->to_record());
    }
    return rows;
}

NodeList nodes_from(const List& rows) {
    NodeList nodes;
    nodes.reserve(rows.size());
    for (const Value& row : rows) {
        nodes.push_back(ScriptNode::from_record(as_record(row)));
    }
    return nodes;
}

NodePtr find_node(const NodeList& nodes, const std::function<bool(ScriptNode&)>& test) {
    for (const NodePtr& node : nodes) {
        if (test(*node)) {
            return node;
        }
        for (std::size_t i = 0; i < SEARCHED_ARMS; ++i) {
            // Looked up only after the test has run on the node, so arms that the test sets on
            // that very node are searched too. It must not set those of a node further up, whose
            // list is being walked.
            const NodeList* arm = node->arm(static_cast<Arm>(i));
            if (NodePtr found = arm ? find_node(*arm, test) : nullptr) {
                return found;
            }
        }
    }
    return nullptr;
}

void count_answers_from(const NodeList& nodes, int first) {
    for (const NodePtr& node : nodes) {
        if (node->has(Node::SNAPSHOT)) {
            node->set({Node::SNAPSHOT, first + node->get(Node::SNAPSHOT)});
        }
        // Takes in the arms that searches leave out, such as QUESTION. With first at 5, the
        // answers 0 and 1 become 5 and 6.
        for (std::size_t i = 0; i < ARM_NAMES.size(); ++i) {
            if (const NodeList* arm = node->arm(static_cast<Arm>(i))) {
                count_answers_from(*arm, first);
            }
        }
    }
}

void each_node(const NodeList& nodes, const std::function<void(ScriptNode&)>& visit) {
    // A test that never holds drives the search through to its end. Nodes under GOT and the arms
    // after it are not reached.
    find_node(nodes, [&](ScriptNode& node) {
        visit(node);
        return false;
    });
}

} // namespace tavrel
