/*
 * Reads a stored script into nodes, looks into their arms, walks over them and writes them back.
 * The first two tests share STORED, whose three rows cover nested arms, an aide with lists of its
 * own and an operation that the program does not know.
 */
#include "game/gen1/nodes/script_node.h"

#include <gtest/gtest.h>

#include "game/core/json.h"

namespace tavrel {
namespace {

constexpr std::string_view STORED = R"([
    {"op": "has_item", "item": 6, "then": [], "else": [
        {"op": "give_item", "item": 6, "count": 1, "at": 81234,
            "ok": [{"op": "text", "text": "Here.", "press": false}], "full": []}]},
    {"op": "hollicks_aide", "requirement": 30, "got": [{"op": "delay", "frames": 3}], "other": []},
    {"op": "rename_the_moon", "price": 5}
])";

TEST(ScriptNode, KeepsItsStoredForm) {
    List rows = boost::json::parse(STORED).as_array();
    const NodeList nodes = nodes_from(rows);
    ASSERT_EQ(nodes.size(), 3u);
    EXPECT_EQ(nodes[0]->op, NodeOp::HAS_ITEM);
    // An arm stored as [] exists and is empty, while one that is not stored gives a null pointer.
    // Callers must tell these apart before they dereference an arm.
    EXPECT_TRUE(nodes[0]->arm(Arm::THEN)->empty());
    EXPECT_EQ(nodes[0]->arm(Arm::YES), nullptr) << "an arm that is absent is not an empty one";
    const ScriptNode& gift = *nodes[0]->arm(Arm::ELSE)->front();
    EXPECT_EQ(gift.get(Node::SITE), 81234);
    EXPECT_FALSE(gift.arm(Arm::OK)->front()->get(Node::PRESS));
    EXPECT_EQ(nodes[2]->op, NodeOp::UNKNOWN) << "an operation from elsewhere";
    // An unknown operation loses its name on the way but keeps its other fields. The expected row
    // therefore changes only its op, and price 5 must still be there.
    rows[2].as_object()["op"] = "unknown";
    EXPECT_EQ(to_list(nodes), rows);
}

TEST(ScriptNode, SearchesGoThroughTheArmsButNotIntoTheAidesLists) {
    std::vector<NodeOp> met;
    each_node(nodes_from(boost::json::parse(STORED).as_array()),
              [&](const ScriptNode& node) { met.push_back(node.op); });
    // A node comes before what is in its arms. The aide's delay is missing here because the search
    // does not enter his got list.
    EXPECT_EQ(met, (std::vector{NodeOp::HAS_ITEM, NodeOp::GIVE_ITEM, NodeOp::TEXT,
                                NodeOp::HOLLICKS_AIDE, NodeOp::UNKNOWN}));
}

TEST(ScriptNode, OneNameMayHoldANumberOrAWord) {
    const NodePtr fossil = make_node(NodeOp::GIVE_MIRELK, {{Node::FROM_NAME, "fossil_mon"}});
    const NodePtr byte = make_node(NodeOp::SCRATCH, {{Node::FROM, 0xCD3D}});
    EXPECT_TRUE(fossil->has(Node::FROM_NAME) && !fossil->has(Node::FROM));
    EXPECT_TRUE(byte->has(Node::FROM) && !byte->has(Node::FROM_NAME));
}

} // namespace
} // namespace tavrel
