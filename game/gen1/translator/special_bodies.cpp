/*
 * Replaces a few whole routines by nodes of their own, because their effect is easier to state
 * than to follow instruction by instruction. special_body picks them by where the code lies and
 * returns nothing for other code or when the expected operands are not found. The song is apart
 * from this: begins_with_song tells where it applies, and sing emits it and says where reading
 * goes on.
 */
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// The ship leaves: its routine first sets the flag that HL leads to.
std::optional<NodeList> leave_harbour(const WalkContext& context, int pc, const WalkState& state) {
    // The second byte of a bit instruction holds the bit number in its bits 3 to 5: 0xD6 gives 2.
    const int flag = event_flag(context, state.hl, context.byte(pc + 1) >> 3 & 7);
    if (flag < 0) {
        return {};
    }
    return NodeList{flag_node(flag, false, true), make_node(NodeOp::SS_CALEDRA_LEAVES)};
}

/// What the routine of the badge guards compares and where their flags lie.
struct Guards {
    Known bits;
    int flags = -1;
    std::vector<int> compared;
};

// Goes from instruction to instruction by their sizes, so that no operand is taken for an opcode,
// and stops at the first opcode without a known size. Of the loads of C the first counts, of the
// flag addresses the last.
Guards scan_guards(const WalkContext& context, int pc) {
    Guards guards;
    for (int at = 0; at < ROUTE23_SCAN;) {
        const int code = context.byte(pc + at), size = value_for(ROUTE23_OPCODE_SIZES, code, 0);
        const int value = context.byte(pc + at + 1);
        if (size == 0) {
            break;
        }
        if (code == SCRIPT_LD_C && !guards.bits) {
            guards.bits = value;
        } else if (code == SCRIPT_LD_HL) {
            if (const int flag = event_flag(context, context.word(pc + at + 1), 0); flag >= 0) {
                guards.flags = flag;
            }
        } else if (code == SCRIPT_CP_N && value != MAP_COORD_END) {
            guards.compared.push_back(value);
        }
        at += size;
    }
    return guards;
}

std::optional<NodeList> badge_guards(const WalkContext& context, int pc) {
    const Guards guards = scan_guards(context, pc);
    if (!guards.bits || guards.flags < 0 || guards.compared.size() < 2) {
        return {};
    }
    List rows;
    const int table = context.word(pc + 1);
    for (int guard = 0; guard < *guards.bits && context.byte(table + guard) != MAP_COORD_END;
         ++guard) {
        // Guards stand in the table in the opposite order of their bits. With 7 bits, guard 0 has
        // bit 6: its flag is the first one plus 6, and its name pointer lies 12 bytes into the
        // table of names.
        const int bit = *guards.bits - guard - 1;
        const int name =
            context.offset(context.rom.u16le(context.layout.route23_badge_texts + 2 * bit));
        rows.push_back(
            Node::row({{Node::Y, context.byte(table + guard)},
                       {Node::TEXT_ID, guard + 1},
                       {Node::FLAG, guards.flags + bit},
                       {Node::BADGE_NAME, Gen1Text::decode(context.rom, name, BADGE_NAME_MAX)}}));
    }
    // The comparisons keep their order in the code, so the first is the Y and the second the X.
    return NodeList{make_node(NodeOp::BADGE_GUARDS, {{Node::ROWS, rows},
                                                     {Node::PAST_Y, guards.compared[0]},
                                                     {Node::PAST_X, guards.compared[1]}})};
}

} // namespace

std::optional<NodeList> special_body(WalkContext& context, int pc, const WalkState& state) {
    const LayoutProfile& layout = context.layout;
    const int at = context.offset(pc);
    // The first place is an address as the processor sees it; the others are offsets in the ROM,
    // which also tell banks apart.
    if (is_at(layout.update_gym_gates, pc) || is_at(layout.update_gym_gates_far, at)) {
        return gym_gates(context);
    }
    if (is_at(layout.ss_caledra_leaves, at)) {
        return leave_harbour(context, pc, state);
    }
    if (is_at(layout.route23_default_script, at)) {
        return badge_guards(context, pc);
    }
    return {};
}

// The layout's places lie one byte before the code, so code at offset 0x1235 belongs to the entry
// 0x1234.
bool begins_with_song(const WalkContext& context, int pc) {
    return std::ranges::any_of(SCRIPT_FIRST_BOX_ROWS, [&](std::string_view text) {
        return is_at(place_named(context.layout, text), context.offset(pc) - 1);
    });
}

Step sing(Walk& walk) {
    walk.context.first_box = false;
    walk.emit(NodeOp::BAWLINET, {{Node::OBJECT, BAWLINET_OBJECT}});
    // What follows lies in the same bank, behind the routine that sings.
    const int tail = walk.context.layout.bawlinet_tail;
    return tail > 0 ? address_of(tail) : ENDED;
}

} // namespace tavrel::Gen1Translator
