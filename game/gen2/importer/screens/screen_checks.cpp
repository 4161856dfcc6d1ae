/*
 * Tests whether a layout profile's offsets for the map name sign, the phone icon, the pack and the
 * PC lead to the data expected in a cartridge. The checks look at bounds first and then at
 * something harder to match by chance: the distance to a neighbour, exact bytes or colours, or the
 * size of an unpacked stream. The first mismatch ends a check with a refusal that names it. A
 * default Result means that nothing was wrong, and verify_pack relies on its being ok to go on to
 * the second palette set.
 */
#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/import/codecs/gen2_lz.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// In bytes from the start of the font. Refusals print it in hex, as $D24.
constexpr int PHONE_ICON_FONT_GAP = 3364;

// The tables below are flat, so colour i belongs to palette i / PACK_PALETTE_COLORS.
constexpr int PACK_COLOURS = PACK_PALETTES * PACK_PALETTE_COLORS;
constexpr int PACK_NAME_TILEMAP_GAP = 309; ///< from the pockets' names to the menu's tiles

// clang-format off
constexpr int PACK_TOVAN_COLORS[PACK_COLOURS] = {
    0x7FFF, 0x7DEF, 0x7C00, 0x0000,  0x7FFF, 0x7DEF, 0x7C00, 0x0000,
    0x7D7F, 0x7DEF, 0x7C00, 0x0000,  0x7FFF, 0x7DEF, 0x7C00, 0x001F,
    0x7FFF, 0x7DEF, 0x001F, 0x0000,  0x7FFF, 0x1E67, 0x1E67, 0x0000,
};
// Expected at female_palettes. The last palette is the same as in the table above, so that one
// alone cannot tell the two sets apart.
constexpr int PACK_NERRA_COLORS[PACK_COLOURS] = {
    0x7FFF, 0x7DDF, 0x7CFF, 0x0000,  0x7FFF, 0x7DDF, 0x7CFF, 0x0000,
    0x7DEF, 0x7DDF, 0x7CFF, 0x0000,  0x7FFF, 0x7DDF, 0x7CFF, 0x001F,
    0x7FFF, 0x7DDF, 0x001F, 0x0000,  0x7FFF, 0x1E67, 0x1E67, 0x0000,
};

/// The marks of mail and of items, and two arrows.
constexpr int PC_MAIL_BYTES[PC_MAIL_TILES * TILE_BYTES_2BPP] = {
    0xFF, 0xFF, 0xFF, 0x81, 0xFF, 0xC3, 0xFF, 0xA5, 0xFF, 0x99, 0xFF, 0x81, 0xFF, 0x81, 0xFF, 0xFF,
    0xFF, 0xFF, 0x81, 0xFF, 0xFF, 0xFF, 0xBD, 0xE7, 0xBD, 0xFF, 0x81, 0xFF, 0x81, 0xFF, 0xFF, 0xFF,
    0x00, 0x00, 0x38, 0x38, 0x3C, 0x3C, 0x3E, 0x3E, 0x3E, 0x3E, 0x3C, 0x3C, 0x38, 0x38, 0x00, 0x00,
    0x00, 0x00, 0x1C, 0x1C, 0x3C, 0x3C, 0x7C, 0x7C, 0x7C, 0x7C, 0x3C, 0x3C, 0x1C, 0x1C, 0x00, 0x00,
};
// As 16-bit words, low byte first: 0x01FF stands in the cartridge as FF 01.
constexpr int PC_ORANGE_COLORS[PC_PALETTE_COLORS] = {0x01FF, 0x0197, 0x00EF, 0x0000};
// clang-format on

constexpr int PC_SELECT_MAX_PADDING = 4;

// Compares one whole set, colour by colour. The span must hold at least PACK_COLOURS entries,
// since it is indexed without a test; the set's name serves only the message.
Result check_pack_palettes(const RomFile& rom, const char* set, int offset,
                           std::span<const int> colours) {
    if (offset < 0) {
        return {}; // the first two editions have one set
    }
    // A colour takes two bytes, so colour 5 is read at offset + 10.
    if (!rom.in_bounds(offset, PACK_COLOURS * 2)) {
        return Result::refusal("Pack palettes are outside the cartridge.");
    }
    for (int i = 0; i < PACK_COLOURS; ++i) {
        const int expected = colours[static_cast<std::size_t>(i)];
        if (rom.u16le(offset + i * 2) != expected) {
            return Result::refusal(format_text("Pack %s colour %d is $%04X, expected $%04X.", set,
                                               i, rom.u16le(offset + i * 2), expected));
        }
    }
    return {};
}

} // namespace

// The sign's bytes are not compared. Its place is vouched for by its neighbour: it has to end
// exactly where the up arrow begins.
Result verify_map_entry_sign(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int BYTES = MAP_ENTRY_SIGN_TILES * TILE_BYTES_2BPP;
    const int sign = layout.map_entry_sign;
    if (sign < 0) {
        return {}; // the first two editions have none
    }
    if (!rom.in_bounds(sign, BYTES)) {
        return Result::refusal("The map name sign is outside the cartridge.");
    }
    // sign + BYTES is the first byte after the sign, so even one byte between the two is refused.
    if (sign + BYTES != layout.up_arrow.offset) {
        return Result::refusal(format_text(
            "The map name sign ends at $%X, expected the up arrow's $%X.",
            static_cast<unsigned>(sign + BYTES), static_cast<unsigned>(layout.up_arrow.offset)));
    }
    return {};
}

// Has no case for an absent icon: the layout must give an offset inside the cartridge and at the
// fixed distance from the font.
Result verify_phone_icon(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.phone_icon, TILE_BYTES_2BPP)) {
        return Result::refusal("The phone icon is outside the cartridge.");
    }
    const int distance = layout.phone_icon - font_offset(layout);
    if (distance != PHONE_ICON_FONT_GAP) {
        // The cast lets %X print the distance; an icon placed before the font would show as a very
        // large number.
        return Result::refusal(format_text("The phone icon sits $%X past the font, expected $%X.",
                                           static_cast<unsigned>(distance), PHONE_ICON_FONT_GAP));
    }
    return {};
}

// Checks bounds, then the distance between names and menu tiles, then the name cells, then both
// palette sets. The bounds come first because the cell loop reads the cartridge directly.
Result verify_pack(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Pack& pack = layout.pack;
    if (pack.menu_gfx < 0) {
        return {}; // no pack screen on this cartridge
    }
    if (!rom.in_bounds(pack.menu_gfx, PACK_MENU_TILES * TILE_BYTES_2BPP) ||
        !rom.in_bounds(pack_gfx_offset(layout), PACK_TILES * TILE_BYTES_2BPP) ||
        !rom.in_bounds(pack.pocket_names, PACK_NAME_CELLS)) {
        return Result::refusal("Pack graphics are outside the cartridge.");
    }
    // Positive when the names come first, as they must: they start 309 bytes, or $135, before the
    // menu's tiles.
    const int gap = pack.menu_gfx - pack.pocket_names;
    if (gap != PACK_NAME_TILEMAP_GAP) {
        return Result::refusal(
            format_text("The pack tilemap sits $%X before its sheet, expected $%X.",
                        static_cast<unsigned>(gap), PACK_NAME_TILEMAP_GAP));
    }
    // The names may use only tile numbers below PACK_FIRST_TILE; that number itself is already
    // refused.
    for (int cell = 0; cell < PACK_NAME_CELLS; ++cell) {
        const int tile = rom.u8(pack.pocket_names + cell);
        if (tile >= PACK_FIRST_TILE) {
            return Result::refusal(
                format_text("Pack tilemap cell %d is tile $%02X, past the sheet.", cell,
                            static_cast<unsigned>(tile)));
        }
    }
    // The second set is looked at only if the first passes, so a refusal speaks of the first set
    // that differs.
    Result colours = check_pack_palettes(rom, "palettes", pack.palettes, PACK_TOVAN_COLORS);
    return colours.ok ? check_pack_palettes(rom, "female_palettes", pack.female_palettes,
                                            PACK_NERRA_COLORS)
                      : colours;
}

Result verify_pc(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Pc& pc = layout.pc;
    // Both offsets must be negative for the screen to count as absent. If just one is, the test
    // below refuses it: select_gfx 100 with mail_gfx -1 fails because 100 >= -1.
    if (pc.select_gfx < 0 && pc.mail_gfx < 0) {
        return {}; // no PC screen on this cartridge
    }
    constexpr int MAIL_BYTES = PC_MAIL_TILES * TILE_BYTES_2BPP;
    if (!rom.in_bounds(pc.mail_gfx, MAIL_BYTES) ||
        !rom.in_bounds(pc.orange_palette, PC_PALETTE_COLORS * 2) || pc.select_gfx < 0 ||
        pc.select_gfx >= pc.mail_gfx) {
        return Result::refusal("PC graphics are outside the cartridge.");
    }
    // The mail tiles are stored uncompressed, so they can be compared byte for byte. Once they
    // match, their start is a firm end mark for the compressed tiles before them.
    for (int i = 0; i < MAIL_BYTES; ++i) {
        if (rom.u8(pc.mail_gfx + i) != PC_MAIL_BYTES[i]) {
            return Result::refusal(format_text("PCMailGFX byte %d is $%02X, expected $%02X.", i,
                                               rom.u8(pc.mail_gfx + i), PC_MAIL_BYTES[i]));
        }
    }
    for (int i = 0; i < PC_PALETTE_COLORS; ++i) {
        const int colour = rom.u16le(pc.orange_palette + i * 2);
        if (colour != PC_ORANGE_COLORS[i]) {
            return Result::refusal(format_text("PC orange colour %d is $%04X, expected $%04X.", i,
                                               colour, PC_ORANGE_COLORS[i]));
        }
    }
    // The decompressor is kept in a variable because consumed() is asked below for the length of
    // this same stream.
    Gen2Lz lz;
    const std::size_t size = lz.decompress(rom.bytes(), pc.select_gfx).size();
    constexpr int SELECT_BYTES = PC_SELECT_TILES * TILE_BYTES_2BPP;
    if (size != SELECT_BYTES) {
        return Result::refusal(
            format_text("PCSelectLZ decompresses to %zu bytes, expected %d.", size, SELECT_BYTES));
    }
    // Bytes left between the end of the packed stream and the mail tiles. With select_gfx at 1000,
    // 500 bytes consumed and mail_gfx at 1502 the gap is 2, which passes as padding; 5 would be
    // too many, and a negative gap means that the stream runs into the mail tiles.
    const int gap = pc.mail_gfx - pc.select_gfx - lz.consumed();
    if (gap < 0 || gap > PC_SELECT_MAX_PADDING) {
        return Result::refusal(format_text("PCSelectLZ ends %d bytes before PCMailGFX.", gap));
    }
    return {};
}

} // namespace tavrel::Gen2Import
