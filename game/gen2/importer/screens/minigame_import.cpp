/*
 * Brings the art and data of the minigames and the train ride into the import. The sheet functions
 * pass a section to write_section_sheets, whose rows tell which parts are tiles to draw; the read
 * functions return tilemaps, reels, palettes and texts as values. Each function reads the
 * cartridge by itself, so none depends on another having run. If a part cannot be read, the value
 * is an empty record.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/screens/minigame_reader.h"
#include "game/gen2/layout/graphics/predef_palettes.h"
#include "game/gen2/layout/screens/minigames.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

void import_glyvane_puzzle_sheets(Gen2Job& job) {
    // The border tiles are stored apart from the puzzle's section, so they get a section of one
    // row here. Its name has to be the key under which read_puzzle_art files them.
    static constexpr SectionRow BORDERS[] = {
        {"tile_borders", SectionKind::TILES, GLYVANE_PUZZLE_BORDER_TILES}};
    constexpr std::string_view PREFIX = "glyvane_puzzle_";
    const SectionData art = read_puzzle_art(job.rom, job.layout);
    // Both calls get the same art, and the rows passed along pick what is written from it. That is
    // why the borders need a call of their own.
    write_section_sheets(job, PREFIX, {SectionGap::NONE, BORDERS}, art);
    write_section_sheets(job, PREFIX, GLYVANE_PUZZLE_SECTION, art);
}

void import_slots_sheets(Gen2Job& job) {
    write_section_sheets(job, "", SLOTS_SECTION,
                         read_section(job.rom, job.layout.slots.section, SLOTS_SECTION));
}

void import_card_flip_sheets(Gen2Job& job) {
    write_section_sheets(job, "", CARD_FLIP_SECTION,
                         read_section(job.rom, job.layout.card_flip.section, CARD_FLIP_SECTION));
}

// The palette is all that is returned here, as the puzzle's art goes into sheets.
Value read_glyvane_puzzle(const RomFile& rom, const LayoutProfile& layout) {
    List palette = read_predef_palette(rom, layout, PREDEFPAL_GLYVANE_PUZZLE);
    return palette.empty() ? Record() : Record{{"palette", std::move(palette)}};
}

Value read_slots(const RomFile& rom, const LayoutProfile& layout) {
    const SectionData machine = read_section(rom, layout.slots.section, SLOTS_SECTION);
    // The palette offset is tested along with the section, so that a machine without colours is
    // dropped as a whole and no negative offset reaches read_colours.
    if (machine.empty() || layout.slots.palettes < 0) {
        return Record();
    }
    List reels;
    // Cuts the reels' bytes into one list for each reel. Reel 1, the second, starts at
    // SLOTS_REEL_STRIP; the symbols repeated at the end of a strip stay in its list.
    for (int reel = 0; reel < SLOTS_REELS; ++reel) {
        reels.push_back(number_list(
            ByteView(machine.at("reels"))
                .subspan(static_cast<std::size_t>(reel * SLOTS_REEL_STRIP), SLOTS_REEL_STRIP)));
    }
    // The colours of all palettes are read as one run, SLOTS_PALETTES times PREDEF_PALETTE_COLORS
    // of them.
    return Record{{"reels", std::move(reels)},
                  {"tilemap", number_list(machine.at("tilemap"))},
                  {"palettes", read_colours(rom, layout.slots.palettes,
                                            SLOTS_PALETTES * PREDEF_PALETTE_COLORS)}};
}

// Kept apart from read_slots, so the texts do not hang on the section or its palettes.
Value read_slots_text(const RomFile& rom, const LayoutProfile& layout) {
    return read_slot_texts(rom, layout);
}

Value read_card_flip(const RomFile& rom, const LayoutProfile& layout) {
    const SectionData table = read_section(rom, layout.card_flip.section, CARD_FLIP_SECTION);
    // Same rule as for the slot machine: section and palettes, or an empty record.
    if (table.empty() || layout.card_flip.palettes < 0) {
        return Record();
    }
    return Record{{"tilemap", number_list(table.at("tilemap"))},
                  {"palettes", read_colours(rom, layout.card_flip.palettes,
                                            CARD_FLIP_PALETTES * PREDEF_PALETTE_COLORS)}};
}

Value read_card_flip_text(const RomFile& rom, const LayoutProfile& layout) {
    return read_card_texts(rom, layout);
}

Value read_magnet_train(const RomFile& rom, const LayoutProfile& layout) {
    Record maps;
    // If either map is out of bounds the reader returns none, the loop does not run and the record
    // stays empty.
    for (const auto& [name, codes] : read_train_maps(rom, layout)) {
        maps[name] = number_list(codes);
    }
    return maps;
}

} // namespace tavrel::Gen2Import
