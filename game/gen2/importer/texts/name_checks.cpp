/*
 * Compares the naming screen's keyboards and markers, the mail data, the introduction's texts and
 * the string buffer addresses of a dump with values known beforehand, at the places the layout
 * gives. Each public check returns an empty Result if everything fits and otherwise a refusal for
 * the first mismatch it meets. The helpers in the unnamed namespace do the comparing. check_keys
 * and check_marker read without a bounds check of their own, so their callers test a range first.
 * Nothing is stored here, and no public check relies on another having run.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// A keyboard's table: the first row counts up from a letter, the last one shows the commands.
struct KeyTable {
    const char* what; ///< begins the messages
    // The number serves only the messages; the offset is where the table's first key lies in the
    // ROM.
    int number, offset;
    // row_bytes is the full width of a row in the ROM, while columns counts only the letters that
    // are compared in the first row.
    int rows, row_bytes, columns;
    int first_letter;
    // Has to be exactly row_bytes long, because the comparison also fails when the lengths differ.
    ByteView commands;
};

// Tests the first row key by key and the last row as a whole; the rows between them are not
// compared. The caller must already know that the table lies inside the cartridge.
Result check_keys(const RomFile& rom, const KeyTable& table) {
    for (int column = 0; column < table.columns; ++column) {
        // Letters stand one column stride apart, in the mail tables as well: column 2 is read at
        // offset + 2 * NAME_INPUT_COLUMN_STRIDE and must be first_letter + 2.
        const int code = rom.u8(table.offset + column * NAME_INPUT_COLUMN_STRIDE);
        if (code != table.first_letter + column) {
            return Result::refusal(format_text("%s table %d letter %d is $%02X, expected $%02X.",
                                               table.what, table.number, column, code,
                                               table.first_letter + column));
        }
    }
    // The last row begins behind rows - 1 full rows, so in a table of 5 rows it lies 4 * row_bytes
    // past the start.
    if (!std::ranges::equal(
            rom.view(table.offset + (table.rows - 1) * table.row_bytes, table.row_bytes),
            table.commands)) {
        return Result::refusal(
            format_text("%s table %d has no command row.", table.what, table.number));
    }
    return {};
}

/// A marker is a tile of one bit a pixel with ink in two neighbouring rows.
Result check_marker(const RomFile& rom, int offset, int first_ink_row) {
    constexpr int INK = 127;
    for (int row = 0; row < 8; ++row) {
        // With first_ink_row 3, rows 3 and 4 must read 127 and the other six 0. The largest value
        // that still leaves two inked rows in the tile is 6.
        const int expected = row == first_ink_row || row == first_ink_row + 1 ? INK : 0;
        const int read = rom.u8(offset + row);
        if (read != expected) {
            return Result::refusal(
                format_text("Name entry marker at $%X row %d is $%02X, expected $%02X.",
                            static_cast<unsigned>(offset), row, read, expected));
        }
    }
    return {};
}

// The first colour of each palette as u16le returns it, in the order of the palettes in the ROM.
// check_mail_palettes indexes this by palette number, so there must be an entry for each of
// MAIL_PALETTE_COUNT.
constexpr int MAIL_PALETTE_FIRST[] = {0x2FF4, 0x7E8F, 0x7E38, 0x473F, 0x7F53,
                                      0x727F, 0x5E33, 0x7F47, 0x57F5, 0x7F47};
// The bytes that must open the graphics block; the next table holds those that must close it. A
// wrong offset would have to match at both ends to pass.
constexpr std::uint8_t MAIL_GFX_FIRST_TILE[] = {0, 0, 0, 0, 255, 0, 0, 0};
constexpr std::uint8_t MAIL_GFX_LAST_TILE[] = {39, 39, 39, 39, 39, 39, 39, 39};

// check_mail_items counts to MAIL_ITEM_COUNT and uses the same index for MAIL_ITEMS, so a shorter
// list would be read past its end.
static_assert(MAIL_ITEMS.size() == MAIL_ITEM_COUNT);

Result check_mail_items(const RomFile& rom, int offset) {
    // The one byte more is the end marker, which is read after the loop.
    if (!rom.in_bounds(offset, MAIL_ITEM_COUNT + 1)) {
        return Result::refusal("MailItems is outside the cartridge.");
    }
    for (int i = 0; i < MAIL_ITEM_COUNT; ++i) {
        if (rom.u8(offset + i) != MAIL_ITEMS[i]) {
            return Result::refusal(format_text("MailItems entry %d is $%02X, expected $%02X.", i,
                                               rom.u8(offset + i), MAIL_ITEMS[i]));
        }
    }
    // Matching items alone would also accept a list that goes on behind them; the marker shows
    // that it stops here.
    return rom.u8(offset + MAIL_ITEM_COUNT) == MAIL_ITEM_END
               ? Result()
               : Result::refusal("MailItems does not end in -1.");
}

Result check_mail_keys(const RomFile& rom, const LayoutProfile& layout) {
    // The mail tables all have the same size, so one product gives the range to test before
    // check_keys reads.
    if (!rom.in_bounds(layout.mail.input_chars,
                       MAIL_INPUT_TABLES * MAIL_INPUT_TABLE_ROWS * MAIL_INPUT_ROW_BYTES)) {
        return Result::refusal("Mail input tables are outside the cartridge.");
    }
    for (int table = 0; table < MAIL_INPUT_TABLES; ++table) {
        // Capitals come first here, whereas the naming screen has its small letters in tables 0
        // and 1.
        const bool upper = table == 0;
        Result keys =
            check_keys(rom, {"Mail input", table, mail_input_table_offset(layout, table),
                             MAIL_INPUT_TABLE_ROWS, MAIL_INPUT_ROW_BYTES, MAIL_INPUT_COLUMNS,
                             upper ? MAIL_INPUT_UPPER_A : MAIL_INPUT_LOWER_A,
                             upper ? MAIL_INPUT_COMMAND_UPPER : MAIL_INPUT_COMMAND_LOWER});
        if (!keys.ok) {
            return keys;
        }
    }
    return {};
}

Result check_mail_gfx(const RomFile& rom, int offset) {
    if (!rom.in_bounds(offset, MAIL_GFX_BYTES)) {
        return Result::refusal("Mail graphics run past the cartridge.");
    }
    // Only the two ends of the block are compared. The last tile starts one tile's length before
    // the end of the block.
    const std::pair<int, ByteView> known[] = {
        {offset, MAIL_GFX_FIRST_TILE},
        {offset + MAIL_GFX_BYTES - TILE_BYTES_1BPP, MAIL_GFX_LAST_TILE},
    };
    for (const auto& [at, tile] : known) {
        if (!std::ranges::equal(rom.view(at, TILE_BYTES_1BPP), tile)) {
            return Result::refusal(format_text("Mail graphics tile at $%X is not its own.",
                                               static_cast<unsigned>(at)));
        }
    }
    return {};
}

Result check_mail_palettes(const RomFile& rom, int offset) {
    // A colour takes two bytes. Palette i therefore starts at offset + i * PALETTE_BYTES, and its
    // last colour begins two bytes before the next palette.
    constexpr int PALETTE_BYTES = MAIL_PALETTE_COLOURS * 2;
    if (!rom.in_bounds(offset, MAIL_PALETTE_COUNT * PALETTE_BYTES)) {
        return Result::refusal("Mail palettes are outside the cartridge.");
    }
    for (int i = 0; i < MAIL_PALETTE_COUNT; ++i) {
        const int at = offset + i * PALETTE_BYTES;
        if (rom.u16le(at) != MAIL_PALETTE_FIRST[i]) {
            return Result::refusal(format_text("Mail palette %d opens on $%04X, expected $%04X.", i,
                                               rom.u16le(at), MAIL_PALETTE_FIRST[i]));
        }
        if (rom.u16le(at + PALETTE_BYTES - 2) != 0) {
            return Result::refusal(format_text("Mail palette %d does not end in black.", i));
        }
    }
    return {};
}

} // namespace

Result verify_name_input_chars(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.name_input_chars, NAME_INPUT_BLOCK_BYTES)) {
        return Result::refusal("Name input table is outside the cartridge.");
    }
    // The tables may differ in height, so the rows of each come from NAME_INPUT_TABLE_ROWS, whose
    // size also says how many tables there are.
    for (int table = 0; table < static_cast<int>(NAME_INPUT_TABLE_ROWS.size()); ++table) {
        const bool lower = table < 2;
        Result keys = check_keys(
            rom, {"Name input", table, name_input_table_offset(layout, table),
                  NAME_INPUT_TABLE_ROWS[static_cast<std::size_t>(table)], NAME_INPUT_ROW_BYTES,
                  NAME_INPUT_COLUMNS, lower ? NAME_INPUT_LOWER_A : NAME_INPUT_UPPER_A,
                  lower ? NAME_INPUT_COMMAND_LOWER : NAME_INPUT_COMMAND_UPPER});
        if (!keys.ok) {
            return keys;
        }
    }
    const int start = naming_border_offset(layout), middle = naming_middle_line_offset(layout),
              under = naming_under_line_offset(layout);
    // The range runs from the border tile to the last byte of the under line's tile. The border's
    // own pixels are not compared.
    if (!rom.in_bounds(start, under + TILE_BYTES_1BPP - start)) {
        return Result::refusal("Name input graphics run past the cartridge.");
    }
    // The middle line has its ink in rows 3 and 4, the under line in rows 6 and 7, at the bottom
    // of the tile.
    Result marker = check_marker(rom, middle, 3);
    return marker.ok ? check_marker(rom, under, 6) : marker;
}

Result verify_mail(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Mail& mail = layout.mail;
    if (mail.items < 0 && mail.gfx < 0) {
        return Result::refusal("The cartridge has no mail block.");
    }
    // Each later step runs only while the result is still good, so the first refusal is the one
    // returned. For the icon only the range is tested, not the pixels.
    Result result = check_mail_items(rom, mail.items);
    if (result.ok) {
        result = check_mail_keys(rom, layout);
    }
    if (result.ok) {
        result = check_mail_gfx(rom, mail.gfx);
    }
    if (result.ok) {
        result = check_mail_palettes(rom, mail.palettes);
    }
    if (result.ok && !rom.in_bounds(mail.icon, MAIL_ICON_TILES * TILE_BYTES_2BPP)) {
        result = Result::refusal("The mail icon is outside the cartridge.");
    }
    return result;
}

Result verify_intro_text(const RomFile& rom, const LayoutProfile& layout) {
    for (const IntroText& text : intro_texts()) {
        const int offset = layout.intro_text.*text.offset;
        if (offset < 0) {
            // This is the one text that may be absent; a negative offset for another one is
            // refused.
            if (text.offset == &LayoutProfile::IntroText::gender) {
                continue; // the first two editions do not ask
            }
            return Result::refusal(format_text("Intro text %s has no offset.", text.key));
        }
        if (rom.u8(offset) != TEXT_MACRO_START) {
            return Result::refusal(
                format_text("Intro text %s does not open with the text macro.", text.key));
        }
        const ExpectedText expected = layout.text(std::string("intro_text.") + text.key);
        // Decoding starts behind the macro byte and the bytes to skip: at offset + 2 for
        // hollick_7, whose skip is 1, and at offset + 1 for the others.
        const std::string read =
            Gen2Text::decode(rom, offset + 1 + text.skip, INTRO_TEXT_MAX_BYTES);
        if (!expected.opens(read)) {
            // Up to INTRO_TEXT_MAX_BYTES were decoded, so the message shows only as many
            // characters as the expected opening has.
            return Result::refusal(
                format_text("Intro text %s reads \"%s\", not \"%s\".", text.key,
                            first_characters(read, character_count(expected.value())).c_str(),
                            expected.c_str()));
        }
    }
    return {};
}

Result verify_string_buffer_pointers(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.string_buffer_pointers,
                       STRING_BUFFER_POINTER_COUNT * STRING_BUFFER_POINTER_SIZE)) {
        return Result::refusal("String buffer pointers are outside the cartridge.");
    }
    const auto address = [&](int index) {
        return rom.u16le(string_buffer_pointer_offset(layout, index));
    };
    for (int i = 0; i < STRING_BUFFER_POINTER_COUNT; ++i) {
        // WRAM covers $C000 to $DFFF, which makes $E000 the first address refused at the upper
        // end.
        if (address(i) < 0xC000 || address(i) >= 0xE000) {
            return Result::refusal(
                format_text("String buffer %d points at $%04X, which is not WRAM.", i, address(i)));
        }
    }
    // The distance counts whole buffers from the third one, as the five lie back to back. Were the
    // length 16 and the third buffer at $D100, buffer 1 would have to be at $D0E0 and buffer 5 at
    // $D120.
    const std::pair<int, int> buffers_from_third[] = {
        {STRING_BUFFER_1, -2}, {STRING_BUFFER_2, -1}, {STRING_BUFFER_4, 1}, {STRING_BUFFER_5, 2}};
    for (const auto& [index, distance] : buffers_from_third) {
        const int expected = address(STRING_BUFFER_3) + distance * STRING_BUFFER_LENGTH;
        if (address(index) != expected) {
            return Result::refusal(format_text("String buffer entry %d is $%04X, expected $%04X.",
                                               index, address(index), expected));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
