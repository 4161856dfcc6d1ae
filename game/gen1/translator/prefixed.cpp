/*
 * Reads the two-byte instructions behind the CB prefix: shifts and swaps of A, and those that
 * test, set or clear one bit. Tests become the pending question that a later conditional jump can
 * part by, and changes to a bit become nodes. prefixed splits the second byte into bit and operand
 * and then goes from special memory to plain flags, so the order of its checks decides what a byte
 * is taken for. Anything that it cannot place ends in UNREAD.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Bits that are always clear when a script asks for them.
bool is_zero_bit(const LayoutProfile& layout, Known address, int bit) {
    // The mask has a bit set for each one that reads as clear: 0x0C covers bits 2 and 3. An
    // address without a row has none.
    const auto bits = std::ranges::find_if(
        SCRIPT_ZERO_BITS, [&](const ByteBits& row) { return is_at(layout.*row.byte, address); });
    return bits != SCRIPT_ZERO_BITS.end() && (bits->mask >> bit & 1) != 0;
}

// Gives an empty name when the bit is not volatile, which is what prefixed tests for.
std::string_view volatile_name(const LayoutProfile& layout, Known address, int bit) {
    for (const VolatileBit& row : SCRIPT_VOLATILE_BITS) {
        if (is_at(layout.*row.byte, address) && row.bit == bit) {
            return row.name;
        }
    }
    return {};
}

// Goes by the source of A, so a caller that asks about another byte has to put its address there
// first. A bit that is always clear needs no question, as the result is already known.
void ask_flag_bit(Walk& walk, int bit) {
    if (is_zero_bit(walk.context.layout, walk.state.a.source, bit)) {
        ask_nothing(walk.state);
        walk.state.known_zero = true;
    } else {
        ask_bit(walk, bit);
    }
}

// A known 5 becomes 2 with the carry set, the carry being taken from the value before the shift. A
// random number cannot be computed, so the shift is only counted on A. Any other unknown A stops
// the walk.
Step shift(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (state.a.known()) {
        const int value = *state.a.value;
        compute_a(state, value >> 1);
        state.known_carry = (value & 1) != 0;
    } else if (holds_random(walk)) {
        ask_nothing(state);
        ++state.a.shift;
    } else {
        return UNREAD;
    }
    return next;
}

// A known 0x3A becomes 0xA3. An unknown A is not a failure: the plain index of the talking sprite
// becomes the symbol TALKING_SLOT, which aim_path can use, and anything else leaves A blank.
Step swap_halves(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (!state.a.known()) {
        const bool talks =
            state.a.offset == 0 && is_at(walk.context.layout.sprite_index_wram, state.a.runtime);
        write_a(state, talks ? Register{.symbolic = TALKING_SLOT} : Register());
        ask_nothing(state);
        return next;
    }
    const int value = *state.a.value & 0xFF;
    compute_a(state, (value & 15) << 4 | value >> 4);
    return next;
}

} // namespace

// A known value wins over the source, so an A that has been computed no longer counts as random.
bool holds_random(const Walk& walk) {
    const LayoutProfile& layout = walk.context.layout;
    const Register& a = walk.state.a;
    return !a.value && (is_at(layout.random_add, a.source) || is_at(layout.random_sub, a.source));
}

Step prefixed(Walk& walk, int pc) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    const int code = walk.context.byte(pc + 1), next = pc + SCRIPT_SHORT_SIZE;
    // The low three bits name the operand and the next three the bit. 0x56, which tests bit 2 of
    // the byte at HL, gives bit 2 and operand 6.
    const int bit = code >> 3 & 7, operand = code & 7;
    const bool asks = code >= SCRIPT_BIT_BASE && code < SCRIPT_RES_BASE;
    const bool sets = code >= SCRIPT_SET_BASE;
    if (code == SCRIPT_SRL_A) {
        return shift(walk, next);
    }
    if (code == SCRIPT_SWAP_A) {
        return swap_halves(walk, next);
    }
    if (asks && operand == SCRIPT_OPERAND_A) {
        ask_flag_bit(walk, bit);
        return next;
    }
    if (operand != SCRIPT_OPERAND_HL || code < SCRIPT_BIT_BASE) {
        return UNREAD;
    }
    // A test of an unknown byte can be walked past, with a question that says nothing. A change to
    // one cannot, as its effect would be lost.
    if (!state.hl) {
        ask(state, TestKind::NOTHING);
        return asks ? next : UNREAD;
    }
    // Comes before the flag lookups, so that a volatile bit is kept by name and not as a flag.
    if (const std::string_view name = volatile_name(layout, state.hl, bit); !name.empty()) {
        if (asks) {
            state.asks.volatile_name = name;
            ask(state, TestKind::VOLATILE);
        } else {
            walk.emit(NodeOp::VOLATILE, {{Node::NAME, name}, {Node::SET, sets}});
        }
        return next;
    }
    if (is_at(layout.map_script_flags, state.hl)) {
        // Whether the map has just been entered is what the whole walk assumes.
        if (asks) {
            ask_nothing(state);
            // The answer comes from the load mask: with a mask of 0x20, bit 5 reads as set and the
            // other bits as clear. Clearing such a bit emits nothing.
            state.known_zero = (walk.context.load_mask >> bit & 1) == 0;
        } else if (sets) {
            walk.emit(NodeOp::MAP_LOAD_BIT, {{Node::BIT, bit}});
        }
        return next;
    }
    if (asks) {
        // ask_flag_bit looks at A, so A is lent out for the question and put back afterwards; its
        // value survives the test.
        const Register a = state.a;
        state.a = {.source = state.hl}; // the question is about this byte, not about A
        ask_flag_bit(walk, bit);
        state.a = a;
        return next;
    }
    if (sets && bit == SCRIPTED_MOVEMENT_STATE_BIT && is_at(layout.status_flags_5, state.hl)) {
        return start_walk(walk, next);
    }
    // Changes to these bits are skipped without a node, and before the lookup below could refuse
    // them.
    if (script_silent_flag(layout, *state.hl, bit)) {
        return next;
    }
    const int event = event_flag(walk.context, state.hl, bit);
    const int engine = event < 0 ? engine_flag(walk.context, state.hl, bit) : -1;
    if (event < 0 && engine < 0) {
        return UNREAD;
    }
    walk.emit(flag_node(std::max(event, engine), event < 0, sets));
    return next;
}

} // namespace tavrel::Gen1Translator
