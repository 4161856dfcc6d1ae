#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/screens/opening_reader.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

Bytes read_credits_order(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LONGEST = 255;
    const int at = layout.credits_order;
    Bytes order = bytes_before(rom, at, CREDITS_THE_END, LONGEST);
    const int end = rom.u8(at + static_cast<int>(order.size()));
    // The order keeps its own end command, so a script without one after at most 255 bytes comes
    // out empty.
    if (end != CREDITS_THE_END) {
        return {};
    }
    order.push_back(CREDITS_THE_END);
    return order;
}

Bytes read_credits_string(const RomFile& rom, int offset) {
    // The first byte of a string is its column, so the codes start one further on.
    return closed_list(rom, offset + 1, Gen1Text::TERMINATOR, CREDITS_STRING_MAX);
}

int credits_string_offset(const RomFile& rom, const LayoutProfile& layout, int string) {
    return near_target(rom, layout.credits_text_pointers + string * POINTER_SIZE);
}

std::vector<Bytes> read_copyright_rows(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LONGEST = 63;
    const Bytes codes = closed_list(rom, layout.copyright_text, Gen1Text::TERMINATOR, LONGEST);
    // The first row must exist before a code can be added to it; without codes there is no row at
    // all.
    std::vector<Bytes> rows(codes.empty() ? 0 : 1);
    for (const std::uint8_t code : codes) {
        if (code == Gen1Text::NEXT_LINE) {
            rows.emplace_back();
        } else {
            rows.back().push_back(code);
        }
    }
    return rows;
}

bool shows_creature(int credits_command) {
    return credits_command == CREDITS_TEXT_MON || credits_command == CREDITS_TEXT_FADE_MON;
}

Value read_credits(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int COLUMN_BIAS = 256;
    const Bytes order = read_credits_order(rom, layout);
    List strings, columns, creatures, notice;
    for (int string = 0; string < credits_string_count(layout.id); ++string) {
        const int at = credits_string_offset(rom, layout, string);
        strings.push_back(number_list(read_credits_string(rom, at)));
        // The stored byte is a negative distance plus 256: 250 puts the string 6 columns to the
        // left of the centre column.
        columns.push_back(CREDITS_CENTRE_COLUMN + rom.u8(at) - COLUMN_BIAS);
    }
    for (const int command : order) {
        if (shows_creature(command)) {
            // The number of creatures found so far is the index, so the third command that shows
            // one takes byte 2.
            const int place = layout.credits_mons + static_cast<int>(creatures.size());
            creatures.push_back(dex_of_index(rom, layout, rom.u8(place)));
        }
    }
    for (const Bytes& row : read_copyright_rows(rom, layout)) {
        notice.push_back(number_list(row));
    }
    return Record{{"script", number_list(order)},
                  {"strings", std::move(strings)},
                  {"columns", std::move(columns)},
                  {"mons", std::move(creatures)},
                  {"copyright_rows", std::move(notice)}};
}

} // namespace tavrel::Gen1Import
