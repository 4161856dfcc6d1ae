#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// A facing or a starter can only be one of a few values: enough comparisons settle it.

std::vector<int> possible_values(const WalkContext& context, const WalkState& state) {
    std::vector<int> values;
    if (state.test.kind == TestKind::FACING) {
        for (const auto& facing : FACING_STEPS) {
            values.push_back(facing.key);
        }
    } else if (state.test.kind == TestKind::STARTER) {
        const auto starters = script_starters(context.layout.id, state.test.about->starter_who);
        values.assign(starters.begin(), starters.end());
    }
    return values;
}

int compared_value(const WalkState& state) {
    return state.test.kind == TestKind::FACING ? state.test.about->facing
                                               : state.test.about->starter;
}

WalkState::Domain& domain_of(WalkState& state) {
    return state.test.kind == TestKind::FACING ? state.facing_domain : state.starter_domain;
}

/// Whether a comparison finds both equal, as far as former ones tell.
std::optional<bool> settled(const WalkContext& context, WalkState& state) {
    const std::vector<int> values = possible_values(context, state);
    if (values.empty()) {
        return {};
    }
    const WalkState::Domain& domain = domain_of(state);
    const int value = compared_value(state);
    if (domain.fixed) {
        return *domain.fixed == value;
    }
    if (lists(domain.excluded, value) || !lists(values, value)) {
        return false;
    }
    const bool alone = std::ranges::all_of(
        values, [&](int other) { return other == value || lists(domain.excluded, other); });
    return alone ? std::optional(true) : std::nullopt;
}

/// What both paths of a comparison know from now on.
void learn(const WalkContext& context, WalkState& unequal, WalkState& equal) {
    if (!possible_values(context, unequal).empty()) {
        domain_of(unequal).excluded.push_back(compared_value(unequal));
        domain_of(equal).fixed = compared_value(equal);
    }
}

/// Adds the node for both paths, the first being the one of a clear zero flag or a set carry.
bool emit_test(Walk& walk, int pc, std::optional<NodeList> first, std::optional<NodeList> second,
               bool carry) {
    NodePtr node = test_node(walk, std::move(first), std::move(second), carry);
    if (!node) {
        return false;
    }
    walk.out.push_back(std::move(node));
    stamp_sites(walk, walk.out.size() - 1, pc);
    return true;
}

/// Returns from a routine and goes on behind its call.
bool walk_returned(Walk& walk, int depth) {
    const int bank = walk.context.bank;
    const Step next = return_from(walk);
    const bool read = next < 0 ? end_script(walk) : walk_on(walk, next, depth);
    walk.context.bank = bank;
    return read;
}

/// Calls a routine and goes on behind the call.
bool walk_called(Walk& walk, int pc, int target, int depth) {
    const std::size_t before = walk.out.size();
    const Step next = call(walk, pc, target);
    stamp_sites(walk, before, pc);
    switch (next) {
        case UNREAD:
            return false;
        case ENDED:
            return end_script(walk);
        case WALKED:
            return true;
        case PARTED:
            return part_by_outcome(walk, pc);
        default:
            return walk_on(walk, next, depth);
    }
}

} // namespace

bool part_at_jump(Walk& path, int code, int pc) {
    WalkContext& context = path.context;
    WalkState& state = path.state;
    const bool carry = has_key(SCRIPT_CARRY_BRANCHES, code);
    const bool first_jumps = carry ? value_for(SCRIPT_CARRY_BRANCHES, code, false)
                                   : value_for(SCRIPT_BRANCHES, code, false);
    const bool hop = code < SCRIPT_HOP_LIMIT;
    const int behind = pc + (hop ? SCRIPT_SHORT_SIZE : SCRIPT_LONG_SIZE);
    const int target =
        hop ? behind + RomFile::signed_byte(context.byte(pc + 1)) : context.word(pc + 1);
    if (!carry) {
        if (!state.known_zero) {
            state.known_zero = settled(context, state);
        }
        if (state.known_zero) {
            const bool jumps = first_jumps != *state.known_zero;
            state.known_zero.reset();
            return walk_on(path, jumps ? target : behind, path.depth);
        }
    }
    if (!can_ask(state.test, carry)) {
        return refuse(context, pc);
    }
    WalkState first = state, second = state;
    if (!carry) {
        if (state.test.and_a) {
            second.a.value = 0;
            second.a.runtime.reset();
            second.a.symbolic = {};
        }
        learn(context, first, second);
    }
    WalkState& jumping = first_jumps ? first : second;
    WalkState& falling = first_jumps ? second : first;
    auto jumped = walk(context, target, jumping, path.depth + 1);
    auto fell = walk(context, behind, falling, path.depth + 1);
    if (!jumped && !fell) {
        return refuse(context, pc);
    }
    if (!first_jumps) {
        std::swap(jumped, fell);
    }
    return emit_test(path, pc, std::move(jumped), std::move(fell), carry) || refuse(context, pc);
}

bool part_at_return(Walk& path, int code, int pc) {
    WalkState& state = path.state;
    const bool carry = has_key(SCRIPT_RET_CARRY_BRANCHES, code);
    const bool first_returns = carry ? value_for(SCRIPT_RET_CARRY_BRANCHES, code, false)
                                     : value_for(SCRIPT_RET_BRANCHES, code, false);
    if (!carry && state.known_zero) {
        if (first_returns != *state.known_zero) {
            return walk_returned(path, path.depth);
        }
        state.known_zero.reset();
        return walk_on(path, pc + 1, path.depth);
    }
    if (!can_ask(state.test, carry)) {
        return false;
    }
    WalkState going_on = state, returning = state;
    auto fell = walk(path.context, pc + 1, going_on, path.depth + 1);
    NodeList returned;
    Walk back{path.context, returning, returned, path.depth + 1};
    if (!walk_returned(back, path.depth + 1) || !fell) {
        return false;
    }
    return first_returns ? emit_test(path, pc, std::move(returned), std::move(fell), carry)
                         : emit_test(path, pc, std::move(fell), std::move(returned), carry);
}

bool part_at_call(Walk& path, int code, int pc) {
    WalkContext& context = path.context;
    WalkState& state = path.state;
    const int target = context.word(pc + 1), behind = pc + SCRIPT_LONG_SIZE;
    const bool carry = lists(SCRIPT_CARRY_CALLS, code);
    if (!carry && state.known_zero) {
        const bool calls = value_for(SCRIPT_ZERO_CALLS, code, false) != *state.known_zero;
        state.known_zero.reset();
        return calls ? walk_called(path, pc, target, path.depth)
                     : walk_on(path, behind, path.depth);
    }
    if (const std::string_view routine = context.names.calls.name_at(target);
        std::ranges::count(SCRIPT_SILENT_CALLS, routine)) {
        note_skipped(context, pc, routine, "call if");
        ask_nothing(state);
        return walk_on(path, behind, path.depth);
    }
    if (!can_ask(state.test, carry)) {
        return false;
    }
    WalkState calling = state, passing = state;
    const int bank = context.bank;
    NodeList nodes;
    Walk inner{context, calling, nodes, path.depth + 1};
    std::optional<NodeList> called;
    if (walk_called(inner, pc, target, path.depth + 1)) {
        called = std::move(nodes);
    }
    context.bank = bank;
    auto passed = walk(context, behind, passing, path.depth + 1);
    if (!called && !passed) {
        return false;
    }
    if (!lists(SCRIPT_CALLS_ON_SET, code)) {
        std::swap(called, passed);
    }
    return emit_test(path, pc, std::move(called), std::move(passed), carry);
}

bool part_by_outcome(Walk& path, int pc) {
    WalkContext& context = path.context;
    const bool printer = !path.state.printer_page.empty();
    const NodePtr node =
        printer ? make_node(NodeOp::PRINTER, {{Node::PAGE, path.state.printer_page}})
                : make_node(NodeOp::HOLLICKS_AIDE,
                            {{Node::REQUIREMENT, path.state.aide_requirement.value_or(0)},
                             {Node::ITEM, path.state.aide_item.value_or(0)},
                             {Node::SITE, context.offset(pc)}});
    path.state.printer_page = {};
    // Of the aide, whether the item was taken; of the printer, whether nothing was printed.
    for (const int outcome : {1, 0}) {
        WalkState state = path.state;
        state.aide_outcome = outcome;
        NodeList nodes;
        Walk arm{context, state, nodes, path.depth + 1};
        // A routine that was jumped to returns to the caller's caller.
        const bool read = context.byte(pc) == SCRIPT_JP
                              ? walk_returned(arm, path.depth + 1)
                              : walk_on(arm, pc + SCRIPT_LONG_SIZE, path.depth + 1);
        if (!read) {
            nodes = {make_node(NodeOp::UNKNOWN)};
        }
        const Arm name =
            printer ? (outcome ? Arm::THEN : Arm::ELSE) : (outcome ? Arm::GOT : Arm::OTHER);
        node->set_arm(name, std::move(nodes));
    }
    path.out.push_back(node);
    return true;
}

} // namespace tavrel::Gen1Translator
