/*
 * Tests, counts and changes the flags that scripts use. Event flags and engine flags are told
 * apart by a bool handed to is_flag_set and set_flag; badges are engine flags. Tests end in
 * take_side or take_side_by_count, which choose the branch. A FLAG_TEST can also keep its result
 * in to.run.flag_tests, and a BRANCH with the same SNAPSHOT reads it from there, so the test has
 * to be resolved first.
 */
#include <algorithm>
#include <bit>
#include <cstdint>
#include <utility>

#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// A flag, or one of a row of flags that a byte of memory chooses.
int flag_of(const Resolution& to, const ScriptNode& node) {
    const int flag = node.get(Node::FLAG);
    // The byte is added to the flag: FLAG 40 with a byte of 3 gives flag 43.
    return node.has(Node::INDEX_SOURCE)
               ? flag + scratch_at(to, node.get(Node::INDEX_SOURCE), node.get(Node::INDEX_OFFSET))
               : flag;
}

/// Mods may let a gym leader give another badge.
int badge_granted(const Resolution& to, const ScriptNode& node, int flag) {
    const int badge = badge_of_flag(flag, to.world.quenloe);
    // An engine flag that belongs to no badge comes back unchanged, so the caller need not check
    // what kind it has.
    if (badge < 0) {
        return flag;
    }
    const Record placed = site_of(to, {CheckKind::BADGE}, node, {{"badge", badge}});
    // The placed badge is counted from DURNHOLT_BADGE_FIRST, but gen1_badge_flag counts from 0,
    // hence the subtraction. If that number has no flag, the script's own flag is used.
    const int other = gen1_badge_flag(small_int_of(placed, "badge") - DURNHOLT_BADGE_FIRST);
    return other >= 0 ? other : flag;
}

bool has_badge(const Resolution& to, int badge) {
    return is_flag_set(to, gen1_badge_flag(badge), true);
}

bool condition_holds(const Resolution& to, const ScriptNode& node) {
    // For an engine flag this one flag decides alone; CLEAR, ALL and EITHER are not looked at.
    if (node.get(Node::ENGINE)) {
        return is_flag_set(to, flag_of(to, node), true);
    }
    const auto is_set = [&to](const Value& flag) { return is_flag_set(to, as_small_int(flag)); };
    const bool first = is_flag_set(to, flag_of(to, node));
    // One set flag in CLEAR makes the whole condition fail, whatever the others say.
    if (std::ranges::any_of(node.get(Node::CLEAR), is_set)) {
        return false;
    }
    // ALL takes precedence over EITHER where a node has both. With the first flag clear, ALL fails
    // even if its own flags are set, while one set flag in EITHER is enough. An empty EITHER
    // leaves the first flag to decide.
    return node.has(Node::ALL) ? first && std::ranges::all_of(node.get(Node::ALL), is_set)
                               : first || std::ranges::any_of(node.get(Node::EITHER), is_set);
}

/// Has the answer to a question wait for the one who looks at it.
bool keep_answer(Resolution& to, const ScriptNode& node) {
    const auto question = arm_of(node, Arm::QUESTION);
    // This has to run before the next statement, which reads what the question left in
    // to.run.held.
    const bool asked = resolve(to, question);
    to.run.flag_tests[node.get(Node::SNAPSHOT)] =
        question.empty() ? condition_holds(to, node) : to.run.held;
    return asked;
}

int badge_byte(const Resolution& to) {
    int byte = 0;
    // The badges end at the first number without a flag. Badge n becomes bit n: badges 0 and 2
    // give 1 | 4 = 5.
    for (int badge = 0; gen1_badge_flag(badge) >= 0; ++badge) {
        byte |= int{has_badge(to, badge)} << badge;
    }
    return byte;
}

/// The event flags of a range, with the one behind the last.
std::pair<int, int> flags_of(const ScriptNode& node, int count) {
    // The sum is made in 64 bits so that it cannot overflow an int, and both ends are clamped to
    // the flags that exist. A FIRST of -2 with a count of 5 gives 0 and 3, so flags 0, 1 and 2. A
    // negative count yields an end that is not behind the start, and loops over it do nothing.
    constexpr std::int64_t ALL = Gen1Layout::EVENT_FLAG_BYTES * 8;
    const std::int64_t first = node.get(Node::FIRST);
    return {static_cast<int>(std::clamp<std::int64_t>(first, 0, ALL)),
            static_cast<int>(std::clamp<std::int64_t>(first + count, 0, ALL))};
}

constexpr NodeRow FLAG_NODES[] = {
    {NodeOp::FLAG,
     [](Resolution& to, const ScriptNode& node) {
         const bool engine = node.get(Node::ENGINE);
         const int flag = flag_of(to, node);
         // Only engine flags can stand for a badge, so event flags skip the exchange.
         set_flag(to, engine ? badge_granted(to, node, flag) : flag, node.get(Node::SET), engine);
         return true;
     }},
    {NodeOp::FLAG_RANGE,
     [](Resolution& to, const ScriptNode& node) {
         const auto [first, end] = flags_of(node, node.get(Node::COUNT));
         for (int flag = first; flag < end; ++flag) {
             set_flag(to, flag, node.get(Node::SET));
         }
         return true;
     }},
    {NodeOp::FLAG_TEST, keep_answer},
    {NodeOp::BRANCH,
     [](Resolution& to, const ScriptNode& node) {
         // A kept answer counts even if the flags have changed since it was taken.
         return take_side(to, node,
                          node.has(Node::SNAPSHOT) ? to.run.flag_tests[node.get(Node::SNAPSHOT)]
                                                   : condition_holds(to, node));
     }},
    {NodeOp::BADGE,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, has_badge(to, node.get(Node::BADGE)));
     }},
    {NodeOp::BADGES_BYTE,
     [](Resolution& to, const ScriptNode& node) {
         // Bits outside the mask are ignored: badges 0 and 2 make 5, and with a MASK of 4 and a
         // VALUE of 4 the test holds. Without a mask the lowest eight bits are compared.
         const int mask = node.has(Node::MASK) ? node.get(Node::MASK) : 0xFF;
         return take_side(to, node, (badge_byte(to) & mask) == node.get(Node::VALUE));
     }},
    {NodeOp::BADGE_COUNT,
     [](Resolution& to, const ScriptNode& node) {
         return take_side_by_count(to, node, std::popcount(static_cast<unsigned>(badge_byte(to))),
                                   node.get(Node::COUNT));
     }},
    {NodeOp::DEX_COUNT,
     [](Resolution& to, const ScriptNode& node) {
         return take_side_by_count(to, node, to.state().values().caught_species.size(),
                                   node.get(Node::COUNT));
     }},
    {NodeOp::FLAG_COUNT,
     [](Resolution& to, const ScriptNode& node) {
         // FLAGS is the length of the range here, and COUNT is the number that the set flags are
         // measured against.
         const auto [first, end] = flags_of(node, node.get(Node::FLAGS));
         int set = 0;
         for (int flag = first; flag < end; ++flag) {
             set += int{is_flag_set(to, flag)};
         }
         return take_side_by_count(to, node, set, node.get(Node::COUNT));
     }},
};

} // namespace

std::span<const NodeRow> node_table::flags() {
    return FLAG_NODES;
}

} // namespace tavrel
