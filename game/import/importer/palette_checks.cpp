/*
 * Tests colours and one tile of the dump, so that a wrong offset is refused before the import
 * reads from it. The palettes of the species are only tested for being plausible, since no values
 * are known here; the text palette and the gender screen are compared word by word, and pass
 * unread if the layout lacks them.
 */
#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"
#include "game/import/layout/creature_offsets.h"
#include "game/import/layout/font.h"
#include "game/import/layout/sheets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

constexpr int TEXT_BG_COLORS[] = {0x7FFF, 0x7268, 0x40A5, 0};
constexpr int GENDER_SCREEN_COLORS[] = {0x7FFF, 0x7FC9, 0x7D61, 0};
// Four colours of two bytes.
constexpr int PALETTE_BYTES = 8;

/// Compares four colours; the label begins the message.
Result check_colours(const RomFile& rom, int offset, std::span<const int> wanted,
                     const char* label) {
    for (int i = 0; i < static_cast<int>(wanted.size()); ++i) {
        const int colour = rom.u16le(offset + i * 2),
                  expected = wanted[static_cast<std::size_t>(i)];
        if (colour != expected) {
            return Result::refusal(
                format_text("%s colour %d is $%04X, expected $%04X.", label, i, colour, expected));
        }
    }
    return {};
}

} // namespace

Result verify_palettes(const RomFile& rom, const LayoutProfile& layout) {
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        int all = 0;
        for (int i = 0; i < 4; ++i) {
            const int colour = rom.u16le(palette_offset(layout, species) + i * 2);
            // A colour takes 15 bits: $7FFF is the highest that passes, $8000 the first that is
            // refused.
            if (colour & 0x8000) {
                return Result::refusal(format_text(
                    "Palette %d has bit 15 set ($%04X); not colour data.", species, colour));
            }
            // Gathers the bits of the four colours, so 0, 0, 0, 1 still passes and only four zeros
            // count as blank.
            all |= colour;
        }
        if (all == 0) {
            return Result::refusal(format_text("Palette %d is blank.", species));
        }
    }
    return {};
}

Result verify_text_bg_palette(const RomFile& rom, const LayoutProfile& layout) {
    const int offset = layout.text_bg_palette.offset;
    // A negative offset means that the layout has no such palette, which is no reason to refuse
    // the dump.
    if (offset < 0) {
        return {};
    }
    if (!rom.in_bounds(offset, PALETTE_BYTES)) {
        return Result::refusal("The text palette is outside the cartridge.");
    }
    return check_colours(rom, offset, TEXT_BG_COLORS, "Text palette");
}

Result verify_gender_screen(const RomFile& rom, const LayoutProfile& layout) {
    const auto [tile, palette] = layout.gender_screen;
    // Nothing is left to check only if both are missing; one alone goes on to the bounds test.
    if (tile < 0 && palette < 0) {
        return {};
    }
    if (!rom.in_bounds(palette, PALETTE_BYTES) || !rom.in_bounds(tile, TILE_BYTES_2BPP)) {
        return Result::refusal("Gender screen graphics are outside the cartridge.");
    }
    Result colours = check_colours(rom, palette, GENDER_SCREEN_COLORS, "Gender screen");
    if (!colours.ok) {
        return colours;
    }
    for (int row = 0; row < 8; ++row) {
        // A row is two bytes, the low bits of its eight pixels first. FF 00 reads as $00FF and
        // gives index 1 to all eight.
        if (rom.u16le(tile + row * 2) != 0x00FF) {
            return Result::refusal(format_text("Gender screen tile row %d is not a solid index %d.",
                                               row, GENDER_SCREEN_FILL_INDEX));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
