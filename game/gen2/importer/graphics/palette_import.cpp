/*
 * Reads palettes from the dump as lists of colour words for the manifest. Nearly all readers end
 * in read_colours() and differ in where the offset comes from and how many colours they take. What
 * an edition lacks shows up as an empty list, an empty record or a missing name, so callers have
 * to expect all three. Names and cartridge entries are matched by position, which makes the order
 * of the name lists part of the format.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/layout/creatures/trainer_offsets.h"
#include "game/gen2/layout/screens/screen_offsets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

List read_colours(const RomFile& rom, int offset, int count) {
    List colours;
    // A negative offset ends the loop before its first turn, which gives the empty list. Colour 3
    // is read six bytes behind the offset.
    for (int i = 0; offset >= 0 && i < count; ++i) {
        colours.push_back(rom.u16le(offset + i * 2));
    }
    return colours;
}

// read_colours() alone would only notice a negative offset, so the full size is tested here first.
List read_predef_palette(const RomFile& rom, const LayoutProfile& layout, int index) {
    const int offset = predef_palette_offset(layout, index);
    return rom.in_bounds(offset, PREDEF_PALETTE_SIZE)
               ? read_colours(rom, offset, PREDEF_PALETTE_COLORS)
               : List();
}

namespace {

constexpr int PAIR = 2, WHOLE = 4; ///< colours of a palette in short form and in full

struct NamedPalette {
    std::string_view name;
    int offset;
};

/// Those that the edition has.
Record whole_palettes(const RomFile& rom, std::initializer_list<NamedPalette> palettes) {
    // A palette with a negative offset gets no entry at all, so its absence can be told from the
    // missing name.
    Record found;
    for (const NamedPalette& palette : palettes) {
        if (palette.offset >= 0) {
            found[palette.name] = read_colours(rom, palette.offset, WHOLE);
        }
    }
    return found;
}

} // namespace

Value read_bar_palettes(const RomFile& rom, const LayoutProfile& layout) {
    Record palettes;
    for (const std::string_view name : BAR_PALETTE_NAMES) {
        // The size before the insertion serves as the index: 0 for the first name, 1 for the
        // second. It has to be taken before the next line adds the entry, and the names must
        // differ, or the index would stop growing.
        const int index = static_cast<int>(palettes.size());
        palettes[name] = read_colours(rom, bar_palette_offset(layout, index), PAIR);
    }
    return palettes;
}

Value read_player_palettes(const RomFile& rom, const LayoutProfile& layout) {
    Record palettes;
    for (const std::string_view name : PLAYER_PALETTE_NAMES) {
        // These indexes start at 0 in the same table that import_trainers() reads from class 1 on.
        const int index = static_cast<int>(palettes.size());
        palettes[name] = read_colours(rom, trainer_palette_offset(layout, index), PAIR);
    }
    return palettes;
}

Value read_transition_palettes(const RomFile& rom, const LayoutProfile& layout) {
    // The two names are bound by position, the ordinary palette first and the dark one second.
    const auto [day, dark] = TRANSITION_PALETTE_NAMES;
    return whole_palettes(rom, {{day, layout.battle_transition.palette},
                                {dark, layout.battle_transition.dark_palette}});
}

Value read_battle_grayscale_palette(const RomFile& rom, const LayoutProfile& layout) {
    return read_predef_palette(rom, layout, PREDEFPAL_BLACKOUT);
}

Value read_move_screen_palette(const RomFile& rom, const LayoutProfile& layout) {
    return read_predef_palette(rom, layout, PREDEFPAL_MERCADON);
}

Value read_stats_screen_palettes(const RomFile& rom, const LayoutProfile& layout) {
    // The tints of all pages stand in one row, so the offset of page 0 serves for reading them
    // together. If that row does not lie in the dump, the pages are left out as well.
    const int tints = stats_page_tint_offset(layout, 0);
    if (!rom.in_bounds(tints, STATS_PAGE_PALETTES * 2)) {
        return Record();
    }
    List pages;
    for (int page = 0; page < STATS_PAGE_PALETTES; ++page) {
        pages.push_back(read_colours(rom, stats_page_palette_offset(layout, page), WHOLE));
    }
    return Record{{"pages", std::move(pages)},
                  {"tints", read_colours(rom, tints, STATS_PAGE_PALETTES)}};
}

Value read_card_palettes(const RomFile& rom, const LayoutProfile& layout) {
    List background;
    // The list follows the order of CARD_PALETTE_CLASSES, not that of the class numbers, and holds
    // no class numbers of its own.
    for (const int trainer_class : CARD_PALETTE_CLASSES) {
        background.push_back(
            read_colours(rom, trainer_palette_offset(layout, trainer_class), PAIR));
    }
    return Record{
        {"background", std::move(background)},
        {"badge", read_colours(rom, layout.trainer_card.badge_palette, CARD_BADGE_PALETTE_COLORS)}};
}

Value read_velldex_palettes(const RomFile& rom, const LayoutProfile& layout) {
    // Each of the three may be missing on its own, without any effect on the others.
    return whole_palettes(rom, {{"interface", layout.velldex.interface_palette},
                                {"question_mark", layout.velldex.question_mark_palette},
                                {"cursor", layout.velldex.cursor_palette}});
}

Value read_pc_palette(const RomFile& rom, const LayoutProfile& layout) {
    return read_colours(rom, layout.pc.orange_palette, PC_PALETTE_COLORS);
}

Value read_gender_screen_palette(const RomFile& rom, const LayoutProfile& layout) {
    return read_colours(rom, layout.gender_screen.palette, GENDER_SCREEN_PALETTE_COLORS);
}

Value read_text_bg_palette(const RomFile& rom, const LayoutProfile& layout) {
    return read_colours(rom, layout.text_bg_palette.offset, TEXT_BG_PALETTE_COLORS);
}

Value read_battle_object_palettes(const RomFile& rom, const LayoutProfile& layout) {
    Record palettes;
    for (const std::string_view name : BATTLE_OBJECT_PALETTE_NAMES) {
        const int index = static_cast<int>(palettes.size());
        // A full palette takes eight bytes, so the one at index 2 starts sixteen bytes behind the
        // first.
        palettes[name] = read_colours(
            rom, record_offset(layout.battle_object_palettes, index, WHOLE * 2), WHOLE);
    }
    return palettes;
}

} // namespace tavrel::Gen2Import
