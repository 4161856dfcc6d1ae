/*
 * Reads the words of the intro, the names it offers, the letter grids for entering a name and the
 * ratings that go with a dex count. The two import functions put their result into the job's cache
 * themselves, while the two read functions return theirs to the caller.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/pages.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// The names on offer: rows of one text, the first of which asks for another name.
List read_names(const RomFile& rom, int at) {
    List names;
    for (int row = 0; row < INTRO_NAME_ROWS; ++row) {
        std::string name;
        int letters = 0;
        // When the loop ends, the offset stands on the code that stopped it, and the step below
        // passes that code. This also holds for a name of exactly INTRO_NAME_MAX letters, whose
        // separator is still unread.
        for (int code = rom.u8(at); letters < INTRO_NAME_MAX && code != Gen1Text::NEXT_LINE &&
                                    code != Gen1Text::TERMINATOR;
             code = rom.u8(++at)) {
            name += Gen1Text::character(code);
            ++letters;
        }
        ++at;
        names.push_back(Value(name));
    }
    return names;
}

/// Rows of letters, and below them the label that changes their case.
List read_keyboard(const RomFile& rom, int at) {
    List rows = byte_rows(rom, at, ALPHABET_ROWS, ALPHABET_COLUMNS);
    rows.push_back(number_list(bytes_before(rom, at + ALPHABET_ROWS * ALPHABET_COLUMNS,
                                            Gen1Text::TERMINATOR, ALPHABET_LABEL_LENGTH)));
    return rows;
}

} // namespace

void import_intro_text(Gen1Job& job) {
    Record texts = facility_texts(job.rom, job.layout, INTRO_TEXT_AT);
    const Record names = facility_texts(job.rom, job.layout, INTRO_NAME_TEXT_AT);
    texts.insert(names.begin(), names.end());
    job.keep(RomCache::INTRO_TEXT, std::move(texts));
}

void import_name_input_chars(Gen1Job& job) {
    const int lower = job.layout.intro_alphabet;
    // The grid at the higher address goes first, so index 0 is the one ALPHABET_STRIDE further on
    // and index 1 the one at the layout's offset.
    job.keep(RomCache::NAME_INPUT_CHARS,
             List{read_keyboard(job.rom, lower + ALPHABET_STRIDE), read_keyboard(job.rom, lower)});
}

Value read_intro_names(const RomFile& rom, const LayoutProfile& layout) {
    return Record{{"player", read_names(rom, layout.default_names_player)},
                  {"rival", read_names(rom, layout.default_names_rival)}};
}

Value read_hollick_ratings(const RomFile& rom, const LayoutProfile& layout) {
    List ratings;
    for (int row = 0; row < DEX_RATING_ROWS; ++row) {
        // A row is one byte of threshold and then the pointer to its text, which is why the
        // pointer is read at + 1.
        const int at = layout.dex_ratings + row * DEX_RATING_ROW_SIZE;
        ratings.push_back(Record{{"threshold", rom.u8(at)},
                                 {"text", facility_text(rom, near_target(rom, at + 1))}});
    }
    // The text with the counts has no offset of its own: it ends where the table of ratings
    // begins.
    return Record{{"counts", facility_text(rom, layout.dex_ratings - TEXT_FAR_STUB_BYTES)},
                  {"ratings", std::move(ratings)}};
}

} // namespace tavrel::Gen1Import
