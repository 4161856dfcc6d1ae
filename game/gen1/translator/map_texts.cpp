/*
 * Turns bytes of the ROM into the words, scripts and item lists that belong to a map's texts.
 * trainer_header reads the numbers of a header and follows its three text pointers through
 * trainer_text, which asks routine_operand whether the text is code that prints words from
 * elsewhere. Depending on that, the words come from the printed address or from the text itself,
 * and the translator walks the code that goes with them. to_record then lays the result out as a
 * record. The functions for shops, highest texts and object sizes each work alone on what they are
 * given.
 */
#include "game/gen1/translator/map_texts.h"

#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/translator/translator.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// The text with the code behind it; empty when there is none that can be read.
NodeList text_script(ScriptTranslator& translator, int bank, const DecodedText& text) {
    if (!text.ok || !text.stop) {
        return {};
    }
    // `bytes` serves as the ROM offset where the words end and the code begins; translate wants it
    // as an address within the bank.
    const auto code = static_cast<int>(text.bytes);
    NodeList nodes = translator.translate(bank, address_of(code), {.behind_text = true});
    if (nodes.empty()) {
        translator.log_empty(code);
    } else if (!text.text.empty()) {
        nodes.insert(nodes.begin(), text_node(text.text, text.prompt));
    }
    return nodes;
}

/// What a script says first, wherever it stands.
std::string first_words(const NodeList& script) {
    const NodePtr text =
        find_node(script, [](const ScriptNode& node) { return node.op == NodeOp::TEXT; });
    return text ? text->get(Node::TEXT) : std::string();
}

/// Some texts are code that prints the words and may go on.
TrainerHeader::Text trainer_text(ScriptTranslator& translator, int bank, int address) {
    const RomFile& rom = translator.rom;
    const int text = banked(bank, address);
    // If the text is code that loads HL and calls print_text, this is the offset of the words it
    // prints; otherwise it is -1 and the stream at `text` itself is decoded.
    const int printed = routine_operand(rom, bank, text, translator.layout.print_text);
    if (printed < 0) {
        const DecodedText decoded = Gen1Text::decode_stream(rom, text);
        NodeList script = text_script(translator, bank, decoded);
        // A text can begin with code, so that decoding finds no words. The first text node of its
        // script then supplies them, or an empty string if there is none.
        std::string words =
            decoded.ok && !decoded.text.empty() ? decoded.text : first_words(script);
        return {std::move(words), std::move(script)};
    }
    const DecodedText decoded = Gen1Text::decode_stream(rom, printed);
    // The walk starts behind the TEXT_ASM byte that routine_operand has checked, so the script
    // includes the printing itself.
    NodeList script = translator.translate(bank, address + 1, {.behind_text = true});
    if (script.empty()) {
        translator.log_empty(text + 1);
    } else if (script.size() == 1) {
        script.clear(); // nothing but the words
    }
    return {decoded.ok ? decoded.text : "", std::move(script)};
}

} // namespace

NodePtr text_node(std::string_view words, bool prompts) {
    NodePtr node = make_node(NodeOp::TEXT, {{Node::TEXT, words}});
    if (prompts) {
        node->set({Node::PROMPTS, true});
    }
    return node;
}

Record TrainerHeader::to_record() const {
    Record row{{"event_flag", event_flag},
               {"sight_range", sight_range},
               {"before", before.words},
               {"after", after.words},
               {"end", end.words}};
    const auto add = [&row](std::string_view key, const Text& text) {
        // A script key that is absent means that there is nothing beyond the words.
        if (!text.script.empty()) {
            row[key] = to_list(text.script);
        }
    };
    add("before_script", before);
    add("after_script", after);
    add("end_script", end);
    return row;
}

TrainerHeader trainer_header(ScriptTranslator& translator, int bank, int offset) {
    const RomFile& rom = translator.rom;
    const int flag_byte = rom.u16le(offset + TRAINER_HEADER_AT.flag_address);
    TrainerHeader header;
    // Each byte holds eight flags, so an address 3 bytes behind event_flags with bit 5 gives 3 * 8
    // + 5 = 29. event_flag numbers them the same way, so the two have to agree.
    header.event_flag = (flag_byte - translator.layout.event_flags) * 8 +
                        rom.u8(offset + TRAINER_HEADER_AT.flag_bit);
    // The range sits in the upper bits of its byte; the shift drops the bits below it.
    header.sight_range = rom.u8(offset + TRAINER_HEADER_AT.range) >> TRAINER_RANGE_SHIFT;
    const auto read = [&](const char* name, int at) {
        translator.label("trainer " + std::string(name));
        return trainer_text(translator, bank, rom.u16le(offset + at));
    };
    header.before = read("before", TRAINER_HEADER_AT.before);
    header.after = read("after", TRAINER_HEADER_AT.after);
    header.end = read("end", TRAINER_HEADER_AT.end);
    return header;
}

// Matches TEXT_ASM, LD HL with the operand, and a CALL of the routine, with at most one JR between
// the load and the call.
int routine_operand(const RomFile& rom, int bank, int text, int routine) {
    const int load = text + 1;
    int call = load + SCRIPT_LONG_SIZE;
    if (rom.u8(text) != TEXT_ASM || rom.u8(load) != SCRIPT_LD_HL) {
        return -1;
    }
    if (rom.u8(call) == SCRIPT_JR) {
        // The signed distance counts from behind the two-byte jump: a distance of -6 leads to a
        // call 4 bytes before the JR.
        call += SCRIPT_SHORT_SIZE + rom.s8(call + 1);
    }
    return rom.u8(call) == SCRIPT_CALL && rom.u16le(call + 1) == routine
               ? banked(bank, rom.u16le(load + 1))
               : -1;
}

List mart_items(const RomFile& rom, int text) {
    const int count = rom.u8(text + MART_COUNT_AT);
    List items;
    // A count above MART_MAX_ITEMS keeps the loop from starting, so such a list comes out empty.
    // An item of 0 also throws away the items read before it.
    for (int i = 0; i < count && count <= MART_MAX_ITEMS; ++i) {
        const int item = rom.u8(text + MART_ITEMS_AT + i);
        if (item == 0) {
            return {};
        }
        items.push_back(item);
    }
    return items;
}

int highest_text(const Record& events) {
    // Stays 0 when neither signs nor objects have a text with a higher number.
    int highest = 0;
    for (const std::string_view kind : {"bg_events", "objects"}) {
        for (const Value& row : list_of(events, kind)) {
            highest = std::max(highest, small_int_of(as_record(row), "text"));
        }
    }
    return highest;
}

// The trainer flag is tested first, so a byte with both flags set gets the size for trainers.
int object_extra_bytes(int text) {
    return text & OBJECT_TRAINER_FLAG ? OBJECT_TRAINER_BYTES
           : text & OBJECT_ITEM_FLAG  ? OBJECT_ITEM_BYTES
                                      : 0;
}

} // namespace tavrel::Gen1Translator
