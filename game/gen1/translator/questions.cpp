#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

Step ask_yes_no(Walk& walk, int next) {
    WalkState& state = walk.state;
    ask_unheard(walk);
    state.menu_open = false;
    state.asked = true;
    state.asked_behind = walk.out.empty() ? nullptr : walk.out.back();
    state.answer.reset();
    write_a(state, Register{.source = walk.context.layout.current_menu_item});
    return next;
}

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

void leave_question(Walk& walk) {
    if (!walk.out.empty() && walk.out.back() != walk.state.asked_behind) {
        ask_unheard(walk);
    }
}

} // namespace tavrel::Gen1Translator
