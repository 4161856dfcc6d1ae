/*
 * Reads tables of a map from the ROM: lists of cells, the gates of a gym and the routines for a
 * map's states. Cell lists become a question or a lookup node, and gates become replaced blocks
 * that hang on their events. A state table either leads on into the routine of a known state or
 * becomes a node that picks one while the game runs.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/species.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Gates of a gym: x, y, the block of the closed one, unused. Each opens with an event of its own.
constexpr int GYM_GATES = 6, GYM_GATE_ROW_SIZE = 4, GYM_GATE_FIRST_EVENT = 681;
constexpr int GYM_GATE_OPEN_BLOCK = 14;

} // namespace

List cell_list(const WalkContext& context, Known address) {
    List cells;
    if (!address) {
        return cells;
    }
    const RomFile& rom = context.rom;
    // Each pair is y first, then x. Only the place of y is checked for the end mark, and the edge
    // of the ROM stops a list that has none.
    for (int at = context.offset(*address);
         rom.in_bounds(at, MAP_COORD_SIZE) && rom.u8(at) != MAP_COORD_END; at += MAP_COORD_SIZE) {
        cells.push_back(Node::row({{Node::Y, rom.u8(at)}, {Node::X, rom.u8(at + 1)}}));
    }
    return cells;
}

Step ask_cells(Walk& walk, TestKind kind, int next) {
    List cells = cell_list(walk.context, walk.state.hl);
    if (cells.empty()) {
        return UNREAD;
    }
    walk.state.asks.cells = std::move(cells);
    // From now on, a comparison of which_trade asks for the index of the cell that was found.
    walk.state.coord_array = true;
    ask(walk.state, kind, true);
    return next;
}

Step look_up_cell(Walk& walk, int next) {
    List cells = cell_list(walk.context, walk.state.hl);
    if (cells.empty()) {
        return UNREAD;
    }
    walk.emit(NodeOp::COORD_LOOKUP, {{Node::CELLS, std::move(cells)}});
    walk.state.coord_array = true;
    return next;
}

NodeList gym_gates(const WalkContext& context) {
    const LayoutProfile& layout = context.layout;
    const bool at_once = layout.gym_gates_replace > 0; // one view for all of them
    NodeList nodes;
    // Goes from the last gate to the first. Gate 6 reads its row 20 bytes in and belongs to event
    // 686, gate 1 reads the first row and belongs to event 681.
    for (int gate = GYM_GATES; gate >= 1; --gate) {
        const int row = layout.gym_gate_coords + (gate - 1) * GYM_GATE_ROW_SIZE;
        const auto replace = [&](int block) {
            return NodeList{make_node(NodeOp::REPLACE_BLOCK, {{Node::X, context.rom.u8(row)},
                                                              {Node::Y, context.rom.u8(row + 1)},
                                                              {Node::BLOCK, block},
                                                              {Node::REDRAW, !at_once}})};
        };
        nodes.push_back(make_test(NodeOp::BRANCH, {{Node::FLAG, GYM_GATE_FIRST_EVENT + gate - 1}},
                                  replace(GYM_GATE_OPEN_BLOCK), replace(context.rom.u8(row + 2))));
    }
    if (at_once) {
        nodes.push_back(make_node(NodeOp::REDRAW_MAP_VIEW));
    }
    return nodes;
}

Step call_state_table(Walk& walk, Known table, int next) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    if (!table) {
        return UNREAD;
    }
    if (state.a.value && !state.a.source) {
        // The state is known: its routine takes over, and the script ends with it.
        return call_routine(walk, walk.context.bank,
                            walk.context.word(*table + *state.a.value * POINTER_SIZE), ENDED);
    }
    // The position among the bytes that hold the maps' states. Without a source it is -1, which
    // the range check turns away.
    const int byte = state.a.source ? *state.a.source - layout.map_scripts : -1;
    if (layout.map_scripts <= 0 || byte < 0 || byte >= MAP_SCRIPT_BYTES) {
        return UNREAD;
    }
    walk.emit(NodeOp::MAP_SCRIPT_TABLE, {{Node::TABLE, *table}, {Node::BYTE, byte}});
    // A keeps only the place it was read from; a value, mask or offset from before the call is
    // dropped.
    write_a(state, Register{.source = state.a.source});
    state.map_script_returned = true;
    return next;
}

} // namespace tavrel::Gen1Translator
