/*
 * Works out what a script wants to know when it tests the byte in A, and leaves that as the
 * pending question for zero or carry. ask_bit first settles what is already certain, then goes by
 * the source of the byte, and passes the remaining sources to ask_byte or ask_single_bit. These
 * fill state.asks before they call ask, and return false if they recognize nothing, which ask_bit
 * turns into TestKind::NOTHING. event_flag and engine_flag translate an address and a bit into a
 * flag number, with -1 for none.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// A test of the whole byte.
bool ask_byte(const LayoutProfile& layout, WalkState& state, bool in_carry) {
    const Known source = state.a.source;
    // A test of the whole byte asks whether it is zero, so the operands below describe a byte of
    // zero: coordinate 0, no badges, a count of 0.
    TestOperands& asks = state.asks;
    TestKind kind = TestKind::NONE;
    if (is_at(layout.facing_direction, source)) {
        asks.facing = FACING_DOWN;
        kind = TestKind::FACING;
    } else if (is_at(layout.walk_bike_surf_state, source)) {
        kind = TestKind::RIDING;
    } else if (is_at(layout.npc_movement_table, source) ||
               is_at(layout.npc_movement_function, source)) {
        kind = TestKind::MOVEMENT_SCRIPT;
    } else if (is_at(layout.battle_result, source)) {
        asks.outcome = BATTLE_OUTCOME_WON;
        kind = TestKind::BATTLE;
    } else if (const PendingTest* answer = routine_answer(state, state.a)) {
        ask_nothing(state);
        // The register carries a question from hold_answer, and the test takes that over as it
        // stands instead of asking about a byte.
        state.test = *answer;
        return true;
    } else if (is_at(layout.obtained_badges, source) && !(state.a.changed & state.a.mask)) {
        // Reached only while none of the badges left by the mask has changed since the copy was
        // made.
        asks.badges = 0;
        asks.badge_mask = state.a.mask;
        kind = TestKind::BADGES;
    } else if (is_at(layout.saved_coord_index, source)) {
        // The copy is zero when the byte equals minus the offset: an offset of -3, as after
        // subtracting 3, asks for index 3, and an offset of 2 asks for 254.
        asks.coord_index = -state.a.offset & 0xFF;
        kind = TestKind::SAVED_INDEX;
    } else if (is_at(layout.player_y, source) || is_at(layout.player_x, source)) {
        asks.axis = is_at(layout.player_x, source);
        asks.coord = 0;
        asks.coord_bit = false;
        kind = TestKind::COORD;
    } else if (is_at(layout.num_set_bits, source)) {
        asks.number = 0;
        // The byte holds only a number; what was counted is remembered in state.set_bits.
        kind = state.set_bits;
    } else {
        return false;
    }
    ask(state, kind, in_carry);
    return true;
}

/// A test of a single bit.
bool ask_single_bit(const WalkContext& context, WalkState& state, int bit, bool in_carry) {
    const LayoutProfile& layout = context.layout;
    const Known source = state.a.source;
    TestOperands& asks = state.asks;
    TestKind kind = TestKind::NONE;
    if (is_at(layout.random_add, source) || is_at(layout.random_sub, source)) {
        // After masking or shifting, a bit of A need not be the same bit of the random byte any
        // more.
        if (state.a.mask != 0xFF || state.a.shift > 0) {
            return false;
        }
        asks.random_bit = bit;
        kind = TestKind::RANDOM_BIT;
    } else if (is_at(layout.player_y, source) || is_at(layout.player_x, source)) {
        asks.axis = is_at(layout.player_x, source);
        // Here `coord` holds the number of a bit, not a coordinate; coord_bit tells the two apart.
        asks.coord = bit;
        asks.coord_bit = true;
        kind = TestKind::COORD;
    } else if (is_at(layout.zumbrel_spawn_state_flags, source) &&
               (bit == ZUMBREL_SPAWN_STARTER_BIT || bit == ZUMBREL_SPAWN_SURFING_BIT)) {
        asks.zumbrel = bit == ZUMBREL_SPAWN_STARTER_BIT ? "starter" : "surfing";
        kind = TestKind::ZUMBREL;
    } else {
        const int event = event_flag(context, source, bit);
        const int engine = event < 0 ? engine_flag(context, source, bit) : -1;
        if (event < 0 && engine < 0) {
            return false;
        }
        const Register& a = state.a;
        const bool left = (a.mask >> bit & 1) != 0, put_in = (a.set >> bit & 1) != 0;
        // A bit that the script masked out or put in no longer depends on the flag, so the outcome
        // is known. A bit put in gives carry true or zero false, and one masked out gives carry
        // false or zero true. If both happened, the bit put in counts.
        if (!left || put_in) {
            ask_nothing(state);
            (in_carry ? state.known_carry : state.known_zero) = put_in == in_carry;
        } else if (a.changed >> bit & 1) {
            // The flag has changed since it was copied, so asking it now could give another answer
            // than the copy.
            return false;
        } else {
            // At least one of the two is -1, so max picks the flag that was found: event -1 and
            // engine 12 give engine flag 12.
            ask_flag(state, std::max(event, engine), event < 0, in_carry);
        }
        return true;
    }
    ask(state, kind, in_carry);
    return true;
}

} // namespace

void ask_bit(Walk& walk, int bit, bool in_carry) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    TestOperands& asks = state.asks;
    const Known source = state.a.source;
    if (state.a.certain() && bit != WHOLE_BYTE) {
        ask_nothing(state);
        // Carry takes the bit itself and zero its opposite: a value of 5 has bit 2 set, so carry
        // is known as true, or zero as false.
        state.known(in_carry) = ((*state.a.value >> bit & 1) != 0) == in_carry;
        return;
    }
    const std::string_view who =
        source ? script_movement_test(layout, *source, bit) : std::string_view();
    // choose_from_menu leaves A without a source and sets menu_open; a test of the B button's bit
    // then asks whether the menu was cancelled.
    if (state.menu_open && !source && bit == SCRIPT_PAD_B_BIT) {
        ask(state, TestKind::MENU_CANCEL, in_carry);
    } else if (source == SCRIPT_MENU_ROW_SOURCE ||
               (state.menu_open && is_at(layout.current_menu_item, source))) {
        asks.menu_row = 0;
        ask(state, TestKind::MENU_ROW, in_carry);
    } else if (is_at(layout.filtered_bag_count, source)) {
        ask(state, TestKind::FILTERED, in_carry);
    } else if (is_at(layout.current_menu_item, source)) {
        // The branch above has already taken this byte if a menu is open, so here it can only be
        // the answer to a choice. The order of the two matters.
        ask_choice(state, false, in_carry);
    } else if (!who.empty()) {
        asks.movement_who = who;
        asks.movement_remaining.reset();
        ask(state, TestKind::MOVEMENT, in_carry);
    } else if (is_at(layout.item_to_remove, source) && asks.drinks) {
        ask(state, TestKind::GUARD_DRINK, in_carry);
    } else if (bit == WHOLE_BYTE ? !ask_byte(layout, state, in_carry)
                                 : !ask_single_bit(walk.context, state, bit, in_carry)) {
        // The test has overwritten the flag even if nobody knows what it asked, so an earlier
        // question must not stay pending.
        ask(state, TestKind::NOTHING, in_carry);
    }
}

// The byte 2 behind the first one with bit 3 gives flag 19. The end of the range is left out, and
// a layout whose event_flags is 0 finds no flags.
int event_flag(const WalkContext& context, Known address, int bit) {
    const int first = context.layout.event_flags;
    return first > 0 && address && *address >= first && *address < first + EVENT_FLAG_BYTES
               ? (*address - first) * 8 + bit
               : -1;
}

int engine_flag(const WalkContext& context, Known address, int bit) {
    if (!address) {
        return -1;
    }
    // An alias wins over the number that the byte's place in a run would give.
    if (const int alias = script_flag_alias(context.layout, *address, bit); alias >= 0) {
        return alias;
    }
    for (const EngineFlagRun& run : ENGINE_FLAG_BYTES) {
        const int first = place_named(context.layout, run.name);
        if (first > 0 && *address >= first && *address < first + run.bytes) {
            // Each run has its own base, and its bytes count on from there by ENGINE_FLAG_BITS.
            return engine_flag_base(run.name) + (*address - first) * ENGINE_FLAG_BITS + bit;
        }
    }
    return -1;
}

NodePtr flag_node(int flag, bool engine, bool set) {
    NodePtr node = make_node(NodeOp::FLAG, {{Node::FLAG, flag}, {Node::SET, set}});
    if (engine) {
        node->set({Node::ENGINE, true});
    }
    return node;
}

} // namespace tavrel::Gen1Translator
