/*
 * Compares the palettes of a dump with the colours that are expected, to tell whether the layout
 * points at the right places. Most checks go through first_difference() and turn its answer into a
 * refusal that names the colour and both values. The species palettes have no expected values
 * here, so they are only tested for being plausible. A check stops at its first fault, and the
 * text palette and gender screen pass if the layout has no place for them.
 */
#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/screen_offsets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Four words as the cartridge stores them, five bits for each of red, green and blue. $7FFF has
// all fifteen bits set and is white, 0 is black.
constexpr int TEXT_BG_COLORS[] = {0x7FFF, 0x7268, 0x40A5, 0};
constexpr int GENDER_SCREEN_COLORS[] = {0x7FFF, 0x7FC9, 0x7D61, 0};
// Four colours of two bytes each.
constexpr int PALETTE_BYTES = 8;

// The other two fields mean something only if the index is not negative.
struct Difference {
    int index = -1; ///< of the first colour that is not as wanted; -1 if all are
    int read = 0, wanted = 0;
};

// The index counts colours, not bytes: a fault in colour 2 was read four bytes behind the offset.
// An empty list of wanted colours counts as equal.
Difference first_difference(const RomFile& rom, int offset, std::span<const int> wanted) {
    for (int i = 0; i < static_cast<int>(wanted.size()); ++i) {
        const int colour = rom.u16le(offset + i * 2);
        if (colour != wanted[static_cast<std::size_t>(i)]) {
            return {i, colour, wanted[static_cast<std::size_t>(i)]};
        }
    }
    return {};
}

// Does the same as check_screen_colours() but words the message differently, with the expected
// value first.
Result check_battle_colours(const RomFile& rom, int offset, std::span<const int> wanted,
                            const std::string& label) {
    const Difference found = first_difference(rom, offset, wanted);
    return found.index < 0
               ? Result()
               : Result::refusal(format_text("%s colour %d: expected $%04X, read $%04X.",
                                             label.c_str(), found.index, found.wanted, found.read));
}

/// A summary page: its palette, then the colour of its paper.
Result check_stats_page(const RomFile& rom, const LayoutProfile& layout, int page) {
    const auto row = static_cast<std::size_t>(page);
    Result colours = check_battle_colours(rom, stats_page_palette_offset(layout, page),
                                          STATS_SCREEN_PAGE_PALETTES[row],
                                          format_text("Stats page palette %d", page));
    // The tint is judged only if the palette was right, so a page with both faults reports its
    // palette.
    const int tint = rom.u16le(stats_page_tint_offset(layout, page));
    if (colours.ok && tint != STATS_SCREEN_PAGE_TINTS[row]) {
        return Result::refusal(format_text("Stats page tint %d: expected $%04X, read $%04X.", page,
                                           STATS_SCREEN_PAGE_TINTS[row], tint));
    }
    return colours;
}

} // namespace

Result check_screen_colours(const RomFile& rom, int offset, std::span<const int> wanted,
                            const char* label) {
    const Difference found = first_difference(rom, offset, wanted);
    return found.index < 0
               ? Result()
               : Result::refusal(format_text("%s colour %d is $%04X, expected $%04X.", label,
                                             found.index, found.read, found.wanted));
}

// Bit 15 is no part of a colour, so a word that has it set shows that the offset points at
// something else.
Result verify_palettes(const RomFile& rom, const LayoutProfile& layout) {
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        int all = 0;
        for (int i = 0; i < 4; ++i) {
            const int colour = rom.u16le(palette_offset(layout, species) + i * 2);
            if (colour & 0x8000) {
                return Result::refusal(format_text(
                    "Palette %d has bit 15 set ($%04X); not colour data.", species, colour));
            }
            // The words are joined with OR, so the result is 0 only if all four are. A palette of
            // 0, 0, 0 and $0001 still passes.
            all |= colour;
        }
        if (all == 0) {
            return Result::refusal(format_text("Palette %d is blank.", species));
        }
    }
    return {};
}

Result check_battle_palettes(const RomFile& rom, const LayoutProfile& layout) {
    Result result;
    // Each of the three loops tests `result.ok` before its first turn. After a refusal the later
    // loops do nothing, and the first message is what the caller gets.
    for (std::size_t i = 0; result.ok && i < BAR_PALETTES.size(); ++i) {
        result = check_battle_colours(rom, bar_palette_offset(layout, static_cast<int>(i)),
                                      BAR_PALETTES[i],
                                      "Bar palette " + std::string(BAR_PALETTE_NAMES[i]));
    }
    for (int page = 0; result.ok && page < STATS_PAGE_PALETTES; ++page) {
        result = check_stats_page(rom, layout, page);
    }
    for (std::size_t i = 0; result.ok && i < BATTLE_OBJECT_PALETTES.size(); ++i) {
        result = check_battle_colours(
            rom, record_offset(layout.battle_object_palettes, static_cast<int>(i), PALETTE_BYTES),
            BATTLE_OBJECT_PALETTES[i],
            "Battle object palette " + std::string(BATTLE_OBJECT_PALETTE_NAMES[i]));
    }
    return result;
}

Result verify_text_bg_palette(const RomFile& rom, const LayoutProfile& layout) {
    const int offset = layout.text_bg_palette.offset;
    // A negative offset means that the layout has no such palette, which is no fault.
    if (offset < 0) {
        return {};
    }
    if (!rom.in_bounds(offset, PALETTE_BYTES)) {
        return Result::refusal("The text palette is outside the cartridge.");
    }
    return check_screen_colours(rom, offset, TEXT_BG_COLORS, "Text palette");
}

Result verify_gender_screen(const RomFile& rom, const LayoutProfile& layout) {
    const auto [tile, palette] = layout.gender_screen;
    // Only a layout that lacks both parts is excused. With just one of them present, the check
    // goes on to the bounds test.
    if (tile < 0 && palette < 0) {
        return {};
    }
    // This comes before any read, so that a wrong offset is told as such and not as a wrong
    // colour.
    if (!rom.in_bounds(palette, PALETTE_BYTES) || !rom.in_bounds(tile, TILE_BYTES_2BPP)) {
        return Result::refusal("Gender screen graphics are outside the cartridge.");
    }
    Result colours = check_screen_colours(rom, palette, GENDER_SCREEN_COLORS, "Gender screen");
    if (!colours.ok) {
        return colours;
    }
    for (int row = 0; row < 8; ++row) {
        // A row of a tile is two bytes, the low bits of its eight pixels and then the high bits.
        // Read as a little-endian word, $00FF is $FF followed by $00, so each pixel has low bit 1
        // and high bit 0, which is index 1.
        if (rom.u16le(tile + row * 2) != 0x00FF) {
            return Result::refusal(format_text("Gender screen tile row %d is not a solid index %d.",
                                               row, GENDER_SCREEN_FILL_INDEX));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
