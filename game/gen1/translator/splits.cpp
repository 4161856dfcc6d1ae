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
    if (kept_answer(state, state.test, false)) {
        return values; // it was about a value that is gone
    }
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

auto& domain_of(auto& state) {
    return state.test.kind == TestKind::FACING        ? state.facing_domain
           : state.test.about->starter_who == "rival" ? state.rival_starter_domain
                                                      : state.player_starter_domain;
}

/// Whether a comparison finds both equal, as far as former ones tell.
std::optional<bool> settled(const WalkContext& context, const WalkState& state) {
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

/// What the flags are known to be: zero set, or carry set.
std::optional<bool> known_flag(const WalkContext& context, const WalkState& state, bool carry) {
    return carry              ? state.known_carry
           : state.known_zero ? state.known_zero
                              : settled(context, state);
}

/// An arm knows the answer until the next question, also where the stack has kept that.
void learn(const WalkContext& context, WalkState& arm, bool carry, bool set) {
    const PendingTest& test = arm.asked_by(carry);
    arm.known(carry) = set;
    for (Accumulator& saved : arm.saved_af) {
        if (saved.asked_by(carry).asks_as(test)) {
            saved.known(carry) = set;
        }
    }
    arm.random_rolled |= asks_random(test);
    if (test.kind == TestKind::CHOICE) {
        arm.asked = false;
        arm.answer = (carry == set) != test.about->choice_inverted;
    }
    if (carry) {
        return;
    }
    if (set && test.and_a) {
        arm.a.value = 0;
        arm.a.runtime.reset();
        arm.a.symbolic = {};
    }
    if (!possible_values(context, arm).empty()) {
        if (set) {
            domain_of(arm).fixed = compared_value(arm);
        } else {
            domain_of(arm).excluded.push_back(compared_value(arm));
        }
    }
}

/// Reads an arm of a split: what its first instruction does, and all that follows.
std::optional<NodeList> read_arm(const Walk& path, WalkState& state, int pc, const Act& act) {
    NodeList nodes;
    Walk arm{path.context, state, nodes, path.depth + 1};
    const int bank = path.context.bank;
    const Step next = act(arm);
    stamp_sites(arm, 0, pc);
    const bool read = next < 0 ? finish(arm, pc, next) : walk_on(arm, next, arm.depth);
    path.context.bank = bank;
    return read ? std::optional(std::move(nodes)) : std::nullopt;
}

/// Some ask until one says YES. Whoever has said NO very often is not asked again: the path ends,
/// while there is room to read what the others do.
bool asks_on(Walk& path, int at) {
    WalkState& state = path.state;
    WalkState::Question question{at, callers(state)};
    if (path.depth < DEEPEST_WALK / 2 || !std::ranges::count(state.questions, question)) {
        state.questions.push_back(std::move(question));
        return true;
    }
    const auto text = std::ranges::find(path.out.rbegin(), path.out.rend(), NodeOp::TEXT,
                                        [](const NodePtr& node) { return node->op; });
    if (text != path.out.rend()) {
        path.out.erase(std::next(text).base());
    }
    state.asked = false;
    return false;
}

/// Whoever has printed a text goes on behind its code, and knows nothing of what that does only in
/// some cases.
void forget_arms(WalkState& state) {
    state.asked = false;
    state.answer.reset();
    state.last_box.reset();
    state.facing_domain = state.player_starter_domain = state.rival_starter_domain = {};
}

/// Parts by the pending question: one path acts, where its flag is as it says, the other one
/// passes.
Step part(Walk& path, int pc, bool carry, bool if_set, const Act& act, const Act& pass) {
    WalkState& state = path.state;
    const PendingTest& test = state.asked_by(carry);
    if (test.kind != TestKind::CHOICE) {
        leave_question(path);
    } else if (!asks_on(path, path.context.offset(pc))) {
        return ENDED;
    }
    WalkState acting = state, passing = state;
    learn(path.context, acting, carry, if_set);
    learn(path.context, passing, carry, !if_set);
    auto acted = read_arm(path, acting, pc, act);
    auto passed = read_arm(path, passing, pc, pass);
    if (!acted && !passed) {
        return UNREAD;
    }
    if (carry != if_set) {
        std::swap(acted, passed); // in front comes the path of a clear zero flag or a set carry
    }
    NodePtr node = test_node(path, std::move(acted), std::move(passed), carry);
    if (!node) {
        return UNREAD;
    }
    forget_arms(state);
    path.out.push_back(std::move(node));
    stamp_sites(path, path.out.size() - 1, pc); // also a gift that was there before its answer
    return WALKED;
}

bool is_call(int code) {
    return code == SCRIPT_CALL || (code & ~(SCRIPT_IF_SET | SCRIPT_IF_CARRY)) == SCRIPT_CALL_IF;
}

} // namespace

Step act_if(Walk& path, int pc) {
    WalkContext& context = path.context;
    WalkState& state = path.state;
    const int code = context.byte(pc), kind = code & ~(SCRIPT_IF_SET | SCRIPT_IF_CARRY);
    if (!lists(SCRIPT_CONDITIONALS, kind)) {
        return UNREAD;
    }
    const bool carry = (code & SCRIPT_IF_CARRY) != 0, if_set = (code & SCRIPT_IF_SET) != 0;
    const int behind = pc + (kind == SCRIPT_RET_IF  ? 1
                             : kind == SCRIPT_JR_IF ? SCRIPT_SHORT_SIZE
                                                    : SCRIPT_LONG_SIZE);
    const auto act = [=](Walk& walk) {
        switch (kind) {
            case SCRIPT_RET_IF:
                return return_from(walk);
            case SCRIPT_CALL_IF:
                return call(walk, pc, walk.context.word(pc + 1));
            case SCRIPT_JP_IF:
                return jump(walk, pc, walk.context.word(pc + 1));
            default:
                return jump(walk, pc, behind + RomFile::signed_byte(walk.context.byte(pc + 1)));
        }
    };
    if (const auto set = known_flag(context, state, carry)) {
        return *set == if_set ? act(path) : behind;
    }
    if (kind == SCRIPT_CALL_IF) {
        if (const std::string_view routine = context.names.calls.name_at(context.word(pc + 1));
            std::ranges::count(SCRIPT_SILENT_CALLS, routine)) {
            note_skipped(context, pc, routine, "call if");
            ask_nothing(state);
            return behind;
        }
    }
    return can_ask(state.asked_by(carry), carry)
               ? part(path, pc, carry, if_set, act, [=](Walk&) { return behind; })
               : UNREAD;
}

Step part_by_answer(Walk& path, int pc, const Act& go_on) {
    ask_choice(path.state, false);
    return part(path, pc, false, true, go_on, go_on);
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
    ask_unheard(path);
    keep_answers(path, *node);
    // Of the aide, whether the item was taken; of the printer, whether nothing was printed.
    for (const int outcome : {1, 0}) {
        WalkState state = path.state;
        state.aide_outcome = outcome;
        auto nodes = read_arm(path, state, pc, [&](Walk& arm) {
            // A routine that was jumped to returns to the caller's caller.
            return is_call(context.byte(pc)) ? pc + SCRIPT_LONG_SIZE : return_from(arm);
        });
        const Arm name =
            printer ? (outcome ? Arm::THEN : Arm::ELSE) : (outcome ? Arm::GOT : Arm::OTHER);
        node->set_arm(name, std::move(nodes).value_or(NodeList{make_node(NodeOp::UNKNOWN)}));
    }
    forget_arms(path.state);
    path.out.push_back(node);
    return true;
}

} // namespace tavrel::Gen1Translator
