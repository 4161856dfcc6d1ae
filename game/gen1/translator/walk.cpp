/*
 * Turns script code into nodes by following one path of instructions. walk() sets up a Walk over
 * the caller's state and a fresh node list, and read_on() repeats read_next(), whose answer is
 * either the next address or a value below zero that finish() settles. A refusal is logged by
 * refuse() and travels upwards as false or as no list. Nested walks come through walk_on() and
 * share the context, hence also its instruction budget, while the bank is put back after each
 * walk.
 */
#include "game/gen1/translator/walk.h"

#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// Nodes that give something: their place in the dump is how they are known for good.
bool is_site(const ScriptNode& node) {
    switch (node.op) {
        case NodeOp::GIVE_MIRELK:
        case NodeOp::GIVE_ITEM:
        case NodeOp::WILD_BATTLE:
        case NodeOp::TRADE:
        case NodeOp::SET_STARTER:
        case NodeOp::PICTURE:
        case NodeOp::HAS_MONEY:
        case NodeOp::SPEND_MONEY:
            return true;
        case NodeOp::FLAG: {
            // The badge's place is counted from the first badge flag, so FIRST_BADGE_FLAG + 2
            // gives 2. Event flags, clearing and mere checks of a flag are no sites.
            const int badge = node.get(Node::FLAG) - FIRST_BADGE_FLAG;
            return node.get(Node::ENGINE) && node.get(Node::SET) && badge >= 0 &&
                   badge < BADGE_COUNT;
        }
        default:
            return false;
    }
}

/// A place that is known as a whole: nothing when its code must be read.
std::optional<NodeList> known_body(WalkContext& context, int pc, const WalkState& state) {
    const std::string_view near = context.names.calls.name_at(pc);
    const std::string_view banked = context.names.banked_calls.name_at(context.offset(pc));
    // A near name goes by the address alone, a banked one by the offset in the current bank, so
    // the same address may be known in one bank and not in another.
    for (const std::string_view routine : {near, banked}) {
        if (std::ranges::count(SCRIPT_SILENT_CALLS, routine) ||
            std::ranges::count(SCRIPT_SILENT_BANKED_CALLS, routine)) {
            note_skipped(context, pc, routine, "entry");
            // An empty list is not the same as no list: the body counts as known and yields no
            // nodes, so read_next() returns from it without reading its code.
            return NodeList();
        }
    }
    return special_body(context, pc, state);
}

/// One instruction, or a whole routine up to its return.
Step read_next(Walk& walk, int pc) {
    const auto body = known_body(walk.context, pc, walk.state);
    if (!body) {
        return step(walk, pc);
    }
    for (const NodePtr& node : *body) {
        walk.emit(node);
    }
    // The body's instructions were not stepped through, so an older question must not be taken for
    // what the flags report now.
    ask_nothing(walk.state);
    walk.state.hl_loaded = false;
    // Stands in for the return at the routine's end: the walk goes on behind the call, or ends if
    // no call is open.
    return return_from(walk);
}

/// Reads instructions until the walk parts, ends or is refused.
bool read_on(Walk& walk, int pc) {
    WalkContext& context = walk.context;
    while (context.budget > 0) {
        // Nested walks draw on the same number, so code that loops runs out of it and is refused
        // instead of being read forever.
        --context.budget;
        const std::size_t before = walk.out.size();
        const Step next = read_next(walk, pc);
        // Comes before the test for an end, so that nodes of the last instruction get their place
        // too.
        stamp_sites(walk, before, pc);
        if (next < 0) {
            return finish(walk, pc, next);
        }
        pc = next;
    }
    return refuse(context, pc);
}

} // namespace

void Walk::emit(NodePtr node) {
    // Must run before the node is added: whatever it puts into the list has to stand in front of
    // the change.
    keep_answers(*this, *node);
    out.push_back(std::move(node));
}

std::optional<NodeList> walk(WalkContext& context, int pc, WalkState& state, int depth) {
    // Depths 0 to 16 are read; 17 is refused. The empty braces mean no list here, not an empty
    // one.
    if (depth > DEEPEST_WALK) {
        refuse(context, pc);
        return {};
    }
    const int bank = context.bank;
    // A walk begun while jump() has this set would otherwise log its own calls as "jp".
    context.tail_call = false;
    if (depth == 0) {
        context.first_box = begins_with_song(context, pc);
    }
    NodeList nodes;
    Walk path{context, state, nodes, depth};
    const bool read = read_on(path, pc);
    // Calls and returns on the path may have switched banks. The caller's bank comes back even
    // after a refusal, but changes to `state` stay.
    context.bank = bank;
    return read ? std::optional(std::move(nodes)) : std::nullopt;
}

bool walk_on(Walk& path, int pc, int depth) {
    leave_question(path);
    const std::optional<NodeList> nodes = walk(path.context, pc, path.state, depth);
    if (nodes) {
        // Inserted directly and not through emit(), since the inner walk has already passed these
        // nodes through keep_answers() with the same state.
        path.out.insert(path.out.end(), nodes->begin(), nodes->end());
    }
    return nodes.has_value();
}

bool finish(Walk& walk, int pc, Step ended) {
    const WalkState& state = walk.state;
    if (ended == PARTED) {
        return part_by_outcome(walk, pc);
    }
    const bool for_good = state.printers.empty(); // no text's code, behind which more may come
    if (ended == ENDED) {
        ask_unheard(walk);
        if (for_good) { // the buttons may have come all at once
            // Its answer replaces the old one, so UNREAD from here is refused below.
            ended = start_awaited_walk(walk, ENDED);
        }
    }
    // Worked out after the awaited walk had its chance to start. A pending move always counts; an
    // overdue walk counts only where no text's code is being read.
    const bool lacks_directions =
        state.pending_move || (for_good && state.walk_start == WalkState::Start::OVERDUE);
    // WALKED passes both this and the press rule below, because the other walk has been through
    // its own finish().
    if (ended == UNREAD || (ended == ENDED && lacks_directions)) {
        return refuse(walk.context, pc);
    }
    // What waits for a button by itself still does: the script spares only a second press.
    if (ended == ENDED && state.no_press && state.last_box && !state.last_box->get(Node::PROMPTS)) {
        state.last_box->set({Node::PRESS, false});
    }
    return true;
}

Step return_from(Walk& walk) {
    if (walk.state.returns.empty()) {
        print_handed_text(walk);
        return ENDED;
    }
    // Address and bank belong together: offset() uses the context's bank, so the address alone
    // could lead into another bank's code.
    const WalkState::Frame frame = walk.state.returns.back();
    walk.state.returns.pop_back();
    walk.context.bank = frame.bank;
    return frame.address;
}

std::vector<int> callers(const WalkState& state) {
    // Those who printed texts come first, then the open calls from the outermost to the innermost.
    std::vector<int> callers = state.printers;
    for (const WalkState::Frame& frame : state.returns) {
        callers.push_back(frame.address);
    }
    return callers;
}

bool is_known_routine(const WalkContext& context, int target) {
    return !context.names.calls.name_at(target).empty() ||
           !context.names.banked_calls.name_at(context.offset(target)).empty();
}

Step jump(Walk& walk, int pc, int target) {
    WalkContext& context = walk.context;
    // An edition that lacks this place has no positive address for it, and is_at() then matches
    // nothing.
    if (is_at(context.layout.text_script_end, target)) {
        return ENDED;
    }
    if (!is_known_routine(context, target)) {
        return target;
    }
    // A jump to a named routine acts as a call with a return right behind it. So the address that
    // call() answers is dropped, and return_from() supplies the one to go on at.
    context.tail_call = true;
    const Step called = call(walk, pc, target);
    context.tail_call = false;
    return called < 0 ? called : return_from(walk);
}

// Answers false in every case, so that callers can log and give up in one statement.
bool refuse(WalkContext& context, int pc) {
    if (context.log) {
        const int at = context.offset(pc);
        context.log->refusals.push_back(
            {context.site.map, context.site.row, at, context.rom.u8(at)});
    }
    return false;
}

void stamp_sites(Walk& walk, std::size_t from, int pc) {
    for (std::size_t i = from; i < walk.out.size(); ++i) {
        if (is_site(*walk.out[i])) {
            walk.out[i]->set({Node::SITE, walk.context.offset(pc)});
        }
    }
}

void note_skipped(WalkContext& context, int pc, std::string_view routine, std::string_view how) {
    if (context.log) {
        context.log->skipped.push_back(
            {context.site.map, context.site.row, routine, how, context.offset(pc)});
    }
}

void note_waited(WalkContext& context, int pc, std::string_view routine, std::string_view how) {
    if (context.log) {
        context.log->waited.push_back(
            {context.site.map, context.site.row, routine, how, context.offset(pc)});
    }
}

std::string_view call_word(const WalkContext& context) {
    return context.tail_call ? "jp" : "call";
}

ScriptNames::ScriptNames(const LayoutProfile& layout)
    : calls(layout, SCRIPT_CALLS),
      banked_calls(layout, SCRIPT_BANKED_CALLS),
      stored_bytes(layout, SCRIPT_STORED_BYTES),
      scratch_bytes(layout, SCRIPT_SCRATCH_BYTES),
      runtime_scratch(layout, SCRIPT_RUNTIME_SCRATCH),
      silent_stores(layout, SCRIPT_SILENT_STORES) {}

} // namespace tavrel::Gen1Translator
