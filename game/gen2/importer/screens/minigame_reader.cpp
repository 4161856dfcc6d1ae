/*
 * Fetches what the minigame checks and their import both need: the puzzle's art, two sets of texts
 * and the train's maps. The texts are found in two ways: those of the slot machine through an
 * offset for each name, those of the card table by walking from one to the next. This decides how
 * they fail, one by one or all together.
 */
#include "game/gen2/importer/screens/minigame_reader.h"

#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

SectionData read_puzzle_art(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int BORDER_BYTES = GLYVANE_PUZZLE_BORDER_TILES * TILE_BYTES_2BPP;
    // The names bind by position, so the order of the fields in the layout matters: swapping them
    // would swap the offsets without an error.
    const auto [borders, section] = layout.glyvane_puzzle;
    if (!rom.in_bounds(borders, BORDER_BYTES)) {
        return {};
    }
    SectionData art = read_section(rom, section, GLYVANE_PUZZLE_SECTION);
    // Added only to a section that was read. Otherwise the borders alone would make the art look
    // complete to callers that test for empty.
    if (!art.empty()) {
        art["tile_borders"] = rom.slice(borders, BORDER_BYTES);
    }
    return art;
}

Record read_slot_texts(const RomFile& rom, const LayoutProfile& layout) {
    return read_stub_texts(rom, names_of_runs(SLOTS_TEXT_RUNS),
                           [&](std::string_view name) { return slots_text_offset(layout, name); });
}

Record read_card_texts(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LONGEST = 256;
    std::int64_t at = layout.card_flip_text;
    Record texts;
    for (const std::string_view name : CARD_FLIP_TEXT_ORDER) {
        // The decoder is shown at most 256 bytes from the start of the text.
        const DecodedText text =
            Gen2TextStream::decode(rom.view(at, LONGEST), 0, Gen2TextStream::in_words(rom.words()));
        if (!text.ok || text.text.empty()) {
            return {};
        }
        texts[name] = text.text;
        // Moves on by the bytes read from the cartridge, not by the length of the decoded text,
        // which can differ. A text of 40 bytes at 1000 puts the next one at 1040.
        at += text.bytes;
    }
    return texts;
}

SectionData read_train_maps(const RomFile& rom, const LayoutProfile& layout) {
    const auto [bg, fg] = layout.magnet_train;
    // Both maps are tested before either is cut out, so a caller that finds the result filled can
    // count on "bg" and "fg" alike.
    if (!rom.in_bounds(bg, MAGNET_TRAIN_BG_BYTES) || !rom.in_bounds(fg, MAGNET_TRAIN_FG_BYTES)) {
        return {};
    }
    return {{"bg", rom.slice(bg, MAGNET_TRAIN_BG_BYTES)},
            {"fg", rom.slice(fg, MAGNET_TRAIN_FG_BYTES)}};
}

} // namespace tavrel::Gen2Import
