/*
 * Keeps the answer to an open question from before a node that would change it. keep_answers looks
 * at the current flags, the saved ones and the registers, and for each question that
 * changes_answer finds touched it puts out a node with a snapshot number, which kept_answer finds
 * again. The same pass updates register copies of the changed byte, and afterwards drops what had
 * been narrowed down about facing and starters. hold_answer and routine_answer share one numbering
 * of made-up sources, by which a register can carry a whole question instead of a byte.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

using Kind = TestKind;

template <typename... Kinds>
constexpr bool is_one_of(Kind kind, Kinds... kinds) {
    return ((kind == kinds) || ...);
}

/// Whether a node can hold the question until somebody looks at the answer. Those that let the
/// player choose can't, and a gift answers by itself.
bool can_wait(Kind kind) {
    return !is_one_of(kind, Kind::NONE, Kind::NOTHING, Kind::CHOICE, Kind::CARRY, Kind::PARTY_MENU,
                      Kind::NAME_ENTRY, Kind::ARROW, Kind::RANDOM, Kind::RANDOM_BIT);
}

bool is_about_flags(Kind kind) {
    return is_one_of(kind, Kind::FLAG, Kind::FLAGS, Kind::INDEXED_FLAG, Kind::BADGES,
                     Kind::BADGE_COUNT, Kind::FLAG_COUNT);
}

bool is_about_bag(Kind kind) {
    return is_one_of(kind, Kind::ITEM, Kind::FILTERED, Kind::GUARD_DRINK);
}

bool is_about_money(Kind kind) {
    return is_one_of(kind, Kind::MONEY, Kind::ANY_MONEY, Kind::SAFARI_ADMISSION);
}

/// Whether a question may find something else behind the node.
bool changes_answer(const LayoutProfile& layout, const ScriptNode& change,
                    const PendingTest& test) {
    const Kind kind = test.kind;
    // The cases below read the operands, so a test without them has to leave here.
    if (!test.about || !can_wait(kind)) {
        return false;
    }
    const TestOperands& about = *test.about;
    switch (change.op) {
        // Flag numbers aren't compared: a change of flag 5 also keeps a question about flag 9.
        case NodeOp::FLAG:
        case NodeOp::FLAG_RANGE:
            return is_about_flags(kind);
        case NodeOp::GIVE_ITEM:
        case NodeOp::TAKE_ITEM:
        case NodeOp::PICK_UP_ITEM:
        case NodeOp::HOLLICKS_AIDE:
            return is_about_bag(kind);
        case NodeOp::SPEND_MONEY:
            return is_about_money(kind);
        case NodeOp::ADD_COINS:
            return kind == Kind::COINS;
        case NodeOp::FACILITY:
            return is_about_bag(kind) || is_about_money(kind) || kind == Kind::COINS;
        case NodeOp::MENU:
            return is_one_of(kind, Kind::MENU_CANCEL, Kind::MENU_ROW, Kind::MENU_ITEM);
        case NodeOp::COORD_LOOKUP:
            return kind == Kind::COORD_INDEX;
        case NodeOp::VOLATILE:
            return kind == Kind::VOLATILE && about.volatile_name == change.get(Node::NAME);
        // One stored byte can matter to three kinds of question: the one about the byte itself,
        // the one about a flag that the byte picks, and the one about who is talking, if it is the
        // sprite index.
        case NodeOp::SCRATCH: {
            const int address = change.get(Node::ADDRESS);
            return (kind == Kind::SCRATCH && about.scratch_address == address) ||
                   (kind == Kind::INDEXED_FLAG && about.flag_action->runtime == address) ||
                   (kind == Kind::TALKING && is_at(layout.sprite_index_wram, address));
        }
        case NodeOp::SET_STARTER:
            return kind == Kind::STARTER && about.starter_who == change.get(Node::WHO);
        case NodeOp::PLAYER_FACING:
            return kind == Kind::FACING;
        case NodeOp::SET_RIDING:
            return kind == Kind::RIDING;
        // A move along either axis can enter or leave one of the listed cells, while a question
        // about a single coordinate depends on its own axis alone.
        case NodeOp::SET_PLAYER_COORD:
            return kind == Kind::COORD_ARRAY ||
                   (kind == Kind::COORD && about.axis == change.get(Node::AXIS));
        case NodeOp::SAVE_COORD_INDEX:
            return kind == Kind::SAVED_INDEX;
        case NodeOp::MAP_TEXT: // whose script may do anything
        case NodeOp::BADGE_GUARDS:
            return true;
        // A node without a case keeps no answers, so a new kind of node that writes something a
        // question reads needs a case above.
        default:
            return false;
    }
}

/// The byte that the node stores, unless it holds flags.
Known stored_byte(const LayoutProfile& layout, const ScriptNode& change) {
    switch (change.op) {
        case NodeOp::SCRATCH:
            return change.get(Node::ADDRESS);
        case NodeOp::SET_STARTER:
            return change.get(Node::WHO) == "rival" ? layout.rival_starter : layout.player_starter;
        case NodeOp::PLAYER_FACING:
            return layout.facing_direction;
        case NodeOp::SET_RIDING:
            return layout.walk_bike_surf_state;
        case NodeOp::SET_PLAYER_COORD:
            return change.get(Node::AXIS) == 0 ? layout.player_y : layout.player_x;
        case NodeOp::SAVE_COORD_INDEX:
            return layout.saved_coord_index;
        default:
            return {};
    }
}

/// A copy of flags keeps its other bits, and a number that is known without the byte stays true.
void mark_copy(const WalkContext& context, const ScriptNode& change, Register& copy) {
    // A copy that is tied to no byte, neither by source nor by runtime, can't go stale.
    if (!copy.source && !copy.runtime) {
        return;
    }
    if (change.op == NodeOp::FLAG || change.op == NodeOp::FLAG_RANGE) {
        // With an index source a byte picks the flag, so all 256 flags from the first one on count
        // as changed.
        constexpr int CHOSEN_BY_A_BYTE = 256;
        const bool range = change.op == NodeOp::FLAG_RANGE;
        const int first = change.get(range ? Node::FIRST : Node::FLAG),
                  count = range                            ? change.get(Node::COUNT)
                          : change.has(Node::INDEX_SOURCE) ? CHOSEN_BY_A_BYTE
                                                           : 1;
        // Marks the bits whose flags lie in the range. With a first flag of 10 and a count of 3, a
        // copy of the second byte of event flags holds flags 8 to 15, so bits 2, 3 and 4 are
        // marked and `changed` gains 0x1C. A source without flags gives -1 for each bit, which
        // lies below the range.
        for (int bit = 0; bit < 8; ++bit) {
            const int flag = change.get(Node::ENGINE) ? engine_flag(context, copy.source, bit)
                                                      : event_flag(context, copy.source, bit);
            // Marks add up over several changes. ask_single_bit won't put a question to the flag
            // once its bit is marked.
            copy.changed |= int{flag >= first && flag < first + count} << bit;
        }
        return;
    }
    const Known stored = stored_byte(context.layout, change);
    if (!stored || (copy.source != stored && copy.runtime != stored)) {
        return;
    }
    // The number or symbol holds on its own, so only the link to the byte is cut; the byte now has
    // another value.
    if (copy.known() || !copy.symbolic.empty()) {
        copy.source.reset();
    } else if (copy.runtime && change.has(Node::FROM) && change.get(Node::FROM) == *stored) {
        // If the script adds 1 to the byte, a copy that stood for the byte plus 3 now stands for
        // the new byte plus 2.
        copy.offset -= change.get(Node::OFFSET); // it was counted on from itself
    } else {
        // The copy's value was to be had from the byte, which holds something else now, so nothing
        // is left of it.
        copy = {};
    }
}

} // namespace

// The snapshots go to the end of walk.out, so this has to run before the change itself is put
// there; behind it they would record the new answer.
void keep_answers(Walk& walk, const ScriptNode& change) {
    WalkState& state = walk.state;
    const auto keep = [&](const PendingTest& test, bool carry) {
        // A question that has a snapshot gets no second one: the first was taken before the first
        // change, and a later one could record an answer that is already spoiled.
        if (changes_answer(walk.context.layout, change, test) && can_ask(test, carry) &&
            !kept_answer(state, test, carry)) {
            const int snapshot = walk.context.snapshots++;
            state.kept_answers.push_back({test.about, carry, snapshot});
            walk.out.push_back(answer_keeper(test, carry, snapshot));
        }
    };
    const auto keep_flags = [&](Accumulator& flags) {
        // Zero and carry may stem from different questions. A flag whose outcome is known needs no
        // snapshot.
        for (const bool carry : {false, true}) {
            if (!flags.known(carry)) {
                keep(flags.asked_by(carry), carry);
            }
        }
    };
    keep_flags(state);
    // Flags that were set aside can still be asked about later, so their questions are kept like
    // the current ones.
    for (Accumulator& saved : state.saved_af) {
        keep_flags(saved);
    }
    each_register(state, [&](Register& copy) {
        // The lookup goes by copy.source, which mark_copy may clear, so it has to come first.
        if (const PendingTest* answer = routine_answer(state, copy)) {
            keep(*answer, false);
        }
        mark_copy(walk.context, change, copy);
    });

    // What was found out before holds no longer.
    const bool text = change.op == NodeOp::MAP_TEXT;
    if (text || change.op == NodeOp::PLAYER_FACING) {
        state.facing_domain = {};
    }
    // MAP_TEXT counts as changing everything and clears both starters; SET_STARTER clears only the
    // one it names.
    if (text || change.op == NodeOp::SET_STARTER) {
        const bool rival = change.get(Node::WHO) == "rival";
        if (text || rival) {
            state.rival_starter_domain = {};
        }
        if (text || !rival) {
            state.player_starter_domain = {};
        }
    }
}

// Sources count down from SCRIPT_ANSWER_SOURCE: the first answer gets that number itself, the
// second one less. The answer is already in the list when its size is read, hence the + 1.
Known hold_answer(WalkState& state, PendingTest test) {
    state.routine_answers.push_back(std::move(test));
    return SCRIPT_ANSWER_SOURCE - static_cast<int>(state.routine_answers.size()) + 1;
}

// Reverses the numbering of hold_answer: a source 2 below SCRIPT_ANSWER_SOURCE is place 2, the
// third answer. A place outside the list gives null. The pointer leads into the state's own list
// and lasts no longer than the entry there.
const PendingTest* routine_answer(const WalkState& state, const Register& held) {
    const int place = SCRIPT_ANSWER_SOURCE - held.source.value_or(0);
    return place >= 0 && place < std::ssize(state.routine_answers)
               ? &state.routine_answers[static_cast<std::size_t>(place)]
               : nullptr;
}

// The same question can have two snapshots, one for zero and one for carry, so both parts have to
// match.
Known kept_answer(const WalkState& state, const PendingTest& test, bool carry) {
    for (const WalkState::KeptAnswer& kept : state.kept_answers) {
        if (kept.about == test.about && kept.carry == carry) {
            return kept.snapshot;
        }
    }
    return {};
}

} // namespace tavrel::Gen1Translator
