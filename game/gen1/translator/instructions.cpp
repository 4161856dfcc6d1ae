/*
 * Follows the game's machine code one instruction at a time without running it. `step` reads the
 * opcode at `pc`, changes the walk's state and gives the address to go on from, or `UNREAD` when
 * too little is known to continue. A register can hold a plain number, an offset from a value
 * known only in play, or merely the address it was loaded from. The flags are kept beside the
 * registers, either as known answers or as questions for a later branch. `read` sorts the opcodes,
 * and `step` wraps it to keep the carry right, so callers should go through `step`.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

constexpr int low(int word) {
    return word & 0xFF;
}
constexpr int high(int word) {
    return word >> 8;
}
constexpr int with_low(int word, int byte) {
    return (word & 0xFF00) | (byte & 0xFF);
}
constexpr int with_high(int word, int byte) {
    return (word & 0xFF) | (byte & 0xFF) << 8;
}

// Between registers

void move_a(const WalkState& state, Register& to) {
    // A copy with a number, or with a relation to one, no longer needs its source. An unknown one
    // keeps it, as the source is then all that tells what it holds; `add_b` recognises a random
    // byte in B that way.
    to = state.a;
    if (to.known() || to.relative()) {
        to.source.reset();
    }
}

// A gets one byte, but the whole pair is remembered as well: with HL at 0x4A30, LD A,L gives 0x30
// and keeps 0x4A30. It has to be noted after `write_a`, which clears it.
Step move_half(Walk& walk, bool upper, int pc) {
    const Known hl = walk.state.hl;
    if (!hl) {
        return UNREAD;
    }
    write_a(walk.state, upper ? high(*hl) : low(*hl));
    walk.state.a_half_of = hl;
    return pc + 1;
}

/// LD H,D and the like: a half of one pair into the same half of the other.
Step copy_half(Known& to, Known from, bool upper, bool needs_both, int pc) {
    // HL may be built up from nothing, with the missing half counted as 0: from a DE of 0x4A30, LD
    // H,D makes 0x4A00 and LD L,E then 0x4A30. For DE as the target both pairs must be known,
    // which is what `needs_both` asks for.
    if (!from || (needs_both && !to)) {
        return UNREAD;
    }
    to = upper ? with_high(to.value_or(0), high(*from)) : with_low(to.value_or(0), low(*from));
    return pc + 1;
}

// Numbers

Step count(Walk& walk, int by, int pc) {
    WalkState& state = walk.state;
    const LayoutProfile& layout = walk.context.layout;
    ask_nothing(state);
    // The relation is kept and only its offset moves. For a value known in play the question
    // whether it is 0 is put by `and_a`; whatever that does to the carry is undone in `step`.
    if (state.a.relative()) {
        Register counted = state.a;
        counted.source.reset();
        counted.offset += by;
        write_a(state, counted);
        return counted.runtime ? and_a(walk, pc) : pc + 1; // it may have become 0
    }
    if (!state.a.known()) {
        if (!is_at(layout.saved_coord_index, state.a.source)) {
            write_a(state); // whatever it has become
            return pc + 1;
        }
        // Counted up or down, after so many times it asks for that number.
        state.a.offset += by;
        // While all steps went down, the number of steps is the number asked for: the second DEC A
        // asks whether the index was 2. After mixed steps the offset decides: two down and one up
        // leave -1, which asks for 1. `write_a` is avoided here, as it would reset the count.
        const bool one_way = ++state.counted == std::abs(state.a.offset);
        state.asks.coord_index = one_way ? state.counted : -state.a.offset & 0xFF;
        ask(state, TestKind::SAVED_INDEX);
        return pc + 1;
    }
    compute_a(state, *state.a.value + by);
    return pc + 1;
}

// Subtraction comes here as a negative number. An offset from a value known in play adds up, so
// adding 3 twice leaves 6; an A with nothing to relate to is forgotten.
Step add(Walk& walk, int number, int pc) {
    WalkState& state = walk.state;
    ask_nothing(state);
    if (is_at(walk.context.layout.rival_starter, state.a.source)) {
        write_a(state, Register{.symbolic = "rival_starter", .offset = number});
    } else if (state.a.runtime) {
        write_a(state, Register{.runtime = state.a.runtime, .offset = state.a.offset + number});
    } else if (state.a.known()) {
        compute_a(state, *state.a.value + number);
    } else {
        write_a(state);
    }
    return pc + SCRIPT_SHORT_SIZE;
}

// Accepts just one case, the sum of two random bytes, and can't go on with any other B.
Step add_b(Walk& walk, int pc) {
    WalkState& state = walk.state;
    if (!holds_random(walk) || !is_at(walk.context.layout.random_add, state.b.source)) {
        return UNREAD;
    }
    ask_nothing(state); // the sum is as random as both
    // A keeps its source but loses any number and offset, so it can still be recognised by where
    // it was loaded from.
    state.a = {.source = state.a.source};
    return pc + 1;
}

Step or_n(Walk& walk, int pc) {
    WalkState& state = walk.state;
    const int bits = walk.context.byte(pc + 1);
    ask_nothing(state);
    if (state.a.known()) {
        // Three cases: a known A is computed, a byte of event flags collects the bits that are
        // set, and anything else is forgotten. In the last two a single bit in the operand already
        // proves that the result isn't 0, while an operand of 0 may leave it open.
        compute_a(state, *state.a.value | bits);
    } else if (event_flag(walk.context, state.a.source, 0) >= 0) {
        state.a.set |= bits;
        state.known_zero = state.a.set != 0 ? std::optional(false) : std::nullopt;
    } else {
        write_a(state); // whatever it has become
        state.known_zero = bits != 0 ? std::optional(false) : std::nullopt;
    }
    return pc + SCRIPT_SHORT_SIZE;
}

// Wraps at 16 bits as the processor does: 0xFFFF plus 1 is 0. It leaves the flags alone, so INC H
// has to set its own.
Step raise(Known& pair, int by, int pc) {
    if (!pair) {
        return UNREAD;
    }
    pair = (*pair + by) & 0xFFFF;
    return pc + 1;
}

// Memory behind HL

Step read_table(Walk& walk, int pc, int forward) {
    WalkState& state = walk.state;
    if (!state.hl) {
        return UNREAD;
    }
    // From the ceiling on, an address is memory whose content depends on play, and `load_memory`
    // deals with it. Below it the byte stands in the ROM and is known now. HL moves on only after
    // the read.
    if (*state.hl >= SCRIPT_CEILING) {
        load_memory(walk, *state.hl);
    } else {
        write_a(state, walk.context.byte(*state.hl));
    }
    *state.hl += forward;
    return pc + 1;
}

// The middle step of fetching a pointer from a table. With HL at 0x5001 and 0x4A there, HL becomes
// 0x4A01; the low byte is stale until LD L,A puts in the one that A fetched before.
Step load_h(Walk& walk, int pc) {
    Known& hl = walk.state.hl;
    if (!hl || *hl >= SCRIPT_CEILING) {
        return UNREAD;
    }
    hl = with_high(*hl, walk.context.byte(*hl));
    return pc + 1;
}

// The one DEC [HL] that is followed: on the offset of a person's sprite, while a path is being
// made. It moves the path's y by one instead of changing memory.
Step lower_memory(Walk& walk, int pc) {
    if (!is_at(walk.context.layout.npc_sprite_offset, walk.state.hl) || !walk.state.path) {
        return UNREAD;
    }
    ask_nothing(walk.state);
    --walk.state.path->y_adjust;
    return pc + 1;
}

// The stack

template <class Entry>
std::optional<Entry> pop(std::vector<Entry>& stack) {
    // An empty stack means that the value was pushed before the walk began, or not at all. The pop
    // methods answer with `UNREAD` or false then, and leave the registers as they were.
    if (stack.empty()) {
        return {};
    }
    const Entry top = std::move(stack.back());
    stack.pop_back();
    return top;
}

// Two things can be missing here. Without an entry the walk ends, but an entry that holds an
// unknown HL is taken back as unknown and the walk goes on.
Step pop_hl(WalkState& state, int pc) {
    const auto top = pop(state.saved_hl);
    if (!top) {
        return UNREAD;
    }
    state.hl = *top;
    state.hl_loaded = true;
    return pc + 1;
}

Step pop_bc(WalkState& state, int pc) {
    const auto top = pop(state.saved_bc);
    if (!top) {
        return UNREAD;
    }
    state.b = top->b;
    state.c = top->c;
    return pc + 1;
}

Step stored(bool ok, int next) {
    return ok ? next : UNREAD;
}

} // namespace

// Puts back the `Accumulator` part of the state, which is also what PUSH AF saves. HL, the other
// registers and the stacks don't change.
bool pop_af(WalkState& state) {
    const auto top = pop(state.saved_af);
    if (top) {
        static_cast<Accumulator&>(state) = *top;
    }
    return top.has_value();
}

// Drops what was true of the old A alone: the pair it was half of, its rotation, its count and the
// question about its being 0. A load changes no flags, so `known_zero` is left to the callers that
// compute. Code that assigns `state.a` directly has to look after these itself.
void write_a(WalkState& state, Register value) {
    state.a = value;
    state.a_half_of.reset();
    state.rotated = 0;
    state.test.and_a = false;
    state.counted = 0;
}

namespace {

Step read(Walk& walk, int pc) {
    WalkContext& context = walk.context;
    WalkState& state = walk.state;
    // Both operands are read ahead, whatever the opcode. For an instruction of one byte they hold
    // bytes of the code behind it and aren't used.
    const int n = context.byte(pc + 1), nn = context.word(pc + 1);
    const int next = pc + 1, behind_n = pc + SCRIPT_SHORT_SIZE, behind_nn = pc + SCRIPT_LONG_SIZE;
    switch (context.byte(pc)) {
        // Values that stand in the code
        case SCRIPT_LD_HL:
            return load_hl(walk, pc);
        case SCRIPT_LD_DE:
            state.de = nn;
            return behind_nn;
        // B and C are kept as two registers with sources of their own, while HL and DE are kept as
        // whole pairs. The high byte goes to B.
        case SCRIPT_LD_BC:
            state.b.load(high(nn));
            state.c.load(low(nn));
            return behind_nn;
        case SCRIPT_LD_B:
            state.b.load(n);
            return behind_n;
        case SCRIPT_LD_C:
            state.c.load(n);
            return behind_n;
        case SCRIPT_LD_A:
            write_a(state, n);
            return behind_n;
        case SCRIPT_LD_D:
            // Asked first, because a longer piece of code that begins with this load may be read
            // as a whole. It then gives its own step.
            if (const auto read = filtered_index(walk, pc)) {
                return *read;
            }
            state.de = with_high(state.de.value_or(0), n);
            return behind_n;
        case SCRIPT_LD_E:
            state.de = with_low(state.de.value_or(0), n);
            return behind_n;

        // Between registers
        case SCRIPT_LD_B_A:
            move_a(state, state.b);
            return next;
        case SCRIPT_LD_C_A:
            move_a(state, state.c);
            return next;
        case SCRIPT_LD_A_B:
            write_a(state, state.b);
            return next;
        case SCRIPT_LD_A_C:
            write_a(state, state.c);
            return next;
        case SCRIPT_LD_A_L:
            return move_half(walk, false, pc);
        case SCRIPT_LD_A_H:
            return move_half(walk, true, pc);
        case SCRIPT_LD_H_D:
            return copy_half(state.hl, state.de, true, false, pc);
        case SCRIPT_LD_L_E:
            return copy_half(state.hl, state.de, false, false, pc);
        case SCRIPT_LD_D_H:
            return copy_half(state.de, state.hl, true, true, pc);
        case SCRIPT_LD_E_L:
            return copy_half(state.de, state.hl, false, true, pc);
        // A pair is known as a whole or not at all, so an unknown A makes all of DE unknown, even
        // if its other half was known.
        case SCRIPT_LD_D_A:
        case SCRIPT_LD_E_A:
            state.de = !state.a.known() ? Known()
                       : context.byte(pc) == SCRIPT_LD_D_A
                           ? with_high(state.de.value_or(0), *state.a.value)
                           : with_low(state.de.value_or(0), *state.a.value);
            return next;
        case SCRIPT_LD_L_A:
            state.hl =
                state.hl && state.a.known() ? Known(with_low(*state.hl, *state.a.value)) : Known();
            return next;
        case SCRIPT_LD_B_L:
        case SCRIPT_DEC_L:
            if (!state.menu_rows) { // where a menu is made as high as its rows need
                return UNREAD;
            }
            state.b.value.reset();
            return next;

        // Memory
        case SCRIPT_LD_A_MEM:
            load_memory(walk, nn);
            return behind_nn;
        case SCRIPT_LDH_A_MEM:
            load_memory(walk, SCRIPT_HRAM_BASE + n);
            return behind_n;
        case SCRIPT_LD_A_HLI:
            // As with LD D, a longer piece of code gets its chance before the plain read from a
            // table.
            if (const auto read = money_fold(walk, pc)) {
                return *read;
            }
            return read_table(walk, pc, 1);
        case SCRIPT_LD_A_HL:
            return read_table(walk, pc, 0);
        case SCRIPT_LD_H_HL:
            return load_h(walk, pc);
        case SCRIPT_LD_MEM_A:
            return stored(store(walk, nn), behind_nn);
        case SCRIPT_LDH_MEM_A:
            return stored(store(walk, SCRIPT_HRAM_BASE + n), behind_n);
        case SCRIPT_LD_HL_A:
            return stored(store(walk, state.hl), next);
        case SCRIPT_LD_HL_N:
            return store_immediate(walk, pc);
        // The store uses HL before it moves on, and a store that is refused leaves HL where it
        // was.
        case SCRIPT_LD_HLI_A:
            return store(walk, state.hl) ? raise(state.hl, 1, pc) : UNREAD;
        case SCRIPT_DEC_HL:
            return lower_memory(walk, pc);

        // Numbers
        case SCRIPT_INC_A:
            return count(walk, 1, pc);
        case SCRIPT_DEC_A:
            return count(walk, -1, pc);
        case SCRIPT_ADD_N:
            return add(walk, n, pc);
        case SCRIPT_SUB_N:
            return add(walk, -n, pc);
        case SCRIPT_DEC_B:
            ask_nothing(state);
            // An unknown B keeps its relation with the offset lowered by one, but gives up its
            // source, which no longer tells what it holds. Whether it is 0 stays open.
            if (!state.b.known()) {
                state.b = {.runtime = state.b.runtime,
                           .symbolic = state.b.symbolic,
                           .offset = state.b.offset - 1};
                return next;
            }
            // Wraps within a byte: 0 becomes 255, and the zero flag is known to be set when 1
            // becomes 0.
            state.b.value = (*state.b.value - 1) & 0xFF;
            state.known_zero = *state.b.value == 0;
            return next;
        case SCRIPT_INC_HL:
            return raise(state.hl, 1, pc);
        case SCRIPT_INC_DE:
            return raise(state.de, 1, pc);
        case SCRIPT_INC_H:
            // One more in H is 256 more in HL. The flag follows H alone: 0xFF30 wraps to 0x0030,
            // which is below 256, so H is 0 whatever L holds.
            if (raise(state.hl, 256, pc) == UNREAD) {
                return UNREAD;
            }
            ask_nothing(state);
            state.known_zero = *state.hl < 256;
            return next;
        case SCRIPT_ADD_HL_DE:
            return state.de ? raise(state.hl, *state.de, pc) : UNREAD;
        case SCRIPT_ADD_B:
        case SCRIPT_ADC_B:
            return add_b(walk, pc);
        case SCRIPT_ADD_A:
        case SCRIPT_RRCA:
            return rotate(walk, pc, context.byte(pc));

        // Logic and comparisons
        case SCRIPT_XOR_A:
            write_a(state, 0);
            compute_a(state, 0);
            return next;
        case SCRIPT_OR_N:
            return or_n(walk, pc);
        case SCRIPT_AND_A:
            return and_a(walk, pc);
        case SCRIPT_AND_N:
            return and_n(walk, pc);
        case SCRIPT_AND_B:
            return and_b(walk, pc);
        case SCRIPT_CP_N:
            return compare(walk, pc, n);
        case SCRIPT_CP_B:
            return compare_b(walk, pc);
        case SCRIPT_CP_C:
            return compare_c(walk, pc);
        case SCRIPT_PREFIX:
            return prefixed(walk, pc);

        // The stack
        case SCRIPT_PUSH_HL:
            state.saved_hl.push_back(state.hl);
            return next;
        case SCRIPT_POP_HL:
            return pop_hl(state, pc);
        case SCRIPT_PUSH_AF:
            state.saved_af.push_back(state);
            return next;
        case SCRIPT_POP_AF:
            return pop_af(state) ? next : UNREAD;
        case SCRIPT_PUSH_BC:
            state.saved_bc.push_back({state.b, state.c});
            return next;
        case SCRIPT_POP_BC:
            return pop_bc(state, pc);

        // Elsewhere
        case SCRIPT_JR:
            // The distance is signed and counts from the byte behind the instruction: at 0x4000 an
            // operand of 0xFE is -2 and leads from 0x4002 back to 0x4000.
            return jump(walk, pc, behind_n + RomFile::signed_byte(n));
        case SCRIPT_JP:
            return jump(walk, pc, nn);
        case SCRIPT_RET:
            return return_from(walk);
        case SCRIPT_CALL:
            return call(walk, pc, nn);
        default:
            return act_if(walk, pc);
    }
}

/// INC, DEC and BIT change only the zero flag.
bool leaves_carry(const WalkContext& context, int pc) {
    // For a prefixed opcode the second byte decides. Only the range from BIT up to RES counts
    // here; shifts and rotations lie below it and may change the carry.
    constexpr std::array COUNTS = {SCRIPT_INC_A, SCRIPT_DEC_A, SCRIPT_DEC_B, SCRIPT_INC_H,
                                   SCRIPT_DEC_HL};
    const int code = context.byte(pc), operation = context.byte(pc + 1);
    return lists(COUNTS, code) ||
           (code == SCRIPT_PREFIX && operation >= SCRIPT_BIT_BASE && operation < SCRIPT_RES_BASE);
}

} // namespace

// Treats the carry in three ways: the logic opcodes clear it, counting and BIT preserve it, and
// for the rest `read` has the last word. An opcode newly handled in `read` may have to be added to
// one of the two lists.
Step step(Walk& walk, int pc) {
    constexpr std::array CLEAR_CARRY = {SCRIPT_AND_A, SCRIPT_AND_N, SCRIPT_AND_B, SCRIPT_OR_N,
                                        SCRIPT_XOR_A};
    if (lists(CLEAR_CARRY, walk.context.byte(pc))) {
        // The carry is cleared after the read, so that a question put by the helpers can't outlast
        // it.
        const Step next = read(walk, pc);
        walk.state.carry_test = {};
        walk.state.known_carry = false;
        return next;
    }
    if (!leaves_carry(walk.context, pc)) {
        return read(walk, pc);
    }
    // Saved before the read, since the helpers may drop every pending question. In CP n, DEC A, JR
    // C the jump still depends on the comparison, and the copy put back afterwards keeps that
    // link.
    const PendingTest carry_test = walk.state.carry_test;
    const std::optional<bool> known_carry = walk.state.known_carry;
    const Step next = read(walk, pc);
    walk.state.carry_test = carry_test;
    walk.state.known_carry = known_carry;
    return next;
}

} // namespace tavrel::Gen1Translator
