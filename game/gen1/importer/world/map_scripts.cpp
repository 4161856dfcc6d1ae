/*
 * Translates a map's entry script, state routines and texts into node lists and finds out which
 * states can be reached. The entry script comes first, because the table of states is found in its
 * nodes. From the starting states, reaching and reading take turns: a reached state can lead to
 * new texts, and a new text can set further states, until a round adds no text. The reached flags
 * decide which states each_script shows, so they steer what is found next. Stores that cross from
 * one map to another are followed last, when all maps have been read.
 */
#include <map>

#include "game/gen1/importer/world/map_reader.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;
using Gen1Translator::OWN_STATE;

namespace {

/// What a map that has just been entered may find set.
constexpr int LOAD_MASKS[] = {MAP_LOAD_BOTH, 1 << MAP_LOADED_1_BIT, 1 << MAP_LOADED_2_BIT};

/// States that trainers go through.
constexpr int TRAINER_STATES[] = {1, 2};

/// States that the game itself sets, without a script: boulders fall to the next floor.
constexpr int FALLING_MAPS[] = {161, 162}, FALLING_STATE = 2;

// A write to a state byte. It concerns the map at hand only if `byte` equals that map's
// state_byte; otherwise it is meant for another one.
struct StateStore {
    int byte, value;
};
std::vector<StateStore> stores_of(const NodeList& nodes) {
    std::vector<StateStore> stores;
    each_node(nodes, [&](const ScriptNode& node) {
        // A store without a known value can't be followed to a state, so it is left out.
        if (node.op == NodeOp::SET_MAP_SCRIPT && node.has(Node::VALUE)) {
            stores.push_back({node.get(Node::BYTE), node.get(Node::VALUE)});
        }
    });
    return stores;
}

// Returns 0 when no map text is named, which makes read_texts read nothing.
int highest_map_text(const NodeList& nodes) {
    int highest = 0;
    each_node(nodes, [&](const ScriptNode& node) {
        if (node.op == NodeOp::MAP_TEXT) {
            highest = std::max(highest, node.get(Node::TEXT_ID));
        }
    });
    return highest;
}

/// The routines of a table of states, each with what could not be read in it.
void read_states(ScriptTranslator& translator, MapDraft& map, int table) {
    const RomFile& rom = translator.rom;
    ScriptTranslator::WalkLog* const log = translator.log;
    for (int state = 0; state < MAP_SCRIPT_STATES; ++state) {
        // The table carries no length. It ends at the first pointer outside the script range, or
        // after MAP_SCRIPT_STATES rows.
        const int pointer = rom.u16le(banked(map.bank, table + state * POINTER_SIZE));
        if (pointer < SCRIPT_LOWEST || pointer >= SCRIPT_CEILING) {
            break;
        }
        // Each state logs apart from the others, since its refusals count only once reach_states
        // finds the state reached. Without a log, none is kept here either.
        ScriptTranslator::WalkLog own;
        translator.log = log ? &own : nullptr;
        translator.label("state " + std::to_string(state));
        // A state that can't be translated still takes its place, so that the index stays the
        // state's number and states, state_logs and reached run in step.
        map.states.push_back(translator.try_translate(map.bank, pointer, {.cur_map = map.number}));
        map.state_logs.push_back(std::move(own));
    }
    // The log must be put back: `own` is gone after each round of the loop, and the translator
    // would be left pointing at it.
    translator.log = log;
    map.reached.assign(map.states.size(), false);
}

/// Another table of texts ends where the first text begins that its rows lead to.
int rows_of_table(const ScriptTranslator& translator, const MapDraft& map, int table, int most) {
    // Starts from the longest table allowed and shrinks. With two-byte pointers, a table at 0x5000
    // whose first row leads to 0x5008 can hold only 4 rows.
    int end = table + most * POINTER_SIZE;
    for (int row = table; row < end; row += POINTER_SIZE) {
        const int text = translator.rom.u16le(banked(map.bank, row));
        // Texts in front of the table say nothing about where it ends.
        if (text > table) {
            end = std::min(end, text);
        }
    }
    return (end - table) / POINTER_SIZE;
}

/// Reads the texts that scripts say and nobody else does. False when there are none.
bool extend_texts(ScriptTranslator& translator, MapDraft& map) {
    int last = 0;
    std::size_t before = 0, after = 0;
    map.each_script([&](const NodeList& nodes) {
        last = std::max(last, highest_map_text(nodes));
        each_node(nodes, [&](const ScriptNode& node) {
            if (node.op == NodeOp::TEXT_TABLE) {
                // Naming the key is enough to create an empty list of rows, which the loop below
                // then fills.
                map.alternate_texts[node.get(Node::TABLE)];
            }
        });
    });
    const auto read = [&](int table, int rows, TextRows& texts) {
        before += texts.size();
        read_texts(translator, map, table, rows, texts);
        after += texts.size();
    };
    read(map.texts_at, last, map.texts);
    for (auto& [table, texts] : map.alternate_texts) {
        // Comes after the map's own texts have grown, since their number is the most rows another
        // table may have.
        const int most = static_cast<int>(map.texts.size());
        read(table, rows_of_table(translator, map, table, most), texts);
    }
    // Growth sends reach_states round again, because the new texts may set states of their own.
    return after > before;
}

} // namespace

Record TextRow::to_record() const {
    Record all = row;
    if (trainer) {
        all["trainer"] = trainer->to_record();
    }
    if (!script.empty()) {
        all["script"] = to_list(script);
    }
    return all;
}

// Visitors may change the nodes in place. States that are not reached, or that could not be
// translated, are passed over, so nothing in them counts as said or set.
void MapDraft::each_script(const std::function<void(NodeList&)>& visit) {
    visit(entry);
    for (Callback& callback : callbacks) {
        visit(callback.nodes);
    }
    for (std::size_t state = 0; state < states.size(); ++state) {
        if (reached[state] && states[state]) {
            visit(*states[state]);
        }
    }
    const auto visit_texts = [&visit](TextRows& rows) {
        for (TextRow& text : rows) {
            visit(text.script);
            if (text.trainer) {
                visit(text.trainer->before.script);
                visit(text.trainer->after.script);
                visit(text.trainer->end.script);
            }
        }
    };
    visit_texts(texts);
    for (auto& [table, rows] : alternate_texts) {
        visit_texts(rows);
    }
    for (Gen1Translator::HiddenEvent& event : hidden) {
        visit(event.script);
    }
}

TextRow read_text(ScriptTranslator& translator, const MapDraft& map, int address, int number) {
    const RomFile& rom = translator.rom;
    const LayoutProfile& layout = translator.layout;
    const int offset = banked(map.bank, address);
    translator.label("text " + std::to_string(number));
    TextRow text;
    text.row = {{"command", rom.u8(offset)}, {"text", ""}};
    const DecodedText decoded = Gen1Text::decode_stream(rom, offset);
    if (!decoded.ok) {
        // A stream that doesn't decode is no failure of the import: a mart gives its items, a text
        // that is only a script stays bare, and the rest keep the reason in their row.
        if (decoded.command == TEXT_SCRIPT_MART) {
            text.row["items"] = Gen1Translator::mart_items(rom, offset);
        } else if (decoded.reason != refusals::TEXT_SCRIPT) {
            text.row["reason"] = decoded.reason.empty() ? "invalid_text" : decoded.reason;
        }
        return text;
    }
    // A negative header means that the code behind the text doesn't go to the trainer routine. For
    // trainers the row's text stays empty, as their texts come with the header.
    if (const int header =
            Gen1Translator::routine_operand(rom, map.bank, offset, layout.talk_to_trainer);
        header >= 0) {
        text.trainer = Gen1Translator::trainer_header(translator, map.bank, header);
        return text;
    }
    if (offset == layout.day_care_script) {
        text.script = {make_node(NodeOp::DAY_CARE)};
        return text;
    }
    text.row["text"] = decoded.text;
    text.row["prompt"] = decoded.prompt;
    if (decoded.stop) {
        Gen1Translator::KnownValues known = map.known;
        // Only a positive number is made known to the script as the text being said.
        if (number > 0) {
            known.map_text = number;
        }
        known.cur_map = map.number;
        known.behind_text = true;
        // The decoder's `bytes` serves here as the ROM offset at which the code behind the text
        // starts.
        const auto code = static_cast<int>(decoded.bytes);
        text.script = translator.translate(map.bank, address_of(code), known);
        if (text.script.empty()) {
            translator.log_empty(code);
        } else if (!decoded.text.empty()) {
            // The spoken text becomes the script's first node, so that the script alone holds the
            // whole course. An empty script gets none, and its row keeps the text.
            text.script.insert(text.script.begin(),
                               Gen1Translator::text_node(decoded.text, decoded.prompt));
        }
    }
    return text;
}

void read_texts(ScriptTranslator& translator, const MapDraft& map, int table, int last,
                TextRows& texts) {
    while (std::ssize(texts) < last) {
        // Numbers count from 1 and table rows from 0: with 3 texts present, number 4 is read from
        // row 3. Later calls only append.
        const int number = static_cast<int>(texts.size()) + 1;
        const int pointer = banked(map.bank, table + (number - 1) * POINTER_SIZE);
        texts.push_back(read_text(translator, map, translator.rom.u16le(pointer), number));
    }
}

void read_scripts(ScriptTranslator& translator, MapDraft& map) {
    translator.label("map script");
    const Gen1Translator::KnownValues known{.cur_map = map.number};
    map.entry = translator.translate(map.bank, map.script, known);
    // The plain translation is the yardstick: a load mask gets a callback only where it makes the
    // script differ from this.
    const List entry = to_list(map.entry);
    for (const int mask : LOAD_MASKS) {
        translator.label("load mask " + std::to_string(mask));
        NodeList nodes = translator.translate(map.bank, map.script, known, mask);
        if (!nodes.empty() && to_list(nodes) != entry) {
            map.callbacks.push_back({mask, std::move(nodes)});
        }
    }
    if (const NodePtr table = find_node(map.entry, [](const ScriptNode& node) {
            return node.op == NodeOp::MAP_SCRIPT_TABLE;
        })) {
        map.state_byte = table->get(Node::BYTE);
        read_states(translator, map, table->get(Node::TABLE));
    }
    std::vector<int> first = {0};
    // No script stores this state, so following stores alone would miss it.
    if (lists(FALLING_MAPS, map.number)) {
        first.push_back(FALLING_STATE);
    }
    reach_states(translator, map, first);
}

// `values` is the list of work still to do. Values may repeat or lie outside the table; both are
// dropped when their turn comes.
void reach_states(ScriptTranslator& translator, MapDraft& map, std::vector<int> values) {
    do {
        const auto follow = [&](NodeList& nodes) {
            if (map.state_byte == OWN_STATE) {
                return;
            }
            // Has to run before the stores are collected, as they are compared with the map's real
            // state byte.
            Gen1Translator::bind_own_state(nodes, map.state_byte);
            for (const StateStore& store : stores_of(nodes)) {
                if (store.byte == map.state_byte) {
                    values.push_back(store.value);
                }
            }
        };
        map.each_script(follow);
        if (std::ranges::any_of(map.texts,
                                [](const TextRow& text) { return text.trainer.has_value(); })) {
            // Trainer texts bring these states in even when no store names them.
            values.insert(values.end(), std::begin(TRAINER_STATES), std::end(TRAINER_STATES));
        }
        // follow() appends to the same list, so the value is taken off first. If state 0 stores 3,
        // and 3 stores 0 and 5, then 0, 3 and 5 are marked and the second 0 is skipped. Marking
        // each state once makes the loop end, even for states that set each other.
        while (!values.empty()) {
            const int value = values.back();
            values.pop_back();
            if (value < 0 || value >= std::ssize(map.states)) {
                continue;
            }
            const auto state = static_cast<std::size_t>(value);
            if (map.reached[state]) {
                continue;
            }
            map.reached[state] = true;
            if (translator.log) {
                auto& refusals = translator.log->refusals;
                const auto& own = map.state_logs[state].refusals;
                refusals.insert(refusals.end(), own.begin(), own.end());
            }
            if (map.states[state]) {
                follow(*map.states[state]);
            }
        }
    } while (extend_texts(translator, map));
}

void reach_states_set_elsewhere(ScriptTranslator& translator, std::vector<MapDraft>& maps) {
    for (bool found = true; found;) {
        found = false;
        // Built anew on each pass, from state byte to the values written there, because states
        // reached in the last pass may write more.
        std::map<int, std::vector<int>> written;
        for (MapDraft& map : maps) {
            map.each_script([&](const NodeList& nodes) {
                for (const StateStore& store : stores_of(nodes)) {
                    // Stores to the map's own byte have been followed by reach_states already.
                    if (store.byte != map.state_byte) {
                        written[store.byte].push_back(store.value);
                    }
                }
            });
        }
        for (MapDraft& map : maps) {
            const auto values = written.find(map.state_byte);
            if (map.state_byte == OWN_STATE || values == written.end()) {
                continue;
            }
            // Flags only go from false to true, so a difference means progress, and the passes
            // must come to an end.
            const std::vector<bool> before = map.reached;
            translator.label(map.number, {});
            reach_states(translator, map, values->second);
            found |= map.reached != before;
        }
    }
}

} // namespace tavrel::Gen1Import
