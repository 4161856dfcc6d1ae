#include "game/gen1/translator/translator.h"

#include "game/gen1/layout/editions.h"
#include "game/gen1/translator/walk.h"

namespace tavrel {

using namespace Gen1Translator;

ScriptTranslator::ScriptTranslator(const RomFile& rom, const Gen1Layout::LayoutProfile& layout)
    : rom(rom),
      layout(layout),
      names_(std::make_unique<ScriptNames>(layout)),
      site_(std::make_unique<Site>()) {}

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
    return walk(shared, address, state, 0);
}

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
    state.a.load(number);
    return print_shared_text(path, 0) == UNREAD ? NodeList() : nodes;
}

WalkContext ScriptTranslator::context(int bank, int load_mask) {
    WalkContext shared{rom, layout, *names_, log, *site_};
    shared.bank = bank;
    shared.load_mask = load_mask;
    return shared;
}

void Gen1Translator::bind_own_state(const NodeList& nodes, int byte) {
    each_node(nodes, [&](ScriptNode& node) {
        if (node.op == NodeOp::SET_MAP_SCRIPT && node.get(Node::BYTE) == OWN_STATE) {
            node.set({Node::BYTE, byte});
        }
    });
}

List Gen1Translator::zumbrel_movement(const RomFile& rom, int offset) {
    constexpr int LONGEST = 32, END = 63;
    // Codes from this one on have so many bytes behind them.
    constexpr Gen1Layout::Keyed<int> PARAMETERS[] = {{62, 1}, {59, 2}, {57, 1}, {29, 0},
                                                     {17, 2}, {1, 1},  {0, 0}};
    List bytes;
    while (std::ssize(bytes) < LONGEST && rom.in_bounds(offset)) {
        const int code = rom.u8(offset++);
        bytes.push_back(code);
        if (code == END) {
            return bytes;
        }
        if (code > END) {
            break;
        }
        const auto row = std::ranges::find_if(
            PARAMETERS, [code](const Gen1Layout::Keyed<int>& from) { return code >= from.key; });
        for (int parameter = 0; parameter < row->value; ++parameter) {
            bytes.push_back(rom.u8(offset++));
        }
    }
    return {};
}

} // namespace tavrel
