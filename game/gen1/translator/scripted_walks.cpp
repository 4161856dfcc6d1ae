/*
 * Turns the ways a script moves the player by simulated button presses into walk nodes. A memory
 * fill or a run-length list puts the presses into the walk state, and start_walk joins them with
 * their number into legs of direction and steps. If the start comes before the buttons or their
 * number, it is only noted, and start_awaited_walk makes up for it once both are there. Each step
 * returns the address to go on from, or UNREAD where the state does not tell enough.
 */
#include <algorithm>

#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Buttons behind each other with how often each is pressed; nothing without an end.
std::optional<std::vector<int>> run_lengths(const WalkContext& context, int address) {
    std::vector<int> buttons;
    // The limit is tested before each pair, so a list of exactly SIMULATED_JOYPAD_MAX presses can
    // still reach its end mark, while a longer one leaves the loop and counts as unreadable. An
    // end mark right at the start gives an empty list, not nothing.
    for (int at = context.offset(address);
         context.rom.in_bounds(at, RLE_PAIR_SIZE) && std::ssize(buttons) <= SIMULATED_JOYPAD_MAX;
         at += RLE_PAIR_SIZE) {
        const int button = context.rom.u8(at);
        if (button == RLE_END) {
            return buttons;
        }
        buttons.insert(buttons.end(), static_cast<std::size_t>(context.rom.u8(at + 1)), button);
    }
    return {};
}

/// The first so many buttons as directions with their steps. The handheld presses the last one
/// first. Empty when one of them is no direction.
List legs_of(std::span<const int> buttons, int count) {
    if (count < 1 || count > std::ssize(buttons)) {
        return {};
    }
    struct Leg {
        int direction, steps;
    };
    std::vector<Leg> legs;
    // The count drops before it serves as index, so three buttons are read at 2, 1 and 0. Equal
    // neighbours share a leg: up, up, left becomes one step left, then two steps up.
    while (count-- > 0) {
        const int direction =
            value_for(PAD_DIRECTIONS, buttons[static_cast<std::size_t>(count)], MOVE_NONE);
        if (direction == MOVE_NONE) {
            return {};
        }
        if (legs.empty() || legs.back().direction != direction) {
            legs.push_back({direction, 0});
        }
        ++legs.back().steps;
    }
    List rows;
    for (const Leg& leg : legs) {
        rows.push_back(Node::row({{Node::DIRECTION, leg.direction}, {Node::STEPS, leg.steps}}));
    }
    return rows;
}

/// Buttons may come one by one, in any order, before or behind their number.
bool all_buttons_there(const WalkState& state) {
    if (!state.walk_buffer || !state.walk_steps) {
        return false;
    }
    const std::vector<int>& buttons = *state.walk_buffer;
    const int count = *state.walk_steps;
    // Only the first count places matter; those behind them may still be NOT_YET.
    return count > 0 && count <= std::ssize(buttons) &&
           std::ranges::count(buttons.begin(), buttons.begin() + count, WalkState::NOT_YET) == 0;
}

// The length of this walk is not a fixed number, so its row says 0 steps and the offset kept by
// fill_memory goes along in the node.
Step start_counted_walk(Walk& walk, int next) {
    const WalkState::CountedWalk counted = *walk.state.counted_walk;
    const int direction = value_for(PAD_DIRECTIONS, counted.pad, MOVE_NONE);
    if (direction == MOVE_NONE) {
        return UNREAD;
    }
    walk.emit(NodeOp::WALK,
              {{Node::MOVES, {Node::row({{Node::DIRECTION, direction}, {Node::STEPS, 0}})}},
               {Node::STEPS_OFFSET, counted.offset}});
    walk.state.counted_walk.reset();
    return next;
}

} // namespace

// Reads a fill of BC bytes at HL with the value in A; the target decides what it means. C may be
// relative instead of known, but A and B must be known.
Step fill_memory(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    WalkState& state = walk.state;
    if (!state.a.known() || !state.b.known() || (!state.c.known() && !state.c.relative())) {
        return UNREAD;
    }
    // B = 1 and C = 4 make 260. A relative C leaves 0 here, so the symbolic count has to be
    // handled before the range check further down, which refuses 0.
    const int count = state.c.known() ? *state.b.value * 256 + *state.c.value : 0;
    // Three bytes cover 24 flags, and they count as set for any A other than 0.
    if (const int flag = event_flag(walk.context, state.hl, 0); flag >= 0 && state.c.known()) {
        walk.emit(
            NodeOp::FLAG_RANGE,
            {{Node::FIRST, flag}, {Node::COUNT, count * 8}, {Node::SET, *state.a.value != 0}});
        return next;
    }
    if (is_at(layout.npc_movement_directions_2, state.hl)) {
        return fill_moves(walk, count, next);
    }
    if (!is_at(layout.simulated_joypad_end, state.hl)) {
        return UNREAD;
    }
    if (state.c.symbolic == SCRIPT_SYMBOLIC_COORD_INDEX) {
        state.counted_walk = {*state.a.value, state.c.offset};
        state.c = {};
        return next;
    }
    if (count < 1 || count > SIMULATED_JOYPAD_MAX) {
        return UNREAD;
    }
    state.walk_buffer.emplace(static_cast<std::size_t>(count), *state.a.value);
    return next;
}

// Leaves A at one more than the number of presses: pairs of 2 and 3 presses give 6. DE must point
// below the work RAM, because the list is read from the ROM.
Step decode_run_lengths(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (!is_at(walk.context.layout.simulated_joypad_end, state.hl) || !state.de ||
        *state.de >= SCRIPT_WRAM_BASE) {
        return UNREAD;
    }
    const auto buttons = run_lengths(walk.context, *state.de);
    if (!buttons) {
        return UNREAD;
    }
    state.walk_buffer = buttons;
    write_a(state, static_cast<int>(buttons->size()) + 1);
    return next;
}

// Reads a table of cells, each with a pointer to its run-length list. B and C must have come from
// the player's own cell, and a single unreadable row refuses the whole table.
Step read_arrows(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    WalkState& state = walk.state;
    if (!is_at(context.layout.player_y, state.b.source) ||
        !is_at(context.layout.player_x, state.c.source) || !state.hl) {
        return UNREAD;
    }
    List arrows;
    for (int row = *state.hl;
         std::ssize(arrows) < ARROW_TILE_MAX && context.byte(row) != MAP_COORD_END;
         row += ARROW_ROW_SIZE) {
        const auto buttons = run_lengths(context, context.word(row + 2));
        List legs = buttons ? legs_of(*buttons, static_cast<int>(buttons->size())) : List();
        if (legs.empty()) {
            return UNREAD;
        }
        arrows.push_back(Node::row({{Node::Y, context.byte(row)},
                                    {Node::X, context.byte(row + 1)},
                                    {Node::MOVES, std::move(legs)}}));
    }
    if (arrows.empty()) {
        return UNREAD;
    }
    state.asks.arrows = std::move(arrows);
    write_a(state, Register());
    return next;
}

Step start_walk(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (state.asks.arrows) { // the arrows' node has all walks
        return next;
    }
    if (state.counted_walk) {
        return start_counted_walk(walk, next);
    }
    // OVERDUE says that the buttons are there without their number, AWAITED that the buttons
    // themselves are missing.
    if (!state.walk_buffer || !state.walk_steps) {
        state.walk_start =
            state.walk_buffer ? WalkState::Start::OVERDUE : WalkState::Start::AWAITED;
        return next;
    }
    List legs = legs_of(*state.walk_buffer, *state.walk_steps);
    if (legs.empty()) {
        return UNREAD;
    }
    walk.emit(NodeOp::WALK, {{Node::MOVES, std::move(legs)}});
    // Both go, or the next walk would start with the presses of this one.
    state.walk_buffer.reset();
    state.walk_steps.reset();
    return next;
}

Step start_awaited_walk(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (state.walk_start == WalkState::Start::NONE ||
        !(state.counted_walk || all_buttons_there(state))) {
        return next;
    }
    // Cleared first, so that a noted start is made up for only once.
    state.walk_start = WalkState::Start::NONE;
    return start_walk(walk, next);
}

} // namespace tavrel::Gen1Translator
