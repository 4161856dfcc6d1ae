/*
 * Reads the texts of menus, services, special runs and battles into records by name. Most are
 * reached through stubs at offsets from the layout; the battle texts are walked one after another.
 * Menu and battle texts come back as an empty record on failure, while a stub text that does not
 * read stays in its record as an empty string, which check_all_read finds.
 */
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

Value read_menu_text(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.menu_text.descriptions < 0) {
        return Record();
    }
    Record descriptions;
    for (const std::string& text : read_menu_descriptions(rom, layout)) {
        // The number stored so far picks the next name: the first string gets entry 0 of the
        // order, the second entry 1.
        descriptions[MENU_DESCRIPTION_ORDER[descriptions.size()]] = text;
    }
    Record texts{{"descriptions", std::move(descriptions)}};
    const bool read =
        add_direct_texts(texts, rom, layout.menu_text, pack_texts(), PACK_TEXT_MAX_BYTES);
    // Texts added before the failure are dropped together with the descriptions.
    return read ? texts : Record();
}

Value read_mart_text(const RomFile& rom, const LayoutProfile& layout) {
    Record texts;
    for (const NamedDistance& text : MART_TEXT_AT) {
        texts[text.name] = read_hollick_text(rom, mart_text_offset(layout, text.name));
    }
    return texts;
}

Value read_name_rater_text(const RomFile& rom, const LayoutProfile& layout) {
    return read_stub_texts(rom, NAME_RATER_TEXT_ORDER, [&](std::string_view name) {
        return name_rater_text_offset(layout, name);
    });
}

Value read_move_deleter_text(const RomFile& rom, const LayoutProfile& layout) {
    return read_stub_texts(rom, MOVE_DELETER_TEXT_ORDER, [&](std::string_view name) {
        return move_deleter_text_offset(layout, name);
    });
}

Value read_day_care_text(const RomFile& rom, const LayoutProfile& layout) {
    return read_stub_texts(rom, names_of_runs(DAY_CARE_TEXT_RUNS), [&](std::string_view name) {
        return day_care_text_offset(layout, name);
    });
}

Value read_special_text(const RomFile& rom, const LayoutProfile& layout) {
    Record runs;
    for (const SpecialTextRun& run : SPECIAL_TEXT_RUNS) {
        // A run that the layout lacks gets no key at all, rather than a record of empty texts.
        if (has_special_text_run(layout, run.name)) {
            runs[run.name] = read_stub_texts(
                rom, special_text_names(run.name),
                [&](std::string_view name) { return special_text_offset(layout, run.name, name); });
        }
    }
    return runs;
}

/// Nothing but the next text tells where one ends, so all of them are read or none.
Value read_battle_text(const RomFile& rom, const LayoutProfile& layout) {
    std::int64_t at = layout.battle_text.start;
    if (at < 0) {
        return Record();
    }
    Record texts;
    for (const std::string_view label : battle_text_order(layout)) {
        // An empty label stands for a lone end byte between texts. It has to be stepped over, or
        // the next text would be decoded one byte too early.
        if (label.empty()) {
            if (rom.u8(at++) != Gen2TextStream::TX_END) {
                return Record();
            }
            continue;
        }
        DecodedText text =
            Gen2TextStream::decode(rom.bytes(), at, Gen2TextStream::in_words(rom.words()));
        if (!text.ok) {
            return Record();
        }
        texts[label] = std::move(text.text);
        // The decoder reports the position behind the text, counted from the start of the ROM. If
        // a text at $1000 gives $1020, the next label is read at $1020.
        at = text.bytes;
    }
    // Stopping short of the end or beyond it means that labels and texts did not match up, so
    // nothing is returned.
    return at == layout.battle_text.end ? texts : Record();
}

// The addresses come from the layout alone; the ROM is not read.
Value read_special_text_ram(const RomFile&, const LayoutProfile& layout) {
    Record addresses;
    for (const NamedAddress& fill_in : layout.special_text_ram) {
        addresses[fill_in.name] = fill_in.address;
    }
    return addresses;
}

} // namespace tavrel::Gen2Import
