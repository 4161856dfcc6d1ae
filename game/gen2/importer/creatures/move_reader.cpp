/*
 * Decodes descriptions, machine moves, type names and the type chart from a ROM. The readers that
 * return a list give either the complete table or an empty one, so callers test for emptiness
 * instead of looking for gaps. read_type_name makes no such check and decodes whatever its pointer
 * leads to.
 */
#include "game/gen2/importer/creatures/move_reader.h"

#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

constexpr int POINTER_SIZE = 2;

} // namespace

std::vector<std::string> read_descriptions(const RomFile& rom, int table, int count) {
    std::vector<std::string> texts;
    if (!rom.in_bounds(table, count * POINTER_SIZE)) {
        return {};
    }
    for (int index = 0; index < count; ++index) {
        // The pointers hold no bank, so the texts are looked for in the bank of the table itself.
        const std::int64_t start =
            rom.near_pointer(table + index * POINTER_SIZE, RomFile::bank_of(table));
        const std::int64_t end =
            Gen2Text::terminated_end(rom.bytes(), start, DESCRIPTION_MAX_BYTES);
        // A length that reaches the limit counts as a text without an end. One bad text discards
        // those already read, so indices never shift.
        if (start < 0 || end > rom.size() || end - start >= DESCRIPTION_MAX_BYTES) {
            return {};
        }
        texts.push_back(Gen2Text::decode(rom, start, DESCRIPTION_MAX_BYTES));
    }
    return texts;
}

std::vector<int> read_tmhm_moves(const RomFile& rom, const LayoutProfile& layout) {
    const int count = layout.tmhm_move_count;
    // The count must exceed the number of TMs for the lookup of the first HM below to be valid.
    // The extra byte is the zero that has to close the list.
    if (count <= TMHM_TM_COUNT || !rom.in_bounds(layout.tmhm_moves, std::int64_t{count} + 1) ||
        rom.u8(std::int64_t{layout.tmhm_moves} + count) != 0) {
        return {};
    }
    std::vector<int> moves;
    for (const int move : rom.view(layout.tmhm_moves, count)) {
        if (move < 1 || move > MOVE_COUNT) {
            return {};
        }
        moves.push_back(move);
    }
    // The first entry after the TMs must be Cut, which catches a list read from a slightly wrong
    // offset.
    return moves[TMHM_TM_COUNT] == MOVE_CUT ? moves : std::vector<int>();
}

std::string read_type_name(const RomFile& rom, const LayoutProfile& layout, int type) {
    const int address = rom.u16le(type_name_pointer_offset(layout, type));
    return Gen2Text::decode(rom, RomFile::linear(RomFile::bank_of(layout.type_names), address),
                            MAX_NAME_LENGTH);
}

std::vector<Matchup> read_matchups(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<Matchup> rows;
    bool negated_by_foresight = false;
    std::int64_t at = layout.type_matchups;
    // Marks use up steps too, so the limit covers rows and marks together.
    for (int step = 0; step < MAX_MATCHUPS && rom.in_bounds(at, MATCHUP_ENTRY_SIZE); ++step) {
        const int attacker = rom.u8(at + MATCHUP_ATTACKER);
        if (attacker == MATCHUP_END) {
            return rows;
        }
        if (attacker == MATCHUP_END_FORESIGHT) {
            negated_by_foresight = true;
            // The marker is a single byte, not a full entry; a longer step would put the following
            // rows out of line.
            ++at;
            continue;
        }
        rows.push_back({attacker, rom.u8(at + MATCHUP_DEFENDER), rom.u8(at + MATCHUP_MULTIPLIER),
                        negated_by_foresight});
        at += MATCHUP_ENTRY_SIZE;
    }
    // Reached only without an end mark, so the rows gathered so far are dropped.
    return {};
}

} // namespace tavrel::Gen2Import
