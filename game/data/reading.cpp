/*
 * Turns loosely typed values from records into plain C++ ones: numbers, texts, bytes, cells and
 * palettes. The functions keep no state, and those that take a row and a key fetch the value and
 * convert it as the others do. Palettes build on each other: pair_palette() takes two colours
 * through colors_of() and falls back on plain_palette().
 */
#include "game/data/reading.h"

#include "game/import/cache/rom_cache.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

const Record& record_at(const List& list, std::int64_t index) {
    return as_record(value_at(list, index));
}

std::vector<int> numbers_of(const Value& value) {
    const List& list = as_list(value);
    std::vector<int> numbers;
    numbers.reserve(list.size());
    for (const Value& entry : list) {
        // One number is added for each entry, so positions match those of the list even where an
        // entry is not a number.
        numbers.push_back(as_small_int(entry));
    }
    return numbers;
}

std::vector<int> numbers_of(const Record& row, std::string_view key) {
    return numbers_of(value_of(row, key));
}

Cell cell_of(const List& pair) {
    // Column first, then row.
    return {as_small_int(value_at(pair, 0)), as_small_int(value_at(pair, 1))};
}

Bytes byte_list_of(const Record& row, std::string_view key) {
    return packed_bytes(value_of(row, key));
}

std::vector<Bytes> byte_lists_of(const List& rows) {
    std::vector<Bytes> lists;
    lists.reserve(rows.size());
    for (const Value& row : rows) {
        lists.push_back(packed_bytes(row));
    }
    return lists;
}

std::vector<std::string> texts_of(const Record& row, std::string_view key) {
    std::vector<std::string> texts;
    for (const Value& entry : list_of(row, key)) {
        texts.push_back(as_text(entry));
    }
    return texts;
}

Palette colors_of(const List& packed) {
    Palette colors;
    colors.reserve(packed.size());
    for (const Value& word : packed) {
        colors.push_back(VellPalette::from_packed(as_small_int(word)));
    }
    return colors;
}

Palette colors_of(const List& packed, std::int64_t first, std::int64_t count) {
    Palette colors;
    // It is all or nothing: asking for 2 colours from position 2 of a list of 3 gives an empty
    // palette, not the one colour left.
    if (fits(first, count, packed.size())) {
        for (std::int64_t i = first; i < first + count; ++i) {
            colors.push_back(
                VellPalette::from_packed(as_small_int(packed[static_cast<std::size_t>(i)])));
        }
    }
    return colors;
}

Palette pair_palette(const List& packed) {
    const Palette pair = colors_of(packed, 0, 2);
    // Since colors_of() gives either both colours or none, empty is the only case to look for.
    // Words after the second are ignored.
    return pair.empty() ? plain_palette() : VellPalette::pic_palette(pair);
}

Palette plain_palette() {
    // Four colours, as many as a picture has shades, running from light to dark.
    return {WHITE, WHITE, BLACK, BLACK};
}

} // namespace tavrel
