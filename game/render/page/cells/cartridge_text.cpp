/*
 * Lays a string into cells code by code: NEXT_LINE goes back to the starting column, a word moves
 * on by its encoded length, and another code takes one cell.
 */
#include "game/render/page/cells/cartridge_text.h"

#include "game/import/text/gen1_text.h"

namespace tavrel {

namespace {

constexpr int FIRST_WORD = 0x54, LAST_WORD = 0x5E;

/// Nothing for a code that is a letter, or that steers the text.
Bytes word_of(int code, const Lettering& lettering) {
    const std::string_view word = lettering.character(code);
    // Empty bytes send the caller to its plain branch, so a code outside the range, or one whose
    // entry is empty or starts with '<' or a newline, is set unchanged.
    const bool printed = code >= FIRST_WORD && code <= LAST_WORD && !word.empty() &&
                         !word.starts_with('<') && !word.starts_with('\n');
    return printed ? lettering.encode(word, Gen2Text::FONT_MAIN) : Bytes();
}

} // namespace

void put_cartridge_text(CellMap& cells, Point at, ByteView string, const Lettering& lettering,
                        int line_step) {
    const int left = at.x;
    for (const int code : string) {
        if (code == Gen1Text::NEXT_LINE) {
            at = {left, at.y + line_step};
        } else if (const Bytes word = word_of(code, lettering); !word.empty()) {
            cells.put(at, word);
            at.x += static_cast<int>(word.size());
        } else {
            cells.set(at, code);
            ++at.x;
        }
    }
}

} // namespace tavrel
