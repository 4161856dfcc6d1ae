/*
 * Recognises routines by their machine code instead of by a known address, and translates what
 * they do as a whole. call_by_shape compares the first bytes of a called routine with a few
 * patterns and hands a match to the function that reads its tables or operands. No value means
 * that no pattern fits, while UNREAD means that one fits but its data cannot be used. The bag
 * filter and the printing of its result are two separate calls, joined by what the first leaves in
 * the walk state.
 */
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// The bytes of a routine, with addresses of the layout. Addresses that the edition lacks match
/// nothing.
class Shape {
public:
    Shape(const WalkContext& context, int routine) : context_(context), routine_(routine) {}

    int byte(int at) const { return context_.byte(routine_ + at); }
    int word(int at) const { return context_.word(routine_ + at); }
    // The position moves on with each code: has(6, ...) with three codes tests bytes 6, 7 and 8.
    bool has(int at, std::initializer_list<int> codes) const {
        return std::ranges::all_of(codes, [&](int code) { return code == byte(at++); });
    }
    // An operand lies behind its opcode, so names(1, ...) tests the address that the instruction
    // at 0 loads.
    bool names(int at, LayoutNumber Places::*place) const {
        return is_at(context_.layout.*place, word(at));
    }

private:
    const WalkContext& context_;
    int routine_;
};

/// Prints the items that another routine has picked from the bag: where, says its first address of
/// the screen.
std::optional<Step> print_filtered(Walk& walk, const Shape& shape, int next) {
    if (!walk.state.asks.filtered) {
        return {};
    }
    // Starts behind the first load, which names the item list and not the screen. The scan goes
    // byte by byte, so a load also needs an operand that is a screen cell.
    for (int at = SCRIPT_LONG_SIZE; at < FILTER_PRINT_SCAN; ++at) {
        const int cell = screen_cell(walk.context, shape.word(at + 1));
        if (shape.byte(at) == SCRIPT_LD_HL && cell >= 0) {
            // With rows of 20 tiles, cell 45 becomes Y 2 and X 5.
            walk.state.filtered_at = Node::row(
                {{Node::Y, cell / SCREEN_WIDTH_TILES}, {Node::X, cell % SCREEN_WIDTH_TILES}});
            return next;
        }
    }
    return UNREAD;
}

/// Picks items from the bag that a list names.
Step filter_bag(Walk& walk, int list, int next) {
    std::vector<int> items;
    // A zero byte ends the list. Nothing is emitted yet: the items wait in the state for
    // print_filtered.
    while (std::ssize(items) < FILTERED_BAG_MAX && walk.context.byte(list) != 0) {
        items.push_back(walk.context.byte(list++));
    }
    if (items.empty()) {
        return UNREAD;
    }
    walk.state.asks.filtered = std::move(items);
    return next;
}

/// Moves whoever talks, by the player's cell: four rows for each object.
Step move_by_cell(Walk& walk, int table, int next) {
    const WalkContext& context = walk.context;
    List rows;
    // The table has no end mark; it ends at the first row whose pointer leads to no movement.
    for (; std::ssize(rows) < ARROW_TILE_MAX; table += ARROW_ROW_SIZE) {
        List moves = movement_list(context, context.word(table + 2));
        if (moves.empty()) {
            break;
        }
        rows.push_back(Node::row({{Node::Y, context.byte(table)},
                                  {Node::X, context.byte(table + 1)},
                                  {Node::MOVES, std::move(moves)}}));
    }
    // Rows are picked by object, so an incomplete group at the end would mean that the table was
    // misread.
    if (rows.empty() || rows.size() % OBJECT_COORD_ROWS != 0) {
        return UNREAD;
    }
    walk.emit(NodeOp::OBJECT_COORD_MOVE, {{Node::OBJECT_FROM, context.layout.sprite_index_wram},
                                          {Node::OBJECT_OFFSET, -1},
                                          {Node::ROWS, std::move(rows)}});
    return next;
}

/// Looks for one item in the bag and takes it.
Step take_from_bag(Walk& walk, const Shape& shape, int next) {
    constexpr int NO_ITEM = 0, LIST_END = 255;
    int item = NO_ITEM;
    bool taken = false;
    for (int at = 0; at < BAG_SCAN_SIZE; ++at) {
        const int code = shape.byte(at), value = shape.byte(at + 1);
        // The first comparison with anything but the end mark of the bag names the item: a test
        // for 255 and then one for 12 gives item 12.
        if (code == SCRIPT_CP_N && item == NO_ITEM && value != LIST_END) {
            item = value;
        }
        // The removal may be a call or a jump at the routine's end.
        taken |= (code == SCRIPT_JP || code == SCRIPT_CALL) &&
                 shape.names(at + 1, &Places::remove_item_from_inventory);
    }
    if (item == NO_ITEM || !taken) {
        return UNREAD;
    }
    walk.emit(NodeOp::TAKE_ITEM, {{Node::ITEM, item}});
    return next;
}

} // namespace

std::optional<Step> call_by_shape(Walk& walk, int target, int next) {
    const Shape shape(walk.context, target);
    const int first = shape.byte(0);
    if (first == SCRIPT_LD_HL) {
        if (shape.names(1, &Places::filtered_bag_items)) {
            return print_filtered(walk, shape, next);
        }
        // Decrementing and swapping the nibbles turns object 3 into 2 and then 32, the start of
        // the third group of four rows with four bytes each. This is also why the node has an
        // object offset of -1.
        if (shape.has(3, {SCRIPT_LD_A_MEM}) && shape.names(4, &Places::sprite_index_wram) &&
            shape.has(6, {SCRIPT_DEC_A, SCRIPT_PREFIX, SCRIPT_SWAP_A})) {
            return move_by_cell(walk, shape.word(1), next);
        }
        if (shape.names(1, &Places::bag_items)) {
            return take_from_bag(walk, shape, next);
        }
    }
    // The instructions take 1, 3, 3 and 3 bytes, so the operand of the last one, the list of
    // wanted items, is at 8.
    if (shape.has(0, {SCRIPT_XOR_A, SCRIPT_LD_MEM_A}) &&
        shape.names(2, &Places::filtered_bag_count) && shape.has(4, {SCRIPT_LD_DE}) &&
        shape.names(5, &Places::filtered_bag_items) && shape.has(7, {SCRIPT_LD_HL})) {
        return filter_bag(walk, shape.word(8), next);
    }
    // The routine saves HL before it loads its own, so the cells come from what the caller had put
    // there.
    if (shape.has(0, {SCRIPT_PUSH_HL, SCRIPT_LD_HL}) && shape.names(2, &Places::card_key_door)) {
        if (!walk.state.hl) {
            return UNREAD;
        }
        walk.emit(NodeOp::CARD_KEY_DOORS, {{Node::CELLS, cell_list(walk.context, walk.state.hl)}});
        return next;
    }
    // Doors that have been opened already are drawn again.
    const int at = first == SCRIPT_LD_HL ? SCRIPT_LONG_SIZE : 0;
    // The short load has only the low byte of its address, so the base of the high RAM is added
    // before comparing.
    if (shape.has(at, {SCRIPT_LDH_A_MEM}) &&
        is_at(walk.context.layout.unlocked_orvex_doors, SCRIPT_HRAM_BASE + shape.byte(at + 1))) {
        return next;
    }
    return {};
}

} // namespace tavrel::Gen1Translator
