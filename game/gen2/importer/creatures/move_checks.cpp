/*
 * Checks that the offsets in a layout lead to the real move, item, trade and type tables of a ROM.
 * Each verify function stands on its own, reads the bytes directly or through the readers that the
 * import uses, and returns a refusal for the first fault it meets. Checks of shape, such as
 * bounds, counts and end marks, come before comparisons with known contents where those need the
 * table to be complete. Known contents catch an offset that lands on well-formed data in the wrong
 * place.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/creatures/move_reader.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/creatures/trades.h"
#include "game/gen2/layout/format_rules.h"
#include "game/import/layout/shared_content.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Whether a table of healing items ends where a reader still looks for its end.
bool ends_in_reach(const RomFile& rom, int table) {
    // Looks at the first byte of each row, under the same row limit as healing_rows in the item
    // import, so an end mark found here is also within that reader's range.
    for (int row = 0; row < MAX_ITEM_HEALING_ROWS; ++row) {
        if (rom.u8(record_offset(table, row, ITEM_HEALING_ROW_SIZE)) == ITEM_HEALING_END) {
            return true;
        }
    }
    return false;
}

/// What a single row of the type chart claims, or nothing if it can be so.
std::string matchup_fault(std::size_t index, const Matchup& row) {
    // The attacker is tested first, so it is the side named when both are wrong.
    for (const auto& [side, type] :
         {std::pair("attacker", row.attacker), {"defender", row.defender}}) {
        if (!is_matchup_type(type)) {
            return format_text("Type matchup %zu: %s is $%02X, not a type.", index, side, type);
        }
    }
    // Only reached when both types are valid. The multiplier has to be one of a fixed set, not
    // merely within a range.
    if (std::ranges::find(MATCHUP_MULTIPLIERS, row.multiplier) == MATCHUP_MULTIPLIERS.end()) {
        return format_text("Type matchup %zu has multiplier %d, which the chart never stores.",
                           index, row.multiplier);
    }
    return {};
}

/// Rows that every edition has in the same place.
struct KnownMatchup {
    // Goes into the refusal as it stands, after "Type matchups:".
    const char* label;
    // Counts the rows that read_matchups returns. The Foresight marker is not a row there, so the
    // first row behind it has the index MATCHUP_COUNT, with no gap.
    std::size_t index;
    Matchup row;
};
// These rows pin both ends of the ordinary part and the start of the Foresight part. The flag is
// part of each expected row, so a row on the wrong side of the marker does not match even if its
// types and multiplier do.
constexpr KnownMatchup KNOWN_MATCHUPS[] = {
    {"the first row", 0, {TYPE_NORMAL, TYPE_ROCK, MATCHUP_NOT_VERY_EFFECTIVE, false}},
    {"the last row",
     MATCHUP_COUNT - 1,
     {TYPE_STEEL, TYPE_STEEL, MATCHUP_NOT_VERY_EFFECTIVE, false}},
    {"the first Foresight row", MATCHUP_COUNT, {TYPE_NORMAL, TYPE_GHOST, MATCHUP_NO_EFFECT, true}},
    {"the second Foresight row",
     MATCHUP_COUNT + 1,
     {TYPE_FIGHTING, TYPE_GHOST, MATCHUP_NO_EFFECT, true}},
};

} // namespace

Result verify_move_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto names =
        Gen2Text::decode_sequence(rom, layout.move_names, MOVE_COUNT, MAX_NAME_LENGTH);
    // Must come before front() and back(): both need a list that is not empty, and back() is the
    // last move only if no name is missing.
    if (names.size() < MOVE_COUNT) {
        return Result::refusal(format_text("Move name table ran out after %zu.", names.size()));
    }
    // Checking both ends catches a shifted table: if it started one name late, front() would be
    // the second move.
    const std::pair<std::string, ExpectedText> known[] = {
        {names.front(), layout.text("first_move")},
        {names.back(), layout.text("last_move")},
    };
    for (const auto& [name, expected] : known) {
        if (name != expected) {
            return Result::refusal(format_text("Move name table: expected %s, read %s.",
                                               expected.c_str(), name.c_str()));
        }
    }
    return {};
}

Result verify_move_data(const RomFile& rom, const LayoutProfile& layout) {
    for (int move = 1; move <= MOVE_COUNT; ++move) {
        const int at = move_data_offset(layout, move);
        const int number = rom.u8(at + MOVE_ANIMATION), type = rom.u8(at + MOVE_TYPE);
        // Every entry carries its own move number, so a wrong offset or entry size shows quickly.
        // A table that starts one entry late makes move 1 claim to be 2.
        if (number != move) {
            return Result::refusal(format_text("Move entry %d claims to be %d.", move, number));
        }
        // Types count from 0, so TYPE_COUNT itself is already out of range.
        if (type >= TYPE_COUNT) {
            return Result::refusal(
                format_text("Move %d has type $%02X, past the end of the type table.", move, type));
        }
    }
    return {};
}

Result verify_item_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto names =
        Gen2Text::decode_sequence(rom, layout.item_names, ITEM_COUNT, MAX_NAME_LENGTH);
    // Also makes the access to names[0] and names[3] below valid.
    if (names.size() < ITEM_COUNT) {
        return Result::refusal(format_text("Item name table ran out after %zu.", names.size()));
    }
    const ExpectedText first = layout.text("first_item");
    if (names[0] != first) {
        return Result::refusal(
            format_text("Item name table: expected %s, read %s.", first.c_str(), names[0].c_str()));
    }
    // A second name further in shows that the numbering still holds after the first item; the list
    // counts from 0, so item 4 is at index 3.
    const ExpectedText fourth = layout.text("fourth_item");
    if (names[3] != fourth) {
        return Result::refusal(
            format_text("Item 4: expected %s, read %s.", fourth.c_str(), names[3].c_str()));
    }
    return {};
}

Result verify_item_metadata(const RomFile& rom, const LayoutProfile& layout) {
    const int attributes = layout.item_attributes;
    // Covers the whole table at once, so the reads of single rows below stay inside the ROM.
    if (!rom.in_bounds(attributes, ITEM_COUNT * ITEM_ATTRIBUTE_SIZE)) {
        return Result::refusal("Item attribute table is outside the ROM.");
    }
    // Two items known to belong in the ball pocket. Item 5 lies four rows past item 1, so a wrong
    // row size is likely to show even when the start is right.
    const std::pair<int, const char*> balls[] = {{1, "Master Ball"}, {5, "Vell Ball"}};
    for (const auto& [item, name] : balls) {
        const int at = record_offset(attributes, item - 1, ITEM_ATTRIBUTE_SIZE);
        if (rom.u8(at + ITEM_ATTRIBUTE_POCKET) != SharedContent::ITEM_POCKET_BALL) {
            return Result::refusal(format_text("%s is not in the cartridge ball pocket.", name));
        }
    }
    // The import stops at its row limit without complaint, so a table that has no end mark must be
    // refused here.
    if (!ends_in_reach(rom, layout.item_status_actions)) {
        return Result::refusal("Status-healing item table has no terminator.");
    }
    if (!ends_in_reach(rom, layout.item_healing_hp)) {
        return Result::refusal("HP-healing item table has no terminator.");
    }
    return {};
}

Result verify_world_trades(const RomFile& rom, const LayoutProfile& layout) {
    const int count = layout.world_trade_count;
    // A count of zero has to be refused as well: the loop below would not run, and an empty table
    // would pass.
    if (count <= 0 || !rom.in_bounds(layout.world_trades, count * TRADE_RECORD_SIZE)) {
        return Result::refusal("NPC trade table is outside the ROM.");
    }
    for (int trade = 0; trade < count; ++trade) {
        const int at = record_offset(layout.world_trades, trade, TRADE_RECORD_SIZE);
        // The requested and the offered species, at the offsets that import_world_trades reads.
        // Species count from 1, so 0 is invalid.
        for (const int species : {rom.u8(at + 1), rom.u8(at + 2)}) {
            if (species < 1 || species > SPECIES_COUNT) {
                return Result::refusal(format_text("NPC trade %d has an invalid species.", trade));
            }
        }
        // Byte 30 is the gender that the import stores, and byte 31 must be zero. As they lie late
        // in the record, they also tend to reveal a wrong record size.
        if (rom.u8(at + 30) > TRADE_GENDER_FEMALE || rom.u8(at + 31) != 0) {
            return Result::refusal(format_text("NPC trade %d has an invalid record tail.", trade));
        }
    }
    return {};
}

Result verify_type_names(const RomFile& rom, const LayoutProfile& layout) {
    // read_type_name follows a pointer for each of these, so both the pointer table and the names
    // behind it are put to the test.
    const std::pair<int, ExpectedText> known[] = {
        {TYPE_NORMAL, layout.text("first_type")},
        {TYPE_DARK, layout.text("last_type")},
    };
    for (const auto& [type, expected] : known) {
        const std::string name = read_type_name(rom, layout, type);
        if (name != expected) {
            return Result::refusal(
                format_text("Type table: expected %s, read %s.", expected.c_str(), name.c_str()));
        }
    }
    return {};
}

Result verify_matchups(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<Matchup> rows = read_matchups(rom, layout);
    // An empty result can also mean that the chart left the ROM or that its first byte was the end
    // mark; all of these are refused alike.
    if (rows.empty()) {
        return Result::refusal("Type matchups: no terminator within reach.");
    }
    // Rows are checked before their number, so a broken row is reported by its index and not just
    // as a wrong total.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (std::string fault = matchup_fault(i, rows[i]); !fault.empty()) {
            return Result::refusal(std::move(fault));
        }
    }
    constexpr std::size_t COUNT = MATCHUP_COUNT + FORESIGHT_MATCHUP_COUNT;
    // The known rows below are fetched by index without a bounds check, so the number of rows must
    // be settled first.
    if (rows.size() != COUNT) {
        return Result::refusal(
            format_text("Type matchups: read %zu rows, expected %zu.", rows.size(), COUNT));
    }
    // The total alone does not place the marker: if it stood one row too early, the total would
    // stay the same while this count rose by one.
    const auto negated = std::ranges::count(rows, true, &Matchup::negated_by_foresight);
    if (negated != FORESIGHT_MATCHUP_COUNT) {
        return Result::refusal(
            format_text("Type matchups: %d rows past the Foresight marker, expected %d.",
                        static_cast<int>(negated), FORESIGHT_MATCHUP_COUNT));
    }
    for (const KnownMatchup& known : KNOWN_MATCHUPS) {
        const Matchup& row = rows[known.index];
        // Compares all four fields. The message gives the multiplier in tenths, so a stored 5
        // reads as x5/10.
        if (row != known.row) {
            return Result::refusal(
                format_text("Type matchups: %s is $%02X against $%02X at x%d/10.", known.label,
                            row.attacker, row.defender, row.multiplier));
        }
    }
    return {};
}

Result verify_descriptions(const RomFile& rom, const LayoutProfile& layout) {
    // One test for emptiness is enough, because read_descriptions drops the whole list as soon as
    // one text fails.
    if (read_descriptions(rom, layout.item_descriptions, ITEM_COUNT).empty()) {
        return Result::refusal("The item descriptions do not decode.");
    }
    if (read_descriptions(rom, layout.move_descriptions, MOVE_DESCRIPTION_COUNT).empty()) {
        return Result::refusal("The move descriptions do not decode.");
    }
    return Result::success("Descriptions verified.");
}

} // namespace tavrel::Gen2Import
