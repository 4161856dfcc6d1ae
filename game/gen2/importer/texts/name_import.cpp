/*
 * Turns the keyboards, string buffer addresses and introduction texts of a dump into lists and
 * records, which the job keeps under their RomCache keys. The mail items and palettes are returned
 * to the caller instead. Nothing is compared here; places and sizes come from the layout and its
 * constants.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/gen2/layout/texts/text_runs.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Gives one list of numbers for each row, with the row's full width in bytes.
List key_rows(const RomFile& rom, int table, int rows, int row_bytes) {
    List result;
    for (int row = 0; row < rows; ++row) {
        result.push_back(number_list(rom.view(table + row * row_bytes, row_bytes)));
    }
    return result;
}

} // namespace

void import_name_input_chars(Gen2Job& job) {
    List tables;
    for (const int rows : NAME_INPUT_TABLE_ROWS) {
        // The number of tables stored so far is the index of the next one, so this must be read
        // before the push.
        const int table = name_input_table_offset(job.layout, static_cast<int>(tables.size()));
        tables.push_back(key_rows(job.rom, table, rows, NAME_INPUT_ROW_BYTES));
    }
    // The mail tables follow the naming tables in the same list: mail table 0 has the index
    // NAME_INPUT_TABLE_ROWS.size().
    for (int table = 0; table < MAIL_INPUT_TABLES; ++table) {
        tables.push_back(key_rows(job.rom, mail_input_table_offset(job.layout, table),
                                  MAIL_INPUT_TABLE_ROWS, MAIL_INPUT_ROW_BYTES));
    }
    job.keep(RomCache::NAME_INPUT_CHARS, std::move(tables));
}

void import_text_buffers(Gen2Job& job) {
    List addresses;
    for (int i = 0; i < STRING_BUFFER_POINTER_COUNT; ++i) {
        addresses.push_back(job.rom.u16le(string_buffer_pointer_offset(job.layout, i)));
    }
    job.keep(RomCache::TEXT_BUFFERS, std::move(addresses));
}

void import_intro_text(Gen2Job& job) {
    Record texts;
    if (!add_direct_texts(texts, job.rom, job.layout.intro_text, intro_texts(),
                          INTRO_TEXT_MAX_BYTES)) {
        // A failure can come after some texts were already added, so the record is emptied to keep
        // all or none.
        texts.clear();
    }
    job.keep(RomCache::INTRO_TEXT, std::move(texts));
}

Value read_mail_items(const RomFile& rom, const LayoutProfile& layout) {
    // The end marker behind the items is left out.
    return number_list(rom.view(layout.mail.items, MAIL_ITEM_COUNT));
}

Value read_mail_palettes(const RomFile& rom, const LayoutProfile& layout) {
    List palettes;
    for (int i = 0; i < MAIL_PALETTE_COUNT; ++i) {
        // Two bytes a colour, so palette i starts i * MAIL_PALETTE_COLOURS * 2 bytes into the
        // block.
        palettes.push_back(read_colours(rom, layout.mail.palettes + i * MAIL_PALETTE_COLOURS * 2,
                                        MAIL_PALETTE_COLOURS));
    }
    return palettes;
}

} // namespace tavrel::Gen2Import
