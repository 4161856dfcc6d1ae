/*
 * Keeps track of YES/NO questions and of where their answers are still held. ask_yes_no notes that
 * a question was asked and lets A stand for its answer, while the node itself is added later. Each
 * new question overwrites the place of the old answer, so settle_question first looks for
 * registers and saved flags that still depend on it. If there are some and the answer is open, the
 * walk is parted and the calling routine runs again on the paths; otherwise the known answer is
 * written into them.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Registers, and what the stack holds of them, with the answer in them. A is about to be
/// overwritten.
std::vector<Register*> answer_holders(Walk& walk) {
    std::vector<Register*> holders;
    each_register(walk.state, [&](Register& held) {
        // While a menu is open the same place holds a menu row and not an answer, so nothing
        // counts as a holder.
        if (&held != &walk.state.a && !walk.state.menu_open &&
            is_at(walk.context.layout.current_menu_item, held.source)) {
            holders.push_back(&held);
        }
    });
    return holders;
}

/// Visits the flags that the stack holds and that say whether it was YES or NO.
void each_kept_choice(WalkState& state, auto visit) {
    // Each saved pair of A and flags is looked at twice, once for zero and once for carry. The
    // flag is handed over by reference, so that settle_question can fill it in.
    for (Accumulator& saved : state.saved_af) {
        for (const bool carry : {false, true}) {
            const PendingTest& test = saved.asked_by(carry);
            if (test.kind == TestKind::CHOICE && test.in_carry == carry && !saved.known(carry)) {
                visit(test, saved.known(carry));
            }
        }
    }
}

} // namespace

Step ask_yes_no(Walk& walk, int next) {
    const int menu_item = walk.context.layout.current_menu_item;
    WalkState& state = walk.state;
    write_a(state);
    // What registers hold from an open menu is its row. They get a source of their own before the
    // menu counts as closed, or else settle_question would take the row for a YES or NO.
    if (std::exchange(state.menu_open, false)) {
        each_register(state, [&](Register& held) {
            if (is_at(menu_item, held.source)) {
                held.source = SCRIPT_MENU_ROW_SOURCE;
            }
        });
    }
    if (const auto settled = settle_question(walk, ask_yes_no, next)) {
        return *settled;
    }
    state.asked = true;
    // The last node so far marks where the question belongs; null means that nothing came before
    // it.
    state.asked_behind = walk.out.empty() ? nullptr : walk.out.back();
    state.answer.reset();
    write_a(state, Register{.source = menu_item});
    return next;
}

// Adds a choice with two empty arms, for a question whose answer the script has not parted by. It
// goes right behind the node noted when asking: with A and B in the output and the question behind
// A, the result is A, choice, B. Without such a node it goes to the front.
void ask_unheard(Walk& walk) {
    WalkState& state = walk.state;
    if (!state.asked) {
        return;
    }
    const NodePtr question = make_node(NodeOp::CHOICE);
    question->set_arm(Arm::YES, {});
    question->set_arm(Arm::NO, {});
    const auto asked = std::ranges::find(walk.out, state.asked_behind);
    walk.out.insert(asked == walk.out.end() ? walk.out.begin() : std::next(asked), question);
    state.asked = false;
}

// A question with no node after it stays open, as the script may still part by its answer.
void leave_question(Walk& walk) {
    if (!walk.out.empty() && walk.out.back() != walk.state.asked_behind) {
        ask_unheard(walk);
    }
}

bool is_answer_held(Walk& walk) {
    bool held = !answer_holders(walk).empty();
    each_kept_choice(walk.state, [&](const PendingTest&, const auto&) { held = true; });
    return held;
}

std::optional<Step> settle_question(Walk& walk, Step (*routine)(Walk&, int), int next) {
    WalkState& state = walk.state;
    if (!state.answer && is_answer_held(walk)) {
        // Noted before the walk parts, because a routine reached by a jump has to return to its
        // caller's caller. That return is made only if the routine itself went well.
        const bool jumped = walk.context.tail_call;
        return part_by_answer(walk, next - SCRIPT_LONG_SIZE, [=](Walk& path) {
            ask_nothing(path.state); // the routine leaves the flags as it likes
            const Step called = routine(path, next);
            return jumped && called >= 0 ? return_from(path) : called;
        });
    }
    ask_unheard(walk);
    // An empty answer with a holder has been dealt with above, so the answer is known wherever
    // this loop or the next finds something.
    for (Register* held : answer_holders(walk)) {
        held->load(*state.answer);
    }
    each_kept_choice(state, [&](const PendingTest& test, std::optional<bool>& set) {
        // Without inversion, answer 0 sets the zero flag and answer 1 clears it. A test held in
        // the carry is the other way round: 1 sets it and 0 clears it.
        set = (*state.answer == 1) == (test.about->choice_inverted || test.in_carry);
    });
    return {};
}

} // namespace tavrel::Gen1Translator
