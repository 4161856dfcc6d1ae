/*
 * Turns a pending test of the processor's flags, and the two paths behind its conditional, into
 * one script node with arms. test_node picks the test, cuts the waits shared by both paths off the
 * walk's output, has with_arms build the node, and copies those waits to the front of its arms.
 * question_of maps the kind of test to a node and says which path makes it true; answer_keeper
 * uses the same mapping to store an answer under a snapshot number. can_ask decides whether the
 * zero flag or the carry can answer a test, which question_of does not check itself.
 */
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
    // A pointer to the member that holds the number, so that one loop in question_of serves the
    // whole table.
    int TestOperands::*operand;
    Holds holds;
};
// A comparison sets the zero flag on a match, so most rows hold on the path that falls through:
// FACING with operand 4 is true where the conditional on a clear zero flag is not taken. MONEY is
// FELL as well, because its taken path is the one without enough money.
constexpr NumberTest NUMBER_TESTS[] = {
    // clang-format off
    {Kind::ITEM,       NodeOp::HAS_ITEM,         Node::ITEM,    &TestOperands::asked,        Holds::TAKEN},
    {Kind::MONEY,      NodeOp::HAS_MONEY,        Node::PRICE,   &TestOperands::price,        Holds::FELL},
    {Kind::FACING,     NodeOp::FACING,           Node::FACING,  &TestOperands::facing,       Holds::FELL},
    {Kind::TILESET,    NodeOp::TILESET,          Node::TILESET, &TestOperands::tileset,      Holds::FELL},
    {Kind::WARP_ID,    NodeOp::DESTINATION_WARP, Node::WARP,    &TestOperands::warp,         Holds::FELL},
    {Kind::SERIAL,     NodeOp::SERIAL_STATUS,    Node::STATUS,  &TestOperands::serial,       Holds::FELL},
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
    // A row that leaves this out has its yes on the taken path.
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

// A missing list and an empty one both come out as an empty list.
List items(const std::optional<std::vector<int>>& numbers) {
    return numbers ? list_of_numbers(*numbers) : List();
}

// Writes which flags must be set or clear. The first flag always goes into FLAG and the others
// into a list beside it, so flags must not be empty.
void set_flags(ScriptNode& node, const PendingTest& test) {
    const std::span<const int> flags = test.flags;
    // No pattern and a pattern of zero are treated alike, and test.all alone decides between all
    // flags and any of them. Flags 40, 41 and 42 with all become FLAG 40 and ALL {41, 42}.
    if (!test.exact.value_or(0)) {
        node.set({Node::FLAG, flags.front()});
        node.set({test.all ? Node::ALL : Node::EITHER, list_of_numbers(flags.subspan(1))});
        return;
    }
    std::vector<int> lit, clear;
    std::size_t next = 0;
    // flags holds one entry for each set bit of the mask, lowest bit first, so next moves on only
    // at those bits. With mask 0b0110, pattern 0b0010 and flags {40, 41}, bit 1 puts 40 into lit
    // and bit 2 puts 41 into clear.
    for (int bit = 0; bit < 8; ++bit) {
        if (test.mask >> bit & 1) {
            (*test.exact >> bit & 1 ? lit : clear).push_back(flags[next++]);
        }
    }
    // FLAG names a flag that must be set, so the pattern needs at least one set bit inside the
    // mask.
    node.set({Node::FLAG, lit.front()});
    node.set({Node::ALL, list_of_numbers(std::span(lit).subspan(1))});
    node.set({Node::CLEAR, list_of_numbers(clear)});
}

/// The node that asks a question, still without arms.
struct Question {
    NodePtr node; ///< null when no node asks so
    Holds holds = Holds::TAKEN;
};

// The tables are searched first, so a kind listed there does not reach the switch. The node comes
// back without arms, and the caller must place them by holds.
Question question_of(const PendingTest& test, bool carry) {
    const TestOperands& asks = *test.about;
    const auto make = [](NodeOp op, std::initializer_list<Node::Filled> fields, Holds holds) {
        return Question{make_node(op, fields), holds};
    };
    // A comparison of numbers asks through the carry which is lower, else whether they are equal.
    const std::string_view order = carry ? "below" : "exactly";
    // After a comparison a set carry means lower, so "below" is true on the taken path. Equality
    // sets the zero flag, so "exactly" is true on the path that falls through.
    const Holds ordered = carry ? Holds::TAKEN : Holds::FELL;
    for (const NumberTest& row : NUMBER_TESTS) {
        if (row.kind == test.kind) {
            return make(row.op, {{row.field, asks.*row.operand}}, row.holds);
        }
    }
    for (const PlainTest& row : PLAIN_TESTS) {
        if (row.kind == test.kind) {
            return make(row.op, {}, row.holds);
        }
    }
    switch (test.kind) {
        case Kind::FLAG: {
            const Question branch =
                make(NodeOp::BRANCH, {{Node::FLAG, test.flags.front()}}, Holds::TAKEN);
            // For other flags the field stays absent instead of being set to false.
            if (test.engine) {
                branch.node->set({Node::ENGINE, true});
            }
            return branch;
        }
        case Kind::FLAGS: {
            // Several flags are compared with a pattern, or asked whether any is set.
            const bool equal = test.all || test.exact.value_or(0) != 0;
            // A match with the pattern leaves zero and falls through, while a single set flag is
            // enough for a result that is not zero, which is the taken path.
            const Question branch = make(NodeOp::BRANCH, {}, equal ? Holds::FELL : Holds::TAKEN);
            set_flags(*branch.node, test);
            return branch;
        }
        case Kind::INDEXED_FLAG: {
            const FlagAction& action = *asks.flag_action;
            // The fixed offset is taken out of the flag and stored apart, next to the source of
            // the runtime index. Flag 105 with offset 5 gives FLAG 100 and INDEX_OFFSET 5.
            const Question branch = make(NodeOp::BRANCH,
                                         {{Node::FLAG, action.flag - action.offset},
                                          {Node::INDEX_SOURCE, action.runtime},
                                          {Node::INDEX_OFFSET, action.offset}},
                                         Holds::TAKEN);
            if (action.engine) {
                branch.node->set({Node::ENGINE, true});
            }
            return branch;
        }
        case Kind::BADGES: {
            const Question badges =
                make(NodeOp::BADGES_BYTE, {{Node::VALUE, asks.badges}}, Holds::FELL);
            // A mask of 0xFF keeps the whole byte, so it is not worth a field.
            if (asks.badge_mask != 0xFF) {
                badges.node->set({Node::MASK, asks.badge_mask});
            }
            return badges;
        }
        case Kind::RANDOM: {
            const Question random =
                make(NodeOp::RANDOM, {{carry ? Node::BELOW : Node::VALUE, asks.random}}, ordered);
            // Mask and shift are written together or not at all: a shift of 1 with mask 0xFF still
            // stores both.
            if (asks.random_mask != 0xFF || asks.random_shift > 0) {
                random.node->set({Node::MASK, asks.random_mask});
                random.node->set({Node::SHIFT, asks.random_shift});
            }
            return random;
        }
        case Kind::DEX:
        case Kind::BADGE_COUNT:
        case Kind::FLAG_COUNT: {
            // Falling through is the yes for either flag. Compared with 50, a set carry means
            // fewer than 50, so falling through means at least 50; asked through the zero flag it
            // means exactly 50, which TEST then has to say.
            const Question count = make(test.kind == Kind::DEX           ? NodeOp::DEX_COUNT
                                        : test.kind == Kind::BADGE_COUNT ? NodeOp::BADGE_COUNT
                                                                         : NodeOp::FLAG_COUNT,
                                        {{Node::COUNT, asks.number}}, Holds::FELL);
            // Only this kind must also say which bits were counted: FLAGS of them, starting at
            // FIRST. count_bits works out both numbers.
            if (test.kind == Kind::FLAG_COUNT) {
                count.node->set({Node::FIRST, asks.first_flag});
                count.node->set({Node::FLAGS, asks.flags});
            }
            if (!carry) {
                count.node->set({Node::TEST, "exactly"});
            }
            return count;
        }
        case Kind::COINS:
            // A set carry means too few coins, so the path that falls through has at least that
            // many.
            return make(NodeOp::HAS_COINS,
                        {{Node::COINS, asks.coins}, {Node::TEST, carry ? "at_least" : "exactly"}},
                        Holds::FELL);
        case Kind::ANY_MONEY:
            // An amount that is not zero is the same as having at least 1, and not zero is the
            // taken path.
            return make(NodeOp::HAS_MONEY, {{Node::PRICE, 1}}, Holds::TAKEN);
        case Kind::SAFARI_ADMISSION:
            return make(NodeOp::SAFARI_ADMISSION, {{Node::KIND, asks.safari_admission}},
                        Holds::FELL);
        case Kind::TILE:
            return make(NodeOp::SCREEN_TILE, {{Node::SCREEN, asks.screen}, {Node::TILE, asks.tile}},
                        Holds::FELL);
        case Kind::COORD:
            // A test of single bits is taken when the bit is set, whatever order says; otherwise
            // the coordinate is compared like any other number.
            return make(NodeOp::PLAYER_COORD,
                        {{Node::AXIS, asks.axis},
                         {Node::VALUE, asks.coord},
                         {Node::TEST, asks.coord_bit ? "bit" : order}},
                        asks.coord_bit ? Holds::TAKEN : ordered);
        case Kind::SAVED_INDEX:
        case Kind::COORD_INDEX:
            return make(
                test.kind == Kind::COORD_INDEX ? NodeOp::COORD_INDEX : NodeOp::SAVED_COORD_INDEX,
                {{Node::INDEX, asks.coord_index}, {Node::TEST, order}}, ordered);
        case Kind::COORD_ARRAY:
        case Kind::BOULDER:
            return make(test.kind == Kind::BOULDER ? NodeOp::BOULDER_ON : NodeOp::PLAYER_IN_ARRAY,
                        {{Node::CELLS, asks.cells}}, Holds::TAKEN);
        case Kind::MOVEMENT:
            // With a number of remaining steps this is a comparison for equality, which falls
            // through on a match. Without one it asks whether the movement still runs, and that
            // yes is the taken path.
            if (asks.movement_remaining) {
                return make(
                    NodeOp::MOVEMENT_RUNNING,
                    {{Node::WHO, asks.movement_who}, {Node::REMAINING, *asks.movement_remaining}},
                    Holds::FELL);
            }
            return make(NodeOp::MOVEMENT_RUNNING, {{Node::WHO, asks.movement_who}}, Holds::TAKEN);
        case Kind::BATTLE:
            return make(NodeOp::BATTLE_OUTCOME, {{Node::OUTCOME, asks.outcome}}, Holds::FELL);
        case Kind::ARROW:
            return make(NodeOp::ARROW_MOVEMENT, {{Node::CELLS, asks.arrows.value_or(List())}},
                        Holds::TAKEN);
        case Kind::GUARD_DRINK:
            return make(NodeOp::GUARD_DRINK, {{Node::ITEMS, items(asks.drinks)}}, Holds::TAKEN);
        case Kind::FILTERED:
            return make(NodeOp::FILTERED_BAG, {{Node::ITEMS, items(asks.filtered)}}, Holds::TAKEN);
        case Kind::STARTER:
            return make(NodeOp::STARTER,
                        {{Node::WHO, asks.starter_who}, {Node::VALUE, asks.starter}}, Holds::FELL);
        case Kind::VOLATILE:
            return make(NodeOp::VOLATILE_TEST, {{Node::NAME, asks.volatile_name}}, Holds::TAKEN);
        case Kind::SCRATCH:
            return make(NodeOp::SCRATCH_TEST,
                        {{Node::ADDRESS, asks.scratch_address}, {Node::VALUE, asks.scratch_value}},
                        Holds::FELL);
        case Kind::ZUMBREL: {
            // "following" holds on the path that falls through, the other questions on the taken
            // one.
            const Question zumbrel = make(NodeOp::ZUMBREL_TEST, {{Node::WHAT, asks.zumbrel}},
                                          asks.zumbrel == "following" ? Holds::FELL : Holds::TAKEN);
            if (asks.zumbrel == "happiness") {
                zumbrel.node->set({Node::BELOW, asks.below});
            }
            return zumbrel;
        }
        // CHOICE and CARRY would end up here too, which is why with_arms handles them before it
        // calls question_of.
        default:
            return {};
    }
}

/// The gift just given tells by itself whether it was taken.
NodePtr receipt(NodeList& out, NodeList taken, NodeList fell) {
    // Only the very last node counts, so waits behind the gift must have been cut off before. If
    // it is no gift, the list stays untouched.
    if (out.empty() ||
        (out.back()->op != NodeOp::GIVE_ITEM && out.back()->op != NodeOp::GIVE_MIRELK)) {
        return nullptr;
    }
    // The gift leaves the list and comes back with its arms, so the caller has to append the
    // returned node or the gift is lost. The taken path, a set carry, is the one where the item or
    // creature was received.
    NodePtr gift = std::move(out.back());
    out.pop_back();
    gift->set_arm(Arm::OK, std::move(taken));
    gift->set_arm(Arm::FULL, std::move(fell));
    return gift;
}

// YES is normally the path that falls through and NO the taken one; choice_inverted trades them
// before the arms are set.
NodePtr choice(const WalkState& state, const TestOperands& asks, NodeList taken, NodeList fell) {
    const NodePtr node = make_node(NodeOp::CHOICE);
    if (asks.choice_inverted) {
        std::swap(taken, fell);
    }
    node->set_arm(Arm::YES, std::move(fell));
    node->set_arm(Arm::NO, std::move(taken));
    if (!state.asked) {
        node->set({Node::ANSWERED, true});
    }
    return node;
}

/// A node with both paths as its arms; null when there is none for the question.
NodePtr with_arms(Walk& walk, const PendingTest& test, bool carry, NodeList taken, NodeList fell) {
    // These two kinds have arms of their own instead of THEN and ELSE, and receipt extends a node
    // that is already in the output.
    if (test.kind == Kind::CHOICE) {
        return choice(walk.state, *test.about, std::move(taken), std::move(fell));
    }
    if (test.kind == Kind::CARRY) {
        return receipt(walk.out, std::move(taken), std::move(fell));
    }
    Question question = question_of(test, carry);
    if (question.node) {
        // A kept answer replaces the question with a branch on its snapshot. question.holds stays
        // that of the original question, so the arms land as they would have without the snapshot.
        if (const Known kept = kept_answer(walk.state, test, carry)) {
            question.node = make_node(NodeOp::BRANCH, {{Node::SNAPSHOT, *kept}});
        }
        if (question.holds == Holds::FELL) {
            // THEN must get the path on which the condition holds. For MONEY that is fell, so the
            // two lists trade places.
            std::swap(taken, fell);
        }
        question.node->set_arm(Arm::THEN, std::move(taken));
        question.node->set_arm(Arm::ELSE, std::move(fell));
    }
    return question.node;
}

/// Waits between a test and its conditional belong to both paths, and so does all that happens
/// between YES or NO and a look at the answer.
NodeList take_waits(const WalkState& state, const PendingTest& test, NodeList& out) {
    const auto is_wait = [](const NodePtr& node) { return node->get(Node::AFTER_TEST); };
    // Searching from the back for the first unmarked node, base() gives the position right behind
    // it. For a text followed by two marked delays, first points to the first delay.
    auto first = std::ranges::find_if_not(out.rbegin(), out.rend(), is_wait).base();
    if (test.kind == Kind::CHOICE && state.asked) {
        // For an asked choice the cut lies right behind the node asked_behind, marked or not.
        const auto asked = std::ranges::find(out, state.asked_behind);
        first = asked == out.end() ? out.begin() : std::next(asked); // or before this list begins
    }
    NodeList waits(first, out.end());
    out.erase(first, out.end());
    for (const NodePtr& node : waits) {
        // The mark has served its purpose once the waits are cut out, and must not tie them to
        // another test.
        node->clear(Node::AFTER_TEST);
    }
    return waits;
}

void put_in_front(ScriptNode& node, const NodeList& waits) {
    for (const Arm name : {Arm::THEN, Arm::ELSE, Arm::YES, Arm::NO, Arm::OK, Arm::FULL}) {
        if (const NodeList* arm = node.arm(name)) {
            NodeList nodes;
            for (const NodePtr& wait : waits) {
                // Each arm gets copies, because nodes are shared pointers and a later change in
                // one arm, such as that of bind_own_state, would otherwise show in the other.
                nodes.push_back(std::make_shared<ScriptNode>(*wait));
            }
            nodes.insert(nodes.end(), arm->begin(), arm->end());
            node.set_arm(name, std::move(nodes));
        }
    }
}

} // namespace

// Builds the node that stores an answer for later. It drops question.holds, since with_arms calls
// question_of again when the answer is used. The kind must be one that question_of has a node for.
NodePtr answer_keeper(const PendingTest& test, bool carry, int snapshot) {
    const Question question = question_of(test, carry);
    if (test.kind == Kind::FLAG || test.kind == Kind::FLAGS) {
        // Flag questions are stored directly: the BRANCH node just made is turned into a FLAG_TEST
        // and keeps its flag fields. Other questions go whole into the QUESTION arm.
        question.node->op = NodeOp::FLAG_TEST;
        question.node->set({Node::SNAPSHOT, snapshot});
        question.node->set({Node::ENGINE, test.engine});
        return question.node;
    }
    const NodePtr node = make_node(NodeOp::FLAG_TEST, {{Node::SNAPSHOT, snapshot}});
    node->set_arm(Arm::QUESTION, {question.node});
    return node;
}

// Whether the carry, or else the zero flag, gives a meaningful answer to this test. Kinds that are
// compared with a number can answer through both.
bool can_ask(const PendingTest& test, bool carry) {
    switch (test.kind) {
        case Kind::NONE:
        case Kind::NOTHING:
            return false;
        case Kind::FLAGS:
            return !carry;
        case Kind::DEX:
            // Through the zero flag this works only after the bits were counted, which count_bits
            // records in counted.
            return carry || test.about->counted;
        case Kind::BADGE_COUNT:
        case Kind::COINS:
        case Kind::COORD_INDEX:
        case Kind::FLAG_COUNT:
        case Kind::SAVED_INDEX:
        case Kind::RANDOM:
            return true;
        case Kind::COORD:
            // A test of one bit leaves its answer in just one of the two flags, a comparison in
            // both.
            return !test.about->coord_bit || carry == test.in_carry;
        default:
            // The remaining kinds answer through one flag only: the carry for CARRY and for tests
            // marked in_carry, the zero flag for the others.
            return carry == (test.kind == Kind::CARRY || test.in_carry);
    }
}

bool asks_random(const PendingTest& test) {
    return test.kind == Kind::RANDOM || test.kind == Kind::RANDOM_BIT;
}

// A path without a value could not be read and becomes a single UNKNOWN node, while an empty list
// stays empty and means that nothing happens there.
NodePtr test_node(Walk& walk, std::optional<NodeList> taken, std::optional<NodeList> fell,
                  bool carry) {
    const PendingTest& test = walk.state.asked_by(carry);
    // This has to come before with_arms, because receipt looks for the gift at the very end of
    // walk.out.
    const NodeList waits = take_waits(walk.state, test, walk.out);
    const NodeList unread = {make_node(NodeOp::UNKNOWN)};
    NodePtr node = with_arms(walk, test, carry, taken.value_or(unread), fell.value_or(unread));
    if (node && asks_random(test) && walk.state.random_rolled) {
        node->set({Node::ROLLED, true});
    }
    if (node) {
        put_in_front(*node, waits);
    }
    return node;
}

} // namespace tavrel::Gen1Translator
