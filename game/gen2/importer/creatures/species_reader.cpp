/*
 * Reads the parts of a species that have no fixed length, along with two plain tables, out of the
 * ROM. The list and entry readers resolve a pointer within its bank, walk the data to its end mark
 * and check bounds on the way. Data that breaks a limit or runs out gives no value at all, never a
 * part of one. An empty list is a valid answer and differs from no value.
 */
#include "game/gen2/importer/creatures/species_reader.h"

#include <algorithm>

#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/format_rules.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// The limits by which read_happiness_changes tells its table from other data: the largest step up
// or down, and the exact first row.
constexpr int LARGEST_HAPPINESS_CHANGE = 20;
const std::vector<int> FIRST_HAPPINESS_CHANGE = {5, 3, 2};

} // namespace

// Evolutions come first and end with a marker byte, then come the level-up moves with a marker of
// their own.
std::optional<Growth> read_evos_attacks(const RomFile& rom, const LayoutProfile& layout,
                                        int species) {
    std::int64_t at = rom.near_pointer(evos_attacks_pointer_offset(layout, species),
                                       RomFile::bank_of(layout.evos_attacks));
    if (at < 0) {
        return std::nullopt;
    }
    Growth growth;
    // The loop steps one byte, and the body adds the rest of the entry's size.
    for (; rom.u8(at) != EVOS_ATTACKS_END; ++at) {
        const int method = rom.u8(at);
        const int size = evolution_size(method);
        // Without the cap and the method range, a wrong pointer would have unrelated bytes read as
        // evolutions.
        if (growth.evolutions.size() == MAX_EVOLUTIONS || method < EVOLVE_METHODS.front() ||
            method > EVOLVE_METHODS.back() || !rom.in_bounds(at, size)) {
            return std::nullopt;
        }
        // The target is the last byte of an entry whatever its size: at +2 in an entry of three
        // bytes, at +3 in one of four. The extra byte of EVOLVE_STAT sits between parameter and
        // target.
        growth.evolutions.push_back({method, rom.u8(at + 1),
                                     method == EVOLVE_STAT ? rom.u8(at + 2) : 0,
                                     rom.u8(at + size - 1)});
        // Stops on the entry's last byte, since the loop adds one more: three bytes at 100 lead to
        // 102, then 103.
        at += size - 1;
    }
    // Past the end of the dump zeros are read too; the end byte itself must be there.
    if (!rom.in_bounds(at)) {
        return std::nullopt;
    }
    // Steps over the marker that ended the evolutions, then reads pairs of level and move.
    for (++at; rom.u8(at) != EVOS_ATTACKS_END; at += 2) {
        if (growth.learnset.size() == MAX_LEVEL_UP_MOVES || !rom.in_bounds(at, 2)) {
            return std::nullopt;
        }
        growth.learnset.push_back({rom.u8(at), rom.u8(at + 1)});
    }
    return rom.in_bounds(at) ? std::optional(std::move(growth)) : std::nullopt;
}

// Gives an empty list if the end mark comes at once, and no value if the list is broken.
std::optional<std::vector<int>> read_egg_moves(const RomFile& rom, const LayoutProfile& layout,
                                               int species) {
    const int bank = RomFile::bank_of(layout.egg_move_pointers);
    const int start = rom.near_pointer(egg_move_pointer_offset(layout, species), bank);
    if (species < 1 || species > SPECIES_COUNT || layout.egg_move_pointers < 0 || start < 0) {
        return std::nullopt;
    }
    std::vector<int> moves;
    // A list may not run on into the next bank or past the dump, whichever comes first.
    for (int at = start; at < std::min(RomFile::bank_end(bank), rom.size()); ++at) {
        const int move = rom.u8(at);
        if (move == EGG_MOVE_END) {
            return moves;
        }
        if (move < 1 || move > MOVE_COUNT) {
            return std::nullopt;
        }
        moves.push_back(move);
    }
    // The limit was reached without an end mark, so the moves read so far are dropped.
    return std::nullopt;
}

std::optional<DexEntry> read_dex_entry(const RomFile& rom, const LayoutProfile& layout,
                                       int species) {
    // The bank is looked up by species, as the entries do not all have to share one.
    std::int64_t at = rom.near_pointer(dex_entry_pointer_offset(layout, species),
                                       dex_entry_bank(layout, species));
    if (at < 0) {
        return std::nullopt;
    }
    DexEntry entry;
    entry.category = Gen2Text::decode(rom, at, DEX_ENTRY_MAX_CATEGORY_LENGTH);
    // Moves to the place just after the category, where height and weight follow.
    at = Gen2Text::terminated_end(rom.bytes(), at, DEX_ENTRY_MAX_CATEGORY_LENGTH);
    if (!rom.in_bounds(at, 2 * DEX_ENTRY_MEASUREMENT_BYTES)) {
        return std::nullopt;
    }
    entry.height = rom.u16le(at);
    entry.weight = rom.u16le(at + DEX_ENTRY_MEASUREMENT_BYTES);
    at += 2 * DEX_ENTRY_MEASUREMENT_BYTES;
    for (int page = 0; page < DEX_ENTRY_PAGES; ++page) {
        if (!rom.in_bounds(at)) {
            return std::nullopt;
        }
        entry.pages.push_back(Gen2Text::decode(rom, at, DEX_ENTRY_MAX_PAGE_LENGTH));
        at = Gen2Text::terminated_end(rom.bytes(), at, DEX_ENTRY_MAX_PAGE_LENGTH);
    }
    // The position may equal the size of the dump, because it stands just after the last page.
    return at <= rom.size() ? std::optional(std::move(entry)) : std::nullopt;
}

// Widens the stored bytes to ints, one for each place in the order.
std::vector<int> read_dex_order(const RomFile& rom, int table) {
    const ByteView order = rom.view(table, SPECIES_COUNT);
    return {order.begin(), order.end()};
}

// Cuts a flat table of signed bytes into rows and returns no rows if a value or the first row does
// not fit.
std::vector<std::vector<int>> read_happiness_changes(const RomFile& rom,
                                                     const LayoutProfile& layout) {
    std::vector<std::vector<int>> rows;
    const ByteView table =
        rom.view(layout.happiness_changes, layout.happiness_change_count * HAPPINESS_CHANGE_WIDTH);
    for (const std::uint8_t stored : table) {
        // Changes can be negative: a stored 0xFB is -5.
        const int change = RomFile::signed_byte(stored);
        if (std::abs(change) > LARGEST_HAPPINESS_CHANGE) {
            return {};
        }
        // Starts a new row when there is none yet or the last one is full. The bytes 5, 3, 2, 5
        // give one full row and the start of a second.
        if (rows.empty() || rows.back().size() == HAPPINESS_CHANGE_WIDTH) {
            rows.emplace_back();
        }
        rows.back().push_back(change);
    }
    // The empty test must come first, as front() needs a row.
    return rows.empty() || rows.front() != FIRST_HAPPINESS_CHANGE ? decltype(rows)() : rows;
}

} // namespace tavrel::Gen2Import
