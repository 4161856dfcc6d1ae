/*
 * Turns the printing of texts into nodes, whichever way a script asks for it. print_text does the
 * main work: it emits what the stream says as a box and, where the stream goes over into code,
 * opens a known menu or walks that code. print_shared_text finds its address in a table and hands
 * it to print_text, print_map_text refers to a text by number only, and print_handed_text prints
 * what code behind a text has left in HL. Since walking the code changes the shared walk state,
 * the call stack and the marks for texts are saved around it.
 */
#include "game/core/text.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/help_menus.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/layout/species.h"
#include "game/gen1/translator/map_texts.h"
#include "game/gen1/translator/walk.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/text_filling.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// A box on the screen, with the sums that the script has written for it.
void emit_box(Walk& walk, std::string text, bool prompts = false) {
    // A number shows up in the text as a marker with its buffer's address. Buffers whose sum is
    // negative are passed over, so their markers stay in the text.
    for (std::size_t buffer = 0; buffer < SCRIPT_BCD_BUFFERS.size(); ++buffer) {
        const int value = decimal_value(walk.state.decimals[buffer]);
        if (value >= 0) {
            const int address = place_named(walk.context.layout, SCRIPT_BCD_BUFFERS[buffer]);
            text = fill_number(text, address, value);
        }
    }
    walk.out.push_back(text_node(text, prompts));
    // Kept so that later steps can still reach this box.
    walk.state.last_box = walk.out.back();
}

/// What a row of a help menu answers: a text, or a species. Nothing when it is missing.
std::optional<Value> help_reply(const WalkContext& context, const HelpMenu& menu, int row) {
    const RomFile& rom = context.rom;
    const int replies = context.layout.*menu.replies;
    // For species the place holds code, not a table: the byte after the first one there is the
    // index for row 0, and the row is added to it. A byte of 5 and row 2 look up index 7. Quitting
    // answers 0.
    if (menu.species) {
        const int species = species_of(context, rom.u8(replies + 1) + row);
        return row == menu.quit_row ? std::optional(Value(0))
               : species < 1        ? std::nullopt
                                    : std::optional(Value(species));
    }
    // Checked before the table is read, so quitting needs no pointer of its own.
    if (row == menu.quit_row) {
        return Value("");
    }
    const std::string text =
        Gen1Import::facility_text(rom, Gen1Import::near_target(rom, replies + row * POINTER_SIZE));
    return text.empty() ? std::nullopt : std::optional(Value(text));
}

// Gathers the whole menu before it emits anything, so a reply, text or prompt that is missing
// leaves no half of it behind.
bool print_help_menu(Walk& walk, const HelpMenu& menu) {
    constexpr int LONGEST_COLUMN = 4 * MENU_STRING_MAX;
    const WalkContext& context = walk.context;
    const LayoutProfile& layout = context.layout;
    const std::string text = Gen1Import::facility_text(context.rom, layout.*menu.first_text);
    const std::string prompt = Gen1Import::facility_text(context.rom, layout.*menu.prompt);
    List rows, grid, replies;
    for (const HelpMenuColumn& column : menu.columns) {
        if (!column.text) {
            continue;
        }
        List numbers;
        int y = column.at.y;
        const std::string strings =
            Gen1Import::text_rows(context.rom, layout.*column.text, LONGEST_COLUMN);
        for (const std::string& row : split_text(strings, '\n')) {
            // The row number runs on through the columns: with three rows in the first and two in
            // the second, the second holds rows 3 and 4. The replies are read by this number, and
            // grid keeps which numbers stand in which column.
            std::optional<Value> reply = help_reply(context, menu, static_cast<int>(rows.size()));
            if (!reply) {
                return false;
            }
            replies.push_back(std::move(*reply));
            numbers.push_back(rows.size());
            rows.push_back(Node::row({{Node::TEXT, row},
                                      {Node::AT, {column.at.x, y}},
                                      {Node::CURSOR, {column.cursor, y}}}));
            y += HELP_MENU_ROW_STEP;
        }
        grid.push_back(std::move(numbers));
    }
    // Checked only after the rows, but still before the first node goes out.
    if (text.empty() || prompt.empty()) {
        return false;
    }
    emit_box(walk, text);
    // The replies go under a key that tells their kind, species or texts, as the lists themselves
    // look alike.
    walk.emit(NodeOp::HELP_MENU, {{Node::BOX, Node::row({{Node::X, menu.box.x},
                                                         {Node::Y, menu.box.y},
                                                         {Node::WIDTH, menu.box.width},
                                                         {Node::HEIGHT, menu.box.height}})},
                                  {Node::ROWS, std::move(rows)},
                                  {Node::GRID, std::move(grid)},
                                  {Node::PROMPT, prompt},
                                  {Node::QUIT, {menu.quit_row}},
                                  {menu.species ? Node::VELLDEX : Node::REPLIES, replies}});
    return true;
}

} // namespace

// The marker ends in the address as four upper-case hex digits, so 0xD0A1 is looked for as D0A1.
// The value goes in as plain decimal without padding.
std::string fill_number(std::string_view text, int address, int value) {
    const std::string marker =
        std::string(Gen2TextStream::NUMBER_MARKER) + format_text("%04X", unsigned(address));
    return filled(text, {}, {{marker, std::to_string(value)}});
}

// An unknown address has no code. Otherwise the stream is decoded just to see whether it stops for
// some.
bool has_code(const WalkContext& context, Known address) {
    return address && Gen1Text::decode_stream(context.rom, context.offset(*address)).stop;
}

// Returns false when the text cannot be read. Whatever was loaded into HL counts as used from here
// on.
bool print_text(Walk& walk, int address) {
    const WalkContext& context = walk.context;
    const LayoutProfile& layout = context.layout;
    WalkState& state = walk.state;
    state.hl_loaded = false;
    // A text prepared by an earlier call, such as the happiness texts from call_routine, takes the
    // place of the one at the address, and does so only once.
    if (state.prepared_text) {
        walk.out.push_back(std::move(state.prepared_text));
        state.prepared_text.reset();
        return true;
    }
    const int offset = context.offset(address);
    const DecodedText text = Gen1Text::decode_stream(context.rom, offset);
    // Decoding also fails at a command that opens a facility. That one is fine and becomes a node,
    // with the items for sale if it is a mart; any other failure is passed on as false.
    if (!text.ok) {
        if (text.reason == refusals::TEXT_SCRIPT) {
            walk.emit(NodeOp::FACILITY, {{Node::COMMAND, text.command}});
            if (text.command == TEXT_SCRIPT_MART) {
                walk.out.back()->set({Node::ITEMS, mart_items(context.rom, offset)});
            }
        }
        return text.reason == refusals::TEXT_SCRIPT;
    }
    if (!text.text.empty()) {
        emit_box(walk, text.text, text.prompt);
    }
    // The stream has ended by itself, so there is no code to follow.
    if (!text.stop) {
        return true;
    }
    if (is_at(layout.town_map_text, offset)) {
        walk.emit(NodeOp::TOWN_MAP);
        return true;
    }
    // Known menus are matched by the start of the text, since their code is not walked but rebuilt
    // from its tables.
    for (const HelpMenu& menu : HELP_MENUS) {
        if (is_at(layout.*menu.routine, offset)) {
            return print_help_menu(walk, menu);
        }
    }
    // A return in the text's code ends that code, not the routine which prints it.
    const std::vector<WalkState::Frame> returns = std::exchange(state.returns, {});
    const bool behind_text = std::exchange(state.behind_text, true);
    const bool read = walk_on(walk, address_of(static_cast<int>(text.bytes)), walk.depth + 1);
    // Put back whether or not the code could be read, so that the caller's own returns still work.
    state.returns = returns;
    state.behind_text = behind_text;
    state.hl_loaded = false; // what the code has handed over is said
    ask_nothing(state);
    return read;
}

// Does nothing unless the walk is behind a text and HL has been loaded since the last print. An
// unknown HL is replaced by the ceiling and so fails the range check, and the stream must decode
// before it is tried.
void print_handed_text(Walk& walk) {
    WalkState& state = walk.state;
    const WalkContext& context = walk.context;
    if (!state.behind_text || !state.hl_loaded ||
        state.hl.value_or(SCRIPT_CEILING) >= SCRIPT_CEILING ||
        !Gen1Text::decode_stream(context.rom, context.offset(*state.hl)).ok) {
        return;
    }
    // Printing may fail halfway through the code. The nodes and the state are noted here so that a
    // failed try leaves neither boxes nor changed registers.
    const WalkState before = state;
    const std::size_t nodes = walk.out.size();
    if (!print_text(walk, *state.hl)) { // none of it, then
        walk.out.resize(nodes);
        state = before;
    }
}

Step print_map_text(Walk& walk, int next) {
    WalkState& state = walk.state;
    // The text may ask a question of its own, so a YES or NO that is still held has to be settled
    // first. If that parts the walk, this routine has already run on the parted paths.
    if (const auto settled = settle_question(walk, print_map_text, next)) {
        return *settled;
    }
    // A number known only in the game goes before a fixed one, and is sent as its source and an
    // offset. Both are reset below, so the next call needs a new one.
    if (state.map_text_from) {
        walk.emit(NodeOp::MAP_TEXT,
                  {{Node::FROM, *state.map_text_from}, {Node::OFFSET, state.map_text_offset}});
    } else if (!state.map_text) {
        return UNREAD;
    } else if (state.map_text == TEXT_ZUMBREL_ANIM) {
        walk.emit(NodeOp::ZUMBREL_TALK);
    } else {
        walk.emit(NodeOp::MAP_TEXT, {{Node::TEXT_ID, *state.map_text}});
    }
    state.map_text.reset();
    state.map_text_from.reset();
    state.doubted.insert(walk.context.layout.sprite_index_wram); // now it is whoever has spoken
    state.answer.reset(); // whatever the text has asked, only the game knows it
    return next;
}

Step print_shared_text(Walk& walk, int next) {
    const WalkContext& context = walk.context;
    const LayoutProfile& layout = context.layout;
    // Numbers count from 1, so number 3 reads the table's third row, at twice the row size. An
    // unknown A becomes 0 and is refused by the range check.
    const int number = walk.state.a.value.value_or(0);
    // A is forgotten even when the number turns out to be unusable.
    walk.state.a.value.reset();
    if (number < 1 || number > text_predef_count(layout.id)) {
        return UNREAD;
    }
    const int pointer = context.rom.u16le(layout.text_predefs + (number - 1) * TEXT_PREDEF_SIZE);
    return print_text(walk, pointer) ? next : UNREAD;
}

} // namespace tavrel::Gen1Translator
