/*
 * Gathers what a script draws on the screen and turns it into menu nodes. open_menu_box starts a
 * box and forgets earlier strings, place_string adds strings to it, and choose_from_menu builds
 * the node from them and clears the state for the next box. choose_from_list goes another way: it
 * matches the code behind its call and reads the rows from the ROM. Each step returns UNREAD if
 * what it needs isn't there.
 */
#include "game/core/text.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/layout/species.h"
#include "game/gen1/translator/walk.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// Cells count along the rows of the screen: with 20 tiles to a row, cell 43 is row 2, column 3.
Node::Filled row_of(int cell) {
    return {Node::Y, cell / SCREEN_WIDTH_TILES};
}
Node::Filled column_of(int cell) {
    return {Node::X, cell % SCREEN_WIDTH_TILES};
}

} // namespace

int screen_cell(const WalkContext& context, Known address) {
    const int first = context.layout.tile_map;
    return first > 0 && address && *address >= first &&
                   *address < first + SCREEN_WIDTH_TILES * SCREEN_HEIGHT_TILES
               ? *address - first
               : -1;
}

std::string box_text(const WalkContext& context, Known address) {
    if (!address) {
        return {};
    }
    DecodedText text = Gen1Text::decode_stream(context.rom, context.offset(*address));
    return text.ok ? std::move(text.text) : std::string();
}

Step open_menu_box(Walk& walk, int next) {
    WalkState& state = walk.state;
    const int cell = screen_cell(walk.context, state.hl);
    // HL is the corner of the box, C its width and B its height. Only the height may be unknown;
    // SCRIPT_MENU_SIZED_BY_COUNT then stands in for it.
    if (cell < 0 || !state.c.value) {
        return UNREAD;
    }
    state.menu_box =
        Node::row({row_of(cell),
                   column_of(cell),
                   {Node::WIDTH, *state.c.value},
                   {Node::HEIGHT, state.b.value.value_or(SCRIPT_MENU_SIZED_BY_COUNT)}});
    state.menu_strings.clear();
    state.menu_labels.clear();
    state.menu_rows = false;
    return next;
}

Step place_string(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    WalkState& state = walk.state;
    const int cell = screen_cell(context, state.hl);
    if (!state.menu_box || !state.de || cell < 0) {
        return UNREAD;
    }
    const std::string text =
        Gen1Text::decode(context.rom, context.offset(*state.de), MENU_STRING_MAX);
    List rows;
    // Line breaks come out of the decoder as markers, which have to become newlines before the
    // text can be split.
    for (const std::string& row : split_text(fill_markers(text, {{MENU_ROW_BREAK, "\n"}}), '\n')) {
        rows.push_back(Value(row));
    }
    // The number of rows decides what a string is: one with two breaks has three rows and may hold
    // entries, while a single row is a label.
    List& strings = rows.size() > 1 ? state.menu_strings : state.menu_labels;
    strings.push_back(Node::row({row_of(cell), column_of(cell), {Node::ROWS, rows}}));
    return next;
}

Step choose_from_menu(Walk& walk, int next) {
    WalkState& state = walk.state;
    // Only a filtered menu can do without a string of several rows, since its entries come from
    // the filter.
    if (!state.menu_box || (!state.asks.filtered && state.menu_strings.empty())) {
        return UNREAD;
    }
    const NodePtr menu = make_node(NodeOp::MENU, {{Node::BOX, *state.menu_box}});
    auto further = state.menu_strings.begin(); // columns beside the rows, such as prices
    if (state.asks.filtered) {
        menu->set({Node::FILTER, List(state.asks.filtered->begin(), state.asks.filtered->end())});
        menu->set({Node::ENTRIES_AT, state.filtered_at.value_or(Record())});
    } else {
        // The first string of several rows gives the entries and their place, and `further` moves
        // behind it. In a filtered menu it stays at the start, so all these strings become labels.
        const Record& entries = as_record(*further++);
        menu->set({Node::ENTRIES_AT, Node::row({{Node::Y, Node::read(entries, Node::Y)},
                                                {Node::X, Node::read(entries, Node::X)}})});
        menu->set({Node::ENTRIES, Node::read(entries, Node::ROWS)});
    }
    state.menu_labels.insert(state.menu_labels.end(), further, state.menu_strings.end());
    menu->set({Node::LABELS, state.menu_labels});
    walk.emit(menu);
    state.menu_open = true;
    state.menu_box.reset();
    state.menu_strings.clear();
    state.menu_labels.clear();
    // Together with menu_open, the missing source is how ask_bit recognizes a test of the button
    // that closed the menu.
    write_a(state, Register());
    return next;
}

Step choose_from_list(Walk& walk, int next) {
    // Behind the call: JR C to where the list was left; LD HL,texts; LD A,(item); SUB first item
    constexpr int LOAD_AT = 2, ITEM_AT = 5, SUB_AT = 8;
    const WalkContext& context = walk.context;
    WalkState& state = walk.state;
    // The places follow from the lengths of the instructions: JR takes 2 bytes, and LD HL and LD A
    // take 3 each, which gives 2, 5 and 8.
    if (!state.item_list || context.byte(next) != SCRIPT_JR_CARRY ||
        context.byte(next + LOAD_AT) != SCRIPT_LD_HL ||
        context.byte(next + ITEM_AT) != SCRIPT_LD_A_MEM ||
        context.byte(next + SUB_AT) != SCRIPT_SUB_N) {
        return UNREAD;
    }
    const int texts = context.word(next + LOAD_AT + 1), first = context.byte(next + SUB_AT + 1);
    // The list begins with its count, and the items follow from place 1 on.
    const int count = context.byte(*state.item_list);
    if (count < 1 || count > LIST_MENU_MAX) {
        return UNREAD;
    }
    List rows;
    for (int row = 1; row <= count; ++row) {
        // The text pointers start with the one for `first`, so item first + 2 uses the third, 4
        // bytes in. An item below `first` has no pointer; its empty text makes the whole list
        // unread.
        const int item = context.byte(*state.item_list + row);
        const std::string text =
            item < first ? std::string()
                         : box_text(context, context.word(texts + (item - first) * POINTER_SIZE));
        if (text.empty()) {
            return UNREAD;
        }
        rows.push_back(Node::row({{Node::ITEM, item}, {Node::TEXT, text}}));
    }
    // The way out of the list is walked on a copy, so nothing it learns gets into walk.state.
    WalkState left = state;
    const int done = next + SCRIPT_SHORT_SIZE + RomFile::signed_byte(context.byte(next + 1));
    auto nodes = Gen1Translator::walk(walk.context, done, left, walk.depth + 1);
    // The node is put out only after this walk has succeeded, so a failure leaves no half-built
    // list in walk.out.
    if (!nodes) {
        return UNREAD;
    }
    walk.emit(NodeOp::LIST_MENU, {{Node::ROWS, std::move(rows)}});
    walk.out.back()->set_arm(Arm::DONE, std::move(*nodes));
    state.item_list.reset();
    // The script goes on inside the DONE arm, so this walk has nothing left to follow.
    return ENDED;
}

} // namespace tavrel::Gen1Translator
