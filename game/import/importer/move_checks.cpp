/*
 * Checks the tables of moves, items, trades and types at the places that a layout gives. Each
 * check stands alone and returns an empty Result if the table fits, otherwise a refusal that tells
 * the first mismatch. Names are compared at a few known places, while the records of moves and
 * trades are gone through one by one for values that cannot be.
 */
#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"
#include "game/import/layout/creature_offsets.h"
#include "game/import/layout/items.h"
#include "game/import/layout/trades.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// A row takes 3 bytes, and the end mark stands where a row would begin. With 32 rows looked at,
// the last place for it is 31 * 3 = 93 bytes into the table.
constexpr int HEALING_ROW_SIZE = 3, MAX_HEALING_ROWS = 32, HEALING_END = 0xFF;

/// Whether a table of healing items ends where a reader still looks for its end.
bool ends_in_reach(const RomFile& rom, int table) {
    for (int row = 0; row < MAX_HEALING_ROWS; ++row) {
        if (rom.u8(record_offset(table, row, HEALING_ROW_SIZE)) == HEALING_END) {
            return true;
        }
    }
    return false;
}

} // namespace

Result verify_move_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto names =
        Gen2Text::decode_sequence(rom.bytes(), layout.move_names, MOVE_COUNT, MAX_NAME_LENGTH);
    // This has to come before front() and back(), which need a list that is not empty.
    if (names.size() < MOVE_COUNT) {
        return Result::refusal(format_text("Move name table ran out after %zu.", names.size()));
    }
    // The names are read one after another, so the last one also shows whether a name was lost or
    // split on the way.
    const std::pair<std::string, std::string> known[] = {
        {names.front(), layout.text("first_move", "POUND")},
        {names.back(), layout.text("last_move", "BEAT UP")},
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
        // The byte at MOVE_ANIMATION has to repeat the move's own number, so a wrong start or
        // record size shows early.
        const int number = rom.u8(at + MOVE_ANIMATION), type = rom.u8(at + MOVE_TYPE);
        if (number != move) {
            return Result::refusal(format_text("Move entry %d claims to be %d.", move, number));
        }
        // Types count from 0, so TYPE_COUNT itself is already refused.
        if (type >= TYPE_COUNT) {
            return Result::refusal(
                format_text("Move %d has type $%02X, past the end of the type table.", move, type));
        }
    }
    return {};
}

Result verify_item_names(const RomFile& rom, const LayoutProfile& layout) {
    const auto names =
        Gen2Text::decode_sequence(rom.bytes(), layout.item_names, ITEM_COUNT, MAX_NAME_LENGTH);
    if (names.size() < ITEM_COUNT) {
        return Result::refusal(format_text("Item name table ran out after %zu.", names.size()));
    }
    const std::string first = layout.text("first_item", "MASTER BALL");
    if (names[0] != first) {
        return Result::refusal(
            format_text("Item name table: expected %s, read %s.", first.c_str(), names[0].c_str()));
    }
    // Index 3 is item 4, since items count from 1. It fits only if the three names before it ended
    // where they should.
    const std::string fourth = layout.text("fourth_item", "GREAT BALL");
    if (names[3] != fourth) {
        return Result::refusal(
            format_text("Item 4: expected %s, read %s.", fourth.c_str(), names[3].c_str()));
    }
    return {};
}

Result verify_item_metadata(const RomFile& rom, const LayoutProfile& layout) {
    const int attributes = layout.item_attributes;
    if (!rom.in_bounds(attributes, ITEM_COUNT * ITEM_ATTRIBUTE_SIZE)) {
        return Result::refusal("Item attribute table is outside the ROM.");
    }
    const std::pair<int, const char*> balls[] = {{1, "Master Ball"}, {5, "Vell Ball"}};
    for (const auto& [item, name] : balls) {
        // Items count from 1 and rows from 0, so item 5 is row 4.
        const int at = record_offset(attributes, item - 1, ITEM_ATTRIBUTE_SIZE);
        if (rom.u8(at + ITEM_ATTRIBUTE_POCKET) != ITEM_POCKET_BALL) {
            return Result::refusal(format_text("%s is not in the cartridge ball pocket.", name));
        }
    }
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
    // A count of 0 would give an empty table that passes without a look, so it is refused first.
    if (count <= 0 || !rom.in_bounds(layout.world_trades, count * TRADE_RECORD_SIZE)) {
        return Result::refusal("NPC trade table is outside the ROM.");
    }
    for (int trade = 0; trade < count; ++trade) {
        const int at = record_offset(layout.world_trades, trade, TRADE_RECORD_SIZE);
        // Bytes 1 and 2 hold the species of the trade. Species count from 1, so 0 is refused as
        // well as a number past the last.
        for (const int species : {rom.u8(at + 1), rom.u8(at + 2)}) {
            if (species < 1 || species > SPECIES_COUNT) {
                return Result::refusal(format_text("NPC trade %d has an invalid species.", trade));
            }
        }
        // The tail is a gender no higher than TRADE_GENDER_FEMALE and then a zero byte; with a
        // wrong record size other data would slip in here.
        if (rom.u8(at + 30) > TRADE_GENDER_FEMALE || rom.u8(at + 31) != 0) {
            return Result::refusal(format_text("NPC trade %d has an invalid record tail.", trade));
        }
    }
    return {};
}

Result verify_type_names(const RomFile& rom, const LayoutProfile& layout) {
    const std::pair<int, std::string> known[] = {
        {TYPE_NORMAL, layout.text("first_type", "NORMAL")},
        {TYPE_DARK, layout.text("last_type", "DARK")},
    };
    for (const auto& [type, expected] : known) {
        // The table holds addresses without banks, so the names are looked for in the bank of the
        // table itself.
        const int address = rom.u16le(type_name_pointer_offset(layout, type));
        const std::string name = Gen2Text::decode(
            rom.bytes(), RomFile::linear(RomFile::bank_of(layout.type_names), address),
            MAX_NAME_LENGTH);
        if (name != expected) {
            return Result::refusal(
                format_text("Type table: expected %s, read %s.", expected.c_str(), name.c_str()));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
