/*
 * Reads the household screens' tables out of the cartridge into records and lists for the
 * manifest. The layout gives the position of a block, and fixed distances and row sizes lead to
 * its parts. The readers do not report errors: a table that lies out of bounds or is malformed
 * mostly becomes an empty list or record, which the matching check turns into a refusal. Checks
 * and manifest share these functions, so a change to a returned shape or key affects both.
 */
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/format_rules.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/gen2/layout/world/services.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// What the rows of a PC's menu say, one after another, and behind them some lists of those that
/// are on offer at a time.
struct PcMenu {
    // Where the first row's text begins; the lists have no offset of their own and are found by
    // walking past the rows.
    int offset;
    std::span<const std::string_view> names; ///< of the rows
    int lists;
};

// Reserves the longest permitted length for each row, although the rows are packed and usually end
// sooner. The lists behind them are not covered by this test.
bool lies_inside(const RomFile& rom, const PcMenu& menu) {
    return rom.in_bounds(menu.offset,
                         static_cast<int>(menu.names.size()) * VELLCENTER_PC_ROW_MAX_BYTES);
}

Record read_pc_rows(const RomFile& rom, const PcMenu& menu) {
    Record rows;
    if (lies_inside(rom, menu)) {
        for (const std::string& row :
             Gen2Text::decode_sequence(rom, menu.offset, static_cast<int>(menu.names.size()),
                                       VELLCENTER_PC_ROW_MAX_BYTES)) {
            // The number of rows stored so far picks the next name: the first text goes under
            // names[0], the second under names[1]. This needs the names of a menu to be distinct.
            rows[menu.names[rows.size()]] = row;
        }
    }
    return rows;
}

/// All lists or none.
List read_pc_lists(const RomFile& rom, const PcMenu& menu) {
    if (!lies_inside(rom, menu)) {
        return {};
    }
    const int row_count = static_cast<int>(menu.names.size());
    std::int64_t at = menu.offset;
    // The rows vary in length, so their ends have to be followed one by one to reach the first
    // list.
    for (int row = 0; row < row_count; ++row) {
        at = Gen2Text::terminated_end(rom.bytes(), at, VELLCENTER_PC_ROW_MAX_BYTES);
    }
    List lists;
    for (int i = 0; i < menu.lists; ++i) {
        // A list is a count, that many row numbers and an end mark. With a count of 3 the view
        // takes the next four bytes, the last of which must be the mark, and the following list
        // starts five bytes after this one.
        const int count = rom.u8(at);
        const ByteView rows = rom.view(at + 1, count + 1);
        // The order matters: the count and the view are tested before the last byte and the row
        // numbers are looked at. Row numbers count from 0 and must name a row of this menu.
        const bool sound = count >= 1 && count <= row_count && !rows.empty() &&
                           rows.back() == VELLCENTER_PC_LIST_END &&
                           std::ranges::all_of(rows.first(static_cast<std::size_t>(count)),
                                               [&](int row) { return row < row_count; });
        if (!sound) {
            return {};
        }
        lists.push_back(number_list(rows.first(static_cast<std::size_t>(count))));
        at += count + 2;
    }
    return lists;
}

// The highest byte comes first, unlike in the two-byte values read with u16le: the bytes 1, 2, 3
// give 65536 + 512 + 3 = 66051.
int big_endian_24(const RomFile& rom, int offset) {
    return rom.u8(offset) << 16 | rom.u8(offset + 1) << 8 | rom.u8(offset + 2);
}

/// Where the cartridge itself would look for what lies at an offset.
Record banked_pointer(int offset) {
    // Bank 0 is addressed from 0 and the other banks through the window one bank size higher. An
    // offset of two bank sizes plus 5 becomes bank 2, address BANK_SIZE + 5.
    const int bank = RomFile::bank_of(offset);
    const int address = offset % RomFile::BANK_SIZE;
    return {{"bank", bank}, {"address", bank == 0 ? address : address + RomFile::BANK_SIZE}};
}

// Returns all rows or none. The flag takes two bytes at +3, which is why the sprite stands at +5.
List decoration_attributes(const RomFile& rom, int table) {
    List rows;
    if (rom.in_bounds(table, DECORATION_COUNT * DECORATION_ATTRIBUTE_SIZE)) {
        for (int i = 0; i < DECORATION_COUNT; ++i) {
            const int row = table + i * DECORATION_ATTRIBUTE_SIZE;
            rows.push_back(Record{{"type", rom.u8(row)},
                                  {"name", rom.u8(row + 1)},
                                  {"action", rom.u8(row + 2)},
                                  {"flag", rom.u16le(row + 3)},
                                  {"sprite", rom.u8(row + 5)}});
        }
    }
    return rows;
}

List decoration_names(const RomFile& rom, int table) {
    // The sum is made in 64 bits so that it cannot overflow. A negative table is turned away
    // separately, because adding the distance could lift it back into the cartridge.
    const std::int64_t names = std::int64_t{table} + DECORATION_NAMES_AT;
    if (table < 0 || !rom.in_bounds(names, DECORATION_NAME_COUNT * DECORATION_NAME_MAX_BYTES)) {
        return {};
    }
    const auto texts =
        Gen2Text::decode_sequence(rom, names, DECORATION_NAME_COUNT, DECORATION_NAME_MAX_BYTES);
    return List(texts.begin(), texts.end());
}

// Takes one byte more than there are ids, and that byte must be the end mark; otherwise the list
// counts as unread.
List decoration_ids(const RomFile& rom, int list) {
    constexpr int END = 0xFF;
    const ByteView ids = rom.view(list, DECORATION_ID_COUNT + 1);
    return ids.empty() || ids.back() != END ? List() : number_list(ids.first(DECORATION_ID_COUNT));
}

} // namespace

// Gathers the texts reached through the named stubs and, separately, the rating rows with a text
// each. verify_hollick_ratings tests the bounds of the rows before it calls for any text.
Value read_hollick_ratings(const RomFile& rom, const LayoutProfile& layout) {
    Record result;
    for (const NamedDistance& text : HOLLICK_TEXT_STUBS) {
        result[text.name] =
            read_hollick_text(rom, hollick_text_stub_offset(rom, layout, text.name));
    }
    List ratings;
    for (int i = 0; i < HOLLICK_RATING_COUNT; ++i) {
        const int row = hollick_rating_offset(layout, i);
        // The row holds only a two-byte address, so the text's stub is looked for in the bank
        // where the row itself lies.
        const int stub = RomFile::linear(RomFile::bank_of(row), rom.u16le(row + 3));
        ratings.push_back(Record{{"threshold", rom.u8(row)},
                                 {"sfx", rom.u16le(row + 1)},
                                 {"text", read_hollick_text(rom, stub)}});
    }
    result["ratings"] = std::move(ratings);
    return result;
}

Value read_vellcenter_pc(const RomFile& rom, const LayoutProfile& layout) {
    // Both menus are found from this one offset and read by the same helpers, so they differ only
    // in their position, row names and number of lists.
    const int pc = layout.vellcenter_pc;
    const PcMenu main{pc, VELLCENTER_PC_ROWS, VELLCENTER_PC_LISTS};
    const PcMenu players{record_offset(pc, 1, VELLCENTER_PC_PLAYERS_AT), VELLCENTER_PC_PLAYERS_ROWS,
                         VELLCENTER_PC_PLAYERS_LISTS};
    Record texts;
    for (const NamedDistance& text : VELLCENTER_PC_TEXT_AT) {
        texts[text.name] = read_hollick_text(rom, vellcenter_pc_text_offset(layout, text.name));
    }
    return Record{
        {"rows", read_pc_rows(rom, main)},
        {"lists", read_pc_lists(rom, main)},
        {"players_rows", read_pc_rows(rom, players)},
        {"players_lists", read_pc_lists(rom, players)},
        {"texts", std::move(texts)},
    };
}

Value read_decorations(const RomFile& rom, const LayoutProfile& layout) {
    return Record{
        {"attributes", decoration_attributes(rom, layout.decorations)},
        {"names", decoration_names(rom, layout.decorations)},
        {"ids", decoration_ids(rom, layout.decoration_ids)},
    };
}

// Both sets lie in one run of rows, so a single bounds test covers them. If it fails, the record
// is empty and lacks the script pointers too.
Value read_mom_phone(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int COUNT = MOM_ITEMS_1_COUNT + MOM_ITEMS_2_COUNT;
    const int items = record_offset(layout.mom_phone, 1, MOM_ITEMS_AT);
    if (!rom.in_bounds(items, COUNT * MOM_ITEM_SIZE)) {
        return Record();
    }
    List sets[2];
    for (int i = 0; i < COUNT; ++i) {
        const int row = items + i * MOM_ITEM_SIZE;
        // The index alone decides the set: the first MOM_ITEMS_1_COUNT rows go to "items_1", the
        // rest to "items_2". A row is a three-byte trigger, a three-byte cost, the kind and the
        // item.
        sets[i < MOM_ITEMS_1_COUNT ? 0 : 1].push_back(Record{{"trigger", big_endian_24(rom, row)},
                                                             {"cost", big_endian_24(rom, row + 3)},
                                                             {"kind", rom.u8(row + 6)},
                                                             {"item", rom.u8(row + 7)}});
    }
    return Record{
        {"items_1", std::move(sets[0])},
        {"items_2", std::move(sets[1])},
        {"item_script", banked_pointer(layout.mom_phone)},
        {"doll_script", banked_pointer(layout.mom_phone + MOM_DOLL_SCRIPT_AT)},
    };
}

Value read_glyvane_words(const RomFile& rom, const LayoutProfile& layout) {
    List words;
    // Skips entry 0, which verify_glyvane_words requires to repeat entry 1, so that index 0 of the
    // result is form A.
    for (int entry = 1; entry < GLYVANE_WORD_ENTRIES; ++entry) {
        const ByteView codes =
            rom.view(glyvane_word_offset(rom, layout, entry), GLYVANE_WORD_MAX_LENGTH);
        std::string word;
        for (const int code : codes) {
            if (code == GLYVANE_WORD_TERMINATOR) {
                break;
            }
            // One code outside the alphabet discards all words, so a caller never sees a partial
            // list.
            if (code < FIRST_GLYVANE_CHAR || code >= FIRST_GLYVANE_CHAR + GLYVANE_FORMS) {
                return List();
            }
            // The codes run in alphabetical order: FIRST_GLYVANE_CHAR + 2 becomes C.
            word += static_cast<char>('A' + code - FIRST_GLYVANE_CHAR);
        }
        // Also catches a view that came back empty, since the loop over it then adds no letter.
        if (word.empty()) {
            return List();
        }
        words.emplace_back(word);
    }
    return words;
}

Value read_glyvane_walls(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView codes =
        rom.view(layout.glyvane_walls, GLYVANE_WALL_COUNT * GLYVANE_WALL_MAX_LENGTH);
    List words;
    // Shared by all words, because they are packed: the next word begins right behind the
    // terminator of the last.
    std::size_t at = 0;
    // The emptiness test keeps the loop from indexing a view that holds nothing. A word uses at
    // most GLYVANE_WALL_MAX_LENGTH codes, terminator included, so the position stays within the
    // view.
    while (!codes.empty() && words.size() < GLYVANE_WALL_COUNT) {
        std::string word;
        for (int i = 0; i < GLYVANE_WALL_MAX_LENGTH; ++i) {
            const int code = codes[at++];
            if (code == GLYVANE_WALL_TERMINATOR) {
                break;
            }
            const std::string_view letter = glyvane_wall_letter(code);
            if (letter.empty()) {
                return List();
            }
            word += letter;
        }
        if (word.empty()) {
            return List();
        }
        words.emplace_back(word);
    }
    return words;
}

Value read_odd_eggs(const RomFile& rom, const LayoutProfile& layout) {
    const int eggs = layout.odd_eggs;
    List rows;
    // The probabilities stand together at the front and the creatures behind them, so the test
    // reaches to the end of the last creature and the result is all eggs or none.
    if (rom.in_bounds(eggs, ODD_EGG_MONS_OFFSET + ODD_EGG_COUNT * NICKNAMED_MON_BYTES)) {
        for (int i = 0; i < ODD_EGG_COUNT; ++i) {
            const int mon = eggs + ODD_EGG_MONS_OFFSET + i * NICKNAMED_MON_BYTES;
            rows.push_back(Record{{"probability", rom.u16le(eggs + i * ODD_EGG_PROBABILITY_BYTES)},
                                  {"bytes", number_list(rom.view(mon, NICKNAMED_MON_BYTES))}});
        }
    }
    return rows;
}

} // namespace tavrel::Gen2Import
