/*
 * Follows what the script's machine code does to the flags when it masks, rotates or compares A,
 * and turns it into a question that a later branch can ask. If A is certain, the flags are worked
 * out here and kept in known_zero and known_carry. If not, the place that A was read from decides
 * what is asked: the numbers go into state.asks first, and ask copies them into the pending test.
 * ask clears both known flags, so a known result must be written after it. What no question fits
 * becomes UNREAD or leaves TestKind::NOTHING.
 */
#include <bit>

#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Comparisons of one byte with a number, in the order in which they are tried.
struct ByteQuestion {
    LayoutNumber Places::*place;
    TestKind kind;
    int TestOperands::*operand;
    // Set where the answer is read from the carry flag: below the number instead of equal to it.
    bool in_carry = false;
};
// compare tries these before scratch bytes and event flags. LATER_QUESTIONS come only after every
// other reading of the source has failed.
constexpr ByteQuestion BYTE_QUESTIONS[] = {
    {&Places::obtained_badges, TestKind::BADGES, &TestOperands::badges},
    {&Places::serial_connection_status, TestKind::SERIAL, &TestOperands::serial},
    {&Places::sprite_index_wram, TestKind::TALKING, &TestOperands::talking},
    {&Places::zumbrel_happiness, TestKind::ZUMBREL, &TestOperands::below, true},
};
constexpr ByteQuestion LATER_QUESTIONS[] = {
    {&Places::facing_direction, TestKind::FACING, &TestOperands::facing},
    {&Places::rival_starter, TestKind::STARTER, &TestOperands::starter},
    {&Places::player_starter, TestKind::STARTER, &TestOperands::starter},
    {&Places::cur_map_tileset, TestKind::TILESET, &TestOperands::tileset},
    {&Places::destination_warp_id, TestKind::WARP_ID, &TestOperands::warp},
    {&Places::num_set_bits, TestKind::DEX, &TestOperands::number, true},
};

/// Asks the first question about the byte that A was read from, if there is one.
bool ask_about_byte(Walk& walk, std::span<const ByteQuestion> questions, int value) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    for (const ByteQuestion& question : questions) {
        if (!is_at(layout.*question.place, state.a.source)) {
            continue;
        }
        TestOperands& asks = state.asks;
        asks.*question.operand = value;
        switch (question.kind) {
            case TestKind::BADGES:
                // Badges that have changed since A was read can't be asked about through it, so no
                // question is made.
                if (state.a.changed & state.a.mask) {
                    return false;
                }
                asks.badge_mask = state.a.mask;
                break;
            case TestKind::TALKING:
                --asks.talking; // objects count from 0, their slots from 1
                break;
            case TestKind::ZUMBREL:
                asks.zumbrel = "happiness";
                break;
            case TestKind::STARTER:
                asks.starter_who = question.place == &Places::rival_starter ? "rival" : "player";
                break;
            default:
                break;
        }
        // num_set_bits holds the result of whatever was counted last, so the kind comes from
        // set_bits and not from the table.
        ask(state, question.kind == TestKind::DEX ? state.set_bits : question.kind,
            question.in_carry);
        return true;
    }
    return false;
}

void ask_random(WalkState& state, int value) {
    state.asks.random = value;
    state.asks.random_mask = state.a.mask;
    state.asks.random_shift = state.a.shift;
    ask(state, TestKind::RANDOM);
}

/// The row of a menu, or the answer to YES and NO.
bool compare_menu_item(WalkState& state, int value) {
    // An open menu makes the number a row. Without one it belongs to a YES or NO answer, where
    // only 0 and 1 make sense: 1 asks the inverted question, and 2 is refused.
    const bool row = state.menu_open || state.a.source == SCRIPT_MENU_ROW_SOURCE;
    if (row) {
        state.asks.menu_row = value;
        ask(state, TestKind::MENU_ROW);
    } else if (value <= 1) {
        ask_choice(state, value == 1);
    }
    return row || value <= 1;
}

void ask_scratch(WalkState& state, int address, int value) {
    state.asks.scratch_address = address;
    state.asks.scratch_value = value;
    ask(state, TestKind::SCRATCH);
}

/// Comparisons that the other questions do not know; false for those that nobody can read.
bool ask_about_source(Walk& walk, int value) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    TestOperands& asks = state.asks;
    const Known source = state.a.source;
    if (is_at(layout.saved_coord_index, source) || is_at(layout.item_to_remove, source)) {
        // A was counted on by offset, which is taken off the number instead. With an offset of 1,
        // a comparison with 3 asks for the index 2, and one with 0 asks for 255.
        asks.coord_index = (value - state.a.offset) & 0xFF;
        ask(state, TestKind::SAVED_INDEX);
        if (state.a.offset != 0) {
            state.carry_test = {}; // counted on, a smaller one may have become larger
        }
    } else if (is_at(layout.simulated_joypad_index, source) ||
               is_at(layout.npc_num_scripted_steps, source)) {
        asks.movement_who = is_at(layout.simulated_joypad_index, source) ? MOVEMENT_TEST_PLAYER
                                                                         : MOVEMENT_TEST_OBJECT;
        asks.movement_remaining = value;
        ask(state, TestKind::MOVEMENT);
    } else if (const std::string_view outcome =
                   script_battle_outcome(layout, source.value_or(ABSENT), value);
               !outcome.empty()) {
        asks.outcome = outcome;
        ask(state, TestKind::BATTLE);
    } else if (asks.arrows && value == MAP_COORD_END) {
        ask(state, TestKind::ARROW);
    } else if (source == SCRIPT_MENU_ITEM_SOURCE) {
        asks.menu_item = value;
        ask(state, TestKind::MENU_ITEM);
    } else if (is_at(layout.current_menu_item, source) || source == SCRIPT_MENU_ROW_SOURCE) {
        return compare_menu_item(state, value);
    } else if (const int cell = screen_cell(walk.context, source); cell >= 0) {
        asks.screen = cell;
        asks.tile = value;
        ask(state, TestKind::TILE);
    } else if (is_at(layout.player_y, source) || is_at(layout.player_x, source)) {
        asks.axis = is_at(layout.player_x, source);
        asks.coord = value;
        // asks is kept from one question to the next, so what an earlier one left here has to be
        // cleared.
        asks.coord_bit = false;
        ask(state, TestKind::COORD);
    } else if (is_at(layout.which_trade, source) && state.coord_array) {
        asks.coord_index = value;
        ask(state, TestKind::COORD_INDEX);
    } else {
        return ask_about_byte(walk, LATER_QUESTIONS, value);
    }
    return true;
}

void compare_known(WalkState& state, int value) {
    const int a = *state.a.value;
    // Comes first because it clears the known flags. For an A of 3 and a value of 5, zero is then
    // false and carry true.
    ask_nothing(state);
    state.known_zero = a == value;
    state.known_carry = a < value;
}

/// The bits that a byte can have, where it only holds one of a few values.
int possible_bits(const Walk& walk, Known source) {
    // Facing uses only the bits of FACING_RIGHT, the way of travel the two lowest, and a YES or NO
    // answer the lowest. This lets mask_a see that a mask takes nothing away, or leaves nothing.
    const LayoutProfile& layout = walk.context.layout;
    return is_at(layout.facing_direction, source)                             ? FACING_RIGHT
           : is_at(layout.walk_bike_surf_state, source)                       ? 3
           : is_at(layout.current_menu_item, source) && !walk.state.menu_open ? 1
                                                                              : 0xFF;
}

/// Asks whether the flags that are left in A are these. Those that were put in are known.
void ask_flags(Walk& walk, int value) {
    WalkState& state = walk.state;
    const Register& a = state.a;
    // The bits that still come from the flags; the others are fixed. With a mask of 0b0111 and bit
    // 0 put in, left is 0b0110. Compared with 0b0110, the fixed bit differs, so the result is
    // known to be unequal. Compared with 0b0111, the test asks whether both flags are set, and
    // compared with 0b0011, whether they are exactly 0b0010.
    const int left = a.mask & ~a.set;
    ask_nothing(state);
    if ((value & ~left) != a.set || left == 0) {
        state.known_zero = (value & ~left) == a.set;
        return;
    }
    if (left & a.changed) {
        return; // they were others when A was read
    }
    PendingTest test{.kind = TestKind::FLAGS, .mask = left, .all = (value & left) == left};
    for (int bit = 0; bit < 8; ++bit) {
        if (left >> bit & 1) {
            test.flags.push_back(event_flag(walk.context, a.source, bit));
        }
    }
    if (!test.all) {
        test.exact = value & left;
    }
    ask(state, std::move(test));
}

/// Whether the last question was if any of the flags is set that A holds.
bool has_asked_flags(const Walk& walk) {
    const PendingTest& test = walk.state.test;
    const Register& a = walk.state.a;
    // The kind is checked first because front needs a flag in the list, and ask_flags never makes
    // such a test without one. Flags are listed from the lowest bit up, so the first one belongs
    // to the lowest bit of the mask and shows whether A still comes from the same byte.
    return test.kind == TestKind::FLAGS && !test.all && test.exact == 0 && test.mask == a.mask &&
           a.set == 0 &&
           test.flags.front() ==
               event_flag(walk.context, a.source, std::countr_zero(unsigned(test.mask)));
}

/// Takes bits out of A, and asks whether any is left.
void mask_a(Walk& walk, int mask) {
    WalkState& state = walk.state;
    if (state.a.known()) {
        compute_a(state, *state.a.value & mask);
        return;
    }
    const Known source = state.a.source;
    if (holds_random(walk)) {
        // The mask is kept in the positions before the shift: after a shift by 2, a mask of 0b11
        // keeps the bits 0b1100 of the random byte.
        state.a.mask &= mask << state.a.shift;
        ask_random(state, 0);
        return;
    }
    if (event_flag(walk.context, source, 0) >= 0) {
        state.a.mask &= mask;
        // A bit that was put in and survives the mask makes the result known to be other than
        // zero, whatever the flags are.
        state.a.set &= mask;
        ask_flags(walk, 0);
        return;
    }
    if (is_at(walk.context.layout.obtained_badges, source)) {
        state.a.mask &= mask;
        ask_bit(walk, std::has_single_bit(unsigned(state.a.mask))
                          ? std::countr_zero(unsigned(state.a.mask))
                          : WHOLE_BYTE);
        return;
    }
    if (const int bits = possible_bits(walk, source); (bits & mask) == bits) {
        ask_bit(walk, WHOLE_BYTE); // nothing is taken away
        return;
    }
    // Must come before the two cases below, since it clears known_zero. If several possible bits
    // are left, it stays as it is.
    ask(state, TestKind::NOTHING);
    if ((possible_bits(walk, source) & mask) == 0) {
        state.known_zero = true;
    } else if (std::has_single_bit(unsigned(mask))) {
        ask_bit(walk, std::countr_zero(unsigned(mask)));
    }
    state.a = {}; // a part of the byte: whoever looks at it must not take it for the whole
}

} // namespace

void ask(WalkState& state, PendingTest test) {
    if (test.kind != TestKind::NONE && test.kind != TestKind::NOTHING) {
        // The test gets a copy of its own, so that numbers written to state.asks for the next
        // question don't change one that is still pending.
        test.about = std::make_shared<const TestOperands>(state.asks);
    }
    state.test = state.carry_test = std::move(test);
    state.known_zero.reset();
    state.known_carry.reset();
}

void ask(WalkState& state, TestKind kind, bool in_carry) {
    ask(state, PendingTest{.kind = kind, .in_carry = in_carry});
}

void ask_flag(WalkState& state, int flag, bool engine, bool in_carry) {
    ask(state,
        PendingTest{
            .kind = TestKind::FLAG, .flags = {flag}, .engine = engine, .in_carry = in_carry});
}

void ask_choice(WalkState& state, bool inverted, bool in_carry) {
    if (!state.answer) {
        state.asks.choice_inverted = inverted;
        ask(state, TestKind::CHOICE, in_carry);
        return;
    }
    // The answer is settled already, so the flag is known. An answer of 1 sets carry. It sets zero
    // only when inverted, as in a comparison with 1; in one with 0, zero is false.
    ask_nothing(state);
    (in_carry ? state.known_carry : state.known_zero) =
        (*state.answer == 1) == (inverted || in_carry);
}

void ask_nothing(WalkState& state) {
    ask(state, TestKind::NONE);
}

void compute_a(WalkState& state, int result) {
    // An assumed value gives an assumed result, and its flags stay unknown, so that it decides no
    // branch.
    const bool assumed = state.a.assumed;
    write_a(state, Register{.value = result & 0xFF, .assumed = assumed});
    ask_nothing(state);
    if (!assumed) {
        state.known_zero = *state.a.value == 0;
        // What does not fit into the byte gives the carry: 0x120 leaves 0x20 in A with carry set.
        state.known_carry = result != *state.a.value;
    }
}

Step and_a(Walk& walk, int pc) {
    WalkState& state = walk.state;
    const Register a = state.a;
    if (holds_random(walk)) {
        ask_random(state, 0);
        return pc + 1;
    }
    if (a.certain()) {
        ask_nothing(state);
        state.known_zero = *a.value == 0;
        state.known_carry = false;
        return pc + 1;
    }
    if (event_flag(walk.context, a.source, 0) >= 0) {
        // After a mask, the right question may be pending already. Asking again could lose it,
        // because ask_flags gives up on bits that have changed.
        if (!has_asked_flags(walk)) {
            ask_flags(walk, 0);
        }
        state.test.and_a = true;
        return pc + 1;
    }
    const bool zero = a.source && script_zero_source(walk.context.layout, *a.source);
    if (a.runtime && !zero) {
        // A is the byte plus offset, so it is zero when the byte is minus the offset: with an
        // offset of 1, that is 0xFF.
        ask_scratch(state, *a.runtime, -a.offset & 0xFF);
        return pc + 1;
    }
    ask_bit(walk, WHOLE_BYTE);
    if (zero) {
        state.known_zero = true;
    }
    state.test.and_a = true;
    return pc + 1;
}

Step and_n(Walk& walk, int pc) {
    mask_a(walk, walk.context.byte(pc + 1));
    return pc + SCRIPT_SHORT_SIZE;
}

Step and_b(Walk& walk, int pc) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Register a = state.a, b = state.b;
    const bool answers = routine_answer(state, b) != nullptr;
    // B must come from a known place. Unless B is a routine's answer, A must not come from another
    // place, since no question here covers two bytes.
    if (!b.source || (!answers && a.source && a.source != b.source)) {
        return UNREAD;
    }
    write_a(state, b);
    if (a.certain() && !answers) { // A says which bits are left
        mask_a(walk, *a.value);
        const bool rides = *a.value == 1 && is_at(layout.walk_bike_surf_state, b.source);
        if (!rides) {
            return pc + 1;
        }
        // Masking left only one bit to ask about. With B put back whole, the question below is
        // whether the byte is anything but 0.
        write_a(state, b); // nobody asks a surfer
    }
    ask_bit(walk, WHOLE_BYTE);
    state.test.and_a = true;
    return pc + 1;
}

Step rotate(Walk& walk, int pc, int code) {
    WalkState& state = walk.state;
    const bool doubles = code == SCRIPT_ADD_A;
    if (state.a.known()) {
        const int a = *state.a.value;
        const bool assumed = state.a.assumed;
        // For an A of 2, the right turn gives 0x101, of which compute_a keeps 1 and reports a
        // carry. The bit that was turned out is 0, so the carry is set anew below.
        compute_a(state, doubles ? a * 2 : a >> 1 | a << 7);
        if (!doubles && !assumed) {
            state.known_zero = false; // whatever A holds
            state.known_carry = (a & 1) != 0;
        }
        return pc + 1;
    }
    // Counts right turns upward and doublings downward, while unturned keeps A as it was before
    // the first. Each turn asks about a bit of that value: the third right turn about bit 2, the
    // third doubling about the bit two below the highest.
    const int turned = state.rotated;
    if (turned == 0) {
        state.unturned = state.a;
    }
    const int bit = doubles ? SCRIPT_HIGH_BIT + turned : turned;
    // Turns in both directions, or more of them than the byte has bits, can't be followed. A is
    // then forgotten.
    if (bit < 0 || bit > SCRIPT_HIGH_BIT || (turned != 0 && doubles == (turned > 0))) {
        write_a(state);
        ask(state, TestKind::NOTHING, true);
    } else {
        state.a = state.unturned;
        ask_bit(walk, bit, true);
        write_a(state, holds_random(walk) ? state.a : Register()); // the bits lie elsewhere by now
        state.rotated = doubles ? turned - 1 : turned + 1;
    }
    if (!doubles) {
        // A right turn clears the zero flag, but a doubling sets it by its result. Written last,
        // because asking has reset it.
        state.known_zero = false;
    }
    return pc + 1;
}

Step compare(Walk& walk, int pc, int value) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const Known source = state.a.source;
    const int next = pc + SCRIPT_SHORT_SIZE;
    if (state.a.certain()) {
        compare_known(state, value);
        return next;
    }
    // This byte gets no question: the comparison counts as unequal, whatever the number.
    if (is_at(layout.text_id_hram, source)) {
        ask_nothing(state);
        state.known_zero = false;
        return next;
    }
    if (holds_random(walk)) {
        ask_random(state, value);
        return next;
    }
    if (ask_about_byte(walk, BYTE_QUESTIONS, value)) {
        return next;
    }
    if (state.a.runtime || is_at(layout.rival_starter_ball, source)) {
        ask_scratch(state, state.a.runtime ? *state.a.runtime : *source,
                    (value - state.a.offset) & 0xFF);
        return next;
    }
    if (event_flag(walk.context, source, 0) >= 0) {
        ask_flags(walk, value);
        return next;
    }
    return ask_about_source(walk, value) ? next : UNREAD;
}

Step compare_b(Walk& walk, int pc) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    if (!state.a.value) {
        return UNREAD;
    }
    const bool rival = is_at(layout.rival_starter, state.b.source);
    // Equality reads the same from both sides, so A's number is asked of the byte in B. An assumed
    // A will do here, while the comparison of two numbers below needs both to be certain.
    if (rival || is_at(layout.player_starter, state.b.source)) {
        state.asks.starter_who = rival ? "rival" : "player";
        state.asks.starter = *state.a.value;
        ask(state, TestKind::STARTER);
        return pc + 1;
    }
    if (!state.a.certain() || !state.b.certain()) {
        return UNREAD;
    }
    compare_known(state, *state.b.value);
    return pc + 1;
}

Step compare_c(Walk& walk, int pc) {
    const WalkState& state = walk.state;
    // The order of the conditions keeps compare_menu_item from asking anything unless A is the
    // menu item and C is a known number.
    return is_at(walk.context.layout.current_menu_item, state.a.source) && state.c.known() &&
                   compare_menu_item(walk.state, *state.c.value)
               ? pc + 1
               : UNREAD;
}

} // namespace tavrel::Gen1Translator
