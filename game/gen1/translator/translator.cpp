/*
 * Sets up the walks that read scripts and offers them to the rest of the program. Each entry point
 * builds a WalkContext from the translator's long-lived parts and a fresh WalkState, so registers
 * and memory learned in one walk do not reach the next; names, label and met addresses live as
 * long as the translator. Two free functions stand beside it: one fills in state bytes after
 * translation, the other reads a companion's movement bytes.
 */
#include "game/gen1/translator/translator.h"

#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/companion_moves.h"
#include "game/gen1/translator/walk.h"

namespace tavrel {

using namespace Gen1Translator;

ScriptTranslator::ScriptTranslator(const RomFile& rom, const Gen1Layout::LayoutProfile& layout)
    : rom(rom),
      layout(layout),
      names_(std::make_unique<ScriptNames>(layout)),
      site_(std::make_unique<Site>()),
      met_(std::make_unique<MetAddresses>()) {}

// Defined here because the header only declares ScriptNames and Site, and unique_ptr needs the
// complete types to delete them.
ScriptTranslator::~ScriptTranslator() = default;

void ScriptTranslator::label(int map, std::string row) {
    *site_ = {map, std::move(row)};
}

void ScriptTranslator::label(std::string row) {
    site_->row = std::move(row);
}

NodeList ScriptTranslator::translate(int bank, int address, const KnownValues& known,
                                     int load_mask) {
    return try_translate(bank, address, known, load_mask).value_or(NodeList());
}

std::optional<NodeList> ScriptTranslator::try_translate(int bank, int address,
                                                        const KnownValues& known, int load_mask) {
    WalkContext shared = context(bank, load_mask);
    WalkState state;
    state.memory = known.memory;
    state.map_text = known.map_text;
    state.hidden_argument = known.hidden_argument;
    state.cur_map = known.cur_map;
    state.behind_text = known.behind_text;
    return walk(shared, address, state, 0);
}

// The entry carries the label set last, so label has to be called before.
void ScriptTranslator::log_empty(int offset) {
    if (log) {
        log->refusals.push_back({site_->map, site_->row, offset, WalkLog::EMPTY});
    }
}

NodeList ScriptTranslator::shared_text(int bank, int number) {
    WalkContext shared = context(bank, 0);
    WalkState state;
    NodeList nodes;
    Walk path{shared, state, nodes, 0};
    // The number is put into A, where print_shared_text takes it from. Nodes gathered before a
    // failure are thrown away.
    state.a.load(number);
    return print_shared_text(path, 0) == UNREAD ? NodeList() : nodes;
}

// The range is checked first because test() throws for a position outside the set; -1 and 0x10000
// both give false.
bool ScriptTranslator::has_met(int address) const {
    return address >= 0 && address < std::ssize(*met_) &&
           met_->test(static_cast<std::size_t>(address));
}

WalkContext ScriptTranslator::context(int bank, int load_mask) {
    WalkContext shared{rom, layout, *names_, log, *site_, *met_};
    shared.bank = bank;
    shared.load_mask = load_mask;
    return shared;
}

// Changes the nodes in place. Those that already name a real byte are left alone.
void Gen1Translator::bind_own_state(const NodeList& nodes, int byte) {
    each_node(nodes, [&](ScriptNode& node) {
        if (node.op == NodeOp::SET_MAP_SCRIPT && node.get(Node::BYTE) == OWN_STATE) {
            node.set({Node::BYTE, byte});
        }
    });
}

List Gen1Translator::zumbrel_movement(const RomFile& rom, int offset) {
    List bytes;
    // The limit counts the end byte as well. Reaching it without an end gives an empty list, not a
    // shortened one.
    while (std::ssize(bytes) < Gen1Layout::ZUMBREL_MOVEMENT_MAX && rom.in_bounds(offset)) {
        const int code = rom.u8(offset++);
        bytes.push_back(code);
        if (code == Gen1Layout::ZUMBREL_MOVEMENT_END) {
            return bytes;
        }
        const auto move = Gen1Layout::companion_move(code);
        if (!move) {
            break;
        }
        // Parameters are copied without a look at their value, so one that equals the end code
        // does not end the movement.
        for (int parameter = 0; parameter < move->parameters(); ++parameter) {
            bytes.push_back(rom.u8(offset++));
        }
    }
    return {};
}

} // namespace tavrel
