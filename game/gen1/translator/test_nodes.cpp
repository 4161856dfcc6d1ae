#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

namespace {

using Kind = TestKind;

/// Which path makes the node's condition hold: the one of a clear zero flag or a set carry, or the
/// other one.
enum class Holds { TAKEN, FELL };

/// Questions about one number.
struct NumberTest {
    Kind kind;
    NodeOp op;
    Node::Number field;
    int TestOperands::*operand;
    Holds holds;
};
constexpr NumberTest NUMBER_TESTS[] = {
    // clang-format off
    {Kind::ITEM,       NodeOp::HAS_ITEM,         Node::ITEM,    &TestOperands::asked,        Holds::TAKEN},
    {Kind::MONEY,      NodeOp::HAS_MONEY,        Node::PRICE,   &TestOperands::price,        Holds::FELL},
    {Kind::FACING,     NodeOp::FACING,           Node::FACING,  &TestOperands::facing,       Holds::FELL},
    {Kind::DEX,        NodeOp::DEX_COUNT,        Node::COUNT,   &TestOperands::dex_count,    Holds::FELL},
    {Kind::BADGE_COUNT, NodeOp::BADGE_COUNT,     Node::COUNT,   &TestOperands::dex_count,    Holds::FELL},
    {Kind::TILESET,    NodeOp::TILESET,          Node::TILESET, &TestOperands::tileset,      Holds::FELL},
    {Kind::WARP_ID,    NodeOp::DESTINATION_WARP, Node::WARP,    &TestOperands::warp,         Holds::FELL},
    {Kind::SERIAL,     NodeOp::SERIAL_STATUS,    Node::STATUS,  &TestOperands::serial,       Holds::FELL},
    {Kind::BADGES,     NodeOp::BADGES_BYTE,      Node::VALUE,   &TestOperands::badges,       Holds::FELL},
    {Kind::RANDOM_BIT, NodeOp::RANDOM_BIT,       Node::BIT,     &TestOperands::random_bit,   Holds::TAKEN},
    {Kind::TALKING,    NodeOp::TALKING_TO,       Node::OBJECT,  &TestOperands::talking,      Holds::FELL},
    {Kind::MENU_ROW,   NodeOp::MENU_ROW,         Node::ROW,     &TestOperands::menu_row,     Holds::FELL},
    {Kind::MENU_ITEM,  NodeOp::MENU_ITEM,        Node::ITEM,    &TestOperands::menu_item,    Holds::FELL},
    {Kind::NAME_ENTRY, NodeOp::NAME_MON,         Node::BUFFER,  &TestOperands::entry_buffer, Holds::TAKEN},
    // clang-format on
};

/// Questions without any operand.
struct PlainTest {
    Kind kind;
    NodeOp op;
    Holds holds = Holds::TAKEN;
};
constexpr PlainTest PLAIN_TESTS[] = {
    {Kind::RIDING, NodeOp::RIDING},
    {Kind::MOVEMENT_SCRIPT, NodeOp::MOVEMENT_SCRIPT_RUNNING},
    {Kind::MENU_CANCEL, NodeOp::MENU_CANCEL},
    {Kind::PARTY_MENU, NodeOp::PARTY_MENU},
    {Kind::MON_OT, NodeOp::MON_OT},
};

List list_of_numbers(std::span<const int> numbers) {
    return List(numbers.begin(), numbers.end());
}

/// Builds the node for one pending test.
class TestBuilder {
public:
    TestBuilder(Walk& walk, NodeList taken, NodeList fell, bool carry)
        : walk_(walk),
          state_(walk.state),
          asks_(*state_.test.about),
          taken_(std::move(taken)),
          fell_(std::move(fell)),
          carry_(carry) {}

    NodePtr build() {
        const PendingTest& test = state_.test;
        if (test.snapshot) {
            return make(NodeOp::BRANCH, {{Node::SNAPSHOT, *test.snapshot}}, asks_equal(test));
        }
        for (const NumberTest& row : NUMBER_TESTS) {
            if (row.kind == test.kind) {
                return make(row.op, {{row.field, asks_.*row.operand}}, row.holds);
            }
        }
        for (const PlainTest& row : PLAIN_TESTS) {
            if (row.kind == test.kind) {
                return make(row.op, {}, row.holds);
            }
        }
        return build_other(test);
    }

private:
    NodePtr make(NodeOp op, std::initializer_list<Node::Filled> fields, Holds holds) {
        return holds == Holds::TAKEN ? make_test(op, fields, std::move(taken_), std::move(fell_))
                                     : make_test(op, fields, std::move(fell_), std::move(taken_));
    }

    NodePtr build_other(const PendingTest& test) {
        switch (test.kind) {
            case Kind::FLAG: {
                const NodePtr node =
                    make(NodeOp::BRANCH, {{Node::FLAG, test.flags.front()}}, Holds::TAKEN);
                if (test.engine) {
                    node->set({Node::ENGINE, true});
                }
                return node;
            }
            case Kind::FLAGS: {
                const NodePtr node = make(NodeOp::BRANCH, {}, asks_equal(test));
                set_flags(*node, test);
                return node;
            }
            case Kind::INDEXED_FLAG: {
                const FlagAction& action = *asks_.flag_action;
                const NodePtr node = make(NodeOp::BRANCH,
                                          {{Node::FLAG, action.flag - action.offset},
                                           {Node::INDEX_SOURCE, *action.runtime},
                                           {Node::INDEX_OFFSET, action.offset}},
                                          Holds::TAKEN);
                if (action.engine) {
                    node->set({Node::ENGINE, true});
                }
                return node;
            }
            case Kind::CHOICE: {
                const NodePtr node = make_node(NodeOp::CHOICE);
                node->set_arm(Arm::YES, std::move(asks_.choice_inverted ? taken_ : fell_));
                node->set_arm(Arm::NO, std::move(asks_.choice_inverted ? fell_ : taken_));
                if (!state_.asked) {
                    node->set({Node::ANSWERED, true});
                }
                return node;
            }
            case Kind::RANDOM: {
                const NodePtr node =
                    make(NodeOp::RANDOM, {{carry_ ? Node::BELOW : Node::VALUE, asks_.random}},
                         ordered());
                if (asks_.random_mask != 0xFF || asks_.random_shift > 0) {
                    node->set({Node::MASK, asks_.random_mask});
                    node->set({Node::SHIFT, asks_.random_shift});
                }
                return node;
            }
            case Kind::CARRY:
                return receipt();
            case Kind::COINS:
                return make(
                    NodeOp::HAS_COINS,
                    {{Node::COINS, asks_.coins}, {Node::TEST, carry_ ? "at_least" : "exactly"}},
                    Holds::FELL);
            case Kind::ANY_MONEY:
                return make(NodeOp::HAS_MONEY, {{Node::PRICE, 1}}, Holds::TAKEN);
            case Kind::SAFARI_ADMISSION:
                return make(NodeOp::SAFARI_ADMISSION, {{Node::KIND, asks_.safari_admission}},
                            Holds::FELL);
            case Kind::TILE:
                return make(NodeOp::SCREEN_TILE,
                            {{Node::SCREEN, asks_.screen}, {Node::TILE, asks_.tile}}, Holds::FELL);
            case Kind::COORD:
                if (asks_.coord_bit) {
                    return make(
                        NodeOp::PLAYER_COORD,
                        {{Node::AXIS, asks_.axis}, {Node::VALUE, asks_.coord}, {Node::TEST, "bit"}},
                        Holds::TAKEN);
                }
                return make(
                    NodeOp::PLAYER_COORD,
                    {{Node::AXIS, asks_.axis}, {Node::VALUE, asks_.coord}, {Node::TEST, order()}},
                    ordered());
            case Kind::SAVED_INDEX:
            case Kind::COORD_INDEX:
                return make(test.kind == Kind::COORD_INDEX ? NodeOp::COORD_INDEX
                                                           : NodeOp::SAVED_COORD_INDEX,
                            {{Node::INDEX, asks_.coord_index}, {Node::TEST, order()}}, ordered());
            case Kind::COORD_ARRAY:
            case Kind::BOULDER:
                return make(
                    test.kind == Kind::BOULDER ? NodeOp::BOULDER_ON : NodeOp::PLAYER_IN_ARRAY,
                    {{Node::CELLS, asks_.cells}}, Holds::TAKEN);
            case Kind::MOVEMENT:
                if (asks_.movement_remaining) {
                    return make(NodeOp::MOVEMENT_RUNNING,
                                {{Node::WHO, asks_.movement_who},
                                 {Node::REMAINING, *asks_.movement_remaining}},
                                Holds::FELL);
                }
                return make(NodeOp::MOVEMENT_RUNNING, {{Node::WHO, asks_.movement_who}},
                            Holds::TAKEN);
            case Kind::BATTLE:
                return make(NodeOp::BATTLE_OUTCOME, {{Node::OUTCOME, asks_.outcome}}, Holds::FELL);
            case Kind::ARROW:
                return make(NodeOp::ARROW_MOVEMENT, {{Node::CELLS, asks_.arrows.value_or(List())}},
                            Holds::TAKEN);
            case Kind::GUARD_DRINK:
                return make(NodeOp::GUARD_DRINK, {{Node::ITEMS, items(asks_.drinks)}},
                            Holds::TAKEN);
            case Kind::FILTERED:
                return make(NodeOp::FILTERED_BAG, {{Node::ITEMS, items(asks_.filtered)}},
                            Holds::TAKEN);
            case Kind::STARTER:
                return make(NodeOp::STARTER,
                            {{Node::WHO, asks_.starter_who}, {Node::VALUE, asks_.starter}},
                            Holds::FELL);
            case Kind::VOLATILE:
                return make(NodeOp::VOLATILE_TEST, {{Node::NAME, asks_.volatile_name}},
                            Holds::TAKEN);
            case Kind::SCRATCH:
                return make(
                    NodeOp::SCRATCH_TEST,
                    {{Node::ADDRESS, asks_.scratch_address}, {Node::VALUE, asks_.scratch_value}},
                    Holds::FELL);
            case Kind::ZUMBREL: {
                const NodePtr node =
                    make(NodeOp::ZUMBREL_TEST, {{Node::WHAT, asks_.zumbrel}},
                         asks_.zumbrel == "following" ? Holds::FELL : Holds::TAKEN);
                if (asks_.zumbrel == "happiness") {
                    node->set({Node::BELOW, asks_.below});
                }
                return node;
            }
            default:
                return nullptr;
        }
    }

    /// Several flags are compared with a pattern, or asked whether any is set.
    static Holds asks_equal(const PendingTest& test) {
        return test.all || test.exact.value_or(0) ? Holds::FELL : Holds::TAKEN;
    }

    /// A comparison of numbers asks through the carry which is lower, else whether they are equal.
    std::string_view order() const { return carry_ ? "below" : "exactly"; }
    Holds ordered() const { return carry_ ? Holds::TAKEN : Holds::FELL; }

    static List items(const std::optional<std::vector<int>>& numbers) {
        return numbers ? list_of_numbers(*numbers) : List();
    }

    /// The gift just given tells by itself whether it was taken.
    NodePtr receipt() {
        if (walk_.out.empty() || (walk_.out.back()->op != NodeOp::GIVE_ITEM &&
                                  walk_.out.back()->op != NodeOp::GIVE_MIRELK)) {
            return nullptr;
        }
        NodePtr gift = std::move(walk_.out.back());
        walk_.out.pop_back();
        gift->set_arm(Arm::OK, std::move(taken_));
        gift->set_arm(Arm::FULL, std::move(fell_));
        return gift;
    }

    Walk& walk_;
    const WalkState& state_;
    const TestOperands& asks_;
    NodeList taken_, fell_;
    bool carry_;
};

/// Waits between a test and its conditional belong to both paths, and so does all that happens
/// between YES or NO and a look at the answer.
NodeList take_waits(const WalkState& state, NodeList& out) {
    const auto is_wait = [](const NodePtr& node) { return node->get(Node::AFTER_TEST); };
    auto first = std::ranges::find_if_not(out.rbegin(), out.rend(), is_wait).base();
    if (state.test.kind == Kind::CHOICE && state.asked && state.asked_behind) {
        const auto asked = std::ranges::find(out, state.asked_behind);
        first = asked == out.end() ? first : std::next(asked);
    }
    NodeList waits(first, out.end());
    out.erase(first, out.end());
    for (const NodePtr& node : waits) {
        node->clear(Node::AFTER_TEST);
    }
    return waits;
}

void put_in_front(ScriptNode& node, const NodeList& waits) {
    for (const Arm name : {Arm::THEN, Arm::ELSE, Arm::YES, Arm::NO, Arm::OK, Arm::FULL}) {
        if (const NodeList* arm = node.arm(name)) {
            NodeList nodes;
            for (const NodePtr& wait : waits) {
                nodes.push_back(std::make_shared<ScriptNode>(*wait));
            }
            nodes.insert(nodes.end(), arm->begin(), arm->end());
            node.set_arm(name, std::move(nodes));
        }
    }
}

} // namespace

void set_flags(ScriptNode& node, const PendingTest& test) {
    const std::span<const int> flags = test.flags;
    if (!test.exact.value_or(0)) {
        node.set({Node::FLAG, flags.front()});
        node.set({test.all ? Node::ALL : Node::EITHER, list_of_numbers(flags.subspan(1))});
        return;
    }
    std::vector<int> lit, clear;
    std::size_t next = 0;
    for (int bit = 0; bit < 8; ++bit) {
        if (test.mask >> bit & 1) {
            (*test.exact >> bit & 1 ? lit : clear).push_back(flags[next++]);
        }
    }
    node.set({Node::FLAG, lit.front()});
    node.set({Node::ALL, list_of_numbers(std::span(lit).subspan(1))});
    node.set({Node::CLEAR, list_of_numbers(clear)});
}

bool can_ask(const PendingTest& test, bool carry) {
    switch (test.kind) {
        case Kind::NONE:
        case Kind::NOTHING:
            return false;
        case Kind::FLAGS:
            return !carry;
        case Kind::COINS:
        case Kind::COORD_INDEX:
        case Kind::SAVED_INDEX:
        case Kind::RANDOM:
            return true;
        case Kind::COORD:
            return !carry || !test.about->coord_bit;
        default:
            return carry == (test.kind == Kind::CARRY || test.in_carry);
    }
}

bool asks_random(const PendingTest& test) {
    return test.kind == Kind::RANDOM || test.kind == Kind::RANDOM_BIT;
}

NodePtr test_node(Walk& walk, std::optional<NodeList> taken, std::optional<NodeList> fell,
                  bool carry) {
    const NodeList waits = take_waits(walk.state, walk.out);
    const NodeList unread = {make_node(NodeOp::UNKNOWN)};
    NodePtr node = TestBuilder(walk, taken.value_or(unread), fell.value_or(unread), carry).build();
    if (node && asks_random(walk.state.test) && walk.state.random_rolled) {
        node->set({Node::ROLLED, true});
    }
    if (node) {
        put_in_front(*node, waits);
    }
    return node;
}

} // namespace tavrel::Gen1Translator
