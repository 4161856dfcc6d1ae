/*
 * Works out the places and counts that take a sum, a maximum or a read from the ROM instead of one
 * fixed step.
 */
#include "game/gen2/layout/screens/screen_offsets.h"

#include <algorithm>
#include <numeric>

namespace tavrel::Gen2Layout {

int name_input_table_offset(const LayoutProfile& layout, int table) {
    const int tables = static_cast<int>(NAME_INPUT_TABLE_ROWS.size());
    // Tables differ in height, so the rows before the wanted one are summed: table 2 starts after
    // 5 + 6 = 11 rows, or 187 bytes. The clamp keeps the sum inside the array.
    const int rows =
        std::accumulate(NAME_INPUT_TABLE_ROWS.begin(),
                        NAME_INPUT_TABLE_ROWS.begin() + std::clamp(table, 0, tables), 0);
    return record_offset(layout.name_input_chars, rows, NAME_INPUT_ROW_BYTES);
}

int credits_mon_tiles(const LayoutProfile& layout) {
    // Frame numbers start at 0, so the highest plus one is the count. The maximum of an empty list
    // is undefined, hence the test.
    const auto& frames = layout.credits.frames;
    return frames.empty() ? 0 : (std::ranges::max(frames) + 1) * CREDITS_MON_FRAME_TILES;
}

int credits_string_offset(const RomFile& rom, const LayoutProfile& layout, int index) {
    const LayoutProfile::Credits& credits = layout.credits;
    if (index < 0 || index >= credits.string_count || credits.strings < 0 ||
        !rom.in_bounds(credits.strings + index * 2, 2)) {
        return ABSENT;
    }
    return RomFile::linear(credits.strings_bank, rom.u16le(credits.strings + index * 2));
}

} // namespace tavrel::Gen2Layout
