#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/gen1/nodes/node_fields.h"
#include "game/gen1/nodes/node_op.h"

namespace tavrel {

class ScriptNode;

/// A script of the first generation as it is stored and played: what its machine code does, one
/// node for each effect, run from first to last. Nodes are shared: an arm may stand in several
/// places, and who edits a node edits it everywhere.
using NodePtr = std::shared_ptr<ScriptNode>;
using NodeList = std::vector<NodePtr>;

/// What a node holds lists under. A search over a script enters the first seven, in this order.
enum class Arm {
    THEN, ///< of a test: its condition holds
    ELSE,
    YES,
    NO,
    OK, ///< what was given was taken
    FULL,
    DONE,
    GOT, ///< of the professor's aide
    OTHER,
    TRASH, ///< of the trash cans with a lock
    FIRST_LOCK,
    SECOND_LOCK,
    RESET,
    QUESTION, ///< a test without arms, whose answer is kept for later
};

/// One operation with its fields.
///
///     NodePtr gift = make_node(NodeOp::GIVE_ITEM, {{Node::ITEM, 4}, {Node::COUNT, 1}});
///     gift->set_arm(Arm::OK, {make_node(NodeOp::TEXT, {{Node::TEXT, "There you go!"}})});
///     int item = gift->get(Node::ITEM);
class ScriptNode {
public:
    explicit ScriptNode(NodeOp op) : op(op) {}

    /// The stored form. What is no operation, or one from elsewhere, becomes UNKNOWN.
    static NodePtr from_record(const Record& row);
    Record to_record() const;

    NodeOp op;

    /// A field's value, or what it reads as when the node does not have it.
    decltype(auto) get(const auto& field) const { return Node::read(fields_, field); }
    bool has(const auto& field) const { return Node::has(fields_, field); }
    void set(const Node::Filled& field) { fields_[field.name] = field.value; }
    void clear(const auto& field) { fields_.erase(field.name); }

    /// Null when the node has no such arm, which differs from an empty one.
    const NodeList* arm(Arm name) const;
    void set_arm(Arm name, NodeList nodes);

    /// All fields but the arms, for what goes on to others as it is.
    const Record& fields() const { return fields_; }

private:
    Record fields_;
    std::vector<std::pair<Arm, NodeList>> arms_;
};

NodePtr make_node(NodeOp op, std::initializer_list<Node::Filled> fields = {});

/// A test with its two arms.
NodePtr make_test(NodeOp op, std::initializer_list<Node::Filled> fields, NodeList then,
                  NodeList otherwise);

List to_list(const NodeList& nodes);
NodeList nodes_from(const List& rows);

/// The first node for which the test holds, or null. The search visits a node, then what its arms
/// hold, then the next one.
NodePtr find_node(const NodeList& nodes, const std::function<bool(ScriptNode&)>& test);

/// Every script counts the answers that it keeps from 0. Counts them from another number.
void count_answers_from(const NodeList& nodes, int first);

/// Visits all nodes in the same order.
void each_node(const NodeList& nodes, const std::function<void(ScriptNode&)>& visit);

} // namespace tavrel
